#include "inc/DebugDrawCount.h"

DEBUG_DRAW_COUNT DEBUG_DRAW_COUNT::s_instance;
