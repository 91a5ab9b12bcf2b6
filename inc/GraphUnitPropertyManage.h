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
    virtual ~GraphUnitPropertyManage();

    // Valid until Clear; null without memory. A colour or line weight of the value's own is compared by what it is, one
    // from elsewhere by the layer's addresses. Equal values share a record, which keeps the first one's tag.
    const Ky::stuLineGraphProperty* GetLineGraphProperty(const Ky::stuLineGraphProperty& value);
    // No unit may still use a record.
    void Clear();

private:
    struct Order {
        bool operator()(const Ky::stuLineGraphProperty& a, const Ky::stuLineGraphProperty& b) const;
    };
    std::map<Ky::stuLineGraphProperty, Ky::stuLineGraphProperty*, Order> records_;
};
