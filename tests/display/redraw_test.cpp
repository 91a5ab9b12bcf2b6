// Whatever a user and a host do to a view, its picture is that of a full redraw.
#include <cmath>
#include <functional>
#include <map>
#include <random>
#include <set>

#include "inc/KyDisplayRecord.h"
#include "inc/KyDrawBackGroundBase.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyExtents.h"
#include "inc/SpaceDataForGet.h"
#include "kykernel/display/KyDisplayBufferControl.h"
#include "platform/embed.h"
#include "platform/vector.h"
#include "tests/display/View.h"

namespace {
// Makes a member of KyDisplay public here, so that Drawing::shown() can get at the stored layers.
struct Open : KyDisplay {
    using KyDisplay::TraitsDisplayBufferControl;
};
struct Item : COleClientItem {
    BOOL Draw(CDC* dc, const RECT* r, int) override { return dc->Ellipse(r->left, r->top, r->right, r->bottom); }
};

// The host's coordinate axes, in the lower left corner of what is shown of a display.
bool drawAxes(CDC* dc, void* display, bool, bool) {
    // Nine pixels for each axis, both starting at the same corner. In a view 211 high the corner
    // is (3, 208), one axis runs right to (11, 208) and the other up to (3, 200).
    const int bottom = KyDisplay::ViewData(display)->GetVylong() - 3;
    for (int i = 3; i < 12; ++i) dc->SetPixel(i, bottom, 0x0000FF), dc->SetPixel(3, bottom + 3 - i, 0x00FF00);
    return true;
}

// The host's picture under the drawing: a grid that moves with it, or a frame that stays.
class Painter : public KyDrawBackGroundBase {
public:
    enum Kind { none, grid, frame };
    // There is one background callback for the whole program, so only one Painter can be in use at
    // a time. With kind none it does not register, and only units drawn by the host can then start
    // its action.
    explicit Painter(Kind kind) : kind_(kind) { Ky::SetDrawBackGrondCall(kind == none ? nullptr : this); }
    ~Painter() override { Ky::SetDrawBackGrondCall(nullptr); }
    void DrawBackGround(KyDocBase* document, KyBmpDC* picture, int& keep) override {
        // Tells the caller whether the picture is to be used; redrawn() passes it on only if this
        // is not 0.
        keep = kind_ != none;
        if (kind_ == grid) drawGrid(*picture, *KyDisplay::ViewData(document->DisplayHandle()));
        if (kind_ == frame) drawFrame(*picture);
        // Acts on the first, third, fifth request and so on. In the others the action is left over
        // for a unit that the host draws.
        if (++timesAsked_ % 2) act();
    }
    // What the host does once while it draws: here, or else a unit.
    void act() {
        // Taken out before it is called, since the action may paint and so come back here.
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
    }
    std::function<void()> meanwhile;

private:
    static void drawGrid(KyBmpDC& picture, const KyViewData& view) {
        constexpr int kStep = 20;
        const int w = picture.GetWidth(), h = picture.GetHeight();
        // The place of the logic origin in the view, so the lines follow each pan. A negative
        // remainder is harmless: for -7 the lines are at -7, 13, 33, and the first falls outside
        // the picture.
        const int left = view.Display_LxToVVxDouble(0, 0), top = view.Display_LyToVVyDouble(0, 0);
        for (int x = left % kStep; x < w; x += kStep) fill(picture, {x, 0, x + 1, h}, 0x404040);
        for (int y = top % kStep; y < h; y += kStep) fill(picture, {0, y, w, y + 1}, 0x404040);
    }
    static void drawFrame(KyBmpDC& picture) {
        const int w = picture.GetWidth(), h = picture.GetHeight();
        // A border of 10 pixels that stays in place while the units move, so pixels that are
        // merely shifted in a pan would be wrong here.
        fill(picture, {0, 0, w, h}, 0x203040);
        fill(picture, {10, 10, w - 10, h - 10}, 0);
    }
    static void fill(KyBmpDC& picture, const CRect& area, COLORREF colour) { picture.FillSolidRect(&area, colour); }

