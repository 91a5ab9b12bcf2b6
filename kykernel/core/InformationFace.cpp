#include "inc/InformationFace.h"

void CInformationFace::SetProgressBarRange(std::uint32_t steps) {
    constexpr std::uint32_t kMostShown = 45;  // the bar has no more steps
    const std::uint32_t wanted = std::max(steps, 1u);
    bar_.range = steps;
    bar_.shownRange = std::min(wanted, kMostShown);
    bar_.scale = wanted < kMostShown ? 1 : static_cast<float>(static_cast<double>(kMostShown) / wanted);
    SetProgressBarPos(0);
}

void CInformationFace::SetProgressBarPos(std::uint32_t position) {
    bar_.position = position;
    bar_.shownPosition = static_cast<std::uint32_t>(position * bar_.scale);
}

void CInformationFace::StepProgressBar() {
    SetProgressBarPos(bar_.position < bar_.range ? bar_.position + 1 : bar_.range);
}

void CInformationFace::RetSet() {
    bar_ = {.shownRange = 1, .range = 1};
    tip_.Empty();
    Notify();
}
