// Images, embedded documents, what the host draws itself, and the marks of a permanent grid.
#include <algorithm>

#include "inc/KyDisplayDC.h"
#include "inc/ScopedValue.h"
#include "kybase/KyBase.h"
#include "kybase/KyLog.h"
#include "kykernel/draw/ContextCanvas.h"
#include "kykernel/draw/UnitPainter.h"
#include "platform/embed.h"
#include "platform/vector.h"

namespace draw {
namespace {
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
    void turn(Gdiplus::Graphics& graphics) const {
        const float x = static_cast<float>(middle.x), y = static_cast<float>(middle.y);
        graphics.TranslateTransform(x, y);
        graphics.RotateTransform(static_cast<float>(angle * KyBase::k180DivPI));
        graphics.TranslateTransform(-x, -y);
    }

    KtGePoint2d corners[4];
    KtGePoint2d middle;
    double angle, width, height;
    double left, top;
};

void frame(Gdiplus::Graphics& graphics, const Gdiplus::Brush* mark, double x, double y, double width, double height) {
    if (!mark) return;
    const Gdiplus::Pen pen(mark, 5.0f);
    graphics.DrawRectangle(&pen, float(x), float(y), float(width), float(height));
}

void show(Gdiplus::Graphics& graphics, const Place& place, Gdiplus::Image* picture, const Gdiplus::Brush* mark) {
    place.turn(graphics);
    if (picture)
        graphics.DrawImage(picture, float(place.left), float(place.top), float(place.width), float(place.height));
    frame(graphics, mark, place.left, place.top, place.width, place.height);
}

void drawItem(COleClientItem& item, CDC& dc, const RECT& bounds) {
    CBrush window(GetSysColor(COLOR_WINDOW));
    dc.FillRect(&bounds, &window);
    try {
        item.Draw(&dc, &bounds, -1);
    } catch (CException* exception) {
        KY_ASSERT_TEXT(false, "an embedded document could not draw itself");
        Ky::BugObj().OutInfoBegin(L"File:%s,Line:%d", KyDebug::ProcFilePath(__FILE__), __LINE__);
        Ky::BugObj().OutInfoEndNoFormat(L"pOlePropery->pOleItem->Draw(pDC,rcBound) FALID");
        exception->Delete();
    }
}
}  // namespace

void UnitPainter::image(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuImagePropery>();
    Gdiplus::Graphics graphics(canvas_.target().GetSafeHdc());
    if (record.clipCount > 2) {
        std::vector<Gdiplus::PointF> points;
        for (unsigned i = 0; i < record.clipCount; ++i) {
            const KtGePoint2d p = map_.picture(record.clipX[i], record.clipY[i]);
            points.push_back({float(p.x), float(p.y)});
        }
        Gdiplus::GraphicsPath path;
        path.AddLines(points.data(), static_cast<int>(points.size()));
        graphics.SetClip(&path);
    }
    show(graphics, Place(record, map_), record.image, mark_);
}

void UnitPainter::document(const Job& job) {
    constexpr double kUpright = 0.1;
    constexpr int kLargest = 4096;  // of an off-screen picture, which is stretched to its place
    const auto& record = job.unit.record<SpaceData::stuOlePropery>();
    if (!record.document || !record.item) return;

    const Place place(record, map_);
    CDC& dc = *canvas_.target().GetCDC();
    const ScopedValue shown(*job.property.pColor, job.colour);
    Gdiplus::Graphics graphics(dc.GetSafeHdc());
    using platform::to_int;
    if (KyT::IsZero(place.angle, kUpright)) {
        const auto [left, right] = std::ranges::minmax(place.corners, {}, &KtGePoint2d::x);
        const auto [top, bottom] = std::ranges::minmax(place.corners, {}, &KtGePoint2d::y);
        drawItem(*record.item, dc, {to_int(left.x), to_int(top.y), to_int(right.x), to_int(bottom.y)});
        return frame(graphics, mark_, left.x, top.y, right.x - left.x, bottom.y - top.y);
    }

    const CRect bounds(0, 0, std::min(to_int(place.width), kLargest), std::min(to_int(place.height), kLargest));
    std::unique_ptr<Gdiplus::Bitmap> picture;
    if (bounds.right >= 1 && bounds.bottom >= 1) {
        KyBmpDC sheet(bounds, &dc);
        if (sheet.GetBitmap()->GetSafeHandle()) {
            drawItem(*record.item, sheet, bounds);
            sheet.SelectOldBitmap();
            picture = std::make_unique<Gdiplus::Bitmap>(*sheet.GetBitmap(), nullptr);
        }
    }
    show(graphics, place, picture.get(), mark_);
}

void UnitPainter::ownerDrawn(const Job& job) {
    const auto& unit = job.unit;
    const auto& record = unit.record<SpaceData::stuOwnerDrawPropery>();
    const POINT a = map_.up(unit.x1, unit.y1), b = map_.up(unit.x2, unit.y2);
    bool isFramed = rules_.marked || record.ownerFlag2;

    if (!rules_.onDevice || record.ownerFlag1) {
        constexpr int kMemoryBitmap = 4, kBlink = 3;
        KyDrawCDC& target = canvas_.target();
        const int type = rules_.onDevice ? target.GetDrawType() : kMemoryBitmap;
        const auto distance = [](int from, int to) { return platform::to_int(std::fabs(double(to) - from)); };
        const POINT at = map_.down(std::trunc(record.x), std::trunc(record.y));
        const ScopedValue shown(*job.property.pColor, job.colour);
        const bool isDrawn =
            record.drawCallback &&
            record.drawCallback(target.GetCDC(), at.x, at.y, distance(a.x, b.x), distance(a.y, b.y), frame_.width,
                                frame_.height, type, type == kBlink ? target.GetDrawColor() : 0, record.userData);
        if (!isDrawn) isFramed = true;
    }
    const POINT box[] = {a, {a.x, b.y}, b, {b.x, a.y}, a};
    if (isFramed) canvas_.thin(box, job.colour);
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
    drawPath(canvas_.target(), box, record.colour, 2);
}
}  // namespace draw
