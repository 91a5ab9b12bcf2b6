#include "kykernel/display/Ground.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <span>

#include "inc/KyDisplay.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"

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

CRect middleGreyRows(void* display) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    const auto column = view ? newPicture(display, {0, 0, 1, view->GetVylong()}) : nullptr;
    if (!column) return {};
    const std::span pixels(column->Data(), static_cast<std::size_t>(column->Height()));  // from the bottom
    const auto isGrey = [](Ky::stuPixel p) { return Ky::contrastMask(p.colourRef()) != 0xFFFFFF; };
    const auto first = std::ranges::find_if(pixels, isGrey), end = std::find_if_not(first, pixels.end(), isGrey);
    return {0, static_cast<int>(pixels.end() - end), view->GetVxlong(), static_cast<int>(pixels.end() - first)};
}

Ground::Ground(void* display, const CRect& area, const KyDisplayDCBase* hosts) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    if (!view) return;
    colour_ = view->GetBkFillColor();
    int gradientMode = 0;
    const bool isOneColour = view->GetBkGradientColor(gradientMode) == colour_ || gradientMode == 0;
    if (hosts || !isOneColour) picture_ = newPicture(display, area);
    if (hosts && picture_) hosts->CopyToDc(picture_.get());
    isMade_ = picture_ || (!hosts && isOneColour);
}

bool Ground::continues(const Ground& before) const {
    if (!picture_ || !before.picture_) return !picture_ && !before.picture_ && colour_ == before.colour_;
    const KyDIBSectionDC &now = *picture_, &then = *before.picture_;
    const auto [dx, dy] = before.moved_;
    const int w = now.Width(), h = now.Height(), columns = w - std::abs(dx);
    if (then.Width() != w || then.Height() != h) return false;
    // Rows are counted from the bottom.
    for (int row = std::max(dy, 0); columns > 0 && row < std::min(h, h + dy); ++row) {
        const auto pixels = [=](const KyDIBSectionDC& picture, int x, int y) {
            return picture.Data() + std::ptrdiff_t{y} * w + x;
        };
        const auto bytes = sizeof(Ky::stuPixel) * static_cast<std::size_t>(columns);
        if (std::memcmp(pixels(now, std::max(-dx, 0), row), pixels(then, std::max(dx, 0), row - dy), bytes) != 0)
            return false;
    }
    return true;
}

void Ground::copyTo(KyDIBSectionDC& picture, const CRect& place) const {
    if (picture_)
        picture_->CopyToDc(place.left, place.top, place.Width(), place.Height(), place.left, place.top, &picture);
    else
        picture.FillSolidRect(&place, colour_);
}
