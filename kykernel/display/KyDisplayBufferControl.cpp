#include "kykernel/display/KyDisplayBufferControl.h"

#include <algorithm>
#include <cstdlib>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"
#include "inc/ScopedValue.h"
#include "platform/system.h"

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

// Filled with the view's background; null when it can't be made.
std::unique_ptr<KyDIBSectionDC> newPicture(void* display, CRect area) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if (!view) return nullptr;
    int gradientMode = 0;
    const COLORREF gradient = view->GetBkGradientColor(gradientMode);
    if (area.Height() == 0) area.bottom = area.top + 1;
    CClientDC window(KyDisplay::TraitsView(display));
    auto picture = std::make_unique<KyDIBSectionDC>(area, &window, view->GetBkFillColor(), gradient, gradientMode);
    return picture->Width() > 0 ? std::move(picture) : nullptr;
}

// Draws units with the display's transform. Meanwhile a viewport among them can't show this display again.
template <class Draw>
void drawUnits(void* display, std::vector<Unit*>& chains, Draw draw) {
    Ky::stuDisplayRecord* const record = Ky::stuDisplayRecord::of(display);
    if (!record || std::count(chains.begin(), chains.end(), nullptr) == std::ssize(chains)) return;
    const ScopedValue drawing(record->isDrawing, true);
    GraphUnitDraw painter(chains, *record->m_pViewData);
    draw(painter);
}

bool hasViewPort(const std::vector<Unit*>& chains) {
    for (const Unit* unit : chains)
        for (; unit; unit = unit->nextResult)
            if (unit->kind() == SpaceData::kViewPort) return true;
    return false;
}
}  // namespace

// ---- The pictures --------------------------------------------------------------------------------------------------

std::unique_ptr<KyDIBSectionDC> DrawObjectLayer(void* display, Unit*& highlighted, bool& slow, bool fromView,
                                                const KyDisplayDCBase* base) {
    constexpr DWORD kSlow = 100;  // milliseconds
    highlighted = nullptr;
    slow = false;
    auto picture = newPicture(display, pictureOf(display, fromView));
    if (!picture) return nullptr;
    if (base) base->CopyToDc(picture.get());

    const DWORD start = GetTickCount();
    std::vector<Unit*> chains;
    if (KyDisplay::GetDisplayDataAndVirtual(chains, highlighted, display))
        drawUnits(display, chains, [&](GraphUnitDraw& painter) { painter.GetParam(picture.get(), false); });
    slow = GetTickCount() - start >= kSlow;
    return picture;
}

std::unique_ptr<KyDIBSectionDC> DrawVirtualLayer(const KyDisplayDCBase& lower, void* display, Unit* highlighted,
                                                 bool fromView) {
    auto picture = newPicture(display, pictureOf(display, fromView));
    if (!picture) return nullptr;
    lower.CopyToDc(picture.get());
    std::vector<Unit*> chains{highlighted};
    drawUnits(display, chains, [&](GraphUnitDraw& painter) { painter.VirtualDraw(picture.get()); });
    return picture;
}

std::unique_ptr<KyBmpDC> DrawTempObjectLayer(const KyDisplayDCBase& lower, void* display, bool fromView) {
    CClientDC window(KyDisplay::TraitsView(display));
    auto picture = std::make_unique<KyBmpDC>(pictureOf(display, fromView), &window);
    if (!picture->IsMade()) return nullptr;
    lower.CopyToDc(picture.get());
    if (const auto* const objects = KyDisplay::TraitsTempDisplayObjectControl(display)) objects->Draw(picture.get());
    return picture;
}

// ---- Layer 0 -------------------------------------------------------------------------------------------------------

bool KyDisplayObjectBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    const auto strips = std::exchange(m_vecInvalidRect, {});
    Unit* highlighted = nullptr;
    const bool drawn =
        !strips.empty() && !lower && canDrawStrips(display, strips.front().offsetY) &&
        std::all_of(strips.begin(), strips.end(), [&](auto& strip) { return drawStrip(strip, display); });
    if (drawn) {
        KyDisplay::GetDisplayVirtualData(highlighted, display);
    } else {
        FreeBuffer();
        m_pBuffer = DrawObjectLayer(display, highlighted, m_bFastDrawRect, true, lower);
    }
    m_pVirtualData = highlighted;
    return m_pBuffer != nullptr;
}

// Only after a slow redraw, and when the kept picture fits: strips have no widths and no smoothed lines, and a gradient
// does not move with the units.
bool KyDisplayObjectBufferManager::canDrawStrips(void* display, int movedY) const {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if (!m_pBuffer || !m_bFastDrawRect || !view || view->GetHightQualityDraw() || view->IsShowWidth()) return false;
    int gradientMode = 0;
    const bool isPlain = view->GetBkGradientColor(gradientMode) == view->GetBkFillColor() || gradientMode == 0;
    if (movedY != 0 && !isPlain) return false;
    // The window may have got another size since the move.
    const CRect area = pictureOf(display, true);
    return KernelData::Instance()->GetIsEableUserFastDrawRect() && area.Width() == m_pBuffer->GetWidth() + 1 &&
           area.Height() == m_pBuffer->GetHeight() + 1;
}

