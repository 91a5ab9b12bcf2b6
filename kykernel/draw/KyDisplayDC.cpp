#include "inc/KyDisplayDC.h"

#include <algorithm>

#include "exgeo/ExGeoImp.h"
#include "inc/SpaceData.h"
#include "kykernel/draw/Stroke.h"

using Ky::stuPixel;

bool KyDisplayDCBase::clipLine(double& x1, double& y1, double& x2, double& y2, int width, int height) {
    if (width < 0 || height < 0) return false;  // the last column and row of a picture without pixels
    double ends[4];
    SpaceData::Code code1, code2;
    return SpaceData::LineClipDouble(x1, y1, x2, y2, static_cast<unsigned>(width), static_cast<unsigned>(height),
                                     ends[0], ends[1], ends[2], ends[3], code1, code2);
}

bool KyDisplayDCBase::RegionClip(std::vector<KtGePoint2d>& points) const {
    return KyT::RegionClip(points, 0, 0, width_, height_);
}

void KyDisplayDCBase::ShowOnly(std::vector<CRect> places) {
    places_ = std::move(places);
    CRgn clip;
    if (!places_.empty()) clip.CreateRectsRgn(places_);
    SelectClipRgn(&clip);
}

// ---- KyDIBSectionDC ------------------------------------------------------------------------------------------------

KyDIBSectionDC::KyDIBSectionDC(const CRect& rect, CDC* pDC, COLORREF background, COLORREF gradientColour,
                               int gradientMode)
    : KyDIBSectionDC(Strip(), rect, pDC, background, gradientColour, gradientMode) {}

KyDIBSectionDC::KyDIBSectionDC(Ky::OffsetDisplayClipPos pos, int clipX1, int clipY1, int clipX2, int clipY2,
                               int offsetX, int offsetY, CRect rect, CDC* pDC, COLORREF background,
                               COLORREF gradientColour, int gradientMode)
    : KyDIBSectionDC(Strip{pos, clipX1, clipY1, clipX2, clipY2, offsetX, offsetY}, rect, pDC, background,
                     gradientColour, gradientMode) {
    KY_ASSERT(pos != Ky::kOffsetClipNone);
    KY_ASSERT(Width() == 0 || (std::abs(offsetX) < Width2() && std::abs(offsetY) < Height2()));
}

KyDIBSectionDC::KyDIBSectionDC(const Strip& strip, const CRect& rect, CDC* pDC, COLORREF background,
                               COLORREF gradientColour, int gradientMode)
    : KyDisplayDCBase(-1, -1), strip_(strip) {
    CreateCompatibleDC(pDC);
    BITMAPINFOHEADER header{};
    header.biSize = sizeof(header);
    header.biWidth = rect.Width();
    header.biHeight = rect.Height();
    header.biPlanes = 1;
    header.biBitCount = 32;
    void* bits = nullptr;
    section_.reset(CreateDIBSection(nullptr, &header, DIB_RGB_COLORS, &bits, nullptr, 0));
    KY_ASSERT(section_);
    if (!section_) {
        refused_ += rect.Width() > 0 && rect.Height() != 0;
        return;
    }

    BITMAP made{};
    GetObjectW(section_.get(), sizeof(made), &made);
    pixels_ = static_cast<stuPixel*>(made.bmBits);
    pixelWidth_ = made.bmWidth;
    pixelHeight_ = made.bmHeight;
    SetWdith(Width2());
    SetHeight(Height2());
    previous_ = SelectObject(section_.get());

    const CRect whole(0, 0, pixelWidth_, pixelHeight_);
    if (gradientMode != 0 && gradientColour != background)
        KyFillgradient(this, whole, background, gradientColour, 1);
    else if (background == 0xFFFFFF)
        std::fill_n(pixels_, std::ptrdiff_t{pixelWidth_} * pixelHeight_, stuPixel(0xFFFFFFFF));
    else if (background != 0)
        FillSolidRect(&whole, background);
}

KyDIBSectionDC::~KyDIBSectionDC() {
    if (previous_) SelectObject(previous_);
}

stuPixel* KyDIBSectionDC::Data() const {
    KY_ASSERT(pixels_);
    return pixels_;
}

void KyDIBSectionDC::KyFillgradient(CDC* pDC, CRect rect, COLORREF from, COLORREF to, int mode) {
    constexpr int kBands = 64;
    if (from == to) return pDC->FillSolidRect(&rect, from);
    for (int i = 0; i < kBands; ++i) {
        COLORREF colour = 0;
        for (int shift = 0; shift < 24; shift += 8)
            colour |= ((from >> shift & 0xFF) * (kBands - i) + (to >> shift & 0xFF) * i) / kBands << shift;
        const auto part = [](int share, int length) { return static_cast<int>(LONGLONG{share} * length / kBands); };
        CRect band = rect;
        if (mode != 0) {
            band.bottom = rect.bottom - part(i, rect.Height());
            band.top = rect.bottom - part(i + 1, rect.Height());
        } else {
            band.left = rect.left + part(i, rect.Width());
            band.right = rect.left + part(i + 1, rect.Width());
        }
        pDC->FillSolidRect(&band, colour);
    }
}

