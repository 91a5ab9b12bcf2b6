// Memory for many small records that end together: the spatial index keeps its units and cells in it.
#pragma once
#include <cstddef>
#include <new>
#include <utility>
#include <vector>

// Without memory the process ends, as with MallocAlloc. No destructors run.
class KySlabs {
public:
    KySlabs() = default;
    KySlabs(const KySlabs&) = delete;
    KySlabs& operator=(const KySlabs&) = delete;
    ~KySlabs();

    template <class T>
    T* make() {
        constexpr std::size_t kCacheLine = 64;  // records begin on one, since their first fields are read most
        return new (take((sizeof(T) + kCacheLine - 1) / kCacheLine * kCacheLine)) T;
    }
    void clear();  // ends every record; the memory serves the next ones

private:
    void* take(std::size_t n) {
        if (n > static_cast<std::size_t>(end_ - next_)) nextSlab();
        return std::exchange(next_, next_ + n);
    }
    void nextSlab();

    std::vector<void*> slabs_;
    std::size_t inUse_ = 0;
    char* next_ = nullptr;
    char* end_ = nullptr;
};
