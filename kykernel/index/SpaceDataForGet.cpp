#include "inc/SpaceDataForGet.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <tuple>
#include <vector>

#include "exgeo/ExGeoImp.h"
#include "inc/KyViewData.h"
#include "kybase/KyBase.h"
#include "kykernel/index/Store.h"
#include "kykernel/index/UnitGeometry.h"

using Unit = SpaceData::stuGraphUnit;

void SpaceDataForGet::Del() { owner_->Del(head_); }
void SpaceDataForGet::Move(double dx, double dy) { owner_->Move(head_, dx, dy); }

const Unit* SpaceDataForGet::Get(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag, bool clear) {
    KY_ASSERT(owner_);
    if (clear) head_ = nullptr;
    if (owner_) owner_->Get(x1, y1, x2, y2, head_, flag);
    return head_;
}

void SpaceDataForGetWithExdata::Del() { owner_->DelGrapUnitAndPriPubConnection(unit_); }

SpaceDataForGetPoint::SpaceDataForGetPoint(SpaceData* owner, double x, double y, double tolerance,
                                           const KyViewData& view) {
    KY_ASSERT(owner && !KyT::IsZero(tolerance));
    if (!owner) return;
    const double px = std::trunc(x), py = std::trunc(y);
    const Box near{px - tolerance, py - tolerance, px + tolerance, py + tolerance};
    if (!near.overlapsSquare()) return;
    std::vector<const Unit*> candidates;
    owner->store_->cells.visit(near, [&](const Unit& unit) {
        const bool isNever =
            !(unit.flags & SpaceData::c_uiDisplayOrderMask) || unit.kind() == SpaceData::kPermanentGrid;
        if (near.overlaps(PaintedBox(unit)) && !isNever && UnitGeometry(unit).isShown()) candidates.push_back(&unit);
        return true;
    });
    std::ranges::sort(candidates, std::greater(), [](const Unit* unit) {
        return std::tuple(unit->drawOrder, !unit->liesBelow(), std::uint64_t{unit->made});
    });

    const auto top = std::ranges::find_if(candidates, [&](const Unit* unit) {
        return UnitGeometry(*unit, &view).anySegment([&](KtGePoint2d a, KtGePoint2d b) {
            return KyT::PointOnLine(a.x, a.y, b.x, b.y, px, py, tolerance);
        });
    });
    if (top != candidates.end()) unit_ = *top;
}
