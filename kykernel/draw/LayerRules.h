// What holds for a whole drawing: the rules by which the object layer, the highlight layer and device contexts differ,
// and the view's settings.
#pragma once

namespace kydraw {
struct LayerRules {
    bool firstArranged = false;    // the first chain: solid fills and images first; left out in print set-up
    bool firstOrdered = false;     // the first chain follows the draw order as well
    bool firstRecoloured = false;  // white turns black on white in the first chain as well
    bool selection = false;        // the selection colour, if there is one, takes the place of every colour
    bool dimmed = false;           // layers are dimmed by their brightness
    bool thinOverWide = false;     // a wide line has the thin line on top, in place of replacing it
    bool onDevice = false;         // the host's own: without grid marks; what the host draws has to ask for it
    bool onPaper = false;          // thin lines are as wide as their line weight
    bool marked = false;           // highlights: a frame round pictures, and a pattern for short dashes
    bool tempObjects = false;      // nothing but the temporary objects of the displays that viewports show
};

inline constexpr LayerRules kObjectLayer{.firstArranged = true, .dimmed = true};
inline constexpr LayerRules kHighlightLayer{.firstArranged = true,
                                            .firstOrdered = true,
                                            .firstRecoloured = true,
                                            .selection = true,
                                            .dimmed = true,
                                            .thinOverWide = true,
                                            .marked = true};
inline constexpr LayerRules kTempObjects{.tempObjects = true};
inline constexpr LayerRules kDeviceContext{.firstOrdered = true, .onDevice = true};
inline constexpr LayerRules kPaper{.firstOrdered = true, .onDevice = true, .onPaper = true};

struct Pass {           // the view's settings, converted for the target
    unsigned onePixel;  // in logic units
    bool whiteToBlack;
    bool showWidths;
    double widthScale;  // pixels per line weight
    bool isPrintSetup;
    void* display = nullptr;  // whose units are drawn; null for loose ones
};
}  // namespace kydraw
