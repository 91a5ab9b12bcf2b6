#include "inc/KyTempMemoryBuffer.h"

#include <cstring>

#include "platform/system.h"

bool KyTempMemoryBuffer::AllocBuffer(LONG size) {
    if (isLent_) return false;
    block_.reset();
    size_ = 0;
    KY_ASSERT(size >= 1);
    if (size < 1) return false;
    block_.reset(static_cast<char*>(std::calloc(static_cast<std::size_t>(size), 1)));
    if (block_) size_ = size;
    return block_ != nullptr;
}

char* KyTempMemoryBuffer::GetUseRight(LONG size) {
    if (isLent_ || !block_ || size > size_) return nullptr;
    isLent_ = true;
    return block_.get();
}

bool KyTempMemoryBuffer::FreeUseRight() {
    KY_ASSERT(isLent_);
    if (!isLent_) return false;
    isLent_ = false;
    std::memset(block_.get(), 0, static_cast<std::size_t>(size_));
    return true;
}

namespace {
constinit CriticalSection section;
constinit bool isInitialized = false;
}  // namespace

void KyTempMemoryBufferLock::Init() { isInitialized = true; }
KyTempMemoryBufferLock::KyTempMemoryBufferLock() {
    KY_ASSERT(isInitialized);
    section.Enter();
}
KyTempMemoryBufferLock::~KyTempMemoryBufferLock() { section.Leave(); }
