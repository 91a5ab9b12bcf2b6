// The outlines of fills in device pixels, rows counted from the top. They are closed. What has fewer than 3 points
// isn't drawn.
#pragma once
#include "inc/KernelType.h"
#include "kykernel/draw/ViewMap.h"
#include "platform/area.h"

namespace kydraw {
struct Frame {  // the target's pixels
    int width, height;
    double mustClip;  // in pixels: a loop with a longer side is cut
    int border = 0;   // how far outside the target, in pixels

    // Each cut moves an edge a little, which shows where a pan joins old and new pixels. So far outside it doesn't, and
    // pixels are still whole numbers.
    static constexpr int kFar = 2'000'000'000;

    RECT target() const { return {0, 0, width, height}; }
    bool overlaps(const RECT& box) const {
        return box.right >= 0 && box.bottom >= 0 && box.left < width && box.top < height;
    }
};

using Outline = platform::Figure;
bool cutToFrame(Outline& outline, const Frame& frame);
Outline outlineOf(std::span<const POINT> points);
Points truncated(const Outline& outline);
Points upward(Points down, int height);  // height: that of the target

struct RealCoords : Coords<double> {
    bool inSpace;            // in the index square: drawn as whole logic points
    bool isPicture = false;  // outside the square: converted like the corners of pictures
};
Outline deviceOutline(const ViewMap& map, const RealCoords& outline);
std::span<const POINT> devicePoints(const ViewMap& map, const RealCoords& outline, Points& list);  // truncated

// The box round the four corners of a logic box, which may lie aslant in a turned view.
RECT deviceBox(const ViewMap& map, double x1, double y1, double x2, double y2);
// A loop, cut when its logic box, of that width and height, is too large.
Outline deviceLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height);

struct LoopSource {  // where the corners of a loop come from
    const SpaceData::stuLoopData* loop;
    std::vector<unsigned> corners;  // which of its points each one is; none where the loop was cut
};

// The loops of one solid fill. One object serves all fills of a drawing, so that their memory is allocated once.
class Loops {
public:
    void clear() { count_ = 0; }
    bool add(const ViewMap& map, const Frame& frame, const SpaceData::stuLoopData& loop);  // false: it isn't drawn
    // This one adds the whole loop, not cut, with exact points and rows counted from the bottom.
    bool add(const ExactMap& map, const Frame& frame, const SpaceData::stuLoopData& loop);
    std::span<Outline> all() { return {loops_.data(), count_}; }
    std::span<const LoopSource> sources() const { return {sources_.data(), count_}; }

private:
    void grow();  // so that there is one more

    std::vector<Outline> loops_;
    std::vector<LoopSource> sources_;
    std::size_t count_ = 0;
    Points points_;
};

struct SolidArea {
    std::span<const Outline> loops;  // the outer one and its holes
    Ky::stuPixel colour;             // of the unit
    COLORREF ground;                 // of the view
    bool erases;                     // the ground's colour fills the area
    std::uint8_t alpha;
    bool isNarrow;    // its box is at most 2 pixels wide or high
    bool isOutlined;  // the host asks for an outline
    bool isHole;      // a hole without an area round it, which is drawn as an area
    bool isFar;       // reaches far beyond the target
    RECT target;
    std::span<const LoopSource> sources;

    // Where its pixels are looked for. The region of a huge area would have far more rows than the target.
    const RECT& box() const { return isFar ? target : platform::Area::everywhere; }
    // Is it so narrow, even aslant, that pixels may miss its inside? Then only its outline is sure to show.
    bool isSliver() const { return isNarrow || platform::extentOf(loops.first(1)).thickness() < 1; }
    bool isLine() const;  // without width, such as a leader
    bool isHead() const;  // a small triangle: as an arrowhead it would be lost in the line that it ends
    // For parts that lie between two pixels. It refers to this area.
    platform::Thin thin() const;
    COLORREF fillColour() const { return erases ? ground : colour.colourRef(); }
    COLORREF outlineColour() const {
        constexpr COLORREF kWhite = 0xFFFFFF;
        const COLORREF own = colour.colourRef(), fill = fillColour();
        const bool isLost = own == fill && (fill == ground || fill == 0 || fill == kWhite);
        return isLost ? fill ^ Ky::contrastMask(fill) : own;
    }
};

