// The graph-unit builder. The host hands over the lines, curves, fills, pictures and texts of its entities in document
// coordinates; the builder turns them into units of one display's index, as fine as its view shows them now.
//
//     GraphUnitOpt builder(display, true);
//     builder.ReInitOpt(entityId);
//     builder.SetDisplayParam(&look);
//     builder.Line({0, 0}, {10, 5});
//
// What lies outside the index square is left out, without an error. Angles are radians, counter-clockwise. A length or
// point in L, the view's logic coordinates, is said to be so.
#pragma once
#include <array>
#include <string>
#include <vector>

#include "inc/KernelType.h"
#include "inc/SpaceData.h"
#include "kt-api/KtArray.h"

class KtGeCircArc2d;
class KtGeEllipArc2d;
class KtGeNurbCurve2d;
class KyViewData;
struct OUTLINETEXTMETRICW;

class GraphUnitOpt {
public:
    using Unit = SpaceData::stuGraphUnit;

    // The index takes the units, or with toSearchSpace off OnAddGraphUnitData does. The display must outlive the
    // builder; on null or one that has ended nothing is built.
    GraphUnitOpt(void* display, bool toSearchSpace);
    virtual ~GraphUnitOpt() = default;

    // ---- The entity that is being built ----------------------------------------------------------------------------

    // Its units form one chain and have the id as their exdata. The display parameters must be set anew.
    void ReInitOpt(std::int64_t entityId) {
        entityId_ = entityId;
        lastUnit_ = nullptr;
        leftOut_ = 0;
        displayParam_ = nullptr;
    }
    // It stays until it is set anew. Units note it only together with the containers of the display parameters.
    void ReSubEntityInitOpt(std::int64_t subEntityId) { subEntityId_ = subEntityId; }
    void SetDisplayParam(const Ky::stuDisplayParam* param) { displayParam_ = param; }  // read by every operation
    const Ky::stuDisplayParam* GetDisplayParam() const { return displayParam_; }
    // The most elements of a line type along one segment, 2,000 at first; what is left is drawn solid. Lines much
    // longer than the view, such as endless ones, need 300,000, or at some zooms they are solid where one sees them.
    // Below 0: no limit.
    void SetMaxDashedLineNum(int number) { maxDashes_ = number; }

    void* DisplayHandle() const { return display_; }
    KyViewData* GetViewData() const { return view_; }         // without a display a plain one
    Unit* GetLastGraphUnitData() const { return lastUnit_; }  // ends when a zoom makes a new logic square

    // A new unit is linked to the one before it: each lives until the next is built or ReInitOpt is called, unless it
    // ends through FreeGraphUnit.
    void FreeGraphUnit(Unit* unit);               // the one made last, unlinked from the one before it
    void FreeGraphUnitNoPrvGraph(Unit* unit);     // the units before it may be gone
    static void FreeGraphUnitStatic(Unit* unit);  // one that is in no index

    // ---- Single units ----------------------------------------------------------------------------------------------
    // An image, a document, the data of an owner-drawn item and a viewport's display belong to the unit from now on.
    // They end at once when no unit is made.

    void Point(const KtGePoint3d& point);  // points are no units: an assertion
    void Line(const KtGePoint3d& from, const KtGePoint3d& to);
    void Line(const KtGePoint2d& from, const KtGePoint2d& to);
    // Never drawn, but clicks find it: for the middle of a wide line.
    void SelectLine(const KtGePoint3d& from, const KtGePoint3d& to);
    // A square mark of a fixed size in pixels.
    void PermanentGrid(KtGePoint3d centre, int halfSize, COLORREF colour);
    // Corners 1 to 4 are the width of the picture, 1 to 2 its height. It is never mirrored, whatever their order: mirror
    // its pixels. The pointer ends null when no unit is made.
    void Image(const KtGePoint2d& corner1, const KtGePoint2d& corner2, const KtGePoint2d& corner3,
               const KtGePoint2d& corner4, Gdiplus::Image*& image, const std::vector<KtGePoint2d>& clip);
    void Ole(const KtGePoint2d& corner1, const KtGePoint2d& corner2, const KtGePoint2d& corner3,
             const KtGePoint2d& corner4, COleDocument* document, COleClientItem* item);
    // The host draws within the box, and is asked only when a place of the picture that meets it is drawn anew. When it
    // has something new to show it marks the display. Clicks find the middle of the box alone.
    void OwnerDraw(KtGePoint2d corner1, const KtGePoint2d& corner2, void* data,
                   SpaceData::stuOwnerDrawPropery::DrawCallback draw,
                   SpaceData::stuOwnerDrawPropery::FreeCallback release, bool drawOnDevices, bool drawFrame);
    // Shows another display, cut to the boundary when there is one. That display ends with the unit: take one from
    // KyDisplay::InitDisplay, not one of the document's tabs. Its curves are as fine as in its own view: before you
    // build them, give that the viewport's size in pixels. In a turned view a viewport stays upright, and its size is
    // that between two opposite corners.
    void ViewPort(const KtGePoint3d& corner1, const KtGePoint3d& corner2, const KtArray<KtGePoint3d>& boundary,
                  void* display, double viewValue);

