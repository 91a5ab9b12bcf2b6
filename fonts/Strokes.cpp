/*
 * Turns an outline into the lines a pen would draw, working on the contours that moveSidesInwards
 * returns. Level and upright sides are merged into strokes first. The slanting and curved runs
 * between them follow in order of rank, and a run adds just the stretches that earlier strokes
 * don't cover, so that the two sides of one stroke leave a single line. Drawing is the state these
 * steps share: what it holds when a run arrives decides how much of that run is kept, so the order
 * of steps in strokesOf matters. Solid contours skip all this and are appended at the end as
 * closed lines.
 */
#include "fonts/Strokes.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "fonts/Joints.h"

namespace {

// ---- Level and upright strokes --------------------------------------------------------------------------------------

// On the line where the one coordinate is `at`, the other runs from `from` to `to`.
struct Span {
    double at, from, to;
    bool isLevel;
    // A level span at 700 from 100 to 500 runs from (100, 700) to (500, 700); an upright one swaps
    // the coordinates.
    KtGePoint2d pointAt(double along) const { return isLevel ? KtGePoint2d(along, at) : KtGePoint2d(at, along); }
    double length() const { return to - from; }
};

bool isOneStroke(const Span& a, const Span& b, const Outline& shape) {
    if (a.isLevel != b.isLevel || std::abs(a.at - b.at) > kOneLine) return false;
    // With spans 0 to 100 and 150 to 300 the gap is 100 to 150, and there has to be ink along it
    // on the line of a. Where the spans overlap or touch, gapTo isn't beyond gapFrom and the ink
    // isn't asked.
    const double gapFrom = std::min(a.to, b.to), gapTo = std::max(a.from, b.from);
    return gapTo <= gapFrom || shape.isInkBetween(a.pointAt(gapFrom), a.pointAt(gapTo));
}

std::vector<Span> straightSides(const std::vector<MovedContour>& moved) {
    constexpr double kShortest = 20;
    std::vector<Span> spans;
    for (const MovedContour& contour : moved)
        for (const MovedSide& side : contour.sides) {
            if (contour.isSolid || side.isEnd || (!side.isLevel && !side.isUpright)) continue;
            const KtGePoint2d middle = between(side.from, side.to);
            const auto [from, to] =
                side.isLevel ? std::minmax({side.from.x, side.to.x}) : std::minmax({side.from.y, side.to.y});
            if (to - from > kShortest) spans.push_back({side.isLevel ? middle.y : middle.x, from, to, side.isLevel});
        }
    return spans;
}

// Sides on one line that touch, or have only ink between them, are one stroke.
std::vector<Span> straightStrokes(const std::vector<MovedContour>& moved, const Outline& shape) {
    std::vector<Span> pieces = straightSides(moved), strokes;
    // The longest piece starts a stroke and gives it its line: merging widens from and to but
    // leaves `at` alone.
    std::sort(pieces.begin(), pieces.end(), [](const Span& a, const Span& b) { return a.length() > b.length(); });
    while (!pieces.empty()) {
        Span stroke = pieces.front();
        pieces.erase(pieces.begin());
        const auto belongs = [&](const Span& piece) { return isOneStroke(stroke, piece, shape); };
        auto next = pieces.begin();
        // The search starts again from the front after a merge, because the longer stroke may now
        // reach pieces that were refused before. The lambda holds the stroke by reference and so
        // sees its new length.
        while ((next = std::find_if(pieces.begin(), pieces.end(), belongs)) != pieces.end()) {
            stroke.from = std::min(stroke.from, next->from);
            stroke.to = std::max(stroke.to, next->to);
            pieces.erase(next);
        }
        strokes.push_back(stroke);
    }
    return strokes;
}

// Where level and upright strokes cross or meet.
std::vector<KtGePoint2d> crossingsOf(const std::vector<Span>& straight) {
    // Taking a as the level and b as the upright one finds a pair once, not twice. The bounds are
    // inclusive, so corners and T-shaped joints count too.
    std::vector<KtGePoint2d> crossings;
    for (const Span& a : straight)
        for (const Span& b : straight)
            if (a.isLevel && !b.isLevel && b.at >= a.from && b.at <= a.to && a.at >= b.from && a.at <= b.to)
                crossings.push_back(a.pointAt(b.at));
    return crossings;
}

// ---- The other strokes ----------------------------------------------------------------------------------------------

// Where another stroke begins. (A bend of one stroke has an outer corner as well.)
bool isInnerCorner(KtGeVector2d before, KtGeVector2d after) {
    // Ink lies to the right of a side, so a left turn is an inner corner: one of more than 30
    // degrees splits the run. A right turn does so beyond 120 degrees; one of 90 has cross -1 and
    // dot 0 and stays in the run.
    return cross(before, after) > 0.5 || dot(before, after) < -0.5;
}

// The lines between level and upright sides and the strokes' ends.
std::vector<Polyline> runsOf(const std::vector<MovedSide>& contour) {
    std::vector<Polyline> runs;
    const std::size_t n = contour.size();
    const auto isStraight = [&](std::size_t i) { return contour[i].isLevel || contour[i].isUpright; };
    // Starting at a straight side keeps a run that passes the contour's last index in one piece.
    // Without any straight side start becomes n, and the modulo below begins at side 0.
    std::size_t start = 0;
    while (start < n && !isStraight(start)) ++start;
    Polyline run;
    const auto end = [&] {
        if (run.size() > 1) runs.push_back(run);
        run.clear();
    };
    for (std::size_t k = 0; k < n; ++k) {
        const std::size_t i = (start + k) % n;
        const MovedSide& side = contour[i];
        // Neighbouring sides needn't share a point after being moved, so a gap between them ends
        // the run as well.
        if (isStraight(i) || side.isEnd || (!run.empty() && run.back().distanceTo(side.from) > 0)) end();
        if (isStraight(i) || side.isEnd) continue;
        if (run.size() > 1 && isInnerCorner(direction(run[run.size() - 2], run.back()), direction(side.from, side.to)))
            end();
        if (run.empty()) run.push_back(side.from);
        run.push_back(side.to);
    }
    end();
    return runs;
}

// Adds up the sines of the turns; right turns, as on the outer side of a bow, count as negative.
// Nine turns of 10 degrees give about -1.56, which is outer; six give about -1.04, which isn't.
bool isOuter(const Polyline& run) {
    double turn = 0;
    for (std::size_t i = 2; i < run.size(); ++i)
        turn += cross(direction(run[i - 2], run[i - 1]), direction(run[i - 1], run[i]));
    return turn < -1.2;
}

// But the outer sides of bows before all others: where a bow joins a stem, they show the place.
std::vector<Polyline> longestFirst(std::vector<Polyline> runs) {
    // Tuples compare field by field and the sort is descending: outer runs first, then longer
    // ones. The index settles ties and lets each run be moved just once, after sorting.
    std::vector<std::tuple<bool, double, std::size_t>> ranks;
    for (const Polyline& run : runs) ranks.emplace_back(isOuter(run), lengthOf(run), ranks.size());
    std::sort(ranks.rbegin(), ranks.rend());
    std::vector<Polyline> sorted;
    for (const auto& [isOuter, length, run] : ranks) sorted.push_back(std::move(runs[run]));
    return sorted;
}

// Holds the same lines twice: as strokes for the result and as parts for measuring distances.
// Adding through add() keeps the two in step.
struct Drawing {
    std::vector<Polyline> strokes;
    std::vector<Part> parts;