// Calls draw with each area of a solid fill: an outer loop, and the holes that follow it directly.
template <class Map, class Draw>
void eachArea(const SpaceData::stuSolidFillPropery& fill, Ky::stuPixel colour, const Map& map, const Frame& frame,
              Loops& loops, Draw draw) {
    enum : unsigned { boundary, hole };
    constexpr double kNarrow = 2.0;  // pixels
    const COLORREF ground = map.background();

    for (const auto* outer = fill.loops; outer; outer = outer->next) {
        if (outer->loopValue > hole) continue;
        loops.clear();
        if (!loops.add(map, frame, *outer)) continue;  // its holes are areas of their own

        const double width = map.length(double(outer->boxX2) - outer->boxX1);
        const double height = map.length(double(outer->boxY2) - outer->boxY1);
        const bool isHole = outer->loopValue == hole;
        while (!isHole && outer->next && outer->next->loopValue == hole) loops.add(map, frame, *(outer = outer->next));
        draw(SolidArea{loops.all(), colour, ground, fill.useBackground != 0, fill.alpha,
                       std::min(width, height) <= kNarrow, fill.outline != 0, isHole,
                       std::max(width, height) > frame.mustClip, frame.target(), loops.sources()});
    }
}

// ---- Characters ----------------------------------------------------------------------------------------------------

inline constexpr double kUnreadable = 5.0;  // pixels: letters no larger than this are boxes
// The line under a character is its last contour, a rectangle. Characters that hosts make by themselves have none.
inline bool isUnderline(const SpaceData::stuTrueTypePropery& c, const SpaceData::stuTrueTypeLoopData* contour) {
    constexpr unsigned kRectangle = 13;  // points
    return (c.ttFlags & c.c_underline) && contour && !contour->next && contour->count == kRectangle;
}
// False for a blank that is underlined, as in forms to fill in: the line is its only contour.
inline bool hasLetter(const SpaceData::stuTrueTypePropery& c) { return !isUnderline(c, c.contours); }
struct Cell : RealCoords {  // of a character: its four corners
    explicit Cell(const SpaceData::stuTrueTypePropery& c)
        : RealCoords{{4, x_, y_}, (c.ttFlags & c.c_inSpace) != 0, true},
          x_{c.corner1X, c.corner2X, c.corner3X, c.corner4X},
          y_{c.corner1Y, c.corner2Y, c.corner3Y, c.corner4Y} {}
    Cell(const Cell&) = delete;
    Cell& operator=(const Cell&) = delete;

private:
    double x_[4], y_[4];
};

// The contours of one character as Bezier curves. One object serves all characters of a drawing, so that their memory
// is allocated once.
class Contours {
public:
    void read(const SpaceData::stuTrueTypePropery& character, const ViewMap& map);
    std::size_t size() const { return ends_.size(); }
    std::span<const POINT> operator[](std::size_t i) const {
        const std::size_t start = i ? ends_[i - 1] : 0;
        return {points_.data() + start, ends_[i] - start};
    }

private:
    Points points_;
    std::vector<std::size_t> ends_;
    Points contour_;
};
// The same as polygons that follow the curves, cut to the frame, for a character much larger than that.
std::vector<Outline> cutContours(const SpaceData::stuTrueTypePropery& character, const ViewMap& map,
                                 const Frame& frame);
// The same with exact points: whole numbers are the middles of pixels. The line under a character comes by itself: thin
// as it is, it would lose pixels to a letter that reaches down to it.
std::vector<Outline> exactContours(const SpaceData::stuTrueTypePropery& character, const ViewMap& map,
                                   const Frame& frame, bool ofUnderline);
}  // namespace kydraw
