// Pans of a view and changed highlights: what they draw again, and that their pictures are those of full redraws.
#include <cmath>
#include <functional>
#include <random>

#include "inc/KyExtents.h"
#include "inc/SpaceDataForGet.h"
#include "platform/embed.h"
#include "platform/vector.h"
#include "tests/display/View.h"

namespace {
// Only the middle byte is set, so the value reads the same in RGB and BGR order and can be
// compared with a pixel that is read back.
constexpr DWORD green = 0x00FF00;

// A view of 100 x 100 pixels with an owner-drawn unit of 3 pixels, which tells whether its place is drawn anew.
struct PanView : View {
    // The address of this object goes into the owner-drawn unit and comes back to the callback as
    // self, so a PanView must stay where it was built for as long as its display can paint.
    explicit PanView(double angle = 0, CPoint at = {50, 50}, CPoint size = {100, 100}) : View(size.x, size.y) {
        KyDisplay::ViewData(display)->ZoomW(0, 0, size.x, size.y, &angle);
        const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
            PanView& view = *static_cast<PanView*>(self);
            ++view.drawn;
            // The exchange empties the member before the host's action runs. An action that paints
            // comes back into this callback and would otherwise start itself again without end,
            // and one that throws would throw again at the next paint.
            if (const auto doOnce = std::exchange(view.meanwhile, nullptr)) doOnce(view);
            return true;
        };
        entity().OwnerDraw(this->at(at.x, at.y), this->at(at.x + 3, at.y - 3), this, draw, nullptr, false, false);
    }
    // As a host scrolls: the pixel at (x, y) goes to (x - dx, y - dy).
    void move(int dx, int dy) {
        unsigned status = 0;
        // Logic y grows upwards and pixel y downwards, hence the opposite sign of dy here and the
        // plain one in the next call. Both must tell of the same pan: the first changes the
        // transform, the second tells the display how far its kept picture has shifted.
        KyDisplay::ViewData(display)->OffsetLogicBase(dx, -dy, status, false);
        KyDisplay::InvalidateMoveView(dx, dy, display);
    }
    void smooth(bool on) { KyDisplay::ViewData(display)->SetHightQualityDraw(on); }
    int drawn = 0;
    std::function<void(PanView&)> meanwhile;  // what the host does the next time that it draws
};

// The lines of a drawing, in the view and around it.
void addLines(View& view, unsigned seed) {
    // A fixed seed gives the same sequence of numbers in each run. Starts lie from -50 to 149 and
    // ends up to 20 pixels away, so in a view of 100 pixels some lines cross the border and some
    // come into sight only through a pan.
    std::mt19937 random(seed);
    for (int i = 0; i < 400; ++i) {
        // The remainder is unsigned. It is turned into an int before the subtraction, as a small
        // one would otherwise wrap around to a huge number.
        const int x = int(random() % 200) - 50, y = int(random() % 200) - 50;
        view.addLine(x, y, x + int(random() % 41) - 20, y + int(random() % 41) - 20, green);
    }
}

TEST(Pan, DrawsTheUncoveredStripsAlone) {
    unsigned seed = 0;
    // Two angles, three dx and three dy make 18 pans, each with its own seed. They include (0, 0),
    // where nothing is uncovered, and pans along one axis, which leave a single strip.
    for (const double angle : {0.0, 0.5})
        for (const int dx : {-20, 0, 17})
            for (const int dy : {-9, 0, 30}) {
                PanView view(angle);
                addLines(view, ++seed);
                view.paint();
                view.move(dx, dy);
                view.paint();
                // The first paint has drawn the unit once. After the largest pans it lies at
                // column 33 or 70 and at row 20 or 59, clear of the strips, which are at most 20
                // columns or 30 rows; a count of 2 would mean that more than the strips was drawn.
                EXPECT_EQ(view.drawn, 1) << dx << ' ' << dy;
                // The panned picture is copied before the full redraw replaces what the window
                // shows.
                const picture::Sheet panned = view.copy();
                KyDisplay::InvalidateAllBufer(view.display);
                view.paint();
                EXPECT_EQ(view.drawn, 2);
                EXPECT_TRUE(picture::same(panned, view.window())) << dx << ' ' << dy;
            }
}

// One large unit of each kind, somewhere across a point.
struct Large {
    using Line = std::vector<KtGePoint2d>;
    Large(GraphUnitOpt& unit, KtGePoint2d at, unsigned seed) : unit_(unit), random_(seed), p_(at) {}

