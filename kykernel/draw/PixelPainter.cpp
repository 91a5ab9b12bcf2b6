#include "kykernel/draw/PixelPainter.h"

#include <array>
#include <cmath>

#include "kybase/KyBase.h"
#include "kykernel/draw/Pieces.h"
#include "kykernel/draw/Quarters.h"
#include "platform/thin_line.h"

namespace kydraw {
static bool isWidePolyline(SpaceData::GraphUnitKind kind) {
    return kind == SpaceData::kPlLineFill || kind == SpaceData::kPlDashedLineFill || kind == SpaceData::kPlArcFill;
}

// Draws a unit that is no larger than a pixel. Lines keep their width even then.
void PixelPainter::dot(const Job& job) {
    begin(job);
    const auto& unit = job.unit;
    const double x = (unit.x1 + unit.x2) / 2.0, y = (unit.y1 + unit.y2) / 2.0;
    if (job.width > 1 && unit.isStroked()) return canvas_.spot(map_.down(x, y), job.colour, job.width);
    if (rules_.onPaper && (unit.isStroked() || isWidePolyline(unit.kind()))) {
        const POINT at = map_.up(x, y), ends[] = {at, at};
        return thin(ends, unit.isStroked() ? job : job.centreLine(1));
    }
    canvas_.dot(map_.up(unit.x1, unit.y1), job.colour);
}

// ---- Lines ---------------------------------------------------------------------------------------------------------

void PixelPainter::thin(std::span<const POINT> up, const Job& job) {
    const bool hasOwnWidth = rules_.onPaper && job.paperWidth > 0;
    hasOwnWidth ? canvas_.centreLine(up, job.colour, job.paperWidth) : canvas_.thin(up, job.colour);
}

void PixelPainter::line(const Coords<unsigned>& ends, const Job& job) {
    const bool isWide = job.width > 1;
    if (isWide) {
        const auto wide = map_.down(ends, points_);
        canvas_.wideLine(wide[0], wide[1], job.colour, job.width);
    }
    if (!isWide || rules_.thinOverWide) thin(map_.up(ends, points_), job);
}

void PixelPainter::pairs(const Run* first, const Job& job) {
    const bool isWide = job.width > 1;
    if (isWide) {
        Points ends;
        for (const Run* run = first; run; run = run->next) {
            const auto wide = map_.down({run->count / 2 * 2, run->x, run->y}, points_);
            ends.insert(ends.end(), wide.begin(), wide.end());
        }
        canvas_.wideLines(ends, job.colour, job.width);
    }
    if (isWide && !rules_.thinOverWide) return;
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        map_.up({run->count, run->x, run->y}, points_);
        thinPairs({points_.data(), run->count / 2 * 2}, job);
    }
}

// Dots and short dashes end before the first gap of a highlight.
static bool isShort(std::span<const POINT> dash) {
    constexpr std::int64_t kShort = 3;  // pixels
    std::int64_t pixels = 1;
    for (std::size_t i = 1; i < dash.size() && pixels <= kShort; ++i)
        pixels += platform::ThinLine(dash[i - 1], dash[i]).length();
    return pixels <= kShort;
}

// A pen two pixels wide has round ends, which would close short gaps.
static void shorten(std::span<POINT> line) {
    const auto move = [](POINT& end, POINT to) {
        const double dx = double(to.x) - end.x, dy = double(to.y) - end.y, length = std::hypot(dx, dy);
        if (length > 0) end.x += std::lround(dx / length), end.y += std::lround(dy / length);
    };
    move(line.front(), line[1]);
    move(line.back(), line[line.size() - 2]);
}

// The pattern of a highlight runs on along pieces that meet. So that short dashes don't look as before, two in a row
// are shown and two aren't. One that isn't shown paints nothing, since it may lie on one that is. But a wide line gets
// a gap there, or it would look as before. So does a hatch, whose rows lie on each other when it is seen from afar.
// There the last one of four is a gap: with both of them a narrow hatch could vanish.
void PixelPainter::thinPairs(std::span<POINT> up, const Job& job) {
    const bool isHatch = job.unit.kind() == SpaceData::kPatternFill;
    eachLine(up, [&](std::span<POINT> line) {
        if (job.paperWidth > 1 && rules_.onPaper) shorten(line);
        const bool isCounted = rules_.marked && isShort(line);
        if (!isCounted) place_ = 0;
        if (place_ < 2)
            thin(line, job);
        else if (job.width > 1 || (isHatch && place_ == 3))
            canvas_.thin(line, Ky::stuPixel(platform::pixelOf(map_.background())));
        if (isCounted) place_ = (place_ + 1) % 4;
    });
}

void PixelPainter::runs(const Run* first, const Job& job) {
    const bool isWide = job.width > 1;
    if (isWide)
        for (const Run* run = first; run; run = run->next)
            canvas_.wideRun(map_.down({run->count, run->x, run->y}, points_), job.colour, job.width);
    if (isWide && !rules_.thinOverWide) return;
    for (const Run* run = first; run; run = run->next) thin(map_.up({run->count, run->x, run->y}, points_), job);
}

