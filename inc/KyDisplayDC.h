// The memory pictures of a display: device contexts that own their bitmap. The layers, the paint and the drawing
// routine draw on them, with the layer's calls as well as with the kernel's own raster lines.
#pragma once
#include <atomic>
#include <memory>
#include <span>
#include <vector>

#include "inc/KernelType.h"
#include "kyge/KtGePoint.h"
#include "platform/dc.h"

namespace Ky {
// For hosts that complete a moved picture by themselves: the border at which lines are cut while the strip that the
// move uncovered is drawn. The library's own display draws strips without cutting lines.
enum OffsetDisplayClipPos : int {
    kOffsetClipLeft = 0,
    kOffsetClipRight = 1,
    kOffsetClipTop = 2,
    kOffsetClipBottom = 3,
    kOffsetClipNone = 4,
};
}  // namespace Ky

class KyDisplayDCBase : public CDC {
public:
    KyDisplayDCBase(int width, int height) : width_(width), height_(height) {}

    // The limits to which shapes are cut: the last column and row of a bitmap section, and the size of a compatible
    // bitmap.
    void SetWdith(int width) { width_ = width; }
    void SetHeight(int height) { height_ = height; }
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    CDC* GetDC() { return this; }
    // How often there was no memory for a picture with pixels. What was drawn meanwhile may lack something.
    static unsigned TimesRefused() { return refused_; }
    static void NoteRefused() { ++refused_; }

    // Cuts the segment to (0, 0)-(width, height), borders included. False when nothing is left; the ends may have
    // changed even then.
    bool ClipLineSeg(double& x1, double& y1, double& x2, double& y2) const {
        return clipLine(x1, y1, x2, y2, width_, height_);
    }
    // False, the points untouched, when fewer than 3 would be left.
    bool RegionClip(std::vector<KtGePoint2d>& points) const;

    // Copies a part, which must lie in this picture at both places, or all of it to (0, 0).
    virtual void CopyToDc(int xDest, int yDest, int width, int height, int xSrc, int ySrc, CDC* pDC) const = 0;
    virtual void CopyToDc(CDC* pDC) const = 0;

    // For a picture of which only some places will be shown: it is clipped to them, and only units that lie there are
    // asked for and drawn, also in viewports. None: all of it is shown.
    void ShowOnly(std::vector<CRect> places);
    const std::vector<CRect>& ShownPlaces() const { return places_; }

protected:
    static inline std::atomic<unsigned> refused_ = 0;
    static bool clipLine(double& x1, double& y1, double& x2, double& y2, int width, int height);

private:
    int width_, height_;
    std::vector<CRect> places_;
};

// A 32-bit bitmap section, stored bottom-up: the picture of the object layer and of the highlight layer. The raster
// lines count y upward from the bottom row, include both their ends and write nothing outside the bitmap; the wide ones
// go through the device context, whose y runs downward. A section that can't be made has the size 0 x 0.
class KyDIBSectionDC : public KyDisplayDCBase {
public:
    // Filled with the background; with a gradient mode other than 0, from there at the bottom to the gradient colour.
    KyDIBSectionDC(const CRect& rect, CDC* pDC, COLORREF background, COLORREF gradientColour, int gradientMode);
    // For the strip that a view move by (offsetX, offsetY) uncovered. The clip line is a part of the border of the
    // picture before the move, in its coordinates, y upward.
    KyDIBSectionDC(Ky::OffsetDisplayClipPos pos, int clipX1, int clipY1, int clipX2, int clipY2, int offsetX,
                   int offsetY, CRect rect, CDC* pDC, COLORREF background, COLORREF gradientColour, int gradientMode);
    ~KyDIBSectionDC() override;

    Ky::stuPixel* Data() const;  // row by row from the bottom
    int Width() const { return pixelWidth_; }
    int Height() const { return pixelHeight_; }
    int Width2() const { return pixelWidth_ - 1; }
    int Height2() const { return pixelHeight_ - 1; }
    KyDIBSectionDC* operator->() { return this; }
    operator KyDIBSectionDC*() { return this; }

    void CopyToDc(int xDest, int yDest, int width, int height, int xSrc, int ySrc, CDC* pDC) const override;
    void CopyToDc(CDC* pDC) const override;

    void SetPixel(int x, int y, const Ky::stuPixel& colour);
    void FastRectFill(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);  // all four sides included
    void FastDrawCircle(int xc, int yc, int r, const Ky::stuPixel& colour);

