#include "kykernel/draw/ExactPainter.h"

#include <algorithm>

#include "inc/KernelData.h"
#include "kykernel/draw/AreaFit.h"
#include "kykernel/draw/Dashes.h"
#include "kykernel/draw/Pieces.h"
#include "kykernel/draw/Quarters.h"

namespace kydraw {
using platform::RealPoint;

namespace {
RealPoint middleOf(std::span<const RealPoint> points) {
    const auto [left, right] = std::ranges::minmax(points, {}, &RealPoint::x);
    const auto [low, high] = std::ranges::minmax(points, {}, &RealPoint::y);
    return {(left.x + right.x) / 2, (low.y + high.y) / 2};
}
constexpr double kShort = 2;  // a dash of so many pixels may be a dot

// Leaves out the points along a straight line, in the list itself.
std::span<RealPoint> straightened(std::span<RealPoint> line) {
    constexpr double kStray = 0.3;  // a curve strays from its chords by a quarter of it
    // A side that begins just beside its corner must stay level, or upright.
    const auto isLevel = [](RealPoint way) { return std::min(std::fabs(way.x), std::fabs(way.y)) < 0.01; };
    const auto turns = [=](RealPoint way, RealPoint next) {
        return isLevel(way) != isLevel(next) || dot(way, next) < 0 ||
               std::fabs(cross(way, next)) > kStray * length(next);
    };
    std::size_t last = 0;
    for (const RealPoint p : line.subspan(1)) {
        if (p == line[last]) continue;
        if (last == 0 || turns(line[last] - line[last - 1], p - line[last])) ++last;
        line[last] = p;
    }
    if (length(line[last] - line[0]) < 1) line[last] = line[0];  // closed curves end in a gap
    return line.first(last + 1);
}
}  // namespace

// Draws a unit that is no larger than a pixel. A wide line keeps its width even then: a curve of many short lines would
// otherwise be thin.
void ExactPainter::dot(const Job& job) {
    if (job.width > 1 && job.unit.isStroked()) return unit(job);
    target_.dot(map_.up(job.unit.x1, job.unit.y1), job.colour);
}

// ---- Lines ---------------------------------------------------------------------------------------------------------

void ExactPainter::line(const Coords<unsigned>& ends, const Job& job) {
    exactMap_.exactUp(ends, exact_);
    // Curves may be made of many short lines. With two ends each, these would look too bold.
    if (job.width > 1 && isWithin(exact_, job.width / 2.0)) return dot(middleOf(exact_), job);
    stroke(exact_, job);
}

void ExactPainter::runs(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        exactMap_.exactUp(Coords<unsigned>{run->count, run->x, run->y}, exact_);
        stroke(exact_, job);
    }
}

void ExactPainter::pairs(const Run* first, const Job& job) {
    exact_.clear();
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        exactMap_.exactUp(Coords<unsigned>{run->count / 2 * 2, run->x, run->y}, fitted_);
        exact_.insert(exact_.end(), fitted_.begin(), fitted_.end());
    }
    pieces(exact_, job);
}

void ExactPainter::pieces(Outline& points, const Job& job) {
    orderPieces(points, job.width <= 1);
    if (job.width <= 1) return thinDashes(points, job);
    for (const Dash& dash : wideDashes(points, job.width)) {
        if (dash.isDot)
            fitted_.assign(dash.line.begin(), dash.line.end());
        else
            fitStroke(dash.line, job.width, slack_, fitted_, dash.form);
        target_.stroke(fitted_, job.colour, dash.width, dash.form);
    }
}

