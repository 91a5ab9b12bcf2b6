// A display without a window and a builder on it. L is the document, point for point, and a pixel is 1024 units, so
// that tests can say what records hold in the numbers that they gave.
#pragma once
#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"
#include "tests/Host.h"

namespace drawing {
using Unit = SpaceData::stuGraphUnit;
using Points = std::vector<KtGePoint2d>;
// Length of the square's side in L. Tests use it as the far corner of a search and kSide / 2 as
// the middle.
constexpr double kSide = SpaceData::c_uiX2;

// "0,0 4,0 | 7,2 9,2": the runs, one after the other.
template <class Run>
std::string text(const Run* run) {
    std::ostringstream out;
    // Null gives an empty text. The bar is written only when another run follows, so a run without
    // points still shows as an empty place between two bars.
    for (; run; run = run->next) {
        for (unsigned i = 0; i < run->count; ++i) out << (i ? " " : "") << run->x[i] << ',' << run->y[i];
        if (run->next) out << " | ";
    }
    return out.str();
}

// What the record of a unit holds, in a line.
inline std::string geometry(const Unit& u) {
    using S = SpaceData;
    std::ostringstream out;
    // Takes whichever record has the four corner pairs under these names, so thick lines, images
    // and OLE units share one format.
    const auto corners = [&](const auto& r) {
        out << r.corner1X << ',' << r.corner1Y << ' ' << r.corner2X << ',' << r.corner2Y << ' ' << r.corner3X << ','
            << r.corner3Y << ' ' << r.corner4X << ',' << r.corner4Y;
    };
    const auto band = [&](const auto& r) {
        out << " centre " << r.lineX1 << ',' << r.lineY1 << ' ' << r.lineX2 << ',' << r.lineY2;
    };
    const auto points = [&](unsigned n, const auto* x, const auto* y) {
        for (unsigned i = 0; i < n; ++i) out << (i ? " " : "") << x[i] << ',' << y[i];
    };
    // Cases that consist of runs alone return the text at once; those that add something write to
    // out and leave by the common return. A kind without a case gives an empty text.
    switch (u.kind()) {
        case S::kLine: {
            // With the flag set the ys change places and the xs stay: a unit that holds 10,10 and
            // 50,20 is shown as 10,20 50,10.
            const bool isReversed = u.flags & S::c_uiFlagLineReversed;
            out << u.x1 << ',' << (isReversed ? u.y2 : u.y1) << ' ' << u.x2 << ',' << (isReversed ? u.y1 : u.y2);
            break;
        }
        case S::kLines:
        case S::kDisperseArc:
        case S::kDisperseCircle:
        case S::kDisperseEllipse:
            // Four kinds are read through one record type, which needs their records to keep the
            // runs where stuLinesPropery has them.
            return text(u.record<S::stuLinesPropery>().runs);
        case S::kPatternFill:
            return text(u.record<S::stuPatternFillPropery>().lines);
        case S::kDashedLine:
            out << text(u.record<S::stuDashedLinePropery>().dashes);
            // Strokes are optional: a unit without them shows its dashes and no "with".
            if (const auto* strokes = u.record<S::stuDashedLinePropery>().strokes) out << " with " << text(strokes);
            break;
        case S::kShxText:
            return text(u.record<S::stuShxTextPropery>().strokes);
        case S::kShxTextEx:
            return text(u.record<S::stuShxTextProperyEx>().strokes);
        case S::kTrueTypeFill:
            return text(u.record<S::stuTrueTypePropery>().contours);
        case S::kQuarteredDisperseCircle:
        case S::kQuarteredDisperseEllipse: {
            const auto& r = u.record<S::stuQuarteredDisperseCirclePropery>();
            out << r.centerX << ',' << r.centerY << " + ";
            // Shown as the record has them, as offsets that are not added to the centre.
            points(r.count, r.dx, r.dy);
            break;
        }
        case S::kThickLine:
            out << "width " << u.record<S::stuThickLinePropery>().width;
            break;
        case S::kThickLines:
            out << text(u.record<S::stuThickLinesPropery>().runs) << " width "
                << u.record<S::stuThickLinesPropery>().width;
            break;
        case S::kThicksLine:
            corners(u.record<S::stuThicksLinePropery>());
            break;
        case S::kSolidFill: {
            const auto& r = u.record<S::stuSolidFillPropery>();
            // A triangle with a hole reads "loop 0,0 9,0 9,9; hole 5,1 8,1 8,4; " and then the
            // three numbers. A loop that isn't wholly in space has " leaves" before its semicolon.
            for (const auto* l = r.loops; l; l = l->next) {
                out << (l->loopValue ? "hole " : "loop ");
                points(l->count, l->x, l->y);
                out << (l->inSpace ? "; " : " leaves; ");
            }
            // A stream writes a field of a character type as a character; int{} makes it a number,
            // and the braces refuse to compile for a type that int might not hold.
            out << int{r.useBackground} << ' ' << int{r.alpha} << ' ' << int{r.outline};
            break;
        }
        case S::kPlLineFill: {
            const auto& r = u.record<S::stuPlLineFillPropery>();
            points(r.count, r.x, r.y);
            band(r);
            out << " width " << r.width;
            break;
        }
        case S::kPlDashedLineFill: {
            const auto& r = u.record<S::stuPlDashedLineFillPropery>();
            // The pieces have points and a centre line of their own but share the width, which is
            // therefore written once after the last.
            for (const auto* p = r.pieces; p; p = p->next) {
                points(p->count, p->x, p->y);
                band(*p);
                out << "; ";
            }
            out << "width " << r.width;
            break;
        }
        case S::kPlArcFill: {
            const auto& r = u.record<S::stuPlArcFillPropery>();
            points(r.count, r.x, r.y);
            out << (r.inSpace ? "" : " leaves") << " width " << r.width << " arc " << text(r.centreArc->runs);
            break;
        }
        case S::kSelectLine: {
            const auto& r = u.record<S::stuSelectLinePropery>();
            out << r.x1 << ',' << r.y1 << ' ' << r.x2 << ',' << r.y2;
            break;
        }
        // std::hex stays in force on the stream, so the size has to be written before it and the
        // colour last.
        case S::kPermanentGrid:
            out << u.record<S::stuPermanentGridPropery>().gridSize << " in " << std::hex
                << u.record<S::stuPermanentGridPropery>().colour;
            break;
        case S::kOwnerDraw: {
            const auto& r = u.record<S::stuOwnerDrawPropery>();
            out << r.x << ',' << r.y << ' ' << int{r.ownerFlag1} << int{r.ownerFlag2};
            break;
        }
        case S::kImage: {
            const auto& r = u.record<S::stuImagePropery>();
            corners(r);
            // The comma operator keeps both writes under the one condition; without a clip the
            // text ends with the corners.
            if (r.clipCount) out << " clip ", points(r.clipCount, r.clipX, r.clipY);
            break;
        }
        case S::kOle:
            corners(u.record<S::stuOlePropery>());
            break;
        case S::kViewPort: {
            const auto& r = u.record<S::stuViewPortPropery>();
            out << r.minX << ',' << r.minY << ' ' << r.maxX << ',' << r.maxY << " value " << r.viewValue;
            if (r.boundaryCount) out << " boundary ", points(r.boundaryCount, r.boundaryX, r.boundaryY);
            break;
        }
        default:
            break;
    }
    return out.str();
}

struct Drawing {
    explicit Drawing(bool toIndex = true) : builder(display, toIndex) {
        // A test that needs another zoom or origin changes the same view data afterwards, before
        // it draws.
        KyViewData& view = *builder.GetViewData();
        view.SetDxy1(0, 0);
        view.SetDscale(1);
        view.SetVscale(1.0 / 1024);
        // look points into this object, and the builder gets the address of look, so both have to
        // stay where they are while units are built.
        look.graphProperty = &property;
        look.unitFlags = SpaceData::kUnderneath;
        begin(1);
    }
    // A copy would release the same display a second time, and its look would still point at the
    // property of the first object.
    Drawing(const Drawing&) = delete;
    ~Drawing() { KyDisplay::Release(display); }

