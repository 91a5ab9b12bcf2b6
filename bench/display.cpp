// Paints of a view with a million lines, after all that a user does to it, beside a copy of its picture and the same
// lines drawn by cairo.
#include <cstring>
#include <functional>

#include "bench/common/CairoPicture.h"
#include "bench/common/Measure.h"
#include "bench/common/View.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawBackGroundBase.h"
#include "inc/KyExtents.h"
#include "inc/SpaceDataForGet.h"

namespace {
using namespace bench;

// One object, made by kept on first use, serves all the benchmarks below in the order of their
// registration, and some replace its drawing for good. Those that need longLines must therefore be
// registered before the first that calls giveDrawOrders, which empties it.
struct Here : View {
    using Units = std::vector<const SpaceData::stuGraphUnit*>;

    Here() {
        build(millionLines(), line);
        build(lines(16, 1000, 1800, 0), [this](GraphUnitOpt& builder, const Line& l) {
            line(builder, l);
            // A pointer into the index, of no use after clear; so wherever the drawing is cleared,
            // longLines is emptied too.
            longLines.push_back(builder.GetLastGraphUnitData());
        });
    }
    // In place of what was selected.
    void select(Units units) {
        // The old ones are let go first, so a unit in both lists ends up selected. These pointers
        // are used again on the next call, so a unit must be let go before it is removed from the
        // index.
        for (const auto* unit : selected_) KyDisplay::SetEntityDisplayDataVirtualFalg(unit, false);
        selected_ = std::move(units);
        for (const auto* unit : selected_) KyDisplay::SetEntityDisplayDataVirtualFalg(unit, true);
    }
    // Selects the line on which the user clicks.
    void click(KtGePoint2d at) {
        const std::unique_ptr<SpaceDataForGetPoint> found(KyDisplay::GetDataFromPoint(at.x, at.y, display, 0));
        select(found ? Units{found->Data()} : Units{});
    }
    void giveDrawOrders() {  // to each its own
        clear();
        longLines.clear();
        build(millionLines(), [this](GraphUnitOpt& builder, const Line& l) {
            // Never set back: a second run goes on from the first one's last order, and what later
            // benchmarks build gets the order reached here.
            ++look.drawOrder;
            line(builder, l);
        });
    }
    // Removes random lines and builds them again.
    void edit() {
        clear();
        longLines.clear();
        std::vector<SpaceData::stuGraphUnit*> units;
        const auto add = [&](GraphUnitOpt& builder, const Line& l) {
            line(builder, l);
            return builder.GetLastGraphUnitData();
        };
        build(millionLines(), [&](GraphUnitOpt& builder, const Line& l) { units.push_back(add(builder, l)); });
        // 1.5 million picks among a million lines hit many more than once and leave about 22 in
        // 100 untouched. The same lines stand there at the end, only built in another order.
        std::vector<std::size_t> edited(1'500'000);
        std::mt19937 random(1);
        for (std::size_t& i : edited) i = random() % units.size();
        build(edited, [&](GraphUnitOpt& builder, std::size_t i) {
            KyDisplay::RemoveSpaceData(units[i], display);
            // units[i] is the unit of millionLines()[i]. The new pointer must replace the old one,
            // since a later edit may pick the same i.
            units[i] = add(builder, millionLines()[i]);
        });
    }
    // Characters in place of the lines.
    void write() {
        clear();
        longLines.clear();
        // 500,000 characters. The places reach 60 pixels beyond the view on each side, over 2040 x
        // 1200, so about 85 in 100 texts begin inside it, some 420,000 characters.
        build({millionLines().begin(), millionLines().begin() + 50'000}, trueTypeText);
    }
    // Short lines and fills in place of the lines.
    void sketch() {
        clear();
        longLines.clear();
        const auto first = millionLines().begin();
        build({first, first + 200'000}, line);
        build({first, first + 100'000}, triangle);
    }
    // A polyline through the whole view: a spiral of 100,000 pieces.
    void wind() {
        std::vector<KtGePoint2d> spiral;
        for (int i = 0; i <= 100'000; ++i) {
            // The angle ends at 250, almost 40 turns, and the radius at 500. With the factor 1.7
            // the spiral spans x from about 110 to 1810 and y from about 40 to 1040, inside the
            // view.
            const double angle = i / 400.0, radius = i / 200.0;
            spiral.emplace_back(kWidth / 2 + 1.7 * radius * std::cos(angle), kHeight / 2 + radius * std::sin(angle));
        }
        // The single 0 is a dummy place: the figure runs once and makes one entity.
        build<int>({0}, [&](GraphUnitOpt& builder, int) { builder.Lines(spiral, false, false); });
    }
    // 100,000 short lines and fills in place of the lines, and an outline over them that is selected and let go.
    void measureHovers(State& state, const std::function<void(GraphUnitOpt&)>& outline) {
        clear();
        longLines.clear();
        const auto first = millionLines().begin();
        build({first, first + 50'000}, line);
        build({first, first + 50'000}, triangle);
        const SpaceData::stuGraphUnit* unit = nullptr;
        build<int>({0}, [&](GraphUnitOpt& builder, int) {
            outline(builder);
            unit = builder.GetLastGraphUnitData();
        });
        paint();
        // Each iteration has two paints, one with the outline selected and one without, and leaves
        // the selection empty.
        for (auto _ : state) {
            select({unit});
            paint();
            select({});
            paint();
        }
    }
    // A sheet in place of the lines: viewports onto 40,000 lines each, between these parts of its width and height.
    void layOut(const std::vector<double>& columns = {0, 0.5, 1}, const std::vector<double>& rows = {0, 0.5, 1}) {
        clear();
        longLines.clear();
        for (std::size_t i = 1; i < rows.size(); ++i)
            for (std::size_t j = 1; j < columns.size(); ++j) {
                const KtGePoint3d from(columns[j - 1] * kWidth, rows[i - 1] * kHeight, 0);
                const KtGePoint3d to(columns[j] * kWidth, rows[i] * kHeight, 0);
                // From here data and build work on the new display, since both use the member. The
                // sheet's handle must be put back before ViewPort is built, or it would go into
                // the model.
                void* const sheet = std::exchange(display, KyDisplay::InitDisplay(nullptr));
                data().SetViewSize(int(to.x - from.x), int(to.y - from.y), false);
                // The whole 1920 x 1080 goes into each viewport: with the default parts that is
                // 960 x 540 pixels, half the size.
                data().ZoomW(0, 0, kWidth, kHeight);
                // lines uses a fixed seed, so each viewport shows the same ones.
                build(lines(40'000, 2, 60, 0), line);
                void* const model = std::exchange(display, sheet);
                build<int>({0}, [=](GraphUnitOpt& builder, int) { builder.ViewPort(from, to, {}, model, 0); });
            }
    }
    // Lines are removed and built again.
    void measureEdits(State& state, const std::vector<Line>& places) {
        std::vector<SpaceData::stuGraphUnit*> units;
        const auto edit = [&] {
            // exchange hands over the old list and leaves units empty for the build below. On the
            // first call there is nothing to remove.
            for (auto* unit : std::exchange(units, {})) KyDisplay::RemoveSpaceData(unit, display);
            build(places, [&](GraphUnitOpt& builder, const Line& l) {
                line(builder, l);
                units.push_back(builder.GetLastGraphUnitData());
            });
            paint();
        };
        // Not timed, so that each timed edit removes as many lines as it builds.
        edit();
        for (auto _ : state) edit();
    }
    // A live display in place of the lines. Each of its 50,000 elements is a line and a fill, two entities that are
    // removed and at once built again where they were; 500 elements at each paint.
    void measureRenewals(State& state) {
        clear();
        longLines.clear();
        const std::vector<Line> all = lines(50'000, 5, 12), renewed(all.begin(), all.begin() + 500);
        // Two slots for each element, line then fill, null until first built.
        std::vector<SpaceData::stuGraphUnit*> units(2 * all.size());
        const auto renew = [&](const std::vector<Line>& places) {
            // unit starts at the first slot at each call of renew and moves on by two for each
            // place.
            build(places, [&, unit = units.begin()](GraphUnitOpt& builder, const Line& l) mutable {
                for (const auto figure : {line, triangle}) {
                    if (*unit) KyDisplay::RemoveSpaceData(*unit, display);
                    // build numbers by place, but here each figure is an entity: the element at
                    // index 3 has slots 6 and 7 and so the entities 7 and 8. A renewed figure gets
                    // its old number back.
                    builder.ReInitOpt(unit - units.begin() + 1);
                    builder.SetDisplayParam(&look);
                    figure(builder, l);
                    *unit++ = builder.GetLastGraphUnitData();
                }
            });
            paint();
        };
        renew(all);
        for (auto _ : state) renew(renewed);
    }
    Units longLines;  // across the view

private:
    static void triangle(GraphUnitOpt& builder, const Line& l) {
        // aside is across turned by a right angle and halved: from (0, 0) to (10, 0) the third
        // corner is (0, 5).
        const KtGeVector2d across = l.to - l.from, aside(-across.y / 2, across.x / 2);
        GraphUnitOpt::stuLoop loop;
        KyExtents box;
        for (const KtGePoint2d& p : {l.from, l.to, l.from + aside}) loop.points.append(p), box.addPoint(p);
        const KtGePoint2d min = box.minPoint(), max = box.maxPoint();
        loop.minX = min.x, loop.minY = min.y, loop.maxX = max.x, loop.maxY = max.y;
        builder.SolidFill({loop}, min.x, min.y, max.x, max.y, false, 255, false);
    }

    Units selected_;
};
struct Memcpy {
    static constexpr const char* kName = "memcpy of the picture";
    // to is a copy of from, so from must be declared first. Each has 1920 x 1080 x 4 bytes, about
    // 8.3 million.
    std::vector<DWORD> from = std::vector<DWORD>(kWidth * kHeight, 1), to = from;
    void paint() { std::memcpy(to.data(), from.data(), to.size() * sizeof(DWORD)); }
};
struct Cairo : CairoPicture {
    void giveDrawOrders() {}  // they are drawn as they come
    void edit() {}
    void redraw() {
        // Nothing is wiped first: without smoothing the same lines paint the same pixels again, so
        // the count of painted ones stays.
        for (const Line& l : millionLines()) line(l.from, l.to);
    }
};

// A grid under the drawing, which moves with it.
class Grid : public KyDrawBackGroundBase {
public:
    Grid() { Ky::SetDrawBackGrondCall(this); }
    // Takes back the registration, so no later paint calls a grid that is gone.
    ~Grid() override { Ky::SetDrawBackGrondCall(nullptr); }
    void DrawBackGround(KyDocBase* document, KyBmpDC* picture, int& keep) override {
        constexpr int kStep = 50;
        const KyViewData& view = *KyDisplay::ViewData(document->DisplayHandle());
        const KtGePoint3d origin = view.DpointToVpoint(KtGePoint2d::kOrigin);
        // The remainder keeps its sign: an origin at 16 starts the grid at 16, one at -16 starts
        // it at -16, outside, and it goes on at 34. Both fit the origin.
        const auto first = [](double at) { return int(std::lround(at)) % kStep; };
        const auto fill = [picture](const CRect& area) { picture->FillSolidRect(&area, 0x404040); };
        for (int x = first(origin.x); x < kWidth; x += kStep) fill({x, 0, x + 1, kHeight});
        for (int y = first(origin.y); y < kHeight; y += kStep) fill({0, y, kWidth, y + 1});
        keep = 1;
    }
};

struct Form {
    const char* name;
    bool isSmooth, hasWidths;
};
// kWide is smoothed too. kPlain adds nothing to the name.
constexpr Form kPlain{"", false, false}, kSmooth{", smoothed", true, false}, kWide{", with widths", true, true};

// What the user does to the million lines, in some of the forms that a view may have.
template <class Act>
void used(const std::string& what, std::initializer_list<Form> forms, Act act) {
    for (const Form& form : forms)
        measure(what + form.name, [=](State& state) {
            Here& view = kept<Here>();
            view.setForm(form.isSmooth, form.hasWidths);
            // Paints in the new form before act, so the change of form is not timed.
            view.redraw();
            act(view, state);
            // Others share this view: no pointer may stay selected that a later clear makes void,
            // and the benchmarks made by compare count on the plain form.
            view.select({});
            view.setForm(false, false);
        });
}
}  // namespace

void bench::benchmarks() {
    compare<Here, Memcpy>("A paint when nothing has changed", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        drawing.paint();
        for (auto _ : state) {
            drawing.paint();
            benchmark::ClobberMemory();
        }
    });
    used("A pan by 16 pixels over a million lines", {kPlain, kSmooth, kWide},
         [](Here& view, State& state) { view.measurePans(state); });
    used("A pan in a turned view", {kPlain, kSmooth}, [](Here& view, State& state) {
        const double angle = 0.5;
        view.data().ZoomW(0, 0, kWidth, kHeight, &angle);
        view.measurePans(state);
        const double none = 0;
        view.data().ZoomW(0, 0, kWidth, kHeight, &none);
    });
    used("A pan with a line selected", {kPlain, kWide}, [](Here& view, State& state) {
        view.select({view.longLines[0]});
        view.measurePans(state);
    });
    used("A pan over a grid", {kPlain, kSmooth}, [](Here& view, State& state) {
        // Lives through the pans; measurePans redraws first, so the grid is in the picture before
        // the timing.
        const Grid grid;
        view.measurePans(state);
    });
    for (const SIZE size : {SIZE{4096, 2304}, SIZE{5120, 2160}})
        used("A pan in a view of " + std::to_string(size.cx) + " × " + std::to_string(size.cy), {kPlain},
             [size](Here& view, State& state) {
                 // The width still shows 1920 units, so at 5120 x 2160 the height shows 1920 *
                 // 2159 / 5120, about 810 of the 1080.
                 view.resize(size.cx, size.cy);
                 view.measurePans(state);
                 view.resize(kWidth, kHeight);
             });
    used("A click that selects one of a million lines", {kPlain, kWide}, [](Here& view, State& state) {
        std::size_t i = 0;
        for (auto _ : state) {
            view.click(millionLines()[i++ % 1000].from);
            view.paint();
        }
    });
    used("One of a million lines moved", {kPlain, kWide}, [](Here& view, State& state) {
        SpaceData::stuGraphUnit* moved = nullptr;
        std::size_t i = 0;
        for (auto _ : state) {
            if (moved) KyDisplay::RemoveSpaceData(moved, view.display);
            view.build({millionLines()[i++ % 1000]}, [&moved](GraphUnitOpt& builder, const Line& l) {
                line(builder, l);
                moved = builder.GetLastGraphUnitData();
            });
            view.paint();
        }
    });
    used("16 lines across the view selected at once", {kPlain, kWide}, [](Here& view, State& state) {
        for (auto _ : state) {
            view.select(view.longLines);
            view.paint();
            state.PauseTiming();
            view.select({});
            view.paint();
            state.ResumeTiming();
        }
    });
    used("A selected level line made longer in a turned view", {kPlain, kWide}, [](Here& view, State& state) {
        const double angle = 0.5, none = 0;
        view.data().ZoomW(0, 0, kWidth, kHeight, &angle);
        SpaceData::stuGraphUnit* unit = nullptr;
        double length = 1900;
        const auto edit = [&] {
            // Must come before the removal, since select still touches the unit it lets go.
            view.select({});
            if (unit) KyDisplay::RemoveSpaceData(unit, view.display);
            // 1900 becomes 1700, then 1900 again.
            length = 3600 - length;  // and shorter again
            view.build({{{0, 540}, {length, 540}}}, [&](GraphUnitOpt& builder, const Line& l) {
                line(builder, l);
                unit = builder.GetLastGraphUnitData();
            });
            view.select({unit});
            view.paint();
        };
        edit();
        for (auto _ : state) edit();
        view.select({});
        KyDisplay::RemoveSpaceData(unit, view.display);
        view.data().ZoomW(0, 0, kWidth, kHeight, &none);
    });
    compare<Here, Cairo>("A redraw of a million lines of 2 to 60 pixels", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
    compare<Here, Cairo>("The same, each with its own draw order", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        drawing.giveDrawOrders();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
    compare<Here, Cairo>("The same after 1.5 million edits", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        drawing.edit();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
    const std::vector<Line> scattered = lines(100, 5, 12), ten(scattered.begin(), scattered.begin() + 10);
    used("100 scattered edits among 300,000 shapes", {kPlain, kSmooth, kWide}, [=](Here& view, State& state) {
        view.sketch();
        view.measureEdits(state, scattered);
    });
    used("The same beside a polyline of 100,000 vertices", {kPlain, kSmooth, kWide}, [=](Here& view, State& state) {
        view.sketch();
        view.wind();
        view.measureEdits(state, scattered);
    });
    used("500 elements, each removed and at once built anew where it was", {kPlain, kSmooth, kWide},
         [](Here& view, State& state) { view.measureRenewals(state); });
    const std::vector<KtGePoint2d> frame{{20, 20}, {1900, 20}, {1900, 1060}, {20, 1060}, {20, 20}};
    std::vector<KtGePoint2d> contour;
    for (int i = 0; i < 800; ++i) {
        // Dividing by 799 brings the last of the 800 points round to the first. r stays within 0.8
        // to 1.2, so x stays within 24 to 1896 and y within 24 to 1056.
        const double a = i * 2 * M_PI / 799, r = 1 + 0.15 * std::sin(7 * a) + 0.05 * std::sin(31 * a);
        contour.emplace_back(960 + 780 * r * std::cos(a), 540 + 430 * r * std::sin(a));
    }
    const std::pair<const char*, std::function<void(GraphUnitOpt&)>> outlines[] = {
        {"a sheet's frame", [=](GraphUnitOpt& builder) { builder.Lines(frame, false, false); }},
        {"a contour line", [=](GraphUnitOpt& builder) { builder.Lines(contour, false, false); }},
        {"a circle",
         [](GraphUnitOpt& builder) {
             builder.circle({960, 540, 0}, 500);
         }},
        {"a pipe", [](GraphUnitOpt& builder) {
             // A slanting band given by four corners. The next two points are the middles of its
             // short ends, as (206, 108) and (200, 119) give (203, 113.5), and the last two span
             // its box.
             builder.PlLineFill({{206, 108}, {1706, 908}, {1700, 919}, {200, 119}}, 12, {203, 113.5}, {1703, 913.5},
                                {200, 108}, {1706, 919});
         }}};
    // outline is copied into the lambda, as the array is gone when the benchmark runs.
    for (const auto& [what, outline] : outlines)
        used(std::string("A hover over ") + what + " among 100,000 shapes", {kPlain, kWide},
             [=](Here& view, State& state) { view.measureHovers(state, outline); });
    used("A hover over a border 300 times as long as the view", {kPlain, kWide}, [](Here& view, State& state) {
        const auto makeSquare = [&view](double factor) {
            view.data().ZoomWindowOfAlwaysReCalc(0, 0, kWidth, kHeight, nullptr, factor);
        };
        makeSquare(1000);
        std::vector<KtGePoint2d> border;
        // 61 points 9600 apart in x, 576,000 in all or 300 times 1920. The border passes the
        // view's middle at i = 0; i % 2 is 1, 0 or -1, which keeps it from being one straight
        // line.
        for (int i = -30; i <= 30; ++i) border.emplace_back(960 + i * 9600, 540 + i * 3000 + i % 2 * 100);
        view.measureHovers(state, [&](GraphUnitOpt& builder) { builder.Lines(border, false, false); });
        makeSquare(-1);
    });
    used("10 scattered edits on a sheet with four viewports", {kPlain, kWide}, [=](Here& view, State& state) {
        view.layOut();
        view.measureEdits(state, ten);
    });
    used("A line from corner to corner moved there", {kPlain, kWide}, [](Here& view, State& state) {
        view.layOut();
        // Runs through the sheet's middle, so across two of the four viewports.
        view.measureEdits(state, {{{30, 20}, {kWidth - 30, kHeight - 20}}});
    });
    used("A redraw of a sheet with ten viewports in a view of 5120 × 2160", {kPlain}, [](Here& view, State& state) {
        // Six bounds across and three down make 5 x 2 viewports, the first of 192 x 432 units.
        view.layOut({0, 0.1, 0.25, 0.45, 0.7, 1}, {0, 0.4, 1});
        view.resize(5120, 2160);
        for (int i = 0; i < 2; ++i) view.redraw();  // they get the memory
        for (auto _ : state) view.redraw();
        view.resize(kWidth, kHeight);
    });
    measure("A pan over 400,000 characters, with widths", [](State& state) {
        // Registered without used, this one sets the form itself and leaves text and widths
        // behind. It is the last to use the view; one registered after it must set both anew.
        Here& view = kept<Here>();
        view.write();
        view.setForm(true, true);
        view.measurePans(state);
    });
}
