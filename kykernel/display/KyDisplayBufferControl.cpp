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

// Draws a part of the picture anew; false when that can't be done. Units reach beyond the part, so they are drawn on a
// picture of their own, of which only the part is taken.
bool drawPart(KyDisplayDCBase& picture, const CRect& part, void* display) {
    std::vector<Unit*> chains;
    KyDisplay::GetDisplayDataNoVirtual(part.left, part.top, part.right, part.bottom, chains, display);
    // A viewport's frame runs along the view's border, and that of the kept picture has moved into the view.
    if (hasViewPort(chains)) return false;

    const auto whole = newPicture(display, CRect(0, 0, picture.GetWidth() + 1, picture.GetHeight() + 1));
    if (!whole) return false;
    CRgn clip;
    clip.CreateRectRgn(part.left, part.top, part.right, part.bottom);
    whole->SelectClipRgn(&clip);
    drawUnits(display, chains, [&](GraphUnitDraw& painter) { painter.GetParam(whole.get(), false); });
    whole->CopyToDc(part.left, part.top, part.Width(), part.Height(), part.left, part.top, &picture);
    return true;
}
}  // namespace

// ---- The pictures --------------------------------------------------------------------------------------------------

static std::unique_ptr<KyDIBSectionDC> drawObjects(void* display, Unit*& highlighted, bool& slow, bool fromView,
                                                   const KyDisplayDCBase* base) {
    highlighted = nullptr;
    slow = false;
    auto picture = newPicture(display, pictureOf(display, fromView));
    if (!picture) return nullptr;
    const KyViewData& view = *KyDisplay::TraitsViewData(display);
    const DWORD longest = view.GetHightQualityDraw() || view.IsShowWidth() ? 50 : 100;  // milliseconds
    if (base) base->CopyToDc(picture.get());

    const DWORD start = GetTickCount();
    std::vector<Unit*> chains;
    if (KyDisplay::GetDisplayDataAndVirtual(chains, highlighted, display)) {
        const std::size_t found = SpaceData::TimesRelinked();
        drawUnits(display, chains, [&](GraphUnitDraw& painter) { painter.GetParam(picture.get(), false); });
        // The host's code that draws may pick or remove units.
        if (SpaceData::TimesRelinked() != found) KyDisplay::GetDisplayVirtualData(highlighted, display);
    }
    slow = GetTickCount() - start >= longest;
    return picture;
}

std::unique_ptr<KyDIBSectionDC> DrawObjectLayer(void* display, Unit*& highlighted, bool& slow, bool fromView,
                                                const KyDisplayDCBase* base) {
    // The host's code that draws may empty the index and fill it anew: then once more.
    for (int i = 0; i < 2; ++i) {
        const auto before = Ky::stuDisplayRecord::timesEmptied(display);
        auto picture = drawObjects(display, highlighted, slow, fromView, base);
        if (Ky::stuDisplayRecord::timesEmptied(display) == before) return picture;
    }
    return nullptr;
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

std::unique_ptr<KyBmpDC> DrawTempObjectLayer(const KyDisplayDCBase& lower, void* display) {
    auto picture = std::make_unique<KyBmpDC>(lower);
    if (!picture->IsMade()) return nullptr;
    if (const auto* const objects = KyDisplay::TraitsTempDisplayObjectControl(display)) objects->Draw(picture.get());
    return picture;
}

// ---- Layer 0 -------------------------------------------------------------------------------------------------------

KyDisplayObjectBufferManager::Form::Form(const KyViewData& view)
    : isSmooth(view.GetHightQualityDraw()), hasWidths(view.IsShowWidth()), widthScale(view.ShowWidthScale()) {}

bool KyDisplayObjectBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    Unit* highlighted = nullptr;
    if (!lower && drawStrips(display)) {
        KyDisplay::GetDisplayVirtualData(highlighted, display);
    } else {
        m_vecInvalidRect.clear();
        FreeBuffer();
        const KyViewData* const view = KyDisplay::TraitsViewData(display);
        const std::optional<Form> form = view ? std::optional<Form>(*view) : std::nullopt;
        bool isSlow = false;
        make([&] { return DrawObjectLayer(display, highlighted, isSlow, true, lower); });
        slowForm_ = isSlow ? form : std::nullopt;
    }
    m_pVirtualData = highlighted;
    return m_pBuffer != nullptr;
}

// Only after a slow redraw, and when the kept picture fits: a gradient does not move with the units.
bool KyDisplayObjectBufferManager::canDrawStrips(void* display, bool isMovedUp) const {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if (!m_pBuffer || isOutdated_ || !view || slowForm_ != Form(*view)) return false;
    int gradientMode = 0;
    const bool isPlain = view->GetBkGradientColor(gradientMode) == view->GetBkFillColor() || gradientMode == 0;
    if (isMovedUp && !isPlain) return false;
    // The window may have got another size since the move.
    const CRect area = pictureOf(display, true);
    return KernelData::Instance()->GetIsEableUserFastDrawRect() && area.Width() == m_pBuffer->GetWidth() + 1 &&
           area.Height() == m_pBuffer->GetHeight() + 1;
}

