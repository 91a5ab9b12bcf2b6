// Pens, brushes, images and texts on a surface. What is smoothed is drawn in one of three ways:
//
//   SmoothLines  thin lines, and single ones that a round pen draws
//   SmoothAreas  other lines, and every area and letter in one colour
//   cairo        whatever has a pattern or dashes, the borders of DrawRectangle and DrawPath, and images. What reaches
//                beyond 2^20 is cut first.
//
// Without smoothing, cairo draws the images alone, and surface.h the rest in whole pixels.
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "platform/context.h"
#include "platform/face.h"
#include "platform/picture_file.h"
#include "platform/smooth_area.h"
#include "platform/smooth_line.h"
#include "platform/stroke.h"
#include "platform/vector.h"
#include "platform/whole.h"

namespace Gdiplus {
using platform::Area;
using platform::Figure;
using platform::Ink;
using platform::Mix;
using platform::RealPoint;
using platform::Surface;

namespace {
// The matrix fields lie in the order xx, yx, xy, yy, x0, y0, so x takes xx and xy, and y takes yx
// and yy. The callers use this to bring points to the device before cairo or surface.h sees them.
RealPoint moved(const cairo_matrix_t& m, RealPoint p) {
    return {m.xx * p.x + m.xy * p.y + m.x0, m.yx * p.x + m.yy * p.y + m.y0};
}

// What a brush or a pen without smoothing hands to the surface.
struct PaintInk {
    // A colour that isn't fully opaque can't simply replace pixels, so copy becomes blend for it:
    // 0x80FF0000 has alpha 128, below 255. Any other mix is kept as it was given.
    PaintInk(const Paint& paint, Mix opaque)
        : tile(platform::surfaceOf(paint.tile)),
          ink{paint.colour, opaque == Mix::copy && paint.colour >> 24 < 255 ? Mix::blend : opaque,
              paint.tile ? &tile : nullptr} {}
    // The ink points at the tile beside it, so the ink of a copy would still point into the first
    // object.
    PaintInk(const PaintInk&) = delete;
    const Surface tile;
    const Ink ink;
};

// Later drawing with cairo changes only the pixels of the area.
void limitTo(const Area& area, const Surface& surface, cairo_t* cairo) {
    // Rows with equal spans are joined, so that cairo gets few rectangles: if rows 10 to 19 are
    // alike, each of their spans becomes one rectangle 10 high. The rectangles are in pixels of
    // the whole surface, so the transform has to be the identity here.
    const int end = std::min(area.bottom(), surface.height);
    for (int y = std::max(area.top(), 0), next = y + 1; y < end; y = next++) {
        const auto spans = area.row(y);
        while (next < end && std::ranges::equal(area.row(next), spans)) ++next;
        for (const platform::Span& s : spans) {
            // The area may reach beyond the surface; a span that lies wholly outside ends with
            // left >= right and is dropped.
            const int left = std::max(s.left, 0), right = std::min(s.right, surface.width);
            if (left < right) cairo_rectangle(cairo, left, y, right - left, next - y);
        }
    }
    // Without antialiasing the clip consists of whole pixels. cairo_clip also uses up the path, so
    // the drawing that follows starts with none. An area without spans leaves an empty path, and
    // that clips everything away.
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_NONE);
    cairo_clip(cairo);
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_DEFAULT);
}

// Sets what the next fill or stroke paints with. The tile's origin is fixed by the transform in
// force at this moment, so call this while that is still the identity.
void setSource(const Paint& paint, cairo_t* cairo) {
    const auto channel = [&](int shift) { return (paint.colour >> shift & 0xFF) / 255.0; };
    if (!paint.tile) return cairo_set_source_rgba(cairo, channel(16), channel(8), channel(0), channel(24));
    // Cairo draws no tile that is 32,767 pixels away from the first one, so that one lies where this part begins.
    const Surface tile = platform::surfaceOf(paint.tile);
    double x, y;
    cairo_surface_get_device_offset(cairo_get_target(cairo), &x, &y);
    // The device offset is minus the place where the part begins. For a part at 32,000 and a tile
    // 7 wide, fmod(-32000, 7) is -3, and -3 + 32000 = 31997 is 4571 whole tiles: the pattern goes
    // on without a seam, and its first tile lies just before the part.
    cairo_set_source_surface(cairo, paint.tile.get(), std::fmod(x, tile.width) - x, std::fmod(y, tile.height) - y);
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_REPEAT);
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_NEAREST);
}

