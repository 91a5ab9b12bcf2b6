/*
 * Evaluates a planar spline with weights, encloses it in a box and samples it to a tolerance. The
 * constructor empties the point list when knots and points don't match, and the box and the
 * sampling take an empty list for no curve, while pointAt needs a valid one. Sampling walks the
 * pieces between distinct knots and halves each part until its chord is close enough. The box
 * starts from such samples and then searches beside the outermost ones with pointAt.
 */
#include <algorithm>

#include "kyge/KtGeCurve2d.h"

KtGeNurbCurve2d::KtGeNurbCurve2d(int degree, const KtArray<double>& knots, const KtArray<KtGePoint2d>& points,
                                 const KtArray<double>& weights)
    : degree_(degree),
      knots_(knots.begin(), knots.end()),
      points_(points.begin(), points.end()),
      weights_(weights.begin(), weights.end()) {
    // Missing weights become 1 and surplus ones are dropped, so that each point has exactly one.
    weights_.resize(points_.size(), 1.0);
    // A negative degree would wrap to a huge number in the cast, hence the lower bound of 0.
    const std::size_t order = static_cast<std::size_t>(std::max(degree, 0)) + 1;
    // A cubic with 5 points has order 4 and needs 9 knots. The binary search in pointAt relies on
    // their being sorted.
    const bool fits = degree > 0 && points_.size() >= order && knots_.size() == points_.size() + order &&
                      std::is_sorted(knots_.begin(), knots_.end());
    KY_ASSERT_TEXT(fits, "a spline's knots and points belong together");
    if (!fits) points_.clear();
}

// De Boor's scheme on the points with their weights.
KtGePoint2d KtGeNurbCurve2d::pointAt(double t) const {
    const std::size_t p = static_cast<std::size_t>(degree_), n = points_.size();
    // The search covers just the inner knots, so a t at or beyond either end uses the first or
    // last piece. With degree 3, 5 points and knots 0 0 0 0 1 2 2 2 2, t = 2 gives span 4 and t =
    // 0 gives span 3.
    const auto above = std::upper_bound(knots_.begin() + degree_ + 1, knots_.begin() + static_cast<long>(n), t);
    const auto span = static_cast<std::size_t>(above - knots_.begin()) - 1;
    struct Weighted {
        double x, y, w;
    };
    // The p + 1 points that shape this span, multiplied by their weights. That way the blending
    // below stays linear, and the weight is divided out once at the end.
    std::vector<Weighted> d(p + 1);
    for (std::size_t j = 0; j <= p; ++j) {
        const std::size_t i = span - p + j;
        d[j] = {points_[i].x * weights_[i], points_[i].y * weights_[i], weights_[i]};
    }
    // j runs downwards because d[j - 1] must still hold the value of the previous round.
    for (std::size_t r = 1; r <= p; ++r)
        for (std::size_t j = p; j >= r; --j) {
            const double from = knots_[span - p + j], to = knots_[span + 1 + j - r];
            // Repeated knots can make the interval empty; 0 then avoids a division by zero.
            const double a = to > from ? (t - from) / (to - from) : 0;
            d[j] = {(1 - a) * d[j - 1].x + a * d[j].x, (1 - a) * d[j - 1].y + a * d[j].y,
                    (1 - a) * d[j - 1].w + a * d[j].w};
        }
    return d[p].w != 0 ? KtGePoint2d(d[p].x / d[p].w, d[p].y / d[p].w) : KtGePoint2d(d[p].x, d[p].y);
}

// The distinct knots between which the curve is one piece.
std::vector<double> KtGeNurbCurve2d::pieces() const {
    if (points_.empty()) return {};
    // Only knots p to n bound the curve: 0 0 0 0 1 2 2 2 2 with 5 points of degree 3 gives 0, 1,
    // 2, which is two pieces.
    std::vector<double> ends(knots_.begin() + degree_, knots_.begin() + static_cast<long>(points_.size()) + 1);
    ends.erase(std::unique(ends.begin(), ends.end()), ends.end());
    return ends;
}