    void add(Polyline stroke) {
        for (const Part& part : partsOf(stroke)) parts.push_back(part);
        strokes.push_back(std::move(stroke));
    }
};

struct Touch {
    double distance = std::numeric_limits<double>::infinity();  // of strokes that run nearly in the same way
    KtGePoint2d point;
    // Members are initialised in the order they are declared, so this has to stay below `distance`
    // to start at infinity too.
    double fromAny = distance;
};

// The distance is to the nearest point of a part, its ends included. A part counts as running the
// same way up to about 37 degrees off, in either direction; a stroke that crosses at right angles
// changes fromAny alone. If none qualifies, distance stays infinite and point means nothing.
Touch nearestTo(const std::vector<Part>& drawn, KtGePoint2d point, KtGeVector2d way) {
    Touch nearest;
    for (const Part& part : drawn) {
        const double along = std::clamp(dot(point - part.from, part.way), 0., part.length);
        const KtGePoint2d touched = part.from + part.way * along;
        const double distance = point.distanceTo(touched);
        nearest.fromAny = std::min(nearest.fromAny, distance);
        if (distance < nearest.distance && std::abs(cross(part.way, way)) < 0.6)
            nearest.distance = distance, nearest.point = touched;
    }
    return nearest;
}

// Keeps the corners and puts points at most a step apart between them: a piece of 100 with a step
// of 40 becomes three parts of 33.3. The line must have a first point.
Polyline sampled(const Polyline& line, double step) {
    Polyline out{line.front()};
    for (std::size_t i = 1; i < line.size(); ++i) {
        const KtGePoint2d from = line[i - 1], to = line[i];
        const int parts = 1 + static_cast<int>(from.distanceTo(to) / step);
        for (int k = 1; k <= parts; ++k) out.push_back(between(from, to, double(k) / parts));
    }
    return out;
}

// Adds what isn't drawn yet: where the run lies well beside all strokes, and from there on to where it meets one.
void addNew(const Polyline& run, double apart, Drawing& drawing) {
    constexpr double kStep = 40, kMeets = 6, kShortest = 90;
    const Polyline points = sampled(run, kStep);
    const std::size_t n = points.size();
    // Measured before anything of this run is added, so the run is never compared with itself.
    std::vector<Touch> touches;
    for (std::size_t i = 0; i < n; ++i)
        touches.push_back(
            nearestTo(drawing.parts, points[i], direction(points[i > 0 ? i - 1 : 0], points[i > 0 ? i : 1])));
    // `free` is where the previous stretch ended. The next one may grow back to that point and
    // share it, but not beyond.
    for (std::size_t i = 0, free = 0; i < n; ++i) {
        if (touches[i].distance < apart) continue;
        std::size_t first = i, last = i;
        // A stretch grows while it is still apart, or while a step brings it more than 2 nearer.
        // If apart is 40, distances of 50, 30, 12, 5 are followed to the 5, which is within
        // kMeets; with 50, 30, 29 it stops at the 30.
        const auto comesNearer = [&](std::size_t at, std::size_t next) {
            return touches[at].distance >= apart || touches[next].distance < touches[at].distance - kStep / 20;  // 輺
        };
        while (first > free && touches[first].distance > kMeets && comesNearer(first, first - 1)) --first;
        while (last + 1 < n && touches[last].distance > kMeets && comesNearer(last, last + 1)) ++last;
        const auto part = [&](const auto& all) {
            return std::pair(all.begin() + static_cast<std::ptrdiff_t>(first),
                             all.begin() + static_cast<std::ptrdiff_t>(last) + 1);
        };
        const auto [from, to] = part(touches);
        const auto farthest = std::max_element(from, to, [](auto& a, auto& b) { return a.fromAny < b.fromAny; });
        const bool isWhole = first == 0 && last + 1 == n;
        // A whole run is kept however short it is. A part of one must somewhere be more than
        // kShortest from every drawn stroke, whatever its direction, or it is dropped as a
        // leftover beside a joint.
        if (isWhole || farthest->fromAny > kShortest) {
            Polyline added(part(points).first, part(points).second);
            // The run's own ends snap to a stroke just when they practically touch it; an end that
            // was cut out of the run snaps from as far as `apart`.
            const auto meets = [&](std::size_t end, bool isOwnEnd) {
                return touches[end].distance <= (isOwnEnd ? kMeets : apart);  // letters with accents
            };
            if (meets(first, first == 0)) added.front() = touches[first].point;
            if (meets(last, last + 1 == n)) added.back() = touches[last].point;
            drawing.add(withoutNeedlessPoints(added, 1));
        }
        i = free = last;
    }
}

// The outline of a dot or a comma; larger areas keep theirs.
Polyline drawnInside(Polyline dot, double pen) {
    constexpr double kLargest = 600;
    const auto [left, right] = std::ranges::minmax(dot, {}, &KtGePoint2d::x);
    const auto [bottom, top] = std::ranges::minmax(dot, {}, &KtGePoint2d::y);
    const double width = right.x - left.x, height = top.y - bottom.y;
    // Below 1.5 pens the factors in the loop would drop under a third, and with a pen wider than
    // the dot they would turn negative and mirror it.
    if (std::max(width, height) > kLargest || std::min(width, height) < 1.5 * pen) return dot;
    const KtGePoint2d middle((left.x + right.x) / 2, (bottom.y + top.y) / 2);
    // Shrinks the box by one pen, half of it on either side: a width of 200 with a pen of 50 gets
    // the factor 0.75 and becomes 150.
    for (KtGePoint2d& p : dot)
        p = middle + KtGeVector2d((p.x - middle.x) * (1 - pen / width), (p.y - middle.y) * (1 - pen / height));
    return dot;
}

}  // namespace

