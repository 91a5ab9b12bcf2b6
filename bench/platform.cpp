// Pictures of the layer under the kernel: lines, polygons and copies, beside cairo and memcpy.
#include <cstring>

#include "bench/common/CairoPicture.h"
#include "bench/common/Measure.h"
#include "platform/context.h"
#include "platform/vector.h"

namespace {
using namespace bench;
using Points = std::vector<POINT>;
constexpr int kPen = 5;  // the width of a wide line

class Here {
public:
    // The order matters: the surface is taken from the context only once the bitmap is selected,
    // so that it describes the bitmap's pixels, and the smoothing graphics are made last, on the
    // finished context.
    Here() {
        dc_.CreateCompatibleDC(nullptr);
        bitmap_.CreateCompatibleBitmap(&dc_, kWidth, kHeight);
        dc_.SelectObject(&bitmap_);
        surface_ = dc_.GetSafeHdc()->surface();
        smooth_.emplace(dc_.GetSafeHdc());
        smooth_->SetSmoothingMode(Gdiplus::SmoothingModeOn);
    }
    const platform::Surface& picture() const { return surface_; }

    void thinLine(const Points& p) { drawLine(surface_, nullptr, p[0], p[1], {0xFFFFFF}); }
    void wideLine(const Points& p) { drawLines(surface_, nullptr, p, kPen, {0xFFFFFF}); }
    void polygon(const Points& p) { fillPolygon(surface_, nullptr, p, platform::Fill::alternate, {0xFFFFFF}); }
    void smoothLine(const Points& p) {
        const Gdiplus::Pen pen(0xFFFFFFFF, 1);
        smooth_->DrawLine(&pen, p[0].x, p[0].y, p[1].x, p[1].y);
    }
    void smoothPolygon(const Points& p) {
        const Gdiplus::SolidBrush brush(0xFFFFFFFF);
        // The corners are converted on each call, so the conversion counts towards the time of a
        // smoothed polygon.
        std::vector<Gdiplus::PointF> corners;
        for (const POINT& corner : p) corners.push_back({float(corner.x), float(corner.y)});
        smooth_->FillPolygon(&brush, corners.data(), int(corners.size()), Gdiplus::FillModeAlternate);
    }
    void copy(Here& from, int w, int h) { copyPixels(surface_, nullptr, 0, 0, w, h, from.surface_, 0, 0); }

protected:
    // Members are destroyed from the last to the first, so the graphics go before the context they
    // draw on, and the context before the bitmap selected into it.
    CBitmap bitmap_;
    CDC dc_;
    std::optional<Gdiplus::Graphics> smooth_;
    platform::Surface surface_;
};

// The functions bear the same names as those of Here, so that one generic lambda can draw on
// either.
struct Cairo : CairoPicture {
    void thinLine(const Points& p) { line(p[0], p[1]); }
    void wideLine(const Points& p) {
        cairo_set_line_width(context, kPen);
        cairo_set_line_cap(context, CAIRO_LINE_CAP_ROUND);
        thinLine(p);
    }
    void polygon(const Points& p) {
        loop(p);
        cairo_fill(context);
    }
    void smoothLine(const Points& p) {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_DEFAULT);
        thinLine(p);
    }
    void smoothPolygon(const Points& p) {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_DEFAULT);
        polygon(p);
    }
    void copy(Cairo& from, int w, int h) {
        // Source and rectangle start at the same half pixel offset, so the first pixel of the
        // source lands in the corner of the filled area.
        cairo_set_source_surface(context, from.surface, -0.5, -0.5);
        cairo_rectangle(context, -0.5, -0.5, w, h);
        cairo_fill(context);
    }
};

// Inherits the picture and its preparation from Here; its own copy hides the inherited one.
struct Memcpy : Here {
    static constexpr const char* kName = "memcpy";
    void copy(Memcpy& from, int w, int h) {
        // Rows are copied one at a time, since only w pixels of each are wanted: 300 pixels are
        // 1,200 bytes.
        for (int y = 0; y < h; ++y) std::memcpy(surface_.row(y), from.surface_.row(y), std::size_t(w) * sizeof(DWORD));
    }
};

template <class Draw>
void drawn(const std::string& what, const std::vector<Points>& figures, Draw draw) {
    // The title promises 1,000 figures, which segments and octagons must supply. They are made
    // beforehand, so both pictures get the same ones and their making is not timed.
    compare<Here, Cairo>("1,000 " + what, [=]<class Picture>(State& state) {
        Picture picture;
        for (auto _ : state)
            for (const Points& points : figures) draw(picture, points);
        answer(state, painted(picture.picture()));
    });
}
std::vector<Points> segments(int shortest, int longest) {
    std::vector<Points> all;
    // The ends are cut to whole pixels, so a segment can come out slightly shorter or longer than
    // asked.
    for (const auto& [from, to] : lines(1000, shortest, longest))
        all.push_back({{int(from.x), int(from.y)}, {int(to.x), int(to.y)}});
    return all;
}
std::vector<Points> octagons(int width) {
    std::vector<Points> all;
    for (const Line& line : lines(1000, width, width)) {
        Points& points = all.emplace_back();
        // The angle takes eight values, from 0.2 to about 5.7; the next, about 6.48, ends the
        // loop. The start of each line serves as the centre and its other end is unused. At width
        // 10 around (100, 100) the first corner is (104.9, 100.99), cut to (104, 100).
        for (double angle = 0.2; angle < 6.2; angle += M_PI / 4)
            points.push_back(
                {int(line.from.x + width / 2 * std::cos(angle)), int(line.from.y + width / 2 * std::sin(angle))});
    }
    return all;
}

void copied(const std::string& what, int w, int h) {
    compare<Here, Memcpy, Cairo>(what, [=]<class Picture>(State& state) {
        Picture from, to;
        // The triangle gives the copy something to show in the answer. It covers half the picture,
        // and the upper left 300 × 200 pixels entirely.
        from.polygon({{0, 0}, {kWidth, 0}, {0, kHeight}});
        for (auto _ : state) to.copy(from, w, h);
        answer(state, painted(to.picture()));
    });
}
}  // namespace

// The sizes run from figures of a few pixels, where the cost of each call weighs most, to large
// ones, where filling pixels does.
void bench::benchmarks() {
    for (const int length : {4, 100})
        drawn("thin lines of " + std::to_string(length) + " pixels", segments(length, length),
              [](auto& picture, const Points& line) { picture.thinLine(line); });
    for (const int length : {10, 100})
        drawn("lines 5 pixels wide and " + std::to_string(length) + " long", segments(length, length),
              [](auto& picture, const Points& line) { picture.wideLine(line); });
    for (const int width : {10, 50, 300})
        drawn("polygons of eight corners and " + std::to_string(width) + " pixels", octagons(width),
              [](auto& picture, const Points& polygon) { picture.polygon(polygon); });
    drawn("smoothed lines of 3 to 5 pixels", segments(3, 5),
          [](auto& picture, const Points& line) { picture.smoothLine(line); });
    drawn("smoothed polygons of eight corners and 10 pixels", octagons(10),
          [](auto& picture, const Points& polygon) { picture.smoothPolygon(polygon); });
    // The whole picture is 1920 × 1080 × 4 bytes, about 8.3 million; the smaller piece below is
    // 240,000.
    copied("A picture of 1920 × 1080 copied", kWidth, kHeight);
    copied("300 × 200 pixels copied", 300, 200);
}
