// Memory from the system, for whoever needs much of it.
#pragma once
#include "platform/pixel_block.h"

namespace platform {
// What `ask` answers, which is null when the system refuses. What is kept for the next pictures is freed then, and the
// system is asked once more.
template <class Ask>
auto memoryFrom(Ask ask) {
    auto memory = ask();
    if (!memory) freeSparePixels(), memory = ask();
    return memory;
}
}  // namespace platform
