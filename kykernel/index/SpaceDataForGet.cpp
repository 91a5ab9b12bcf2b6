#include "inc/SpaceDataForGet.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <tuple>
#include <vector>

#include "exgeo/ExGeoImp.h"
#include "inc/KyViewData.h"
#include "kybase/KyBase.h"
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
    // The square whose sides are parallel to the screen's.
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(view.GetViewAng(), {x, y});
    const KtGePoint2d low = KtGePoint2d(x - tolerance, y - tolerance).transformBy(turn);
    const KtGePoint2d high = KtGePoint2d(x + tolerance, y + tolerance).transformBy(turn);
    Unit* found = nullptr;
    owner->GetForRotationSubEntity(low.x, low.y, high.x, high.y, view.GetViewAng(), found, SpaceData::kBox);

    std::vector<const Unit*> candidates;
    for (; found; found = found->nextResult)
        if (found->kind() != SpaceData::kPermanentGrid && UnitGeometry(*found).isShown()) candidates.push_back(found);
    std::ranges::sort(candidates, std::greater(), [](const Unit* unit) {
        return std::tuple(unit->drawOrder, unit->kind() != SpaceData::kSolidFill, std::uint64_t{unit->made});
    });

    const double px = std::trunc(x), py = std::trunc(y);
    const auto top = std::ranges::find_if(candidates, [&](const Unit* unit) {
        return UnitGeometry(*unit, &view).anySegment([&](KtGePoint2d a, KtGePoint2d b) {
            return KyT::PointOnLine(a.x, a.y, b.x, b.y, px, py, tolerance);
        });
    });
    if (top != candidates.end()) unit_ = *top;
}
