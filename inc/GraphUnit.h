// A graph unit and the records of what it draws: the builder makes them, SpaceData files them, its queries find them
// and the drawing routine draws them. The host reads them directly. All are named through SpaceData.
//
// L: the view's logic coordinates, in which records hold their geometry; the index square runs from 0 to 2^30. Virtual
// in a name means highlighted.
#pragma once
#include <cstdint>

#include "platform/types.h"

class CDC;
class COleClientItem;
class COleDocument;
namespace Gdiplus {
class Image;
}

struct GraphUnitRecords {
    // ---- A unit ----------------------------------------------------------------------------------------------------

    enum GraphUnitKind : unsigned {
        kLine = 0x200,
        kShxText = 0x300,
        kCircle = 0x600,
        kDisperseCircle = 0x700,
        kQuarteredDisperseCircle = 0x800,
        kArc = 0x900,
        kDisperseArc = 0xA00,
        kEllipse = 0xB00,
        kDisperseEllipse = 0xC00,
        kQuarteredDisperseEllipse = 0xD00,
        kThickLine = 0xE00,
        kThickLines = 0xF00,
        kLines = 0x1000,
        kThicksLine = 0x1100,
        kSolidFill = 0x1400,
        kDashedLine = 0x1500,
        kPatternFill = 0x1600,
        kPlLineFill = 0x1700,
        kPlDashedLineFill = 0x1800,
        kPlArcFill = 0x1900,
        kPlDashedArcFill = 0x2000,
        kTrueTypeFill = 0x2100,
        kImage = 0x2200,
        kViewPort = 0x2300,
        kShxTextEx = 0x2400,
        kPermanentGrid = 0x2500,
        kOwnerDraw = 0x2600,
        kOle = 0x2700,
        kSelectLine = 0x2800,
    };

    // The classes are drawn one after the other, and the draw order holds within each. Within one draw order solid
    // fills lie below the rest, and what was built last lies on top.
    enum DisplayOrderClass : unsigned {
        kBackground = 0,        // never selected or picked, without a draw order, left out in print set-up
        kUnderneath = 0x10000,  // viewports lie here
        kOrdinary = 0x20000,    // fills and images lie here, whatever the entity asks for
        kInFront = 0x30000,
    };

    // Bits of stuGraphUnit::flags.
    static constexpr unsigned c_uiFlagPublicLink = 0x08;    // filed in public slots
    static constexpr unsigned c_uiFlagLineReversed = 0x10;  // the segment runs from (x1, y2) to (x2, y1)
    static constexpr unsigned c_uiFlagLineClipped = 0x20;   // an end lay outside the index square
    static constexpr unsigned c_uiFlagVirtual = 0x40;       // highlighted, by SetEntityDisplayDataVirtualFalg alone
    static constexpr unsigned c_uiFlagNoDisplay = 0x80;     // drawn only when highlighted, but picked and selected
    static constexpr unsigned c_uiKindMask = 0xFF00;
    static constexpr unsigned c_uiDisplayOrderMask = 0x30000;  // a DisplayOrderClass
    static constexpr unsigned c_uiReachMask = 0xFC0000;        // counts the bits of reach() in steps of c_uiOneReachBit
    static constexpr unsigned c_uiOneReachBit = 0x40000;
    static constexpr unsigned c_uiRetFlagMask = 0xFF000000;  // the stamp of the last query that handled the unit

    // What it takes to draw a unit.
    struct stuGraphUnitHead {
        void* property;                // the record of the unit's kind; of a kLine the graphic property itself
        std::uint32_t x1, y1, x2, y2;  // the box, clamped to the index square
        std::uint32_t extent;          // the box's larger side
        std::uint32_t flags;