    Kind kind_;
    int timesAsked_ = 0;
};

// How a view shows its units.
struct Form {
    const char* name;
    bool isSmooth, hasWidths;
    double angle = 0;
    COLORREF background = 0;
    Painter::Kind painter = Painter::none;
    // Takes the value of background unless a form names its own, which requires background to be
    // declared first. The constructor of Drawing switches the gradient on only where the two
    // differ, as in the last form.
    COLORREF gradient = background;
};
constexpr COLORREF kWhite = 0xFFFFFF;
constexpr Form forms[] = {
    {"plain", false, false},
    {"smoothed", true, false},
    {"with widths", false, true, 0, kWhite},
    {"smoothed, with widths", true, true},
    {"turned", false, true, M_PI / 4, kWhite},
    {"turned and smoothed", true, true, 1},
    {"over a grid", false, true, 0, 0, Painter::grid},
    {"smoothed over a grid", true, false, 0, 0, Painter::grid},
    {"in a frame", true, true, 0, 0, Painter::frame},
    {"on a gradient", false, false, 0, 0, Painter::none, 0x804020},
};

// Units of all kinds all over the view and around it, many with the same draw order, and a host that does something to
// them at random, also while it draws one of them.
class Drawing : public View {
public:
    Drawing(const Form& form, unsigned seed)
        : View(kWidth, kHeight), painter_(form.painter), random_(seed), angle_(form.angle) {
        KyViewData& data = *KyDisplay::ViewData(display);
        data.ZoomW(0, 0, kWidth, kHeight, &form.angle);
        data.SetHightQualityDraw(form.isSmooth);
        KyDisplay::SetIsShowWidth(display, form.hasWidths);
        KyDisplay::SetBkColor(display, form.background);
        KyDisplay::SetBkGradientColor(display, form.gradient, form.gradient != form.background);
        KyDrawCoordObject::SetDrawCoordFun(drawAxes);
        // Comes last, because the units are placed by positions in the view and need the transform
        // set above.
        fill();
    }
    void act();
    void highlight(int entities);
    void highlightInViewPorts(bool on);
    void actWhileDrawing() {
        // Stays armed until the background or a host-drawn unit takes it during a paint. In half
        // of the cases it paints again from inside that paint.
        painter_.meanwhile = [this] {
            act();
            if (between(0, 1)) paint();
        };
    }
    // Memory for one of the display's pictures is refused.
    void paintWithoutMemory() {
        platform::test::fail(platform::Resource::bitmap, between(1, 2));
        paint();
        // Ends the refusal, so that the caller's next paint, the one that is compared, has its
        // memory.
        platform::test::fail(platform::Resource::bitmap, 0);
    }
    // Also disarms an action that was not taken. This has to happen before redrawn(), which asks
    // the painter for the background too and could otherwise change the units in the middle of a
    // comparison. Steps that armed nothing count as acted.
    bool hasActed() { return !std::exchange(painter_.meanwhile, nullptr); }

    // All layers, as they are shown and as a full redraw shows them.
    std::shared_ptr<KyDisplayDCBase> shown() const {
        return Open::TraitsDisplayBufferControl(display)->GetBuffer(kTempObjectLayer, false, display, nullptr);
    }
    std::unique_ptr<KyBmpDC> redrawn() {
        CClientDC window(document->GetView());
        CRect area;
        document->GetView()->GetClientRect(&area);
        // Builds the layers from nothing in the order in which they lie: the background, the
        // units, the highlighted units and last the temporary objects. Nothing is taken from the
        // stored layers, so the result can serve as the measure for them.
        KyBmpDC under(area, &window);
        int keep = 0;
        painter_.DrawBackGround(document.get(), &under, keep);
        const auto units = DrawObjectLayer(display, true, keep ? &under : nullptr);
        SpaceData::stuGraphUnit* highlighted;
        KyDisplay::GetDisplayVirtualData(highlighted, display);
        DrawHighlighted(highlighted, display, *units);
        return DrawTempObjectLayer(*units, display);
    }
    std::string done;  // since the last redraw that was right

private:
    using Entities = std::map<std::int64_t, SpaceData::stuGraphUnit*>;
    // The number of cases in build(), numbered from 0; a new kind has to raise it to be drawn.
    static constexpr int kKinds = 23;
    static constexpr int kWidth = 281, kHeight = 211;  // enough for many places to draw anew
    // The product is a double before it is divided, so the result is a fraction and not cut to 0.
    // Both 0 and most are possible.
    double upTo(double most) { return most * random_() / std::mt19937::max(); }
    // Both ends are included: between(-30, 30) picks one of 61 values.
    int between(int least, int most) { return least + int(random_() % unsigned(most - least + 1)); }
    // Needs at least one unit, since with none the range would have the size 0.
    Entities::iterator any() { return std::next(entities_.begin(), between(0, int(entities_.size()) - 1)); }
    void fill() {
        // Twelve of each kind, 276 in all, with the kinds taking turns so that each draw order
        // mixes them.
        for (int i = 0; i < kKinds * 12; ++i) add(i % kKinds);
    }
    void add(int kind);
    void build(int kind);
    void* newDetail();  // what a viewport shows
    void drawDetail(GraphUnitOpt& builder, double at);
    void pan();
    void addSmall(int lines);
    void remove(Entities::iterator entity);
    void move();
    void zoom();
    void resize();
    void changeDetail();

