#include "fonts/Outline.h"

bool Outline::IsInk(KtGePoint2d p) const {
    int winding = 0;
    for (const Polyline& contour : contours)
        for (std::size_t i = 0; i < contour.size(); ++i) {
            const KtGePoint2d a = contour[i], b = contour[i + 1 < contour.size() ? i + 1 : 0];
            if ((a.y <= p.y) == (b.y <= p.y)) continue;
            if (a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x) > p.x) winding += a.y < b.y ? 1 : -1;
        }
    return winding != 0;
}
