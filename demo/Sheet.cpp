/*
 * Lays out the A3 sheet in millimetres from its lower left corner. Each step picks layers with
 * draft.on() and adds lines, text and dimensions at fixed places. The two main views get their
 * geometry from the flange's own functions, whereas the dimensions' labels and many of their
 * measures are written out here, so a change of the part has to be made in both. The detail draws
 * the section again into a second display and sets that in a round viewport.
 */
#include "demo/Sheet.h"

#include <algorithm>

#include "demo/Flange.h"
#include "demo/Layers.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "kybase/KyPath.h"
#include "platform/vector.h"

namespace demo::sheet {
namespace {
constexpr auto kLatin = L"DejaVu Sans", kChinese = L"WenQuanYi Micro Hei";
constexpr Point kFace{104, 182}, kSection{262, 182};  // the middles of the flange's face in the two views
constexpr Point kDetail{342, 222};
constexpr double kDetailRadius = 30, kDetailScale = 5;

void border(Draft& draft) {
    constexpr double kLeft = 20, kMargin = 10, kField = 50, kStrip = 5;
    const Point low(kLeft, kMargin), high(kWidth - kMargin, kHeight - kMargin), centre(kWidth / 2, kHeight / 2);
    rectangle(draft.on(kHatch), {0, 0}, {kWidth, kHeight});
    wide(draft.on(kFrame), {low, {high.x, low.y}, high, {low.x, high.y}}, 0.7);
    rectangle(draft.on(kDimensions), {low.x - kStrip, low.y - kStrip}, {high.x + kStrip, high.y + kStrip});

    // Fields by which a place on the sheet is named.
    const auto field = [&](Point at, const CString& name) {
        // The point is the middle of the field, so the baseline goes down by half the capitals'
        // height of 2.5.
        text(draft.on(kDimensions), {at.x, at.y - 1.25}, name, 2.5, GraphUnitOpt::kTextMid);
    };
    // Fields are counted from the sheet's middle and cut off at the frame: the first column runs
    // from 20, not 10, to 60, the last from 360 to 410.
    for (int i = 0; i < 8; ++i) {
        const double from = std::max(low.x, centre.x + (i - 4) * kField);
        const double to = std::min(high.x, centre.x + (i - 3) * kField);
        for (const double y : {low.y - kStrip, high.y}) {
            field({(from + to) / 2, y + kStrip / 2}, KyT::Format(L"%d", i + 1));
            if (i) draft.on(kDimensions).Line(Point(from, y), Point(from, y + kStrip));
        }
    }
    // Letters go from the top down. Row A has 248.5 to 287 and the last row 10 to 48.5; the
    // dividing line is at a row's upper end, which for the first is the frame itself.
    for (int i = 0; i < 6; ++i) {
        const double from = std::max(low.y, centre.y + (2 - i) * kField);
        const double to = std::min(high.y, centre.y + (3 - i) * kField);
        for (const double x : {low.x - kStrip, high.x}) {
            field({x + kStrip / 2, (from + to) / 2}, KyT::Format(L"%c", L'A' + i));
            if (i) draft.on(kDimensions).Line(Point(x, to), Point(x + kStrip, to));
        }
    }
}

// A cut cone from the side and from its small end: views stand opposite to where one looks from.
void projectionSign(Draft& draft, Point centre) {
    const auto at = [=](double x, double y) { return centre + KtGeVector2d(x, y); };
    closed(draft.on(kNotes), {at(-9, -1.5), at(-1, -3), at(-1, 3), at(-9, 1.5)});
    for (const double radius : {1.5, 3.0}) draft.on(kNotes).circle(inSpace(at(6, 0)), radius);
    draft.on(kAxes).Line(at(-11, 0), at(11, 0));
    draft.on(kAxes).Line(at(6, -5), at(6, 5));
}

void titleBlock(Draft& draft) {
    // The block is 180 wide, and 230 + 180 = 410 is the frame's right edge. Cells are measured
    // from this corner and fill three rows, 0 to 11, 11 to 22 and 22 to 34, under the heading that
    // reaches up to 56.
    constexpr double kLeft = 230, kBottom = 10;
    const struct {
        double x, y, width, height;
        const wchar_t *caption, *value;
    } cells[] = {
        {0, 0, 60, 11, L"General tolerances  一般公差", L"ISO 2768-mK"},
        {60, 0, 60, 11, L"Surface  表面", L"Ra 3.2"},
        {120, 0, 30, 11, L"Format  图幅", L"A3"},
        {150, 0, 30, 11, L"Sheet  页", L"1 / 1"},
        {0, 11, 40, 11, L"Drawn  制图", L"A. Berg"},
        {40, 11, 40, 11, L"Checked  审核", L"李明"},
        {80, 11, 40, 11, L"Date  日期", L"2025-03-14"},
        {120, 11, 60, 11, L"Projection  投影", L""},
        {0, 22, 60, 12, L"Material  材料", L"EN-GJS-400-15"},
        {60, 22, 60, 12, L"Drawing number  图号", L"KK-1024-07"},
        {120, 22, 30, 12, L"Mass  质量", L"1.6 kg"},
        {150, 22, 30, 12, L"Scale  比例", L"1 : 1"},
    };
    const auto at = [=](double x, double y) { return Point(kLeft + x, kBottom + y); };
    for (const auto& cell : cells) {
        rectangle(draft.on(kNotes), at(cell.x, cell.y), at(cell.x + cell.width, cell.y + cell.height));
        letters(draft.on(kDimensions), at(cell.x + 1.5, cell.y + cell.height - 3.2), cell.caption, 1.8, kChinese);
        // The first character alone decides the face: ASCII goes to the Latin one, everything else
        // to the Chinese.
        if (*cell.value)
            letters(draft.on(kNotes), at(cell.x + 3, cell.y + 2), cell.value, 3.5,
                    *cell.value < 0x80 ? kLatin : kChinese);
    }
    projectionSign(draft, at(155, 16.5));
    rectangle(draft.on(kNotes), at(0, 34), at(180, 56));
    draft.on(kNotes).Line(at(60, 34), at(60, 56));
    letters(draft.on(kNotes), at(6, 44), L"KyKernel", 7, kLatin, true);
    letters(draft.on(kDimensions), at(6, 38), L"demo drawing", 3, kLatin);
    letters(draft.on(kNotes), at(66, 46), L"Bearing flange", 6, kLatin, true);
    letters(draft.on(kNotes), at(66, 37), L"轴承法兰", 5, kChinese);
}

// The elements of a line type that carries letters.
Ky::stuComplexLineTypeUnit dash(double length) {
    Ky::stuComplexLineTypeUnit element;
    element.length = length;
    return element;
}
Ky::stuComplexLineTypeUnit letter(const CString& text, double height, double gap) {
    constexpr std::int32_t kText = 2;
    // A negative length is a gap, as in the layers' dash patterns, and the letter goes into it: 5
    // mm for the S, with the letter moved 1.25 mm along and 1.2 mm down.
    Ky::stuComplexLineTypeUnit element = dash(-gap);
    element.type = kText;
    element.text = text;
    element.scale = height;
    element.relativeRotation = 1;  // it turns with the line
    element.offsetX = gap / 4;
    element.offsetY = -0.4 * height;
    return element;
}

void frontView(Draft& draft) {
    flange::drawFace(draft, kFace);
    const auto at = [](double radius, double degrees) { return polar(kFace, radius, degrees * kPi / 180); };

    // The bead of sealing compound.
    const Layer sealing{0xD9A62E, 35, {}, {dash(7), letter(L"S", 3, 5)}};
    draft.on(sealing).circle(inSpace(kFace), 35.5);

    leader(draft.on(kDimensions), {at(flange::kBoltCircle + flange::kBoltHole, 150), {48, 251}, {26, 251}},
           L"6×%%c9 H13");
    toleranceFrame(draft.on(kDimensions), {26, 259}, Characteristic::position, {L"%%c0.2", L"A"});
    // The angle is between the holes at 30 and 90 degrees. The one at 30 gets a line of its own
    // from radius 60 to 72, just past the arc at 70.
    angularDimension(draft.on(kDimensions), kFace, 70, kPi / 6, kPi / 2, L"60%%d");
    draft.on(kDimensions).Line(at(flange::kBoltCircle + 9, 30), at(72, 30));
    leader(draft.on(kDimensions), {at(flange::kBoltCircle, -125), {56, 112}, {38, 112}}, L"%%c102");

    // Where the section runs.
    for (const double side : {1, -1}) {
        const Point end(kFace.x, kFace.y + side * 82);
        draft.on(kCut).Line(end, Point(kFace.x, kFace.y + side * 74));
        draft.on(kNotes).Line(end, end + KtGeVector2d(10, 0));
        arrow(draft.on(kNotes), end + KtGeVector2d(10, 0), 0);
        // The letter is 5 high, so -7 leaves below the lower arrow the 2 mm that +2 leaves above
        // the upper.
        text(draft.on(kNotes), {end.x + 3, end.y + (side > 0 ? 2 : -7)}, L"A", 5);
    }
}

void sectionView(Draft& draft) {
    flange::drawSection(draft, kSection);
    const auto at = [](double depth, double radius) { return Point(kSection.x - depth, kSection.y + radius); };
    text(draft.on(kNotes), {kSection.x - flange::kLength / 2, 258}, L"A - A", 5, GraphUnitOpt::kTextMid);

    // The dimension line stands upright, so x alone places it and the 0 has no effect. The section
    // covers 216 to 262: 195 and 205 are left of it, 274 and 284 right.
    const auto diameter = [&](double depth, double radius, double x, const wchar_t* label) {
        dimension(draft.on(kDimensions), at(depth, -radius), at(depth, radius), kPi / 2, {x, 0}, label);
    };
    diameter(45, 31, 205, L"%%c62 H7");
    diameter(44.5, 40, 195, L"%%c80");
    diameter(1, 22.5, 274, L"%%c45");
    diameter(1, flange::kRadius, 284, L"%%c124 h9");
    datum(draft.on(kDimensions), {205, kSection.y - 31}, L"A");
    // Here y alone counts. The deeper end comes first as depth grows to the left: 46 and 27 are x
    // = 216 and 235, which are 19 apart.
    const auto length = [&](double from, double to, double radius, double y, const wchar_t* label) {
        dimension(draft.on(kDimensions), at(from, radius), at(to, radius), 0, {0, y}, label);
    };
    length(flange::kFlangeThickness, 0, -61, 110, L"14");
    length(flange::kLength, 0, -38.5, 100, L"46");
    length(flange::kLength, 27, 40, 236, L"19");
    roughness(draft.on(kDimensions), at(8, flange::kRadius), 0, L"Ra 1.6");
    draft.on(kDimensions).Lines({at(0, -50), {276, 118}, {294, 118}}, true, true);
    arrow(draft.on(kDimensions), at(0, -50), (at(0, -50) - Point(276, 118)).angle());
    toleranceFrame(draft.on(kDimensions), {294, 114.5}, Characteristic::perpendicularity, {L"0.02", L"A"});
}

// The groove of the retaining ring, in a viewport with a display of its own.
void detailView(Draft& draft) {
    const Point groove = flange::groove(kSection);
    // From the part to the enlarged view. The groove's point (220, 214) lands on the detail's
    // middle, and depth 41 is 1 mm from it and so 5 mm on the sheet.
    const auto at = [&](double depth, double radius) {
        return kDetail + (Point(kSection.x - depth, kSection.y + radius) - groove) * kDetailScale;
    };
    draft.on(kNotes).circle(inSpace(groove), kDetailRadius / kDetailScale);
    text(draft.on(kNotes), groove + KtGeVector2d(-1, 9.5), L"Z", 5);

    GraphUnitOpt& builder = draft.on({0xFFFFFF, 0, {}, {}, false});
    const KyViewData& sheet = *builder.GetViewData();
    constexpr double kMostPixels = 8000;  // its curves need not be smoother
    // As many pixels as the 60 mm of the detail take in the sheet's view now, so at 10 a
    // millimetre 600.
    const int size = static_cast<int>(std::clamp(sheet.DlongToVlong(2 * kDetailRadius), 2.0, kMostPixels));
    void* const display = KyDisplay::InitDisplay(nullptr);
    const double reach = kDetailRadius / kDetailScale;
    KyViewData& view = *KyDisplay::ViewData(display);
    view.SetViewSize(size, size, false);
    // A window of 12 mm of the part, shown 60 mm wide, makes the scale 5 : 1.
    view.ZoomW(groove.x - reach, groove.y - reach, groove.x + reach, groove.y + reach);
    view.SetIsShowWidth(sheet.IsShowWidth());
    view.SetShowWidthScale(sheet.ShowWidthScale());
    {
        // The braces end this Draft before its display goes to the viewport.
        Draft inner(display);
        flange::drawSection(inner, kSection);
    }
    KtArray<KtGePoint3d> boundary;
    // A point every 3 degrees, the last at 357, as the first isn't repeated. The chords stay
    // within about 0.01 mm of the circle.
    for (int i = 0; i < 120; ++i) boundary.append(inSpace(polar(kDetail, kDetailRadius, i * kPi / 60)));
    builder.ViewPort({kDetail.x - kDetailRadius, kDetail.y - kDetailRadius, 0},
                     {kDetail.x + kDetailRadius, kDetail.y + kDetailRadius, 0}, boundary, display, 0);

    draft.on(kNotes).circle(inSpace(kDetail), kDetailRadius);
    text(draft.on(kNotes), {kDetail.x, kDetail.y + kDetailRadius + 5}, L"Z  (5 : 1)", 5, GraphUnitOpt::kTextMid);
    // The ends are 10.75 mm apart on the sheet, while the label gives the part's 2.15.
    dimension(draft.on(kDimensions), at(43.15, 31), at(41, 31), 0, {0, kDetail.y - 16}, L"2.15");
    leader(draft.on(kDimensions), {at(42, 32.5), {kDetail.x + 34, kDetail.y + 20}, {kDetail.x + 58, kDetail.y + 20}},
           L"%%c65 H12");
}

void shadedView(Draft& draft) {
    constexpr Point kCorner{322, 76};
    constexpr double kSize = 80;
    Gdiplus::Image* image = Gdiplus::Image::FromFile(FromUtf8(SHADED_VIEW));
    const Point low = kCorner, high = kCorner + KtGeVector2d(kSize, kSize);
    draft.on(kNotes).Image(low, {low.x, high.y}, high, {high.x, low.y}, image, {});
    rectangle(draft.on(kHatch), low, high);
}

void notes(Draft& draft) {
    const wchar_t* const lines[] = {L"Edges without a dimension: 0.5 x 45%%d", L"S: sealing compound, one closed bead",
                                    L"Bearing seat ground after phosphating"};
    double y = 60;
    // y goes down before each use, so the lines stand at 52, 44 and 36.
    for (const wchar_t* line : lines) text(draft.on(kNotes), {30, y -= 8}, line, 3.5);
}
}  // namespace

void draw(Draft& draft) {
    border(draft);
    titleBlock(draft);
    shadedView(draft);
    frontView(draft);
    sectionView(draft);
    detailView(draft);
    notes(draft);
}
}  // namespace demo::sheet
