#include "fonts/Strokes.h"

#include <algorithm>
#include <limits>
#include <optional>

namespace {

constexpr double kOneLine = 60;  // lines that lie nearer are the same
constexpr double kReach = 110;   // how far an end moves to meet another stroke
constexpr double kInfinity = std::numeric_limits<double>::infinity();

double LengthOf(const Polyline& line) {
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i) length += line[i - 1].distanceTo(line[i]);
    return length;
}

KtGeVector2d Way(KtGePoint2d from, KtGePoint2d to) {
    const KtGeVector2d way = to - from;
    const double length = way.length();
    return length > 0 ? way / length : way;
}

KtGePoint2d NearestOn(KtGePoint2d a, KtGePoint2d b, KtGePoint2d point) {
    const KtGeVector2d way = b - a;
    const double square = Dot(way, way);
    return square > 0 ? a + way * std::clamp(Dot(point - a, way) / square, 0., 1.) : a;
}

bool IsInkBetween(const Outline& shape, KtGePoint2d a, KtGePoint2d b) {
    const int steps = 1 + static_cast<int>(a.distanceTo(b) / 30);
    for (int i = 0; i < steps; ++i)
        if (!shape.IsInk(a + (b - a) * ((i + 0.5) / steps))) return false;
    return true;
}

// ---- Points
// -----------------------------------------------------------------------------------------------------------

void KeepFarthest(const Polyline& line, std::size_t from, std::size_t to, double closeness, Polyline& out) {
    std::size_t farthest = 0;
    double distance = closeness;
    for (std::size_t i = from + 1; i < to; ++i) {
        const double d = line[i].distanceTo(NearestOn(line[from], line[to], line[i]));
        if (d > distance) distance = d, farthest = i;
    }
    if (farthest) {
        KeepFarthest(line, from, farthest, closeness, out);
        KeepFarthest(line, farthest, to, closeness, out);
    } else {
        out.push_back(line[to]);
    }
}

bool IsStraight(KtGeVector2d way) { return std::abs(way.x) < 1e-6 || std::abs(way.y) < 1e-6; }

// Level and upright lines stay as they are.
Polyline WithoutNeedlessPoints(const Polyline& line, double closeness) {
    Polyline out{line.front()};
    const auto isStraight = [&](std::size_t i) { return IsStraight(line[i] - line[i - 1]); };
    for (std::size_t from = 0, i = 1; i < line.size(); ++i)
        if (i + 1 == line.size() || isStraight(i) != isStraight(i + 1)) {
            KeepFarthest(line, from, i, closeness, out);
            from = i;
        }
    return out;
}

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
    return gapTo - gapFrom < 5 || IsInkBetween(shape, a.Point(gapFrom), a.Point(gapTo));
}

std::vector<Span> StraightStrokes(const std::vector<MovedContour>& moved, const Outline& shape) {
    std::vector<Span> pieces;
    for (const MovedContour& contour : moved)
        for (const MovedSide& side : contour.sides) {
            if (contour.isSolid) continue;
            if (side.isEnd || (!side.isLevel && !side.isUpright)) continue;
            const double a = side.isLevel ? side.from.x : side.from.y, b = side.isLevel ? side.to.x : side.to.y;
            const double at = side.isLevel ? (side.from.y + side.to.y) / 2 : (side.from.x + side.to.x) / 2;
            if (std::abs(a - b) > 20) pieces.push_back({at, std::min(a, b), std::max(a, b), side.isLevel});
        }
    std::sort(pieces.begin(), pieces.end(), [](const Span& a, const Span& b) { return a.Length() > b.Length(); });
    std::vector<Span> strokes;
    while (!pieces.empty()) {
        Span stroke = pieces.front();
        pieces.erase(pieces.begin());
        for (std::size_t i = 0; i < pieces.size();) {
            if (!IsOneStroke(stroke, pieces[i], shape)) {
                ++i;
                continue;
            }
            stroke.from = std::min(stroke.from, pieces[i].from);
            stroke.to = std::max(stroke.to, pieces[i].to);
            pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(i));
            i = 0;
        }
        strokes.push_back(stroke);
    }
    return strokes;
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

// The outer sides of bows come first: where a bow joins a stem, they show the place.
bool IsOuter(const Polyline& run) {
    double turn = 0;
    for (std::size_t i = 2; i < run.size(); ++i) turn += Cross(Way(run[i - 2], run[i - 1]), Way(run[i - 1], run[i]));
    return turn < -1.2 && LengthOf(run) > 200;
}

// What is drawn already, straight piece by piece.
struct Piece {
    KtGePoint2d from;
    KtGeVector2d way;
    double length;
};

