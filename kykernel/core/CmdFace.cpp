#include "inc/CmdFace.h"

const wchar_t* const CCmdFace::CMDTIP_SPACE_STR = L" ";

void CCmdFace::AddCmdDisplay(const CString& text) {
    constexpr int kLongest = 10240, kKept = 5000;
    if (history_.GetLength() > kLongest) history_ = history_.Right(kKept);
    history_ += text;
}

bool CCmdFace::AcutPrintfNoFormat(const CString& text, int addSpace) {
    if (text.IsEmpty()) return false;
    CString line = prompt_ + text_;
    int begin = 0;
    for (int end; (end = text.Find(L'\n', begin)) >= 0; begin = end + 1) {
        AddCmdDisplay(L"\n" + line + text.Mid(begin, end - begin));
        line.Empty();
    }
    prompt_ = line + text.Mid(begin);
    if (addSpace) prompt_ += L' ';
    text_.Empty();
    Notify();
    return true;
}

void CCmdFace::SendKeyboardMsgToCmdWindow(MSG* message) {
    const std::weak_ptr<const void> life = dynamicInput_;  // the host may close the document now
    if (dynamicInput_->SendKeyboardMsgToInputWindow(message) || life.expired()) return;
    Observers().FirstAnswer([&](CCmdObserver& observer) {
        const bool takesKeys = observer.IsValidCmdWindow();
        if (takesKeys) observer.SendKeyboardMsgToCmdWindow(message);
        return takesKeys;
    });
}

int CCmdFace::IsValidCmdWindow() const {
    const auto first = Observers().begin();
    return first != Observers().end() && (*first)->IsValidCmdWindow();
}
