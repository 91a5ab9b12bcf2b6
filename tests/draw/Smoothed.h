// A scene that is drawn smoothed, for tests of how it looks.
#pragma once
#include <sstream>

#include "inc/GraphUnitDraw.h"
#include "tests/draw/Scene.h"

namespace scene {
// In a view of any angle, widths shown: a line weight is a width in pixels.
struct Smoothed {
    Smoothed(int width, int height, double angle = 0) : view(turnedView(width, height, angle)) {
        view.SetHightQualityDraw(true);
        view.SetIsShowWidth(true);
        view.SetShowWidthScale(1);
    }
    platform::Surface draw() {
        GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
        return sheet.surface();
    }
    KyViewData view;
    Scene scene{view};
    Sheet sheet{view};
};

inline std::string text(const platform::Figure& figure) {
    std::ostringstream out;
    for (const platform::RealPoint p : figure) out << p.x << ',' << p.y << ' ';
    return out.str();
}
}  // namespace scene