    void wideArc() const {
        // The centre lies one radius to the left of the point, so the arc starts, at angle 0,
        // exactly on it. The outline runs out along the outer radius and back along the inner one,
        // which makes one closed band of width 2 * width_.
        const KtGePoint2d centre = p_ - KtGeVector2d(size_, 0);
        Line outline = arc(centre, size_ + width_, 0, 2);
        std::ranges::copy(arc(centre, size_ - width_, 2, 0), std::back_inserter(outline));
        const KyExtents box = boxOf(outline);
        unit_.PlArcFill(centre, size_, 0, 2, outline, 2 * width_, box.minPoint(), box.maxPoint());
    }
    void fill(int alpha, bool isOutlined) const {
        const KtGePoint2d centre = p_ - KtGeVector2d(size_, 0);
        // Seven points from 0 to 6 radians are one radian apart, so each loop is a coarse polygon
        // whose closing side spans the remaining 0.28. The second loop is the first one shrunk by
        // width_, and the point is a corner of the outer one.
        fill({arc(centre, size_, 0, 6, 7), arc(centre, size_ - width_, 0, 6, 7)}, alpha, isOutlined);
    }
    void plate() const {  // its side lies nearly along the view's
        fill({{p_ - side_, p_ + side_, p_ + side_ + aside_ * size_, p_ - side_ + aside_ * size_}});
    }
    // A triangle of 60 to 120 units in length and at most 4 in width. The point is the middle of
    // its long side, so the tip and the blunt end are both far away.
    void wedge() const { fill({{p_ - along_, p_ + along_, p_ + along_ + aside_ * width_}}); }
    // As thin as 0.0125 to 0.1 units. At the zooms used below, 8 to 29 pixels a unit, that is from
    // a tenth of a pixel to about three at its blunt end.
    void sliver() const { fill({{p_ - along_, p_ + along_, p_ + along_ + aside_ * (width_ / 40)}}); }
    void wideLine() const {
        // The axis handed over is one long side of the outline and not its middle, so the point is
        // on the border of the line. aside_ has length 1, which is therefore the width.
        const Line outline{p_ - along_, p_ + along_, p_ + along_ + aside_, p_ - along_ + aside_};
        const KyExtents box = boxOf(outline);
        unit_.PlLineFill(outline, aside_.length(), p_ - along_, p_ + along_, box.minPoint(), box.maxPoint());
    }
    void line() const { unit_.Line(p_ - along_, p_ + along_); }
    // The centre is one long radius away from the point, so the end of the long axis, where the
    // curve bends most, falls on it.
    void curve() const { unit_.Ellipse(p_ - along_, along_.length(), size_ / 2, along_.angle()); }
    void letters(double angle) const {
        unit_.TrueTypeText(p_, L"8", GraphUnitOpt::kTextCenter, GraphUnitOpt::kTextBase, L"DejaVu Sans", false, 0, 0, 0,
                           2 * size_, angle, 1, false, false, false, nullptr);
    }
    void image() const {
        static const std::vector<DWORD> pixels(32 * 32, 0x8040C0);
        Gdiplus::Image* image = new Gdiplus::Bitmap(32, 32, pixels.data());
        // The point is a corner of the picture and also the middle of the longest side of the
        // triangle given as its boundary, so both borders meet there.
        unit_.Image(p_ + aside_ * size_, p_, p_ + along_, p_ + along_ + aside_ * size_, image,
                    {p_ - along_, p_ + along_, p_ + aside_ * size_});
    }
    void viewport() const {
        void* const shown = KyDisplay::InitDisplay(nullptr);
        GraphUnitOpt content(shown, true);
        // Static, because it is handed over by address and the content is painted only after this
        // function has returned.
        static Ky::stuLineGraphProperty white;
        white.color.value = 0xFFFFFF;
        Ky::stuDisplayParam look;
        look.graphProperty = &white;
        content.ReInitOpt(1);
        content.SetDisplayParam(&look);
        // The content is a plate built by this same class around (50, 50) of the inner display.
        // Its seed is fixed, so the content is the same for each outer seed, while place and size
        // of the viewport vary.
        Large(content, {50, 50}, 1).plate();
        KtArray<KtGePoint3d> boundary;
        for (const KtGePoint2d& p : arc(p_ - KtGeVector2d(size_, 0), size_, 0, 6, 7)) boundary.append({p.x, p.y, 0});
        // The two corners span the square around the circle of radius size_, with its right side
        // through the point. The boundary is the seven-sided polygon in that circle, with one
        // corner on the point.
        unit_.ViewPort({p_.x - 2 * size_, p_.y - size_, 0}, {p_.x, p_.y + size_, 0}, boundary, shown, 0);
    }

private:
    // The product is a double before it is divided. Dividing the two integers first would give 0
    // for nearly every random number.
    double between(double least, double most) { return least + (most - least) * random_() / std::mt19937::max(); }
    // Both ends are included, hence the division by points - 1; at least two points are needed, or
    // that is zero. With from greater than to the points come in reverse, which wideArc uses for
    // the way back.
    static Line arc(KtGePoint2d centre, double radius, double from, double to, int points = 40) {
        Line out;
        for (int i = 0; i < points; ++i) {
            const double angle = from + (to - from) * i / (points - 1);
            out.push_back(centre + KtGeVector2d(radius * std::cos(angle), radius * std::sin(angle)));
        }
        return out;
    }
    static KyExtents boxOf(const Line& outline) {
        KyExtents box;
        for (const KtGePoint2d& p : outline) box.addPoint(p);
        return box;
    }
    void fill(const std::vector<Line>& outlines, int alpha = 255, bool isOutlined = false) const {
        std::vector<GraphUnitOpt::stuLoop> loops;
        for (const Line& outline : outlines) {
            const KyExtents box = boxOf(outline);
            GraphUnitOpt::stuLoop& loop = loops.emplace_back();
            for (const KtGePoint2d& p : outline) loop.points.append(p);
            loop.minX = box.minPoint().x, loop.minY = box.minPoint().y;
            loop.maxX = box.maxPoint().x, loop.maxY = box.maxPoint().y;
            // The loop is already in the list here, so the first one gets 0 and those after it 1.
            loop.loopType = loops.size() > 1;
        }
        // The box of the first loop stands for the whole fill, so callers must give the outermost
        // outline first.
        const auto& [points, minX, minY, maxX, maxY, type] = loops[0];
        unit_.SolidFill(loops, minX, minY, maxX, maxY, false, static_cast<unsigned char>(alpha), isOutlined);
    }