void AddPieces(const Polyline& stroke, std::vector<Piece>& pieces) {
    for (std::size_t i = 1; i < stroke.size(); ++i)
        pieces.push_back({stroke[i - 1], Way(stroke[i - 1], stroke[i]), stroke[i - 1].distanceTo(stroke[i])});
}

struct Touch {
    double distance = kInfinity;  // of strokes that run nearly in the same way
    KtGePoint2d point;
    double fromAny = kInfinity;
};

Touch NearestTo(const std::vector<Piece>& drawn, KtGePoint2d point, KtGeVector2d way) {
    Touch nearest;
    for (const Piece& piece : drawn) {
        const double along = std::clamp(Dot(point - piece.from, piece.way), 0., piece.length);
        const KtGePoint2d touched = piece.from + piece.way * along;
        const double distance = point.distanceTo(touched);
        nearest.fromAny = std::min(nearest.fromAny, distance);
        if (distance < nearest.distance && std::abs(Cross(piece.way, way)) < 0.6)
            nearest.distance = distance, nearest.point = touched;
    }
    return nearest;
}

Polyline Sampled(const Polyline& line, double step) {
    Polyline out{line.front()};
    for (std::size_t i = 1; i < line.size(); ++i) {
        const KtGePoint2d from = line[i - 1], to = line[i];
        const int parts = 1 + static_cast<int>(from.distanceTo(to) / step);
        for (int k = 1; k <= parts; ++k) out.push_back(from + (to - from) * (double(k) / parts));
    }
    return out;
}

// Adds what isn't drawn yet: where the run lies well beside all strokes, and from there on to where it meets one.
void AddNew(const Polyline& run, double apart, std::vector<Piece>& drawn, std::vector<Polyline>& strokes) {
    constexpr double kStep = 40, kMeets = 6, kShortest = 90;
    const Polyline points = Sampled(run, kStep);
    const std::size_t n = points.size();
    std::vector<Touch> touches;
    for (std::size_t i = 0; i < n; ++i)
        touches.push_back(NearestTo(drawn, points[i], Way(points[i > 0 ? i - 1 : 0], points[i > 0 ? i : 1])));
    for (std::size_t i = 0, free = 0; i < n; ++i) {
        if (touches[i].distance < apart) continue;
        std::size_t first = i, last = i;
        while (first > free && touches[first].distance > kMeets) --first;
        while (last + 1 < n && touches[last].distance > kMeets) ++last;
        const auto part = [&](const auto& all) {
            return std::pair(all.begin() + static_cast<std::ptrdiff_t>(first),
                             all.begin() + static_cast<std::ptrdiff_t>(last) + 1);
        };
        const auto [from, to] = part(touches);
        const auto farthest = std::max_element(from, to, [](auto& a, auto& b) { return a.fromAny < b.fromAny; });
        const bool isWhole = first == 0 && last + 1 == n;
        if (isWhole || farthest->fromAny > kShortest) {
            Polyline added(part(points).first, part(points).second);
            if (touches[first].distance <= kMeets) added.front() = touches[first].point;
            if (touches[last].distance <= kMeets) added.back() = touches[last].point;
            strokes.push_back(WithoutNeedlessPoints(added, 1));
            AddPieces(strokes.back(), drawn);
        }
        i = free = last;
    }
}

// ---- Where strokes meet ---------------------------------------------------------------------------------------------

struct End {
    std::size_t stroke;
    bool isLast;
};

const KtGePoint2d& PointOf(const std::vector<Polyline>& strokes, End end) {
    return end.isLast ? strokes[end.stroke].back() : strokes[end.stroke].front();
}

// Out of the stroke.
KtGeVector2d WayOf(const std::vector<Polyline>& strokes, End end) {
    const Polyline& s = strokes[end.stroke];
    return end.isLast ? Way(s[s.size() - 2], s.back()) : Way(s[1], s.front());
}

