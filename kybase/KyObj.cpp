#include "kybase/KyObj.h"

constinit KyDynCreate KyObj::classKyObj{"KyObj", sizeof(KyObj), nullptr};

KY_CLASSINIT::KY_CLASSINIT(KyDynCreate& record) {
    if (!record.parent && &record != &KyObj::classKyObj) record.parent = &KyObj::classKyObj;
}

KY_CHILDCLASSINIT::KY_CHILDCLASSINIT(KyDynCreate& record, KyDynCreate& parent) { record.parent = &parent; }

bool KyObj::IsKindOf(const KyDynCreate* record) const {
    const KyDynCreate* own = GetRuntimeClass();
    while (own && own != record) own = own->parent;
    return own != nullptr;
}