// The part of a closed figure where the coordinate lies on one side of the limit.
Figure cutAt(const Figure& figure, double RealPoint::*coordinate, double limit, int side) {
    // Walks along the edges, beginning with the one from the last point to the first. Side 1 keeps
    // what is at or above the limit, side -1 what is at or below it. Where an edge crosses, the
    // crossing point is added, so the result is closed along the limit. A figure wholly beyond the
    // limit comes back empty.
    Figure kept;
    for (std::size_t i = 0; i < figure.size(); ++i) {
        const RealPoint a = figure[i ? i - 1 : figure.size() - 1], b = figure[i];
        const double before = (a.*coordinate - limit) * side, now = (b.*coordinate - limit) * side;
        // From x = -36 to x = 4 with the limit -16 and side 1, before is -20 and now is 20, which
        // gives a share of 0.5 and the crossing at -16. For an edge parallel to the limit this
        // divides by zero, but then both ends lie on the same side and the share isn't used.
        const double share = before / (before - now);
        if ((before < 0) != (now < 0)) kept.push_back({a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share});
        if (now >= 0) kept.push_back(b);
    }
    return kept;
}

// Receives a path from GraphicsPath::replay and repeats it as cairo's current path. Closing
// matters for strokes: the two ends of a figure are then joined like its other corners and get no
// caps.
struct CairoSink {
    cairo_t* cairo;
    void start(RealPoint p) { cairo_move_to(cairo, p.x, p.y); }
    void line(RealPoint p) { cairo_line_to(cairo, p.x, p.y); }
    void curve(RealPoint a, RealPoint b, RealPoint end) { cairo_curve_to(cairo, a.x, a.y, b.x, b.y, end.x, end.y); }
    void close() { cairo_close_path(cairo); }
};
}  // namespace

// What the methods of Graphics share. They bring their points to the device first, with onDevice()
// or moved(), so that the paths which fill() and stroke() receive are already in pixels. Cairo
// therefore never gets the user's transform, except for images.
struct Graphics::State {
    explicit State(HDC c) : context(c) {}

    // The parts that Save keeps.
    struct Settings {
        bool smooth = false;
        cairo_matrix_t transform{1, 0, 0, 1, 0, 0};
        // No value means no clip at all; an area that is empty lets nothing appear.
        std::optional<Area> clip;
    };

    Surface surface() const { return context ? context->surface() : Surface{}; }
    // Where both the context and these graphics let drawing appear; null for everywhere.
    const Area* clip() {
        // The result may point at the settings, at the context's area or at `both`, which the next
        // call can overwrite. So it is good for one drawing operation and isn't to be kept.
        const Area* outer = context ? context->clipArea() : nullptr;
        if (!now.clip || !outer) return now.clip ? &*now.clip : outer;
        both = now.clip->within(*outer);
        return &both;
    }

    // The path is taken by value, so a caller can hand over a temporary or keep its own. Moving
    // the control points alone is enough, as the transform of a Bezier curve is the curve of the
    // transformed points.
    GraphicsPath onDevice(GraphicsPath path) const {
        for (RealPoint& p : path.points_) p = moved(now.transform, p);
        return path;
    }
    template <class Points>
    void touch(const Points& points, double margin) {
        // Tells a watched context which rectangle has changed. For curves the control points count
        // as well, and since a curve stays within their hull, the box contains it. The margin
        // makes up for the width of edges and for to_int(), which cuts off fractions.
        if (!context || !context->isWatched() || std::empty(points)) return;
        const auto [left, right] = std::ranges::minmax(points, {}, [](const auto& p) { return p.x; });
        const auto [top, bottom] = std::ranges::minmax(points, {}, [](const auto& p) { return p.y; });
        using platform::to_int;
        context->touch(
            {to_int(left.x - margin), to_int(top.y - margin), to_int(right.x + margin), to_int(bottom.y + margin)});
    }

