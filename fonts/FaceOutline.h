#pragma once
#include "fonts/Outline.h"
#include "platform/face.h"

// Empty for a character that the face lacks.
Outline ReadOutline(platform::Face& face, char32_t character);