std::vector<Polyline> strokesOf(const Outline& outline, const StrokeStyle& style) {
    const std::vector<MovedContour> moved = moveSidesInwards(outline, style);
    const std::vector<Span> straight = straightStrokes(moved, outline);
    Drawing drawing;
    // These have to be in the drawing before the runs, which are measured against them.
    for (const Span& span : straight) drawing.add({span.pointAt(span.from), span.pointAt(span.to)});
    std::vector<Polyline> runs;
    for (const MovedContour& contour : moved)
        if (!contour.isSolid)
            for (Polyline& run : runsOf(contour.sides)) runs.push_back(std::move(run));
    for (const Polyline& run : longestFirst(std::move(runs))) addNew(run, style.apart, drawing);
    std::vector<Polyline> strokes = std::move(drawing.strokes);
    moveEndsTogether(strokes, crossingsOf(straight), outline);
    joinStrokes(strokes);
    for (std::size_t i = 0; i < moved.size(); ++i)
        if (moved[i].isSolid) {
            // Relies on moved and outline.contours having the same order. Coming after
            // joinStrokes, these outlines aren't joined to other strokes.
            strokes.push_back(drawnInside(outline.contours[i], style.dotPen));
            // Repeating the first point closes the line. In make_fonts.cpp endOnLines knows a
            // closed stroke by its equal ends, and fill needs the closing piece to find where a
            // row enters and leaves.
            strokes.back().push_back(strokes.back().front());
        }
    for (Polyline& stroke : strokes) stroke = withoutNeedlessPoints(withoutHooks(std::move(stroke)), style.closeness);
    return strokes;
}