    // ---- Curves ----------------------------------------------------------------------------------------------------

    void circle(KtGePoint3d centre, double radius);
    void Ellipse(KtGePoint2d centre, double a, double b, double rotation);
    void Arc(const KtGePoint2d& centre, double radius, double startAngle, double endAngle);  // angles from 0 to 2 pi

    // How large a length appears, from 0 to 1000, and the degrees of a chord of a curve with that radius. Where a
    // radius has more than 6,000 pixels, a degree has up to 100 chords: for borders that meet such curves, take the
    // points from the Tool functions.
    int CalcDisperseViewRadius(double radius) const;
    static const std::array<std::int16_t, 1008> c_aryDisperseCircleAngle;
    static const std::array<double, 361> c_arySinValue, c_aryCosValue;  // of whole degrees, to six decimals
    // How far the chords then stray from the circle.
    double ToolCalcDisperseApproxEps(double radius) const;

    // These add a curve's points, from its start to its end, as fine as the view shows it, and give its box. True when
    // there is any point.
    bool ToolDisperseCircle(KtGePoint2d centre, double radius, KtArray<KtGePoint2d>& points, KtGePoint2d& min,
                            KtGePoint2d& max, int viewRadius) const;  // -1: that of the radius
    bool ToolDisperseArc(const KtGeCircArc2d& arc, KtArray<KtGePoint2d>& points, KtGePoint2d& min, KtGePoint2d& max,
                         double scale) const;
    bool ToolDisperseArc(const KtGePoint2d& start, const KtGePoint2d& end, double bulge, KtArray<KtGePoint2d>& points,
                         KtGePoint2d& min, KtGePoint2d& max) const;
    bool ToolDisperseEllipArc(const KtGeEllipArc2d& arc, KtArray<KtGePoint2d>& points, KtGePoint2d& min,
                              KtGePoint2d& max, double radius) const;  // 0 or less: the arc's larger one
    bool ToolDisperseNurbCurve(const KtGeNurbCurve2d& curve, KtArray<KtGePoint2d>& points, KtGePoint2d& min,
                               KtGePoint2d& max) const;
    // For any view; trimmed tells whether a stray end point was dropped.
    static bool ToolDisperseNurbCurveStatic(const KtGeNurbCurve2d& curve, KtArray<KtGePoint2d>& points,
                                            KtGePoint2d& min, KtGePoint2d& max, bool& trimmed);
    // Cuts a segment to the index square; false, the values in L, when nothing is left.
    bool ToolLineClip(double& x1, double& y1, double& x2, double& y2) const;

    // ---- Polylines and wide lines ----------------------------------------------------------------------------------
    // A line whose width belongs to the drawing is a PlLineFill, given by its outline, round ends included. A line
    // weight looks the same at every zoom.

    // A line type begins again at every vertex or runs on past it: the first flag rules the complexLineType of the
    // display parameters, the second one their dashPattern.
    void Lines(const std::vector<KtGePoint2d>& points, bool restartComplexLineType, bool runSimplePatternOn);
    // These are never drawn, and no click finds them: only SpaceData::kWindow and kBox do.
    void ThickLine(const KtGePoint2d& from, const KtGePoint2d& to, double width);
    void ThickLines(const std::vector<KtGePoint2d>& points, double width);
    void ThicksLine(KtGePoint2d corner1, KtGePoint2d corner2, KtGePoint2d corner3, KtGePoint2d corner4);

    // ---- Fills -----------------------------------------------------------------------------------------------------
    // Boxes are given with the smaller corner first. Where an outline covers itself twice there is a hole. The
    // background colour covers everything below, whatever its layer: to erase within one layer, cut holes. Outer
    // boundaries are painted one after the other: where translucent ones overlap, the colour is applied twice.

    struct stuLoop {
        KtArray<KtGePoint2d> points;  // drawn closed; repeat the first one, or the last side can't be selected
        double minX = 0, minY = 0, maxX = 0, maxY = 0;  // their box; without it fills far from the origin vanish
        std::int32_t loopType = 0;                      // 0 an outer boundary, 1 a hole in the one before it
    };
    // A dash of a wide polyline: its outline, its box and its centre segment. A dot is a line across the polyline.
    struct stuPlDashedFillUnit {
        double x1, y1, x2, y2, x3, y3, x4, y4;
        double minX, minY, maxX, maxY;
        double lineX1, lineY1, lineX2, lineY2;
    };

