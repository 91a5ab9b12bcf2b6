// The points that a unit stores, whatever its kind: a selection or a pick is a question to each of its segments or
// points. The one walk over them is anyRun.
#pragma once
#include "inc/KernelType.h"
#include "inc/KyViewData.h"

// Turns each kind of record into runs of points, handed to a visitor as a count, a way of joining
// and a function from index to point. A visitor that returns true ends the walk, and the public
// tests are built on that. The object only refers to the unit and the view, so both must outlive
// it.
class UnitGeometry {
public:
    // When a view is given, a band that is less than a pixel wide there counts as its centre line.
    explicit UnitGeometry(const SpaceData::stuGraphUnit& unit, const KyViewData* view = nullptr)
        : unit_(unit), view_(view) {}

    // Are its layer and the unit itself shown? A viewport's layer does not matter.
    bool isShown() const {
        // A unit without a graph property counts as hidden.
        const auto* const graph = static_cast<const Ky::stuLineGraphProperty*>(unit_.graphProperty());
        return graph && graph->isShow && (*graph->pLayerIsShow || unit_.kind() == SpaceData::kViewPort);
    }

    template <class Test>
    bool anySegment(Test test) const {
        return anyRun([&](unsigned count, Joined joined, auto at) {
            // Six points give five segments when open, six when closed, and three when they are
            // pairs: 0-1, 2-3 and 4-5.
            const unsigned step = joined == Joined::pairs ? 2 : 1;
            for (unsigned i = 1; i < count; i += step)
                if (test(at(i - 1), at(i))) return true;
            // The closing segment needs at least one point, as count - 1 would wrap at 0. Runs of
            // fewer than three points are never passed on as closed.
            return joined == Joined::closed && test(at(count - 1), at(0));
        });
    }
    // True of a unit without points, too.
    template <class Test>
    bool everyPoint(Test test) const {
        // The visitor stops at the first point that fails, so a stopped walk means that not every
        // point passed.
        return !anyRun([&](unsigned count, Joined, auto at) {
            for (unsigned i = 0; i < count; ++i)
                if (!test(at(i))) return true;
            return false;
        });
    }

private:
    // Closed also joins the last point to the first; pairs are separate segments with gaps between
    // them.
    enum class Joined { open, closed, pairs };

    // Without a view no band is thin, so callers that measure a unit get its full outline.
    bool isThin(int width) const { return view_ && view_->Display_LxlongToVvDouble(width) == 0; }

