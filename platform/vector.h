// Vector graphics and images: smoothed lines, paths, regions with alpha, and pictures, drawn into a context's bitmap.
// Coordinates are floats unless marked int.
#pragma once
#include <memory>
#include <mutex>

#include "platform/font.h"
#include "platform/stroke.h"

struct _cairo_surface;

namespace Gdiplus {
struct Point {
    int X, Y;
};
struct PointF {
    float X, Y;
};
struct RectF {
    float X, Y, Width, Height;
};
enum { SmoothingModeOff = 1, SmoothingModeOn = 2 };
enum { TextRenderingHintSmooth = 3 };
enum { UnitPixel = 2 };
enum { FillModeAlternate = 0, FillModeWinding = 1 };
enum { DashStyleCustom = 5 };
enum { StringFormatFlagsNoClip = 0x4000 };
enum { StringAlignmentCenter = 1 };

// A picture. Hosts and tests derive from it; one without pixels draws nothing.
class Image {
public:
    Image() = default;
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;
    virtual ~Image() = default;
    virtual UINT GetWidth() const;
    virtual UINT GetHeight() const;
    // Reads PNG, JPEG and BMP files. Null for one that is missing, broken, cut off, or has a side beyond 32767 pixels;
    // never throws.
    static Image* FromFile(const wchar_t* path);

protected:
    explicit Image(std::shared_ptr<_cairo_surface> pixels) : pixels_(std::move(pixels)) {}
    std::shared_ptr<_cairo_surface> pixels_;  // never changed once they are here

private:
    // In half its size, with a half of its own: for drawing it small. Made when it is first asked for; null when memory
    // is short.
    Image* half();
    std::unique_ptr<Image> half_;
    std::mutex halving_;  // several threads may draw the same picture
    friend class Graphics;
    friend class TextureBrush;
};
class Bitmap : public Image {
public:
    Bitmap(HBITMAP bitmap, HPALETTE none);  // a copy; of a one-bit bitmap: set white, clear black
    Bitmap(int width, int height, const DWORD* pixels);
};

struct Paint {
    ARGB colour;
    std::shared_ptr<_cairo_surface> tile = nullptr;  // opaque; takes the colour's place
};
class Brush {
public:
    virtual ~Brush() = default;

protected:
    explicit Brush(Paint paint) : paint_(std::move(paint)) {}

private:
    Paint paint_;
    friend class Graphics;
    friend class Pen;
};
class SolidBrush : public Brush {
public:
    explicit SolidBrush(ARGB colour) : Brush({colour}) {}
};
class TextureBrush : public Brush {  // the texture repeats, on the device's pixel grid under any transform
public:
    explicit TextureBrush(const Image* image) : Brush({0xFF000000, image->pixels_}) {}
};

// The width is in pixels under any transform.
class Pen {
public:
    using Form = platform::LineForm;
    static constexpr Form mitred{false}, round{true};
    Pen(ARGB colour, float width, Form form = mitred) : paint_{colour}, width_(width), form_(form) {}
    Pen(const Brush* brush, float width) : paint_(brush->paint_), width_(width) {}
    void SetDashStyle(int) {}  // DashStyleCustom, the only one
    // In pen widths, painted and left out in turn. Without smoothing only pens up to 1.0 wide are dashed, by the first
    // two lengths.
    void SetDashPattern(const float* lengths, int n) { dashes_.assign(lengths, lengths + n); }

private:
    Paint paint_;
    double width_;
    Form form_ = mitred;
    std::vector<double> dashes_;
    friend class Graphics;
};

class GraphicsPath {
public:
    explicit GraphicsPath(int mode = FillModeAlternate);
    GraphicsPath(const PointF* points, const BYTE* types, int n, int mode);  // types 0 start, 1 line, 3 Bezier
    void AddLines(const PointF* points, int n);                              // goes on from the last point

private:
    enum PointType : BYTE { start = 0, line = 1, curve = 3 };
    void reserve(std::size_t more);
    void add(BYTE type, platform::RealPoint point);
    // Calls start, line and curve of the sink, and close after a figure that ends on its first point.
    template <class Sink>
    void replay(Sink&& sink) const;
    std::vector<platform::Figure> figures(double closeness = 0.1) const;  // with curves as chords