        GraphUnitKind kind() const { return static_cast<GraphUnitKind>(flags & c_uiKindMask); }
        template <class Record>
        const Record& record() const {
            return *static_cast<const Record*>(property);
        }
        // How far at most it paints beyond the box: the tails of letters, the texts of a line type, and what stays
        // upright while the view is turned.
        std::uint32_t reach() const { return (1u << (flags & c_uiReachMask) / c_uiOneReachBit) - 1; }
        // Within one draw order, does it lie below the rest? So it is drawn, and so clicks find it.
        bool liesBelow() const { return kind() == kSolidFill; }
        // Is it painted along its points alone, with a pen?
        bool isStroked() const {
            switch (kind()) {
                case kLine:
                case kLines:
                case kDashedLine:
                case kDisperseArc:
                case kDisperseCircle:
                case kDisperseEllipse:
                case kQuarteredDisperseCircle:
                case kQuarteredDisperseEllipse:
                    return true;
                default:
                    return false;
            }
        }
        // Every record begins with it. Null when there is no record.
        void* graphProperty() const { return property && kind() != kLine ? *static_cast<void**>(property) : property; }
    };
    struct stuGraphUnit : stuGraphUnitHead {
        std::uint32_t slotIndex;   // of a pooled unit: its place in its block of 32
        std::uint32_t stampRound;  // counts how often the stamps have started again
        std::int64_t exdata;       // the caller's value, an entity id
        stuGraphUnit* prev;        // of the same entity; of a free slot: the next free one
        stuGraphUnit* next;
        void* cellLink;            // into the index; null when the unit is not filed
        stuGraphUnit* nextResult;  // of the last query that took the unit
        std::int64_t drawOrder;
        std::uint16_t idCount;
        std::uint64_t made : 44;  // counts the units of its index: a later one is drawn on top; 0 for loose ones
        // The sides of the index square beyond which it reaches, or parts of its entity lie that have no unit: 1 left,
        // 2 right, 4 below, 8 above.
        std::uint64_t outside : 4;
        std::int64_t* ids;  // the sub-entity, then the containers that hold the entity
    };
    static constexpr unsigned c_uiGraphUnitSize = 104;

    // ---- Parts of the property records -----------------------------------------------------------------------------
    // Records, parts and arrays come from MemPoolAlloc and go back with the same size. A chain ends with null.

    // An open polyline; in dashes and hatch lines the points go in pairs instead.
    struct stuPointRunUnit {
        std::uint32_t count;  // at least 2
        std::uint32_t* x;
        std::uint32_t* y;
        stuPointRunUnit* next;
    };
    using stuShxTextProperyUnit = stuPointRunUnit;
    using stuDashedLineProperyUnit = stuPointRunUnit;
    using stuLinesProperyUnit = stuPointRunUnit;
    using stuThickLinesProperyUnit = stuPointRunUnit;
    using stuDisperseCircleProperyUnit = stuPointRunUnit;
    using stuDisperseArcProperyUnit = stuPointRunUnit;
    using stuDisperseEllipseProperyUnit = stuPointRunUnit;
    using stuPatternFillLineProperyUnit = stuPointRunUnit;

    // A stroke of text in document coordinates, with the arc that it stands for.
    struct stuShxTextProperyUnitEx {
        std::uint32_t count;
        double* x;
        double* y;
        stuShxTextProperyUnitEx* next;
        std::uint8_t isArc;
        double centerX, centerY, radius, startAngle, endAngle;
    };

    // One dash of a wide polyline.
    struct stuPlDashedLineFillProperyUnit {
        std::uint32_t boxX1, boxY1, boxX2, boxY2;
        std::uint32_t count;  // the outline, at least 3
        std::uint32_t* x;
        std::uint32_t* y;
        std::uint32_t lineX1, lineY1, lineX2, lineY2;  // the centre segment, or c_uiInvalidCoordinateValue
        stuPlDashedLineFillProperyUnit* next;
    };

    // One loop of a fill.
    struct stuLoopData {
        std::uint8_t inSpace;  // its box lies inside the index square
        std::uint32_t count;
        double* x;
        double* y;
        std::uint32_t boxX1, boxY1, boxX2, boxY2;
        std::uint32_t loopValue;  // 0 outer boundary, 1 hole; other loops are not drawn
        stuLoopData* next;
    };

