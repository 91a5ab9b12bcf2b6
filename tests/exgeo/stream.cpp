/*
 * Checks the text that points, circles, rays, segments and boxes give on an output stream, by way
 * of a helper that writes one value to a fresh stream.
 */
#include <sstream>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

template <class Value>
std::string text(const Value& value) {
    std::ostringstream out;
    out << value;
    return out.str();
}

TEST(Stream, WritesScalarsInScientificNotation) {
    EXPECT_EQ(text(make_point(1.5, -2.)), "(1.500000e+00,-2.000000e+00)");
    EXPECT_EQ(text(make_vector(1.5f, -2.f)), text(make_point(1.5L, -2.L)));
    EXPECT_EQ(text(make_circle(1., 2., 0.5)), "(1.0000000000e+00,2.0000000000e+00,5.0000000000e-01)");
    EXPECT_EQ(text(make_ray(0., 1., 0., 2.)), "(0.000000e+00,1.000000e+00,0.000000e+00,1.000000e+00)");
}

TEST(Stream, WritesShapesPointByPoint) {
    const point3d<double> p{1, 2, 3}, q{4, 5, 6}, none;
    EXPECT_EQ(text(make_segment(p, q)), text(p) + text(q));
    // A box prints four points: its two corners, then two more that equal a default point here.
    EXPECT_EQ(text(make_box(p, q)), text(p) + text(q) + text(none) + text(none));
}

TEST(Stream, KeepsTheNumberFormat) {
    std::ostringstream out;
    // The bare 2. takes the format that writing the point has left set on the stream.
    out << make_point(0., 0.) << 2.;
    EXPECT_THAT(out.str(), testing::EndsWith(")2.000000e+00"));
}

}  // namespace
}  // namespace Kyexgeo
