// Draws a list of graph units, as an index query returns it, with one view's transform onto one target. The display's
// layers draw through it, and the host when it prints, highlights or blinks units on a device context of its own.
// Virtual in a name means highlighted.
#pragma once
#include <vector>

#include "inc/KyCDCViewData.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawCDC.h"

namespace Gdiplus {
class GraphicsPath;
class Region;
class TextureBrush;
}  // namespace Gdiplus
namespace kydraw {
struct LayerRules;
enum class RasterInk;
}  // namespace kydraw

// Keeps the list and the transform by reference. Every record and colour of the host is unchanged after a drawing; but
// while the host draws a unit by itself that isn't shown in its own colour, the unit has a copy of its property in the
// shown one. The copy lasts as long as the display; that of a loose unit ends with the call.
// While the host itself draws a display's units, in whichever thread, that display must not end.
class GraphUnitDraw {
public:
    static constexpr double kMustClipParam = 4.0;  // letters larger than the target by this factor are cut first
    static constexpr double kCDCMaxRaidus = 10000.0;
    static constexpr double kBigArcDisperseLong = 50.0;

    // The first chain is the background's, in which white stays white on white: for units of your own put null there.
    GraphUnitDraw(const std::vector<SpaceData::stuGraphUnit*>& units, const KyViewData& view);
    GraphUnitDraw(const GraphUnitDraw&) = delete;
    GraphUnitDraw& operator=(const GraphUnitDraw&) = delete;
    virtual ~GraphUnitDraw();

    // These answer false, and draw nothing, for an empty list. On the memory bitmap the solid fills and images of the
    // first chain come first, and the chain stays in that order.

    // As the view asks: smoothed or not, with widths or not. forClip is for hosts that complete a moved picture by
    // themselves: thin lines, cut at the border of the bitmap's strip.
    bool GetParam(KyDIBSectionDC* target, bool forClip);
    bool VirtualDraw(KyDIBSectionDC* target);  // as highlights over a copy of the object layer

    // The temporary objects in all viewports of the display. Its layers have them on top, not among the units: axes
    // keep to the corner of what is seen, so they don't move with the units.
    static void DrawTempObjects(void* display, KyDisplayDCBase* target);

