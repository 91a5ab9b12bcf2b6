// The tables that curves are drawn by, for the host as well. They exist before any static object.
#include <algorithm>
#include <initializer_list>

#include "inc/GraphUnitOpt.h"
#include "kybase/KyBase.h"

namespace {
// The degrees of a chord for each radius that GraphUnitOpt::CalcDisperseViewRadius gives. All of them divide 90, since
// each quarter of a circle has to end on an axis. The last seven entries are not used.
constexpr std::array<std::int16_t, 1008> chords() {
    constexpr struct {
        int lastViewRadius;
        std::int16_t degrees;
    } kSteps[] = {{0, 45},  {5, 30},  {20, 18}, {35, 15}, {60, 10},  {140, 9},
                  {351, 6}, {486, 5}, {590, 3}, {997, 2}, {1000, 1}, {1007, 0}};
    std::array<std::int16_t, 1008> table{};
    int radius = 0;
    for (const auto& step : kSteps)
        while (radius <= step.lastViewRadius) table[radius++] = step.degrees;
    return table;
}

// std::sin can't be called at compile time.
constexpr double sine(int degrees) {
    const int half = degrees % 180, angle = half > 90 ? 180 - half : half;
    const double x = angle * KyBase::kPIDiv180;
    double sum = 0, term = x;
    for (int i = 1; i < 25; i += 2) {
        sum += term;
        term *= -x * x / ((i + 1) * (i + 2));
    }
    return degrees % 360 < 180 ? sum : -sum;
}

// Rounded to six decimals. The entries named in `larger` are a millionth too large: hosts know the table like this.
constexpr std::array<double, 361> sines(int firstDegree, std::initializer_list<int> larger) {
    std::array<double, 361> table{};
    for (int i = 0; i <= 360; ++i) {
        const double value = sine(firstDegree + i), sign = value < 0 ? -1 : 1;
        const int extra = std::ranges::find(larger, i) != larger.end();
        table[i] = sign * (static_cast<int>(sign * value * 1e6 + 0.5) + extra) / 1e6;
    }
    return table;
}
}  // namespace

constinit const std::array<std::int16_t, 1008> GraphUnitOpt::c_aryDisperseCircleAngle = chords();
constinit const std::array<double, 361> GraphUnitOpt::c_arySinValue = sines(0, {153, 178, 333, 358});
constinit const std::array<double, 361> GraphUnitOpt::c_aryCosValue = sines(90, {63, 243, 268});
