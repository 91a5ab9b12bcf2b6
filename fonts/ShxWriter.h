// Writes the stroke-font files that KyShxFile reads: shape files, unifonts and big fonts. The build makes the fonts
// that come with the library with it, the tests their small fixtures.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace shx {

// One definition: a small program of pen moves, which ends in a 0 byte.
struct Shape {
    uint16_t code;
    std::string name;
    std::string program;
};

struct Point {
    int x, y;
};
using Stroke = std::vector<Point>;

// The first definition of every text font: how far its letters reach above and below the base line.
Shape font_information(std::string name, uint8_t above, uint8_t below);

// Draws the strokes from the origin at the left end of the base line and leaves the pen at (advance, 0).
std::string program(const std::vector<Stroke>& strokes, int advance);

// The files' bytes, the definitions in the given order. A fixture may hold what no real font does; only what doesn't
// fit its field throws std::out_of_range.
std::string shape_file(const std::vector<Shape>& shapes, char version = '0');
std::string unifont(const std::vector<Shape>& shapes);
std::string big_font(const std::vector<Shape>& shapes);

}  // namespace shx
