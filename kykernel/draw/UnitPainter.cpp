#include "kykernel/draw/UnitPainter.h"

namespace kydraw {
void UnitPainter::unit(const Job& job) {
    begin(job);
    const auto& unit = job.unit;
    switch (unit.kind()) {
        case SpaceData::kLine: {
            const bool isReversed = unit.flags & SpaceData::c_uiFlagLineReversed;
            const unsigned x[] = {unit.x1, unit.x2};
            const unsigned y[] = {isReversed ? unit.y2 : unit.y1, isReversed ? unit.y1 : unit.y2};
            return line({2, x, y}, job);
        }
        case SpaceData::kDashedLine: {
            const auto& record = unit.record<SpaceData::stuDashedLinePropery>();
            pairs(record.dashes, job);
            return runs(record.strokes, job.thin());
        }
        case SpaceData::kLines:
        case SpaceData::kDisperseArc:
        case SpaceData::kDisperseCircle:
        case SpaceData::kDisperseEllipse:
            return runs(unit.record<SpaceData::stuLinesPropery>().runs, job);
        case SpaceData::kShxText:
            return text(unit.record<SpaceData::stuShxTextPropery>().strokes, job);
        case SpaceData::kQuarteredDisperseCircle:
        case SpaceData::kQuarteredDisperseEllipse:
            return quarters(job);
        case SpaceData::kPatternFill:
            return pairs(unit.record<SpaceData::stuPatternFillPropery>().lines, job.thin());
        case SpaceData::kPlLineFill:
            return lineFill(job);
        case SpaceData::kPlDashedLineFill:
            return dashedLineFill(job);
        case SpaceData::kPlArcFill:
            return arcFill(job);
        case SpaceData::kSolidFill:
            return solidFill(job);
        case SpaceData::kTrueTypeFill:
            if (isVisible(unit)) character(job);
            return;
        case SpaceData::kImage:
            return image(job);
        case SpaceData::kOle:
            return document(job);
        case SpaceData::kOwnerDraw:
            return ownerDrawn(job);
        case SpaceData::kPermanentGrid:
            return gridMark(job);
        case SpaceData::kViewPort:
            return viewPort(unit.record<SpaceData::stuViewPortPropery>(), job.colour, job.isShown);
        case SpaceData::kCircle:
        case SpaceData::kArc:
        case SpaceData::kEllipse:
        case SpaceData::kThickLine:
        case SpaceData::kThickLines:
        case SpaceData::kThicksLine:
        case SpaceData::kPlDashedArcFill:
        case SpaceData::kShxTextEx:
        case SpaceData::kSelectLine:
            return;  // kept for the host, never drawn
    }
}

bool UnitPainter::isVisible(const SpaceData::stuGraphUnitHead& unit) const {
    constexpr double kEdge = 3;  // pixels beside the box that may have paint
    const double reach = unit.reach() + kEdge / map_.length(1);
    const RECT box = deviceBox(map_, unit.x1 - reach, unit.y1 - reach, unit.x2 + reach, unit.y2 + reach);
    return target_.GetCDC()->RectVisible(&box);
}
}  // namespace kydraw
