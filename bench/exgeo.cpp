// The geometry templates beside Boost.Geometry.
#include "exgeo/ExGeo.h"

#include <boost/geometry.hpp>
#include <boost/geometry/geometries/geometries.hpp>
#include <random>

#include "bench/common/Measure.h"

namespace {
using namespace bench;
namespace bg = boost::geometry;
constexpr double kWindow = 1000;  // from (0, 0) to (1000, 1000)

// Holds one polygon for the clipping, while the two static functions need no object. Boost below
// has the same members, so the templates can take either class.
class Here {
public:
    using Point = Kyexgeo::point2d<double>;
    explicit Here(const std::vector<Point>& outline) : polygon_(Kyexgeo::make_polygon(outline)) {}
    // The source polygon is const, so each round clips the same outline; the result stays in
    // clipped_ for clippedArea().
    void clip() { Kyexgeo::clip_polygon_to_rectangle(window_, polygon_, clipped_); }
    double clippedArea() const { return Kyexgeo::polygon_area(clipped_); }

    static double distance(const Point& p, const Point& a, const Point& b) {
        return Kyexgeo::distance_to_segment(p, Kyexgeo::make_segment(a, b));
    }
    // The tested point comes first in this signature but last in the call: the line runs from a to
    // b.
    static double side(const Point& p, const Point& a, const Point& b) { return Kyexgeo::orientation(a, b, p); }

private:
    const Kyexgeo::rectangle<double> window_ = Kyexgeo::make_rectangle(0., 0., kWindow, kWindow);
    const Kyexgeo::polygon<double, 2> polygon_;
    Kyexgeo::polygon<double, 2> clipped_{0};
};

class Boost {
public:
    static constexpr const char* kName = "Boost";
    using Point = bg::model::d2::point_xy<double>;
    explicit Boost(const std::vector<Here::Point>& outline) {
        for (const auto& p : outline) bg::append(polygon_, Point(p.x, p.y));
        // Closes the ring by repeating its first point, so 100 corners become 101 points, and
        // turns it counterclockwise, as the false in Polygon asks.
        bg::correct(polygon_);
    }
    void clip() {
        // The intersection appends to its output, so without this the pieces of earlier rounds
        // would add to the area.
        clipped_.clear();
        bg::intersection(window_, polygon_, clipped_);
    }
    double clippedArea() const { return bg::area(clipped_); }

    static double distance(const Point& p, const Point& a, const Point& b) {
        // The segment refers to a and b and copies neither.
        return bg::distance(p, bg::model::referring_segment<const Point>(a, b));
    }
    static double side(const Point& p, const Point& a, const Point& b) {
        // Gives 1 when p is to the left of the line from a to b, -1 to the right and 0 on it.
        return bg::strategy::side::side_by_triangle<>::apply(a, b, p);
    }

private:
    using Polygon = bg::model::polygon<Point, false>;
    const bg::model::box<Point> window_{Point(0, 0), Point(kWindow, kWindow)};
    Polygon polygon_;
    // A star whose tips cross the window's edge can fall into several pieces, so one polygon would
    // not be enough.
    bg::model::multi_polygon<Polygon> clipped_;
};

// A star about the window's centre, with 100 corners at distances from `least` to `most`.
void clips(const std::string& what, double least, double most) {
    // A fixed seed gives the same star to both classes and in every run.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> radius(least, most);
    std::vector<Here::Point> star;
    // Steps of 3.6 degrees: corner 25 is at 90 and the last at 356.4, so the first corner is not
    // repeated.
    for (int i = 0; i < 100; ++i)
        star.push_back(Kyexgeo::point_at_angle(Kyexgeo::make_point(kWindow / 2, kWindow / 2), 3.6 * i, radius(random)));
    compare<Here, Boost>(what, [=]<class Geometry>(State& state) {
        Geometry geometry(star);
        for (auto _ : state) {
            geometry.clip();
            // The result lies in a member and is not read in the loop; this makes the compiler
            // treat its memory as used.
            benchmark::ClobberMemory();
        }
        answer(state, geometry.clippedArea());
    });
}

// Of each three neighbours among scattered points, the first to the other two.
template <class Function>
void sums(const std::string& what, Function function) {
    compare<Here, Boost>(what, [=]<class Geometry>(State& state) {
        std::mt19937 random(1);
        std::uniform_real_distribution<double> place(0, kWindow);
        // 1,002 points make 1,000 overlapping triples, the last starting at index 999.
        std::vector<typename Geometry::Point> points(1002);
        for (auto& p : points) {
            // Separate variables fix the order of the draws, x before y, so both point types get
            // the same coordinates.
            const double x = place(random), y = place(random);
            p = {x, y};
        }
        double sum = 0;
        for (auto _ : state) {
            // Starts anew each round, so the answer does not depend on how many rounds were run.
            sum = 0;
            for (std::size_t i = 0; i + 2 < points.size(); ++i)
                sum += function.template operator()<Geometry>(points[i], points[i + 1], points[i + 2]);
            benchmark::DoNotOptimize(sum);
        }
        answer(state, sum);
    });
}
}  // namespace

void bench::benchmarks() {
    // The window reaches 500 from its centre at the sides and about 707 at the corners. A radius
    // of 400 is thus inside at any angle and one of 900 outside.
    clips("A polygon of 100 corners clipped, across the window", 400, 900);
    // No radius reaches 500, so nothing is cut off and the answer is the star's own area.
    clips("A polygon of 100 corners clipped, inside the window", 200, 480);
    sums("Distances from 1,000 points to segments",
         []<class Geometry>(const auto&... points) { return Geometry::distance(points...); });
    sums("Orientations of 1,000 triangles",
         []<class Geometry>(const auto&... points) { return Geometry::side(points...); });
}