    // Lets `draw` use cairo on the surface, within the area if there is one. Cairo's own surfaces have at most 32,767
    // pixels a side, and the last ones may stay empty: so a larger surface is drawn on in parts.
    template <class Draw>
    void withCairo(const Area* limit, const Draw& draw) {
        // A surface 70,000 wide is drawn in parts of 32,000, 32,000 and 6,000. `draw` is called
        // once for each part, with the coordinates of the whole surface, so it has to set up
        // everything it needs and must do the same each time.
        constexpr int kMost = 32'000;
        const Surface target = surface();
        for (int y = 0; y < target.height; y += kMost)
            for (int x = 0; x < target.width; x += kMost) {
                showPart(target, x, y, std::min(target.width - x, kMost), std::min(target.height - y, kMost));
                // The context may be the one of the last drawing, which has left its own
                // translation or scale in it.
                cairo_identity_matrix(cairo.get());
                if (limit) limitTo(*limit, target, cairo.get());
                draw(cairo.get());
                // Clips only ever shrink in cairo. If this one stayed, the next drawing on the
                // same context would be confined to both areas.
                if (limit) cairo_reset_clip(cairo.get());
            }
    }
    void showPart(const Surface& target, int x, int y, int width, int height) {
        // After an error cairo draws nothing any more: one comes from a pen with dashes but no width.
        const bool usable = cairo && cairo_status(cairo.get()) == CAIRO_STATUS_SUCCESS;
        // Only a context for the whole surface is used again. `shown` names the surface but not
        // the part of it, so parts get a new context each time.
        const bool isWhole = width == target.width && height == target.height;
        if (usable && isWhole && target == shown) return;
        // Cairo draws straight into the bitmap's memory, without a copy. The stride counts pixels
        // of 4 bytes, and cairo wants bytes. The context made below holds its own reference to
        // this cairo surface, which therefore outlives the pointer here.
        const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> pixels(
            cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(target.row(y) + x), CAIRO_FORMAT_RGB24,
                                                width, height, target.stride * 4),
            cairo_surface_destroy);
        // With this offset, pixel (32000, 0) of the whole surface is pixel (0, 0) of the part that
        // begins there. setSource() reads the offset back to place its tile.
        cairo_surface_set_device_offset(pixels.get(), -x, -y);
        cairo.reset(cairo_create(pixels.get()));
        shown = target;
    }
    template <class Draw>
    void smoothly(const Paint& paint, const GraphicsPath& path, const Draw& draw) {
        withCairo(clip(), [&](cairo_t* c) {
            // The source comes before the shift by half a pixel; otherwise the tile would lie
            // between the pixels of the device.
            setSource(paint, c);
            cairo_translate(c, 0.5, 0.5);  // a point is the middle of its pixel
            path.replay(CairoSink{c});
            draw(c);
        });
    }

    // cairo's coordinates wrap round at 2^23, so a path that reaches far out is cut near the surface first.
    static bool isFar(const GraphicsPath& path, double penWidth = 0) {
        // The comparisons are negated so that not-a-number, which is less than nothing, counts as
        // far too.
        constexpr double most = 1 << 20;
        return !(penWidth < most) || std::ranges::any_of(path.points_, [](RealPoint p) {
            return !(std::abs(p.x) < most && std::abs(p.y) < most);
        });
    }
    GraphicsPath nearPart(const std::vector<Figure>& figures, platform::Fill fill) const {
        // On a surface 800 wide, x from -16 to 816 is kept. The edges that the cuts add run along
        // these limits, far enough outside for their smoothing not to reach a visible pixel. They
        // would show up as lines in a stroke, so the result is only for filling.
        constexpr double margin = 16;
        const Surface target = surface();
        GraphicsPath path;
        path.fill_ = fill;
        for (Figure figure : figures) {
            figure = cutAt(figure, &RealPoint::x, -margin, 1);
            figure = cutAt(figure, &RealPoint::x, target.width + margin, -1);
            figure = cutAt(figure, &RealPoint::y, -margin, 1);
            figure = cutAt(figure, &RealPoint::y, target.height + margin, -1);
            for (std::size_t i = 0; i < figure.size(); ++i)
                path.add(i ? GraphicsPath::line : GraphicsPath::start, figure[i]);
        }
        return path;
    }

    // One colour goes to SmoothAreas whatever its extent; a pattern goes to cairo. A far path with
    // a pattern is cut and comes back here, and that inner call reports the touched box, from the
    // points that are left. Texts call this directly, so they are smoothed in either mode.
    void fillSmoothly(const Paint& paint, const GraphicsPath& path) {
        if (!paint.tile)
            areas.cover(surface(), clip(), path.figures(kSmoothChords), path.fill_, paint.colour);
        else if (isFar(path))
            return fillSmoothly(paint, nearPart(path.figures(), path.fill_));
        else
            smoothly(paint, path, [&](cairo_t* c) {
                // The rule stays in a context that is used again, so each fill sets it.
                cairo_set_fill_rule(
                    c, path.fill_ == platform::Fill::winding ? CAIRO_FILL_RULE_WINDING : CAIRO_FILL_RULE_EVEN_ODD);
                cairo_fill(c);
            });
        touch(path.points_, 2);
    }
    static constexpr double kSmoothChords = 0.025;  // pixels: chords further from their curve make it look paler
    void fill(const Paint& paint, const GraphicsPath& path) {
        if (now.smooth) return fillSmoothly(paint, path);
        // The temporary PaintInk lives until the call is over, and with it the tile that the ink
        // points at.
        fillFigures(surface(), clip(), path.figures(), path.fill_, PaintInk(paint, Mix::copy).ink);
        touch(path.points_, 2);
    }

    // Each figure becomes an outline at the same index. Callers fill them by the winding rule: by
    // the alternate one, places where a stroke crosses itself would become holes.
    static std::vector<Figure> outlines(const Pen& pen, const std::vector<Figure>& figures) {
        std::vector<Figure> outlines(figures.size());
        for (std::size_t i = 0; i < figures.size(); ++i)
            platform::strokeOutline(figures[i], pen.width_, pen.form_, outlines[i]);
        return outlines;
    }
    void stroke(const Pen& pen, const GraphicsPath& path) {
        const Pen::Form& form = pen.form_;  // cairo has both ends alike
        // A pen with one flat and one round end can't be given to cairo's single cap setting, so
        // its outline is filled instead, as it is for far paths.
        if (now.smooth && (isFar(path, pen.width_) || form.hasFlatStart != form.hasFlatEnd))
            fillSmoothly(pen.paint_, nearPart(outlines(pen, path.figures()), platform::Fill::winding));
        else if (now.smooth)
            smoothly(pen.paint_, path, [&](cairo_t* c) {
                // Cairo wants the lengths in pixels: {3, 1} with a pen 2 wide becomes 6 painted
                // and 2 left out. Without dashes the count is 0, which also turns off those that
                // an earlier stroke has left in the context.
                std::vector<double> dashes = pen.dashes_;
                for (double& length : dashes) length *= pen.width_;
                cairo_set_dash(c, dashes.data(), static_cast<int>(dashes.size()), 0);
                cairo_set_line_width(c, pen.width_);
                cairo_set_miter_limit(c, platform::kMitreLimit);
                // Both ends are alike in this branch, so the start speaks for the end too.
                cairo_set_line_cap(c, form.hasFlatStart ? CAIRO_LINE_CAP_BUTT : CAIRO_LINE_CAP_ROUND);
                cairo_set_line_join(c, form.isRound ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
                cairo_stroke(c);
            });
        else
            strokePixels(pen, path.figures());
        touch(path.points_, platform::reachOf(pen.width_, form.isRound));
    }
    void strokePixels(const Pen& pen, const std::vector<Figure>& figures) {
        const PaintInk paint(pen.paint_, context ? context->mix : Mix::copy);
        const Surface target = surface();
        // Wider pens are filled as outlines in whole pixels. The rest of the method draws lines
        // one pixel thick.
        if (pen.width_ > 1)
            return fillFigures(target, clip(), outlines(pen, figures), platform::Fill::winding, paint.ink);
        std::vector<platform::Run> runs;
        for (const Figure& figure : figures) {
            const auto pixels = [&](std::size_t i) {
                // Rounded to whole pixels, but at least 1: 2.5 becomes 3, and 0.4 becomes 1
                // instead of 0. So neither part of the pattern vanishes, and its period is never
                // 0.
                return std::max(1, static_cast<int>(std::lround(pen.dashes_[i])));
            };
            const bool dashed = pen.dashes_.size() > 1;
            // Made anew for each figure, so every figure starts at the beginning of the pattern.
            platform::Dashes dashes = dashed ? platform::Dashes{pixels(0), pixels(1)} : platform::Dashes{1, 0};
            platform::Dashes* const pattern = dashed ? &dashes : nullptr;
            // With any other mix a second coat would show, for example where two lines cross: half
            // transparent paint laid on twice covers three quarters. So the runs of all figures
            // are gathered first and painted once, as one area.
            if (paint.ink.mix == Mix::copy)  // a pixel that is painted twice stays the same
                drawLines(target, clip(), rounded(figure), 1, paint.ink, pattern);
            else
                addLines(runs, {0, 0, target.width, target.height}, rounded(figure), 1, pattern);
        }
        fillArea(target, clip(), Area(std::move(runs)), paint.ink);
    }

    const HDC context;
    Settings now;
    std::vector<Settings> saved;
    // Storage for the result of clip(), when both clips have to be combined.
    Area both;
    platform::SmoothLines lines;
    platform::SmoothAreas areas;
    Surface shown;  // the surface that cairo draws on now
    // Null until something first needs cairo; showPart() makes and replaces it.
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo{nullptr, cairo_destroy};
};

