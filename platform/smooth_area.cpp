#include "platform/smooth_area.h"

#include <bit>
#include <cmath>
#include <utility>

#include "platform/edge_sums.h"
#include "platform/smooth_blend.h"

namespace platform {
namespace {
constexpr int kBits = 64;

// The pixels inside the limits that figures may touch: none if a point lies too far away to be counted with.
RECT boxOf(std::span<const Figure> figures, std::span<const Figure> others, const RECT& limits) {
    constexpr double kFarthest = 1e18;
    double left = kFarthest, top = kFarthest, right = -kFarthest, bottom = -kFarthest;
    bool isPlaced = true;
    for (const auto& part : {figures, others})
        for (const Figure& figure : part)
            for (const RealPoint p : figure) {
                left = std::min(left, p.x), right = std::max(right, p.x);
                top = std::min(top, p.y), bottom = std::max(bottom, p.y);
                isPlaced &= std::abs(p.x) < kFarthest && std::abs(p.y) < kFarthest;
            }
    if (!isPlaced) return {};
    const auto pixel = [](double v, int first, int end) {
        return static_cast<int>(std::clamp<double>(v + 0.5, first, end));
    };
    return {pixel(left, limits.left, limits.right), pixel(top, limits.top, limits.bottom),
            pixel(right + 1, limits.left, limits.right), pixel(bottom + 1, limits.top, limits.bottom)};
}

// The sums of the changes up to each of four pixels, beginning with the sum before them.
Shares summed(Shares changes, float before) {
    changes += __builtin_shufflevector(changes, Shares{}, 4, 0, 1, 2);
    return changes + __builtin_shufflevector(changes, Shares{}, 4, 4, 0, 1) + before;
}
// By the alternate rule: covered once is inside, twice is outside, and so on.
Shares alternated(Shares sums) {
    const Shares pairs = __builtin_convertvector(__builtin_convertvector(sums / 2 + 0.5f, Whole), Shares);
    return magnitude(sums - 2 * pairs);
}

// What a pixel takes of the colour, for the share of it that is covered.
struct Opacity {
    float gain = 1;
    // Only for translucent colours. `ground` is the power of 2 that tells how much of the ground the colour lets
    // through. `width` widens an area that is thinner than a pixel to a whole one.
    float ground = 0, width = 1;

    Shares operator()(Shares covered) const {
        Shares taken = atMost1(covered * gain);
        if (ground == 0) return taken;
        // Two areas that share a pixel let as much through as one that covers it.
        const float all = 1 - std::exp2(ground);
        for (int i = 0; i < kAtOnce; ++i)
            if (taken[i] > 0 && covered[i] < 1)
                taken[i] = std::min(taken[i], (1 - std::exp2(ground * std::min(1.0f, covered[i] * width))) / all);
        return taken;
    }
};
}  // namespace

struct SmoothAreas::Shape {
    std::span<const Figure> figures;
    Fill rule = Fill::winding;
    enum { isAlone, hasHoles, hasOtherBorder } kind = isAlone;
    std::span<const Figure> others = {};  // the holes; or with them each pixel keeps the larger share
    Opacity opacity = {};

