#include "kykernel/display/KyDisplayBufferControl.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "exgeo/ExGeoImp.h"
#include "inc/GraphUnitDraw.h"
#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyExtents.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"
#include "inc/ScopedValue.h"

using Unit = SpaceData::stuGraphUnit;

namespace {
CRect pictureOf(void* display, bool fromView) {
    CRect area;
    if (KyViewBase* const view = fromView ? KyDisplay::TraitsView(display) : nullptr)
        view->GetClientRect(&area);
    else if (const KyViewData* const data = KyDisplay::TraitsViewData(display))
        area = CRect(0, 0, data->GetVxlong(), data->GetVylong());
    return area;
}

// Gives draw() a painter of the units with the display's transform. Meanwhile a viewport among them can't show this
// display again.
template <class Draw>
void withPainter(void* display, std::vector<Unit*>& chains, Draw draw) {
    Ky::stuDisplayRecord* const record = Ky::stuDisplayRecord::of(display);
    if (!record || std::count(chains.begin(), chains.end(), nullptr) == std::ssize(chains)) return;
    const ScopedValue drawing(record->isDrawing, true);
    GraphUnitDraw painter(chains, *record->m_pViewData);
    draw(painter);
}

// Draws the display's units that the picture will show.
void drawUnits(void* display, KyDIBSectionDC& picture) {
    std::vector<Unit*> chains;
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    KyDisplay::GetDisplayDataNoVirtual(picture.ShownPlaces(), chains, display, view && !view->ShowsHighlights());
    withPainter(display, chains, [&](GraphUnitDraw& painter) { painter.GetParam(&picture, false); });
}

// Adds the places of a picture in which a changed unit is painted: its box, or several along a diagonal of it.
void addPlaces(Places& places, const SpaceData::ChangedPlace& changed, const KyViewData& view, const SpaceData& index,
               SIZE picture) {
    const auto around = [](std::initializer_list<KtGePoint2d> points, double beside) {
        KyExtents box;
        for (const KtGePoint2d& p : points) box.addPoint(p);
        const auto [left, top] = box.minPoint() - KtGeVector2d(beside, beside);
        const auto [right, bottom] = box.maxPoint() + KtGeVector2d(beside + 2, beside + 2);
        using platform::to_int;  // cuts, and the right and the lower side don't belong to the rectangle
        return CRect(to_int(left), to_int(top), to_int(right), to_int(bottom));
    };
    const auto at = [&view](double x, double y) {
        return KtGePoint2d(view.Display_LxToVVxDouble(x, y), view.Display_LyToVVyDouble(x, y));
    };
    const auto& [x1, y1, x2, y2, slant, strip] = changed;
    double beside = 1 + PaintedBeside(view, index);
    const CRect box = around({at(x1, y1), at(x2, y1), at(x2, y2), at(x1, y2)}, beside);
    if (slant == 0) return places.add(box, picture);
    KtGePoint2d from = at(x1, slant < 0 ? y2 : y1), to = at(x2, slant < 0 ? y1 : y2);
    beside += strip * view.GetVscale();
    if (!KyT::Clip(-beside, -beside, picture.cx + beside, picture.cy + beside, from.x, from.y, to.x, to.y, from.x,
                   from.y, to.x, to.y))
        return;
    constexpr double kMost = 32, kSide = 32;  // parts, and pixels that one has at least
    const KtGeVector2d way = to - from;
    const double parts = std::clamp(std::min(std::abs(way.x), std::abs(way.y)) / kSide, 1.0, kMost);
    for (double i = 0; i < parts; ++i) {
        const CRect part = around({from + way * (i / parts), from + way * (std::min(i + 1, parts) / parts)}, beside);
        places.add(platform::overlap(part, box), picture);
    }
}

// Does the view show nothing beyond the logic square? The boxes of units end there, but not what they paint.
bool isInSquare(const KyViewData& view) {
    constexpr auto kSquare = SpaceData::c_uiX2;
    for (const int x : {0, view.GetVxlong()})
        for (const int y : {-1, view.GetVylongJs()})
            if (!SpaceData::PointIswithin(view.VxToLx(x, y), view.VyToLy(x, y), 0, 0, kSquare, kSquare)) return false;
    return true;
}
}  // namespace

// The weights of single lines aren't asked for: they may belong to a layer that is gone. One that is there may have
// become heavier since its units were built.
double PaintedBeside(const KyViewData& view, const SpaceData& index) {
    const std::uint32_t heaviest = std::max(Ky::stuLineGraphProperty::kHeaviest, index.HeaviestLine());
    return std::max<double>(view.ShownWidth(heaviest) / 2, index.LargestGridMark());
}

// ---- The pictures --------------------------------------------------------------------------------------------------

