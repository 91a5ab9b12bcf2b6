// Locks, objects kept per thread, memory handles, clocks and the start of the extension module.
#pragma once
#include <pthread.h>

#include <cstdlib>
#include <cwchar>

#include "platform/text.h"

// Re-entrant for its owner. Constant-initialised and never destroyed: usable from the first static object to the last.
class CriticalSection {
public:
    constexpr CriticalSection() = default;
    CriticalSection(const CriticalSection&) = delete;
    CriticalSection& operator=(const CriticalSection&) = delete;
    void Enter() { pthread_mutex_lock(&mutex_); }
    bool TryEnter() { return pthread_mutex_trylock(&mutex_) == 0; }
    void Leave() { pthread_mutex_unlock(&mutex_); }

private:
    pthread_mutex_t mutex_ = PTHREAD_RECURSIVE_MUTEX_INITIALIZER_NP;
};

// What a CThreadLocal keeps derives from this.
class CNoTrackObject {
public:
    virtual ~CNoTrackObject() = default;
};

// One T a thread, made on the thread's first request and destroyed with the thread. It stands on a pthread key that is
// deleted at unload, since `thread_local` would keep the library from unloading.
template <class T>
class CThreadLocal {
public:
    CThreadLocal() {
        pthread_key_create(&key_, [](void* object) { delete static_cast<CNoTrackObject*>(object); });
    }
    CThreadLocal(const CThreadLocal&) = delete;
    CThreadLocal& operator=(const CThreadLocal&) = delete;
    ~CThreadLocal() {
        delete static_cast<CNoTrackObject*>(pthread_getspecific(key_));
        pthread_key_delete(key_);
    }
    T* GetData() {
        auto* object = static_cast<CNoTrackObject*>(pthread_getspecific(key_));
        if (!object) pthread_setspecific(key_, object = new T);
        return static_cast<T*>(object);
    }

private:
    pthread_key_t key_;
};

// A block whose handle is its address; null when memory is short.
inline constexpr UINT GMEM_MOVEABLE = 2, GMEM_ZEROINIT = 0x40, GHND = GMEM_MOVEABLE | GMEM_ZEROINIT;
void* GlobalAlloc(UINT flags, std::size_t n);
void* GlobalLock(void* handle);
void GlobalUnlock(void* handle);
void GlobalFree(void* handle);

// Milliseconds that wrap: take unsigned differences.
DWORD GetTickCount();

namespace platform {
struct LocalTime {
    int year, month, day, hour, minute, second;  // month 1 to 12
};
LocalTime GetLocalTime();

// False makes the library's entry function answer 0.
bool InitExtensionModule(HINSTANCE module);
void TermExtensionModule();
}  // namespace platform
