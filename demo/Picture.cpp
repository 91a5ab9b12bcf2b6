/*
 * Renders the flange as a square of 0xRRGGBB pixels by stepping rays through a signed distance.
 * The half section gives that distance at a point's depth and radius, and maxima with the bolt
 * holes and the missing quarter cut these away. Its slope is also the normal for the shading, so
 * shape and light come from one function. The pixels are computed once and kept.
 */
#include "demo/Picture.h"

#include <algorithm>

#include "demo/Flange.h"
#include "inc/KyGeometryTools.h"

// A ray for each pixel goes forward by the distance that is surely free, until it meets the part.
namespace demo::flange {
namespace {

struct Vector {
    double x, y, z;
    friend Vector operator+(Vector a, Vector b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector operator*(Vector a, double f) { return {a.x * f, a.y * f, a.z * f}; }
    friend double dot(Vector a, Vector b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    friend Vector cross(Vector a, Vector b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    Vector unit() const { return *this * (1 / std::sqrt(dot(*this, *this))); }
};

// Below 0 inside.
double toPolygon(const Points& polygon, double x, double y) {
    double nearest = 1e9;
    // j trails i by one and starts at the last corner, so the closing edge counts too.
    for (std::size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
        const KtGeVector2d edge = polygon[j] - polygon[i], to(x - polygon[i].x, y - polygon[i].y);
        // Where the foot of the perpendicular falls: 0 at corner i, 1 at corner j, beyond them
        // clamped to the corner. For (5, 65) and corners i (13, 62), j (1, 62) it is 96 / 144, and
        // 3 mm remain. Neighbouring corners must differ, or the divisor is 0.
        const double share = (to.x * edge.x + to.y * edge.y) / (edge.x * edge.x + edge.y * edge.y);
        const KtGeVector2d away = to - edge * std::clamp(share, 0.0, 1.0);
        nearest = std::min(nearest, away.x * away.x + away.y * away.y);
    }
    return KyT::PointInPolyline(polygon, x, y) ? -std::sqrt(nearest) : std::sqrt(nearest);
}

// The flange stands on its face; z runs along its axis.
struct Part {
    Points outline = profile(0.05);

    double solid(Vector p) const {
        double distance = toPolygon(outline, p.z, std::hypot(p.x, p.y));
        // A hole's term is at most its radius of 4.5, so from there on no hole can raise the
        // distance.
        for (int i = 0; i < kBolts && distance < kBoltHole; ++i) {
            // These angles repeat those in Flange.cpp and must change with them, or picture and
            // drawing disagree.
            const Point hole = polar({}, kBoltCircle, kPi / 2 + 2 * kPi * i / kBolts);
            distance = std::max(distance, kBoltHole - std::hypot(p.x - hole.x, p.y - hole.y));
        }
        return distance;
    }
    static double cut(Vector p) { return std::min(p.x, -p.y); }  // above 0 in the quarter taken away
    // The larger of the two never exceeds the way to the surface, so a ray can't step through it.
    double operator()(Vector p) const { return std::max(solid(p), cut(p)); }

    Vector normal(Vector p) const {
        constexpr double kStep = 0.02;
        const double here = (*this)(p);
        return Vector{(*this)(p + Vector{kStep, 0, 0}) - here, (*this)(p + Vector{0, kStep, 0}) - here,
                      (*this)(p + Vector{0, 0, kStep}) - here}
            .unit();
    }
};

DWORD colour(Vector rgb, double light) {
    const auto byte = [=](double share) { return static_cast<DWORD>(255 * std::clamp(share * light, 0.0, 1.0)); };
    return byte(rgb.x) << 16 | byte(rgb.y) << 8 | byte(rgb.z);
}

std::vector<DWORD> draw() {
    // Rays start 100 mm before the part's middle and give up 100 mm behind it, which is enough as
    // no point of the part is farther than about 66 mm from the middle.
    constexpr double kReach = 100, kClose = 0.02;
    constexpr Vector kSteel{0.62, 0.70, 0.80}, kCutFace{0.93, 0.55, 0.25}, kBackground{0.95, 0.96, 0.98};
    const Vector forward = Vector{-0.62, 0.78, -0.80}.unit(), right = cross(forward, {0, 0, 1}).unit();
    const Vector up = cross(right, forward), lamp = Vector{-0.2, -0.75, 0.9}.unit(), middle{0, 0, kLength / 2};
    const Part part;

    std::vector<DWORD> pixels(std::size_t(kPictureSize) * kPictureSize);
    for (int row = 0; row < kPictureSize; ++row)
        for (int column = 0; column < kPictureSize; ++column) {
            const double scale = 2 * 1.12 * kRadius / kPictureSize;
            const Vector start = middle + right * ((column - kPictureSize / 2) * scale) +
                                 up * ((kPictureSize / 2 - row) * scale) + forward * -kReach;
            DWORD& pixel = pixels[std::size_t(row) * kPictureSize + column];
            pixel = colour(kBackground, 1 - 0.12 * row / kPictureSize);
            for (double way = 0, free; way < 2 * kReach; way += free) {
                const Vector at = start + forward * way;
                free = part(at);
                if (free > kClose) continue;
                const Vector normal = part.normal(at);
                // On the part's own surface solid() is about 0; clearly below that, the ray has
                // stopped at a plane of the cut.
                const bool isCutFace = part.solid(at) < -2 * kClose;
                const double light = 0.5 + 0.55 * std::max(0.0, dot(normal, lamp)) +
                                     0.35 * std::pow(std::max(0.0, dot(normal, (lamp + forward * -1).unit())), 40);
                pixel = colour(isCutFace ? kCutFace : kSteel, light);
                break;
            }
        }
    return pixels;
}
}  // namespace

const std::vector<DWORD>& picture() {
    static const std::vector<DWORD> pixels = draw();
    return pixels;
}
}  // namespace demo::flange
