// All forms of the drawing routine on one scene that holds every kind of unit. Set FORMS_PNG to a path to look at them
// side by side.
#include <gmock/gmock.h>

#include <functional>
#include <set>

#include "inc/DebugDrawCount.h"
#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/Picture.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;

// Deriving from GraphUnitDraw lets the table below call its drawing methods by name. A test picks
// a form, sets the view's background for it, builds a new Forms from chains and view, and passes
// that to draw with a sheet.
struct Forms : GraphUnitDraw {
    using GraphUnitDraw::GraphUnitDraw;
    // The kind decides what a form's pixels are compared with: kPlain must match the first form
    // exactly, highlights must be a part of it, and kContext nearly equal. Strips, smooth and
    // print are checked only for leaving the records alone.
    enum Kind { kPlain, kStrips, kSmooth, kHighlight, kHighlightOnWhite, kContext, kPrint };
    struct Form {
        const char* name;
        Kind kind;
        std::function<void(Forms&, KyDIBSectionDC&)> draw;

        COLORREF background() const { return kind == kHighlightOnWhite ? 0xFFFFFF : 0x202020; }
    };
    // Order counts: front() is the reference for pixels, and a form's index is also that of its
    // sheet when the picture is saved.
    static const std::vector<Form> all;
    // Returns copies in the order of the table, so a reference to front() of an unnamed result
    // lasts only for that expression.
    static std::vector<Form> of(std::initializer_list<Kind> kinds) {
        std::vector<Form> forms;
        std::ranges::copy_if(all, std::back_inserter(forms),
                             [&](const Form& form) { return std::ranges::count(kinds, form.kind) != 0; });
        return forms;
    }

    void onQuality(KyDIBSectionDC& sheet, bool showWidths) {
        KyHighQualityDrawCDC target(&sheet, sheet.Width(), sheet.Height());
        showWidths ? DrawNormalHightQualityShowWidth(&target) : DrawNormalHightQuality(&target);
    }
    void print(KyDIBSectionDC& sheet) {
        KtGeMatrix2d same;
        PrintDraw(1, same, 1, 1, &sheet, 0, 0, 0);
    }
};
using Form = Forms::Form;
// "Unturned" forms are for views whose angle is 0; here they draw turned ones too.
const std::vector<Form> Forms::all{
    {"plain, unturned", kPlain, [](Forms& f, KyDIBSectionDC& s) { f.DrawNormalNoRotation(&s); }},
    {"plain", kPlain, [](Forms& f, KyDIBSectionDC& s) { f.DrawNormal(&s); }},
    {"widths, unturned", kPlain, [](Forms& f, KyDIBSectionDC& s) { f.DrawNormalNoRotationShowWidth(&s); }},
    {"widths", kPlain, [](Forms& f, KyDIBSectionDC& s) { f.DrawNormalShowWidth(&s); }},
    {"strips, unturned", kStrips, [](Forms& f, KyDIBSectionDC& s) { f.DrawForClipNoRotation(&s); }},
    {"strips", kStrips, [](Forms& f, KyDIBSectionDC& s) { f.DrawForClip(&s); }},
    {"smooth", kSmooth, [](Forms& f, KyDIBSectionDC& s) { f.onQuality(s, false); }},
    {"smooth widths", kSmooth, [](Forms& f, KyDIBSectionDC& s) { f.onQuality(s, true); }},
    {"highlights, unturned", kHighlight, [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualNoRotation(&s); }},
    {"highlights", kHighlight, [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtual(&s); }},
    {"highlighted widths, unturned", kHighlight,
     [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualNoRotationShowWidth(&s); }},
    {"highlighted widths", kHighlight, [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualShowWidth(&s); }},
    {"highlights on white, unturned", kHighlightOnWhite,
     [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualForWhiteNoRotation(&s); }},
    {"highlights on white", kHighlightOnWhite, [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualForWhite(&s); }},
    {"highlighted widths on white, unturned", kHighlightOnWhite,
     [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualForWhiteNoRotationShowWidth(&s); }},
    {"highlighted widths on white", kHighlightOnWhite,
     [](Forms& f, KyDIBSectionDC& s) { f.DrawForVirtualForWhiteShowWidth(&s); }},
    {"device context", kContext, [](Forms& f, KyDIBSectionDC& s) { f.NormalCDCDraw(&s, false, 0); }},
    {"print", kPrint, [](Forms& f, KyDIBSectionDC& s) { f.print(s); }},
};

// The ellipse is set in by 5 at the sides and by 2 above and below. The diagonal gives away a
// mirrored picture, which the ellipse alone would not.
struct Item : COleClientItem {
    BOOL Draw(CDC* dc, const RECT* r, int) override {
        dc->MoveTo(r->left, r->top);
        dc->LineTo(r->right, r->bottom);
        return dc->Ellipse(r->left + 5, r->top + 2, r->right - 5, r->bottom - 2);
    }
};