std::unique_ptr<KyDIBSectionDC> DrawObjectLayer(void* display, bool fromView, const KyDisplayDCBase* base) {
    // The host's code that draws may empty the index and fill it anew. Then the layer is drawn once more.
    for (int i = 0; i < 2; ++i) {
        const auto before = Ky::stuDisplayRecord::timesEmptied(display);
        auto picture = newPicture(display, pictureOf(display, fromView));
        if (!picture) return nullptr;
        if (base) {
            picture->ShowOnly(base->ShownPlaces());
            base->CopyToDc(picture.get());
        }
        drawUnits(display, *picture);
        if (Ky::stuDisplayRecord::timesEmptied(display) == before) return picture;
    }
    return nullptr;
}

void DrawHighlighted(Unit* highlighted, void* display, KyDIBSectionDC& picture) {
    std::vector<Unit*> chains{highlighted};
    withPainter(display, chains, [&](GraphUnitDraw& painter) { painter.VirtualDraw(&picture); });
}

std::unique_ptr<KyBmpDC> DrawTempObjectLayer(const KyDisplayDCBase& lower, void* display) {
    auto picture = std::make_unique<KyBmpDC>(lower);
    if (!picture->IsMade()) return nullptr;
    GraphUnitDraw::DrawTempObjects(display, picture.get());
    if (const auto* const objects = KyDisplay::TraitsTempDisplayObjectControl(display)) objects->Draw(picture.get());
    return picture;
}

// ---- Layer 0 -------------------------------------------------------------------------------------------------------

KyDisplayObjectBufferManager::Form::Form(const KyViewData& view)
    : isSmooth(view.GetHightQualityDraw()),
      hasWidths(view.IsShowWidth()),
      isPrintSetup(view.IsPrintSeting()),
      widthScale(view.UsedWidthScale()),
      scale(view.GetVscale()),
      angle(view.GetViewAng()),
      origin{view.Display_LxToVVxDouble(0, 0), view.Display_LyToVVyDouble(0, 0)} {}

bool KyDisplayObjectBufferManager::IsValid(void* display) const {
    const SpaceData* const index = KyDisplay::TraitsSearchSpace(display);
    return KyDisplayBufferManagerBase::IsValid(display) && places_.isEmpty() && index && !index->HasChanged() &&
           form_.isPrintSetup == KyDisplay::TraitsViewData(display)->IsPrintSeting();
}

bool KyDisplayObjectBufferManager::Update(KyDisplayDCBase* base, void* display) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    SpaceData* const index = KyDisplay::TraitsSearchSpace(display);
    if (!view || !index) return false;
    Ground ground(display, pictureOf(display, true), base);
    if (!ground.isMade()) return false;
    const auto& changed = index->ChangedPlaces();
    const bool keeps = changed && isKept(display) && ground.continues(ground_);
    ++changes_;  // also for a paint at work that called the host, should this one fail: its places are others now
    ground_ = std::move(ground);
    if (keeps)
        for (const auto& place : *changed) addPlaces(places_, place, *view, *index, size());
    SpaceData::DisplayArea shown{};
    view->GetVisibleDocOrthRect(shown.x1, shown.y1, shown.x2, shown.y2);
    index->ForgetChanges(shown, 1 / view->GetVscale());

    return make([&]() -> std::shared_ptr<KyDisplayDCBase> {
        if (keeps && drawPlaces(display)) return m_pBuffer;
        places_.clear();
        m_pBuffer.reset();  // freed first, since memory may be short for the next one
        if (const KyViewData* const now = KyDisplay::TraitsViewData(display)) form_ = Form(*now);
        return DrawObjectLayer(display, true, base);
    });
}

// Does the picture show the units in the place and in the way in which the view shows them now?
bool KyDisplayObjectBufferManager::isKept(void* display) const {
    if (!m_pBuffer || isOutdated_ || !KernelData::Instance()->GetIsEableUserFastDrawRect()) return false;
    const CRect area = pictureOf(display, true);
    const KyViewData& view = *KyDisplay::TraitsViewData(display);
    // The index notes what changes up to half a view away. Only very wide lines reach into the view from beyond.
    const double beside = 4 + PaintedBeside(view, *KyDisplay::TraitsSearchSpace(display));
    return form_ == Form(view) && isInSquare(view) && area.Width() == size().cx && area.Height() == size().cy &&
           2 * beside <= std::min(area.Width(), area.Height());
}