    GraphUnitOpt& unit_;
    std::mt19937 random_;
    const KtGePoint2d p_;
    // These initialisers draw numbers from random_ and the later members use their results, so the
    // order of declaration matters: random_ first, then size, width and angle, then the vectors. A
    // seed thus always gives the same unit.
    const double size_ = between(30, 60), width_ = between(0.5, 4), angle_ = between(0, 6);
    const KtGeVector2d along_{size_ * std::cos(angle_), size_*std::sin(angle_)}, side_{between(-1, 1), size_};
    const KtGeVector2d aside_{-std::sin(angle_), std::cos(angle_)};
};

TEST(Pan, ShowsLargeUnitsAsAFullRedrawDoes) {
    const struct {
        const char* name;
        std::function<void(const Large&)> add;
    } kinds[] = {
        {"wide arc", &Large::wideArc},
        {"fill", [](const Large& unit) { unit.fill(255, false); }},
        {"outlined fill", [](const Large& unit) { unit.fill(255, true); }},
        {"translucent fill", [](const Large& unit) { unit.fill(100, false); }},
        {"plate", &Large::plate},
        {"wedge", &Large::wedge},
        {"sliver", &Large::sliver},
        {"wide line", &Large::wideLine},
        {"line", &Large::line},
        {"curve", &Large::curve},
        {"letter", [](const Large& unit) { unit.letters(0); }},
        {"turned letter", [](const Large& unit) { unit.letters(0.3); }},
        {"image", &Large::image},
        {"viewport", &Large::viewport},
    };
    constexpr int kWidth = 161, kHeight = 121;
    for (const auto& kind : kinds)
        for (const bool isSmooth : {false, true}) {
            int others = 0, empty = 0;
            // The seed picks the shape and also the zoom, from 8 to 29 pixels a unit. The view
            // then shows about 20 units across down to 5.6, while units are 30 to 60 in size, so
            // their far ends lie well outside.
            for (unsigned seed = 0; seed < 8; ++seed) {
                View view(kWidth, kHeight);
                const KtGePoint2d at = view.at(80.3, 60.2);
                kind.add(Large(view.entity(), at, seed));
                KyViewData& data = *KyDisplay::ViewData(view.display);
                data.SetHightQualityDraw(isSmooth);
                const double zoom = 8 + 3 * seed, w = kWidth / zoom, h = kHeight / zoom;
                unsigned status = 0;
                ASSERT_TRUE(data.OnlyZoomW(at.x - w / 2, at.y - h / 2, at.x + w / 2, at.y + h / 2, status));
                view.paint();
                // The pans add up, but never to more than 31 pixels across or 23 down, so the
                // point, which starts in the middle of a view of 161 x 121, stays in sight. Each
                // starts from the full redraw before it, so differences don't pile up.
                for (const auto& [dx, dy] : {std::pair(31, 0), {-40, 17}, {0, -29}, {-13, 30}, {40, 5}}) {
                    data.OffsetLogicBase(dx, -dy, status, false);
                    KyDisplay::InvalidateMoveView(dx, dy, view.display);
                    view.paint();
                    const picture::Sheet panned = view.copy();
                    empty += picture::painted(panned) == 0;
                    KyDisplay::InvalidateAllBufer(view.display);
                    view.paint();
                    others += !picture::same(panned, view.window(), isSmooth ? 5 : 2);
                }
            }
            EXPECT_EQ(others, 0) << kind.name << (isSmooth ? ", smoothed" : "");
            // There are 40 pictures for each kind, 8 seeds with 5 pans. Two blank pictures would
            // compare as equal, so more than half of them must show something.
            EXPECT_LT(empty, 20) << kind.name;
        }
}

