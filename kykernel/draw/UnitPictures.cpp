// Images, embedded documents, what the host draws itself, and the marks of a permanent grid.
#include <algorithm>
#include <optional>
#include <source_location>

#include "inc/KyDisplayDC.h"
#include "inc/KyExtents.h"
#include "kybase/KyBase.h"
#include "kybase/KyLog.h"
#include "kykernel/draw/ContextCanvas.h"
#include "kykernel/draw/UnitPainter.h"
#include "platform/embed.h"
#include "platform/vector.h"

namespace kydraw {
namespace {
// Floats are finer near 0. On this grid a picture covers the same pixels wherever a pan moves it.
float held(double v) { return static_cast<float>(std::round(v * 1024) / 1024); }

// A picture's rectangle: upright round the middle of its corners 1 and 3, and then turned by the angle. Corners 1 and 4
// lie along the width, 1 and 2 along the height.
struct Place {
    template <class Record>
    Place(const Record& r, const ViewMap& map)
        : corners{map.picture(r.corner1X, r.corner1Y), map.picture(r.corner2X, r.corner2Y),
                  map.picture(r.corner3X, r.corner3Y), map.picture(r.corner4X, r.corner4Y)},
          middle(corners[0] + (corners[2] - corners[0]) / 2.0),
          angle((corners[3] - corners[0]).angle()),
          width(corners[0].distanceTo(corners[3])),
          height(corners[0].distanceTo(corners[1])) {
        const KtGeMatrix2d back = KtGeMatrix2d::rotation(-angle, middle);
        const KtGePoint2d a = KtGePoint2d(corners[0]).transformBy(back), c = KtGePoint2d(corners[2]).transformBy(back);
        left = std::min(a.x, c.x);
        top = std::min(a.y, c.y);
    }
    // The part of it that lies on the target, in its own upright pixels.
    KyExtents seen(const Frame& target) const {
        const KtGeMatrix2d back = KtGeMatrix2d::rotation(-angle, middle);
        KyExtents part;
        for (const int x : {0, target.width})
            for (const int y : {0, target.height}) {
                const KtGePoint2d p = KtGePoint2d(x, y).transformBy(back);
                part.addPoint({p.x - left, p.y - top});
            }
        return part;
    }
    void turn(Gdiplus::Graphics& graphics) const {
        const float x = held(middle.x), y = held(middle.y);
        graphics.TranslateTransform(x, y);
        graphics.RotateTransform(static_cast<float>(angle * KyBase::k180DivPI));
        graphics.TranslateTransform(-x, -y);
    }

    KtGePoint2d corners[4];
    KtGePoint2d middle;
    double angle, width, height;
    double left, top;
};

constexpr float kFrameWidth = 5;  // pixels
void frame(Gdiplus::Graphics& graphics, const Gdiplus::Brush* mark, double x, double y, double width, double height) {
    if (!mark) return;
    const Gdiplus::Pen pen(mark, kFrameWidth);
    graphics.DrawRectangle(&pen, float(x), float(y), float(width), float(height));
}

// The picture covers the given part of its place.
void show(Gdiplus::Graphics& graphics, const Place& place, Gdiplus::Image* picture, double left, double top,
          double width, double height, const Gdiplus::Brush* mark) {
    place.turn(graphics);
    const float x = held(left), y = held(top);
    if (picture) graphics.DrawImage(picture, x, y, held(left + width) - x, held(top + height) - y);
    frame(graphics, mark, place.left, place.top, place.width, place.height);
}

// The columns or rows of an off-screen picture that are needed where only a part of its place is seen.
struct Part {
    Part(double size, double from, double to) : size(size) {
        constexpr double kLargest = 4096;  // a picture that needs more is stretched to its place
        constexpr double kBeside = 2;      // what the pixels along the border are mixed from
        from = std::max(from - kBeside, 0.0), to = std::min(to + kBeside, size);
        if (!(from < to)) return;
        all = platform::to_int(std::min(size, kLargest * size / (to - from)));
        first = std::min(platform::to_int(from / size * all), all);
        end = std::min(platform::to_int(std::ceil(to / size * all)), all);
    }
    double start() const { return all ? first * size / all : 0; }
    double length() const { return all ? (end - first) * size / all : 0; }

