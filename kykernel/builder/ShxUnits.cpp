// Text in stroke fonts: one unit for a line of text, or the strokes that a line type carries.
#include "inc/KyKernel.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyBase.h"
#include "kyge/KtGeCurve2d.h"
#include "kykernel/builder/Paths.h"
#include "kykernel/builder/Runs.h"

using Stroke = KyShxFile::stuShxPline;

namespace {
// The fields are filled by position, with `start` as the sixth for line types, so their order must
// stay. ShxText and ShxTextEx leave `start` and `placement` to ComputeText, which needs the width
// first.
struct ShxLine {
    CStringA text;  // as KyShxFilesManage takes it
    std::int64_t textFont, bigFont;
    double height, widthFactor;
    KtGePoint2d start{};         // of the base line, before the placement
    KtGeMatrix2d placement{};    // to the document
    bool hasTransforms = false;  // some codes of the line-type text font scale and shift what follows them

    // Takes a letter's own units to the document: scaled first, then moved to the pen, then
    // placed. With a pen at (10, 0) and both scales 0.5, the point (2, 3) comes to (11, 1.5)
    // before the placement.
    KtGeMatrix2d glyphMatrix(const KtGePoint2d& pen, double xScale, double yScale) const {
        return placement * KtGeMatrix2d().setCoordSystem(pen, {xScale, 0}, {0, yScale});
    }
    // Without the blank after the last letter.
    double width() const {
        return Ky::ShxFilesManager().ComputeShxTextWidth(text, textFont, bigFont, height, widthFactor, true);
    }
    // The width is handed in because the callers have already measured it for ComputeText. Each
    // corner is placed by itself, since a turned line of text no longer has its sides along the
    // axes.
    UnitPlace box(const KyViewData& view, double width) const {
        const KtGeVector2d up(0, height), along(width, 0);
        Corners corners{start, start + up, start + up + along, start + along};
        for (KtGePoint2d& corner : corners) corner.transformBy(placement);
        return boxRound(toLogic(view, corners));
    }
};

// Calls draw(stroke, matrix) for each stroke of the text, with the matrix that takes its points to the document.
template <class Draw>
void eachStroke(const ShxLine& line, Draw draw) {
    using Fonts = KyShxFilesManage;
    Fonts& fonts = Ky::ShxFilesManager();
    double width = 0, height = 0, realWidth = 0;
    int size = 0, code = 0;
    Fonts::CharType type;
    const Stroke* strokes;
    const char* at = line.text;
    // Reads the code at `at` and sets the variables above by reference. `size` is what the loop
    // then adds to `at`, even after a `continue`.
    const auto next = [&] {
        return fonts.GetData(line.textFont, line.bigFont, at, width, height, size, type, strokes, realWidth, &code);
    };
    KtGePoint2d pen = line.start;
    KtGeMatrix2d transform;
    bool isUnderlined = false, isOverlined = false;
    for (; next(); at += size) {
        // Each new matrix goes on the left, so it acts after the earlier ones, and their product
        // lasts to the end of the line. This stands before the switches are sorted out, so their
        // codes count as well.
        if (line.hasTransforms)
            transform = fonts.GetMat(line.textFont, line.bigFont, static_cast<unsigned short>(code)) * transform;
        // A switch flips its state and any other code leaves it alone. The switches themselves
        // draw nothing and don't move the pen.
        isUnderlined ^= type == Fonts::kUnderlineSwitch;
        isOverlined ^= type == Fonts::kOverlineSwitch;
        if (type == Fonts::kUnderlineSwitch || type == Fonts::kOverlineSwitch) continue;
        KY_ASSERT(height != 0);
        // The height is a divisor below. A letter without one is passed over and takes up no room.
        if (height == 0) continue;

        // A letter of 20 units in a line of height 5 has a yScale of 0.25. With a width factor of
        // 0.8 its xScale is 0.2, and a width of 15 units moves the pen by 3.
        const double yScale = line.height / height, xScale = yScale * line.widthFactor;
        const KtGeMatrix2d matrix = line.glyphMatrix(pen, xScale, yScale) * transform;
        for (; strokes; strokes = strokes->next) draw(*strokes, matrix);
        // The rule is a stroke in the letter's own units, as wide as the pen's step, so the rules
        // of neighbouring letters meet. Its points live in local arrays: `draw` must use them at
        // once and keep no pointer to them.
        const auto drawRule = [&](double y) {
            double x[]{0, width}, ys[]{y * height, y * height};
            Stroke rule;
            rule.count = 2;
            rule.x = x;
            rule.y = ys;
            draw(rule, matrix);
        };
        // For a line of height 5 this is 1 below the base line, and the overline is 1 above the
        // top.
        if (isUnderlined) drawRule(-0.2);
        if (isOverlined) drawRule(1.2);
        // The pen runs along x before the placement, which alone turns or slants the line.
        pen.x += xScale * width;
    }
}

// Hands on the points of a stroke, in the document. An arc's stroke holds only its ends: the points between them are
// made here, as close to each other as the view needs.
template <class To>
void eachPoint(const GraphUnitOpt& builder, const Stroke& stroke, const KtGeMatrix2d& matrix, To to) {
    const auto place = [&](const KtGePoint2d& p) { to(matrix * p); };
    if (stroke.isArc) {
        const int viewRadius = builder.CalcDisperseViewRadius(stroke.radius * matrix.scale());
        // The arc is made in the letter's units and each point is placed afterwards, so unequal
        // scales give a proper elliptic curve. Only the chord's degrees are set: `parts` stays 1,
        // and the points between the ends come from the tables.
        ArcPath arc{
            {stroke.centerX, stroke.centerY}, stroke.radius, stroke.startAngle, stroke.endAngle, {chordOf(viewRadius)}};
        // ArcPath expects both angles within one turn and asserts it.
        KyT::NormalizerAng(&arc.start, &arc.end);
        arc(place);
    } else {
        for (unsigned i = 0; i < stroke.count; ++i) place({stroke.x[i], stroke.y[i]});
    }
}

// Gives a function for eachStroke that adds the part of each stroke that lies in the square.
auto addTo(Polylines& runs, const GraphUnitOpt& builder) {
    // Both arguments are held by reference and must outlive the function returned.
    return [&](const Stroke& stroke, const KtGeMatrix2d& matrix) {
        eachPoint(builder, stroke, matrix, [&](const KtGePoint2d& p) { runs(toLogic(*builder.GetViewData(), p)); });
        // Without this the last point of a stroke would be joined to the first of the next one.
        runs.end();
    };
}

// Writes the arc in document coordinates and always counter-clockwise, even if the matrix mirrors
// it. A clockwise arc with its reference at 180 degrees that runs from 0 to 90 is written as 90 to
// 180: its ends change places.
void setArc(SpaceData::stuShxTextProperyUnitEx& record, const Stroke& stroke, const KtGeMatrix2d& matrix) {
    KtGeCircArc2d arc({stroke.centerX, stroke.centerY}, stroke.radius, stroke.startAngle, stroke.endAngle);
    arc.transformBy(matrix);
    // The arc's angles count from this direction, which the transformation may have turned, so it
    // is read afterwards.
    const double reference = arc.refVec().angle();
    record.isArc = 1;
    record.centerX = arc.center().x;
    record.centerY = arc.center().y;
    record.radius = arc.radius();
    record.startAngle = arc.isClockWise() ? reference - arc.endAng() : reference + arc.startAng();
    record.endAngle = arc.isClockWise() ? reference - arc.startAng() : reference + arc.endAng();
}
}  // namespace