void KyDisplayObjectBufferManager::InvalidateMoveView(int dx, int dy, void* display) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if (dx == 0 && dy == 0) return;
    if (!m_pBuffer || !view) return FreeBuffer();
    const int w = view->GetVxlong(), h = view->GetVylong();
    const int right = w - 1, bottom = h - 1;
    const bool isFar = std::abs(LONGLONG{dx}) >= right - 5 || std::abs(LONGLONG{dy}) > bottom - 5;
    const bool isPending = !m_vecInvalidRect.empty();  // a second move without a paint between
    m_vecInvalidRect.clear();
    isMovedUp_ = dy != 0;
    if (isFar || isPending || !canDrawStrips(display, isMovedUp_)) return FreeBuffer();
    const auto before = std::exchange(m_pBuffer, nullptr);  // of no use any more, should memory be short for the rest
    auto moved = newPicture(display, CRect(0, 0, w, h));
    if (!moved || before->GetWidth() != right || before->GetHeight() != bottom) return;

    // How far the kept part has moved away from each side.
    const int fromRight = std::max(dx, 0), fromLeft = std::max(-dx, 0);
    const int fromBottom = std::max(dy, 0), fromTop = std::max(-dy, 0);
    before->CopyToDc(fromLeft, fromTop, w - std::abs(dx), h - std::abs(dy), fromRight, fromBottom, moved.get());
    if (dy != 0) m_vecInvalidRect.push_back(dy > 0 ? CRect(0, h - dy, w, h) : CRect(0, 0, w, fromTop));
    // The corner already belongs to the first strip.
    if (dx != 0) m_vecInvalidRect.push_back({dx > 0 ? w - dx : 0, fromTop, dx > 0 ? w : fromLeft, h - fromBottom});
    m_pBuffer = std::move(moved);
}

// False when the whole picture has to be drawn instead.
bool KyDisplayObjectBufferManager::drawStrips(void* display) {
    if (m_vecInvalidRect.empty() || !canDrawStrips(display, isMovedUp_)) return false;
    // The host's code that draws may ask for a repaint, paint or pan meanwhile, or throw: then they stay for the next.
    const auto picture = m_pBuffer;
    for (const CRect& strip : std::vector(m_vecInvalidRect))
        if (!drawPart(*picture, strip, display) || m_pBuffer != picture) return false;
    m_vecInvalidRect.clear();
    return true;
}

// ---- Layers 1 and 2 ------------------------------------------------------------------------------------------------

bool KyVirtualDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    Unit* highlighted = nullptr;
    if (objects_.m_pVirtualData)
        highlighted = *objects_.m_pVirtualData;
    else
        KyDisplay::GetDisplayVirtualData(highlighted, display);
    return make([&] { return DrawVirtualLayer(*lower, display, highlighted, true); });
}

bool KyTempObjectDisplayBufferManager::Update(KyDisplayDCBase* lower, void* display) {
    return make([&] { return DrawTempObjectLayer(*lower, display); });
}

// ---- The control ---------------------------------------------------------------------------------------------------

std::shared_ptr<KyDisplayDCBase> KyDisplayBufferControl::GetBuffer(int layer, bool regenerate, void* display,
                                                                   KyDisplayDCBase* base) {
    KY_ASSERT(layer >= 0 && layer <= 3);
    const auto top = static_cast<std::size_t>(std::clamp<int>(layer, kObjectLayer, kTempObjectLayer));
    objects_.m_pVirtualData.reset();
    std::size_t lowest = 0;
    while (lowest <= top && layers_[lowest]->IsValid()) ++lowest;
    if (!regenerate || lowest > top) return layers_[top]->m_pBuffer;
    // Whatever fails from here on, no old picture stays above a new one.
    for (std::size_t i = lowest + 1; i < layers_.size(); ++i) layers_[i]->FreeBuffer();
    for (std::size_t i = lowest; i <= top; ++i) {
        KyDisplayDCBase* const lower = i == 0 ? base : layers_[i - 1]->m_pBuffer.get();
        if (!layers_[i]->Update(lower, display)) return nullptr;
    }
    return layers_[top]->m_pBuffer;
}

void KyDisplayBufferControl::InvalidateBuffer(int layer) {
    KY_ASSERT(layer >= kObjectLayer && layer <= kTempObjectLayer);
    if (layer >= kObjectLayer && layer <= kTempObjectLayer) layers_[static_cast<std::size_t>(layer)]->FreeBuffer();
}
