// The plain records that the host and every subsystem pass around: a pixel, the graphic properties of a unit, the
// display parameters of an entity, and the pieces of line types.
#pragma once
#include <cstdint>
#include <deque>
#include <vector>

#include "platform/text.h"

namespace Ky {

// One pixel of a 32-bit bitmap. The fourth byte is kept and never interpreted.
union stuPixel {
    struct {
        std::uint8_t blue, green, red, reserved;
    };
    std::uint32_t value;

    constexpr stuPixel() : value(0) {}
    constexpr explicit stuPixel(std::uint32_t v) : value(v) {}
    constexpr COLORREF colourRef() const { return red | green << 8 | blue << 16; }
    constexpr std::uint32_t opaque() const { return value | 0xFF000000; }  // for vector graphics
};
static_assert(sizeof(stuPixel) == 4);

// XORed with this, a colour turns into one that stands out from it. White would change middle greys by less than 64.
constexpr COLORREF contrastMask(COLORREF colour) {
    for (int shift = 0; shift < 24; shift += 8)
        if (const unsigned channel = colour >> shift & 0xFF; channel < 0x60 || channel >= 0xA0) return 0xFFFFFF;
    return 0x808080;
}

// The host fills a record, interns it in the display's property set and hands the interned pointer to the builder with
// each unit. No pointer is ever null; what is not the record's own belongs to the layer, which lives until its units
// are removed.
struct stuLineGraphProperty {
    // White is drawn black on a white ground and on paper, fills as well, but for units of the class kBackground.
    // 0xFEFFFF stays white.
    stuPixel color;
    std::uint32_t lineWeight = 0;
    std::int64_t orderKey = 0;          // the host's; only the set of interned records is ordered by it
    std::uint32_t colorByRef = 0;       // 0: pColor points at this record's colour
    std::uint32_t lineWeightByRef = 0;  // 0: pLineWeight points at this record's line weight
    stuPixel* pColor = &color;
    std::uint32_t* pLineWeight = &lineWeight;
    std::uint32_t* pLayerIsShow = &s_dwLayerIsShowFromEmptyLayerRec;
    std::uint32_t isShow = 1;
    std::uint8_t whiteAsBlack = 0;
    std::uint32_t tag = 0;                                             // the host's
    std::uint8_t* pLayerBright = &s_byteLayerBrightFromEmptyLayerRec;  // 0: not dimmed

    stuLineGraphProperty() = default;
    stuLineGraphProperty(const stuLineGraphProperty& other) { *this = other; }
    // A colour or line weight that is the other record's own is copied. One that belongs to a layer is shared by both
    // records.
    const stuLineGraphProperty& operator=(const stuLineGraphProperty& other);

    // The values of a record without a layer: shown and not dimmed. They are never written.
    static std::uint32_t s_dwLayerIsShowFromEmptyLayerRec;
    static std::uint8_t s_byteLayerBrightFromEmptyLayerRec;

    // Weights are hundredths of a millimetre. On paper, heavier ones than this stand for "by default" and the like. The
    // screen shows any, but once its units are built, a layer's may not grow beyond this.
    static constexpr std::uint32_t kHeaviest = 211;
    // On the screen only the largest values stand for "by default" and the like: then it is 0, a thin line.
    std::uint32_t shownWeight() const { return *pLineWeight <= INT32_MAX ? *pLineWeight : 0; }
};

// One drawn piece of a line type; start equal to end is a dot.
struct stuLineSeg {
    double startX, startY, endX, endY;
};

// One element of a complex line type: a dash, a gap or a dot. A text or shape, the item, may lie at its start: then it
// is never a dot. Lengths are document units.
struct stuComplexLineTypeUnit {
    std::int32_t type = 0;  // 2 or 3: the element carries an item, a text or a shape
    double length = 0;      // above 0 a dash, below 0 a gap, 0 a dot or the item alone
    CString text;
    std::int32_t shapeCode = 0;  // not 0: this shape of the text font instead of the text
    std::int64_t textFontId = 0;
    std::int64_t bigFontId = 0;
    double scale = 0;                   // letters are 0.8 times as high, and a shape's unit is half as long
    std::int32_t relativeRotation = 0;  // not 0: rotation is measured from the segment's direction
    double rotation = 0;
    double offsetX = 0;  // offsets turn with the item's own rotation
    double offsetY = 0;

    bool hasItem() const { return type == 2 || type == 3; }
};

// How the entity that is being built appears. Owned by the host, read by every builder operation.
struct stuDisplayParam {
    void* graphProperty = nullptr;    // a stuLineGraphProperty that lives as long as the units; it is only read
    std::uint32_t unitFlags = 0;      // a SpaceData::DisplayOrderClass: with 0 the entity can't be picked
    std::vector<double> dashPattern;  // above 0 a dash, below 0 a gap, 0 a dot, in document units; empty: solid
    std::vector<stuComplexLineTypeUnit> complexLineType;
    double patternLength = 0;  // the sum of all lengths, gaps included; a type too short to see is solid
    // Higher ones lie on top. Embedded documents, host-drawn units and grid marks count as one lower: leave gaps.
    std::int64_t drawOrder = 0;
    std::deque<std::int64_t> containerIds;
    bool notDisplayed = false;  // in the index alone: it can be picked and isn't drawn
};

}  // namespace Ky
