// The kinds that are drawn as lines.
#include <algorithm>
#include <array>

#include "kykernel/draw/PixelFit.h"
#include "kykernel/draw/UnitPainter.h"
#include "platform/error.h"

namespace draw {
using Run = SpaceData::stuPointRunUnit;

// Pixel mode paints up to two layers, the wide one first. Both conversions fill points_, so the
// wide span must be used up before map_.up runs.
void UnitPainter::line(const Coords<unsigned>& ends, const Job& job) {
    if (canvas_.isSmooth()) {
        map_.exactUp(ends, exact_);
        return smoothStroke(exact_, job);
    }
    const bool isWide = job.width > 1;
    if (isWide) {
        const auto wide = map_.down(ends, points_);
        canvas_.wideLine(wide[0], wide[1], job.colour, job.width);
    }
    if (!isWide || rules_.thinOverWide) canvas_.thin(map_.up(ends, points_), job.colour);
}

void UnitPainter::pairs(const Run* first, const Job& job) {
    if (canvas_.isSmooth()) return smoothPairs(first, job);
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        // Points 0 and 1, 2 and 3 and so on are separate pieces. The test drops an odd last point,
        // so 5 points give 2 pieces, and it holds for a count of 0, where count - 1 would wrap.
        for (unsigned i = 0; i + 1 < run->count; i += 2) line({2, run->x + i, run->y + i}, job);
    }
}

void UnitPainter::runs(const Run* first, const Job& job) {
    if (canvas_.isSmooth()) return smoothRuns(first, job);
    const bool isWide = job.width > 1;
    if (isWide)
        for (const Run* run = first; run; run = run->next)
            canvas_.wideRun(map_.down({run->count, run->x, run->y}, points_), job.colour, job.width);
    // All wide runs are painted before the first thin one. In a single loop, a later run's wide
    // line could cover an earlier run's thin one.
    if (isWide && !rules_.thinOverWide) return;
    for (const Run* run = first; run; run = run->next)
        canvas_.thin(map_.up({run->count, run->x, run->y}, points_), job.colour);
}

void UnitPainter::text(const Run* first, const Job& job) {
    // Text keeps thin strokes whatever the width of the job; the pixel branch passes no width
    // either.
    if (canvas_.isSmooth()) return smoothRuns(first, job.thin());
    for (const Run* run = first; run; run = run->next)
        canvas_.text(map_.up({run->count, run->x, run->y}, points_), job.colour);
}

void UnitPainter::quarters(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuQuarteredDisperseCirclePropery>();
    KY_ASSERT(record.count >= 2);
    if (record.count < 2) return;

    // The offsets of a curve that lies along the axes are mirrored in pixels, so that all quarters are alike.
    const bool isAslant = job.unit.kind() == SpaceData::kQuarteredDisperseEllipse && isTurned_;
    // Calls add for each point of a quarter, in the order of the record or against it.
    const auto quarter = [&](int signX, int signY, bool isReversed, auto convert, auto move, auto add) {
        const double x = record.centerX, y = record.centerY;
        const auto centre = convert(x, y);
        for (unsigned i = 0; i < record.count; ++i) {
            const unsigned k = isReversed ? record.count - 1 - i : i;
            const double dx = signX * double(record.dx[k]), dy = signY * double(record.dy[k]);
            // Aslant, each point goes through the view by itself. Otherwise only the centre does,
            // and the scaled offsets are added in pixels.
            add(isAslant ? convert(x + dx, y + dy) : move(centre, map_.length(dx), map_.length(dy)));
        }
    };
    // The whole curve, which ends where it begins. The second quarter begins on the axis where the first one ends.
    const auto closed = [&](auto convert, auto move, auto& points) {
        const unsigned last = record.count - 1;
        // If the quarter ends nearer the y axis, next is 1: offsets from (10,0) to (0,10) are
        // followed by signs (-1,1), read backwards from (0,10) to (-10,0). If it ends nearer the x
        // axis, signs (1,-1) follow instead. Reading every second quarter backwards keeps the four
        // joined.
        const int next = std::abs(record.dx[last]) < std::abs(record.dy[last]) ? 1 : -1;
        const auto add = [&](const auto& p) { points.push_back(p); };
        quarter(1, 1, false, convert, move, add);
        quarter(-next, next, true, convert, move, add);
        quarter(-1, -1, false, convert, move, add);
        quarter(next, -next, true, convert, move, add);
    };

    if (canvas_.isSmooth()) {
        exact_.clear();
        closed([&](double x, double y) { return map_.exactUp(x, y); },
               [](platform::RealPoint p, double dx, double dy) {
                   return platform::RealPoint{p.x + dx, p.y + dy};
               },
               exact_);
        return smoothStroke(exact_, job);
    }
    const auto movePixel = [](POINT p, double dx, double dy) {
        // Cutting towards 0 keeps mirrored offsets mirrored: round a centre at 100, 2.7 and -2.7
        // give 102 and 98, where floor would give 102 and 97.
        return POINT{platform::to_int(p.x + std::trunc(dx)), platform::to_int(p.y + std::trunc(dy))};
    };
    const bool isWide = job.width > 1;
    if (isWide) {
        // The map's run conversions may leave points_ longer than their run, and closed only
        // appends. Without this, old points would be joined to the curve.
        points_.clear();
        closed([&](double x, double y) { return map_.down(x, y); }, movePixel, points_);
        canvas_.wideRun(points_, job.colour, job.width);
    }
    if (isWide && !rules_.thinOverWide) return;
    // Unlike the closed curve, these four lists all follow the order of the record, so entry k of
    // each is the same offset with other signs.
    std::array<Points, 4> parts;
    constexpr int kSigns[][2] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    for (int i = 0; i < 4; ++i)
        quarter(
            kSigns[i][0], kSigns[i][1], false, [&](double x, double y) { return map_.up(x, y); }, movePixel,
            [&](POINT p) { parts[i].push_back(p); });
    canvas_.thinQuarters(parts, job.colour);
}