    // One closed contour of a character.
    struct stuTrueTypeLoopData {
        std::uint32_t count;
        double* x;
        double* y;
        std::uint8_t* types;  // 0: the point also belongs to the polygon form; 1: Bezier form only
        stuTrueTypeLoopData* next;
    };

    // ---- Property records ------------------------------------------------------------------------------------------
    // Each begins with the graphic property that the builder passes, normally an interned Ky::stuLineGraphProperty.

    struct stuShxTextPropery {
        void* graphProperty;
        stuShxTextProperyUnit* strokes;
    };
    struct stuShxTextProperyEx {
        void* graphProperty;
        stuShxTextProperyUnitEx* strokes;
    };
    struct stuLinesPropery {
        void* graphProperty;
        stuPointRunUnit* runs;
    };
    using stuDisperseCirclePropery = stuLinesPropery;
    using stuDisperseArcPropery = stuLinesPropery;
    using stuDisperseEllipsePropery = stuLinesPropery;

    // The first quarter of the outline, from 0 to 90 degrees; the others mirror it.
    struct stuQuarteredDisperseCirclePropery {
        void* graphProperty;
        std::int32_t centerX, centerY;
        std::uint32_t count;  // at least 2
        std::int32_t* dx;
        std::int32_t* dy;
    };
    using stuQuarteredDisperseEllipsePropery = stuQuarteredDisperseCirclePropery;

    struct stuThickLinePropery {
        void* graphProperty;
        double width;
    };
    struct stuThickLinesPropery {
        void* graphProperty;
        stuPointRunUnit* runs;
        double width;
    };
    struct stuThicksLinePropery {
        void* graphProperty;
        double corner1X, corner1Y, corner2X, corner2Y, corner3X, corner3Y, corner4X, corner4Y;
    };

    // One segment of a wide polyline.
    struct stuPlLineFillPropery {
        void* graphProperty;
        std::uint32_t count;  // the outline, at least 3
        std::uint32_t* x;
        std::uint32_t* y;
        std::int32_t width;
        std::uint32_t lineX1, lineY1, lineX2, lineY2;  // the centre segment, or c_uiInvalidCoordinateValue
    };
    struct stuPlDashedLineFillPropery {
        void* graphProperty;
        std::int32_t width;
        stuPlDashedLineFillProperyUnit* pieces;
        stuShxTextProperyUnit* strokes;  // shapes and texts of a complex line type, or null
    };
    struct stuPlArcFillPropery {
        void* graphProperty;
        std::uint8_t inSpace;
        double minX, minY, maxX, maxY;  // the outline's box, not clamped
        std::uint32_t count;            // the outline, at least 3
        double* x;
        double* y;
        std::int32_t width;
        stuDisperseArcPropery* centreArc;  // owned; may be null
    };
    struct stuPlDashedArcFillPropery {
        void* graphProperty;
        stuPlDashedLineFillProperyUnit* pieces;
        std::uint64_t spare;
    };

    struct stuSolidFillPropery {
        void* graphProperty;
        stuLoopData* loops;
        std::uint8_t useBackground;  // the view's background in place of the unit's colour
        std::uint8_t alpha;
        std::uint8_t outline;
    };
    struct stuPatternFillPropery {
        void* graphProperty;
        stuPatternFillLineProperyUnit* lines;  // pairs of points
    };
    struct stuDashedLinePropery {
        void* graphProperty;
        stuDashedLineProperyUnit* dashes;  // pairs of points
        stuShxTextProperyUnit* strokes;    // shapes and texts of a complex line type, or null
    };

    // One character. Corners: origin, top left, top right, bottom right of its cell.
    struct stuTrueTypePropery {
        static constexpr std::uint8_t c_inSpace = 0x01, c_upright = 0x02, c_bold = 0x04, c_underline = 0x08;

