#include "kykernel/font/GlyphOutline.h"

#include <cstddef>

namespace {

struct FixedPoint {
    LONG x, y;  // 16.16
    friend bool operator==(const FixedPoint&, const FixedPoint&) = default;
};

FixedPoint ReadPoint(Bytes records, std::size_t at) {
    return {static_cast<LONG>(records.DoubleWord(at)), static_cast<LONG>(records.DoubleWord(at + 4))};
}

FixedPoint Middle(FixedPoint a, FixedPoint b) {
    return {static_cast<LONG>((LONGLONG{a.x} + b.x) / 2), static_cast<LONG>((LONGLONG{a.y} + b.y) / 2)};
}

class ContourBuilder {
public:
    explicit ContourBuilder(FixedPoint start) : start_(start) { Append(start); }

    void LineTo(FixedPoint point) {
        Append(point);
        EndSegment();
    }
    void CurveTo(FixedPoint control, FixedPoint point) {
        Append(control);
        LineTo(point);
    }
    Contour Close() {
        if (segment_.count > 0) EndSegment();
        if (last_ != start_) LineTo(start_);
        return std::move(contour_);
    }

private:
    void Append(FixedPoint point) {
        segment_.points[segment_.count++] = {point.x / 65536.0, point.y / 65536.0, 0};
        last_ = point;
    }
    void EndSegment() {
        contour_.push_back(segment_);
        segment_ = {};
    }

    FixedPoint start_, last_;
    ContourSegment segment_;
    Contour contour_;
};

// The points of one record; of a curve all but the last are control points, with a point on the curve midway between
// two of them.
bool AddRecord(Bytes points, std::size_t count, WORD type, ContourBuilder& contour) {
    const auto point = [&](std::size_t i) { return ReadPoint(points, i * sizeof(POINTFX)); };
    if (type == TT_PRIM_LINE) {
        for (std::size_t i = 0; i < count; ++i) contour.LineTo(point(i));
    } else if (type == TT_PRIM_QSPLINE) {
        for (std::size_t i = 0; i + 1 < count; ++i)
            contour.CurveTo(point(i), i + 2 < count ? Middle(point(i), point(i + 1)) : point(i + 1));
    }
    return type == TT_PRIM_LINE || type == TT_PRIM_QSPLINE;
}

}  // namespace

bool ConvertOutline(Bytes outline, GlyphContours& contours) {
    constexpr std::size_t kHeaderSize = sizeof(TTPOLYGONHEADER), kRecordStart = offsetof(TTPOLYCURVE, apfx);
    while (outline.size() > 0) {
        const std::size_t size = outline.DoubleWord(offsetof(TTPOLYGONHEADER, cb));
        if (outline.DoubleWord(offsetof(TTPOLYGONHEADER, dwType)) != TT_POLYGON_TYPE) return false;
        if (size < kHeaderSize || size > outline.size()) return false;
        ContourBuilder contour(ReadPoint(outline, offsetof(TTPOLYGONHEADER, pfxStart)));
        for (std::size_t at = kHeaderSize; at < size;) {
            const std::size_t count = outline.Word(at + offsetof(TTPOLYCURVE, cpfx));
            const std::size_t end = at + kRecordStart + count * sizeof(POINTFX);
            if (end > size || !AddRecord(outline.From(at + kRecordStart), count, outline.Word(at), contour))
                return false;
            at = end;
        }
        contours.push_back(contour.Close());
        outline = outline.From(size);
    }
    return true;
}
