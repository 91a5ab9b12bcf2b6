// From logic coordinates to the pixels of a draw target: for print through a device matrix, for everything else through
// the view's own transform. The drawing routine converts through them when it draws on a device context.
#pragma once
#include "inc/KyViewData.h"

// Converts logic points and lengths to target pixels behind one interface, so that a drawing
// routine need not know which transform it works through. The print class goes in two steps, from
// logic to document units by the view and from there to device pixels by its matrix, while the
// other two hand each call on to the view. All keep references to what they are given, not copies:
// the view and the matrix must outlive them, and a later change to either shows in the next call.
class KyCDCViewData {
public:
    // Takes both coordinates for one result, because under a turned transform the pixel's x
    // depends on y as well.
    virtual int LxToVVx(double lx, double ly) const = 0;
    virtual int LyToMemBmpVy(double lx, double ly) const = 0;  // y upward
    virtual int LyToVVy(double lx, double ly) const = 0;       // y downward
    virtual double LxToVVxEx(double lx, double ly) const = 0;
    virtual double LyToMemBmpVyEx(double lx, double ly) const = 0;
    virtual double LyToVVyEx(double lx, double ly) const = 0;
    virtual int VlongToLlong(int length) const = 0;
    virtual int LlongToVlong(double length) const = 0;
    virtual double LlongToVlongEx(double length) const = 0;
    virtual COLORREF GetBkColor() const = 0;
    virtual ~KyCDCViewData() = default;
};

class KyPrintViewData : public KyCDCViewData {
public:
    // The matrix takes document coordinates to device pixels, y upward; scale: pixels per document unit.
    KyPrintViewData(KtGeMatrix2d* deviceMatrix, double scale, const KyViewData* view, int deviceHeight)
        : view_(*view), matrix_(*deviceMatrix), scale_(scale), height_(deviceHeight) {}

    int LxToVVx(double lx, double ly) const override { return platform::floored(LxToVVxEx(lx, ly)); }
    int LyToMemBmpVy(double lx, double ly) const override { return platform::floored(LyToMemBmpVyEx(lx, ly)); }
    int LyToVVy(double lx, double ly) const override {
        // Flips the already floored row, so this is not the floor of LyToVVyEx: with a height of
        // 100 and a y of 30.4 it gives 100 - 30 = 70, while LyToVVyEx gives 69.6. Subtracting as
        // double keeps the difference from overflowing an int.
        return platform::to_int(double(height_) - LyToMemBmpVy(lx, ly));
    }
    double LxToVVxEx(double lx, double ly) const override { return row(0, lx, ly); }
    double LyToMemBmpVyEx(double lx, double ly) const override { return row(1, lx, ly); }
    double LyToVVyEx(double lx, double ly) const override { return height_ - row(1, lx, ly); }
    // Lengths bypass the matrix and use the scale alone, so the two must agree. The scale must not
    // be 0: at 2 pixels per unit, 10 pixels are 5 document units, which the view turns into a
    // logic length.
    int VlongToLlong(int length) const override { return view_.DlongToLlong(length / scale_); }
    int LlongToVlong(double length) const override { return platform::to_int(LlongToVlongEx(length)); }
    double LlongToVlongEx(double length) const override { return view_.LlongToDlongDouble(length) * scale_; }
    COLORREF GetBkColor() const override { return 0xFFFFFF; }

private:
    double row(int r, double lx, double ly) const {
        // Row 0 gives x and row 1 gives y; column 2 is the shift, added after turning and scaling.
        // A row of 2, 0, 10 takes a document x of 5 to pixel 20.
        return matrix_(r, 0) * view_.LxToDxDouble(lx) + matrix_(r, 1) * view_.LyToDyDouble(ly) + matrix_(r, 2);
    }

    const KyViewData& view_;
    const KtGeMatrix2d& matrix_;
    double scale_;
    int height_;
};

class KyXorDrawViewData : public KyCDCViewData {
public:
    explicit KyXorDrawViewData(const KyViewData* view) : view_(*view) {}

    int LxToVVx(double lx, double ly) const override { return view_.Display_LxToVVxDouble(lx, ly); }
    int LyToMemBmpVy(double lx, double ly) const override { return view_.Display_LyToMemBmpVyDouble(lx, ly); }
    int LyToVVy(double lx, double ly) const override { return view_.Display_LyToVVyDouble(lx, ly); }
    double LxToVVxEx(double lx, double ly) const override { return view_.Display_LxToMemBmpVxDoubleEx(lx, ly); }
    double LyToMemBmpVyEx(double lx, double ly) const override { return view_.Display_LyToMemBmpVyDoubleEx(lx, ly); }
    double LyToVVyEx(double lx, double ly) const override { return view_.Display_LyToVVyDoubleEx(lx, ly); }
    int VlongToLlong(int length) const override { return view_.VlongToLlong(length); }
    int LlongToVlong(double length) const override { return view_.Display_LxlongToMemBmpDouble(length); }
    double LlongToVlongEx(double length) const override { return view_.Display_LxlongToVvDoubleEx(length); }
    COLORREF GetBkColor() const override { return view_.GetBkColor(); }

protected:
    const KyViewData& view_;
};

// For the anti-aliased target.
class KyHighQualityDrawViewData : public KyXorDrawViewData {
public:
    explicit KyHighQualityDrawViewData(const KyViewData& view) : KyXorDrawViewData(&view) {}
    // Not part of the base interface, so only code that holds this very type can ask for it.
    bool IsPrintSeting() const { return view_.IsPrintSeting(); }
    COLORREF GetBkGradientColor(int& mode) const { return view_.GetBkGradientColor(mode); }
};
