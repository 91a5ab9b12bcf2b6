#include "kykernel/draw/Dashes.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace kydraw {
using platform::RealPoint;

namespace {
double distance(RealPoint a, RealPoint b) { return std::sqrt((b.x - a.x) * (b.x - a.x) + (b.y - a.y) * (b.y - a.y)); }
// The scalar product of the ways from a to b and from c to d: above 0 if they lead in the same direction.
double product(RealPoint a, RealPoint b, RealPoint c, RealPoint d) {
    return (b.x - a.x) * (d.x - c.x) + (b.y - a.y) * (d.y - c.y);
}
}  // namespace

void orderDots(platform::Figure& pieces) {
    constexpr std::size_t kNoDot = -1;
    constexpr RealPoint kNowhere{HUGE_VAL, HUGE_VAL};
    std::size_t first = 0;
    while (first < pieces.size() && !(pieces[first] == pieces[first + 1])) first += 2;
    if (first == pieces.size()) return;
    std::vector<std::tuple<double, double, std::size_t>> ends;  // with the places that dots have in the list
    ends.reserve(pieces.size());
    for (std::size_t i = 0; i < pieces.size(); i += 2) {
        const RealPoint &from = pieces[i], &to = pieces[i + 1];
        ends.emplace_back(from.x, from.y, from == to ? i : kNoDot);
        if (!(from == to)) ends.emplace_back(to.x, to.y, kNoDot);
    }
    std::ranges::sort(ends);
    for (std::size_t i = 1; i < ends.size(); ++i) {
        const auto& [x, y, dot] = ends[i - 1];
        if (dot != kNoDot && x == std::get<0>(ends[i]) && y == std::get<1>(ends[i]))
            pieces[dot] = pieces[dot + 1] = kNowhere;
    }
    std::erase(pieces, kNowhere);

    // The next piece begins before the dot rather than behind it.
    for (std::size_t i = 2; i + 2 < pieces.size(); i += 2) {
        const RealPoint &before = pieces[i - 1], &dot = pieces[i], &next = pieces[i + 2];
        if (!(dot == pieces[i + 1]) || product(before, next, next, dot) < 0) continue;
        const auto place = pieces.begin() + static_cast<std::ptrdiff_t>(i);
        std::rotate(place, place + 2, pieces.end());
        return;
    }
}

namespace {
// 0 if the second line doesn't go on where the first one ends: those of a polyline may all begin at their left ends,
// and then there is a corner between them.
double gapBetween(std::span<const RealPoint> line, std::span<const RealPoint> next) {
    constexpr double kBack = -1e-6;  // a gap may also begin at a right angle
    const RealPoint &from = line.back(), &to = next.front();
    const bool isGap =
        product(line[line.size() - 2], from, from, to) >= kBack && product(from, to, to, next[1]) >= kBack;
    return isGap ? distance(from, to) : 0;
}

// How long a dash is, and the gaps beside it: 0 where the whole line ends or has a corner.
struct Place {
    double before, length, after;

    bool isInside() const { return before > 0 && after > 0; }
    double gap() const { return isInside() ? std::min(before, after) : std::max(before, after); }
    // Much shorter than its gaps, or without any no longer than a pixel. Hardly a line type has just this ratio: there
    // the last digits would tell which of its dashes are short.
    bool isShort() const { return length <= (gap() > 0 ? 0.45 * gap() : 1); }
};

std::vector<Place> placesOf(std::span<const Dash> dashes) {
    std::vector<Place> places;
    places.reserve(dashes.size());
    double before = 0, longest = 0;
    for (std::size_t i = 0; i < dashes.size(); ++i) {
        const auto& line = dashes[i].line;
        const RealPoint& middle = line[line.size() / 2];  // closed curves have a length, too
        const double after = i + 1 < dashes.size() ? gapBetween(line, dashes[i + 1].line) : 0;
        places.push_back({before, distance(line.front(), middle) + distance(middle, line.back()), after});
        longest = std::max(longest, before = after);
    }
    // A closed curve may end in a gap, which is no longer than the others.
    if (const double last = gapBetween(dashes.back().line, dashes.front().line); last <= 1.01 * longest)
        places.front().before = places.back().after = last;
    return places;
}

// Does a line begin so close to a corner that a flat end would cut into it? The chords of a curve have none.
template <class Point>
bool hasCornerNear(Point begin, Point end, double reach) {
    constexpr double kChords = 0.9;  // the least cosine between two
    if (end - begin < 3) return false;
    const double first = distance(begin[0], begin[1]), second = distance(begin[1], begin[2]);
    return first < reach && product(begin[0], begin[1], begin[1], begin[2]) < kChords * first * second;
}

// Takes a dot's width off its length.
void shorten(std::span<RealPoint> line, double length, double width) {
    const double share = length > width ? 1 - width / length : 0;
    const RealPoint middle{(line.front().x + line.back().x) / 2, (line.front().y + line.back().y) / 2};
    for (RealPoint& p : line) p = {middle.x + (p.x - middle.x) * share, middle.y + (p.y - middle.y) * share};
}
}  // namespace

void formDashes(std::span<Dash> dashes, double width) {
    const std::vector<Place> places = placesOf(dashes);
    // A line of dots may end in a longer piece, which is as thin as they are.
    const bool isDotted = places.front().isShort() && std::ranges::all_of(places, [](const Place& place) {
                              return place.isShort() || place.after == 0;
                          });
    double usual = 0;  // the length of a dot
    for (const Place& place : places)
        if (place.isInside() && place.isShort()) usual = place.length;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const auto& [before, length, after] = places[i];
        const double gap = places[i].gap();
        // At an end it may also be what is left of a dash, which keeps the line's width, or a corner would open.
        const bool isWhole = places[i].isInside() || length == 0 || std::abs(length - usual) < 0.1 * usual;
        const bool isShort = places[i].isShort() && (isWhole || isDotted);
        Dash& dash = dashes[i];
        dash.isDot = isShort || isDotted;
        dash.width = dash.isDot && gap > 0 ? std::clamp(gap * 2 / 3, std::max(width / 2, 2.0), width) : width;
        if (isShort) {
            shorten(dash.line, length, dash.width);
            continue;
        }
        dash.form = {true, before > 0, after > 0};
        if (before > 0 && hasCornerNear(dash.line.begin(), dash.line.end(), width / 2))
            dash.line = dash.line.subspan(1), dash.form.hasFlatStart = false;
        if (after > 0 && hasCornerNear(dash.line.rbegin(), dash.line.rend(), width / 2))
            dash.line = dash.line.first(dash.line.size() - 1), dash.form.hasFlatEnd = false;
    }
}
}  // namespace kydraw