    Painter painter_;
    std::mt19937 random_;
    const double angle_;
    GraphUnitOpt builder_{display, true};
    std::int64_t last_ = 0;
    // Units by the id under which they were built. The index owns the units, so an entry has to go
    // whenever its unit is removed or the index is emptied.
    Entities entities_;
    std::vector<void*> details_;
    // The units' look points to these, so they are kept for the life of the drawing. The pointers
    // keep the addresses fixed while the vector grows. The first one also serves the small lines
    // and the details.
    std::vector<std::unique_ptr<Ky::stuLineGraphProperty>> properties_;
    // How far the view was panned since the last zoom, in pixels.
    CPoint moved_;
};

// Nothing here marks the display, but for a change in another one that a viewport shows.
void Drawing::act() {
    const int what = between(0, 19);
    // The numbers of the actions go into the message of a failure, where they tell which cases to
    // follow.
    done += " " + std::to_string(what);
    switch (what) {
        case 0:
        case 1:
        case 2:
            return pan();
        case 3:
            return pan(), pan();
        case 4:
            return highlight(1);
        case 5:
            return highlight(30);
        case 6:
            return highlight(2), pan();
        case 7:
        case 8:
            return remove(any());
        case 9:
        case 10:
            return add(between(0, kKinds - 1));
        case 11:
            return remove(any()), pan(), add(between(0, kKinds - 1));
        case 12:
            return SpaceData::ModifyDisplayOrder(any()->second, unsigned(between(0, 3)) * SpaceData::kUnderneath);
        case 13:
            return move();
        case 14:
            return zoom();
        case 15:
            return resize();
        case 16: {  // links the units anew
            const KtGePoint2d a = at(0, kHeight), b = at(kWidth, 0);
            delete KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, display, SpaceData::kCross, false);
            return;
        }
        case 17:
            return changeDetail();
        case 18:
            return addSmall(between(3, 40));
        case 19: {
            KyViewData& view = *KyDisplay::ViewData(display);
            view.SetIsPrintSeting(!view.IsPrintSeting());
        }
    }
}

void Drawing::remove(Entities::iterator entity) {
    SpaceData::stuGraphUnit* const unit = entity->second;
    // The unit is read first, as the iterator is no longer valid after this.
    entities_.erase(entity);
    KyDisplay::RemoveSpaceData(unit, display);
}

// Everything in a rectangle. The index moves lines by itself, and the rest is built again.
void Drawing::move() {
    const KtGePoint2d a = at(upTo(kWidth - 20), upTo(kHeight - 20)), b = a + KtGeVector2d(20, 20);
    const std::unique_ptr<SpaceDataForGet> found(
        KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, display, SpaceData::kBox, false));
    if (!found) return;
    // Ids and not pointers are kept, because a unit may be gone by the time it is looked up again.
    std::set<std::int64_t> others;
    for (const auto* unit = found->Data(); unit; unit = unit->nextResult)
        if (unit->kind() != SpaceData::kLine) others.insert(unit->exdata);
    const KyViewData& view = *KyDisplay::ViewData(display);
    found->Move(view.DlongToLlong(between(-50, 50)), view.DlongToLlong(between(-50, 50)));
    // Half of the time the state between the move and the rebuilding is painted too.
    if (between(0, 1)) paint();
    for (const std::int64_t id : others)  // the host may have removed some while it drew
        if (const auto entity = entities_.find(id); entity != entities_.end())
            remove(entity), add(between(0, kKinds - 1));
}

// Some windows need a new logic square, and the host builds everything again.
void Drawing::zoom() {
    const std::size_t before = KyDisplay::TraitsSearchSpace(display)->TimesEmptied();
    // Three times in four the new window is 0.5 to 1.5 times the usual size, otherwise only 0.03
    // to 0.13 times, which enlarges the units greatly.
    const double factor = between(0, 3) ? 0.5 + upTo(1) : 0.03 + upTo(0.1), x = upTo(50), y = upTo(50);
    KyViewData& view = *KyDisplay::ViewData(display);
    if (between(0, 3))
        view.ZoomW(x, y, x + kWidth * factor, y + kHeight * factor, &angle_);
    else
        view.ZoomWindowOfAlwaysReCalc(x, y, x + kWidth * factor, y + kHeight * factor, &angle_);
    moved_ = {};
    // An unchanged count means that the units survived and entities_ is still right. Otherwise its
    // pointers lead to units that are gone, so it is cleared before the new ones are built.
    if (KyDisplay::TraitsSearchSpace(display)->TimesEmptied() == before) return;
    entities_.clear();
    fill();
}