Graphics::Graphics(HDC dc) : state_(std::make_unique<State>(dc)) {}
Graphics::~Graphics() = default;

void Graphics::SetSmoothingMode(int mode) { state_->now.smooth = mode == SmoothingModeOn; }

// The result is the depth of the stack, counted from 1, so 0 never names a state.
UINT Graphics::Save() {
    state_->saved.push_back(state_->now);
    return static_cast<UINT>(state_->saved.size());
}
void Graphics::Restore(UINT state) {
    // An unknown state changes nothing. Restoring also drops the state itself and all newer ones:
    // after three calls of Save, Restore(2) leaves only the first, and another Restore(2) does
    // nothing.
    if (state < 1 || state > state_->saved.size()) return;
    state_->now = state_->saved[state - 1];
    state_->saved.resize(state - 1);
}

void Graphics::TranslateTransform(float dx, float dy) { cairo_matrix_translate(&state_->now.transform, dx, dy); }
void Graphics::ScaleTransform(float sx, float sy) { cairo_matrix_scale(&state_->now.transform, sx, sy); }
void Graphics::MultiplyTransform(const Matrix* m) {
    const cairo_matrix_t first{m->m11_, m->m12_, m->m21_, m->m22_, m->dx_, m->dy_};
    // cairo_matrix_multiply applies its second argument first and its third afterwards, which
    // makes the new matrix act before the old transform. The result may be one of the operands.
    cairo_matrix_multiply(&state_->now.transform, &first, &state_->now.transform);
}
void Graphics::RotateTransform(float degrees) {
    // Counted in quarter turns, to recognise the whole ones: for 90 degrees the computed cosine is
    // about 6e-17, and it is rounded to 0. 45 degrees is half a quarter and keeps its values.
    const double turns = degrees / 90.0, angle = turns * std::numbers::pi / 2;
    double sine = std::sin(angle), cosine = std::cos(angle);
    // Whole quarters stay exact, so that images turned by them are copied pixel by pixel.
    if (turns == std::round(turns)) sine = std::round(sine), cosine = std::round(cosine);
    const cairo_matrix_t turn{cosine, sine, -sine, cosine, 0, 0};
    cairo_matrix_multiply(&state_->now.transform, &turn, &state_->now.transform);
}
void Graphics::ResetTransform() { cairo_matrix_init_identity(&state_->now.transform); }

