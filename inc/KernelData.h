// The one process-wide object of the library: its settings, and the managers that it owns. It exists from the load of
// the library to its unload; the kernel's own code reads the settings here.
#pragma once
#include <map>
#include <memory>

#include "inc/KernelSettings.h"
#include "inc/KernelType.h"
#include "platform/system.h"

class CPen;
class IKernel;
class KyMessageCycleManager;
class KyShxFilesManage;
class KySystemEventCallUpDisplayFunManager;
class KySystemEventManager;
class KyTempMemoryBuffer;

class KernelData {
public:
    static KernelData* Instance();
    KernelData(const KernelData&) = delete;
    KernelData& operator=(const KernelData&) = delete;
    virtual ~KernelData();

    void Init(IKernel* host);  // once, by Ky::InitKernel

    // What Init makes or takes over. Before Init the pointers are null, and asking for a reference ends the process
    // with a message.
    IKernel* GetKernel() const;
    CPen* GetCursorPen() const { return cursorPen_.get(); }  // white, one pixel wide
    KyShxFilesManage& ShxFilesManager() const;
    KyMessageCycleManager& MessageCycleManager() const;
    int GetFontCharSet(CString faceName) const;  // -1 for a face that is not in the table

    KySystemEventManager* SystemEventManager() const { return events_.get(); }
    KySystemEventCallUpDisplayFunManager* SystemEventCallUpDisplayFunManager() const { return displayEvents_.get(); }
    KyTempMemoryBuffer* GetTempMemoryBuffer() const { return scratch_.get(); }

    // For the host's threads; the library itself never takes this lock.
    void Lock() { section_.Enter(); }
    void UnLock() { section_.Leave(); }
    int TryLock() { return section_.TryEnter(); }

#define KY_SETTING_MEMBERS(type, getter, setter, start) \
    type const& getter() const { return getter##_; }    \
    void setter(type const& value) { getter##_ = value; }
    KY_SETTINGS(KY_SETTING_MEMBERS)
#undef KY_SETTING_MEMBERS

    CWnd* GetMainWnd() const;
    void SetMainWnd(CWnd* window);
    COLORREF GetBkGradientColor(int& mode) const { return mode = gradientMode_, gradientColour_; }
    void SetBkGradientColor(COLORREF colour, int mode) { gradientColour_ = colour, gradientMode_ = mode; }
    int GripRectWdith() const { return static_cast<int>(CursorRectWidth() * 1.7); }
    double GetArcDisplayDensity() const { return arcDensity_; }
    void SetArcDisplayDensity(double density) { arcDensity_ = density > 0 ? density : 0; }
    int GetTwinkeColorCount() const { return static_cast<int>(blinkColours_.size()); }
    COLORREF GetTwinkeColor(int index) const;  // 255 beyond the last
    void SetTwinkeColor(const std::vector<COLORREF>& colours);

private:
    KernelData();
    static KernelData instance;

#define KY_SETTING_FIELDS(type, getter, setter, start) type getter##_ = start;
    KY_SETTINGS(KY_SETTING_FIELDS)
#undef KY_SETTING_FIELDS
    CWnd* mainWindow_ = nullptr;
    COLORREF gradientColour_ = 0;
    int gradientMode_ = 0;
    double arcDensity_ = 0;
    std::vector<COLORREF> blinkColours_{0x0000FF, 0x00FF00, 0xFF0000};

    std::map<CString, int> fontCharSets_;
    CriticalSection section_;
    // Members end in reverse order: the host object is deleted first, since it may still use all others.
    std::unique_ptr<KyTempMemoryBuffer> scratch_;
    std::unique_ptr<KySystemEventCallUpDisplayFunManager> displayEvents_;
    std::unique_ptr<KyMessageCycleManager> cycles_;
    std::unique_ptr<KyShxFilesManage> shxFiles_;
    std::unique_ptr<CPen> cursorPen_;
    std::unique_ptr<KySystemEventManager> events_;
    std::unique_ptr<IKernel> host_;
};