TEST(Pan, RedrawsEverythingWhereStripsWontDo) {
    // A count of 1 means that the picture was kept, 2 that the host's unit was drawn again. Two
    // moves within one paint add up: (5, 5) and (-9, 3) make (-4, 8). The moves by 60 and -60
    // cancel out, but the 60 columns that left the view on the way are lost, and the unit at
    // column 50 is among them. A move by (50, 50) keeps only a quarter of the pixels.
    const struct {
        const char* why;
        std::function<void(PanView&)> before, move;
        int drawn = 2;
    } cases[] = {
        {"strips do", {}, [](PanView& v) { v.move(5, 5); }, 1},
        {"two moves", {}, [](PanView& v) { v.move(5, 5), v.move(-9, 3); }, 1},
        {"there and back", {}, [](PanView& v) { v.move(60, 0), v.move(-60, 0); }, 2},
        {"they would be as much work", {}, [](PanView& v) { v.move(50, 50); }},
        {"further than the view is wide", {}, [](PanView& v) { v.move(-100, 0), v.move(100, 0); }},
        {"not wanted", {}, [](PanView& v) { Ky::SetIsEableUserFastDrawRect(false), v.move(5, 5); }},
        {"smoothed from now on", {}, [](PanView& v) { v.smooth(true), v.move(5, 5); }},
        {"another transform than was told", {}, [](PanView& v) { KyDisplay::InvalidateMoveView(5, 5, v.display); }},
        {"a gradient", [](PanView& v) { KyDisplay::SetBkGradientColor(v.display, 0xFFFFFF, 1); },
         [](PanView& v) { v.move(5, 5); }},
        {"another size",
         {},
         [](PanView& v) {
             v.move(5, 5);
             v.document->GetView()->MoveWindow({0, 0, 82, 92});
             KyDisplay::ViewData(v.display)->SetViewSize(80, 90, false);
         }},
    };
    for (const auto& c : cases) {
        // This switch isn't part of a view, and one case turns it off, so it is set anew before
        // each case.
        Ky::SetIsEableUserFastDrawRect(true);
        PanView view;
        addLines(view, 1);
        // Calling an empty std::function throws, and most cases have nothing to do here. What is
        // done ahead of the first paint is part of the picture that the move then starts from.
        if (c.before) c.before(view);
        view.paint();
        c.move(view);
        view.paint();
        EXPECT_EQ(view.drawn, c.drawn) << c.why;
        EXPECT_TRUE(view.staysWhenRedrawn()) << c.why;
    }
}

// The search reaches further than the strip.
TEST(Pan, AsksTheHostOnlyForWhatLiesInAStrip) {
    for (const double angle : {0.0, M_PI / 4})
        for (const int x : {94, 97}) {
            PanView view(angle, {x, 50});
            view.paint();
            view.move(5, 0);
            view.paint();
            // The pan uncovers columns 95 to 99. A unit that begins at 94 ends up at 89 to 92,
            // short of them, and must not be drawn; one that begins at 97 ends up at 92 to 95 and
            // touches the strip.
            EXPECT_EQ(view.drawn, x == 94 ? 1 : 2) << angle << ' ' << x;
        }
}

