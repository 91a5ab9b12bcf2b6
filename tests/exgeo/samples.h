// One value of each type of the geometry templates, to call their operations with.
#pragma once
#include "exgeo/ExGeo.h"

namespace Kyexgeo {

// What the lists of names say about a call: is<T>(distance(a, b)) holds when the result is a T.
template <class Expected, class Actual>
void is(const Actual&) {
    static_assert(std::is_same_v<Expected, Actual>);
}

template <class T, std::size_t D>
pointnd<T, D> sample_point(int k) {  // no three of them in a line, no four in a plane
    return build<pointnd<T, D>, D>([&](std::size_t i) { return T(10) / T(k + 2 * i + 1); });
}

template <class T, std::size_t D>
struct samples {
    pointnd<T, D> a = sample_point<T, D>(0), b = sample_point<T, D>(1), c = sample_point<T, D>(2),
                  d = sample_point<T, D>(3);
    vectornd<T, D> v = b - a, w = c - a;
    segment<T, D> s = make_segment(a, b), s2 = make_segment(c, d);
    line<T, D> l = make_line(a, b), l2 = make_line(c, d);
    ray<T, D> r = make_ray(a, v), r2 = make_ray(d, w);
    triangle<T, D> t = make_triangle(a, b, c), t2 = make_triangle(b, c, d);
    quadrilateral<T, D> q = make_quadrilateral(a, b, c, d), q2 = make_quadrilateral(b, c, d, a);
    polygon<T, D> many = make_polygon(q);
    std::vector<pointnd<T, D>> list{a, b, c, d};
};

template <class T>
struct plane_samples : samples<T, 2> {
    rectangle<T> box = make_rectangle(T(1), T(2), T(4), T(3)), box2 = make_rectangle(T(2), T(1), T(6), T(5));
    circle<T> round = make_circle(T(1), T(2), T(3)), round2 = make_circle(T(3), T(2), T(2));
};

template <class T, std::size_t D>
struct space_samples : samples<T, D> {
    Kyexgeo::box<T, D> box = make_box(this->a, this->b), box2 = make_box(this->c, this->d);
    sphere<T, D> round = make_sphere(this->a, T(3)), round2 = make_sphere(this->b, T(2));
    Kyexgeo::plane<T, D> plane{T(1), this->v}, plane2{T(2), this->w};
};

// Calls f with the samples of each dimension from 4 to 10.
template <class T, class F>
void in_many_dimensions(F f) {
    [&]<std::size_t... I>(std::index_sequence<I...>) { (f(space_samples<T, I + 4>{}), ...); }
    (std::make_index_sequence<7>{});
}

}  // namespace Kyexgeo