// Short dashes that touch, each drawn a pixel long at least, are joined: a row of whole pixels would be a stair. Those
// of a hatch lie side by side, too.
void ExactPainter::thinDashes(std::span<RealPoint> pieces, const Job& job) {
    lines_.clear();
    eachLine(pieces, [&](std::span<RealPoint> line) { lines_.push_back(line); });
    const auto drawn = [](std::span<const RealPoint> a) { return std::max(length(a.back() - a.front()), 1.0); };
    const auto areApart = [&](const std::span<RealPoint>& a, const std::span<RealPoint>& b) {
        if (job.unit.kind() == SpaceData::kPatternFill) return true;
        const double starts = length(b.front() - a.front()), ends = length(b.back() - a.back());
        if (std::min(starts, ends) >= 1 || !isWithin(a, kShort) || !isWithin(b, kShort)) return true;
        const bool isLast = &b == &lines_.back();  // it's longer where a closed curve begins in it
        const double betweenMiddles = (starts + ends) / 2;
        // The first question spares most dots the second.
        return !isLast && betweenMiddles >= 1 && betweenMiddles >= (drawn(a) + drawn(b)) / 2;
    };
    for (auto line = lines_.begin(); line != lines_.end();) {
        auto last = std::min(std::adjacent_find(line, lines_.end(), areApart), lines_.end() - 1);
        if (last - line < 2)  // two aren't a row
            thinDash(*(last = line), job);
        else
            stroke(straightened({line->begin(), last->end()}), job);
        line = last + 1;
    }
}

// Dots are often short dashes, which grow while the view comes nearer. So that they neither fade nor shrink all at
// once, one that is little longer than a pixel lies in the middle of one as well.
void ExactPainter::thinDash(std::span<const RealPoint> up, const Job& job) {
    if (up.size() == 2 && up[0] == up[1]) return dot(up[0], job);  // most are this simple
    if (!isWithin(up, kShort) || isDot(up)) return stroke(up, job);
    const RealPoint middle = middleOf(up);
    const double x = std::floor(middle.x) + 0.5 - middle.x, y = std::floor(middle.y) + 0.5 - middle.y;
    fitted_.assign(up.begin(), up.end());
    for (RealPoint& p : fitted_) p = {p.x + x, p.y + y};
    target_.stroke(fitted_, job.colour, job.width);
}

void ExactPainter::quarters(const Job& job) {
    const Quarters curve(
        job, map_, [this](double x, double y) { return exactMap_.exactUp(x, y); },
        [](RealPoint p, double dx, double dy) {
            return RealPoint{p.x + dx, p.y + dy};
        });
    if (!curve.isCurve()) return;
    exact_.clear();
    curve.addAll(exact_);
    stroke(exact_, job);
}

void ExactPainter::stroke(std::span<const RealPoint> up, const Job& job) {
    if (up.empty()) return;
    if (job.width <= 1 && isDot(up)) return dot(middleOf(up), job);
    fitStroke(up, job.width, slack_, fitted_);
    target_.stroke(fitted_, job.colour, job.width);
}

void ExactPainter::dot(RealPoint up, const Job& job) {
    if (job.width <= 1)
        return target_.dot({platform::to_int(std::floor(up.x)), platform::to_int(std::floor(up.y))}, job.colour);
    const RealPoint ends[]{up, up};
    target_.stroke(ends, job.colour, job.width);
}

void ExactPainter::outline(std::span<const POINT> up, Ky::stuPixel colour) {
    if (up[0] == up[2]) return target_.dot(up[0], colour);  // opposite corners in one pixel
    exact_.clear();
    for (const POINT& p : up) exact_.push_back({p.x + 0.5, p.y + 0.5});
    target_.stroke(exact_, colour, 1);
}

// ---- Areas ---------------------------------------------------------------------------------------------------------

template <class Number>
void ExactPainter::band(const Coords<Number>& outline, const Job& job) {
    exactMap_.exactUp(outline, exact_);
    area({&exact_, 1}, job.colour.opaque());
}