// The host isn't told of a box that the index has moved: it draws in the old place. Widths make the search find both.
TEST(Pan, AsksTheHostForWhatItDrawsBesideTheBox) {
    PanView view(0, {102, 50});
    KyDisplay::SetIsShowWidth(view.display, true);
    const KtGePoint2d a = view.at(100, 55), b = view.at(107, 45);
    const std::unique_ptr<SpaceDataForGet> found(
        KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, view.display, SpaceData::kBox, false));
    // The unit was built at columns 102 to 105, out of sight, and its box goes to 94 to 97. After
    // the pan by 5 the box is at 89 to 92, outside the strip from 95 on, but the old place is at
    // 97 to 100, inside it. Going by the box alone would leave the host unasked.
    found->Move(-KyDisplay::ViewData(view.display)->DlongToLlong(8), 0);
    view.paint();
    view.move(5, 0);
    view.paint();
    EXPECT_EQ(view.drawn, 2);
}
TEST(Edit, TakesAwayWhatTheHostHasDrawnBesideTheBox) {
    View view;
    const auto draw = [](CDC* dc, int x, int y, int, int, int, int, int, DWORD, void*) {
        dc->SetPixel(x, y, 0xFFFFFF);
        return true;
    };
    GraphUnitOpt& builder = view.entity();
    builder.OwnerDraw(view.at(5, 15), view.at(9, 11), nullptr, draw, nullptr, false, false);
    SpaceData::stuGraphUnit* const unit = builder.GetLastGraphUnitData();
    const KtGePoint2d a = view.at(0, 20), b = view.at(20, 0);
    const std::unique_ptr<SpaceDataForGet> found(
        KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, view.display, SpaceData::kBox, false));
    // The box goes from columns 5 to 9 to 20 to 24, while the host goes on painting its one pixel
    // at the old place. Clearing only the box upon removal would leave that pixel behind.
    found->Move(KyDisplay::ViewData(view.display)->DlongToLlong(15), 0);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 1);
    KyDisplay::RemoveSpaceData(unit, view.display);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}

// Their border is a pixel's middle, or its side.
TEST(Pan, LeavesPicturesAsWideAsTheyAre) {
    struct Item : COleClientItem {
        BOOL Draw(CDC* dc, const RECT* r, int) override { return dc->FillSolidRect(r, green), TRUE; }
    };
    const std::vector<DWORD> pixels(64, 0x8040C0);
    int others = 0;
    for (int i = 0; i < 400; ++i) {
        // The bits of i choose the angle, the kind of picture and the size of the view, eight
        // combinations in all, while the scale creeps from 1 to about 5.4. Each combination so
        // meets 50 scales, and many ways for the borders to fall on the pixels.
        const double angle = i % 2 * M_PI / 2, scale = 1 + i / 90.0;
        View view(80 + i / 4 % 2, 80 + i / 4 % 2);
        KyViewData& data = *KyDisplay::ViewData(view.display);
        const KtGePoint2d p(200, 100);
        // The corner p comes to the middle of the view. With 80 pixels that is 40, the side
        // between two pixels; with 81 it is 40.5, the middle of one.
        data.ZoomW(p.x - 40 / scale, p.y - 40 / scale, p.x + 40 / scale, p.y + 40 / scale, &angle);
        const KtGePoint2d corners[] = {p, p + KtGeVector2d(0, 7), p + KtGeVector2d(9, 7), p + KtGeVector2d(9, 0)};
        const auto& [a, b, c, d] = corners;
        Gdiplus::Image* image = i / 2 % 2 ? new Gdiplus::Bitmap(8, 8, pixels.data()) : nullptr;
        if (image)
            view.entity().Image(a, b, c, d, image, {});
        else
            view.entity().Ole(a, b, c, d, new COleDocument, new Item);
        view.paint();
        unsigned status = 0;
        // The same pairing of signs as in PanView::move with dx = -17 and dy = -23: the picture
        // goes right and down, which uncovers strips at the left and the top.
        data.OffsetLogicBase(-17, 23, status, false);
        KyDisplay::InvalidateMoveView(-17, -23, view.display);
        view.paint();
        others += !view.staysWhenRedrawn(2);
    }
    EXPECT_EQ(others, 0);
}

