#include "kykernel/draw/Dashes.h"

#include <algorithm>
#include <tuple>

#include "kykernel/draw/Pieces.h"

namespace kydraw {
using platform::RealPoint;

namespace {
void orderDots(platform::Figure& pieces) {
    constexpr std::size_t kNoDot = -1;
    constexpr RealPoint kNowhere{HUGE_VAL, HUGE_VAL};
    std::vector<std::tuple<double, double, std::size_t>> ends;  // with the places that dots have in the list
    ends.reserve(pieces.size());
    for (std::size_t i = 0; i < pieces.size(); ++i)
        ends.emplace_back(pieces[i].x, pieces[i].y, pieces[i] == pieces[i ^ 1] ? i / 2 * 2 : kNoDot);
    std::ranges::sort(ends);
    for (std::size_t i = 1; i < ends.size(); ++i) {
        const auto& [x, y, dot] = ends[i - 1];
        const auto& [nextX, nextY, next] = ends[i];
        if (x == nextX && y == nextY && dot < next) pieces[dot] = pieces[dot + 1] = kNowhere;
    }
    std::erase(pieces, kNowhere);

    // A dot may be listed before the piece that leads to it.
    for (std::size_t i = 2; i + 2 < pieces.size(); i += 2)
        if (pieces[i] == pieces[i + 1] && dot(pieces[i + 2] - pieces[i - 1], pieces[i] - pieces[i + 2]) >= 0)
            std::swap_ranges(&pieces[i], &pieces[i + 2], &pieces[i + 2]);
}
}  // namespace

void orderPieces(platform::Figure& pieces, bool isThin) {
    std::size_t dots = 0, gap = 2;
    for (std::size_t i = 0; i < pieces.size(); i += 2) dots += pieces[i] == pieces[i + 1];
    const bool isDotted = 2 * dots == pieces.size();
    if (dots > 0 && !(isThin && isDotted)) orderDots(pieces);
    if (isDotted || !(pieces.front() == pieces.back())) return;
    while (gap < pieces.size() && pieces[gap] == pieces[gap - 1]) gap += 2;
    if (gap < pieces.size()) std::ranges::rotate(pieces, &pieces[gap] - &pieces[0] + pieces.begin());
}

namespace {
// There is no gap where the next dash doesn't go on ahead: the segments of a polyline may all begin at their left ends,
// and then there is a corner between two dashes.
void setGaps(std::span<Dash> dashes) {
    constexpr double kBack = -1e-6;  // a gap may also begin at a right angle
    double longest = 0;
    for (Dash& dash : dashes) {
        const bool isLast = &dash == &dashes.back();
        Dash& next = isLast ? dashes.front() : (&dash)[1];
        const RealPoint end = dash.line.back(), start = next.line.front(), gap = start - end;
        if (dot(end - dash.line.end()[-2], gap) < kBack || dot(gap, next.line[1] - start) < kBack) continue;
        if (isLast && length(gap) > 1.01 * longest) continue;  // a closed curve may end in a gap like the others
        dash.after = next.before = length(gap);
        longest = std::max(longest, dash.after);
    }
}

// Does a line begin so close to a corner that a flat end would cut into it? The chords of a curve have none.
template <class Point>
bool beginsAtCorner(Point begin, Point end, double width) {
    constexpr double kChords = 0.9;  // the least cosine between two
    if (end - begin < 3) return false;
    const RealPoint rest = begin[1] - begin[0], side = begin[2] - begin[1];
    return length(rest) < width / 2 && dot(rest, side) < kChords * length(rest) * length(side);
}

// Takes a dot's width off its length. A corner in it stays in its place.
void shorten(std::span<RealPoint> line, double length, double width) {
    const double share = length > width ? 1 - width / length : 0;
    const RealPoint middle = (line[(line.size() - 1) / 2] + line[line.size() / 2]) * 0.5;
    for (RealPoint& p : line) p = middle + (p - middle) * share;
}
}  // namespace

std::vector<Dash> wideDashes(std::span<RealPoint> pieces, double width) {
    std::vector<Dash> dashes;
    dashes.reserve(pieces.size() / 2);
    eachLine(pieces, [&](std::span<RealPoint> line) {
        const RealPoint& middle = line[line.size() / 2];  // closed curves have a length, too
        dashes.push_back({line, length(middle - line.front()) + length(line.back() - middle), width});
    });
    setGaps(dashes);

    // All dots of a line are alike: as long as the shortest dash, and fit for the gaps beside that.
    double shortest = HUGE_VAL, gap = 0, sum = 0;
    for (const Dash& dash : dashes) {
        sum += dash.length;
        const double beside = std::min(dash.before, dash.after);
        if (beside == 0) continue;
        if (dash.length < 0.9 * shortest) shortest = dash.length, gap = 0;
        if (dash.length <= 1.1 * shortest) gap = std::max(gap, beside);  // that at an end may be smaller
    }
    // Hardly a line type has just this ratio: there the last digits would tell which of its dashes are short.
    constexpr double kShort = 0.45;
    const double longestDot = gap == 0 ? 1 : shortest < kShort * gap ? 1.5 * shortest : 0;
    // A line of dots may end in a longer piece, which is as thin as they are.
    const bool isDotted = sum < kShort * gap * static_cast<double>(dashes.size());
    const double dotWidth = gap > 0 ? std::min(std::max({gap * 2 / 3, width / 2, 2.0}), width) : width;
    for (Dash& dash : dashes) {
        const auto line = dash.line;
        dash.isDot = isDotted || dash.length <= longestDot;
        if (dash.isDot) {
            shorten(line, dash.length, dash.width = dotWidth);
        } else {
            dash.form.hasFlatStart = dash.before > 0 && !beginsAtCorner(line.begin(), line.end(), width);
            dash.form.hasFlatEnd = dash.after > 0 && !beginsAtCorner(line.rbegin(), line.rend(), width);
        }
    }
    return dashes;
}
}  // namespace kydraw