void Graphics::SetClip(const GraphicsPath* path) {
    // The new clip replaces the one before; they are not combined. It is limited to the surface as
    // it is now and stays until Restore() brings back another.
    const GraphicsPath onDevice = state_->onDevice(*path);
    const Surface target = state_->surface();
    state_->now.clip = Area::of(onDevice.figures(), onDevice.fill_, {0, 0, target.width, target.height});
}

void Graphics::DrawLine(const Pen* pen, int x1, int y1, int x2, int y2) {
    const RealPoint ends[] = {moved(state_->now.transform, {double(x1), double(y1)}),
                              moved(state_->now.transform, {double(x2), double(y2)})};
    DrawStroke(pen, ends);
}
void Graphics::DrawLines(const Pen* pen, const Point* points, int n) {
    Figure line;
    for (int i = 0; i < n; ++i)
        line.push_back(moved(state_->now.transform, {double(points[i].X), double(points[i].Y)}));
    DrawStroke(pen, line);
}
void Graphics::DrawStroke(const Pen* pen, std::span<const RealPoint> points) {
    // Not a number, or so large that the outline wouldn't be finite.
    const auto isBeyondAll = [](double v) { return !(std::abs(v) < 1e100); };
    // Such a line is left out as a whole, even if just one of its points is out of range.
    if (isBeyondAll(pen->width_) ||
        std::ranges::any_of(points, [&](RealPoint p) { return isBeyondAll(p.x) || isBeyondAll(p.y); }))
        return;
    // SmoothLines and SmoothAreas are given one colour and no dashes below, so everything else
    // takes the way through a path.
    if (!state_->now.smooth || pen->paint_.tile || !pen->dashes_.empty()) {
        GraphicsPath path;
        for (const RealPoint p : points) path.add(GraphicsPath::line, p);
        return state_->stroke(*pen, path);
    }
    constexpr double kNarrow = 10;  // pixels; wider lines are filled faster as areas
    const double width = pen->width_;
    const Pen::Form& form = pen->form_;
    // A pen up to 1 wide goes to SmoothLines with any number of points, a wider one only if it is
    // round, at most 10 wide and draws a single line. So a round pen 3 wide uses it for two
    // points, and SmoothAreas for three.
    if (width <= 1 || (form.isRound && points.size() == 2 && width <= kNarrow))
        state_->lines.draw(state_->surface(), state_->clip(), points, width, form, pen->paint_.colour);
    else
        state_->areas.coverStroke(state_->surface(), state_->clip(), points, width, form, pen->paint_.colour);
    state_->touch(points, platform::reachOf(width, form.isRound));
}
void Graphics::DrawRectangle(const Pen* pen, float x, float y, float w, float h) {
    // The first corner is repeated at the end. This makes replay() close the figure, so that the
    // last corner is joined like the others.
    const PointF corners[] = {{x, y}, {x + w, y}, {x + w, y + h}, {x, y + h}, {x, y}};
    GraphicsPath path;
    path.AddLines(corners, 5);
    state_->stroke(*pen, state_->onDevice(std::move(path)));
}
void Graphics::DrawPath(const Pen* pen, const GraphicsPath* path) { state_->stroke(*pen, state_->onDevice(*path)); }

