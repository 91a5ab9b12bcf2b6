// cairo as a rival of all that draws: a picture of the same kind, painted in white. Whole coordinates are the middle of
// a pixel.
#pragma once
#include <cairo.h>

#include "bench/common/Figures.h"

namespace bench {
class CairoPicture {
public:
    static constexpr const char* kName = "cairo";
    explicit CairoPicture(bool smooth = false) {
        cairo_set_antialias(context, smooth ? CAIRO_ANTIALIAS_DEFAULT : CAIRO_ANTIALIAS_NONE);
        cairo_set_source_rgb(context, 1, 1, 1);
        // With the shift by half a pixel below, a level line at y = 3 runs along 3.5 and covers 3
        // to 4, exactly one row.
        cairo_set_line_width(context, 1);
        cairo_translate(context, 0.5, 0.5);
    }
    CairoPicture(const CairoPicture&) = delete;
    CairoPicture& operator=(const CairoPicture&) = delete;
    ~CairoPicture() {
        cairo_destroy(context);
        cairo_surface_destroy(surface);
    }

    template <class Point>
    void line(const Point& from, const Point& to) {
        cairo_move_to(context, from.x, from.y);
        cairo_line_to(context, to.x, to.y);
        cairo_stroke(context);
    }
    template <class Points>
    void loop(const Points& points) {
        // With no current point the first cairo_line_to only sets one, so the path must be empty
        // on entry. The closed path is left for the caller to fill or stroke.
        for (const auto& p : points) cairo_line_to(context, p.x, p.y);
        cairo_close_path(context);
    }
    platform::Surface picture() {
        // Drawing may still be pending, and the flush brings it into memory. cairo gives the
        // stride in bytes, hence the division by the 4 bytes of a pixel.
        cairo_surface_flush(surface);
        return {reinterpret_cast<DWORD*>(cairo_image_surface_get_data(surface)),
                cairo_image_surface_get_stride(surface) / 4, kWidth, kHeight};
    }

protected:
    // Declared before context, which is made from it; both are ready when the constructor's body
    // runs.
    cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, kHeight);
    cairo_t* const context = cairo_create(surface);
};
}  // namespace bench
