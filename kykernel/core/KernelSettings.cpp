#include "inc/KernelSettings.h"

#include "inc/KernelData.h"
#include "platform/window.h"

CWnd* KernelData::GetMainWnd() const { return mainWindow_ ? mainWindow_ : AfxGetMainWnd(); }
void KernelData::SetMainWnd(CWnd* window) { platform::AwaitWindow(mainWindow_ = window); }

COLORREF KernelData::GetTwinkeColor(int index) const {
    return index >= 0 && index < GetTwinkeColorCount() ? blinkColours_[static_cast<std::size_t>(index)] : 255;
}

void KernelData::SetTwinkeColor(const std::vector<COLORREF>& colours) {
    if (colours.size() >= 2) blinkColours_ = colours;
}

namespace Ky {
namespace {
KernelData& data() { return *KernelData::Instance(); }
}  // namespace

#define KY_SETTING_RELAYS(type, getter, setter, start) \
    type getter() { return data().getter(); }          \
    void setter(type const& value) { data().setter(value); }
KY_SETTINGS(KY_SETTING_RELAYS)
#undef KY_SETTING_RELAYS

CWnd* GetMainWnd() { return data().GetMainWnd(); }
void SetMainWnd(CWnd* window) { data().SetMainWnd(window); }
COLORREF GetBkGradientColor(int& mode) { return data().GetBkGradientColor(mode); }
void SetBkGradientColor(COLORREF colour, int mode) { data().SetBkGradientColor(colour, mode); }
int GripRectWdith() { return data().GripRectWdith(); }
double GetArcDisplayDensity() { return data().GetArcDisplayDensity(); }
void SetArcDisplayDensity(double density) { data().SetArcDisplayDensity(density); }
void SetTwinkeColor(const std::vector<COLORREF>& colours) { data().SetTwinkeColor(colours); }
}  // namespace Ky