void Drawing::resize() {
    // Gives widths from 241 to 301 and heights from 181 to 221, so the view both shrinks and
    // grows.
    const int w = between(kWidth - 40, kWidth + 20), h = between(kHeight - 30, kHeight + 10);
    document->GetView()->MoveWindow({0, 0, w + 2, h + 2});
    KyDisplay::ViewData(display)->SetViewSize(w, h, true);
}

void Drawing::changeDetail() {
    // Removing a viewport's unit may have ended the display it showed, and details_ is not told of
    // that. Such handles have no record any more and are dropped first.
    std::erase_if(details_, [](void* detail) { return !Ky::stuDisplayRecord::of(detail); });
    if (details_.empty()) return;
    // A copy of the handle, because drawDetail() may add a nested detail and so move the elements
    // of the vector.
    void* const detail = details_[std::size_t(between(0, int(details_.size()) - 1))];
    GraphUnitOpt builder(detail, true);
    drawDetail(builder, between(0, 90));
    // drawDetail() uses the ids 1 and 2 only, so with 3 there is nothing to remove.
    KyDisplay::RemoveSpaceData(between(1, 3), detail);
    // The change was made in the detail's own display, so the one that shows it has to be marked
    // by hand.
    KyDisplay::InvalidateAllBufer(display);
}

// As a host scrolls: the pixel at (x, y) goes to (x - dx, y - dy). The view stays near the units.
void Drawing::pan() {
    // Half of the way covered so far is taken back each time, which keeps the total within 60
    // pixels: after 60 to the right, dx lies between -60 and 0.
    const int dx = between(-30, 30) - moved_.x / 2, dy = between(-30, 30) - moved_.y / 2;
    moved_ = {moved_.x + dx, moved_.y + dy};
    unsigned status = 0;
    // The sign of y changes because pixels count downwards and logic units upwards. The transform
    // is moved first, and then the stored pictures are told of the same distance.
    KyDisplay::ViewData(display)->OffsetLogicBase(dx, -dy, status, false);
    KyDisplay::InvalidateMoveView(dx, dy, display);
}

// All over the view, so that there are many places to draw anew.
void Drawing::addSmall(int lines) {
    Ky::stuDisplayParam look;
    look.graphProperty = properties_.front().get();
    look.unitFlags = SpaceData::kUnderneath;
    for (int i = 0; i < lines; ++i) {
        // A new id for each line, so that each can later be removed, moved or highlighted by
        // itself.
        builder_.ReInitOpt(++last_);
        builder_.SetDisplayParam(&look);
        const KtGePoint2d p = at(upTo(kWidth), upTo(kHeight));
        builder_.Line(p, p + KtGeVector2d(upTo(4), upTo(4)));
        if (auto* const unit = builder_.GetLastGraphUnitData()) entities_[last_] = unit;
    }
}

void Drawing::highlight(int entities) {
    for (int i = 0; i < entities; ++i) {
        auto* const unit = any()->second;
        // Toggles, so a unit that is picked twice in one call is as it was before.
        KyDisplay::SetEntityDisplayDataVirtualFalg(unit, !(unit->flags & SpaceData::c_uiFlagVirtual));
    }
}

void Drawing::highlightInViewPorts(bool on) {
    // Ended details are not sorted out here as in changeDetail(), so this is for a drawing that
    // has lost no viewport yet.
    for (void* const detail : details_)
        for (const int id : {1, 2}) {
            const std::unique_ptr<const SpaceDataForGetWithExdata> found(
                KyDisplay::TraitsSearchSpace(detail)->GetWithExdata(id));
            KyDisplay::SetEntityDisplayDataVirtualFalg(found->Data(), on);
        }
    KyDisplay::InvalidateAllBufer(display);
}

void Drawing::add(int kind) {
    builder_.ReInitOpt(++last_);
    build(kind);
    // Only the last unit of an entity is kept, even where build() makes several.
    if (auto* const unit = builder_.GetLastGraphUnitData()) entities_[last_] = unit;
}

void* Drawing::newDetail() {
    void* const detail = details_.emplace_back(KyDisplay::InitDisplay(nullptr));
    const double angle = between(0, 2);
    // The detail is turned by 0, 1 or 2 radians, whatever the angle of the view that shows it.
    KyDisplay::ViewData(detail)->ZoomW(0, 0, 100, 100, &angle);
    GraphUnitOpt builder(detail, true);
    drawDetail(builder, 5);
    return detail;
}

