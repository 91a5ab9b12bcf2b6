/*
 * Builds images from picture files, bitmap handles and pixel arrays, and makes half-size versions
 * of them on request. Handles and arrays are copied, so the caller's pixels may change or go
 * afterwards.
 */
#include <fstream>
#include <new>
#include <sstream>

#include "platform/file.h"
#include "platform/picture_file.h"
#include "platform/vector.h"

namespace Gdiplus {
namespace {
constexpr DWORD kOpaque = 0xFF000000;

struct FileImage : Image {
    explicit FileImage(platform::Pixels pixels) : Image(std::move(pixels)) {}
};

platform::Pixels copy(const platform::Surface& from) {
    platform::Pixels pixels = platform::newPixels(from.width, from.height);
    const platform::Surface to = platform::surfaceOf(pixels);
    // Sets the top byte, so that each copied pixel is opaque: 0x00123456 becomes 0xFF123456.
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x) to.row(y)[x] = kOpaque | from.row(y)[x];
    return pixels;
}
}  // namespace

UINT Image::GetWidth() const { return static_cast<UINT>(platform::surfaceOf(pixels_).width); }
UINT Image::GetHeight() const { return static_cast<UINT>(platform::surfaceOf(pixels_).height); }

Image* Image::half() {
    // The lock keeps two threads from both making the half. Once made, it stays owned by this
    // image; when halving gives nothing, half_ stays empty and the next call tries again.
    const std::lock_guard lock(halving_);
    if (!half_)
        if (platform::Pixels pixels = platform::halved(pixels_)) half_.reset(new Image(std::move(pixels)));
    return half_.get();
}

Image* Image::FromFile(const wchar_t* path) {
    try {
        if (!platform::IsFile(path)) return nullptr;
        std::ostringstream in;
        in << std::ifstream(platform::to_native(path), std::ios::binary).rdbuf();
        const std::string file = std::move(in).str();
        platform::Pixels pixels = platform::readPicture({reinterpret_cast<const BYTE*>(file.data()), file.size()});
        return pixels ? new FileImage(std::move(pixels)) : nullptr;
    } catch (const std::bad_alloc&) {
        // Short memory gives null, just like a path that is no file.
        return nullptr;
    }
}

Bitmap::Bitmap(HBITMAP bitmap, HPALETTE) : Image(bitmap ? copy(bitmap->surface) : nullptr) {}
Bitmap::Bitmap(int width, int height, const DWORD* pixels)
    : Image(copy({const_cast<DWORD*>(pixels), width, width, height})) {}
}  // namespace Gdiplus
