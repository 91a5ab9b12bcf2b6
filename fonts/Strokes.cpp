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
    KtGePoint2d Point(double along) const { return isLevel ? KtGePoint2d(along, at) : KtGePoint2d(at, along); }
    double Length() const { return to - from; }
};

bool IsOneStroke(const Span& a, const Span& b, const Outline& shape) {
    if (a.isLevel != b.isLevel || std::abs(a.at - b.at) > kOneLine) return false;
    const double gapFrom = std::min(a.to, b.to), gapTo = std::max(a.from, b.from);
    return gapTo - gapFrom < 5 || shape.IsInkBetween(a.Point(gapFrom), a.Point(gapTo));
}

std::vector<Span> StraightSides(const std::vector<MovedContour>& moved) {
    constexpr double kShortest = 20;
    std::vector<Span> spans;
    for (const MovedContour& contour : moved)
        for (const MovedSide& side : contour.sides) {
            if (contour.isSolid || side.isEnd || (!side.isLevel && !side.isUpright)) continue;
            const KtGePoint2d middle = Between(side.from, side.to);
            const auto [from, to] =
                side.isLevel ? std::minmax({side.from.x, side.to.x}) : std::minmax({side.from.y, side.to.y});
            if (to - from > kShortest) spans.push_back({side.isLevel ? middle.y : middle.x, from, to, side.isLevel});
        }
    return spans;
}