    void SolidFill(const std::vector<stuLoop>& loops, double x1, double y1, double x2, double y2,
                   bool useBackgroundColour, unsigned char alpha, bool drawOutline);
    void PatternFill(double x1, double y1, double x2, double y2, const std::vector<Ky::stuLineSeg>& pieces);
    // A segment, the dashes and an arc of a wide polyline. The outline may have any shape. The width only tells when it
    // is too thin to fill: then the centre line is drawn. The strokes, which may be null, belong to the unit.
    void PlLineFill(const std::vector<KtGePoint2d>& outline, double width, KtGePoint2d centreStart,
                    KtGePoint2d centreEnd, KtGePoint2d min, KtGePoint2d max);
    void PlDashedLineFill(const std::vector<stuPlDashedFillUnit>& pieces, KtGePoint2d min, KtGePoint2d max,
                          double width, SpaceData::stuShxTextProperyUnit* strokes);
    void PlArcFill(const KtGePoint2d& centre, double radius, double startAngle, double endAngle,
                   const std::vector<KtGePoint2d>& outline, double width, const KtGePoint2d& min,
                   const KtGePoint2d& max);
    void PlDashedArcFill(const std::vector<stuPlDashedFillUnit>& pieces, double width);  // makes no unit

    // ---- Text ------------------------------------------------------------------------------------------------------

    enum TextHorzMode : int { kTextLeft = 0, kTextCenter = 1, kTextRight = 2, kTextMid = 4 };
    enum TextVertMode : int { kTextBase = 0, kTextVertMid = 2, kTextTop = 3 };

    // In stroke fonts, by their ids; kTextCenter leaves out spaces round the text. The matrix, which may be null, acts
    // last. Parameters without a name are not used, here and below.
    void ShxText(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal, TextVertMode vertical,
                 std::int64_t textFont, std::int64_t bigFont, double height, double rotation, double widthFactor,
                 double oblique, bool upsideDown, bool backward, bool, const KtGeMatrix2d* matrix);
    // The strokes stay in document coordinates, arcs as arcs. Such a unit isn't drawn.
    void ShxTextEx(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal, TextVertMode vertical,
                   std::int64_t textFont, std::int64_t bigFont, double height, double rotation, double widthFactor,
                   double oblique, bool upsideDown, bool backward, bool, const KtGeMatrix2d* matrix);
    // One unit a character. The height is that of capitals; pitchAndFamily, 0 for any, helps to choose where the face
    // is missing.
    void TrueTypeText(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal, TextVertMode vertical,
                      CString face, bool bold, int, int pitchAndFamily, double oblique, double height, double rotation,
                      double widthFactor, bool upsideDown, bool backward, bool, const KtGeMatrix2d* matrix);

    // The text or, when its code isn't 0, the shape on a line type. The strokes belong to the caller; null for none.
    SpaceData::stuShxTextProperyUnit* CreateComplexDashedLineText(const KtGePoint2d& anchor, CString text,
                                                                  std::int64_t textFont, std::int64_t bigFont,
                                                                  double scale, double rotation, double widthFactor,
                                                                  double offsetX, double offsetY, int shapeCode) const;
    // The same for an element's item, on a line of that angle.
    SpaceData::stuShxTextProperyUnit* CreateComplexDashedLineText(const Ky::stuComplexLineTypeUnit& element,
                                                                  const KtGePoint2d& anchor, double lineAngle) const;

    // Where the base line of a text of that width starts before it is turned, and what then places it.
    static bool ComputeText(const KtGePoint2d& insertion, double width, TextHorzMode horizontal, TextVertMode vertical,
                            double height, double rotation, double oblique, bool upsideDown, bool backward, bool,
                            const KtGeMatrix2d* matrix, KtGePoint2d& start, KtGeMatrix2d& placement);
    // How high the capital A of the selected font is; false when it can't be read.
    static bool GetOtmAscent(CDC* context, double& ascent);
    // Has the text double-byte characters in the ANSI code page?
    static bool IsHz(const CString& text);
    static bool IsHz2(const unsigned short* text);

    static constexpr unsigned c_uiMaxCoordArraySize = 5120;  // points of a dash run
    static constexpr unsigned c_uiUintSize = 4;
    static constexpr double c_dMinLineTypeSpace = 4096.0;  // in L; a shorter pattern is drawn solid

    // Is the entity's line type long enough to show?
    bool TestCurrentIsDrawDashedLine() const;

protected:
    // Gets the units of a builder that doesn't fill the index, and owns them. They lie in the view's logic square: once
    // a zoom makes a new one, build them again.
    virtual void OnAddGraphUnitData(Unit* unit);
    void AddGraphUnitData(Unit* unit);

    // ---- The records of units --------------------------------------------------------------------------------------
    // Each belongs to the caller until a unit has it.