// The parameter is the angle of the view. gtest builds a new fixture for each test, so changes to
// the view, the scene or throws don't reach the next one.
class EveryForm : public testing::TestWithParam<double> {
protected:
    EveryForm() {
        view.SetBkColor(0x202020);
        addLines(scene);
        scene.property(0xFF00FF);
        scene.wideLine({10.5, 160.5}, {60.5, 190.5}, 8);
        // The middle dash is 0.4 long, from 90.5 to 90.9, at width 6: far wider than it is long.
        scene.wideDashes(
            {{{70.5, 170.5}, {80.5, 170.5}}, {{90.5, 170.5}, {90.9, 170.5}}, {{100.5, 170.5}, {110.5, 170.5}}}, 6,
            {{{70.5, 180.5}, {75.5, 190.5}}});
        scene.wideArc({150.5, 160.5}, 20, 0, M_PI, 7);
        scene.property(0xFFFF00);
        scene.solid({circle({210.5, 175.5}, 20, 20), circle({215.5, 175.5}, 8, 8)}, {0, 1});
        scene.solid({{{240.5, 160.5}, {290.5, 160.5}, {290.5, 190.5}, {240.5, 190.5}}}, {}, {false, 128, true});
        scene.property(0xFFFFFF);
        scene.character('B', {240.5, 30.5}, 40);
        scene.character('g', {265.5, 30.5}, 24, 0.4);
        scene.character('a', {250.5, 15.5}, 4);
        scene.image({{60.5, 60.5}, {60.5, 40.5}, {100.5, 40.5}, {100.5, 60.5}}, &image);
        // Edges (10, -20) and (40, 20) have the product 400 - 400 = 0, so this is a true
        // rectangle, but turned. The image is slanted even in a view with angle 0.
        scene.image({{65.5, 100.5}, {75.5, 80.5}, {115.5, 100.5}, {105.5, 120.5}}, &image,
                    {{65, 80}, {90, 120}, {120, 90}});
        scene.document({{210.5, 90.5}, {210.5, 70.5}, {240.5, 70.5}, {240.5, 90.5}}, &document, &item);
        scene.document({{250.5, 80.5}, {255.5, 70.5}, {285.5, 85.5}, {280.5, 95.5}}, &document, &item);
        // The fixture goes along as drawOval's last argument, and throws is read at the time of
        // drawing, so a test can switch exceptions on after the scene is built.
        scene.ownerDrawn({150.5, 70.5}, {190.5, 85.5}, drawOval, this, true);
        scene.gridMark({20.5, 50.5}, 5, RGB(255, 165, 0));
        scene.viewPort({120.5, 65.5}, {140.5, 85.5}, nullptr);
    }
    // Static and given its scene, so PutsLinesOnTheSamePixels can put just these units into a
    // scene of its own.
    static void addLines(Scene& scene) {
        scene.property(0xFF0000, 50);
        scene.line({10.5, 10.5}, {100.5, 30.5});
        scene.line({10.5, 30.5}, {100.5, 10.5});
        scene.property(0x00FF00, 30);
        scene.lines(SpaceData::kLines, {{{120.5, 10.5}, {140.5, 60.5}, {170.5, 20.5}}, {{180.5, 10.5}, {200.5, 60.5}}});
        scene.lines(SpaceData::kDisperseCircle, {circle({50.5, 80.5}, 20, 20)});
        scene.lines(SpaceData::kDisperseArc, {circle({50.5, 80.5}, 14, 14, 1, 4)});
        scene.lines(SpaceData::kDisperseEllipse, {circle({50.5, 80.5}, 8, 5)});
        scene.property(0xFFFFFF);
        scene.dashed({{{10.5, 110.5}, {20.5, 110.5}, {30.5, 110.5}, {40.5, 110.5}}},
                     {{{22.5, 106.5}, {25.5, 114.5}, {28.5, 106.5}}});
        scene.lines(SpaceData::kShxText,
                    {{{60.5, 106.5}, {64.5, 116.5}, {68.5, 106.5}}, {{62.5, 110.5}, {66.5, 110.5}}});
        scene.quartered(SpaceData::kQuarteredDisperseCircle, {120.5, 120.5}, 30, 30);
        scene.property(0x00FFFF);
        scene.quartered(SpaceData::kQuarteredDisperseEllipse, {220.5, 120.5}, 60, 30);
        scene.lines(SpaceData::kPatternFill, {{{200.5, 110.5}, {220.5, 130.5}, {210.5, 110.5}, {230.5, 130.5}}});
    }
    // Takes x and y as the middle. Halves are cut to whole numbers, so a width of 41 gives 40,
    // from x - 20 to x + 20. With throws set, it fails before drawing anything.
    static bool drawOval(CDC* dc, int x, int y, int w, int h, int, int, int, DWORD, void* self) {
        if (static_cast<EveryForm*>(self)->throws) throw std::runtime_error("of the host");
        return dc->Ellipse(x - w / 2, y - h / 2, x + w / 2, y + h / 2);
    }
    // Red grows by 8 per column, green by 8 per row, and blue flips on squares of 8 pixels. Pixel
    // 40 is column 8 of row 1: red 64, green 8, blue (5 + 0) % 2 * 255 = 255, so 0x4008FF. No two
    // pixels are alike, so a wrong turn shows.
    static std::vector<DWORD> tiles() {
        std::vector<DWORD> pixels;
        for (DWORD i = 0; i < 32 * 32; ++i)
            pixels.push_back(i % 32 * 8 << 16 | i / 32 * 8 << 8 | (i / 8 + i / 256) % 2 * 255);
        return pixels;
    }