// The curve reaches furthest to each side near the sample point that does. The place between that point's neighbours is
// narrowed down by a third at each step.
KtGeBoundBlock2d KtGeNurbCurve2d::orthoBoundBlock() const {
    if (points_.empty()) return {{}, {}};
    const auto [left, right] = std::ranges::minmax(points_, {}, &KtGePoint2d::x);
    const auto [low, high] = std::ranges::minmax(points_, {}, &KtGePoint2d::y);
    KtArray<KtGePoint2d> points;
    KtArray<double> parameters;
    InnerGetSamplePoints(1e-4 * std::max(right.x - left.x, high.y - low.y), points, parameters);
    // A sign of -1 turns the search for a minimum into one for a maximum; the result gets its sign
    // back at the end.
    const auto side = [&](double KtGePoint2d::*coordinate, double sign) {
        const auto reach = [&](const KtGePoint2d& p) { return sign * (p.*coordinate); };
        const KtGePoint2d* const furthest = std::ranges::max_element(points, {}, reach);
        const int i = static_cast<int>(furthest - points.begin());
        // At the first or last sample there is a neighbour on one side only, so the index is held
        // within the list.
        double from = parameters.at(std::max(i - 1, 0)), to = parameters.at(std::min(i + 1, points.length() - 1));
        // 25 steps leave (2/3)^25 of the interval, about 4e-5.
        for (int k = 0; k < 25; ++k) {
            const double a = from + (to - from) / 3, b = to - (to - from) / 3;
            if (reach(pointAt(a)) < reach(pointAt(b)))
                from = a;
            else
                to = b;
        }
        // The sample itself stays in the comparison: where the curve reaches furthest at its very
        // end, the search merely comes near that point.
        return sign * std::max(reach(*furthest), reach(pointAt((from + to) / 2)));
    };
    return {{side(&KtGePoint2d::x, -1), side(&KtGePoint2d::y, -1)},
            {side(&KtGePoint2d::x, 1), side(&KtGePoint2d::y, 1)}};
}

void KtGeNurbCurve2d::InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                                           KtArray<double>& parameters) const {
    const std::vector<double> ends = pieces();
    if (ends.empty()) return;
    struct Sample {
        double t;
        KtGePoint2d p;
    };
    const auto append = [&](const Sample& s) {
        points.append(s.p);
        parameters.append(s.t);
    };
    // Distance to the chord as a segment, not as an endless line, so a curve that runs past an end
    // of its chord is noticed. A chord of no length is measured from a.
    const auto off = [](const KtGePoint2d& p, const KtGePoint2d& a, const KtGePoint2d& b) {
        const KtGeVector2d u = b - a, v = p - a;
        const double square = u.x * u.x + u.y * u.y;
        const double at = square > 0 ? std::clamp((u.x * v.x + u.y * v.y) / square, 0.0, 1.0) : 0;
        return p.distanceTo(a + u * at);
    };
    constexpr int kDeepest = 16;
    tolerance *= 0.75;  // the curve may stray further between the three points that are tested
    const auto refine = [&](const auto& self, const Sample& a, const Sample& b, int depth) -> void {
        const double h = (b.t - a.t) / 4;
        const Sample middle{a.t + 2 * h, pointAt(a.t + 2 * h)};
        const bool close = off(middle.p, a.p, b.p) <= tolerance && off(pointAt(a.t + h), a.p, b.p) <= tolerance &&
                           off(pointAt(b.t - h), a.p, b.p) <= tolerance;
        // Only b is appended, since a is already in the list; so neighbouring parts don't repeat
        // their common point. The depth limit ends the halving where the tolerance can't be met,
        // at 65536 chords for one part at most.
        if (close || depth == kDeepest) return append(b);
        self(self, a, middle, depth + 1);
        self(self, middle, b, depth + 1);
    };
    Sample last{ends.front(), pointAt(ends.front())};
    append(last);
    // A piece of degree p changes the side to which it bends only a few times. It is cut into p parts first, so that no
    // bend hides between the points that are tested.
    for (std::size_t k = 0; k + 1 < ends.size(); ++k)
        for (int i = 1; i <= degree_; ++i) {
            // The last part ends on the knot itself rather than on a rounded sum.
            const double t = i < degree_ ? ends[k] + (ends[k + 1] - ends[k]) * i / degree_ : ends[k + 1];
            const Sample next{t, pointAt(t)};
            if (degree_ == 1)
                append(next);
            else
                refine(refine, last, next, 0);
            last = next;
        }
}
