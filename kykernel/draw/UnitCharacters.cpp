// TrueType characters: closed contours of Bezier curves, with the font that they came from.
#include "inc/KernelData.h"
#include "kykernel/draw/UnitPainter.h"

namespace draw {
void UnitPainter::character(const Job& job) {
    constexpr double kSmall = 5.0;  // pixels: letters that nobody can read are boxes
    using Record = SpaceData::stuTrueTypePropery;
    const auto& unit = job.unit;
    const auto& record = unit.record<Record>();
    const double size = map_.length(record.charSize);
    const double cellX[] = {record.corner1X, record.corner2X, record.corner3X, record.corner4X};
    const double cellY[] = {record.corner1Y, record.corner2Y, record.corner3Y, record.corner4Y};
    const RealCoords cell{{4, cellX, cellY}, (record.ttFlags & Record::c_inSpace) != 0, true};

    if (size <= kSmall) {
        const bool isUpright = (record.ttFlags & Record::c_upright) && isUpright_;
        if (isUpright && canvas_.smallBox(map_.up(unit.x1, unit.y1), map_.up(unit.x2 + 1.0, unit.y2 + 1.0), job.colour))
            return;
        if (canvas_.smallCell(devicePoints(map_, cell, points_), job.colour)) return;
    }
    const bool isCut = size > frame_.mustClip;
    const bool usesFont =
        !isCut && KernelData::Instance()->IsSpecialDrawTTT() && (record.faceValue == -1 || size <= record.faceValue);
    if (usesFont && canvas_.isSmooth()) {
        const Outline corners = deviceOutline(map_, cell);
        const auto corner = [&](int i) { return KtGePoint2d(corners[i].x, corners[i].y); };
        return canvas_.fontText({record, corner(0), corner(1), corner(3)}, job.colour);
    }

    if (isCut) return canvas_.cutCharacter(cutContours(record, map_, frame_), job.colour);
    contours_.read(record, map_);
    canvas_.character(contours_, job.colour);
}
}  // namespace draw
