// Writes pictures as PNG files: the demo's where there is no display, and the tests' for looking at.
#pragma once
#include <png.h>

#include <string>
#include <vector>

#include "platform/surface.h"

namespace demo {
inline bool savePng(const platform::Surface& s, const std::string& path) {
    std::vector<BYTE> rgb;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x)
            for (int shift : {16, 8, 0}) rgb.push_back(BYTE(s.row(y)[x] >> shift));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = s.width;
    image.height = s.height;
    image.format = PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, path.c_str(), 0, rgb.data(), 0, nullptr) != 0;
}
}  // namespace demo
