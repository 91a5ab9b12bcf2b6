// What the display will supply, for tests of what stands below it.
#include "inc/KyDisplay.h"

bool KyDisplay::InvalidateAllBufer(void*) { return true; }
bool KyDisplay::ReSetSpaceData(void*) { return true; }
