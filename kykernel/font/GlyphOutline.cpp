/*
 * Builds plain contours from a glyph's outline records. platform::eachContour walks the records
 * and calls the builder, which gathers points into an open segment and hands over each contour
 * when it closes.
 */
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
        // The start point stays in the open segment, so a first line holds two points and a later
        // one a single point.
        append(point);
    }
    void lineTo(FixedPoint point) {
        append(point);
        endSegment();
    }
    void curveTo(FixedPoint control, FixedPoint point) {
        append(control);
        lineTo(point);
    }
    void close() {
        if (segment_.count > 0) endSegment();
        // Three points A, B, C thus end as three segments, the last leading back to A.
        if (last_ != start_) lineTo(start_);
        contours_.push_back(std::move(contour_));
    }

private:
    void append(FixedPoint point) {
        segment_.points[segment_.count++] = {point.x / 65536.0, point.y / 65536.0, 0};
        last_ = point;
    }
    void endSegment() {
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
