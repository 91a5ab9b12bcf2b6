// The memory of what graph units own: the builder takes it, and the index gives it back with the unit. Records, their
// parts and their arrays are blocks from MemPoolAlloc, each of its exact size.
#pragma once
#include <cstdint>
#include <new>
#include <type_traits>
#include <utility>

#include "kybase/KyMem.h"
#include "kyge/KtGePoint.h"
#include "platform/error.h"
#include "platform/types.h"

namespace pooled {
// Null when memory is short.
template <class T>
T* newArray(std::uint32_t count) {
    return static_cast<T*>(MemPoolAlloc::allocate(count * sizeof(T)));
}
template <class T>
void freeArray(T* array, std::uint32_t count) {
    MemPoolAlloc::deallocate(array, count * sizeof(T));
}
template <class Record>
Record* newRecord(const Record& value) {
    Record* const memory = newArray<Record>(1);
    return memory ? new (memory) Record(value) : nullptr;
}

template <class Record>
void freePoints(const Record& r) {
    KY_ASSERT(r.count >= 2 && r.x && r.y);
    freeArray(r.x, r.count);
    freeArray(r.y, r.count);
}
// Gives the record its count, x and y; point(i) answers a KtGePoint2d. What is stored whole is truncated. False, and no
// points, when memory is short.
template <class Record, class Point>
bool setPoints(Record& r, std::size_t count, Point point) {
    using Coordinate = std::remove_pointer_t<decltype(r.x)>;
    const auto stored = [](double v) {
        if constexpr (std::is_integral_v<Coordinate>)
            return static_cast<Coordinate>(platform::to_int(v));
        else
            return v;
    };
    r.count = static_cast<std::uint32_t>(count);
    r.x = newArray<Coordinate>(r.count);
    r.y = newArray<Coordinate>(r.count);
    if (!r.x || !r.y) {
        freeArray(std::exchange(r.x, nullptr), r.count);
        freeArray(std::exchange(r.y, nullptr), r.count);
        r.count = 0;
        return false;
    }
    for (std::uint32_t i = 0; i < r.count; ++i) {
        const KtGePoint2d p = point(i);
        r.x[i] = stored(p.x);
        r.y[i] = stored(p.y);
    }
    return true;
}
// With its points; null when memory is short for any of it.
template <class Record, class Point>
Record* newRecord(Record value, std::size_t count, Point point) {
    if (!setPoints(value, count, point)) return nullptr;
    Record* const made = newRecord(value);
    if (!made) freePoints(value);
    return made;
}

// The parts that follow each other by `next`.
template <class Part>
void freeChain(Part* part) {
    while (part) {
        Part* const next = part->next;
        freePoints(*part);
        if constexpr (requires { part->types; }) freeArray(part->types, part->count);
        freeArray(part, 1);
        part = next;
    }
}
}  // namespace pooled
