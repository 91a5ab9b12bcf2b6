/*
 * Each round takes a fresh picture of the strokes' ends and straight parts, asks placeOf for a
 * better place for each end, and writes the answers into a copy, so no end sees another's move
 * before the next round. placeOf tries its rules in a fixed order and takes the first answer.
 * Joining comes afterwards and looks only at distance and bend, so it finds the ends that the
 * moves have brought to one place. Strokes need at least two points, since an end's way is taken
 * from its neighbour.
 */
#include "fonts/Joints.h"

#include <algorithm>
#include <limits>
#include <optional>

namespace {

constexpr double kReach = 110;  // how far an end moves to meet another stroke

// stroke is an index into the vector the ends were taken from, so an end is stale once strokes are
// erased. If the last two points coincide, way is zero and the end counts as straight.
struct End {
    std::size_t stroke;
    bool isLast;
    KtGePoint2d point;
    KtGeVector2d way;  // out of the stroke
    bool isStraight() const { return ::isStraight(way); }
};

std::vector<End> endsOf(const std::vector<Polyline>& strokes) {
    std::vector<End> ends;
    for (std::size_t i = 0; i < strokes.size(); ++i) {
        const Polyline& s = strokes[i];
        ends.push_back({i, false, s.front(), direction(s[1], s.front())});
        ends.push_back({i, true, s.back(), direction(s[s.size() - 2], s.back())});
    }
    return ends;
}

std::vector<std::vector<Part>> partsOfAll(const std::vector<Polyline>& strokes) {
    std::vector<std::vector<Part>> parts;
    for (const Polyline& stroke : strokes) parts.push_back(partsOf(stroke));
    return parts;
}

// What is known of the strokes while their ends look for each other.
struct Joints {
    const std::vector<Polyline>& strokes;
    const std::vector<KtGePoint2d>& crossings;
    const Outline& shape;
    // Both are built from strokes, so they must be declared after it. parts has the same indexes
    // as strokes.
    std::vector<End> ends = endsOf(strokes);
    std::vector<std::vector<Part>> parts = partsOfAll(strokes);