        void* graphProperty;
        double charSize;  // the larger of advance and em height, in L
        double corner1X, corner1Y, corner2X, corner2Y, corner3X, corner3Y, corner4X, corner4Y;
        stuTrueTypeLoopData* contours;
        std::uint8_t ttFlags;
        std::uint32_t charCode;
        std::int32_t fontHeight;  // the em height
        std::int32_t fontWidth;   // the advance, or fontHeight when that is not positive
        std::int32_t pitchAndFamily;
        wchar_t* faceName;  // from malloc; null for an empty name
        std::uint8_t charset;
        std::int32_t faceValue;  // what the kernel's table records for the face, -1 for nothing
    };

    struct stuImagePropery {
        void* graphProperty;
        double corner1X, corner1Y, corner2X, corner2Y, corner3X, corner3Y, corner4X, corner4Y;
        Gdiplus::Image* image;  // owned
        std::uint32_t clipCount;
        double* clipX;
        double* clipY;
    };
    struct stuViewPortPropery {
        void* graphProperty;
        std::uint32_t boundaryCount;
        double* boundaryX;
        double* boundaryY;
        double minX, minY, maxX, maxY;
        double viewValue;  // passed on to IKernel::DrawViewPort
        void* display;     // the viewport's own display handle, owned
    };
    struct stuPermanentGridPropery {
        void* graphProperty;
        std::int32_t gridSize;  // half the mark's size in pixels
        COLORREF colour;
    };
    struct stuOwnerDrawPropery {
        // In a turned view the size is that between two opposite corners. target: 1 paper, 2 a device context, plain or
        // XOR, 3 one on which units blink, 4 the view. After an answer of false a frame is drawn.
        using DrawCallback = bool (*)(CDC* dc, int middleX, int middleY, int width, int height, int pictureWidth,
                                      int pictureHeight, int target, DWORD blinkColour, void* userData);
        using FreeCallback = bool (*)(void*);

        void* graphProperty;
        double x, y;
        void* userData;
        std::uint8_t ownerFlag1;  // call the callback on device contexts too
        std::uint8_t ownerFlag2;  // draw the unit's frame
        DrawCallback drawCallback;
        FreeCallback freeCallback;
    };
    struct stuOlePropery {
        void* graphProperty;
        double corner1X, corner1Y, corner2X, corner2Y, corner3X, corner3Y, corner4X, corner4Y;
        COleDocument* document;  // owned
        COleClientItem* item;
    };
    struct stuSelectLinePropery {
        void* graphProperty;
        double x1, y1, x2, y2;  // in the builder's order
    };

    // No builder makes these kinds; hosts rely on the sizes.
    struct stuCirclePropery {
        void* graphProperty;
        std::uint64_t spare[3];
    };
    struct stuArcPropery {
        void* graphProperty;
        std::uint64_t spare[6];
    };
    struct stuEllipsePropery {
        void* graphProperty;
        std::uint64_t spare[5];
    };

    // ---- Exported sizes and limits ---------------------------------------------------------------------------------

    static constexpr unsigned c_uiShxTextProperySize = 16;
    static constexpr unsigned c_uiCircleProperySize = 32;
    static constexpr unsigned c_uiDisperseCircleProperySize = 16;
    static constexpr unsigned c_uiQuarteredDisperseCircleProperySize = 40;
    static constexpr unsigned c_uiArcProperySize = 56;
    static constexpr unsigned c_uiDisperseArcProperySize = 16;
    static constexpr unsigned c_uiEllipseProperySize = 48;
    static constexpr unsigned c_uiDisperseEllipseProperySize = 16;
    static constexpr unsigned c_uiQuarteredDisperseEllipseProperySize = 40;
    static constexpr unsigned c_uiThickLineProperySize = 16;
    static constexpr unsigned c_uiThickLinesProperySize = 24;
    static constexpr unsigned c_uiLinesProperySize = 16;
    static constexpr unsigned c_uiThicksLineProperySize = 72;
    static constexpr unsigned c_uiSolidFillProperySize = 24;
    static constexpr unsigned c_uiDashedLineProperySize = 24;
    static constexpr unsigned c_uiPatternFillProperySize = 16;
    static constexpr unsigned c_uiPlLineFillProperySize = 56;
    static constexpr unsigned c_uiPlDashedLineFillProperySize = 32;
    static constexpr unsigned c_uiPlArcFillProperySize = 88;
    static constexpr unsigned c_uiPlDashedArcFillProperySize = 24;
    static constexpr unsigned c_uiTrueTypeProperySize = 128;
    static constexpr unsigned c_uiImageProperySize = 104;
    static constexpr unsigned c_uiViewPortProperySize = 80;
    static constexpr unsigned c_uiShxTextProperyExSize = 16;
    static constexpr unsigned c_uiPermanentGridProperySize = 16;
    static constexpr unsigned c_uiOwnerDrawProperySize = 56;
    static constexpr unsigned c_uiOleProperySize = 88;
    static constexpr unsigned c_uiSelectLineProperySize = 40;