void KyDisplayObjectBufferManager::InvalidateMoveView(int dx, int dy) {
    if (dx == 0 && dy == 0) return;
    if (!m_pBuffer) return FreeBuffer();
    const SIZE all = size();
    const auto [w, h] = all;
    if (std::abs(LONGLONG{dx}) >= w || std::abs(LONGLONG{dy}) >= h) return FreeBuffer();
    ++changes_;
    const auto picture = std::exchange(m_pBuffer, nullptr);  // should memory for a place be refused, it is drawn anew
    form_.origin = {platform::to_int(double(form_.origin.x) - dx), platform::to_int(double(form_.origin.y) - dy)};
    ground_.move(dx, dy);
    // How far the kept part has moved away from each side.
    const int fromRight = std::max(dx, 0), fromLeft = std::max(-dx, 0);
    const int fromBottom = std::max(dy, 0), fromTop = std::max(-dy, 0);
    picture->CopyToDc(fromLeft, fromTop, w - std::abs(dx), h - std::abs(dy), fromRight, fromBottom, picture.get());
    places_.move(dx, dy, all);
    if (dy != 0) places_.add(dy > 0 ? CRect(0, h - dy, w, h) : CRect(0, 0, w, fromTop), all);
    // The corner already belongs to the first strip.
    if (dx != 0) places_.add({dx > 0 ? w - dx : 0, fromTop, dx > 0 ? w : fromLeft, h - fromBottom}, all);
    if (!places_.areAsMuchAs(all)) m_pBuffer = picture;
}

// The places are drawn on a picture of their own: the host's code that draws may ask for a repaint, paint or pan
// meanwhile. False when the whole picture has to be drawn instead.
bool KyDisplayObjectBufferManager::drawPlaces(void* display) {
    if (places_.areAsMuchAs(size())) return false;
    if (places_.isEmpty()) return true;
    KyDIBSectionDC sheet({0, 0, size().cx, size().cy}, nullptr, 0, 0, 0);
    if (sheet.Width() == 0) return false;
    const unsigned before = changes_;
    sheet.ShowOnly(places_.all());
    for (const CRect& place : sheet.ShownPlaces()) ground_.copyTo(sheet, place);
    drawUnits(display, sheet);
    if (changes_ != before) return false;
    for (const CRect& place : sheet.ShownPlaces())
        sheet.CopyToDc(place.left, place.top, place.Width(), place.Height(), place.left, place.top, m_pBuffer.get());
    places_.clear();
    return true;
}

// ---- Layers 1 and 2 ------------------------------------------------------------------------------------------------

bool KyVirtualDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    Unit* highlighted;
    if (!KyDisplay::GetDisplayVirtualData(highlighted, display)) return make([&] { return objects_.m_pBuffer; });
    return make([&] {
        auto picture = newPicture(display, pictureOf(display, true));
        if (picture) lower->CopyToDc(picture.get()), DrawHighlighted(highlighted, display, *picture);
        return picture;
    });
}

bool KyTempObjectDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    return make([&] { return DrawTempObjectLayer(*lower, display); });
}

// ---- The control ---------------------------------------------------------------------------------------------------

std::shared_ptr<KyDisplayDCBase> KyDisplayBufferControl::GetBuffer(int layer, bool regenerate, void* display,
                                                                   KyDisplayDCBase* base) {
    KY_ASSERT(layer >= 0 && layer <= 3);
    const auto top = static_cast<std::size_t>(std::clamp<int>(layer, kObjectLayer, kTempObjectLayer));
    std::size_t lowest = 0;
    while (lowest <= top && layers_[lowest]->IsValid(display)) ++lowest;
    if (!regenerate || lowest > top) return layers_[top]->m_pBuffer;
    // Whatever fails from here on, no old picture stays above a new one.
    for (std::size_t i = lowest + 1; i < layers_.size(); ++i) layers_[i]->FreeBuffer();
    // While a layer is drawn, the host may paint. That leaves out the viewport that is being drawn, or squeezes it. So
    // a lower layer that was drawn meanwhile is drawn anew next time, and all are when this paint fails.
    struct Check {
        ~Check() {
            for (std::size_t i = 0; i < changes.size(); ++i)
                if (!isDone || layers[i]->Changes() != changes[i]) layers[i]->FreeBuffer();
        }
        decltype(layers_)& layers;
        std::array<unsigned, 3> changes{layers[0]->Changes(), layers[1]->Changes(), layers[2]->Changes()};
        bool isDone = false;
    } check{layers_};
    for (std::size_t i = lowest; i <= top; ++i) {
        KyDisplayDCBase* const lower = i == 0 ? base : layers_[i - 1]->m_pBuffer.get();
        if (!layers_[i]->Update(lower, display)) return nullptr;
        check.changes[i] = layers_[i]->Changes();
    }
    check.isDone = true;
    return layers_[top]->m_pBuffer;
}

void KyDisplayBufferControl::InvalidateBuffer(int layer) {
    KY_ASSERT(layer >= kObjectLayer && layer <= kTempObjectLayer);
    if (layer >= kObjectLayer && layer <= kTempObjectLayer) layers_[static_cast<std::size_t>(layer)]->FreeBuffer();
}
