// A block of memory that one user at a time may borrow: Ky::GetTempMemoryBuffer().
#pragma once
#include <cstdlib>
#include <memory>

#include "platform/types.h"

class KyTempMemoryBuffer {
public:
    KyTempMemoryBuffer() = default;
    KyTempMemoryBuffer(const KyTempMemoryBuffer&) = delete;
    KyTempMemoryBuffer& operator=(const KyTempMemoryBuffer&) = delete;
    virtual ~KyTempMemoryBuffer() = default;

    bool AllocBuffer(LONG size);   // false while the block is lent, and when memory is short
    char* GetUseRight(LONG size);  // null while the block is lent, and when it is smaller
    bool FreeUseRight();           // ends the loan. Borrowers always find the block filled with zeros

private:
    struct Free {
        void operator()(char* block) const { std::free(block); }
    };
    std::unique_ptr<char, Free> block_;
    LONG size_ = 0;
    bool isLent_ = false;
};

// A lock for borrowers on several threads: each holds it from before it borrows the block until after it has given it
// back.
class KyTempMemoryBufferLock {
public:
    static void Init();
    KyTempMemoryBufferLock();
    KyTempMemoryBufferLock(const KyTempMemoryBufferLock&) = delete;
    KyTempMemoryBufferLock& operator=(const KyTempMemoryBufferLock&) = delete;
    virtual ~KyTempMemoryBufferLock();
};
