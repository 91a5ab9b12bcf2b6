#include "kykernel/font/GlyphOutline.h"

#include "platform/outline.h"

namespace {

using platform::FixedPoint;

class ContourBuilder {
public:
    explicit ContourBuilder(GlyphContours& contours) : contours_(contours) {}

    void start(FixedPoint point) {
        contour_.clear();
        segment_ = {};
        start_ = point;
        Append(point);
    }
    void lineTo(FixedPoint point) {
        Append(point);
        EndSegment();
    }
    void curveTo(FixedPoint control, FixedPoint point) {
        Append(control);
        lineTo(point);
    }
    void close() {
        if (segment_.count > 0) EndSegment();
        if (last_ != start_) lineTo(start_);
        contours_.push_back(std::move(contour_));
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

    GlyphContours& contours_;
    FixedPoint start_{}, last_{};
    ContourSegment segment_;
    Contour contour_;
};

}  // namespace

bool ConvertOutline(Bytes outline, GlyphContours& contours) {
    ContourBuilder builder(contours);
    return platform::eachContour(outline.data(), outline.size(), false, builder);
}
