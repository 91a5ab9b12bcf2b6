// Run-time class records: what an object is, by a chain of records from its class to the root.
#pragma once

class KyObj;

// Constant-initialised, so that a record is readable from any static object on.
struct KyDynCreate {
    const char* className;
    int objectSize;
    KyObj* (*create)();  // may be null
    const KyDynCreate* parent = nullptr;
};

// Static objects of these types make a record a class under KyObj and link it to its own parent, in any order of
// initialisation.
struct KY_CLASSINIT {
    explicit KY_CLASSINIT(KyDynCreate& record);
};
struct KY_CHILDCLASSINIT {
    KY_CHILDCLASSINIT(KyDynCreate& record, KyDynCreate& parent);
};

class KyObj {
public:
    virtual ~KyObj() = default;
    virtual KyDynCreate* GetRuntimeClass() const { return &classKyObj; }
    bool IsKindOf(const KyDynCreate* record) const;  // false for null
    static KyDynCreate classKyObj;
};