// Sides on one line that touch, or have only ink between them, are one stroke.
std::vector<Span> StraightStrokes(const std::vector<MovedContour>& moved, const Outline& shape) {
    std::vector<Span> pieces = StraightSides(moved), strokes;
    std::sort(pieces.begin(), pieces.end(), [](const Span& a, const Span& b) { return a.Length() > b.Length(); });
    while (!pieces.empty()) {
        Span stroke = pieces.front();
        pieces.erase(pieces.begin());
        const auto belongs = [&](const Span& piece) { return IsOneStroke(stroke, piece, shape); };
        auto next = pieces.begin();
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
std::vector<KtGePoint2d> Crossings(const std::vector<Span>& straight) {
    std::vector<KtGePoint2d> crossings;
    for (const Span& a : straight)
        for (const Span& b : straight)
            if (a.isLevel && !b.isLevel && b.at > a.from - 5 && b.at < a.to + 5 && a.at > b.from - 5 && a.at < b.to + 5)
                crossings.push_back(a.Point(b.at));
    return crossings;
}

// ---- The other strokes ----------------------------------------------------------------------------------------------

// Where another stroke begins. (A bend of one stroke has an outer corner as well.)
bool IsInnerCorner(KtGeVector2d before, KtGeVector2d after) {
    return Cross(before, after) > 0.5 || Dot(before, after) < -0.5;
}

// The lines between level and upright sides and the strokes' ends.
std::vector<Polyline> Runs(const std::vector<MovedSide>& contour) {
    std::vector<Polyline> runs;
    const std::size_t n = contour.size();
    const auto isStraight = [&](std::size_t i) { return contour[i].isLevel || contour[i].isUpright; };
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
        if (isStraight(i) || side.isEnd || (!run.empty() && run.back().distanceTo(side.from) > 1)) end();
        if (isStraight(i) || side.isEnd) continue;
        if (side.from.distanceTo(side.to) < 3) continue;
        if (run.size() > 1 && IsInnerCorner(Way(run[run.size() - 2], run.back()), Way(side.from, side.to))) end();
        if (run.empty()) run.push_back(side.from);
        run.push_back(side.to);
    }
    end();
    return runs;
}

bool IsOuter(const Polyline& run) {
    double turn = 0;
    for (std::size_t i = 2; i < run.size(); ++i) turn += Cross(Way(run[i - 2], run[i - 1]), Way(run[i - 1], run[i]));
    return turn < -1.2 && LengthOf(run) > 200;
}

// But the outer sides of bows before all others: where a bow joins a stem, they show the place.
std::vector<Polyline> LongestFirst(std::vector<Polyline> runs) {
    std::vector<std::tuple<bool, double, std::size_t>> ranks;
    for (const Polyline& run : runs) ranks.emplace_back(IsOuter(run), LengthOf(run), ranks.size());
    std::sort(ranks.rbegin(), ranks.rend());
    std::vector<Polyline> sorted;
    for (const auto& [isOuter, length, run] : ranks) sorted.push_back(std::move(runs[run]));
    return sorted;
}

struct Drawing {
    std::vector<Polyline> strokes;
    std::vector<Part> parts;

    void Add(Polyline stroke) {
        for (const Part& part : PartsOf(stroke)) parts.push_back(part);
        strokes.push_back(std::move(stroke));
    }
};

struct Touch {
    double distance = std::numeric_limits<double>::infinity();  // of strokes that run nearly in the same way
    KtGePoint2d point;
    double fromAny = distance;
};

Touch NearestTo(const std::vector<Part>& drawn, KtGePoint2d point, KtGeVector2d way) {
    Touch nearest;
    for (const Part& part : drawn) {
        const double along = std::clamp(Dot(point - part.from, part.way), 0., part.length);
        const KtGePoint2d touched = part.from + part.way * along;
        const double distance = point.distanceTo(touched);
        nearest.fromAny = std::min(nearest.fromAny, distance);
        if (distance < nearest.distance && std::abs(Cross(part.way, way)) < 0.6)
            nearest.distance = distance, nearest.point = touched;
    }
    return nearest;
}

Polyline Sampled(const Polyline& line, double step) {
    Polyline out{line.front()};
    for (std::size_t i = 1; i < line.size(); ++i) {
        const KtGePoint2d from = line[i - 1], to = line[i];
        const int parts = 1 + static_cast<int>(from.distanceTo(to) / step);
        for (int k = 1; k <= parts; ++k) out.push_back(Between(from, to, double(k) / parts));
    }
    return out;
}

// Adds what isn't drawn yet: where the run lies well beside all strokes, and from there on to where it meets one.
void AddNew(const Polyline& run, double apart, Drawing& drawing) {
    constexpr double kStep = 40, kMeets = 6, kShortest = 90;
    const Polyline points = Sampled(run, kStep);
    const std::size_t n = points.size();
    std::vector<Touch> touches;
    for (std::size_t i = 0; i < n; ++i)
        touches.push_back(NearestTo(drawing.parts, points[i], Way(points[i > 0 ? i - 1 : 0], points[i > 0 ? i : 1])));
    for (std::size_t i = 0, free = 0; i < n; ++i) {
        if (touches[i].distance < apart) continue;
        std::size_t first = i, last = i;
        const auto comesNearer = [&](std::size_t at, std::size_t next) {
            return touches[at].distance >= apart || touches[next].distance < touches[at].distance - kStep / 20;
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
        if (isWhole || farthest->fromAny > kShortest) {
            Polyline added(part(points).first, part(points).second);
            const auto meets = [&](std::size_t end, bool isOwnEnd) {
                return touches[end].distance <= (isOwnEnd ? kMeets : apart);
            };
            if (meets(first, first == 0)) added.front() = touches[first].point;
            if (meets(last, last + 1 == n)) added.back() = touches[last].point;
            drawing.Add(WithoutNeedlessPoints(added, 1));
        }
        i = free = last;
    }
}

// The outline of a dot or a comma; larger areas keep theirs.
Polyline DrawnInside(Polyline dot, double pen) {
    constexpr double kLargest = 600;
    const auto [left, right] = std::ranges::minmax(dot, {}, &KtGePoint2d::x);
    const auto [bottom, top] = std::ranges::minmax(dot, {}, &KtGePoint2d::y);
    const double width = right.x - left.x, height = top.y - bottom.y;
    if (std::max(width, height) > kLargest || std::min(width, height) < 1.5 * pen) return dot;
    const KtGePoint2d middle((left.x + right.x) / 2, (bottom.y + top.y) / 2);
    for (KtGePoint2d& p : dot)
        p = middle + KtGeVector2d((p.x - middle.x) * (1 - pen / width), (p.y - middle.y) * (1 - pen / height));
    return dot;
}

}  // namespace

std::vector<Polyline> StrokesOf(const Outline& outline, const StrokeStyle& style) {
    const std::vector<MovedContour> moved = MoveSidesInwards(outline, style);
    const std::vector<Span> straight = StraightStrokes(moved, outline);
    Drawing drawing;
    for (const Span& span : straight) drawing.Add({span.Point(span.from), span.Point(span.to)});
    std::vector<Polyline> runs;
    for (const MovedContour& contour : moved)
        if (!contour.isSolid)
            for (Polyline& run : Runs(contour.sides)) runs.push_back(std::move(run));
    for (const Polyline& run : LongestFirst(std::move(runs))) AddNew(run, style.apart, drawing);
    std::vector<Polyline> strokes = std::move(drawing.strokes);
    MoveEndsTogether(strokes, Crossings(straight), outline);
    JoinStrokes(strokes);
    for (std::size_t i = 0; i < moved.size(); ++i)
        if (moved[i].isSolid) {
            strokes.push_back(DrawnInside(outline.contours[i], style.dotPen));
            strokes.back().push_back(strokes.back().front());
        }
    for (Polyline& stroke : strokes) stroke = WithoutNeedlessPoints(WithoutHooks(std::move(stroke)), style.closeness);
    return strokes;
}
