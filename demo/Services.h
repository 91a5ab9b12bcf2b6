// What the library asks of its host. The demo prints nothing and has no files, so most of it has nothing to do.
#pragma once
#include "demo/Document.h"
#include "inc/IKernel.h"
#include "platform/window.h"

namespace demo {
class Services : public IKernel {
public:
    void DrawViewPort(const SpaceData::stuViewPortPropery*, CDC*, double, double, double, double, double, double,
                      double, double, double, double) override {}
    int DownLoad(CString, CString&) override { return 0; }
    int FreeOcx(KyDocBase*) override { return 0; }
    HICON GetCursor(KyDocBase*) override { return cursor_; }
    void SetCursor(KyDocBase*, HICON cursor) override { cursor_ = cursor; }
    void SetCursor(KyDocBase*, int cursor) override { cursor_ = LoadStandardCursor(cursor); }
    void ClearCurrentSelect(KyDocBase* document) override { static_cast<Document*>(document)->Select({}); }
    const wchar_t* GetLanguageString(const char*, const wchar_t* defaultText) override { return defaultText; }
    CString GetLanguageKey() override { return L"en"; }

private:
    HICON cursor_ = LoadStandardCursor(IDC_ARROW);
};
}  // namespace demo