    // Onto a printer or any other device. lineWidth: the pixels of lines without a weight, and of all without
    // useLineWeights; lineWidthFactor: those of a line weight of 100. The matrix takes document coordinates to device
    // pixels, y upward; scale: pixels per document unit. A width or height of 0 or less is the device's own. A matrix
    // that turns the sheet doesn't turn the content of its viewports. Fills are opaque, and black like lines and texts
    // until Ky::SetIsUseBlackAndWhitePrint(false). The page of a paper space would be black, too: leave it out. Line
    // widths are rounded down to whole pixels, and dashes have round ends. What viewports show is drawn by the host, in
    // IKernel::DrawViewPort.
    // KyDisplay::GetDisplayDataNoVirtual leaves highlighted units out; GetDisplayDataAndVirtual gives them, too, apart
    // from the others.
    // Curves have the chords of the view that they were built for, so on large paper circles have corners. For paper
    // build them in a display of their own: InitDisplay(nullptr), SetViewSize with the paper's pixels, then ZoomW.
    bool PrintDraw(double lineWidth, KtGeMatrix2d& deviceMatrix, double scale, double lineWidthFactor, CDC* dc,
                   int width, int height, int useLineWeights);
    // Onto a context laid out like the view's window. Fills are opaque. Dotted lines have one pixel in five with a dot
    // style of 1, and white ones are black, which a black ground hides. For a live preview a builder without index
    // collects the units in OnAddGraphUnitData, and a KyTempDisplayObjectNoBuffer draws them with this.
    bool NormalCDCDraw(CDC* dc, bool dotted, int dotStyle);
    // Leaves the context in XOR mode. Images and embedded documents are drawn as always: a second time doesn't take
    // them away. Draw their frame instead. A paint of the window wipes out what stands there, and a second time would
    // bring it back: draw it anew in KyDocBase::DrawOrvaltAnimation.
    bool XorDraw(CDC* dc, bool dotted, int dotStyle);
    // In one colour, the next blink colour at each call. The host keeps the time, and links the chain anew each time,
    // since paints link units, too.
    bool TwinkeDraw(CDC* dc);
    static void RetSetColorIndex();  // the next one is the first blink colour again
    // The same for a target and an adapter of the host's own. One pixel is a logic length. Areas and letters longer
    // than the must-clip extent, in pixels, are cut to the target. Always true.
    bool CDCDraw(KyCDCViewData* viewData, KyDrawCDC* target, unsigned onePixel, bool whiteToBlack,
                 double mustClipExtent);

protected:
    // The forms of the one routine. All answer true; neither a view's angle nor its background makes a difference
    // between them.
    bool DrawNormal(KyDIBSectionDC* target);
    bool DrawNormalNoRotation(KyDIBSectionDC* target) { return DrawNormal(target); }
    bool DrawNormalShowWidth(KyDIBSectionDC* target);
    bool DrawNormalNoRotationShowWidth(KyDIBSectionDC* target) { return DrawNormalShowWidth(target); }
    bool DrawForClip(KyDIBSectionDC* target);
    bool DrawForClipNoRotation(KyDIBSectionDC* target) { return DrawForClip(target); }
    bool DrawForVirtual(KyDIBSectionDC* target);
    bool DrawForVirtualNoRotation(KyDIBSectionDC* target) { return DrawForVirtual(target); }
    bool DrawForVirtualShowWidth(KyDIBSectionDC* target);
    bool DrawForVirtualNoRotationShowWidth(KyDIBSectionDC* target) { return DrawForVirtualShowWidth(target); }
    bool DrawForVirtualForWhite(KyDIBSectionDC* target) { return DrawForVirtual(target); }
    bool DrawForVirtualForWhiteNoRotation(KyDIBSectionDC* target) { return DrawForVirtualForWhite(target); }
    bool DrawForVirtualForWhiteShowWidth(KyDIBSectionDC* target) { return DrawForVirtualShowWidth(target); }
    bool DrawForVirtualForWhiteNoRotationShowWidth(KyDIBSectionDC* target) {
        return DrawForVirtualForWhiteShowWidth(target);
    }

    bool DrawNormalHightQuality(KyHighQualityDrawCDC* target) { return smooth(target, false); }
    bool DrawNormalHightQualityShowWidth(KyHighQualityDrawCDC* target) { return smooth(target, true); }

    // ---- Single steps, for classes of the host. Extents are in pixels; a larger shape is cut to (0, 0)-(width,
    // height). What they return is the caller's. KyHighQualityDrawViewData is a KyCDCViewData too.

    static CRgn* CreateRgnFromLoop(const SpaceData::stuLoopData* loop, int width, int height, double mustClipExtent,
                                   const KyCDCViewData& view);
    static CRgn* CreateRgnFromLoop(const SpaceData::stuLoopData* loop, int width, int height, double mustClipExtent,
                                   const KyViewData& view) {
        return CreateRgnFromLoop(loop, width, height, mustClipExtent, KyXorDrawViewData(&view));
    }
    static Gdiplus::Region* CreateRegenFromLoop(const SpaceData::stuLoopData* loop, int width, int height,
                                                double mustClipExtent, Gdiplus::GraphicsPath*& outline,
                                                const KyCDCViewData& view);
    static Gdiplus::Region* CreateRegenFromLoop(const SpaceData::stuLoopData* loop, int width, int height,
                                                double mustClipExtent, Gdiplus::GraphicsPath*& outline,
                                                const KyViewData& view) {
        return CreateRegenFromLoop(loop, width, height, mustClipExtent, outline, KyXorDrawViewData(&view));
    }
    // The points go back to MemPoolAlloc. False without any.
    static bool GetClipRegenForDraw(const double* x, const double* y, unsigned count, double minX, double minY,
                                    double maxX, double maxY, int width, int height, double mustClipExtent,
                                    bool inSpace, POINT*& points, unsigned& pointCount, const KyCDCViewData& view);
    static bool GetClipRegenForDraw(const double* x, const double* y, unsigned count, double minX, double minY,
                                    double maxX, double maxY, int width, int height, double mustClipExtent,
                                    bool inSpace, POINT*& points, unsigned& pointCount, const KyViewData& view) {
        return GetClipRegenForDraw(x, y, count, minX, minY, maxX, maxY, width, height, mustClipExtent, inSpace, points,
                                   pointCount, KyXorDrawViewData(&view));
    }