void PixelPainter::text(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next)
        canvas_.text(map_.up({run->count, run->x, run->y}, points_), job.colour);
}

void PixelPainter::quarters(const Job& job) {
    const auto move = [](POINT p, double dx, double dy) {
        return POINT{platform::to_int(p.x + std::trunc(dx)), platform::to_int(p.y + std::trunc(dy))};
    };
    const bool isWide = job.width > 1;
    if (isWide) {
        const Quarters down(
            job, map_, [this](double x, double y) { return map_.down(x, y); }, move);
        if (!down.isCurve()) return;
        points_.clear();
        down.addAll(points_);
        canvas_.wideRun(points_, job.colour, job.width);
    }
    if (isWide && !rules_.thinOverWide) return;
    const Quarters up(
        job, map_, [this](double x, double y) { return map_.up(x, y); }, move);
    if (!up.isCurve()) return;
    std::array<Points, 4> parts;
    constexpr int kSigns[][2] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    for (std::size_t i = 0; i < parts.size(); ++i) up.add(kSigns[i][0], kSigns[i][1], false, parts[i]);
    canvas_.thinQuarters(parts, job.colour);
}

// ---- Areas ---------------------------------------------------------------------------------------------------------

void PixelPainter::polygon(std::span<const POINT> points, const Job& job, bool hasEdge) {
    if (points.size() >= 3) canvas_.polygon(points, job.colour, hasEdge);
}

void PixelPainter::lineFill(const Job& job) {
    const auto& band = job.unit.record<SpaceData::stuPlLineFillPropery>();
    const double width = shownWidth(band.width);
    if (width < (rules_.marked ? 1 : 2)) return centreLine(band, job.centreLine(width));
    polygon(map_.down({band.count, band.x, band.y}, points_), job);
}

void PixelPainter::dashedLineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlDashedLineFillPropery>();
    const double width = shownWidth(record.width);
    const bool isThin = width < leastFilled();
    if (isThin) points_.clear();
    for (const auto* dash = record.pieces; dash; dash = dash->next) {
        if (isThin) {
            if (dash->lineX1 == SpaceData::c_uiInvalidCoordinateValue) continue;
            points_.push_back(map_.up(dash->lineX1, dash->lineY1));
            points_.push_back(map_.up(dash->lineX2, dash->lineY2));
            continue;
        }
        if (!frame_.overlaps(deviceBox(map_, dash->boxX1, dash->boxY1, dash->boxX2, dash->boxY2))) continue;
        // A dash of a pixel would vanish without its edge.
        const POINT from = map_.up(dash->lineX1, dash->lineY1), to = map_.up(dash->lineX2, dash->lineY2);
        const double dx = double(to.x) - from.x, dy = double(to.y) - from.y;
        polygon(map_.down({dash->count, dash->x, dash->y}, points_), job, dx * dx + dy * dy <= 2);
    }
    if (isThin) thinPairs(points_, job.centreLine(width));
    runs(record.strokes, job.thin());
}

void PixelPainter::arcFill(const Job& job) {
    const auto& arc = job.unit.record<SpaceData::stuPlArcFillPropery>();
    const double width = shownWidth(arc.width);
    if (width >= leastFilled())
        return polygon(truncated(deviceLoop(map_, frame_, {{arc.count, arc.x, arc.y}, arc.inSpace != 0},
                                            arc.maxX - arc.minX, arc.maxY - arc.minY)),
                       job);
    if (arc.centreArc) runs(arc.centreArc->runs, job.centreLine(width));
}

void PixelPainter::solidFill(const Job& job) {
    eachArea(job.unit.record<SpaceData::stuSolidFillPropery>(), job.colour, map_, frame_, loops_,
             [this](const SolidArea& area) { canvas_.area(area); });
}

// ---- Letters -------------------------------------------------------------------------------------------------------

void PixelPainter::character(const Job& job) {
    using Record = SpaceData::stuTrueTypePropery;
    const auto& unit = job.unit;
    const auto& record = unit.record<Record>();
    const double size = map_.length(record.charSize);
    if (size <= kUnreadable && hasLetter(record)) {
        const bool isUpright = (record.ttFlags & Record::c_upright) && isUpright_;
        if (isUpright && canvas_.smallBox(map_.up(unit.x1, unit.y1), map_.up(unit.x2 + 1.0, unit.y2 + 1.0), job.colour))
            return;
        if (canvas_.smallCell(devicePoints(map_, Cell(record), points_), job.colour)) return;
    }
    if (canvas_.hasLetters()) {
        canvas_.letter(exactContours(record, map_, frame_, false), exactContours(record, map_, frame_, true),
                       job.colour);
        if (!canvas_.addsEdges()) return;
    }
    if (size > frame_.mustClip) return canvas_.cutCharacter(cutContours(record, map_, frame_), job.colour);
    contours_.read(record, map_);
    canvas_.character(contours_, job.colour);
}
}  // namespace kydraw