    std::optional<KtGePoint2d> crossingNear(const End& end) const;
    std::vector<End> endsNear(const End& end, double reach) const;
    KtGePoint2d meetingOf(const std::vector<End>& near) const;
    std::optional<KtGePoint2d> together(const End& end, double reach) const;
    std::optional<KtGePoint2d> crossedBefore(const End& end) const;
    std::optional<KtGePoint2d> onItsWay(const End& end) const;
    std::optional<KtGePoint2d> placeOf(const End& end) const;
};

// Only the nearest crossing is tried: if a gap in the ink parts it from the end, a farther one
// isn't looked for.
std::optional<KtGePoint2d> Joints::crossingNear(const End& end) const {
    constexpr double kNear = 90;
    const auto distance = [&](KtGePoint2d p) { return p.distanceTo(end.point); };
    const auto nearest =
        std::min_element(crossings.begin(), crossings.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
    if (nearest == crossings.end() || distance(*nearest) >= kNear) return {};
    return shape.isInkBetween(end.point, *nearest) ? std::optional(*nearest) : std::nullopt;
}

// The ends near this one, itself among them, but not the other end of a short stroke.
std::vector<End> Joints::endsNear(const End& end, double reach) const {
    // Under 330 units, a stroke's two ends could take each other for partners and shrink it to a
    // point. The ends of a longer one may meet, which closes a ring.
    const bool isShort = lengthOf(strokes[end.stroke]) < 3 * kReach;  // ё į
    std::vector<End> near;
    for (const End& other : ends) {
        if (isShort && other.stroke == end.stroke && other.isLast != end.isLast) continue;
        if (end.point.distanceTo(other.point) < reach && shape.isInkBetween(end.point, other.point))
            near.push_back(other);
    }
    return near;
}

// Where two strokes cross when they go on, else in the middle. An upright or level stroke keeps its line.
KtGePoint2d Joints::meetingOf(const std::vector<End>& near) const {
    const auto straight = std::find_if(near.begin(), near.end(), [](const End& end) { return end.isStraight(); });
    const bool hasStraight = straight != near.end();
    KtGeVector2d sum;
    std::optional<KtGePoint2d> crossing;
    double sharpest = 0;
    for (const End& a : near) {
        sum = sum + (a.point - KtGePoint2d());
        // With a straight end among them, only crossings on a straight end's line count. Without
        // one, a crossing is sought for just two ends, as three or more seldom share one.
        if (hasStraight ? !a.isStraight() : near.size() > 2) continue;
        for (const End& b : near) {
            const Cut cut = cutOf(a.point, a.way, b.point, b.way);
            // An end paired with itself has turn 0 and is left here, before the quotients of its
            // cut are used.
            if (std::abs(cut.turn) <= sharpest) continue;
            const KtGePoint2d point = a.point + a.way * cut.fromA;
            const auto [least, most] = std::minmax(cut.fromA, cut.fromB);
            // Both ends must go forwards to the crossing, neither by more than kReach: 30 and 90
            // will do, -5 and 40 won't.
            if (least < 0 || most > kReach || !shape.isInk(point)) continue;
            sharpest = std::abs(cut.turn);
            crossing = point;
        }
    }
    if (crossing) return *crossing;
    return hasStraight ? straight->point : KtGePoint2d() + sum / static_cast<double>(near.size());
}

std::optional<KtGePoint2d> Joints::together(const End& end, double reach) const {
    const std::vector<End> near = endsNear(end, reach);
    // The end finds itself too, so one entry means that it has no partner.
    if (near.size() < 2) return {};
    const KtGePoint2d meeting = meetingOf(near);
    // The cross product is the meeting's distance from the end's line. For an upright end at x =
    // 100 and a meeting at x = 103 it is 3, so the end stays.
    const bool leavesItsLine = end.isStraight() && std::abs(cross(meeting - end.point, end.way)) >= 1;
    return leavesItsLine ? std::nullopt : std::optional(meeting);
}

// Two strokes that cross just before they end, end together: K ķ.
std::optional<KtGePoint2d> Joints::crossedBefore(const End& end) const {
    for (const End& other : ends) {
        if (other.stroke == end.stroke || other.isStraight() || end.point.distanceTo(other.point) > 2 * kReach)
            continue;
        const Cut cut = cutOf(end.point, end.way, other.point, other.way);
        if (std::abs(cut.turn) < 0.3) continue;
        const auto [least, most] = std::minmax(cut.fromA, cut.fromB);
        // Both distances are negative when the crossing lies behind both ends. With -40 and -90
        // the ends go to the middle between them; with -5 and -90 one of them is as good as at the
        // crossing already.
        if (most < -10 && least > -1.4 * kReach) return between(end.point, other.point);
    }
    return {};
}

// Where the end, moved along its own way, meets the nearest other stroke, which may itself go on as far.
std::optional<KtGePoint2d> Joints::onItsWay(const End& end) const {
    double nearest = kReach;
    std::optional<KtGePoint2d> meeting;
    for (std::size_t k = 0; k < parts.size(); ++k)
        for (std::size_t i = 0, n = parts[k].size(); i < n; ++i) {
            // The end lies on its own outermost part, and the next one touches that, so both would
            // be met at once. Of 5 parts, the last end skips 3 and 4 and the first end 0 and 1; it
            // may still meet the rest of its stroke.
            const bool isItsOwn = k == end.stroke && (end.isLast ? i + 2 >= n : i < 2);
            const auto& [from, way, length] = parts[k][i];
            const Cut cut = cutOf(end.point, end.way, from, way);
            const bool isParallel = std::abs(cut.turn) < 0.15;  // i ¦
            // fromA may be negative: then the end is drawn back to a stroke that it has overshot.
            if (isItsOwn || isParallel || std::abs(cut.fromA) >= nearest) continue;
            // Only a stroke's outermost parts can be thought longer. Between inner parts, 1 unit
            // makes up for rounding at the corners.
            const double before = i == 0 ? kReach : 1, after = i + 1 == n ? kReach : 1;
            if (cut.fromB < -before || cut.fromB > length + after) continue;
            const KtGePoint2d point = end.point + end.way * cut.fromA;
            if (shape.isInkBetween(end.point, point)) nearest = std::abs(cut.fromA), meeting = point;
        }
    return meeting;
}

// An upright or level stroke stays on its line.
std::optional<KtGePoint2d> Joints::placeOf(const End& end) const {
    // Near partners come before far ones, so that the wide reach is used only when nothing else
    // fits. Straight ends skip the rules that could pull them sideways; onItsWay can't, and
    // together checks for it.
    std::optional<KtGePoint2d> place;
    if (!end.isStraight()) place = crossingNear(end);
    if (!place) place = together(end, kOneLine);
    if (!place && !end.isStraight()) place = crossedBefore(end);
    if (!place) place = onItsWay(end);
    if (!place && !end.isStraight()) place = together(end, kReach);
    return place;
}

}  // namespace

// Twice, since an end may come near others only by its first move.
void moveEndsTogether(std::vector<Polyline>& strokes, const std::vector<KtGePoint2d>& crossings, const Outline& shape) {
    for (int round = 0; round < 2; ++round) {
        std::vector<Polyline> moved = strokes;
        const Joints joints{strokes, crossings, shape};
        for (const End& end : joints.ends)
            if (const auto place = joints.placeOf(end))
                (end.isLast ? moved[end.stroke].back() : moved[end.stroke].front()) = *place;
        // joints refers to strokes, so they may change only when all places have been found.
        strokes = std::move(moved);
    }
}

// The straightest first.
void joinStrokes(std::vector<Polyline>& strokes) {
    constexpr double kTogether = 20;
    // A join changes indexes and ends, so the search starts anew. Each pass removes one stroke,
    // which brings the loop to its end.
    for (;;) {
        const std::vector<End> ends = endsOf(strokes);
        std::optional<std::pair<End, End>> best;
        double straightest = std::numeric_limits<double>::infinity();
        for (const End& a : ends)
            for (const End& b : ends) {
                // This order takes each pair once, never joins a stroke to itself, and lets the
                // later stroke be erased without moving the index of the earlier.
                if (a.stroke >= b.stroke || a.point.distanceTo(b.point) > kTogether) continue;
                // Both ways point out of their strokes, so -1 means that one goes straight on into
                // the other, and 1 that it folds back.
                if (const double bend = dot(a.way, b.way); bend < straightest) straightest = bend, best = {a, b};
            }
        if (!best) return;
        const auto& [end, next] = *best;
        Polyline &stroke = strokes[end.stroke], &other = strokes[next.stroke];
        // After these turns the first stroke ends at the joint and the other begins there. The
        // other's first point is then left out, as it nearly repeats the joint.
        if (!end.isLast) std::reverse(stroke.begin(), stroke.end());
        if (next.isLast) std::reverse(other.begin(), other.end());
        stroke.insert(stroke.end(), other.begin() + 1, other.end());
        strokes.erase(strokes.begin() + static_cast<std::ptrdiff_t>(next.stroke));
    }
}