    static constexpr unsigned c_uiShxTextProperyUnitSize = 32;
    static constexpr unsigned c_uiDashedLineProperyUnitSize = 32;
    static constexpr unsigned c_uiDisperseCircleProperyUnitSize = 32;
    static constexpr unsigned c_uiDisperseArcProperyUnitSize = 32;
    static constexpr unsigned c_uiDisperseEllipseProperyUnitSize = 32;
    static constexpr unsigned c_uiThickLinesProperyUnitSize = 32;
    static constexpr unsigned c_uiLinesProperyUnitSize = 32;
    static constexpr unsigned c_uiPatternFillLineProperyUnitSize = 32;
    static constexpr unsigned c_uiShxTextProperyUnitExSize = 80;
    static constexpr unsigned c_uiPlDashedLineFillProperyUnitSize = 64;
    static constexpr unsigned c_uiPlDashedArcFillProperyUnitSize = 88;
    static constexpr unsigned c_uiLoopDataSize = 56;
    static constexpr unsigned c_uiTrueTypeLoopDataSize = 40;
    static constexpr unsigned c_uiUnIntSize = 4;
    static constexpr unsigned c_uiDoubleSize = 8;
    static constexpr unsigned c_uiTypeFlagSize = 16;

    static constexpr unsigned c_uiX1 = 0, c_uiY1 = 0;  // the index square
    static constexpr unsigned c_uiX2 = 0x40000000, c_uiY2 = 0x40000000;
    static constexpr unsigned c_uiSpaceByteNum = 27;                    // the root space's cells are 2^27 wide
    static constexpr unsigned c_uiInvalid = 0xFFFFFFFF;                 // the outputs of a rejected clip
    static constexpr unsigned c_uiInvalidCoordinateValue = 0x40000002;  // a centre segment outside the square
    static constexpr unsigned c_uiRetFlagMinCount = 0x01000000;
    static constexpr unsigned c_uiRetFlagMaxConnt = 0xFF000000;
    static constexpr unsigned c_uiRetFlagIncreaseValue = 0x01000000;

    // Of the index's own records, as hosts know them; the index does not depend on them.
    static constexpr unsigned c_uiDataSize = 3360;
    static constexpr unsigned GraphUnitTostuDataSize = 32;
    static constexpr unsigned c_uiSearchSpaceUnitSize = 1576;
    static constexpr unsigned c_uiSearchPaneSize = 24;
    static constexpr unsigned c_uiPrivateSize = 544;
    static constexpr unsigned c_uiPriUnitSize = 16;
    static constexpr unsigned PriUnitToPrivateDataSize = 32;
    static constexpr unsigned c_uiPublicSize = 832;
    static constexpr unsigned c_uiPubUnitSize = 24;
    static constexpr unsigned PubUnitToPublicDataSize = 64;
    static constexpr unsigned c_uiDiGuiSize = 48;
};