void ExactPainter::area(std::span<Outline> loops, DWORD colour) {
    const Outline& border = loops[0];
    const auto isBeyond = [&](double RealPoint::*axis, double end) {
        return std::ranges::all_of(border, [=](RealPoint p) { return p.*axis < -1; }) ||
               std::ranges::all_of(border, [=](RealPoint p) { return p.*axis > end + 1; });
    };
    if (border.size() < 3 || isBeyond(&RealPoint::x, frame_.width) || isBeyond(&RealPoint::y, frame_.height)) return;
    fitArea(loops, slack_, colour >> 24 == 0xFF);
    target_.area(loops, colour);
}

void ExactPainter::lineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlLineFillPropery>();
    if (shownWidth(record.width) < 1) return centreLine(record, job.thin());
    exactMap_.exactUp(Coords<unsigned>{record.count, record.x, record.y}, exact_);
    evenMitres(exact_, slack_);
    area({&exact_, 1}, job.colour.opaque());
}

void ExactPainter::dashedLineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlDashedLineFillPropery>();
    const bool isThin = shownWidth(record.width) < 1;
    if (isThin) exact_.clear();
    for (const auto* dash = record.pieces; dash; dash = dash->next) {
        if (!isThin) {
            band(Coords<unsigned>{dash->count, dash->x, dash->y}, job);
        } else if (dash->lineX1 != SpaceData::c_uiInvalidCoordinateValue) {
            exact_.push_back(exactMap_.exactUp(dash->lineX1, dash->lineY1));
            exact_.push_back(exactMap_.exactUp(dash->lineX2, dash->lineY2));
        }
    }
    if (isThin) pieces(exact_, job.thin());
    runs(record.strokes, job.thin());
}

void ExactPainter::arcFill(const Job& job) {
    const auto& arc = job.unit.record<SpaceData::stuPlArcFillPropery>();
    if (shownWidth(arc.width) >= 1) return band(Coords<double>{arc.count, arc.x, arc.y}, job);
    if (arc.centreArc) runs(arc.centreArc->runs, job.thin());
}

void ExactPainter::solidFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuSolidFillPropery>();
    eachArea(record, job.colour, exactMap_, frame_, loops_, [&](const SolidArea& solid) {
        const auto draw = [&](std::span<const RealPoint> line, COLORREF colour) {
            stroke(line, {job.unit, job.property, Ky::stuPixel(platform::pixelOf(colour)), 1, job.isShown});
        };
        if (solid.isOutlined) {
            exact_ = loops_.all()[0];
            exact_.push_back(RealPoint(exact_.front()));
        }
        if (const auto line = bentLine(loops_.all()[0]); !line.empty() && solid.alpha > 0)
            draw(line, solid.fillColour());
        else
            area(loops_.all(), platform::pixelOf(solid.fillColour()) | static_cast<DWORD>(solid.alpha) << 24);
        if (solid.isOutlined) draw(exact_, solid.outlineColour());
    });
}

// ---- Letters -------------------------------------------------------------------------------------------------------

void ExactPainter::character(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuTrueTypePropery>();
    const double size = map_.length(record.charSize);
    const Cell cell(record);
    if (size <= kUnreadable && hasLetter(record)) return target_.cell(devicePoints(map_, cell, points_), job.colour);
    constexpr int kBorder = 10;  // the edge along the cut doesn't show; paths hold no exact points far outside
    const Frame around{frame_.width, frame_.height, frame_.mustClip, kBorder};
    if (size > frame_.mustClip) return target_.letter(cutContours(record, map_, around), job.colour);
    if (KernelData::Instance()->IsSpecialDrawTTT() && (record.faceValue == -1 || size <= record.faceValue)) {
        const Outline corners = deviceOutline(map_, cell);
        const auto corner = [&](int i) { return KtGePoint2d(corners[i].x, corners[i].y); };
        const bool hasWidth = corners[0] != corners[3];  // accents that are characters of their own have none
        if (hasWidth) return target_.fontLetter({record, corner(0), corner(1), corner(3)}, job.colour);
        return target_.letter(cutContours(record, map_, around), job.colour, false);  // as thin as the letters
    }
    contours_.read(record, map_);
    target_.letter(contours_, job.colour);
}
}  // namespace kydraw
