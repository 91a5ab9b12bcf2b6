#include "inc/GraphUnitDraw.h"

#include <algorithm>

#include "kykernel/draw/RasterCanvas.h"
#include "kykernel/draw/UnitWalk.h"

constexpr COLORREF kWhite = 0xFFFFFF;

// The list comes as a constant, but its first chain is put in order in place.
GraphUnitDraw::GraphUnitDraw(const std::vector<SpaceData::stuGraphUnit*>& units, const KyViewData& view)
    : units_(const_cast<std::vector<SpaceData::stuGraphUnit*>&>(units)), view_(view) {
    constexpr WORD kRows[] = {0x22, 0x55, 0x88, 0x55, 0x22, 0x55, 0x88, 0x55};
    CBitmap pattern;
    pattern.CreateBitmap(8, 8, 1, 1, kRows);
    patternBrush_.CreatePatternBrush(&pattern);
}
GraphUnitDraw::~GraphUnitDraw() = default;

bool GraphUnitDraw::GetParam(KyDIBSectionDC* target, bool forClip) {
    if (units_.empty()) return false;
    if (forClip) return DrawForClip(target);
    return view_.IsShowWidth() ? DrawNormalShowWidth(target) : DrawNormal(target);
}
bool GraphUnitDraw::VirtualDraw(KyDIBSectionDC* target) {
    if (units_.empty()) return false;
    if (view_.GetBkColor() == kWhite)
        return view_.IsShowWidth() ? DrawForVirtualForWhiteShowWidth(target) : DrawForVirtualForWhite(target);
    return view_.IsShowWidth() ? DrawForVirtualShowWidth(target) : DrawForVirtual(target);
}

bool GraphUnitDraw::DrawNormal(KyDIBSectionDC* target) { return raster(target, kObjectLayer, RasterInk::plain, false); }
bool GraphUnitDraw::DrawNormalShowWidth(KyDIBSectionDC* target) {
    return raster(target, kObjectLayer, RasterInk::plain, true);
}
bool GraphUnitDraw::DrawForClip(KyDIBSectionDC* target) {
    return raster(target, kObjectLayer, RasterInk::cutAtStrip, false);
}
bool GraphUnitDraw::DrawForVirtual(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::dashed, false);
}
bool GraphUnitDraw::DrawForVirtualShowWidth(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::dashed, true);
}
bool GraphUnitDraw::DrawForVirtualForWhite(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::dashedOnWhite, false);
}
bool GraphUnitDraw::DrawForVirtualForWhiteShowWidth(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::dashedOnWhite, true);
}

bool GraphUnitDraw::raster(KyDIBSectionDC* target, const LayerRules& rules, RasterInk ink, bool showWidths) {
    const BitmapMap map(view_);
    RasterCanvas canvas(*target, ink, patternBrush_);
    const int width = target->Width(), height = target->Height();
    UnitPainter painter(rules, map, {width, height, std::max(width, height) * kMustClipParam}, canvas);
    const Pass pass{static_cast<unsigned>(view_.VlongToLlong(1)), view_.GetBkColor() == kWhite, showWidths,
                    view_.ShowWidthScale(), view_.IsPrintSeting()};
    drawUnits(units_, rules, pass, painter);
    return true;
}
