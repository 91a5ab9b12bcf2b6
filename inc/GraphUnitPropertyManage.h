// The shared graphic properties of one display: the host interns a value here and gives the pointer to the builder with
// every entity that looks so.
#pragma once
#include <map>

#include "inc/KernelType.h"

class GraphUnitPropertyManage {
public:
    GraphUnitPropertyManage() = default;
    GraphUnitPropertyManage(const GraphUnitPropertyManage&) = delete;
    GraphUnitPropertyManage& operator=(const GraphUnitPropertyManage&) = delete;
    virtual ~GraphUnitPropertyManage() = default;

    // Valid until Clear. A colour or line weight of the value's own is compared by what it is; of one from elsewhere
    // only the layer counts. Equal values share a record, which keeps the first one's tag.
    const Ky::stuLineGraphProperty* GetLineGraphProperty(const Ky::stuLineGraphProperty& value);
    void Clear() { records_.clear(); }  // no unit may still use a record

private:
    struct Order {
        bool operator()(const Ky::stuLineGraphProperty& a, const Ky::stuLineGraphProperty& b) const;
    };
    // A host may change a record's colour; the keys have their own.
    std::map<Ky::stuLineGraphProperty, Ky::stuLineGraphProperty, Order> records_;
};