void Graphics::FillPolygon(const Brush* brush, const PointF* points, int n, int mode) {
    GraphicsPath path(mode);
    path.AddLines(points, n);
    state_->fill(brush->paint_, state_->onDevice(std::move(path)));
}
void Graphics::FillPath(const Brush* brush, const GraphicsPath* path) {
    state_->fill(brush->paint_, state_->onDevice(*path));
}
void Graphics::FillPathWithEdge(const Brush* brush, const GraphicsPath* path) {
    const GraphicsPath onDevice = state_->onDevice(*path);
    // A single call covers area and edge together. With a pattern or without smoothing, the area
    // is filled first and then its border is drawn with a pen 1 wide.
    if (state_->now.smooth && !brush->paint_.tile) {
        state_->areas.coverWithEdge(state_->surface(), state_->clip(), onDevice.figures(State::kSmoothChords),
                                    brush->paint_.colour);
        return state_->touch(onDevice.points_, platform::kMitreLimit);
    }
    state_->fill(brush->paint_, onDevice);
    state_->stroke(Pen(brush, 1), onDevice);
}
void Graphics::FillRegion(const Brush* brush, const Region* region) {
    fillArea(state_->surface(), state_->clip(), region->area_, PaintInk(brush->paint_, Mix::copy).ink);
    // The region consists of whole pixels, so its bounds are exact and need no margin.
    const RECT box = region->area_.bounds();
    if (state_->context) state_->context->touch(box);
}

void Graphics::FillPixels(const Brush* brush, std::span<const POINT> polygon) {
    fillPolygon(state_->surface(), state_->clip(), polygon, platform::Fill::alternate,
                PaintInk(brush->paint_, Mix::copy).ink);
    // The right and bottom edges of the touched box don't belong to it, so the margin of 1 is
    // needed: if the largest x is 20, the box ends at 21 and includes pixel 20.
    state_->touch(polygon, 1);
}
void Graphics::FillPixels(const Brush* brush, std::span<const Figure> figures, platform::Fill fill,
                          const platform::Thin& thin) {
    fillFigures(state_->surface(), state_->clip(), figures, fill, PaintInk(brush->paint_, Mix::copy).ink, thin);
    for (const Figure& figure : figures) state_->touch(figure, 1);
}

