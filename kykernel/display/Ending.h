// Whether a view's document or the whole library is coming to its end. From then on nothing is drawn on the view, and
// its objects are no longer offered.
#pragma once
#include "inc/KyDocBase.h"
#include "inc/KySystemEventManager.h"
#include "inc/KyViewBase.h"

// What has no document ends with the library.
inline bool isEnding(const KyDocBase* document) {
    return document ? document->IsFastExit() : KySystemEventManager::IsSystemDestroying();
}
inline bool isEnding(const KyViewBase* view) {
    const KyDocBase* const document = view ? view->GetDoc() : nullptr;
    return isEnding(document) || (document && document->IsReleaseFun());
}