static_assert(sizeof(GraphUnitRecords::stuGraphUnit) == GraphUnitRecords::c_uiGraphUnitSize);
static_assert(sizeof(GraphUnitRecords::stuPointRunUnit) == GraphUnitRecords::c_uiLinesProperyUnitSize);
static_assert(sizeof(GraphUnitRecords::stuShxTextProperyUnitEx) == GraphUnitRecords::c_uiShxTextProperyUnitExSize);
static_assert(sizeof(GraphUnitRecords::stuPlDashedLineFillProperyUnit) ==
              GraphUnitRecords::c_uiPlDashedLineFillProperyUnitSize);
static_assert(sizeof(GraphUnitRecords::stuLoopData) == GraphUnitRecords::c_uiLoopDataSize);
static_assert(sizeof(GraphUnitRecords::stuTrueTypeLoopData) == GraphUnitRecords::c_uiTrueTypeLoopDataSize);
static_assert(sizeof(GraphUnitRecords::stuShxTextPropery) == GraphUnitRecords::c_uiShxTextProperySize);
static_assert(sizeof(GraphUnitRecords::stuShxTextProperyEx) == GraphUnitRecords::c_uiShxTextProperyExSize);
static_assert(sizeof(GraphUnitRecords::stuLinesPropery) == GraphUnitRecords::c_uiLinesProperySize);
static_assert(sizeof(GraphUnitRecords::stuQuarteredDisperseCirclePropery) ==
              GraphUnitRecords::c_uiQuarteredDisperseCircleProperySize);
static_assert(sizeof(GraphUnitRecords::stuThickLinePropery) == GraphUnitRecords::c_uiThickLineProperySize);
static_assert(sizeof(GraphUnitRecords::stuThickLinesPropery) == GraphUnitRecords::c_uiThickLinesProperySize);
static_assert(sizeof(GraphUnitRecords::stuThicksLinePropery) == GraphUnitRecords::c_uiThicksLineProperySize);
static_assert(sizeof(GraphUnitRecords::stuPlLineFillPropery) == GraphUnitRecords::c_uiPlLineFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuPlDashedLineFillPropery) ==
              GraphUnitRecords::c_uiPlDashedLineFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuPlArcFillPropery) == GraphUnitRecords::c_uiPlArcFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuPlDashedArcFillPropery) == GraphUnitRecords::c_uiPlDashedArcFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuSolidFillPropery) == GraphUnitRecords::c_uiSolidFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuPatternFillPropery) == GraphUnitRecords::c_uiPatternFillProperySize);
static_assert(sizeof(GraphUnitRecords::stuDashedLinePropery) == GraphUnitRecords::c_uiDashedLineProperySize);
static_assert(sizeof(GraphUnitRecords::stuTrueTypePropery) == GraphUnitRecords::c_uiTrueTypeProperySize);
static_assert(sizeof(GraphUnitRecords::stuImagePropery) == GraphUnitRecords::c_uiImageProperySize);
static_assert(sizeof(GraphUnitRecords::stuViewPortPropery) == GraphUnitRecords::c_uiViewPortProperySize);
static_assert(sizeof(GraphUnitRecords::stuPermanentGridPropery) == GraphUnitRecords::c_uiPermanentGridProperySize);
static_assert(sizeof(GraphUnitRecords::stuOwnerDrawPropery) == GraphUnitRecords::c_uiOwnerDrawProperySize);
static_assert(sizeof(GraphUnitRecords::stuOlePropery) == GraphUnitRecords::c_uiOleProperySize);
static_assert(sizeof(GraphUnitRecords::stuSelectLinePropery) == GraphUnitRecords::c_uiSelectLineProperySize);
static_assert(sizeof(GraphUnitRecords::stuCirclePropery) == GraphUnitRecords::c_uiCircleProperySize);
static_assert(sizeof(GraphUnitRecords::stuArcPropery) == GraphUnitRecords::c_uiArcProperySize);
static_assert(sizeof(GraphUnitRecords::stuEllipsePropery) == GraphUnitRecords::c_uiEllipseProperySize);