void Drawing::drawDetail(GraphUnitOpt& builder, double at) {
    Ky::stuDisplayParam look;
    look.graphProperty = properties_.front().get();
    look.unitFlags = SpaceData::kUnderneath;
    builder.ReInitOpt(1);
    builder.SetDisplayParam(&look);
    builder.circle({50, at, 0}, 30);
    builder.Lines({{0, at}, {90, 70}, {20, 10}}, false, false);
    builder.ReInitOpt(2);
    builder.SetDisplayParam(&look);
    builder.Lines({{at, 95}, {95, 5}, {95, 80}}, false, false);
    builder.PlLineFill({{10, 60}, {60, 90}, {70, 70}, {20, 40}}, 22, {15, 50}, {65, 80}, {10, 40}, {70, 90});
    // Highlights the wide line just built. It has to be done before the viewport below, which
    // would then be the last unit.
    KyDisplay::SetEntityDisplayDataVirtualFalg(builder.GetLastGraphUnitData(), true);
    // One detail in three holds another viewport, whose detail may do the same. The nesting ends
    // by chance, after half a level on average.
    if (between(0, 2) == 0) builder.ViewPort({20, at, 0}, {90, at + 40, 0}, {}, newDetail(), 0);
}

void Drawing::build(int kind) {
    Ky::stuDisplayParam look;
    auto& property = *properties_.emplace_back(std::make_unique<Ky::stuLineGraphProperty>());
    // Sets a bit in each channel, so that none is below 0x40 and the units stand out from a black
    // background.
    property.color.value = (random_() & 0xFFFFFF) | 0x404040;
    // Two units in three have no weight, the others one from 0 to 499.
    property.lineWeight = random_() % 3 ? 0 : random_() % 500;
    look.graphProperty = &property;
    look.unitFlags = SpaceData::kUnderneath;
    // A hundred ids in a row share one draw order: 1 to 99 have 0, 100 to 199 have 1.
    look.drawOrder = last_ / 100;
    // Gets the address of look, and some cases below fill in a dash pattern only after this. They
    // rely on look being read when the unit is built, so it must stay alive until then.
    builder_.SetDisplayParam(&look);

    // Up to 100 pixels outside on each side: for a width of 281, x lies between -100 and 381. Some
    // units are therefore cut by the edge or come into sight only in a pan.
    const KtGePoint2d p = at(upTo(kWidth + 200) - 100, upTo(kHeight + 200) - 100),
                      q = p + KtGeVector2d{upTo(60) - 30, upTo(60) - 30};
    const double size = 3 + upTo(20);
    const auto box = [&](double w, double h) {
        return std::vector{p, p + KtGeVector2d(0, h), p + KtGeVector2d(w, h), p + KtGeVector2d(w, 0)};
    };
    const auto fill = [&](unsigned char alpha, bool isOutlined) {
        GraphUnitOpt::stuLoop outer, hole;
        hole.loopType = 1;
        // The corners are one radian apart, and nine of them go beyond a full turn, so the outline
        // crosses itself. The hole has the same shape at a third of the size.
        for (int i = 0; i < 9; ++i) {
            const KtGeVector2d at(size * std::cos(i), size * std::sin(i));
            outer.points.append(p + at);
            hole.points.append(p + at / 3);
        }
        for (auto* loop : {&outer, &hole}) {
            const double r = loop == &outer ? size : size / 3;
            loop->minX = p.x - r, loop->minY = p.y - r, loop->maxX = p.x + r, loop->maxY = p.y + r;
        }
        builder_.SolidFill({outer, hole}, p.x - size, p.y - size, p.x + size, p.y + size, false, alpha, isOutlined);
    };
    const auto band = [&](KtGePoint2d from, KtGePoint2d to) {
        // A vector at right angles to the band and 4 long, half of the width 8 passed below. From
        // (0, 0) to (10, 0) it is (0, 10) * 0.4 = (0, 4). The two ends must not coincide.
        const KtGeVector2d aside = KtGeVector2d(from.y - to.y, to.x - from.x) * (4 / from.distanceTo(to));
        const std::vector outline{from + aside, to + aside, to - aside, from - aside};
        KyExtents around;
        for (const KtGePoint2d& corner : outline) around.addPoint(corner);
        builder_.PlLineFill(outline, 8, from, to, around.minPoint(), around.maxPoint());
    };
    switch (kind) {
        case 0:
            // Every other one has no length at all.
            return builder_.Line(p, last_ % 2 ? p : q);
        case 1:
            return builder_.circle({p.x, p.y, 0}, size);
        case 2:
            return builder_.Ellipse(p, size, size / 2, upTo(3));
        case 3:
            return builder_.Arc(p, size, upTo(3), 5);
        case 4:
            return builder_.Lines({p, q, p + KtGeVector2d(upTo(60) - 30, upTo(60) - 30)}, false, false);
        case 5:
            // Positive numbers are dashes, negative ones gaps, and a dash of 0 is a dot. The
            // pattern length is the sum without signs: 6 + 3 + 1 + 3 = 13, or 3.
            look.dashPattern = last_ % 2 ? std::vector<double>{6, -3, 1, -3} : std::vector<double>{0, -3};
            look.patternLength = last_ % 2 ? 13 : 3;
            return builder_.Line(p, q);
        case 6:
            return fill(255, false);
        case 7:
            return fill(100, true);
        case 8:
            return band(p, q);
        case 9:
            return builder_.PatternFill(p.x, p.y, p.x + 20, p.y + 20,
                                        {{p.x, p.y, p.x + 20, p.y + 20}, {p.x, p.y + 10, p.x + 10, p.y + 20}});
        case 10:
        case 11:
            return builder_.ShxText(p, L"gjpqy_Q", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, size,
                                    kind == 10 ? 0 : upTo(6), 1, 0, false, false, false, nullptr);
        case 12:
        case 13:
            return builder_.TrueTypeText(p, L"%%ugjpqy", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                         L"DejaVu Sans", false, 0, 0, 0, size, kind == 12 ? 0 : upTo(6), 1, false,
                                         false, false, nullptr);
        case 14: {
            // Static, so that the pixels outlive the images made from them.
            static const std::vector<DWORD> pixels(32 * 32, 0x8040C0);
            Gdiplus::Image* image = new Gdiplus::Bitmap(32, 32, pixels.data());
            const auto c = box(size * 2, size);
            return builder_.Image(c[0], c[1], c[2], c[3], image, {});
        }
        case 15: {
            const auto c = box(size * 2, size);
            return builder_.Ole(c[0], c[1], c[2], c[3], new COleDocument, new Item);
        }
        case 16: {
            const auto draw = [](CDC* dc, int x, int y, int w, int h, int, int, int, DWORD, void* self) {
                // Gives the host its chance to change or paint the drawing while one of its units
                // is being drawn. The ellipse below needs nothing but the arguments, so it does
                // not depend on what was done.
                static_cast<Drawing*>(self)->painter_.act();
                return dc->Ellipse(x - w / 2 - 1, y - h / 2 - 1, x + w / 2, y + h / 2) != 0;
            };
            return builder_.OwnerDraw(p, p + KtGeVector2d(size, size), this, draw, nullptr, false, false);
        }
        case 17:
            return builder_.PermanentGrid({p.x, p.y, 0}, 5, 0x00FFFF);
        case 18: {
            const double w = size * 8, h = size * 6;
            KtArray<KtGePoint3d> boundary;
            // Odd ids clip the viewport to a rhombus through the middles of its sides; an empty
            // boundary leaves the rectangle.
            if (last_ % 2)
                for (const KtGePoint2d& c : {KtGePoint2d(0, h / 2), {w / 2, h}, {w, h / 2}, {w / 2, 0}})
                    boundary.append({p.x + c.x, p.y + c.y, 0});
            return builder_.ViewPort({p.x, p.y, 0}, {p.x + w, p.y + h, 0}, boundary, newDetail(), 0);
        }
        case 19:  // long and slanted
            if (last_ % 2) look.dashPattern = {6, -3, 1, -3}, look.patternLength = 13;
            return builder_.Line(p, p + KtGeVector2d(upTo(600) - 300, upTo(600) - 300));
        case 20:
        case 21:
        case 22: {  // a large outline: an ellipse, a polyline, or each of its sides by itself, as a line or a wide band
            if (last_ % 3 == 1) look.dashPattern = {6, -3, 1, -3}, look.patternLength = 13;
            if (last_ % 3 == 2) {
                look.complexLineType = {{.length = 9, .text = L""},
                                        {.type = 2, .length = -12, .text = L"gas", .scale = 6}};
                look.patternLength = 21;
            }
            const double w = 40 + upTo(250), h = 40 + upTo(250);
            if (kind == 20) return builder_.Ellipse(p, w, h, between(0, 1) * upTo(3));
            std::vector<KtGePoint2d> corners;
            // Half of the outlines have 3 to 8 corners, the others 50, which comes close to a
            // curve. Each corner is pushed out by up to a tenth, so the sides are uneven.
            for (const int n = between(0, 1) ? between(3, 8) : 50; int(corners.size()) < n;) {
                const double angle = double(corners.size()) * 2 * M_PI / n, r = 1 + upTo(0.1);
                corners.push_back(p + KtGeVector2d(w * r * std::cos(angle), h * r * std::sin(angle)));
            }
            corners.push_back(corners.front());
            if (kind == 21) return builder_.Lines(corners, between(0, 1), between(0, 1));
            // All sides are built under one id.
            for (std::size_t i = 1; i < corners.size(); ++i)
                last_ % 2 ? builder_.Line(corners[i - 1], corners[i]) : band(corners[i - 1], corners[i]);
            return;
        }
    }
}

