// Lists of units drawn into a picture of 1920 x 1080, each beside the same done with cairo on the same kind of pixels:
// a million short lines, ten thousand fills with a hole, fifty thousand characters, plain and smoothed.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <random>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;

constexpr int kWidth = 1920, kHeight = 1080;

std::vector<Line> shortLines() {
    std::mt19937 random(1);
    std::vector<Line> lines(1000000);
    for (Line& line : lines) {
        const double x = 5 + random() % (kWidth - 10) + 0.5, y = 5 + random() % (kHeight - 10) + 0.5;
        const double angle = random() % 360 * 0.01745, length = 3 + random() % 3;
        line = {{x, y}, {x + std::round(length * std::cos(angle)), y + std::round(length * std::sin(angle))}};
    }
    return lines;
}
// An outer loop of up to 60 pixels, and a hole of half its size.
std::vector<std::vector<Line>> fills() {
    std::mt19937 random(2);
    std::vector<std::vector<Line>> fills(10000);
    for (auto& fill : fills) {
        const KtGePoint2d at(30 + random() % (kWidth - 60) + 0.5, 30 + random() % (kHeight - 60) + 0.5);
        const double radius = 5 + random() % 25;
        fill = {circle(at, radius, radius, 0, 2 * M_PI, 16), circle(at, radius / 2, radius / 2, 0, 2 * M_PI, 16)};
    }
    return fills;
}

// The text of a page, in characters of 16 pixels.
KtGePoint2d placeOf(int character) {
    return {(character * 11) % (kWidth - 20) + 4.5, (character * 11) / (kWidth - 20) * 3 % (kHeight - 20) + 4.5};
}
constexpr int kCharacters = 50000;

struct Drawing {
    KyViewData view{nullptr, kWidth, kHeight};
    Scene scene{view};
    KyDIBSectionDC picture{CRect(0, 0, kWidth, kHeight), nullptr, 0, 0, 0};
    Drawing() { scene.property(0xFF8000); }

    void run(benchmark::State& state) {
        std::int64_t order = 0;
        for (Unit* unit = scene.chains.back(); unit; unit = unit->nextResult) unit->drawOrder = order++;
        view.SetHightQualityDraw(state.range(0) != 0);
        for (auto _ : state) GraphUnitDraw(scene.chains, view).GetParam(&picture, false);
    }
};

struct Cairo {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, kHeight);
    cairo_t* context = cairo_create(surface);
    explicit Cairo(const benchmark::State& state) {
        cairo_set_antialias(context, state.range(0) ? CAIRO_ANTIALIAS_DEFAULT : CAIRO_ANTIALIAS_NONE);
        cairo_set_source_rgb(context, 1, 0.5, 0);
        cairo_set_line_width(context, 1);
    }
    ~Cairo() {
        cairo_destroy(context);
        cairo_surface_destroy(surface);
    }
    void loop(const Line& line) const {
        for (const KtGePoint2d& p : line) cairo_line_to(context, p.x, p.y);
        cairo_close_path(context);
    }
};

void lines(benchmark::State& state) {
    Drawing drawing;
    for (const Line& line : shortLines()) drawing.scene.line(line[0], line[1]);
    drawing.run(state);
}
void linesCairo(benchmark::State& state) {
    const Cairo cairo(state);
    const auto all = shortLines();
    for (auto _ : state)
        for (const Line& line : all) {
            cairo_move_to(cairo.context, line[0].x, line[0].y);
            cairo_line_to(cairo.context, line[1].x, line[1].y);
            cairo_stroke(cairo.context);
        }
}

void fillsWithHoles(benchmark::State& state) {
    Drawing drawing;
    for (const auto& loops : fills()) drawing.scene.solid(loops, {0, 1});
    drawing.run(state);
}
void fillsWithHolesCairo(benchmark::State& state) {
    const Cairo cairo(state);
    cairo_set_fill_rule(cairo.context, CAIRO_FILL_RULE_EVEN_ODD);
    const auto all = fills();
    for (auto _ : state)
        for (const auto& loops : all) {
            for (const Line& loop : loops) cairo.loop(loop);
            cairo_fill(cairo.context);
        }
}

void characters(benchmark::State& state) {
    Ky::SetIsSpecialDrawTTT(false);  // outlines, not fonts, on the smoothed picture too
    Drawing drawing;
    for (int i = 0; i < kCharacters; ++i) drawing.scene.character(wchar_t('a' + i % 26), placeOf(i), 16);
    drawing.run(state);
}
void charactersCairo(benchmark::State& state) {
    const Cairo cairo(state);
    Drawing drawing;
    std::vector<std::vector<Line>> all;
    for (int i = 0; i < kCharacters; ++i) {
        const Unit& unit = drawing.scene.character(wchar_t('a' + i % 26), placeOf(i), 16);
        all.emplace_back();
        const auto* contour = unit.record<SpaceData::stuTrueTypePropery>().contours;
        for (; contour; contour = contour->next) {
            Line& line = all.back().emplace_back();
            for (unsigned p = 0; p < contour->count; ++p)
                line.push_back({drawing.view.Display_LxToVVxDoubleEx(contour->x[p], contour->y[p]),
                                drawing.view.Display_LyToVVyDoubleEx(contour->x[p], contour->y[p])});
        }
    }
    for (auto _ : state)
        for (const auto& contours : all) {
            for (const Line& c : contours) {
                cairo_move_to(cairo.context, c[0].x, c[0].y);
                for (std::size_t i = 1; i + 2 < c.size(); i += 3)
                    cairo_curve_to(cairo.context, c[i].x, c[i].y, c[i + 1].x, c[i + 1].y, c[i + 2].x, c[i + 2].y);
            }
            cairo_fill_preserve(cairo.context);
            cairo_stroke(cairo.context);
        }
}

// 0: plain, 1: smoothed.
BENCHMARK(lines)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(linesCairo)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(fillsWithHoles)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(fillsWithHolesCairo)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(characters)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(charactersCairo)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
}  // namespace
