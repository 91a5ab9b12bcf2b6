#include "inc/KyAnimationStatus.h"

#include "inc/KernelData.h"

CThreadLocal<KyAnimationStatus> KyAnimationStatus::s_instance;
KyAnimationStatus KyAnimationStatus::s_singleThread;
constinit KyAnimationStatus* KyAnimationStatus::s_pNoSupAnimation = nullptr;

KyAnimationStatus* KyAnimationStatus::Instance() {
    return s_pNoSupAnimation ? s_pNoSupAnimation : s_instance.GetData();
}
KyAnimationStatus* KyAnimationStatus::singleThread() { return &s_singleThread; }
void KyAnimationStatus::SetSupportAnimation(bool support) { s_pNoSupAnimation = support ? nullptr : &s_singleThread; }
bool KyAnimationStatus::IsSupportAnimation() { return !s_pNoSupAnimation; }

void KyAnimationStatus::set(bool isAnimating) {
    KY_ASSERT(!isSingleThread_);
    isAnimating_ = isAnimating;
}

KyMyAnimationThreadLock::KyMyAnimationThreadLock() { KernelData::Instance()->Lock(); }
KyMyAnimationThreadLock::~KyMyAnimationThreadLock() { KernelData::Instance()->UnLock(); }

KyMyAnimationThreadTryLock::KyMyAnimationThreadTryLock() : isLocked_(KernelData::Instance()->TryLock()) {}
KyMyAnimationThreadTryLock::~KyMyAnimationThreadTryLock() {
    if (isLocked_) KernelData::Instance()->UnLock();
}