// Set REDRAW_PNG to the beginning of a path to look at the pictures that differ, and REDRAW_SEEDS to look for faults.
TEST(Redraw, ShowsWhatAFullOneDoes) {
    // Conditions that may fail here, because paintWithoutMemory() has bitmaps refused.
    platform::test::expect({L"section_", L"bitmap_.GetSafeHandle()"});
    const char *const path = std::getenv("REDRAW_PNG"), *const seeds = std::getenv("REDRAW_SEEDS");
    for (const Form& form : forms)
        for (unsigned seed = 0; seed < (seeds ? unsigned(std::atoi(seeds)) : 2); ++seed) {
            Drawing drawing(form, seed);
            drawing.paint();
            for (int i = 0; i < 20; ++i) {
                // Of every four steps, the last also acts during the paint and the second first
                // paints without memory. The paint after that has to make up for what the failed
                // one left undone.
                if (i % 4 == 3) drawing.actWhileDrawing();
                drawing.act();
                if (i % 4 == 1) drawing.paintWithoutMemory();
                drawing.paint();
                // An action in the middle of a paint changes units that may have been drawn
                // already, so the picture is right only after another paint.
                if (drawing.hasActed()) drawing.paint();
                const auto shown = drawing.shown();
                const auto redrawn = drawing.redrawn();
                const auto a = platform::test::picture(shown->GetSafeHdc());
                const auto b = platform::test::picture(redrawn->GetSafeHdc());
                // Smoothed or turned forms may differ slightly, all others must match exactly.
                const auto isSame = picture::same(a, b, form.isSmooth || form.angle != 0 ? 5 : 0);
                EXPECT_TRUE(isSame) << form.name << ", seed " << seed << ", step " << i << ':' << drawing.done;
                // The name joins the index of the form with seed * 100 + step: form 0, seed 1 and
                // step 7 give 0-107.png. With 20 steps no two names coincide.
                if (path && !isSame)
                    picture::savePng(picture::beside({a, b}, 2), path + std::to_string(&form - forms) + "-" +
                                                                     std::to_string(seed * 100 + i) + ".png");
                // A wrong picture stays in the stored layers, so later steps would only report it
                // again.
                if (!isSame) break;
                drawing.done.clear();
            }
        }
}

