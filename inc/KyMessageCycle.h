// A modal message loop: how a command waits for the user's input. While it runs, its handlers see the view's messages
// first. The host derives from one of the two kinds and runs the object with Ky::MessageCycleManager().DoMessageCycle.
//
// Keys that were typed before a cycle began aren't meant for it: they reach their windows before its first paint. A
// cycle that reads the quit message keeps it: the host's own loop asks KySystemEventManager::IsSuddenExitApping().
#pragma once
#include <memory>

#include "inc/IMessage.h"

class KyMessageCycle : public IMessage {
public:
    enum CycleType : int { kTmpCycle = 0, kCmdCycle = 1 };

    KyMessageCycle(KyDocBase* document, CycleType type) : IMessage(document), type_(type) {}
    virtual ~KyMessageCycle() = default;

    int IsExit() const { return exit_; }
    void SetExit(int exit) { exit_ = exit; }  // not 0: the cycle ends after the message that is being handled
    void SetSuc(int result) { result_ = result; }
    void SetAllowSpacesKeyIn(int allow) { allowSpaces_ = allow; }  // 0: the space bar acts like Enter
    int GetAllowSpacesKeyIn() const { return allowSpaces_; }
    CycleType GetType() const { return type_; }
    // Gets each message that the cycle has read, before it is dispatched. notHandled: the message still has to be
    // dispatched.
    void PrvMsg(MSG* message, int& notHandled);

protected:
    LRESULT OnViewRButtonDown(UINT flags, KtGePoint2d point) override;  // calls OnEnter, but ends nothing by itself
    virtual int IsCanInput() { return 0; }
    virtual LRESULT OnPrvMsg(MSG* message);  // Enter, Space and Esc
    virtual int BeginMsgCyc() { return 1; }  // 0: the cycle does not run
    virtual void EndMsgCyc() {}              // also when the document has ended: its Life(), kept from before, tells
    // The cycle ends after either of them, with the result 1 unless SetSuc changes it. An answer that is not 0 keeps
    // the key from going further.
    virtual int OnCancel() { return 0; }
    virtual int OnEnter() { return 0; }

private:
    friend class KyMessageCycleManager;
    void SetFastExitCycle() { fastExit_ = 1; }
    int refuse();
    void exitSuddenly();
    int Do();
    void InMessageCycle(const std::weak_ptr<const void>& document);
    bool InPumpMessageCycle();
    void handle(MSG& message);

    int exit_ = 0;
    int result_ = 0;
    CycleType type_;
    int fastExit_ = 0;  // the cycle ends at once, without a result
    int allowSpaces_ = 0;
};

// Starts also inside a command's cycle, but not inside another temporary one.
class KyTmpMessageCycle : public KyMessageCycle {
public:
    explicit KyTmpMessageCycle(KyDocBase* document) : KyMessageCycle(document, kTmpCycle) {}
};

// Starts only while its document runs a command and no other cycle runs.
class KyCmdMessageCycle : public KyMessageCycle {
public:
    explicit KyCmdMessageCycle(KyDocBase* document) : KyMessageCycle(document, kCmdCycle) {}
};

// Runs the cycles, one inside the other, and knows the innermost.
class KyMessageCycleManager {
public:
    virtual ~KyMessageCycleManager() = default;

    // What the cycle has set with SetSuc, else 1, also after Esc; 0 when it was refused or cut short.
    int DoMessageCycle(KyMessageCycle* cycle);
    int IsCanInput() const;  // 0 without an active document
    // Ends the innermost cycle at once, and then each cycle around it.
    void SetExitMessageCycleFlag();
    KyMessageCycle* CurMessageCycle() const { return current_; }

private:
    class Running;
    bool mayStart(const KyMessageCycle& cycle) const;

    KyMessageCycle* current_ = nullptr;
};
