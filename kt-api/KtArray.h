// A growable array of plain values, in which the kernel, the curves and the host hand each other points and numbers.
#pragma once
#include <algorithm>
#include <cstring>
#include <new>
#include <ranges>
#include <utility>

#include "platform/error.h"

template <class T>
struct KtArrayMemCopyReallocator {
    static void copy(T* to, const T* from, int n) {
        if (n > 0) std::memcpy(static_cast<void*>(to), from, static_cast<std::size_t>(n) * sizeof(T));
    }
};

// Elements are moved by raw copies of their bytes: T must allow that. Checks report and go on.
template <class T, class Reallocator = KtArrayMemCopyReallocator<T>>
class KtArray {
public:
    KtArray() : KtArray(0) {}
    explicit KtArray(int physicalLength, int growLength = 8) : mGrowLen(growLength) {
        KY_ASSERT(mGrowLen > 0);
        KY_ASSERT_TEXT(physicalLength >= 0, "mPhysicalLen >= 0");
        if (physicalLength > 0) setPhysicalLength(physicalLength);
    }
    template <std::ranges::input_range Values>
    explicit KtArray(const Values& values) : KtArray() {
        for (const auto& value : values) append(value);
    }
    KtArray(const KtArray& other) : mGrowLen(other.mGrowLen) {
        setPhysicalLength(other.mLogicalLen);
        mLogicalLen = std::min(other.mLogicalLen, mPhysicalLen);
        Reallocator::copy(mData, other.mData, mLogicalLen);
    }
    KtArray(KtArray&& other) noexcept : KtArray(0, other.mGrowLen) { swap(other); }
    KtArray& operator=(KtArray other) noexcept { return swap(other), *this; }
    ~KtArray() { delete[] mData; }

    int length() const { return mLogicalLen; }
    bool isEmpty() const { return mLogicalLen == 0; }
    bool isValid(int i) const { return i >= 0 && i < mLogicalLen; }
    T at(int i) const {
        KY_ASSERT(isValid(i));
        return isValid(i) ? mData[i] : T();
    }
    T& at(int i) {
        KY_ASSERT(isValid(i));
        return isValid(i) ? mData[i] : nowhere();
    }
    const T* begin() const { return mData; }
    const T* end() const { return mData + mLogicalLen; }

    KtArray& insertAt(int index, const T& value) {
        const T copy = value;  // it may be one of our own elements, and the block may move
        KY_ASSERT(index >= 0 && index <= mLogicalLen);
        if (index < 0 || index > mLogicalLen) return *this;
        if (mLogicalLen >= mPhysicalLen) setPhysicalLength(mLogicalLen + std::max(growth(), mGrowLen));
        if (mLogicalLen >= mPhysicalLen) return *this;
        std::copy_backward(mData + index, mData + mLogicalLen, mData + mLogicalLen + 1);
        mData[index] = copy;
        ++mLogicalLen;
        return *this;
    }
    int append(const T& value) {
        insertAt(mLogicalLen, value);
        return mLogicalLen - 1;
    }
    KtArray& removeAt(int index) {
        KY_ASSERT(isValid(index));
        if (!isValid(index)) return *this;
        std::copy(mData + index + 1, mData + mLogicalLen, mData + index);
        --mLogicalLen;
        return *this;
    }
    // Fewer elements than in use cut the tail off.
    KtArray& setPhysicalLength(int n) {
        KY_ASSERT(n >= 0);
        if (n == mPhysicalLen || n < 0) return *this;
        T* const block = n > 0 ? new (std::nothrow) T[static_cast<std::size_t>(n)] : nullptr;
        if (n > 0 && !block) {
            KY_ASSERT(false);
            return *this;
        }
        if (block) Reallocator::copy(block, mData, std::min(n, mLogicalLen));
        delete[] std::exchange(mData, block);
        mPhysicalLen = n;
        mLogicalLen = std::min(mLogicalLen, n);
        return *this;
    }

private:
    // Stands for an element that does not exist, so that writing to it harms nothing.
    static T& nowhere() {
        static T none;
        return none = T();
    }
    // A small array doubles; from 64 KB on it grows by 64 KB at a time.
    int growth() const {
        constexpr std::size_t kStep = 65536;
        const auto inUse = static_cast<std::size_t>(mLogicalLen);
        return static_cast<int>(inUse * sizeof(T) < kStep ? inUse : kStep / sizeof(T));
    }
    void swap(KtArray& other) noexcept {
        std::swap(mData, other.mData);
        std::swap(mPhysicalLen, other.mPhysicalLen);
        std::swap(mLogicalLen, other.mLogicalLen);
        std::swap(mGrowLen, other.mGrowLen);
    }

    T* mData = nullptr;
    int mPhysicalLen = 0;
    int mLogicalLen = 0;
    int mGrowLen;
};