    // A character in the colour that its unit has.
    void DrawTureType(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target, double mustClipExtent,
                      const KyViewData& view);
    void DrawTureTypeNoRotation(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target, double mustClipExtent,
                                const KyViewData& view) {
        DrawTureType(unit, target, mustClipExtent, view);
    }
    void DrawTureType(const SpaceData::stuGraphUnit* unit, KyDrawCDC* target, double mustClipExtent,
                      const KyCDCViewData& view);
    void DrawTureType(const SpaceData::stuGraphUnit* unit, KyHighQualityDrawCDC* target, double mustClipExtent,
                      const KyHighQualityDrawViewData& view);
    void DrawTureTypeForVirtual(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target, double mustClipExtent,
                                bool onWhite, const KyViewData& view);
    void DrawTureTypeForVirtualNoRotation(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target,
                                          double mustClipExtent, bool onWhite, const KyViewData& view) {
        DrawTureTypeForVirtual(unit, target, mustClipExtent, onWhite, view);
    }
    // Adds its polygons, cut to the size, to the open path of the target.
    static void DrawTrueTypeClipPath(const SpaceData::stuTrueTypePropery* record, CDC* target, int width, int height,
                                     const KyViewData& view);
    static void DrawTrueTypeClipPathNoRotation(const SpaceData::stuTrueTypePropery* record, CDC* target, int width,
                                               int height, const KyViewData& view) {
        DrawTrueTypeClipPath(record, target, width, height, view);
    }
    static void DrawTrueTypeClipPath(const SpaceData::stuTrueTypePropery* record, KyDrawCDC* target, int width,
                                     int height, const KyCDCViewData& view);

    void DrawViewPort(const SpaceData::stuViewPortPropery* record, KyDIBSectionDC* target, const KyViewData& view,
                      double mustClipExtent, bool hasFrame, const Ky::stuPixel* colour);
    void DrawViewPort(const SpaceData::stuViewPortPropery* record, KyDrawCDC* target, const KyCDCViewData& view,
                      double mustClipExtent, bool hasFrame, const Ky::stuPixel* colour);
    void DrawViewPort(const SpaceData::stuViewPortPropery* record, KyHighQualityDrawCDC* target,
                      const KyHighQualityDrawViewData& view, double mustClipExtent, bool hasFrame,
                      const Ky::stuPixel* colour);
    void DrawViewPortForVirtual(const SpaceData::stuViewPortPropery* record, KyDIBSectionDC* target,
                                const KyViewData& view, double mustClipExtent, bool hasFrame,
                                const Ky::stuPixel* colour, bool onWhite);

    // The first two points where the circle meets the sides, which are taken in turn from the first corner on. False
    // for fewer; a single one is in point1.
    static bool GetIntersectPoint(const double& rectX1, const double& rectY1, const double& rectX2,
                                  const double& rectY2, const double& circleX, const double& circleY,
                                  const double& radius, KtGePoint2d& point1, KtGePoint2d& point2);

private:
    bool raster(KyDIBSectionDC* target, const kydraw::LayerRules& rules, kydraw::RasterInk ink, bool showWidths);
    bool smooth(KyHighQualityDrawCDC* target, bool showWidths);
    // What is larger than mustClip is cut so far outside the target.
    bool onDevice(const KyCDCViewData& viewData, KyDrawCDC& target, unsigned onePixel, bool whiteToBlack,
                  double mustClip, int border);
    // Onto a context laid out like the view's window.
    bool onWindow(KyDrawCDC& target, bool whiteToBlack);
    bool onWindow(CDC* dc, bool dotted, int dotStyle, bool whiteToBlack);

    static int s_iColorIndex;  // of the next blink colour
    std::vector<SpaceData::stuGraphUnit*>& units_;
    const KyViewData& view_;
    CBrush patternBrush_;                                  // of highlighted areas
    std::unique_ptr<Gdiplus::TextureBrush> textureBrush_;  // round highlighted pictures
};
