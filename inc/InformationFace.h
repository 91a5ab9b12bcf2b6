// What a document's status display shows: coordinates, a tip and a progress bar. The host's display is an observer.
#pragma once
#include <array>
#include <cstdint>

#include "inc/ObserverPattern.h"
#include "platform/text.h"

class CInformationFace;

class CInformationObserver : public ObserverPattern::CObserver<CInformationFace> {
public:
    virtual ~CInformationObserver() = default;
};

// Only RetSet notifies; the host calls Notify after its other changes.
class CInformationFace : public ObserverPattern::CSubject<CInformationObserver> {
public:
    virtual ~CInformationFace() = default;

    void SetCursorCoord(double x, double y, double z) { cursor_ = {x, y, z}; }
    void GetCursorCoord(double& x, double& y, double& z) const { x = cursor_[0], y = cursor_[1], z = cursor_[2]; }
    void SetUcs(double x, double y, double z) { ucs_ = {x, y, z}; }
    void GetUcs(double& x, double& y, double& z) const { x = ucs_[0], y = ucs_[1], z = ucs_[2]; }
    void SetTipInfo(const CString& tip) { tip_ = tip; }
    void SetTipInfo(const std::uint16_t* utf16) { tip_ = FromUtf16(utf16); }
    CString GetTipInfo() const { return tip_; }

    void ShowProgressBar(int show) { bar_.isShown = show; }
    int IsShowProgressBar() const { return bar_.isShown; }
    // The bar shows at most 45 steps; the host's steps and position are scaled down to them.
    void SetProgressBarRange(std::uint32_t steps);
    void SetProgressBarPos(std::uint32_t position);
    void StepProgressBar();  // not beyond the range
    std::uint32_t GetProgressBarRange() const { return bar_.range; }
    std::uint32_t GetShowProgressBarRange() const { return bar_.shownRange; }
    std::uint32_t GetProgressBarPos() const { return bar_.position; }
    std::uint32_t GetShowProgressBarPos() const { return bar_.shownPosition; }

    // Hides the bar and empties the tip.
    void RetSet();

private:
    struct ProgressBar {
        int isShown = 0;
        std::uint32_t shownRange = 10, shownPosition = 0;
        double scale = 1;  // shown steps for each step of the host
        std::uint32_t range = 10, position = 0;
    };

    std::array<double, 3> cursor_{}, ucs_{};
    CString tip_;
    ProgressBar bar_;
};
