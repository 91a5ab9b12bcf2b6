// TrueType characters: closed contours of Bezier curves, with the font that they came from.
#include "inc/KernelData.h"
#include "kykernel/draw/UnitPainter.h"

// Without the points that only curves have.
static Points cutPolygon(const Outline& contour, const std::uint8_t* types, const Frame& frame) {
    Outline polygon;
    for (std::size_t i = 0; i < contour.size(); ++i)
        if (types[i] == 0) polygon.push_back(contour[i]);
    cutToFrame(polygon, frame);
    return truncated(polygon);
}

void UnitPainter::character(const Job& job) {
    constexpr double kSmall = 5.0;
    using Record = SpaceData::stuTrueTypePropery;
    const SpaceData::stuGraphUnit& unit = job.unit;
    const auto& record = unit.record<Record>();
    const double size = map_.length(record.charSize);
    const auto coords = [&](unsigned count, const double* x, const double* y) {
        return RealCoords{{count, x, y}, (record.ttFlags & Record::c_inSpace) != 0, true};
    };
    const double cellX[] = {record.corner1X, record.corner2X, record.corner3X, record.corner4X};
    const double cellY[] = {record.corner1Y, record.corner2Y, record.corner3Y, record.corner4Y};

    if (size <= kSmall) {
        const bool isUpright = (record.ttFlags & Record::c_upright) && isUpright_;
        if (isUpright && canvas_.smallBox(map_.up(unit.x1, unit.y1), map_.up(unit.x2 + 1.0, unit.y2 + 1.0), job.colour))
            return;
        if (canvas_.smallCell(devicePoints(map_, coords(4, cellX, cellY), points_), job.colour)) return;
    }
    const bool isCut = size > frame_.mustClip;
    const bool usesFont =
        !isCut && KernelData::Instance()->IsSpecialDrawTTT() && (record.faceValue == -1 || size <= record.faceValue);
    if (usesFont && canvas_.isSmooth()) {
        const Outline cell = deviceOutline(map_, coords(4, cellX, cellY));
        return canvas_.fontText({record, cell[0], cell[1], cell[3]}, job.colour);
    }

    contours_.clear();
    for (const auto* contour = record.contours; contour; contour = contour->next) {
        KY_ASSERT(contour->count >= 3);
        const RealCoords whole = coords(contour->count, contour->x, contour->y);
        if (isCut) points_ = cutPolygon(deviceOutline(map_, whole), contour->types, frame_);
        const auto points = isCut ? std::span<const POINT>(points_) : devicePoints(map_, whole, points_);
        if (points.size() >= 3) contours_.add(points);
    }
    canvas_.character(contours_, job.colour, isCut);
}
