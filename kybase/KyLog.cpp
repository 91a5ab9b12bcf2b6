#include "kybase/KyLog.h"

#include "platform/file.h"

void KyNote::Set(const CString& text) {
    const std::lock_guard lock(mutex_);
    text_ = text;
}

CString KyNote::Get() const {
    const std::lock_guard lock(mutex_);
    return text_;
}

void KyError::Out() { Out(recorded_.Get()); }
void KyError::Out(const wchar_t* text) { platform::log(platform::LogKind::userError, CString(text).view()); }

void KyDebug::OutInfoEndNoFormat(const wchar_t* text) {
    platform::log(platform::LogKind::debugEntry, (begin_.Get() + text).view());
    begin_.Set({});
}

CString KyDebug::ProcFilePath(const char* sourceFile) { return platform::FileName(FromUtf8(sourceFile)); }

// Never destroyed: the kernel data's destructor still reports at unload.
namespace Ky {
KyError& ErrObj() {
    static KyError& object = *new KyError;
    return object;
}
KyDebug& BugObj() {
    static KyDebug& object = *new KyDebug;
    return object;
}
}  // namespace Ky