// ---- Smoothed ------------------------------------------------------------------------------------------------------

void UnitPainter::smoothRuns(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        map_.exactUp({run->count, run->x, run->y}, exact_);
        smoothStroke(exact_, job);
    }
}

// Pieces that meet end to end, as the dashes on the chords of a curve, are one stroke. Dots may lie between them.
void UnitPainter::smoothPairs(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        const auto isSame = [run](unsigned i, unsigned k) { return run->x[i] == run->x[k] && run->y[i] == run->y[k]; };
        map_.exactUp({run->count, run->x, run->y}, exact_);
        std::size_t start = 0, end = 0;  // of the stroke that is gathered, in the list itself
        const auto finish = [&] {
            if (start < end) smoothStroke({&exact_[start], end - start}, job);
            start = end;
        };
        bool hasDots = false;
        for (unsigned i = 0, last = 0; i + 1 < run->count; i += 2) {
            if (isSame(i, i + 1)) {
                hasDots = true;
                continue;
            }
            // Dots leave last alone, so it still names the end of the latest real piece. Before
            // the first piece the stroke is empty and finish draws nothing.
            if (!isSame(last, i)) finish();
            // end never passes i, so no point is overwritten before it is read. A joint stays in
            // twice: pieces A-B, B-C and D-E give the strokes A B B C and D E.
            exact_[end++] = exact_[i], exact_[end++] = exact_[i + 1];
            last = i + 1;
        }
        finish();
        if (hasDots) smoothDots(*run, job);
    }
}

// Where a piece ends there is paint already; a dot on it would stand out.
void UnitPainter::smoothDots(const Run& run, const Job& job) {
    const auto at = [&run](unsigned i) { return std::pair(run.x[i], run.y[i]); };
    std::vector<std::pair<unsigned, unsigned>> ends;
    for (unsigned i = 0; i + 1 < run.count; i += 2)
        if (at(i) != at(i + 1)) ends.insert(ends.end(), {at(i), at(i + 1)});
    // The binary search below needs this order. Only the ends of pieces in this run count: a dot
    // on the middle of a piece is still drawn.
    std::ranges::sort(ends);
    for (unsigned i = 0; i + 1 < run.count; i += 2) {
        if (at(i) != at(i + 1) || std::ranges::binary_search(ends, at(i))) continue;
        const platform::RealPoint dot = map_.exactUp(run.x[i], run.y[i]);
        smoothStroke({&dot, 1}, job);
    }
}

void UnitPainter::smoothStroke(std::span<const platform::RealPoint> up, const Job& job) {
    fitStroke(up, job.width, slack_, fitted_);
    if (fitted_.size() > 1) return canvas_.stroke(fitted_, job.colour, job.width);
    // A single fitted point becomes the pixel it lies in, whatever the width; an empty list draws
    // nothing. Floor takes 7.9 to 7 and -0.3 to -1, where truncation would move the latter into
    // pixel 0.
    for (const platform::RealPoint p : fitted_)
        canvas_.dot({platform::to_int(std::floor(p.x)), platform::to_int(std::floor(p.y))}, job.colour);
}
}  // namespace draw