void GraphUnitOpt::ShxText(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal, TextVertMode vertical,
                           std::int64_t textFont, std::int64_t bigFont, double height, double rotation,
                           double widthFactor, double oblique, bool upsideDown, bool backward, bool flag,
                           const KtGeMatrix2d* matrix) {
    // Blanks at the ends would shift the middle of centred text. They go before the test for empty
    // text, so that centred text of blanks alone makes no unit.
    if (horizontal == kTextCenter) text.Trim(L' ');
    if (text.IsEmpty()) return;
    ShxLine line{KyShxFilesManage::ProcUnicode(text, 0), textFont, bigFont, height, widthFactor};
    line.hasTransforms = true;
    const double width = line.width();
    ComputeText(insertion, width, horizontal, vertical, height, rotation, oblique, upsideDown, backward, flag, matrix,
                line.start, line.placement);
    emit(line.box(*view_, width), [&](Unit* unit, void* property) {
        Polylines runs;
        eachStroke(line, addTo(runs, *this));
        Chain<Run> strokes = runs.take();
        // When no stroke lies in the square, the unit is left without a record.
        if (strokes.isEmpty()) return;
        const SpaceData::stuShxTextPropery record{nullptr, strokes.first()};
        // The record takes the strokes over. If memory is short it is null, and `strokes` frees
        // them at the end of the scope.
        SpaceData::BulidShxText(unit, property, newRecord(record, strokes));
    });
}