namespace {
// Lends a palette device the halftone palette for the length of a copy.
class HalftonePalette {
public:
    explicit HalftonePalette(CDC& dc) : dc_(dc) {
        if (!(dc.GetDeviceCaps(RASTERCAPS) & RC_PALETTE)) return;
        palette_ = CreateHalftonePalette(dc.GetSafeHdc());
        before_ = SelectPalette(dc.GetSafeHdc(), palette_, FALSE);
        dc.RealizePalette();
    }
    HalftonePalette(const HalftonePalette&) = delete;
    HalftonePalette& operator=(const HalftonePalette&) = delete;
    ~HalftonePalette() {
        if (!palette_) return;
        SelectPalette(dc_.GetSafeHdc(), before_, FALSE);
        DeleteObject(palette_);
    }

private:
    CDC& dc_;
    HPALETTE palette_ = nullptr, before_ = nullptr;
};

// A part has to lie in a picture of the given size, also where it goes.
void checkPart(int xDest, int yDest, int w, int h, int xSrc, int ySrc, int width, int height) {
    KY_ASSERT(xDest >= 0 && xDest + w <= width && yDest >= 0 && yDest + h <= height);
    KY_ASSERT(w > 0 && h > 0);
    KY_ASSERT(xSrc >= 0 && xSrc < width && ySrc >= 0 && ySrc < height);
}
}  // namespace

void KyDIBSectionDC::CopyToDc(int xDest, int yDest, int width, int height, int xSrc, int ySrc, CDC* pDC) const {
    checkPart(xDest, yDest, width, height, xSrc, ySrc, pixelWidth_, pixelHeight_);
    const HalftonePalette palette(*pDC);
    ::BitBlt(pDC->GetSafeHdc(), xDest, yDest, width, height, GetSafeHdc(), xSrc, ySrc, SRCCOPY);
}
void KyDIBSectionDC::CopyToDc(CDC* pDC) const {
    const HalftonePalette palette(*pDC);
    ::BitBlt(pDC->GetSafeHdc(), 0, 0, pixelWidth_, pixelHeight_, GetSafeHdc(), 0, 0, SRCCOPY);
}

// ---- KyBmpDC -------------------------------------------------------------------------------------------------------

KyBmpDC::KyBmpDC(const CRect& rect, CDC* pDC)
    : KyDisplayDCBase(rect.Width(), rect.Height()), rect_(0, 0, rect.Width(), rect.Height()) {
    KY_ASSERT(pDC);
    CreateCompatibleDC(pDC);
    bitmap_.CreateCompatibleBitmap(pDC, rect.Width(), rect.Height());
    selectBitmap();
}
KyBmpDC::KyBmpDC(const KyDisplayDCBase& picture)
    : KyDisplayDCBase(picture.GetDeviceCaps(HORZRES), picture.GetDeviceCaps(VERTRES)),
      rect_(0, 0, GetWidth(), GetHeight()) {
    CreateCompatibleDC(nullptr);
    bitmap_.CreateCopy(picture);
    selectBitmap();
}
KyBmpDC::~KyBmpDC() { SelectOldBitmap(); }

void KyBmpDC::selectBitmap() {
    KY_ASSERT(bitmap_.GetSafeHandle());
    if (IsMade())
        previous_ = SelectObject(bitmap_.GetSafeHandle());
    else
        refused_ += rect_.Width() > 0 && rect_.Height() > 0;
}

void KyBmpDC::SelectOldBitmap() {
    if (previous_) SelectObject(std::exchange(previous_, nullptr));
}

void KyBmpDC::CopyToDc(int xDest, int yDest, int width, int height, int xSrc, int ySrc, CDC* pDC) const {
    checkPart(xDest, yDest, width, height, xSrc, ySrc, rect_.Width(), rect_.Height());
    ::BitBlt(pDC->GetSafeHdc(), xDest, yDest, width, height, GetSafeHdc(), xSrc, ySrc, SRCCOPY);
}
void KyBmpDC::CopyToDc(int xSrc, int ySrc, CDC* pDC) const {
    ::BitBlt(pDC->GetSafeHdc(), 0, 0, rect_.Width(), rect_.Height(), GetSafeHdc(), xSrc, ySrc, SRCCOPY);
}
void KyBmpDC::CopyToDc(CDC* pDC) const { CopyToDc(0, 0, pDC); }

void KyBmpDC::DrawLine(int x1, int y1, int x2, int y2, stuPixel colour, int width) {
    const POINT ends[] = {{x1, y1}, {x2, y2}};
    stroke(*this, ends, width, colour.colourRef());
}
void KyBmpDC::FillSolidColor(COLORREF colour) { FillSolidRect(&rect_, colour); }
