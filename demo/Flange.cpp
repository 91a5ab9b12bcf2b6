/*
 * Draws the flange in two views from one set of measures. The half section is a closed outline in
 * depth and radius; the section view mirrors it about the axis, turns it into sheet points and
 * hatches it, while the face view puts circles at the same radii. The section takes the fineness
 * of its curves from the builder's view data, so one call suits the sheet and an enlarged detail.
 */
#include "demo/Flange.h"

#include "demo/Layers.h"
#include "inc/KyViewData.h"
#include "kyge/KtGeCurve2d.h"

namespace demo::flange {
namespace {
constexpr double kHub = 40, kSeat = 31, kBore = 22.5, kGroove = 32.5;  // radii
constexpr double kSeatEnd = 27;                                        // the shoulder that the bearing stands against

// The first hole is at the top and the rest follow anticlockwise: i = 0 to 5 give 90, 150, 210,
// 270, 330 and 390 degrees.
double boltAngle(int i) { return kPi / 2 + 2 * kPi * i / kBolts; }
}  // namespace

Points profile(double tolerance) {
    constexpr double kFillet = 4;
    Points points{{0, kBore + 1},
                  {0, kRadius - 1},
                  {1, kRadius},
                  {kFlangeThickness - 1, kRadius},
                  {kFlangeThickness, kRadius - 1}};
    KtArray<KtGePoint2d> round;
    KtArray<double> parameters;
    // The fillet fills the corner between flange and hub, so its centre is outside the metal at
    // (18, 44), and the quarter from pi to 1.5 pi leads from (14, 44) to (18, 40), in the
    // outline's own direction.
    const Point centre(kFlangeThickness + kFillet, kHub + kFillet);
    KtGeCircArc2d(centre, kFillet, kPi, 1.5 * kPi).InnerGetSamplePoints(tolerance, round, parameters);
    points.insert(points.end(), round.begin(), round.end());
    for (const Point& p : Points{{44.5, kHub},
                                 {kLength, 38.5},
                                 {kLength, 32},
                                 {45, kSeat},
                                 {43.15, kSeat},
                                 {43.15, kGroove},
                                 {41, kGroove},
                                 {41, kSeat},
                                 {kSeatEnd, kSeat},
                                 {kSeatEnd, kBore + 0.5},
                                 {kSeatEnd - 0.5, kBore},
                                 {1, kBore}})
        points.push_back(p);
    // The first point isn't repeated: the edge from (1, 22.5) back to (0, 23.5) is the bevel that
    // closes the outline.
    return points;
}

Point groove(Point faceCentre) { return {faceCentre.x - 42, faceCentre.y + kSeat + 1}; }

void drawFace(Draft& draft, Point centre) {
    const KtGePoint3d c = inSpace(centre);
    // A negative radius gives the opposite point, so one angle serves for both ends.
    draft.on(kAxes).Line(polar(centre, -kRadius - 5, 0), polar(centre, kRadius + 5, 0));
    draft.on(kAxes).Line(polar(centre, -kRadius - 5, kPi / 2), polar(centre, kRadius + 5, kPi / 2));
    draft.on(kAxes).circle(c, kBoltCircle);
    for (const double radius : {kHub, kSeat}) draft.on(kHidden).circle(c, radius);
    for (const double radius : {kRadius, kRadius - 1, kBore + 1, kBore}) draft.on(kEdges).circle(c, radius);
    for (int i = 0; i < kBolts; ++i) {
        draft.on(kEdges).circle(inSpace(polar(centre, kBoltCircle, boltAngle(i))), kBoltHole);
        if (i % 3)  // the others lie on the part's own axis
            draft.on(kAxes).Line(polar(centre, kBoltCircle - kBoltHole - 3, boltAngle(i)),
                                 polar(centre, kBoltCircle + kBoltHole + 3, boltAngle(i)));
    }
}

void drawSection(Draft& draft, Point faceCentre) {
    const auto at = [&](double depth, double radius) { return Point(faceCentre.x - depth, faceCentre.y + radius); };
    // The length of one pixel on the drawing; a quarter of it keeps the fillet's chords from
    // showing at this view's scale.
    const double pixel = draft.on(kHatch).GetViewData()->VlongToDlong(1);
    for (const double side : {1, -1}) {
        Points outline = profile(pixel / 4);
        for (Point& p : outline) p = at(p.x, side * p.y);
        const Points hole{at(0, side * (kBoltCircle - kBoltHole)), at(0, side * (kBoltCircle + kBoltHole)),
                          at(kFlangeThickness, side * (kBoltCircle + kBoltHole)),
                          at(kFlangeThickness, side * (kBoltCircle - kBoltHole))};
        // Inside the hole a point is in two loops, an even number, and stays blank.
        hatch(draft.on(kHatch), {outline, hole}, 2.5);
        closed(draft.on(kEdges), outline);
        // The hole's other two sides lie on the flange's faces, which the outline has drawn.
        draft.on(kEdges).Line(hole[0], hole[3]);
        draft.on(kEdges).Line(hole[1], hole[2]);
        draft.on(kAxes).Line(at(-4, side * kBoltCircle), at(kFlangeThickness + 4, side * kBoltCircle));
    }
    // The round edges behind the cut.
    for (const Point& edge : Points{{0, kBore + 1},
                                    {1, kBore},
                                    {kSeatEnd - 0.5, kBore},
                                    {kSeatEnd, kSeat},
                                    {41, kSeat},
                                    {43.15, kSeat},
                                    {45, kSeat},
                                    {kLength, 32}})
        draft.on(kEdges).Line(at(edge.x, -edge.y), at(edge.x, edge.y));
    draft.on(kAxes).Line(at(-5, 0), at(kLength + 5, 0));
}
}  // namespace demo::flange