    // In L, from here to the arcs. Those in quarters must lie in the index square.
    SpaceData::stuDisperseCirclePropery* CreateDisperseCircle(const KtGePoint3d& centre, double radius) const;
    SpaceData::stuQuarteredDisperseCirclePropery* CreateQuarteredDisperseCircle(const KtGePoint3d& centre,
                                                                                double radius) const;
    SpaceData::stuDisperseEllipsePropery* CreateDisperseEllipse(const KtGePoint2d& centre, double a, double b,
                                                                double rotation) const;
    SpaceData::stuQuarteredDisperseEllipsePropery* CreateQuarteredDisperseEllipse(const KtGePoint2d& centre, double a,
                                                                                  double b, double rotation) const;

    // With a line type, null when nothing is left. That of a segment begins again with every segment, at its left end;
    // one too short for it gives null, or with keepShort one solid piece. lastRun may be null.
    using Pattern = std::vector<double>;
    using ComplexLineType = std::vector<Ky::stuComplexLineTypeUnit>;
    using DashedLine = SpaceData::stuDashedLinePropery;
    DashedLine* CreateDashedLine(double x1, double y1, double x2, double y2, const Pattern* pattern, bool keepShort,
                                 SpaceData::stuDashedLineProperyUnit** lastRun) const;
    DashedLine* CreateComplexDashedLine(double x1, double y1, double x2, double y2, const ComplexLineType* lineType,
                                        bool keepShort, SpaceData::stuDashedLineProperyUnit** lastRun) const;
    DashedLine* CreateDashedCircle(const KtGePoint3d& centre, double radius, const Pattern* pattern) const;
    DashedLine* CreateComplexDashedCircle(const KtGePoint3d& centre, double radius,
                                          const ComplexLineType& lineType) const;
    DashedLine* CreateDashedEllipse(const KtGePoint2d& centre, double a, double b, double rotation,
                                    const Pattern* pattern) const;
    DashedLine* CreateComplexDashedEllipse(const KtGePoint2d& centre, double a, double b, double rotation,
                                           const ComplexLineType& lineType) const;

    // In document coordinates; the polylines give their box in L.
    SpaceData::stuDisperseArcPropery* CreateDisperseArc(const KtGePoint2d& centre, double radius, double startAngle,
                                                        double endAngle) const;
    DashedLine* CreateDashedArc(const KtGePoint2d& centre, double radius, double startAngle, double endAngle,
                                const Pattern* pattern) const;
    DashedLine* CreateComplexDashedArc(const KtGePoint2d& centre, double radius, double startAngle, double endAngle,
                                       const ComplexLineType& lineType) const;
    SpaceData::stuLinesPropery* CreateLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                            double& maxX, double& maxY) const;
    DashedLine* CreateDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY, double& maxX,
                                  double& maxY, const Pattern* pattern) const;
    DashedLine* CreateContinueDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                          double& maxX, double& maxY, const Pattern* pattern) const;
    DashedLine* CreateComplexDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                         double& maxX, double& maxY, const ComplexLineType* lineType,
                                         bool restart) const;

    // ---- TrueType characters ---------------------------------------------------------------------------------------

    // A glyph as GetGlyphOutlineW gives it, at 2048 design units an em.
    struct stuTrueTypeOutline {
        std::uint32_t size = 0;
        std::int16_t advance = 0;
        std::uint32_t code = 32;
        const BYTE* data = nullptr;
    };
    // The matrix takes design units to the document.
    void AddTrueTypeChar(const stuTrueTypeOutline& outline, KtGeMatrix2d matrix, double emHeight, bool rotated,
                         double xScale, double yScale, int code, int pitchAndFamily, const wchar_t* face, bool bold,
                         bool underline, BYTE charSet);
    OUTLINETEXTMETRICW* ttfGetOutlineTextMetrics(CDC* context);  // null without; a BYTE array for the caller to delete

private:
    template <class Attach>
    bool emit(const struct UnitPlace& place, Attach attach);
    void leaveOut(const struct UnitPlace& place);
    void setLastUnit(Unit* unit) {
        lastUnit_ = unit;
        if (unit) unit->outside |= leftOut_;
    }

    std::int64_t entityId_ = 0;
    Unit* lastUnit_ = nullptr;
    void* display_;
    KyViewData* view_;
    SpaceData* index_;
    std::int64_t subEntityId_ = 0;
    bool toSearchSpace_;
    SpaceData::Code leftOut_ = 0;  // beyond which sides of the square parts were left out; the last unit tells, too
    const Ky::stuDisplayParam* displayParam_ = nullptr;
    int maxDashes_ = 2000;
};

// A builder that fills the index.
class GraphUnitOptForSearchSpace : public GraphUnitOpt {
public:
    explicit GraphUnitOptForSearchSpace(void* display) : GraphUnitOpt(display, true) {}
};