TEST(Highlight, DrawsItsPlaceAlone) {
    PanView view;
    std::vector<SpaceData::stuGraphUnit*> lines;
    for (int i = 0; i < 20; ++i) lines.push_back(view.addLine(5, 5 * i, 15, 5 * i, green));
    SpaceData::stuGraphUnit* const across = view.addLine(0, 99, 99, 0, green);
    view.paint();
    // Gives the number of times that the host's unit was drawn by this one paint, so the checks
    // below don't depend on each other's counts.
    const auto drawnFor = [&](const std::vector<SpaceData::stuGraphUnit*>& units) {
        const int before = view.drawn;
        for (const auto* unit : units) KyDisplay::SetEntityDisplayDataVirtualFalg(unit, true);
        view.paint();
        return view.drawn - before;
    };
    EXPECT_EQ(drawnFor({lines[0]}), 0);
    EXPECT_EQ(drawnFor(lines), 0) << "they are one place";
    EXPECT_EQ(drawnFor(lines), 0) << "nothing has changed";
    // The diagonal runs through (50, 49), inside the host's unit, while the short lines end at
    // column 15.
    EXPECT_EQ(drawnFor({across}), 1);
}

// None of them marks the display.
TEST(Edit, DrawsItsPlaceAlone) {
    PanView view;
    view.addLine(5, 5, 20, 5, green);
    view.paint();
    // The count is the total since the view was built, the first paint included. The row samples
    // columns 5, 15, 25 and 35: the first line covers the first two, the second line the others.
    const auto expectDrawn = [&](int times, std::string_view row, const char* what) {
        view.paint();
        EXPECT_EQ(view.drawn, times) << what;
        std::string seen;
        for (int x = 5; x < 40; x += 10) seen += view.pixel(x, 5) == green ? '#' : '.';
        EXPECT_EQ(seen, row) << what;
    };
    SpaceData::stuGraphUnit* const line = view.addLine(25, 5, 40, 5, green);
    expectDrawn(1, "####", "built");
    SpaceData::ModifyDisplayOrder(line, SpaceData::kInFront);
    expectDrawn(1, "####", "in front");
    KyDisplay::RemoveSpaceData(line, view.display);
    expectDrawn(1, "##..", "removed");
    KyDisplay::RemoveSpaceData(2, view.display);
    expectDrawn(1, "....", "removed by value");
    // The diagonal meets the sampled row at column 5 alone and crosses the host's unit around (50,
    // 50), which therefore has to be drawn a second time.
    view.addLine(5, 5, 99, 99, green);
    expectDrawn(2, "#...", "across the host's own unit");
    KyDisplay::TraitsSearchSpace(view.display)->ReSet();
    expectDrawn(2, "....", "emptied");
}

// Also when its weight is the layer's, which may change while the units stay.
TEST(Edit, DrawsTheBordersOfHeavyLines) {
    constexpr std::uint32_t kByDefault = 0xFFFFFFFF;
    const struct {
        std::uint32_t built, later, noted;
    } weights[] = {{400, 400, 400}, {0, Ky::stuLineGraphProperty::kHeaviest, 0}, {kByDefault, kByDefault, 0}};
    for (const auto& [built, later, noted] : weights) {
        // Declared before the view, like the property that points to it, so that it outlives the
        // units that read their weight through it.
        std::uint32_t layers = built;
        Ky::stuLineGraphProperty property;
        property.color.value = green;
        property.pLineWeight = &layers;
        property.lineWeightByRef = 1;
        Ky::stuDisplayParam look;
        look.graphProperty = &property;
        View view(80, 60);
        KyDisplay::SetIsShowWidth(view.display, true);
        view.paint();
        const auto expectAll = [&](const char* what) {
            view.paint();
            EXPECT_TRUE(view.staysWhenRedrawn()) << what << ", " << later;
        };
        GraphUnitOpt& builder = view.entity();
        builder.SetDisplayParam(&look);
        builder.Line(view.at(20, 30), view.at(60, 30));
        expectAll("built");
        EXPECT_EQ(KyDisplay::TraitsSearchSpace(view.display)->HeaviestLine(), noted);
        // The weight changes behind the display's back, so a full redraw must be asked for. In the
        // second case the index still notes 0 while the line is as heavy as can be; the selection
        // and the removal that follow must cover its borders all the same.
        layers = later;
        KyDisplay::InvalidateAllBufer(view.display);
        view.paint();
        for (const bool isSelected : {true, false}) {
            KyDisplay::SetEntityDisplayDataVirtualFalg(builder.GetLastGraphUnitData(), isSelected);
            expectAll(isSelected ? "selected" : "as before");
        }
        KyDisplay::RemoveSpaceData(builder.GetLastGraphUnitData(), view.display);
        expectAll("removed");
    }
}

