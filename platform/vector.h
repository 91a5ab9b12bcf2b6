// Vector graphics and images: smoothed lines, paths, regions with alpha, and pictures, drawn into a context's bitmap.
// Coordinates are floats unless marked int.
#pragma once
#include <memory>

#include "platform/font.h"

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

// A picture's pixels. Hosts and tests derive from it.
class Image {
public:
    Image();
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;
    virtual ~Image();
    virtual UINT GetWidth() const;
    virtual UINT GetHeight() const;
    // Null for a missing or unreadable file; never throws.
    static Image* FromFile(const wchar_t* path);

protected:
    struct Pixels;
    std::unique_ptr<Pixels> pixels_;
    friend class Graphics;
    friend class TextureBrush;
};
class Bitmap : public Image {
public:
    Bitmap(HBITMAP bitmap, HPALETTE none);  // a copy; of a one-bit bitmap: set white, clear black
    Bitmap(int width, int height, const DWORD* pixels);
};

class Brush {
public:
    virtual ~Brush();

protected:
    friend class Graphics;
    friend class Pen;
};
class SolidBrush : public Brush {
public:
    explicit SolidBrush(ARGB colour);

private:
    ARGB colour_;
    friend class Graphics;
};
class TextureBrush : public Brush {  // the texture repeats
public:
    explicit TextureBrush(Image* image);
    ~TextureBrush() override;

private:
    std::unique_ptr<Image> image_;
    friend class Graphics;
};

class Pen {
public:
    Pen(ARGB colour, float width);
    Pen(const Brush* brush, float width);
    void SetDashStyle(int style);
    void SetDashPattern(const float* lengths, int n);  // in pen widths

private:
    friend class Graphics;
};

class GraphicsPath {
public:
    explicit GraphicsPath(int mode = FillModeAlternate);
    GraphicsPath(const PointF* points, const BYTE* types, int n, int mode);  // types 0 start, 1 line, 3 Bezier
    void AddLines(const PointF* points, int n);

private:
    friend class Graphics;
    friend class Region;
};

class Region {
public:
    explicit Region(const GraphicsPath* path);
    void Exclude(const Region* other);

private:
    friend class Graphics;
};

class Font {
public:
    Font(HDC dc, HFONT font);

private:
    friend class Graphics;
};
class StringFormat {
public:
    explicit StringFormat(int flags);
    void SetAlignment(int alignment);
};

// Draws into the context's bitmap at once and obeys its clip region; starts without smoothing, transform or clip.
class Graphics {
public:
    explicit Graphics(HDC dc);
    Graphics(const Graphics&) = delete;
    Graphics& operator=(const Graphics&) = delete;
    ~Graphics();

    void SetSmoothingMode(int mode);
    void SetTextRenderingHint(int hint);
    void SetPageUnit(int unit);
    UINT Save();
    void Restore(UINT state);

    // Each is prepended: the last call acts first. Positive angles turn x toward y, clockwise on the screen.
    void TranslateTransform(float dx, float dy);
    void RotateTransform(float degrees);
    void ScaleTransform(float sx, float sy);
    void ResetTransform();
    void SetClip(const GraphicsPath* path);  // fixed in device pixels under the transform of that moment

    void DrawLine(const Pen* pen, int x1, int y1, int x2, int y2);
    void DrawLines(const Pen* pen, const Point* points, int n);
    void DrawRectangle(const Pen* pen, float x, float y, float w, float h);
    void DrawPath(const Pen* pen, const GraphicsPath* path);
    void FillPolygon(const Brush* brush, const PointF* points, int n, int mode);
    void FillPath(const Brush* brush, const GraphicsPath* path);
    void FillRegion(const Brush* brush, const Region* region);
    void DrawImage(Image* image, float x, float y, float w, float h);
    void DrawString(const wchar_t* text, int n, const Font* font, const RectF& place, const StringFormat* format,
                    const Brush* brush);

private:
    struct State;
    std::unique_ptr<State> state_;
};
}  // namespace Gdiplus
