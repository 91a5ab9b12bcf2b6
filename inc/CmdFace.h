// A document's command line: the lines printed so far, the prompt and what was typed after it. Commands print into it;
// the host's command-line window shows it as an observer.
#pragma once
#include <memory>

#include "inc/KyDynamicInput.h"
#include "inc/ObserverPattern.h"
#include "platform/text.h"

class CCmdFace;

class CCmdObserver : public ObserverPattern::CObserver<CCmdFace> {
public:
    virtual ~CCmdObserver() = default;
    virtual void SendKeyboardMsgToCmdWindow(MSG* message) = 0;
    virtual int IsValidCmdWindow() = 0;  // 0: no window that takes keys
};

class CCmdFace : public ObserverPattern::CSubject<CCmdObserver> {
public:
    static const wchar_t* const CMDTIP_SPACE_STR;  // the prompt while no command runs

    CCmdFace() = default;
    CCmdFace(const CCmdFace&) = delete;
    CCmdFace& operator=(const CCmdFace&) = delete;
    virtual ~CCmdFace() = default;

    // None of these notifies.
    void SetCmdText(const CString& text) { text_ = text; }
    CString GetCmdText() const { return text_; }
    void SetCmdDisplay(const CString& history) { history_ = history; }
    CString GetCmdDisplay() const { return history_; }
    void SetCmdTip(const CString& prompt) { prompt_ = prompt; }
    CString GetCmdTip() const { return prompt_; }
    void AddCmdDisplay(const CString& text);  // a long history first loses its oldest part

    // Each line feed moves the line before it into the history; what follows the last one becomes the prompt. Without a
    // line feed the text extends the prompt. False, and nothing happens, for an empty text.
    template <class... Args>
    bool AcutPrintf(const wchar_t* format, const Args&... args) {
        CString text;
        text.Format(format, args...);
        return AcutPrintfNoFormat(text, 1);
    }
    bool AcutPrintf2(const wchar_t* text) { return AcutPrintfNoFormat(text, 1); }
    bool AcutPrintfNoFormat(const CString& text, int addSpace);

    // To the dynamic input, else to the first command window that takes keys.
    void SendKeyboardMsgToCmdWindow(MSG* message);
    int IsValidCmdWindow() const;  // asks the first observer alone
    KyDynamicInputManager* GetDynamicInput() const { return dynamicInput_.get(); }

private:
    CString text_, history_, prompt_;
    std::shared_ptr<KyDynamicInputManager> dynamicInput_ = std::make_shared<KyDynamicInputManager>();
};