TEST(Edit, OutOfSightIsShownOnceThatComesIntoSight) {
    Ky::stuLineGraphProperty heavy;
    heavy.color.value = green;
    heavy.lineWeight = 5000;
    const auto addWiderThanTheView = [&](PanView& v) {
        KyDisplay::SetIsShowWidth(v.display, true);
        // Painted before the line is added, so that the line is an edit of a finished picture and
        // not part of the first one.
        v.paint();
        GraphUnitOpt& builder = v.entity();
        Ky::stuDisplayParam look;
        look.graphProperty = &heavy;
        look.unitFlags = SpaceData::kUnderneath;
        builder.SetDisplayParam(&look);
        builder.Line(v.at(0, -180), v.at(99, -180));
    };
    const struct {
        const char* what;
        std::function<void(PanView&)> act;
        DWORD middle = green;  // of the view, afterwards
    } cases[] = {
        {"before pans",
         [](PanView& v) {
             v.addLine(240, 40, 260, 40, green);
             // Four moves of 50 bring columns 240 to 260 to 40 to 60, across the sampled column
             // 45.
             for (int i = 0; i < 4; ++i) v.move(50, 0);
         }},
        {"between pans there and back",
         [](PanView& v) {
             v.move(40, 0), v.move(40, 0);
             // Added while the view is 80 pixels to the right, so the line comes to columns 20 to
             // 80 once both moves are undone.
             v.addLine(-60, 40, 0, 40, green);
             v.move(-40, 0), v.move(-40, 0);
         }},
        {"before a zoom of which the display isn't told",
         [](PanView& v) {
             unsigned status = 0;
             ASSERT_TRUE(KyDisplay::ViewData(v.display)->OnlyZoomW(300, 0, 400, 100, status));
             v.addLine(40, 40, 60, 40, green);
         }},
        {"in a line that is wider than the view", addWiderThanTheView},
        {"once that line has left the drawing",
         [&](PanView& v) {
             addWiderThanTheView(v);
             v.paint();
             const KtGePoint2d a = v.at(0, -170), b = v.at(99, -190);
             const std::unique_ptr<SpaceDataForGet> found(
                 KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, v.display, SpaceData::kCross, false));
             // The band from -170 to -190 holds the line's axis at -180. Once that is far away its
             // border must go from the middle of the view too, hence the 0 that is expected there.
             found->Move(0, SpaceData::c_uiX2);
         },
         0},
    };
    for (const auto& c : cases) {
        PanView view;
        view.paint();
        c.act(view);
        view.paint();
        EXPECT_EQ(view.pixel(45, 40), c.middle) << c.what;
        EXPECT_TRUE(view.staysWhenRedrawn()) << c.what;
    }
}

// Then what they share, like the host's own unit here, is drawn once.
TEST(Edit, ManyPlacesAreDrawnAtOnce) {
    for (const bool isSmooth : {false, true}) {
        PanView view(0, {100, 100}, {1200, 900});
        // This second unit covers nearly the whole view, so each edit touches it. The small one of
        // PanView lies at rows 97 to 100, above the edits, which start at row 200, so a count of 1
        // is the large one alone.
        view.entity().OwnerDraw(
            view.at(2, 898), view.at(1198, 2), &view,
            [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
                return ++static_cast<PanView*>(self)->drawn, true;
            },
            nullptr, false, false);
        view.smooth(isSmooth);
        view.entity(green).Lines({view.at(5, 5), view.at(1190, 450), view.at(5, 890), view.at(600, 5)}, false, false);
        view.paint();
        std::mt19937 random(1);
        for (const int edits : {1, 2, 3, 40, 350}) {
            for (int i = 0; i < edits; ++i) {
                // A grid of 25 columns, 46 pixels apart, with lines of at most 7 pixels: the
                // places stay separate. 350 edits fill 14 rows, down to row 798. Drawing place by
                // place would ask the host once for each.
                const int x = 20 + i % 25 * 46, y = 200 + i / 25 * 46;
                view.addLine(x, y, x + int(random() % 8), y + int(random() % 8), 0xFF00FF);
            }
            view.drawn = 0;
            view.paint();
            EXPECT_EQ(view.drawn, 1) << edits;
            EXPECT_TRUE(view.staysWhenRedrawn(isSmooth ? 2 : 0)) << edits;
        }
    }
}