void GraphUnitOpt::ShxTextEx(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal, TextVertMode vertical,
                             std::int64_t textFont, std::int64_t bigFont, double height, double rotation,
                             double widthFactor, double oblique, bool upsideDown, bool backward, bool flag,
                             const KtGeMatrix2d* matrix) {
    if (text.IsEmpty()) return;
    // Only equal scales keep an arc circular, as the record's centre and radius require. A factor
    // that is nearly 1 is made exactly 1, so that both scales agree.
    const bool keepsArcs = KyT::IsEqual(widthFactor, 1);
    if (keepsArcs) widthFactor = 1;
    ShxLine line{KyShxFilesManage::ProcUnicode(text, 0), textFont, bigFont, height, widthFactor};
    const double width = line.width();
    ComputeText(insertion, width, horizontal, vertical, height, rotation, oblique, upsideDown, backward, flag, matrix,
                line.start, line.placement);
    emit(line.box(*view_, width), [&](Unit* unit, void* property) {
        using Part = SpaceData::stuShxTextProperyUnitEx;
        Chain<Part> strokes;
        eachStroke(line, [&](const Stroke& stroke, const KtGeMatrix2d& toDocument) {
            std::vector<KtGePoint2d> points;
            // Unlike in ShxText, the points stay in document coordinates and aren't cut at the
            // square.
            eachPoint(*this, stroke, toDocument, [&](const KtGePoint2d& p) { points.push_back(p); });
            if (points.size() < 2) return;
            Part part{};
            part.radius = 1;
            if (keepsArcs && stroke.isArc) {
                // The angles describe the curve, so only the two ends stay: of ten points the
                // middle eight go. ArcPath gives both ends in any case, so the range is valid, if
                // perhaps empty.
                points.erase(points.begin() + 1, points.end() - 1);
                setArc(part, stroke, toDocument);
            }
            // If memory is short for one stroke, null is appended, which adds nothing, and the
            // others are still kept.
            strokes.append(pooled::newRecord(part, points.size(), [&](std::size_t i) { return points[i]; }));
        });
        if (strokes.isEmpty()) return;
        const SpaceData::stuShxTextProperyEx record{nullptr, strokes.first()};
        SpaceData::BulidShxTextEx(unit, property, newRecord(record, strokes));
    });
}

// Gives the first of the linked runs, which the caller then owns, or null when there is nothing to
// draw in the square. A shape code other than 0 takes precedence over the text.
SpaceData::stuShxTextProperyUnit* GraphUnitOpt::CreateComplexDashedLineText(const KtGePoint2d& anchor, CString text,
                                                                            std::int64_t textFont, std::int64_t bigFont,
                                                                            double scale, double rotation,
                                                                            double widthFactor, double offsetX,
                                                                            double offsetY, int shapeCode) const {
    constexpr double kTextShare = 0.8, kShapeUnit = 0.5;  // at scale 1: a letter's height, and one unit of a shape
    if (text.IsEmpty() && shapeCode == 0) return nullptr;
    ShxLine line{KyShxFilesManage::ProcUnicode(text, 0), textFont, bigFont, kTextShare * scale, widthFactor, anchor};
    // The offset is applied first and then turned with the text round the anchor: with a rotation
    // of 90 degrees, an offset of (1, 0) ends up at (0, 1) from it.
    line.placement = KtGeMatrix2d::rotation(rotation, anchor) * KtGeMatrix2d::translation({offsetX, offsetY});
    Polylines runs;
    const auto draw = addTo(runs, *this);
    if (shapeCode == 0) {
        eachStroke(line, draw);
    } else {
        double width = 0, height = 0, realWidth = 0;
        KyShxFilesManage::CharType type;
        const Stroke* strokes;
        Ky::ShxFilesManager().GetData(textFont, bigFont, static_cast<unsigned short>(shapeCode), width, height, type,
                                      strokes, realWidth, false);
        // A shape is scaled by a fixed share of `scale` for each of its units, not by its height
        // as letters are.
        const KtGeMatrix2d matrix = line.glyphMatrix(anchor, kShapeUnit * scale * widthFactor, kShapeUnit * scale);
        for (; strokes; strokes = strokes->next) draw(*strokes, matrix);
    }
    // The first `take` ends the last run and hands out the chain, the second releases the runs
    // from it. Otherwise the temporary chain would free them on return.
    return runs.take().take();
}

SpaceData::stuShxTextProperyUnit* GraphUnitOpt::CreateComplexDashedLineText(const Ky::stuComplexLineTypeUnit& element,
                                                                            const KtGePoint2d& anchor,
                                                                            double lineAngle) const {
    // The element's own angle counts from the line if it is relative: 0.5 on a line at 1.0 gives
    // 1.5.
    return CreateComplexDashedLineText(anchor, element.text, element.textFontId, element.bigFontId, element.scale,
                                       element.rotation + (element.relativeRotation ? lineAngle : 0), 1.0,
                                       element.offsetX, element.offsetY, element.shapeCode);
}
