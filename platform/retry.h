// What the machine refused for a moment is asked for again later, but not at every call.
#pragma once
#include <optional>

#include "platform/system.h"

namespace platform {
class Retry {
public:
    // True at the first call, and then again when a second has passed since the last true answer.
    bool isDue() {
        constexpr DWORD kSecond = 1000;
        const DWORD now = GetTickCount();
        if (last_ && now - *last_ < kSecond) return false;
        last_ = now;
        return true;
    }

private:
    std::optional<DWORD> last_;
};
}  // namespace platform