// In the window and in pictures, whether the units are selected before or afterwards.
TEST(Redraw, InPrintSetupShowsWhatIsSelectedLikeAllElse) {
    for (const Form& form : forms) {
        Drawing drawing(form, 1);
        KyViewData& view = *KyDisplay::ViewData(drawing.display);
        // Paints the window and draws the same view into a separate picture, as these are two ways
        // of drawing that must both ignore the selection.
        const auto pictures = [&] {
            drawing.paint();
            CClientDC window(drawing.document->GetView());
            KyBmpDC picture({0, 0, view.GetVxlong(), view.GetVylong()}, &window);
            KyDisplay::DrawThrough(view, drawing.display, &picture, nullptr, true, true);
            return std::pair(drawing.copy(), picture::Sheet(platform::test::picture(picture.GetSafeHdc())));
        };
        view.SetIsPrintSeting(true);
        // drawDetail() highlights a unit in every detail, so this must be undone to have a picture
        // with nothing selected.
        drawing.highlightInViewPorts(false);
        const auto unselected = pictures();
        const auto expectNoChange = [&](const char* what) {
            const auto selected = pictures();
            const int tolerance = form.isSmooth || form.angle != 0 ? 5 : 0;
            EXPECT_TRUE(picture::same(unselected.first, selected.first, tolerance)) << form.name << ", " << what;
            EXPECT_TRUE(picture::same(unselected.second, selected.second, tolerance)) << form.name << ", " << what;
        };
        drawing.highlight(60), drawing.highlightInViewPorts(true);
        expectNoChange("selected");
        view.SetIsPrintSeting(false);
        drawing.paint();
        // Proves that the selection is visible at all outside print setup; otherwise equal
        // pictures would say nothing.
        EXPECT_FALSE(picture::same(unselected.first, drawing.window())) << form.name;
        view.SetIsPrintSeting(true);
        expectNoChange("switched on");
    }
}