// Where ends that are near each other meet: where two strokes cross when they go on, else in the middle. An upright or
// level stroke keeps its line.
KtGePoint2d MeetingOf(const std::vector<Polyline>& strokes, const std::vector<End>& ends, const Outline& shape) {
    const auto isStraight = [&](End end) { return IsStraight(WayOf(strokes, end)); };
    const auto straight = std::find_if(ends.begin(), ends.end(), isStraight);
    KtGeVector2d sum;
    std::optional<KtGePoint2d> crossing;
    double sharpest = 0.3;
    for (const End a : ends) {
        const KtGePoint2d pa = PointOf(strokes, a);
        const KtGeVector2d wa = WayOf(strokes, a);
        sum = sum + (pa - KtGePoint2d());
        if (straight != ends.end() ? !isStraight(a) : ends.size() > 2) continue;
        for (const End b : ends) {
            const KtGePoint2d pb = PointOf(strokes, b);
            const KtGeVector2d wb = WayOf(strokes, b);
            const double turn = Cross(wa, wb);
            if (std::abs(turn) <= sharpest) continue;
            const double beyondA = Cross(pb - pa, wb) / turn, beyondB = Cross(pb - pa, wa) / turn;
            const KtGePoint2d cut = pa + wa * beyondA;
            if (std::min(beyondA, beyondB) < -10 || std::max(beyondA, beyondB) > kReach || !shape.IsInk(cut)) continue;
            sharpest = std::abs(turn);
            crossing = cut;
        }
    }
    if (crossing) return *crossing;
    return straight != ends.end() ? PointOf(strokes, *straight)
                                  : KtGePoint2d() + sum / static_cast<double>(ends.size());
}

// The ends near this one, itself among them.
std::vector<End> EndsNear(const std::vector<Polyline>& strokes, End end, double reach, const Outline& shape) {
    std::vector<End> near;
    for (std::size_t k = 0; k < strokes.size(); ++k)
        for (const bool isLast : {false, true}) {
            const bool isOwnOther = k == end.stroke && isLast != end.isLast;
            if (isOwnOther && LengthOf(strokes[k]) < 3 * kReach) continue;
            const KtGePoint2d from = PointOf(strokes, end), to = PointOf(strokes, {k, isLast});
            if (from.distanceTo(to) < reach && IsInkBetween(shape, from, to)) near.push_back({k, isLast});
        }
    return near;
}