    void begin(std::int64_t entity) {
        // The order counts: after ReInitOpt the builder has no display parameters and builds
        // nothing until it gets them again.
        builder.ReInitOpt(entity);
        builder.SetDisplayParam(&look);
    }
    void setPattern(std::vector<double> pattern) {
        look.dashPattern = std::move(pattern);
        look.patternLength = 0;
        // Gaps are negative lengths and count by their size: {3072, -2048} gives a pattern length
        // of 5120. A plain sum would give 1024.
        for (const double l : look.dashPattern) look.patternLength += std::fabs(l);
    }

    // The last unit, and its record.
    const Unit* unit() const { return builder.GetLastGraphUnitData(); }
    // The caller has to name the type that belongs to the unit's kind, and there must be a unit:
    // unit() is null right after begin().
    template <class Record>
    const Record& record() const {
        return unit()->template record<Record>();
    }

private:
    static void* newDisplay() {
        // A static local is initialised once, so the kernel starts with the first Drawing of the
        // process and later ones only get a display of their own. The comma expression is there to
        // give the static a value.
        static const bool isStarted = (Ky::InitKernel(new host::Kernel), true);
        (void)isStarted;
        return KyDisplay::InitDisplay(nullptr);
    }

public:
    Ky::stuLineGraphProperty property;
    Ky::stuDisplayParam look;
    // Members are initialised in the order of their declaration, and the builder's constructor
    // takes the display, so this must stay above it.
    void* const display = newDisplay();
    GraphUnitOpt builder;
};
}  // namespace drawing
