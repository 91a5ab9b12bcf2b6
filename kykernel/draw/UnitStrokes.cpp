// The kinds that are drawn as lines.
#include <array>

#include "kykernel/draw/UnitPainter.h"
#include "platform/error.h"

namespace draw {
using Run = SpaceData::stuPointRunUnit;

void UnitPainter::line(const Coords<unsigned>& ends, const Job& job) {
    const bool isWide = job.width > 1;
    if (isWide) {
        const auto wide = map_.down(ends, points_);
        canvas_.wideLine(wide[0], wide[1], job.colour, job.width);
    }
    if (!isWide || rules_.thinOverWide) canvas_.thin(map_.up(ends, points_), job.colour);
}

void UnitPainter::pairs(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        for (unsigned i = 0; i + 1 < run->count; i += 2) line({2, run->x + i, run->y + i}, job);
    }
}

void UnitPainter::runs(const Run* first, const Job& job) {
    const bool isWide = job.width > 1;
    if (isWide)
        for (const Run* run = first; run; run = run->next)
            canvas_.wideRun(map_.down({run->count, run->x, run->y}, points_), job.colour, job.width);
    if (isWide && !rules_.thinOverWide) return;
    for (const Run* run = first; run; run = run->next)
        canvas_.thin(map_.up({run->count, run->x, run->y}, points_), job.colour);
}

void UnitPainter::text(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next)
        canvas_.text(map_.up({run->count, run->x, run->y}, points_), job.colour);
}

void UnitPainter::quarters(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuQuarteredDisperseCirclePropery>();
    KY_ASSERT(record.count >= 2);
    if (record.count < 2) return;

    // The offsets of a curve that lies along the axes are mirrored in pixels, so that all quarters are alike.
    const bool isAslant = job.unit.kind() == SpaceData::kQuarteredDisperseEllipse && isTurned_;
    const auto quarter = [&](double signX, double signY, auto convert) {
        const double x = record.centerX, y = record.centerY;
        const POINT centre = convert(x, y);
        const auto moved = [&](int from, double by) { return platform::to_int(from + std::trunc(map_.length(by))); };
        Points points(record.count);
        for (unsigned i = 0; i < record.count; ++i) {
            const double dx = signX * record.dx[i], dy = signY * record.dy[i];
            points[i] = isAslant ? convert(x + dx, y + dy) : POINT{moved(centre.x, dx), moved(centre.y, dy)};
        }
        return points;
    };
    const auto whole = [&](auto convert) {
        return std::array{quarter(1, 1, convert), quarter(-1, 1, convert), quarter(-1, -1, convert),
                          quarter(1, -1, convert)};
    };

    const bool isWide = job.width > 1;
    if (isWide)
        for (const Points& points : whole([&](double x, double y) { return map_.down(x, y); }))
            canvas_.wideRun(points, job.colour, job.width);
    if (isWide && !rules_.thinOverWide) return;
    const auto parts = whole([&](double x, double y) { return map_.up(x, y); });
    for (unsigned i = 1; i < record.count; ++i)
        for (const Points& points : parts) canvas_.thin({&points[i - 1], 2}, job.colour);
}
}  // namespace draw