// They are drawn anew by parts.
TEST(Redraw, LeavesNothingOfLargeCurvesAndWideLines) {
    constexpr int kWidth = 800, kHeight = 600;
    constexpr KtGePoint2d kMiddle{kWidth / 2, kHeight / 2};
    const struct {
        const char* what;
        // How many times larger the visible area is while the curve is built. With 16 it is 12,800
        // units wide, so the circle looks small and gets few chords, which show(1) then enlarges.
        double nearer;  // than they were built
        std::function<void(GraphUnitOpt&)> build;
    } cases[] = {
        {"a circle of few chords", 16,
         [&](GraphUnitOpt& builder) {
             builder.circle({kMiddle.x, kMiddle.y, 0}, 250);
         }},
        // Turned views draw them along their own axes. One is in sight just where two that are stored meet far away.
        {"a huge circle of twenty chords", 90'000,
         [&](GraphUnitOpt& builder) {
             constexpr double kRadius = 900'000, kChord = M_PI / 10;
             const double middle = builder.GetViewData()->GetViewAng() + kChord / 2;
             const double corner = std::round(middle / kChord) * kChord;
             // The middle of a chord is kRadius * cos(kChord / 2) from the centre; dividing by the
             // other cosine gives the distance along the ray to the nearest stored corner. In a
             // view not turned that is the full 900,000, in one turned by 0.5 about 889,300. The
             // centre is moved away by it, so the crossing lies in the middle of the view.
             const double away = kRadius * std::cos(kChord / 2) / std::cos(corner - middle);
             builder.circle({kMiddle.x - away * std::cos(corner), kMiddle.y - away * std::sin(corner), 0}, kRadius);
         }},
        {"a thin ring with a coarser outline", 1,
         [&](GraphUnitOpt& builder) {
             constexpr double kRadius = 250.3, kHalfWidth = 0.2;
             constexpr int kSides = 24;
             std::vector<KtGePoint2d> outline;
             KyExtents box;
             // Runs along the outer edge and back along the inner one, 25 points each, so both are
             // closed. The sides of the outline cut about 2.1 units inside the true circle, far
             // more than the ring's thickness of 0.4, so the area to draw anew cannot be taken
             // from one of the two alone.
             for (const int side : {1, -1})
                 for (int i = 0; i <= kSides; ++i) {
                     const double angle = (side * i + 0.5) * 2 * M_PI / kSides, radius = kRadius + side * kHalfWidth;
                     outline.push_back(kMiddle + KtGeVector2d(std::cos(angle), std::sin(angle)) * radius);
                     box.addPoint(outline.back());
                 }
             builder.PlArcFill(kMiddle, kRadius, 0, 2 * M_PI, outline, 2 * kHalfWidth, box.minPoint(), box.maxPoint());
         }},
        {"a curve that hardly bends from point to point", 1,
         [&](GraphUnitOpt& builder) {
             constexpr double kRadius = 100'000;
             std::vector<KtGePoint2d> points;
             // The points are about 100 units apart, and the curve strays only 0.0125 from the
             // chord between two of them. It is shifted so that the point at angle 0.8 lies in the
             // middle of the view.
             for (double angle = 0; angle < 1.5; angle += 0.001)
                 points.push_back(kMiddle +
                                  KtGeVector2d(std::cos(angle) - std::cos(0.8), std::sin(angle) - std::sin(0.8)) *
                                      kRadius);
             builder.Lines(points, false, false);
         }},
        {"a pipe", 1,
         [](GraphUnitOpt& builder) {
             builder.PlLineFill({{100, 120}, {700, 480}, {720, 440}, {120, 80}}, 45, {110, 100}, {710, 460}, {100, 80},
                                {720, 480});
         }},
    };
    for (const auto& c : cases)
        for (const double angle : {0.0, 0.5, 2.0}) {
            View view(kWidth, kHeight);
            KyViewData& data = *KyDisplay::ViewData(view.display);
            const auto show = [&](double scale) {
                const KtGeVector2d half = KtGeVector2d(kWidth, kHeight) * (scale / 2);
                const KtGePoint2d from = kMiddle - half, to = kMiddle + half;
                data.ZoomW(from.x, from.y, to.x, to.y, &angle);
            };
            // Done before the unit is built, because such a zoom can empty the index. The unit has
            // to survive the show(1) that follows.
            data.ZoomWindowOfAlwaysReCalc(0, 0, kWidth, kHeight, &angle, 100'000);
            show(c.nearer);
            GraphUnitOpt& builder = view.entity();
            c.build(builder);
            show(1);
            view.paint();
            // Makes sure that the curve is in sight; without it the comparison after the removal
            // would hold for an empty view as well.
            ASSERT_FALSE(picture::same(picture::Sheet(kWidth, kHeight), view.window())) << c.what;
            KyDisplay::RemoveSpaceData(builder.GetLastGraphUnitData(), view.display);
            view.paint();
            EXPECT_TRUE(view.staysWhenRedrawn()) << c.what << ", turned by " << angle;
        }
}
}  // namespace
