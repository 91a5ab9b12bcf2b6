#include "platform/picture_file.h"

#include <cairo.h>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <sys/mman.h>
#include <unistd.h>

#include <csetjmp>

#include "platform/memory.h"

namespace platform {
namespace {
Pixels readPng(std::span<const BYTE> file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return nullptr;
    image.format = PNG_FORMAT_BGRA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // without a gamma, 16 bits would stand for linear light
    const Pixels pixels = newPixels(image.width, image.height);
    const Surface surface = surfaceOf(pixels);
    // Frees what the reader holds, also when there is nothing to read into.
    if (!pixels || !png_image_finish_read(&image, nullptr, surface.top, surface.stride * 4, nullptr))
        return png_image_free(&image), nullptr;
    for (int y = 0; y < surface.height; ++y)
        for (int x = 0; x < surface.width; ++x) {
            DWORD& pixel = surface.row(y)[x];
            const DWORD alpha = pixel >> 24;
            if (alpha < 255) pixel = alpha << 24 | (blended(0, pixel) & 0xFFFFFF);
        }
    return pixels;
}

// Reports errors by jumping back, as the library asks. Data that ends too early is one.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf back;
    [[noreturn]] static void fail(j_common_ptr jpeg) { std::longjmp(static_cast<JpegErrors*>(jpeg->err)->back, 1); }
    static void message(j_common_ptr jpeg, int level) {
        const int code = jpeg->err->msg_code;
        if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER)) fail(jpeg);
    }
};

// No variable in here may need a destructor, since an error jumps out of the function without calling it.
bool decode(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::span<const BYTE> file, Pixels& pixels) {
    if (setjmp(errors.back) != 0) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, file.data(), file.size());
    jpeg_read_header(&jpeg, TRUE);
    // Checked before anything is unpacked, since a small file may claim to hold a huge picture.
    if (!isPictureSize(jpeg.image_width, jpeg.image_height)) return false;
    jpeg.out_color_space = JCS_EXT_BGRA;
    jpeg_start_decompress(&jpeg);
    pixels = newPixels(jpeg.output_width, jpeg.output_height);
    if (!pixels) return false;
    while (jpeg.output_scanline < jpeg.output_height) {
        auto* row = reinterpret_cast<JSAMPROW>(surfaceOf(pixels).row(static_cast<int>(jpeg.output_scanline)));
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return jpeg_finish_decompress(&jpeg) != 0;
}

Pixels readJpeg(std::span<const BYTE> file) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg{};
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = JpegErrors::fail;
    errors.emit_message = JpegErrors::message;
    Pixels pixels;
    const bool whole = decode(jpeg, errors, file, pixels);
    jpeg_destroy_decompress(&jpeg);
    return whole ? pixels : nullptr;
}

DWORD mean(DWORD a, DWORD b, DWORD c, DWORD d) {
    const auto pair = [&](int shift) {  // two channels at a time, each in 16 bits
        const auto part = [&](DWORD pixel) { return pixel >> shift & 0xFF00FF; };
        return (part(a) + part(b) + part(c) + part(d) + 0x20002) >> 2 & 0xFF00FF;
    };
    return pair(0) | pair(8) << 8;
}

// Tells the system what becomes of a picture's whole pages.
void advise(const Surface& surface, std::uintptr_t page, int advice) {
    const auto first = reinterpret_cast<std::uintptr_t>(surface.top) / page + 1;
    const auto end = reinterpret_cast<std::uintptr_t>(surface.row(surface.height)) / page;
    if (first < end) madvise(reinterpret_cast<void*>(first * page), (end - first) * page, advice);
}

// The heap keeps what is freed while anything lies behind it. So the pages of a large picture go back to the system
// before; a small one's would take longer than all else that is done with it.
void destroy(cairo_surface_t* pixels) {
    constexpr int kLarge = 1 << 15;                               // pixels
    const Surface surface = surfaceOf(Pixels(Pixels(), pixels));  // not the owner, which would ask for memory
    if (surface.width * surface.height >= kLarge)
        advise(surface, static_cast<std::uintptr_t>(getpagesize()), MADV_DONTNEED);
    cairo_surface_destroy(pixels);
}

bool startsWith(std::span<const BYTE> file, std::string_view mark) {
    return file.size() >= mark.size() &&
           std::equal(mark.begin(), mark.end(), file.begin(), [](char a, BYTE b) { return static_cast<BYTE>(a) == b; });
}
}  // namespace

bool isPictureSize(long long width, long long height) {
    constexpr long long longest = 32767;   // cairo draws no larger ones
    constexpr long long most = 1LL << 29;  // 2 GB
    return width >= 1 && height >= 1 && width <= longest && height <= longest && width * height <= most;
}

Pixels newPixels(long long width, long long height) {
    if (!isPictureSize(width, height)) return nullptr;
    return memoryFrom([=] {
        const Pixels pixels(
            cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(width), static_cast<int>(height)),
            destroy);
        // The system hands out memory page by page as it is first written to. For a large picture this takes ten times
        // as long with small pages.
        advise(surfaceOf(pixels), 2 << 20, MADV_HUGEPAGE);
        // Without this, cairo takes the picture for empty even after pixels were written into it.
        cairo_surface_mark_dirty(pixels.get());
        return cairo_surface_status(pixels.get()) == CAIRO_STATUS_SUCCESS ? pixels : nullptr;
    });
}

Surface surfaceOf(const Pixels& pixels) {
    if (!pixels) return {};
    cairo_surface_t* p = pixels.get();
    return {reinterpret_cast<DWORD*>(cairo_image_surface_get_data(p)), cairo_image_surface_get_stride(p) / 4,
            cairo_image_surface_get_width(p), cairo_image_surface_get_height(p)};
}

Pixels halved(const Pixels& pixels) {
    const Surface from = surfaceOf(pixels);
    const Pixels half = newPixels((from.width + 1) / 2, (from.height + 1) / 2);
    const Surface to = surfaceOf(half);
    for (int y = 0; y < to.height; ++y) {
        const DWORD *upper = from.row(2 * y), *lower = from.row(std::min(2 * y + 1, from.height - 1));
        for (int x = 0; x < to.width; ++x) {
            const int left = 2 * x, right = std::min(left + 1, from.width - 1);
            to.row(y)[x] = mean(upper[left], upper[right], lower[left], lower[right]);
        }
    }
    return half;
}

Pixels readPicture(std::span<const BYTE> file) {
    if (startsWith(file, "\x89PNG")) return readPng(file);
    if (startsWith(file, "\xFF\xD8")) return readJpeg(file);
    if (startsWith(file, "BM")) return readBmp(file);
    return nullptr;
}
}  // namespace platform
