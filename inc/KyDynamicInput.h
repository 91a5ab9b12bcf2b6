// An input window of the host that may take the user's keys before the command line does.
#pragma once
#include "platform/message.h"

class IKyDynamicInput {
public:
    virtual bool SendKeyboardMsgToInputWindow(MSG* message) { return false; }  // true: taken
    virtual bool IsEnableEdit() const { return false; }
};

// Knows the one input window of a command-line face. The host unregisters the window before either ends.
class KyDynamicInputManager {
public:
    KyDynamicInputManager() = default;
    KyDynamicInputManager(const KyDynamicInputManager&) = delete;
    KyDynamicInputManager& operator=(const KyDynamicInputManager&) = delete;
    virtual ~KyDynamicInputManager() { KY_ASSERT(!input_); }

    void RegInput(IKyDynamicInput* input) {
        KY_ASSERT(!input_);
        input_ = input;
    }
    void UnRegInput() { input_ = nullptr; }
    // False without an input window.
    bool SendKeyboardMsgToInputWindow(MSG* message) { return input_ && input_->SendKeyboardMsgToInputWindow(message); }
    bool IsEnableEdit() const { return input_ && input_->IsEnableEdit(); }

private:
    IKyDynamicInput* input_ = nullptr;
};