    double size;
    int all = 0, first = 0, end = 0;
};

// The log names the caller's line, which tells upright documents from turned ones.
void drawItem(COleClientItem& item, CDC& dc, const RECT& bounds,
              std::source_location caller = std::source_location::current()) {
    CBrush window(GetSysColor(COLOR_WINDOW));
    dc.FillRect(&bounds, &window);
    try {
        item.Draw(&dc, &bounds, -1);
    } catch (CException* exception) {
        KY_ASSERT_TEXT(false, "an embedded document could not draw itself");
        Ky::BugObj().OutInfoBegin(L"File:%s,Line:%d", KyDebug::ProcFilePath(caller.file_name()), caller.line());
        Ky::BugObj().OutInfoEndNoFormat(L"pOlePropery->pOleItem->Draw(pDC,rcBound) FALID");
        exception->Delete();
    }
}

// While places of the picture are drawn anew, the target is limited to them. Does the host's unit meet it?
bool isDrawnAnew(const KyExtents& painted, const CDC& dc) {
    constexpr int kBeside = 2;  // from its middle and size the host finds the box's border to a pixel
    const auto [left, top] = painted.minPoint();
    const auto [right, bottom] = painted.maxPoint();
    const platform::RealPoint corners[]{{left, top}, {right, bottom}};
    const RECT box = platform::paintedBox(platform::Area::everywhere, corners, kBeside);
    return dc.RectVisible(&box);
}
}  // namespace

void UnitPainter::image(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuImagePropery>();
    Gdiplus::Graphics graphics(target_.GetSafeHdc());
    std::optional<Gdiplus::GraphicsPath> cut;
    if (record.clipCount > 2) {
        Outline border;
        for (unsigned i = 0; i < record.clipCount; ++i) {
            const KtGePoint2d p = map_.picture(record.clipX[i], record.clipY[i]);
            border.push_back({p.x, p.y});
        }
        cut = pathOf(border);
        graphics.SetClip(&*cut);
    }
    const Place place(record, map_);
    show(graphics, place, record.image, place.left, place.top, place.width, place.height, mark_);
    if (!cut || !mark_) return;

    // The frame may be cut away with the rest, so the cut has one, too. It ends with the picture: beyond, it would be
    // missing where a place of a viewport is drawn anew.
    Outline corners;
    for (const KtGePoint2d& p : place.corners) corners.push_back({p.x, p.y});
    const Gdiplus::GraphicsPath whole = pathOf(corners);
    const Gdiplus::Pen pen(mark_, kFrameWidth);
    graphics.ResetTransform();
    graphics.SetClip(&whole);
    graphics.DrawPath(&pen, &*cut);
}

void UnitPainter::document(const Job& job) {
    constexpr double kUpright = 0.1;  // radians: turned by less, it needs no picture of its own to be turned in
    const auto& record = job.unit.record<SpaceData::stuOlePropery>();
    if (!record.document || !record.item) return;

    const Place place(record, map_);
    CDC& dc = *target_.GetCDC();
    Gdiplus::Graphics graphics(dc.GetSafeHdc());
    using platform::to_int;
    if (KyT::IsZero(place.angle, kUpright)) {
        const auto [left, right] = std::ranges::minmax(place.corners, {}, &KtGePoint2d::x);
        const auto [top, bottom] = std::ranges::minmax(place.corners, {}, &KtGePoint2d::y);
        const auto below = [](double v) { return to_int(std::floor(platform::settled(v))); };
        drawItem(*record.item, dc, {below(left.x), below(top.y), below(right.x), below(bottom.y)});
        return frame(graphics, mark_, left.x, top.y, right.x - left.x, bottom.y - top.y);
    }

    const KyExtents seen = place.seen(frame_);
    const Part x(place.width, seen.minPoint().x, seen.maxPoint().x);
    const Part y(place.height, seen.minPoint().y, seen.maxPoint().y);
    std::unique_ptr<Gdiplus::Bitmap> picture;
    if (x.end > x.first && y.end > y.first) {
        KyBmpDC sheet({0, 0, x.end - x.first, y.end - y.first}, &dc);
        if (sheet.GetBitmap()->GetSafeHandle()) {
            drawItem(*record.item, sheet, {-x.first, -y.first, x.all - x.first, y.all - y.first});
            sheet.SelectOldBitmap();
            picture = std::make_unique<Gdiplus::Bitmap>(*sheet.GetBitmap(), nullptr);
        }
    }
    show(graphics, place, picture.get(), place.left + x.start(), place.top + y.start(), x.length(), y.length(), mark_);
}

void UnitPainter::ownerDrawn(const Job& job) {
    const auto& unit = job.unit;
    const auto& record = unit.record<SpaceData::stuOwnerDrawPropery>();
    const POINT a = map_.up(unit.x1, unit.y1), b = map_.up(unit.x2, unit.y2);
    const POINT at = map_.down(std::trunc(record.x), std::trunc(record.y));
    const double w = std::fabs(double(b.x) - a.x), h = std::fabs(double(b.y) - a.y);
    KyExtents painted;  // the frame, and what the host draws: the index may have moved the one or cut it
    for (const POINT corner : {map_.down(unit.x1, unit.y1), map_.down(unit.x2, unit.y2)})
        painted.addPoint({double(corner.x), double(corner.y)});
    for (const double side : {-0.5, 0.5}) painted.addPoint({at.x + side * w, at.y + side * h});
    if (!rules_.onDevice && !isDrawnAnew(painted, *target_.GetCDC())) return;
    bool isFramed = rules_.marked || record.ownerFlag2;

    if (!rules_.onDevice || record.ownerFlag1) {
        constexpr int kMemoryBitmap = 4, kBlink = 3;
        const int type = rules_.onDevice ? target_.GetDrawType() : kMemoryBitmap;
        const bool isDrawn =
            record.drawCallback &&
            record.drawCallback(target_.GetCDC(), at.x, at.y, platform::to_int(w), platform::to_int(h), frame_.width,
                                frame_.height, type, type == kBlink ? target_.GetDrawColor() : 0, record.userData);
        if (!isDrawn) isFramed = true;
    }
    const POINT box[] = {a, {a.x, b.y}, b, {b.x, a.y}, a};
    if (isFramed) outline(box, job.colour);
}

void UnitPainter::gridMark(const Job& job) {
    if (rules_.onDevice) return;
    const auto& record = job.unit.record<SpaceData::stuPermanentGridPropery>();
    const POINT middle = map_.down(job.unit.x1, job.unit.y1);
    const auto beside = [](int from, double pixels) { return platform::to_int(from + pixels); };
    const double size = record.gridSize;
    const int left = beside(middle.x, -size), right = beside(middle.x, size);
    const int top = beside(middle.y, -size), bottom = beside(middle.y, size);
    const POINT box[] = {{left, top}, {left, bottom}, {right, bottom}, {right, top}, {left, top}};
    drawPath(target_, box, record.colour, 2);
}
}  // namespace kydraw