    KyViewData view = turnedView(300, 200, GetParam());
    Scene scene{view};
    Gdiplus::Bitmap image{32, 32, tiles().data()};
    COleDocument document;
    Item item;
    bool throws = false;
};
INSTANTIATE_TEST_SUITE_P(Angles, EveryForm, testing::Values(0.0, 0.5));

// Draws each form normally and then with the callback throwing, comparing the scene's bytes after
// each run. Whatever a form alters while drawing must be back in place even when an exception cuts
// it short.
TEST_P(EveryForm, LeavesTheHostsRecordsAsTheyWere) {
    // Announces the assertion that the surplus Decrease near the end sets off on purpose.
    platform::test::expect({L"count_ >= 1"});
    std::uint8_t dimming = 40;
    scene.property(0xFFFFFF).pLayerBright = &dimming;
    scene.ownerDrawn({10.5, 10.5}, {30.5, 30.5}, drawOval, this, true);
    Ky::SetSelectColor(0x0080FF);
    // Taken after the last unit is added, as a later addition would count as a change.
    const std::string before = scene.bytes();
    // Kept past the loop because the saved picture is made from them. The pass without exceptions
    // comes first, so its sheets are the first 18.
    std::vector<std::unique_ptr<KyDIBSectionDC>> sheets;
    for (const bool throwing : {false, true}) {
        throws = throwing;
        for (const Form& form : Forms::all) {
            SCOPED_TRACE(form.name);
            view.SetBkColor(form.background());
            // As after a pan by 100 pixels, for the forms that draw strips; to the others it is like any bitmap.
            KyDIBSectionDC& sheet = *sheets.emplace_back(
                std::make_unique<KyDIBSectionDC>(Ky::kOffsetClipRight, 299, 0, 299, 199, 100, 0, CRect(0, 0, 300, 200),
                                                 nullptr, view.GetBkColor(), 0, 0));
            Forms forms(scene.chains, view);
            if (throwing)
                EXPECT_THROW(form.draw(forms, sheet), std::runtime_error);
            else
                form.draw(forms, sheet);
            EXPECT_EQ(scene.bytes(), before);
        }
    }
    // Every unit that was counted in was counted out.
    platform::test::clear_log();
    // One Decrease too many makes the balance visible: at a count of 0 it breaks count_ >= 1 and
    // logs one assertion. Had a form left a unit counted in, the log would stay empty. The
    // Increase below makes up for it.
    DEBUG_DRAW_COUNT::Decrease();
    EXPECT_EQ(platform::test::entries(platform::LogKind::assertion).size(), 1u);
    DEBUG_DRAW_COUNT::Increase();

    if (const char* path = std::getenv("FORMS_PNG")) {
        std::vector<platform::Surface> surfaces;
        for (std::size_t i = 0; i < Forms::all.size(); ++i)
            surfaces.push_back(platform::test::picture(sheets[i]->GetSafeHdc()));
        picture::savePng(picture::beside(surfaces, 3), path);
    }
}
TEST_P(EveryForm, PutsLinesOnTheSamePixels) {
    Scene lines(view);
    addLines(lines);
    // With weight 0, the forms that show widths must paint the same thin lines as the others. The
    // chain starts at chains[1] and ends with a null nextResult.
    for (Unit* unit = lines.chains[1]; unit; unit = unit->nextResult)
        static_cast<Property*>(unit->graphProperty())->lineWeight = 0;
    const auto painted = [&](const Form& form) {
        view.SetBkColor(form.background());
        Sheet sheet(view);
        const DWORD background = picture::pixel(sheet.surface(), 0, 0);
        Forms forms(lines.chains, view);
        form.draw(forms, sheet);
        std::set<std::pair<int, int>> pixels;
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 300; ++x)
                if (picture::pixel(sheet.surface(), x, y) != background) pixels.insert({x, y});
        return pixels;
    };
    const auto plain = painted(Forms::all.front());
    for (const Form& form : Forms::of({Forms::kPlain})) EXPECT_EQ(painted(form), plain) << form.name;
    // Of highlights, every other pair of pixels is a gap.
    for (const Form& form : Forms::of({Forms::kHighlight, Forms::kHighlightOnWhite})) {
        const auto pixels = painted(form);
        // A highlight may leave out pixels of the plain lines but not add any. The sets are
        // sorted, as std::ranges::includes requires.
        EXPECT_TRUE(std::ranges::includes(plain, pixels)) << form.name;
        EXPECT_GT(pixels.size(), plain.size() * picture::kShareOfHighlight * 0.8) << form.name;
    }
    std::vector<std::pair<int, int>> others;
    // Counts the pixels painted by just one of the two forms: with 2000 plain pixels, fewer than
    // 40 may differ.
    std::ranges::set_symmetric_difference(plain, painted(Forms::of({Forms::kContext}).front()),
                                          std::back_inserter(others));
    EXPECT_LT(others.size(), plain.size() * 0.02) << "pens leave out the last pixel of a line";
}

