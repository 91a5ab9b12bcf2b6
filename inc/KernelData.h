// The one process-wide object of the library: its settings, and the managers that it owns. It exists from the load of
// the library to its unload; the kernel's own code reads the settings here.
#pragma once
#include "inc/KernelSettings.h"

class KernelData {
public:
    static KernelData* Instance();

#define KY_SETTING_MEMBERS(type, getter, setter, start) \
    type const& getter() const { return getter##_; }    \
    void setter(type const& value) { getter##_ = value; }
    KY_SETTINGS(KY_SETTING_MEMBERS)
#undef KY_SETTING_MEMBERS

    CWnd* GetMainWnd() const;
    void SetMainWnd(CWnd* window) { mainWindow_ = window; }
    COLORREF GetBkGradientColor(int& mode) const { return mode = gradientMode_, gradientColour_; }
    void SetBkGradientColor(COLORREF colour, int mode) { gradientColour_ = colour, gradientMode_ = mode; }
    int GripRectWdith() const { return static_cast<int>(CursorRectWidth() * 1.7); }
    double GetArcDisplayDensity() const { return arcDensity_; }
    void SetArcDisplayDensity(double density) { arcDensity_ = density < 0 ? 0 : density; }
    int GetTwinkeColorCount() const { return static_cast<int>(blinkColours_.size()); }
    COLORREF GetTwinkeColor(int index) const;  // 255 beyond the last
    void SetTwinkeColor(const std::vector<COLORREF>& colours);

private:
    KernelData() = default;

#define KY_SETTING_FIELDS(type, getter, setter, start) type getter##_ = start;
    KY_SETTINGS(KY_SETTING_FIELDS)
#undef KY_SETTING_FIELDS
    CWnd* mainWindow_ = nullptr;
    COLORREF gradientColour_ = 0;
    int gradientMode_ = 0;
    double arcDensity_ = 0;
    std::vector<COLORREF> blinkColours_{0x0000FF, 0x00FF00, 0xFF0000};
};
