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

    // The shared record of a value, valid until Clear or the end of the display. Don't keep it by the display's handle:
    // a new display often has that of an ended one. Equal values have the same record, which keeps the tag of the
    // first. A colour or line weight that is the value's own is compared by its number; one that belongs to the layer
    // is equal when the layer is the same.
    const Ky::stuLineGraphProperty* GetLineGraphProperty(const Ky::stuLineGraphProperty& value);
    void Clear() { records_.clear(); }  // no unit may still use a record

private:
    struct Order {
        bool operator()(const Ky::stuLineGraphProperty& a, const Ky::stuLineGraphProperty& b) const;
    };
    // The keys are copies, since a host may change the colour of a record.
    std::map<Ky::stuLineGraphProperty, Ky::stuLineGraphProperty, Order> records_;
};