// Colour and gaps take turns along a curve, however short its pieces are.
TEST_P(EveryForm, HighlightsCurvesAsLines) {
    constexpr DWORD select = 0x0080FF;
    Ky::SetSelectColor(select);
    const auto painted = [&](const Scene& curve, const Form& form, DWORD colour) {
        view.SetBkColor(form.background());
        Sheet sheet(view);
        Forms forms(curve.chains, view);
        form.draw(forms, sheet);
        // The top byte is masked off, since it need not be 0: a white background fills it too.
        return double(std::ranges::count_if(std::span(sheet.Data(), 300 * 200),
                                            [=](Ky::stuPixel p) { return (p.value & 0xFFFFFF) == colour; }));
    };
    const struct {
        const char* name;
        std::function<void(Scene&)> add;
    } curves[] = {
        {"circle",
         [](Scene& s) {
             s.lines(SpaceData::kDisperseCircle, {circle({150.5, 100.5}, 15, 15)});
         }},
        {"arc",
         [](Scene& s) {
             // Over 3 radians at radius 60 the arc is 180 long, so its 90 pieces are about 2
             // pixels each, no longer than one run of colour. A pattern begun anew with each piece
             // would show hardly any gaps.
             s.lines(SpaceData::kDisperseArc, {circle({150.5, 100.5}, 60, 60, 1, 4, 90)});
         }},
        {"ellipse",
         [](Scene& s) {
             s.lines(SpaceData::kDisperseEllipse, {circle({150.5, 100.5}, 80, 30, 0, 2 * M_PI, 200)});
         }},
        {"curve of dashes that meet",
         [](Scene& s) {
             const Line curve = circle({150.5, 100.5}, 60, 40, 0, 5, 200);
             Line dashes;
             for (std::size_t i = 1; i < curve.size(); ++i) {
                 const KtGePoint2d &a = curve[i - 1], &b = curve[i];
                 // Neighbours still meet, but some dashes now point against the way of the curve.
                 // The pattern has to run on from one to the next all the same.
                 dashes.insert(dashes.end(), {a.x < b.x ? a : b, a.x < b.x ? b : a});  // each from its left end
             }
             s.dashed({dashes}, {});
         }},
        {"text",
         [](Scene& s) {
             s.lines(SpaceData::kShxText, {circle({150.5, 100.5}, 12, 12), circle({150.5, 100.5}, 9, 12)});
         }},
        {"circle in quarters",
         [](Scene& s) {
             s.quartered(SpaceData::kQuarteredDisperseCircle, {150.5, 100.5}, 30, 30);
         }},
        {"ellipse in quarters",
         [](Scene& s) {
             s.quartered(SpaceData::kQuarteredDisperseEllipse, {150.5, 100.5}, 60, 30);
         }},
    };
    for (const auto& [name, add] : curves) {
        Scene curve(view);
        curve.property(0xFFFFFF);
        add(curve);
        // White on the dark background gives the pixels of the whole curve, the divisor below.
        // Highlights are counted by the selection colour, so the white background of some forms
        // doesn't count.
        const double whole = painted(curve, Forms::all.front(), 0xFFFFFF);
        for (const Form& form : Forms::of({Forms::kHighlight, Forms::kHighlightOnWhite}))
            EXPECT_NEAR(painted(curve, form, select) / whole, picture::kShareOfHighlight, 0.05)
                << name << ", " << form.name;
    }
}
}  // namespace