    // The forms without Ex need x1 <= x2. The Xor lines are those of highlights, and replace pixels: they repeat
    // colour, colour, black, black (on white: white, white), counted at every call from the first pixel that shows.
    void FastDrawLineEx(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);
    void FastDrawLine(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);
    void FastDrawLineWithClipEx(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);
    void FastDrawLineWithClip(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);
    void FastDrawXorLineEx(int x1, int y1, int x2, int y2, Ky::stuPixel colour);
    void FastDrawXorLine(int x1, int y1, int x2, int y2, Ky::stuPixel colour);
    void FastDrawXorLineExForWhite(int x1, int y1, int x2, int y2, Ky::stuPixel colour);
    void FastDrawXorLineForWhite(int x1, int y1, int x2, int y2, Ky::stuPixel colour);
    // The highlight line through all these points: its colours run on from piece to piece, the gaps in one of their
    // own. They are counted from the first point, so that they are the same wherever the line is cut.
    void DrawHighlight(std::span<const POINT> run, Ky::stuPixel colour, Ky::stuPixel gap);

    void DrawLineExShowWidth(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour, int width);
    void DrawLinesShowWidth(const POINT* points, int count, const Ky::stuPixel& colour, int width);

protected:
    // Fills the rectangle from one colour to the other, in at most 64 bands: from the bottom up, or with mode 0 from
    // left to right.
    static void KyFillgradient(CDC* pDC, CRect rect, COLORREF from, COLORREF to, int mode);
    // The part of the line in the bitmap, its ends truncated; false, the ends untouched, when nothing is left.
    bool LineClipEx(int& x1, int& y1, int& x2, int& y2) const;
    // Where the line (x3, y3)-(x4, y4) meets the clip line (x1, y1)-(x2, y2), whose ends count.
    static bool intersect(int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4, int& x, int& y,
                          Ky::OffsetDisplayClipPos pos);

private:
    struct Strip {
        Ky::OffsetDisplayClipPos pos = Ky::kOffsetClipNone;
        int x1 = -1, y1 = -1, x2 = -1, y2 = -1;
        int offsetX = 0, offsetY = 0;
    };
    KyDIBSectionDC(const Strip& strip, const CRect& rect, CDC* pDC, COLORREF background, COLORREF gradientColour,
                   int gradientMode);

    bool holds(int x, int y) const {
        return unsigned(x) < unsigned(pixelWidth_) && unsigned(y) < unsigned(pixelHeight_);
    }

    struct Delete {
        using pointer = HBITMAP;
        void operator()(HBITMAP section) const { DeleteObject(section); }
    };
    std::unique_ptr<void, Delete> section_;
    HGDIOBJ previous_ = nullptr;
    Ky::stuPixel* pixels_ = nullptr;
    int pixelWidth_ = 0, pixelHeight_ = 0;
    Strip strip_;
};

// A bitmap like those of another device context: the picture of the temporary-object layer, of each painted frame, and
// scratch pictures of the drawing routine.
class KyBmpDC : public KyDisplayDCBase {
public:
    // The other context is never null: a CClientDC of the view will do. A KyDIBSectionDC needs none.
    KyBmpDC(const CRect& rect, CDC* pDC);
    explicit KyBmpDC(const KyDisplayDCBase& picture);  // a copy
    KyBmpDC(const KyBmpDC& other) : KyBmpDC(static_cast<const KyDisplayDCBase&>(other)) {}
    ~KyBmpDC() override;

    void CopyToDc(int xDest, int yDest, int width, int height, int xSrc, int ySrc, CDC* pDC) const override;
    void CopyToDc(CDC* pDC) const override;
    virtual void CopyToDc(int xSrc, int ySrc, CDC* pDC) const;  // to (0, 0), from there on

    // Takes the bitmap out of the context, so that others can use it.
    void SelectOldBitmap();
    CBitmap* GetBitmap() { return &bitmap_; }
    bool IsMade() const { return bitmap_.GetSafeHandle(); }  // false when there was no memory for it
    void DrawLine(int x1, int y1, int x2, int y2, Ky::stuPixel colour, int width);
    void FillSolidColor(COLORREF colour);
    KyBmpDC* operator->() { return this; }
    operator KyBmpDC*() { return this; }

private:
    void selectBitmap();

    CBitmap bitmap_;
    HGDIOBJ previous_ = nullptr;
    CRect rect_;
};
