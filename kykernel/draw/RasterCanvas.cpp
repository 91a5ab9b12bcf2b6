#include "kykernel/draw/RasterCanvas.h"

void RasterCanvas::thin(std::span<const POINT> up, Ky::stuPixel colour) {
    const auto join = [&](auto draw) {
        for (std::size_t i = 1; i < up.size(); ++i) (bitmap_.*draw)(up[i - 1].x, up[i - 1].y, up[i].x, up[i].y, colour);
    };
    switch (ink_) {
        case RasterInk::plain:
            return join(&KyDIBSectionDC::FastDrawLineEx);
        case RasterInk::cutAtStrip:
            return join(&KyDIBSectionDC::FastDrawLineWithClipEx);
        case RasterInk::dashed:
            return join(&KyDIBSectionDC::FastDrawXorLineEx);
        case RasterInk::dashedOnWhite:
            return join(&KyDIBSectionDC::FastDrawXorLineExForWhite);
    }
}
