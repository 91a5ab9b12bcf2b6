// Tells the drawing routines that an animation runs: they then draw the smallest units too. Each thread has a status of
// its own. But from Ky::InitKernel until the host asks for animations, all threads share one that never reports any.
#pragma once
#include "platform/system.h"

class KyAnimationStatus : public CNoTrackObject {
public:
    static KyAnimationStatus* Instance();  // the one that the calling thread works with
    static KyAnimationStatus* singleThread();
    static void SetSupportAnimation(bool support);  // true: one for each thread
    static void IintAnimation() { SetSupportAnimation(true); }
    static bool IsSupportAnimation();

    void InitSingleThread() { isSingleThread_ = true; }
    void Start() { set(true); }
    void End() { set(false); }
    bool IsAnimation() const { return isAnimating_ && !isSingleThread_; }

private:
    void set(bool isAnimating);

    bool isAnimating_ = false;
    bool isSingleThread_ = false;

    static CThreadLocal<KyAnimationStatus> s_instance;
    static KyAnimationStatus s_singleThread;
    static KyAnimationStatus* s_pNoSupAnimation;
};

// Locks with which a host keeps its animation threads apart; the library itself never takes them.
class KyMyAnimationThreadLock {
public:
    KyMyAnimationThreadLock();
    KyMyAnimationThreadLock(const KyMyAnimationThreadLock&) = delete;
    KyMyAnimationThreadLock& operator=(const KyMyAnimationThreadLock&) = delete;
    virtual ~KyMyAnimationThreadLock();
};
class KyMyAnimationThreadTryLock {
public:
    KyMyAnimationThreadTryLock();
    KyMyAnimationThreadTryLock(const KyMyAnimationThreadTryLock&) = delete;
    KyMyAnimationThreadTryLock& operator=(const KyMyAnimationThreadTryLock&) = delete;
    virtual ~KyMyAnimationThreadTryLock();
    int IsLock() const { return isLocked_; }

private:
    int isLocked_;
};
