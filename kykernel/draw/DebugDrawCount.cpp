#include "inc/DebugDrawCount.h"

#include "platform/error.h"

DEBUG_DRAW_COUNT DEBUG_DRAW_COUNT::s_instance;

DEBUG_DRAW_COUNT::~DEBUG_DRAW_COUNT() { KY_ASSERT(count_ == 0); }
void DEBUG_DRAW_COUNT::Increase() { ++s_instance.count_; }
void DEBUG_DRAW_COUNT::Decrease() {
    KY_ASSERT(s_instance.count_ >= 1);
    --s_instance.count_;
}
