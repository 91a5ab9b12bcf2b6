// What the library asks of the demo as its host.
#pragma once
#include "demo/Document.h"
#include "inc/IKernel.h"

namespace demo {
class Services : public IKernel {
public:
    HICON GetCursor(KyDocBase*) override { return cursor_; }
    void SetCursor(KyDocBase*, HICON cursor) override { cursor_ = cursor; }
    void SetCursor(KyDocBase*, int cursor) override { cursor_ = LoadStandardCursor(cursor); }
    void ClearCurrentSelect(KyDocBase* document) override { static_cast<Document*>(document)->Select({}); }
    CString GetLanguageKey() override { return L"en"; }

private:
    HICON cursor_ = LoadStandardCursor(IDC_ARROW);
};
}  // namespace demo