    Shares shares(Shares sum, Shares other) const {
        sum = rule == Fill::winding ? atMost1(magnitude(sum)) : alternated(magnitude(sum));
        if (kind == isAlone) return opacity(sum);
        other = atMost1(magnitude(other));
        if (kind == hasOtherBorder) return opacity(sum > other ? sum : other);
        return opacity(sum > other ? sum - other : Shares{});
    }
};

void SmoothAreas::gather(const Shape& shape, const RECT& box, const Surface& surface) {
    const int columns = box.right - box.left, rows = box.bottom - box.top;
    groups_ = (columns + EdgeSums::kSpare + kAtOnce - 1) / kAtOnce;
    words_ = (groups_ + kBits - 1) / kBits;
    const auto cells = static_cast<std::size_t>(rows) * static_cast<std::size_t>(groups_ * kAtOnce);
    changes_.enlarge(shape.kind == Shape::isAlone ? cells : 2 * cells);
    changed_.enlarge(static_cast<std::size_t>(rows) * static_cast<std::size_t>(words_));

    const auto touch = [&](int y, int first, int end) {
        __builtin_prefetch(surface.row(box.top + y) + box.left + first, 1);
        std::uint64_t* const changed = changed_.data() + static_cast<std::ptrdiff_t>(y) * words_;
        for (int i = first / kAtOnce; i <= end / kAtOnce; ++i) changed[i / kBits] |= std::uint64_t{1} << i % kBits;
    };
    EdgeSums sums{changes_.data(), groups_ * kAtOnce, box.left, box.top, columns, rows};
    const auto add = [&](const Figure& figure, bool isReversed) {
        for (std::size_t i = 0, last = figure.size() - 1; i < figure.size(); last = i++)
            sums.add(figure[isReversed ? i : last], figure[isReversed ? last : i], touch);
    };
    for (const Figure& figure : shape.figures) add(figure, false);
    sums.changes = sums.row(rows);
    // Holes run the same way round, so that they don't fill each other where they overlap.
    for (const Figure& figure : shape.others) add(figure, shape.kind == Shape::hasHoles && signedArea(figure) < 0);
}

void SmoothAreas::paint(const Shape& shape, const RECT& box, const Blend& blend) {
    const int rows = box.bottom - box.top;
    const auto take = [](float* changes, float& before) {
        const Shares sums = summed(load<Shares>(changes), before);
        std::memset(changes, 0, sizeof sums);
        before = sums[kAtOnce - 1];
        return sums;
    };
    for (int y = 0; y < rows; ++y) {
        constexpr float kNothing = 1e-3f;
        float* const changes = changes_.data() + static_cast<std::ptrdiff_t>(y) * groups_ * kAtOnce;
        float* const others = changes + static_cast<std::ptrdiff_t>(rows) * groups_ * kAtOnce;
        std::uint64_t* const changed = changed_.data() + static_cast<std::ptrdiff_t>(y) * words_;
        float sum = 0, other = 0;  // of the pixel before
        int next = 0;
        const auto fillTo = [&](int group) {
            if (next < group && std::abs(sum) + std::abs(other) > kNothing)
                if (const Shares same = shape.shares(Shares{} + sum, Shares{} + other); same[0] > kNothing)
                    blend.run(box.top + y, box.left + next * kAtOnce, box.left + group * kAtOnce, same[0]);
            next = group + 1;
        };
        for (int word = 0; word < words_; ++word)
            for (std::uint64_t left = std::exchange(changed[word], 0); left; left &= left - 1) {
                const int group = word * kBits + std::countr_zero(left);
                fillTo(group);
                const Shares sums = take(changes + group * kAtOnce, sum);
                const bool isAlone = shape.kind == Shape::isAlone;
                blend(box.top + y, box.left + group * kAtOnce,
                      shape.shares(sums, isAlone ? Shares{} : take(others + group * kAtOnce, other)));
            }
        fillTo(groups_);
    }
}

void SmoothAreas::draw(const Surface& surface, const Area* clip, const Shape& shape, DWORD colour) {
    const Visible visible(surface, clip, boxOf(shape.figures, shape.others, boxOf(surface)));
    if (isEmpty(visible.box)) return;
    gather(shape, visible.box, surface);
    paint(shape, visible.box, Blend(visible.surface, visible.clip, colour));
}

void SmoothAreas::cover(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule,
                        DWORD colour) {
    draw(surface, clip, {figures, rule}, colour);
}

// The edge lies outside the borders. Which side that is depends on the direction in which they run, and fonts disagree
// about it. So the borders are moved to both sides, and each pixel takes the larger of the two shares.
void SmoothAreas::coverWithEdge(const Surface& surface, const Area* clip, std::span<const Figure> figures,
                                DWORD colour) {
    constexpr double kEdge = 0.5;
    // A tip that would reach further comes from a chord of a curve: the curve itself begins in another direction.
    constexpr Corners kMitred{.longest = 8};
    const std::size_t n = figures.size();
    moved_.resize(std::max(moved_.size(), 2 * n));
    for (std::size_t i = 0; i < 2 * n; ++i) {
        moved_[i].clear();
        addBorder(figures[i % n], i < n ? kEdge : -kEdge, kMitred, moved_[i]);
    }
    const std::span<const Figure> moved(moved_.data(), 2 * n);
    draw(surface, clip, {moved.first(n), Fill::winding, Shape::hasOtherBorder, moved.last(n)}, colour);
}

// Pieces of which nothing shows are left out, so there is an outline for each row of the others.
void SmoothAreas::coverStroke(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                              const LineForm& form, DWORD colour) {
    if (points.empty()) return;
    const double reach = reachOf(width, form.isRound);
    const Visible visible(surface, clip, paintedBox(boxOf(surface), points, reach));
    if (isEmpty(visible.box)) return;
    const auto isSeen = [&](std::size_t i) { return !isEmpty(visible.partFor(points[i], points[i + 1], reach)); };
    const std::size_t pieces = points.size() - 1;
    std::size_t start = 0, rows = 0;
    if (points.front() == points.back())  // it stays closed there, unless the piece isn't seen
        while (start < pieces && isSeen(start)) ++start;
    seen_.assign(pieces == 0, points[0]);
    for (std::size_t i = start; i <= start + pieces; ++i) {
        const std::size_t at = i < pieces ? i : i - pieces;
        if (i < start + pieces && isSeen(at)) {
            if (seen_.empty()) seen_.push_back(points[at]);
            seen_.push_back(points[at + 1]);
        } else if (!seen_.empty()) {
            if (rows == moved_.size()) moved_.emplace_back();
            strokeOutline(seen_, width, form, moved_[rows++]);
            seen_.clear();
        }
    }
    draw(surface, clip, {{moved_.data(), rows}}, colour);
}

void SmoothAreas::fill(const Surface& surface, const Area* clip, std::span<const Figure> figures, DWORD colour) {
    const Extent extent = extentOf(figures);
    if (!(extent.border > 0)) return;
    constexpr double kThinnest = 1.0 / 256, kShort = 20;
    constexpr double kMostGain = 1.5;  // leaves 6 % of the ground in a seam; more would make slanted bands too thick
    double thickness = extent.thickness();
    // A figure that crosses itself, like a bow, may seem to have no area.
    if (thickness < kThinnest) thickness = kMostGain;
    const double width = std::max(1 / thickness, 1.0);
    Opacity opacity{
        static_cast<float>(std::max(width, std::min(thickness * std::max(1.0, kShort / extent.border), kMostGain)))};
    if (const DWORD alpha = colour >> 24; alpha < 255) {
        opacity.ground = std::log2(1 - static_cast<float>(alpha) / 255);
        opacity.width = static_cast<float>(width);
    }
    draw(surface, clip,
         {figures.first(1), Fill::alternate, figures.size() > 1 ? Shape::hasHoles : Shape::isAlone, figures.subspan(1),
          opacity},
         colour);
}
}  // namespace platform