// No place is noted for what letters paint beyond the logic square.
TEST(Edit, ShowsWholeLettersAtTheBorderOfTheLogicSquare) {
    PanView view;
    KyDisplay::ViewData(view.display)->SetViewBase(-50, -50);  // it begins in the middle of the view
    view.paint();
    view.entity().TrueTypeText(view.at(40, 60), L"W", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, L"DejaVu Sans",
                               false, 0, 0, 0, 30, 0, 1, false, false, false, nullptr);
    view.paint();
    const picture::Sheet shown = view.copy();
    KyDisplay::InvalidateAllBufer(view.display);
    view.paint();
    EXPECT_TRUE(picture::same(shown, view.window()));
    EXPECT_GT(picture::painted(shown), 0);
}

TEST(Pan, OfAViewFarFromItsLogicSquare) {
    PanView view;
    // 3e9 is more than a signed 32-bit integer can hold, 2147483647, so distances to the logic
    // square don't fit into one.
    KyDisplay::ViewData(view.display)->SetViewBase(-3e9, 3e9);
    view.paint();
    // The two moves cancel out and so agree with the transform, which isn't changed here, but they
    // uncover strips at all four sides.
    for (const int by : {5, -5}) KyDisplay::InvalidateMoveView(by, by, view.display);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}

TEST(Pan, HighlightsStay) {
    PanView view;
    KyDisplay::SetEntityDisplayDataVirtualFalg(view.addLine(20, 70, 40, 70, green), true);
    view.paint();
    view.move(5, 5);
    view.paint();
    EXPECT_EQ(view.drawn, 1);
    EXPECT_EQ(view.pixel(15, 65), green);
}

TEST(Pan, TheHostMayDoAnythingWhileItsUnitIsDrawn) {
    const struct {
        const char* what;
        std::function<void(PanView&)> act;
    } cases[] = {
        {"asks for a repaint", [](PanView& v) { KyDisplay::InvalidateAllBufer(v.display); }},
        {"sets a background", [](PanView& v) { KyDisplay::SetBkColor(v.display, 0x402010); }},
        {"sets a size", [](PanView& v) { KyDisplay::ViewData(v.display)->SetViewSize(90, 80, true); }},
        {"paints", [](PanView& v) { v.paint(); }},
        {"pans", [](PanView& v) { v.move(3, 3); }},
        {"draws everything anew", [](PanView& v) { KyDisplay::ReSetSpaceData(v.display), addLines(v, 2); }},
        {"fails", [](PanView&) { throw std::runtime_error("of the host"); }},
    };
    // Each action runs twice: for even i while only strips are drawn, for odd i with three edited
    // places as well.
    for (std::size_t i = 0; i < 2 * std::size(cases); ++i) {
        const auto& c = cases[i / 2];
        // The pan by (-5, -5) takes the unit from columns -1 to 2 to 4 to 7. It then touches the
        // uncovered columns 0 to 4, so the host is called in the middle of drawing a strip.
        PanView view(0, {-1, 50});
        addLines(view, 1);
        view.paint();
        view.move(-5, -5);
        if (i % 2)  // so many places that they are drawn at once
            for (const int x : {20, 50, 80}) view.addLine(x, 30, x + 2, 32, green);
        // Set only after the first paint, or the action would run during that one. That it is
        // empty afterwards proves that the host was called.
        view.meanwhile = c.act;
        try {
            view.paint();
        } catch (const std::runtime_error&) {
            // The exception cuts the paint short, so the next one has to make up for what wasn't
            // drawn.
            view.paint();
        }
        EXPECT_FALSE(view.meanwhile) << c.what;
        EXPECT_TRUE(view.staysWhenRedrawn()) << c.what;
    }

    PanView view(0, {-1, 50});
    view.paint();
    view.move(-5, 0);
    // The display ends while it is being painted. Only the view's own member is checked
    // afterwards, as there is no picture left to compare.
    view.meanwhile = [](PanView& v) { v.document->DispalyTable()->RemoveRcord(v.display); };
    view.paint();
    EXPECT_FALSE(view.meanwhile) << "ends the display";
}
}  // namespace
