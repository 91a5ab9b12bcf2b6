// The view window: shows one document's display and brings every message of the window to the document's handlers. The
// host creates the object, then the document, then the window.
#pragma once
#include "inc/KernelSettings.h"
#include "platform/window.h"

class KyViewBase : public CWnd {
public:
    static const wchar_t* const VIEW_CLASSNAME;
    static const CRuntimeClass classKyViewBase;

    explicit KyViewBase(KyDocBase* document = nullptr);
    ~KyViewBase() override;
    static int RegisterWindowClass();  // throws the resource exception when it can't
    // The window has a border of one pixel inside its place: the size for KyViewData::SetViewSize is that of
    // GetClientRect.
    int Create(const RECT& place, CWnd* parent, unsigned id);

    const CRuntimeClass* GetRuntimeClass() const override;
    const MessageMap* GetMessageMap() const override;
    BOOL PreTranslateMessage(MSG* message) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

    KyDocBase* GetDoc() const;
    void SetDoc(KyDocBase* document) { document_ = document; }
    // Has its window ended? Then nobody can give a command's input any more.
    bool IsClosed() const { return isClosed_; }

    // Settings that the view's display is made with. Each starts at the library-wide one; setting it repaints nothing.
    // Smooths lines, curves, fills and text, also in the viewports of this view. What is selected, pictures, grid marks
    // and what the host draws look the same without.
    bool GetHightQualityDraw() const { return highQuality_; }
    void SetHightQualityDraw(bool on) { highQuality_ = on; }
    HICON DefaultCursor() const { return defaultCursor_; }
    void SetDefaultCursor(HICON cursor) { defaultCursor_ = cursor; }
    COLORREF GetBkColor() const { return background_; }
    void SetBkColor(COLORREF colour) { background_ = colour; }
    COLORREF GetBkGradientColor(int& mode) const { return mode = gradientMode_, gradient_; }
    void SetBkGradientColor(COLORREF colour, int mode) { gradient_ = colour, gradientMode_ = mode; }
    bool IsDrawCoord() const { return drawAxes_; }
    void SetDrawCoord(bool on) { drawAxes_ = on; }
    bool IsReverseDrawXY() const { return reverseAxes_; }
    void SetIsReverseDrawXY(bool on) { reverseAxes_ = on; }
    bool IsDrawOriginPoint() const { return drawOrigin_; }
    void SetIsDrawOriginPoint(bool on) { drawOrigin_ = on; }
    bool IsAutoActive() const { return autoActive_; }  // a mouse move over the view takes the keyboard focus
    void SetAutoActive(bool on) { autoActive_ = on; }
    bool IsShowWidth() const { return showWidth_; }
    void SetShowWidth(bool on) { showWidth_ = on; }
    double ShowWidthScale() const { return widthScale_; }
    void SetShowWidthScale(double scale) { widthScale_ = scale; }

    void OnPaint();
    int OnEraseBkgnd(CDC*) { return TRUE; }  // a paint covers everything

protected:
    static const MessageMap messageMap;

private:
    bool isRouted() const;
    void takeFocus(UINT message);

    KyDocBase* document_;
    bool isClosed_ = false;
    bool highQuality_ = Ky::GetIsHighQualityDraw();
    HICON defaultCursor_ = Ky::GetDefaultCursor();
    COLORREF background_ = Ky::GetDefBkColor();
    int gradientMode_ = 0;
    COLORREF gradient_ = Ky::GetBkGradientColor(gradientMode_);
    bool drawAxes_ = Ky::IsDrawCoord();
    bool reverseAxes_ = Ky::IsReverseDrawXY();
    bool drawOrigin_ = Ky::IsDrawOriginPoint();
    bool autoActive_ = Ky::IsAutoActive();
    bool showWidth_ = Ky::IsShowWidth();
    double widthScale_ = Ky::ShowWidthScale();
};
