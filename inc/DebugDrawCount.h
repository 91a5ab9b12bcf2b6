// Counts the lists of units that are being drawn, in all threads: a count that isn't 0 when the library ends shows a
// drawing routine that raised it without lowering it again.
#pragma once
#include <atomic>

#include "platform/error.h"

class DEBUG_DRAW_COUNT {
public:
    DEBUG_DRAW_COUNT() = default;
    DEBUG_DRAW_COUNT(const DEBUG_DRAW_COUNT&) = delete;
    DEBUG_DRAW_COUNT& operator=(const DEBUG_DRAW_COUNT&) = delete;
    virtual ~DEBUG_DRAW_COUNT() { KY_ASSERT(count_ == 0); }

    static void Increase() { ++s_instance.count_; }
    static void Decrease() {
        const int before = s_instance.count_--;
        KY_ASSERT(before >= 1);
    }

private:
    std::atomic<int> count_ = 0;
    static DEBUG_DRAW_COUNT s_instance;
};
