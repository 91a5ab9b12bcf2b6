// The geometry templates beside Boost.Geometry: the same figures, and as `answer` the same result.
#include <benchmark/benchmark.h>

#include <boost/geometry.hpp>
#include <boost/geometry/geometries/geometries.hpp>
#include <random>

#include "exgeo/ExGeo.h"

namespace {

namespace bg = boost::geometry;
using Point = bg::model::d2::point_xy<double>;
using Polygon = bg::model::polygon<Point, false>;

// Points around the window (0, 0)-(1000, 1000), half of them outside of it.
std::vector<Kyexgeo::point2d<double>> scattered(std::size_t n) {
    std::mt19937 random(1);
    // 1,000 of 1,400 along each axis fall into the window, so about 51 in 100 points are inside.
    std::uniform_real_distribution<double> place(-200, 1200);
    std::vector<Kyexgeo::point2d<double>> r(n);
    // Values in braces are evaluated from left to right, so x is always drawn before y.
    for (auto& p : r) p = {place(random), place(random)};
    return r;
}
// A star-shaped outline about the window's centre with radii from `least` to `most`.
std::vector<Kyexgeo::point2d<double>> star(std::size_t n, double least, double most) {
    std::mt19937 random(1);
    std::uniform_real_distribution<double> radius(least, most);
    std::vector<Kyexgeo::point2d<double>> r;
    // The 360. makes the division a floating one: with n = 100, i = 1 gives 3.6 degrees. The last
    // corner stops one step short of 360, so the first is not repeated.
    for (std::size_t i = 0; i < n; ++i)
        r.push_back(Kyexgeo::point_at_angle(Kyexgeo::make_point(500., 500.), 360. * i / n, radius(random)));
    return r;
}

void clip(benchmark::State& state, const std::vector<Kyexgeo::point2d<double>>& outline) {
    const auto window = Kyexgeo::make_rectangle(0., 0., 1000., 1000.);
    const auto polygon = Kyexgeo::make_polygon(outline);
    // Lives outside the loop and is passed to each round again; after the loop it holds the last
    // result, whose area is the answer.
    Kyexgeo::polygon<double, 2> out(0);
    for (auto _ : state) {
        Kyexgeo::clip_polygon_to_rectangle(window, polygon, out);
        benchmark::DoNotOptimize(out[0]);
    }
    state.counters["answer"] = Kyexgeo::polygon_area(out);
}
void clip_by_boost(benchmark::State& state, const std::vector<Kyexgeo::point2d<double>>& outline) {
    const bg::model::box<Point> window(Point(0, 0), Point(1000, 1000));
    Polygon polygon;
    for (const auto& p : outline) bg::append(polygon, Point(p.x, p.y));
    // The outline comes open and is appended as it is. This adds the closing point and makes the
    // ring counterclockwise, as Polygon is declared.
    bg::correct(polygon);
    std::vector<Polygon> out;
    for (auto _ : state) {
        // The intersection only appends; left uncleared, the pieces would pile up from round to
        // round and so would the answer.
        out.clear();
        bg::intersection(window, polygon, out);
        benchmark::DoNotOptimize(out.data());
    }
    state.counters["answer"] = 0;
    // The window may cut the star into several pieces, so the answer is the sum of their areas and
    // comparable with the single area in clip().
    for (const Polygon& p : out) state.counters["answer"] += bg::area(p);
}

// Calls f with each three neighbours among 1,000 points; the answer is the sum of its results.
template <class P, class F>
void for_each_triple(benchmark::State& state, F f) {
    std::vector<P> points;
    // Both libraries get the same coordinates, copied into their own point type before the timing
    // starts.
    for (const auto& p : scattered(1002)) points.push_back(P{p.x, p.y});
    double sum = 0;
    for (auto _ : state) {
        sum = 0;
        // With 1,002 points i runs from 0 to 999, which is the 1,000 items counted for each round
        // below.
        for (std::size_t i = 0; i + 2 < points.size(); ++i) sum += f(points[i], points[i + 1], points[i + 2]);
        benchmark::DoNotOptimize(sum);
    }
    state.counters["answer"] = sum;
    state.SetItemsProcessed(state.iterations() * 1000);
}

// Built once at start-up, outside all timing, and shared by the benchmarks of both libraries.
const auto crossing = star(100, 400, 900), inside = star(100, 200, 480);
// The second argument is only the name in the report, the third the outline handed to clip().
BENCHMARK_CAPTURE(clip, crossing, crossing);
BENCHMARK_CAPTURE(clip_by_boost, crossing, crossing);
BENCHMARK_CAPTURE(clip, inside, inside);
BENCHMARK_CAPTURE(clip_by_boost, inside, inside);

void distance_to_segment(benchmark::State& state) {
    // The first point of a triple is measured against the segment between the other two.
    for_each_triple<Kyexgeo::point2d<double>>(state, [](const auto& p, const auto& a, const auto& b) {
        return Kyexgeo::distance_to_segment(p, Kyexgeo::make_segment(a, b));
    });
}
void distance_to_segment_by_boost(benchmark::State& state) {
    for_each_triple<Point>(state, [](const auto& p, const auto& a, const auto& b) {
        // Only refers to its end points, so no copying is timed.
        return bg::distance(p, bg::model::referring_segment<const Point>(a, b));
    });
}
BENCHMARK(distance_to_segment);
BENCHMARK(distance_to_segment_by_boost);

void orientation(benchmark::State& state) {
    // Unlike in the distances, the tested point is the last of the three; the Boost version keeps
    // the same order, or the answers would differ.
    for_each_triple<Kyexgeo::point2d<double>>(
        state, [](const auto& a, const auto& b, const auto& p) { return Kyexgeo::orientation(a, b, p); });
}
void orientation_by_boost(benchmark::State& state) {
    for_each_triple<Point>(state, [](const auto& a, const auto& b, const auto& p) {
        // The result is a sign, 1 for left, -1 for right and 0 for on the line, so the answer is
        // the surplus of left turns.
        return bg::strategy::side::side_by_triangle<>::apply(a, b, p);
    });
}
BENCHMARK(orientation);
BENCHMARK(orientation_by_boost);

}  // namespace
