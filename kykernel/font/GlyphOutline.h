// From the system's outline records to plain contours.
#pragma once
#include "inc/KyDoFont.h"
#include "kykernel/font/ReadBytes.h"

// False when a record doesn't fit or is of an unknown kind; then the contours before it stay.
bool ConvertOutline(Bytes outline, GlyphContours& contours);
