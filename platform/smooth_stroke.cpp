/*
 * Turns a stroke into its outline, notes for each row how the outline's edges change the covered
 * share from one pixel to the next, then sums these changes along the row and blends four pixels
 * at a time. One bit per group of four tells where changes lie, so that empty stretches are
 * skipped. Both buffers outlive the call and must be all 0 when the next one begins, since its
 * rows are laid out anew.
 */
#include "platform/smooth_stroke.h"

#include <bit>
#include <cmath>
#include <utility>

#include "platform/edge_sums.h"
#include "platform/smooth_blend.h"
#include "platform/stroke.h"

namespace platform {
namespace {
constexpr int kBits = 64;

// The first group from this one on whose bit is set, or the number of groups.
int nextChanged(const std::uint64_t* changed, int group, int groups) {
    // The shift drops the groups before this one: group 70 looks at word 1 from bit 6 on.
    std::uint64_t word = changed[group / kBits] >> group % kBits;
    while (!word) {
        group = (group / kBits + 1) * kBits;
        if (group >= groups) return groups;
        word = changed[group / kBits];
    }
    return group + std::countr_zero(word);
}
}  // namespace

void SmoothStrokes::draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                         DWORD colour) {
    strokeOutline(points, width, outline_);
    if (outline_.empty()) return;
    const auto [left, right] = std::ranges::minmax(outline_, {}, &RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(outline_, {}, &RealPoint::y);
    const auto pixel = [](double v, int end) { return static_cast<int>(std::clamp<double>(v + 0.5, 0, end)); };
    // Pixel centres lie at whole numbers: an outline from 2.3 to 5.6 takes columns 2 to 6, as
    // pixel 6 begins at 5.5.
    const RECT box{pixel(left.x, surface.width), pixel(top.y, surface.height), pixel(right.x + 1, surface.width),
                   pixel(bottom.y + 1, surface.height)};
    if (box.left >= box.right || box.top >= box.bottom) return;

    const int columns = box.right - box.left, rows = box.bottom - box.top;
    const int groups = (columns + EdgeSums::kSpare + kAtOnce - 1) / kAtOnce, words = (groups + kBits - 1) / kBits;
    const auto enlarge = [rows](auto& list, int perRow) {
        list.resize(std::max(list.size(), static_cast<std::size_t>(rows) * static_cast<std::size_t>(perRow)));
    };
    enlarge(changes_, groups * kAtOnce);
    enlarge(changed_, words);
    const auto changed = [&](int y) { return changed_.data() + static_cast<std::ptrdiff_t>(y) * words; };
    const EdgeSums sums{changes_.data(), groups * kAtOnce, box.left, box.top, columns, rows};
    // Starting from the last point closes the outline.
    for (RealPoint last = outline_.back(); const RealPoint p : outline_)
        sums.add(std::exchange(last, p), p, [&](int y, int first, int end) {
            for (int i = first / kAtOnce; i <= end / kAtOnce; ++i)
                changed(y)[i / kBits] |= std::uint64_t{1} << i % kBits;
        });

    const Blend blend(surface, clip, colour);
    for (int y = 0; y < rows; ++y) {
        constexpr float kNothing = 1e-3f;
        float covered = 0;  // of the pixel before, without a limit
        for (int i = 0; i < groups; ++i) {
            // Without a change the share stays as it was, so groups may be skipped only where it
            // is about 0. Rounding may leave a trace of it.
            if (std::abs(covered) < kNothing && (i = nextChanged(changed(y), i, groups)) == groups) break;
            float* const changes = sums.row(y) + i * kAtOnce;
            Shares shares = load<Shares>(changes);
            std::memset(changes, 0, sizeof shares);
            shares += __builtin_shufflevector(shares, Shares{}, 4, 0, 1, 2);
            // Now each place holds the sum of the changes up to it: 0.25, 0.75, 0, -1 become 0.25,
            // 1, 1, 0.
            shares += __builtin_shufflevector(shares, Shares{}, 4, 4, 0, 1) + covered;
            covered = shares[kAtOnce - 1];
            // The sign only tells which way round the outline runs. The limit comes after covered
            // is kept: where 2 layers lie, one may end and 1 must remain.
            shares = shares < 0 ? -shares : shares;
            blend(box.top + y, box.left + i * kAtOnce, shares < 1 ? shares : Shares{} + 1);
        }
        // Groups that were skipped had no bit and so no changes, thus the whole row is 0 again.
        std::fill_n(changed(y), words, 0);
    }
}
}  // namespace platform