    platform::Fill fill_;
    std::vector<platform::RealPoint> points_;
    std::vector<BYTE> types_;
    friend class Graphics;
    friend class Region;
    friend class Font;
};

template <class Sink>
void GraphicsPath::replay(Sink&& sink) const {
    const auto& p = points_;
    for (std::size_t i = 0, first = 0; i < p.size();) {
        if (types_[i] == start)
            first = i, sink.start(p[i++]);
        else if (types_[i] == curve && i + 2 < p.size())
            sink.curve(p[i], p[i + 1], p[i + 2]), i += 3;
        else
            sink.line(p[i++]);
        const bool ended = i == p.size() || types_[i] == start;
        if (ended && i > first + 1 && p[i - 1].x == p[first].x && p[i - 1].y == p[first].y) sink.close();
    }
}

class Region {  // whole pixels, whatever the transform
public:
    explicit Region(const GraphicsPath* path) : area_(platform::Area::of(path->figures(), path->fill_)) {}
    void Exclude(const Region* other) { area_ = area_.without(other->area_); }

private:
    platform::Area area_;
    friend class Graphics;
};

class Font {
public:
    Font(HDC none, HFONT font);

private:
    double advance(const wchar_t* text, int n) const;
    double ascent() const;
    // One line from its start on the base line, and the rule under one.
    GraphicsPath line(const wchar_t* text, int n, platform::RealPoint start) const;
    GraphicsPath underline(platform::RealPoint start, double width) const;

    std::shared_ptr<const FontObject> font_;
    friend class Graphics;
};
class StringFormat {
public:
    explicit StringFormat(int flags) {}  // StringFormatFlagsNoClip: text is never cut
    void SetAlignment(int alignment) { centred_ = alignment == StringAlignmentCenter; }

private:
    bool centred_ = false;
    friend class Graphics;
};

// Takes (x, y) to (m11 x + m21 y + dx, m12 x + m22 y + dy).
class Matrix {
public:
    Matrix(float m11, float m12, float m21, float m22, float dx, float dy)
        : m11_(m11), m12_(m12), m21_(m21), m22_(m22), dx_(dx), dy_(dy) {}

private:
    double m11_, m12_, m21_, m22_, dx_, dy_;
    friend class Graphics;
};

// Draws into the context's bitmap at once and obeys its clip region; starts without smoothing, transform or clip.
class Graphics {
public:
    explicit Graphics(HDC dc);
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;
    ~Graphics();

    void SetSmoothingMode(int mode);
    void SetTextRenderingHint(int) {}  // TextRenderingHintSmooth: text is always smoothed
    void SetPageUnit(int) {}           // UnitPixel, the only one
    UINT Save();
    void Restore(UINT state);

    // Each is prepended: the last call acts first. Positive angles turn x toward y, clockwise on the screen.
    void TranslateTransform(float dx, float dy);
    void RotateTransform(float degrees);
    void ScaleTransform(float sx, float sy);
    void MultiplyTransform(const Matrix* matrix);
    void ResetTransform();
    void SetClip(const GraphicsPath* path);  // fixed in device pixels under the transform of that moment

    void DrawLine(const Pen* pen, int x1, int y1, int x2, int y2);
    void DrawLines(const Pen* pen, const Point* points, int n);
    // Between exact points of the device, whatever the transform; closed when it ends on its first point.
    void DrawStroke(const Pen* pen, std::span<const platform::RealPoint> points);
    void DrawRectangle(const Pen* pen, float x, float y, float w, float h);
    void DrawPath(const Pen* pen, const GraphicsPath* path);
    void FillPolygon(const Brush* brush, const PointF* points, int n, int mode);
    void FillPath(const Brush* brush, const GraphicsPath* path);
    // With an edge of half a pixel all round, as a pen one pixel wide adds it; the path's figures are closed.
    void FillPathWithEdge(const Brush* brush, const GraphicsPath* path);
    void FillRegion(const Brush* brush, const Region* region);
    // Whole pixels, whatever the transform. Thin parts can be kept with an opaque brush.
    void FillPixels(const Brush* brush, std::span<const POINT> polygon);
    void FillPixels(const Brush* brush, std::span<const platform::Figure> figures, platform::Fill fill,
                    const platform::Thin& thin);
    // Smoothed, between exact points of the device: the first figure without the others.
    void FillFigures(const Brush* brush, std::span<const platform::Figure> figures);
    void DrawImage(Image* image, float x, float y, float w, float h);
    void DrawString(const wchar_t* text, int n, const Font* font, const RectF& place, const StringFormat* format,
                    const Brush* brush);

private:
    struct State;
    std::unique_ptr<State> state_;
};
}  // namespace Gdiplus
