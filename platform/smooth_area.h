// Smoothed areas of any size, which are drawn in great numbers: fills, wide strokes and characters. Whole coordinates
// are the middle of a pixel, and a colour has its alpha in the high byte. Points may lie anywhere, but an area with one
// that isn't finite isn't drawn.
#pragma once
#include <cstdlib>
#include <memory>
#include <new>
#include <utility>

#include "platform/memory.h"
#include "platform/surface.h"

namespace platform {
class Blend;
struct LineForm;

// Memory that is 0 at first. The system supplies only the parts that are written to.
template <class T>
class Zeros {
public:
    // May only be called while all of it is 0, since the contents are not copied.
    void enlarge(std::size_t size) {
        if (size <= size_) return;
        size = std::max(size, 2 * std::exchange(size_, 0));
        data_.reset(static_cast<T*>(memoryFrom([=] { return std::calloc(size, sizeof(T)); })));
        if (!data_) throw std::bad_alloc();
        size_ = size;
    }
    T* data() const { return data_.get(); }

private:
    struct Free {
        void operator()(T* data) const { std::free(data); }
    };
    std::unique_ptr<T, Free> data_;
    std::size_t size_ = 0;
};

class SmoothAreas {
public:
    // Each pixel takes the colour by the share of its square that lies inside; near a point where borders cross, the
    // share may be a little off.
    void cover(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule, DWORD colour);
    // The area inside by winding, and all within half a pixel of its borders, with mitred corners.
    void coverWithEdge(const Surface& surface, const Area* clip, std::span<const Figure> figures, DWORD colour);
    // A line; closed when it ends on its first point.
    void coverStroke(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                     const LineForm& form, DWORD colour);
    // An area of a drawing: inside the first figure and outside the others. Pixels on its border take more than their
    // share, so that the ground doesn't shine through where two areas meet, and what is thinner than a pixel is as
    // bright as a line of one pixel.
    void fill(const Surface& surface, const Area* clip, std::span<const Figure> figures, DWORD colour);

private:
    struct Shape;
    void draw(const Surface& surface, const Area* clip, const Shape& shape, DWORD colour);
    // Adds up what the borders change inside the box, and mixes in the colour by the sums.
    void gather(const Shape& shape, const RECT& box, const Surface& surface);
    void paint(const Shape& shape, const RECT& box, const Blend& blend);

    std::vector<Figure> moved_;
    Figure seen_;
    int groups_ = 0, words_ = 0;  // of four pixels, and of their bits, in a row
    // What the figures change from one pixel to the next, and a bit for four pixels in which there is a change. A
    // second set of figures has rows of its own behind the others. Between two areas all are 0.
    Zeros<float> changes_;
    Zeros<std::uint64_t> changed_;
};
}  // namespace platform