void KyDisplayObjectBufferManager::InvalidateMoveView(int dx, int dy, void* display) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if ((dx == 0 && dy == 0) || !m_pBuffer || !view) return;
    const int w = view->GetVxlong(), h = view->GetVylong();
    const int right = w - 1, bottom = h - 1;
    const bool isFar = std::abs(LONGLONG{dx}) >= right - 5 || std::abs(LONGLONG{dy}) > bottom - 5;
    const bool isPending = !m_vecInvalidRect.empty();  // a second move without a paint between
    m_vecInvalidRect.clear();
    if (isFar || isPending || !canDrawStrips(display, dy)) return FreeBuffer();
    auto moved = newPicture(display, CRect(0, 0, w, h));
    if (!moved || m_pBuffer->GetWidth() != right || m_pBuffer->GetHeight() != bottom) return FreeBuffer();

    // How far the kept part has moved away from each side.
    const int fromRight = std::max(dx, 0), fromLeft = std::max(-dx, 0);
    const int fromBottom = std::max(dy, 0), fromTop = std::max(-dy, 0);
    m_pBuffer->CopyToDc(fromLeft, fromTop, w - std::abs(dx), h - std::abs(dy), fromRight, fromBottom, moved.get());
    m_pBuffer = std::move(moved);

    const auto add = [&](Ky::OffsetDisplayClipPos pos, CRect shown, CRect search, CPoint start, CPoint end) {
        m_vecInvalidRect.push_back({shown, search, start, end, pos, dx, dy});
    };
    if (dy > 0)
        add(Ky::kOffsetClipBottom, {0, h - dy - 1, w, h}, {0, bottom - dy - 1, right, bottom}, {fromRight, bottom},
            {right - fromLeft, bottom});
    if (dy < 0)
        add(Ky::kOffsetClipTop, {0, 0, w, fromTop + 1}, {0, 0, right, fromTop + 1}, {fromRight, 0},
            {right - fromLeft, 0});
    // The corner already belongs to the first strip.
    const CPoint lower(0, bottom - fromTop), upper(0, fromBottom);
    if (dx > 0)
        add(Ky::kOffsetClipRight, {w - dx - 1, fromTop, w, h - fromBottom},
            {right - dx - 1, fromTop, right, bottom - fromBottom}, {right, lower.y}, {right, upper.y});
    if (dx < 0)
        add(Ky::kOffsetClipLeft, {0, fromTop, fromLeft + 1, h - fromBottom},
            {0, fromTop, fromLeft + 1, bottom - fromBottom}, lower, upper);
}

bool KyDisplayObjectBufferManager::drawStrip(const Ky::stuOffsetDisplayInvalidRect& strip, void* display) {
    const int right = m_pBuffer->GetWidth(), bottom = m_pBuffer->GetHeight();
    const CRect &find = strip.rcSearch, &show = strip.rcDisplay;
    std::vector<Unit*> chains;
    // Coordinates are truncated, so what ends in the strip's first row may lie beside it in the index.
    if (!KyDisplay::GetDisplayDataNoVirtual(std::max(find.left - 1, 0), std::max(find.top - 1, 0),
                                            std::min(find.right + 1, right), std::min(find.bottom + 1, bottom), chains,
                                            display))
        return true;
    // A viewport's frame runs along the view's border, and that of the kept picture has moved into the view.
    if (hasViewPort(chains)) return false;

    // Units reach beyond the strip, so they are drawn on a picture of their own, of which only the strip comes back.
    CClientDC window(KyDisplay::TraitsView(display));
    KyDIBSectionDC picture(strip.clipPos, strip.ptClipStart.x, bottom - strip.ptClipStart.y, strip.ptClipEnd.x,
                           bottom - strip.ptClipEnd.y, strip.offsetX, strip.offsetY, CRect(0, 0, right + 1, bottom + 1),
                           &window, 0, 0, 0);
    const auto copy = [&show](const KyDisplayDCBase& from, KyDisplayDCBase& to) {
        from.CopyToDc(show.left, show.top, show.Width(), show.Height(), show.left, show.top, &to);
    };
    if (picture.Width() == 0) return false;
    copy(*m_pBuffer, picture);
    drawUnits(display, chains, [&](GraphUnitDraw& painter) { painter.GetParam(&picture, true); });
    copy(picture, *m_pBuffer);
    return true;
}

// ---- Layers 1 and 2 ------------------------------------------------------------------------------------------------

bool KyVirtualDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    Unit* highlighted = nullptr;
    if (objects_.m_pVirtualData)
        highlighted = *objects_.m_pVirtualData;
    else
        KyDisplay::GetDisplayVirtualData(highlighted, display);
    FreeBuffer();
    m_pBuffer = DrawVirtualLayer(*lower, display, highlighted, true);
    return m_pBuffer != nullptr;
}

bool KyTempObjectDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    FreeBuffer();
    m_pBuffer = DrawTempObjectLayer(*lower, display, true);
    return m_pBuffer != nullptr;
}

// ---- The control ---------------------------------------------------------------------------------------------------

KyDisplayDCBase* KyDisplayBufferControl::GetBuffer(int layer, bool regenerate, void* display, KyDisplayDCBase* base) {
    KY_ASSERT(layer >= 0 && layer <= 3);
    const auto top = static_cast<std::size_t>(std::clamp<int>(layer, kObjectLayer, kTempObjectLayer));
    objects_.m_pVirtualData.reset();
    std::size_t lowest = 0;
    while (lowest <= top && layers_[lowest]->IsValid()) ++lowest;
    for (std::size_t i = lowest; regenerate && i <= top; ++i) {
        KyDisplayDCBase* const lower = i == 0 ? base : layers_[i - 1]->m_pBuffer.get();
        if (!layers_[i]->Update(lower, display)) return nullptr;
    }
    return layers_[top]->m_pBuffer.get();
}

void KyDisplayBufferControl::InvalidateBuffer(int layer) {
    KY_ASSERT(layer >= kObjectLayer && layer <= kTempObjectLayer);
    if (layer >= kObjectLayer && layer <= kTempObjectLayer) layers_[static_cast<std::size_t>(layer)]->FreeBuffer();
}