    // Visit: (number of points, how they are joined, from index to point) -> whether to stop.
    template <class Visit>
    bool anyRun(Visit visit) const {
        // The array lives only during this call, so a visitor must not keep the function it is
        // given.
        const auto points = [&]<int n>(const KtGePoint2d(&p)[n], Joined joined) {
            return visit(n, joined, [&](unsigned i) { return p[i]; });
        };
        const auto run = [&](const auto& r, Joined joined) {
            // Fewer than three points enclose nothing; this also keeps empty runs away from the
            // closing segment.
            if (joined == Joined::closed && r.count < 3) return false;
            return visit(r.count, joined, [&](unsigned i) { return KtGePoint2d(r.x[i], r.y[i]); });
        };
        // Visits the runs in turn. Ending on a run that isn't null means that the visitor stopped
        // there.
        const auto chain = [&](const auto* r, Joined joined) {
            while (r && !run(*r, joined)) r = r->next;
            return r != nullptr;
        };
        // Points on the Bezier curves of a letter: the others lie where it has no ink.
        const auto curves = [&](const auto& r) {
            constexpr unsigned kSteps = 4;
            // Neighbouring curves share an end point, so 7 stored points make 2 curves and 8
            // visited points. The end of the last curve isn't visited; the closing segment leads
            // to the start instead.
            return r.count > 3 && visit(r.count / 3 * kSteps, Joined::closed, [&](unsigned i) {
                       const double t = double(i % kSteps) / kSteps, s = 1 - t;
                       const auto on = [&](const double* axis) {
                           // The first of the curve's four points: i = 5 is in curve 1, which
                           // begins at stored point 3, with t = 0.25.
                           const double* const p = axis + i / kSteps * 3;
                           // The cubic Bezier formula in factored form; at t = 0.5 the four points
                           // weigh 1/8, 3/8, 3/8 and 1/8.
                           return s * s * (s * p[0] + 3 * t * p[1]) + t * t * (3 * s * p[2] + t * p[3]);
                       };
                       return KtGePoint2d(on(r.x), on(r.y));
                   });
        };
        const auto corners = [&](const auto& r) {
            return points({{r.corner1X, r.corner1Y},
                           {r.corner2X, r.corner2Y},
                           {r.corner3X, r.corner3Y},
                           {r.corner4X, r.corner4Y}},
                          Joined::closed);
        };
        const auto band = [&](const auto& r, bool thin) {
            if (!thin) return run(r, Joined::closed);
            // The factor 1.0 makes doubles of the coordinates, which the braces would otherwise
            // refuse to narrow.
            return points({{r.lineX1 * 1.0, r.lineY1 * 1.0}, {r.lineX2 * 1.0, r.lineY2 * 1.0}}, Joined::open);
        };
        const double x1 = unit_.x1, y1 = unit_.y1, x2 = unit_.x2, y2 = unit_.y2;

        switch (unit_.kind()) {
            case SpaceData::kLine:
                // The box holds ordered corners, so the flag picks the other diagonal: a box from
                // (10, 20) to (50, 80) becomes a line from (10, 80) to (50, 20).
                if (unit_.flags & SpaceData::c_uiFlagLineReversed) return points({{x1, y2}, {x2, y1}}, Joined::open);
                [[fallthrough]];
            case SpaceData::kPermanentGrid:
                return points({{x1, y1}, {x2, y2}}, Joined::open);
            case SpaceData::kShxText:
                return chain(unit_.record<SpaceData::stuShxTextPropery>().strokes, Joined::open);
            case SpaceData::kLines:
            case SpaceData::kDisperseCircle:
            case SpaceData::kDisperseArc:
            case SpaceData::kDisperseEllipse:
                return chain(unit_.record<SpaceData::stuLinesPropery>().runs, Joined::open);
            case SpaceData::kQuarteredDisperseCircle:
            case SpaceData::kQuarteredDisperseEllipse: {
                const auto& r = unit_.record<SpaceData::stuQuarteredDisperseCirclePropery>();
                // One quarter is stored as offsets from the centre and mirrored into four runs.
                // With the centre at x = 100, an offset of 30 gives 130 and 70.
                for (const int sx : {1, -1})
                    for (const int sy : {1, -1})
                        if (visit(r.count, Joined::open, [&](unsigned i) {
                                // Multiplying by 1.0 before the offset keeps the negative side in
                                // floating point, whatever integer type the offset has.
                                return KtGePoint2d(r.centerX + sx * 1.0 * r.dx[i], r.centerY + sy * 1.0 * r.dy[i]);
                            }))
                            return true;
                return false;
            }
            case SpaceData::kDashedLine: {
                const auto& r = unit_.record<SpaceData::stuDashedLinePropery>();
                return chain(r.dashes, Joined::pairs) || chain(r.strokes, Joined::open);
            }
            case SpaceData::kPatternFill:
                return chain(unit_.record<SpaceData::stuPatternFillPropery>().lines, Joined::pairs);
            case SpaceData::kSolidFill:
                return chain(unit_.record<SpaceData::stuSolidFillPropery>().loops, Joined::open);
            case SpaceData::kTrueTypeFill: {
                const auto* r = unit_.record<SpaceData::stuTrueTypePropery>().contours;
                while (r && !curves(*r)) r = r->next;
                return r != nullptr;
            }
            case SpaceData::kPlLineFill: {
                const auto& r = unit_.record<SpaceData::stuPlLineFillPropery>();
                return band(r, isThin(r.width));
            }
            case SpaceData::kPlDashedLineFill: {
                const auto& r = unit_.record<SpaceData::stuPlDashedLineFillPropery>();
                // The width belongs to the whole unit, so all its pieces are thin or none is.
                const bool thin = isThin(r.width);
                for (const auto* piece = r.pieces; piece; piece = piece->next)
                    if (band(*piece, thin)) return true;
                // The strokes have no width here and are visited whether or not the band is thin.
                return chain(r.strokes, Joined::open);
            }
            case SpaceData::kPlArcFill: {
                const auto& r = unit_.record<SpaceData::stuPlArcFillPropery>();
                // A thin band without a centre arc has no points, so it can't be picked in that
                // view.
                if (isThin(r.width)) return r.centreArc && chain(r.centreArc->runs, Joined::open);
                return run(r, Joined::closed);
            }
            case SpaceData::kImage:
                return corners(unit_.record<SpaceData::stuImagePropery>());
            case SpaceData::kOle:
                return corners(unit_.record<SpaceData::stuOlePropery>());
            case SpaceData::kViewPort: {
                const auto& r = unit_.record<SpaceData::stuViewPortPropery>();
                return points({{r.minX, r.minY}, {r.minX, r.maxY}, {r.maxX, r.maxY}, {r.maxX, r.minY}}, Joined::closed);
            }
            case SpaceData::kOwnerDraw: {
                const auto& r = unit_.record<SpaceData::stuOwnerDrawPropery>();
                // The same point twice makes one segment of no length; a single point would give
                // anySegment nothing to test.
                return points({{r.x, r.y}, {r.x, r.y}}, Joined::open);
            }
            case SpaceData::kSelectLine: {
                const auto& r = unit_.record<SpaceData::stuSelectLinePropery>();
                return points({{r.x1, r.y1}, {r.x2, r.y2}}, Joined::open);
            }
            case SpaceData::kCircle:
            case SpaceData::kArc:
            case SpaceData::kEllipse:
            case SpaceData::kThickLine:
            case SpaceData::kThickLines:
            case SpaceData::kThicksLine:
            case SpaceData::kPlDashedArcFill:
            case SpaceData::kShxTextEx:
                // Without points anySegment is false and everyPoint is true.
                return false;  // kept for the host, never picked
        }
        return false;
    }

    const SpaceData::stuGraphUnit& unit_;
    const KyViewData* view_;
};
