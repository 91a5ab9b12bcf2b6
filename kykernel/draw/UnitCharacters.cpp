// TrueType characters: closed contours of Bezier curves, with the font that they came from.
#include "inc/KernelData.h"
#include "kykernel/draw/UnitPainter.h"

void UnitPainter::character(const Job& job) {
    constexpr double kSmall = 5.0;
    using Record = SpaceData::stuTrueTypePropery;
    const SpaceData::stuGraphUnit& unit = job.unit;
    const auto& record = unit.record<Record>();
    const double size = map_.length(record.charSize);
    const auto at = [&](double x, double y) -> KtGePoint2d {
        if (!(record.ttFlags & Record::c_inSpace)) return map_.picture(x, y);
        const POINT p = map_.down(std::trunc(x), std::trunc(y));
        return {double(p.x), double(p.y)};
    };
    const Outline cell{at(record.corner1X, record.corner1Y), at(record.corner2X, record.corner2Y),
                       at(record.corner3X, record.corner3Y), at(record.corner4X, record.corner4Y)};

    if (size <= kSmall) {
        const bool isUpright = (record.ttFlags & Record::c_upright) && isUpright_;
        if (isUpright && canvas_.smallBox(map_.up(unit.x1, unit.y1), map_.up(unit.x2 + 1.0, unit.y2 + 1.0), job.colour))
            return;
        if (canvas_.smallCell(truncated(cell), job.colour)) return;
    }
    const bool isCut = size > frame_.mustClip;
    const bool usesFont =
        !isCut && KernelData::Instance()->IsSpecialDrawTTT() && (record.faceValue == -1 || size <= record.faceValue);
    if (usesFont && canvas_.fontText({record, cell[0], cell[1], cell[3]}, job.colour)) return;

    std::vector<Points> contours;
    for (const auto* contour = record.contours; contour; contour = contour->next) {
        KY_ASSERT(contour->count >= 3);
        Outline outline;
        for (unsigned i = 0; i < contour->count; ++i)
            if (!isCut || contour->types[i] == 0) outline.push_back(at(contour->x[i], contour->y[i]));
        if (isCut) cutToFrame(outline, frame_);
        if (outline.size() >= 3) contours.push_back(truncated(outline));
    }
    canvas_.character(contours, job.colour, isCut);
}
