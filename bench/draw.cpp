// Lists of units drawn into a picture, beside the same done with cairo.
#include "bench/common/CairoPicture.h"
#include "bench/common/Measure.h"
#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/draw/Scene.h"

namespace {
using namespace bench;
using Loops = std::vector<scene::Line>;

// First the figures are added, then they are drawn.
class Here {
public:
    explicit Here(bool smooth) {
        scene_.property(0xFFFFFF);
        // Smoothing is fixed here, before any drawing; drawn() makes a new object for each form.
        view_.SetHightQualityDraw(smooth);
    }
    void line(const Line& line) { add(scene_.line(line.from, line.to)); }
    void area(const Loops& loops) { add(scene_.solid(loops, {0, 1})); }
    void character(wchar_t code, KtGePoint2d at) { add(scene_.character(code, at, 16)); }
    // Smoothed characters through the system's font, without an edge; else all as outlines.
    void useFont(bool on) { Ky::SetIsSpecialDrawTTT(on); }
    // Walks the chains without changing the lists here, so it can be called again and again on one
    // scene.
    void draw() { GraphUnitDraw(scene_.chains, view_).GetParam(&sheet_, false); }
    platform::Surface picture() const { return sheet_.surface(); }

    // The last character's outline in pixels: runs of Bezier curves.
    Loops outline() const {
        // Needs a character() call just before it: last_ starts as null, and the record it points
        // to is read as a character's.
        Loops contours;
        const auto* contour = last_->record<SpaceData::stuTrueTypePropery>().contours;
        for (; contour; contour = contour->next) {
            scene::Line& line = contours.emplace_back();
            for (unsigned p = 0; p < contour->count; ++p)
                line.emplace_back(view_.Display_LxToVVxDoubleEx(contour->x[p], contour->y[p]),
                                  view_.Display_LyToVVyDoubleEx(contour->x[p], contour->y[p]));
        }
        return contours;
    }

private:
    // Numbers the units 0, 1, 2 and so on in the order of adding, and keeps the newest for
    // outline().
    void add(scene::Unit& unit) {
        unit.drawOrder = order_++;
        last_ = &unit;
    }

    // Must stay above scene_ and sheet_: members are initialised in the order of declaration, and
    // both are built from view_.
    KyViewData view_{nullptr, kWidth, kHeight};
    scene::Scene scene_{view_};
    scene::Sheet sheet_{view_};
    std::int64_t order_ = 0;
    const scene::Unit* last_ = nullptr;
};

// Offers the same calls as Here, so one template can fill and draw either. Figures wait in lists
// until draw(), which keeps the lists for the next round.
class Cairo : public CairoPicture {
public:
    // With the even-odd rule the space between the two loops of a ring is filled and the middle
    // stays empty, whichever way the loops run.
    explicit Cairo(bool smooth) : CairoPicture(smooth) { cairo_set_fill_rule(context, CAIRO_FILL_RULE_EVEN_ODD); }
    void line(const Line& line) { lines_.push_back(line); }
    void area(const Loops& loops) { areas_.push_back(loops); }
    // Takes the curves from a Here of its own, so both sides draw the same contours. This happens
    // while figures are added and is not timed.
    void character(wchar_t code, KtGePoint2d at) {
        outlines_.character(code, at);
        characters_.push_back(outlines_.outline());
    }
    void useFont(bool on) { hasEdges_ = !on; }
    void draw() {
        for (const auto& [from, to] : lines_) CairoPicture::line(from, to);
        // All loops of an area go into one path before the fill; filled one by one, a ring would
        // lose its hole.
        for (const Loops& loops : areas_) {
            for (const scene::Line& points : loops) loop(points);
            cairo_fill(context);
        }
        for (const Loops& contours : characters_) {
            for (const scene::Line& c : contours) {
                cairo_move_to(context, c[0].x, c[0].y);
                // The first point is the start, and each further three are two control points and
                // an end. Seven points give curves at i = 1 and i = 4; the loop stops at 7, as 9
                // is not below 7.
                for (std::size_t i = 1; i + 2 < c.size(); i += 3)
                    cairo_curve_to(context, c[i].x, c[i].y, c[i + 1].x, c[i + 1].y, c[i + 2].x, c[i + 2].y);
            }
            // The fill keeps the path for the stroke. Without edges the path must be dropped by
            // hand, or the next character would be filled together with this one.
            cairo_fill_preserve(context);
            hasEdges_ ? cairo_stroke(context) : cairo_new_path(context);
        }
    }

private:
    std::vector<Line> lines_;
    std::vector<Loops> areas_, characters_;
    bool hasEdges_ = true;
    Here outlines_{false};
};

template <class Add>
void drawn(const std::string& what, Add add, std::initializer_list<bool> forms = {false, true}) {
    for (const bool smooth : forms)
        compare<Here, Cairo>(what + (smooth ? ", smoothed" : ""), [=]<class Drawing>(State& state) {
            // Building and filling the drawing stay outside the timed loop, and the picture is
            // read only after it.
            Drawing drawing(smooth);
            add(drawing);
            for (auto _ : state) drawing.draw();
            answer(state, painted(drawing.picture()));
        });
}
}  // namespace

void bench::benchmarks() {
    drawn("100,000 lines of 2 to 60 pixels", [](auto& drawing) {
        for (const Line& line : lines(100'000, 2, 60)) drawing.line(line);
    });
    drawn("A million lines of 3 to 5 pixels", [](auto& drawing) {
        for (const Line& line : lines(1'000'000, 3, 5)) drawing.line(line);
    });
    drawn("100,000 filled polygons of eight corners", [](auto& drawing) {
        for (const auto& [centre, edge] : lines(100'000, 4, 30)) {
            // Only the length of the random line matters here: it becomes the radius about its
            // first end.
            const double radius = (edge - centre).length();
            drawing.area({scene::circle(centre, radius, radius, 0, 2 * M_PI, 8)});
        }
    });
    drawn("10,000 filled rings of up to 60 pixels", [](auto& drawing) {
        for (const auto& [centre, edge] : lines(10'000, 5, 30)) {
            const double radius = (edge - centre).length();
            // The inner loop has half the radius: an outer one of 30 pixels, 60 across, gets a
            // hole of radius 15.
            drawing.area({scene::circle(centre, radius, radius, 0, 2 * M_PI, 16),
                          scene::circle(centre, radius / 2, radius / 2, 0, 2 * M_PI, 16)});
        }
    });
    const auto write = [](auto& drawing) {
        // The letter follows from the place, so both sides write the same text: x = 100.7 gives
        // 100 % 26 = 22, a 'w'. This needs x not to be negative.
        for (const auto& [at, to] : lines(50'000, 16, 16)) drawing.character(wchar_t('a' + int(at.x) % 26), at);
    };
    drawn("50,000 characters of 16 pixels", [=](auto& drawing) {
        // The switch belongs to no single drawing, so each character benchmark sets it for itself
        // and does not rely on the one before.
        drawing.useFont(false);
        write(drawing);
    });
    const auto writeByFont = [=](auto& drawing) {
        drawing.useFont(true);
        write(drawing);
    };
    // Only the smoothed form runs, since unsmoothed characters would be drawn as outlines again.
    drawn("50,000 characters drawn from their font", writeByFont, {true});
}