void Graphics::FillFigures(const Brush* brush, std::span<const Figure> figures) {
    state_->areas.fill(state_->surface(), state_->clip(), figures, brush->paint_.colour);
    // The other figures are only taken out of the first, so nothing changes outside its box.
    if (!figures.empty()) state_->touch(figures[0], 2);
}

void Graphics::DrawImage(Image* image, float x, float y, float w, float h) {
    if (!image) return;  // FromFile answers null for a broken file
    const Surface picture = platform::surfaceOf(image->pixels_), target = state_->surface();
    // Written so that a size that is not a number is turned away as well as zero and negative
    // ones.
    if (!picture.top || !(w > 0 && h > 0)) return;
    // Takes pixels of the picture to the device: they are scaled to the size asked for, shifted to
    // (x, y) and then transformed. A picture 200 wide shown at 50 gets the scale 0.25.
    cairo_matrix_t place = state_->now.transform;
    cairo_matrix_translate(&place, x, y);
    cairo_matrix_scale(&place, double{w} / picture.width, double{h} / picture.height);

    // Pixel i is the square from i to i + 1 here, and takes part when its middle lies inside.
    const double right = picture.width, bottom = picture.height;
    // Areas have the middle of a pixel at whole numbers, hence the shift by half a pixel. A
    // picture put at x = 10 with width 4 reaches from 9.5 to 13.5 and so takes the pixels 10 to
    // 13.
    Figure corners;
    for (const RealPoint p : {RealPoint{0, 0}, {right, 0}, {right, bottom}, {0, bottom}}) {
        const RealPoint corner = moved(place, p);
        corners.push_back({platform::settled(corner.x - 0.5), platform::settled(corner.y - 0.5)});
    }
    Area inside = Area::of(std::span(&corners, 1), platform::Fill::alternate, {0, 0, target.width, target.height});
    if (const Area* clip = state_->clip()) inside = inside.within(*clip);
    if (inside.empty()) return;

    // Cairo reads every pixel of a picture, however small it is shown, and mixes 16 x 16 of them at most. So a halved
    // copy takes its place while that is still larger than what is shown.
    const auto isSmall = [&] {
        // The lengths that one pixel's sides have on the device; the longer one decides, so a
        // picture that is narrowed in one direction only isn't halved. As the limit is 0.375, a
        // halved copy is scaled by 0.75 at most and never has to be enlarged.
        return std::max(std::hypot(place.xx, place.yx), std::hypot(place.xy, place.yy)) <= 0.375;
    };
    // A scale of 0.1 becomes 0.2 and then 0.4, so the second copy is drawn. Each copy belongs to
    // the picture before it, which keeps the pointer valid. If no copy can be made, the last
    // picture is drawn as it is.
    for (Image* half; isSmall() && (half = image->half()); image = half) cairo_matrix_scale(&place, 2, 2);

    state_->withCairo(&inside, [&](cairo_t* cairo) {
        cairo_transform(cairo, &place);
        cairo_set_source_surface(cairo, image->pixels_.get(), 0, 0);
        cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_GOOD);
        // The picture's border pixels go on outside it, so that its edge isn't mixed with
        // transparency. cairo_paint then fills everything the clip allows, and `inside` alone
        // gives the image its outline.
        cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
        cairo_paint(cairo);
    });
    state_->touch(corners, 2);
}

void Graphics::DrawString(const wchar_t* text, int n, const Font* font, const RectF& place, const StringFormat* format,
                          const Brush* brush) {
    if (!font->font_) return;
    const double width = font->advance(text, n);
    // With a place at 100 that is 80 wide, a text of width 50 starts at 115. One of width 100
    // starts at 90 and sticks out equally on both sides.
    const double left = format->centred_ ? place.X + (place.Width - width) / 2 : place.X;
    // The place gives the top of the text, and the letters stand on the base line, which lies
    // lower by the ascent.
    const RealPoint start{left, place.Y + font->ascent()};
    state_->fillSmoothly(brush->paint_, state_->onDevice(font->line(text, n, start)));
    if (font->font_->asked.lfUnderline)
        state_->fillSmoothly(brush->paint_, state_->onDevice(font->underline(start, width)));
}
}  // namespace Gdiplus