// Where the end, moved along its own way, meets the nearest other stroke, which may itself go on as far.
std::optional<KtGePoint2d> Meeting(const std::vector<Polyline>& strokes, End end, const Outline& shape) {
    const KtGePoint2d point = PointOf(strokes, end);
    const KtGeVector2d way = WayOf(strokes, end);
    double nearest = kReach;
    std::optional<KtGePoint2d> meeting;
    for (std::size_t k = 0; k < strokes.size(); ++k) {
        const Polyline& other = strokes[k];
        for (std::size_t i = 1; i < other.size(); ++i) {
            if (k == end.stroke && (end.isLast ? i + 2 > other.size() - 1 : i <= 2)) continue;
            const KtGeVector2d along = other[i] - other[i - 1];
            const double length = along.length(), turn = Cross(way, along);
            if (length == 0 || std::abs(turn) < 0.15 * length) continue;
            const KtGeVector2d to = other[i - 1] - point;
            const double distance = Cross(to, along) / turn, at = Cross(to, way) / turn * length;
            const double before = i == 1 ? kReach : 1, after = i + 1 == other.size() ? kReach : 1;
            if (std::abs(distance) >= nearest || at < -before || at > length + after) continue;
            const KtGePoint2d cut = point + way * distance;
            if (!IsInkBetween(shape, point, cut)) continue;
            nearest = std::abs(distance);
            meeting = cut;
        }
    }
    return meeting;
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

const KtGePoint2d* CrossingNear(const std::vector<KtGePoint2d>& crossings, KtGePoint2d point) {
    constexpr double kNear = 90;
    const auto distance = [&](KtGePoint2d p) { return p.distanceTo(point); };
    const auto nearest =
        std::min_element(crossings.begin(), crossings.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
    return nearest != crossings.end() && distance(*nearest) < kNear ? &*nearest : nullptr;
}

// Where two strokes end that cross just before.
std::optional<KtGePoint2d> CrossedEnds(const std::vector<Polyline>& strokes, End end) {
    const KtGePoint2d point = PointOf(strokes, end);
    const KtGeVector2d way = WayOf(strokes, end);
    for (std::size_t k = 0; k < strokes.size(); ++k)
        for (const bool isLast : {false, true}) {
            const KtGePoint2d other = PointOf(strokes, {k, isLast});
            if (point.distanceTo(other) > 2 * kReach) continue;
            const KtGeVector2d otherWay = WayOf(strokes, {k, isLast});
            const double turn = Cross(way, otherWay);
            if (k == end.stroke || std::abs(turn) < 0.3 || IsStraight(otherWay)) continue;
            const double beyond = Cross(other - point, otherWay) / turn, otherBeyond = Cross(other - point, way) / turn;
            if (std::max(beyond, otherBeyond) < -10 && std::min(beyond, otherBeyond) > -1.4 * kReach)
                return point + (other - point) * 0.5;
        }
    return {};
}

// Where the end goes to meet other strokes. An upright or level stroke stays on its line.
std::optional<KtGePoint2d> PlaceOf(const std::vector<Polyline>& strokes, End end,
                                   const std::vector<KtGePoint2d>& crossings, const Outline& shape) {
    const KtGePoint2d point = PointOf(strokes, end);
    const KtGeVector2d way = WayOf(strokes, end);
    const auto fits = [&](KtGePoint2d p) { return !IsStraight(way) || std::abs(Cross(p - point, way)) < 1; };
    const auto together = [&](double reach) -> std::optional<KtGePoint2d> {
        const std::vector<End> near = EndsNear(strokes, end, reach, shape);
        if (near.size() < 2) return {};
        const KtGePoint2d meeting = MeetingOf(strokes, near, shape);
        return fits(meeting) ? std::optional(meeting) : std::nullopt;
    };
    const KtGePoint2d* const crossing = IsStraight(way) ? nullptr : CrossingNear(crossings, point);
    if (crossing && IsInkBetween(shape, point, *crossing)) return *crossing;
    if (const auto place = together(kOneLine)) return place;
    if (!IsStraight(way))
        if (const auto place = CrossedEnds(strokes, end)) return place;
    if (const auto place = Meeting(strokes, end, shape)) return place;
    return IsStraight(way) ? std::nullopt : together(1.2 * kReach);
}

// Twice, since an end may come near others only by its first move.
void MoveEndsTogether(std::vector<Polyline>& strokes, const std::vector<KtGePoint2d>& crossings, const Outline& shape) {
    for (int round = 0; round < 2; ++round) {
        std::vector<Polyline> moved = strokes;
        for (std::size_t i = 0; i < strokes.size(); ++i)
            for (const bool isLast : {false, true})
                if (const auto place = PlaceOf(strokes, {i, isLast}, crossings, shape))
                    (isLast ? moved[i].back() : moved[i].front()) = *place;
        strokes = std::move(moved);
    }
}

// Strokes that meet end to end become one, the straightest first.
void Join(std::vector<Polyline>& strokes) {
    constexpr double kTogether = 20;
    for (;;) {
        std::optional<std::pair<End, End>> best;
        double straightest = kInfinity;
        for (std::size_t i = 0; i < strokes.size(); ++i)
            for (std::size_t k = i + 1; k < strokes.size(); ++k)
                for (const bool a : {false, true})
                    for (const bool b : {false, true}) {
                        const End one{i, a}, other{k, b};
                        if (PointOf(strokes, one).distanceTo(PointOf(strokes, other)) > kTogether) continue;
                        const double bend = Dot(WayOf(strokes, one), WayOf(strokes, other));
                        if (bend < straightest) straightest = bend, best = {one, other};
                    }
        if (!best) return;
        Polyline &one = strokes[best->first.stroke], other = strokes[best->second.stroke];
        if (!best->first.isLast) std::reverse(one.begin(), one.end());
        if (best->second.isLast) std::reverse(other.begin(), other.end());
        one.insert(one.end(), other.begin() + 1, other.end());
        strokes.erase(strokes.begin() + static_cast<std::ptrdiff_t>(best->second.stroke));
    }
}

}  // namespace

std::vector<Polyline> StrokesOf(const Outline& outline, const StrokeStyle& style) {
    const std::vector<MovedContour> moved = MoveSidesInwards(outline, style);
    const std::vector<Span> straight = StraightStrokes(moved, outline);
    std::vector<Polyline> strokes, runs;
    for (const Span& span : straight) strokes.push_back({span.Point(span.from), span.Point(span.to)});
    for (const MovedContour& contour : moved)
        if (!contour.isSolid)
            for (Polyline& run : Runs(contour.sides)) runs.push_back(std::move(run));
    const auto rank = [](const Polyline& run) { return std::pair(IsOuter(run), LengthOf(run)); };
    std::sort(runs.begin(), runs.end(), [&](const auto& a, const auto& b) { return rank(a) > rank(b); });
    std::vector<Piece> drawn;
    for (const Polyline& stroke : strokes) AddPieces(stroke, drawn);
    for (const Polyline& run : runs) AddNew(run, style.apart, drawn, strokes);
    MoveEndsTogether(strokes, Crossings(straight), outline);
    Join(strokes);
    for (std::size_t i = 0; i < moved.size(); ++i)
        if (moved[i].isSolid) {
            strokes.push_back(outline.contours[i]);
            strokes.back().push_back(outline.contours[i].front());
        }
    for (Polyline& stroke : strokes) stroke = WithoutNeedlessPoints(stroke, style.closeness);
    return strokes;
}
