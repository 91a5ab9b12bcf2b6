// The base of the host's document. It serves one view window and owns what the kernel keeps for a document: the routing
// of the view's messages, the command line, the status display and the displays. A second window on the same drawing
// takes a second document, with units of its own. Documents and windows belong to one thread.
#pragma once
#include <memory>

#include "inc/ReactorControl.h"
#include "kybase/KyObj.h"
#include "platform/text.h"

class CCmdFace;
class CDC;
class CInformationFace;
class CTempMessageCommandManager;
class IMessagePorc;
class KyCursorPosPrecisionMag;
class KyDispalyTable;
class KyMessageManager;
class KyViewBase;

class KyDocInteriorEvent {
public:
    virtual void IntelliRealZoomedEvent() {}
};

class KyDocBase : public CReactorControl<KyDocInteriorEvent>, public KyObj {
public:
    static const wchar_t* const kDefDisplayDataRecordName;
    static KyDynCreate classKyDocBase;

    // Takes all three over. The view's window is created after the document: its messages need one.
    KyDocBase(IMessagePorc* waitStrategy, IMessagePorc* runningStrategy, KyViewBase* view);
    ~KyDocBase() override;
    // The host's overlay on every paint, above the cursor.
    virtual void DrawOrvaltAnimation(void* display, CDC* dc) {}
    KyDynCreate* GetRuntimeClass() const override;

    KyViewBase* GetView() const { return view_.get(); }
    KyMessageManager& MsgManager() const { return *msgManager_; }
    CTempMessageCommandManager* GetTempMessageCommandManager() const { return tempCommands_.get(); }
    CCmdFace* GetCmdFace() const { return cmdFace_.get(); }
    CInformationFace* GetInformationFace() const { return informationFace_.get(); }
    KyCursorPosPrecisionMag& CursorPosPrecision() const { return *cursorPosPrecision_; }
    KyDispalyTable* DispalyTable() const { return dispalyTable_.get(); }
    void* DisplayHandle() const;  // the current display

    // The document is inert: its view's messages go to nobody and nothing is painted. Also once the library ends.
    bool IsFastExit() const;
    void SetFastExit(bool fastExit) { fastExit_ = fastExit; }
    bool IsReleaseFun() const { return isReleasing_; }  // the document is being deleted
    void SetIsReleaseFun() { isReleasing_ = true; }

    bool IsRuningCommand() const { return isRuningCommand_; }
    CString GetRuningCommandName() const { return runingCommandName_; }
    bool IsMustEndCommand() const { return mustEndCommand_; }

    int CursorRectWidth() const { return cursorRectWidth_; }
    void SetCursorRectWidth(int pixels) { cursorRectWidth_ = pixels; }
    int CursorCrossLong() const { return cursorCrossLong_; }
    void SetCursorCrossLong(int pixels) { cursorCrossLong_ = pixels; }
    // Whether the view's keys reach the document's handlers.
    bool IsTranslateKeyMessage() const { return translateKeyMessage_; }
    void SetTranslateKeyMessage(bool translate) { translateKeyMessage_ = translate; }

    // The host's own notes; the library reads none of them.
    bool IsUseTmpMessageCyc() const { return useTmpMessageCyc_; }
    void SetisUseTmpMessageCyc(bool use) { useTmpMessageCyc_ = use; }
    bool IsCreateing() const { return isCreateing_; }
    void SetIsCreateEnd() { isCreateing_ = false; }
    bool IsHideOrvalt() const { return isHideOrvalt_; }
    void SetIsHideOrvalt(bool hide) { isHideOrvalt_ = hide; }

    // Expires when the document ends. Code that calls the host and then goes on asks it, since the host may have closed
    // the document.
    std::weak_ptr<const void> Life() const { return life_; }
    // Asks one after the other until an answer isn't 0. When one has closed the document, the message is handled: 1.
    template <class... Asks>
    LRESULT AskInTurn(Asks... asks) const {
        const std::weak_ptr<const void> life = life_;
        LRESULT answer = 0;
        static_cast<void>((((answer = asks()) || (answer = life.expired())) || ...));
        return answer;
    }

    void FireIntelliRealZoomedEvent() { Broadcast(&KyDocInteriorEvent::IntelliRealZoomedEvent); }

protected:
    // Ends a running temporary command. For the destructor of the host's document, while that still exists.
    void FirstRelease();
    // True: the running modal cycle ends at once, and no other of this document starts until it is false again.
    void SetIsMustEndCommand(bool mustEnd);

private:
    KyDocBase(std::unique_ptr<IMessagePorc> waitStrategy, std::unique_ptr<IMessagePorc> runningStrategy,
              std::unique_ptr<KyViewBase> view);

    friend class KyCommandRunLock;
    friend class KyCommandRunNameLock;

    std::unique_ptr<KyViewBase> view_;
    std::unique_ptr<KyMessageManager> msgManager_;
    std::unique_ptr<CTempMessageCommandManager> tempCommands_;
    std::unique_ptr<KyCursorPosPrecisionMag> cursorPosPrecision_;
    std::unique_ptr<CCmdFace> cmdFace_;
    std::unique_ptr<CInformationFace> informationFace_;
    std::unique_ptr<KyDispalyTable> dispalyTable_;
    CString runingCommandName_;
    int cursorRectWidth_, cursorCrossLong_;
    bool isReleasing_ = false;
    bool mustEndCommand_ = false;
    bool isRuningCommand_ = false;
    bool useTmpMessageCyc_ = true;
    bool fastExit_ = false;
    bool isCreateing_ = true;
    bool translateKeyMessage_ = true;
    bool isHideOrvalt_ = false;
    std::shared_ptr<const void> life_ = std::make_shared<char>();
};

// The host holds these two while it runs a command, which may close the document. They do not nest: when an inner one
// ends, the document counts as running no command.
class KyCommandRunLock {
public:
    explicit KyCommandRunLock(KyDocBase* document) : document_(document) {
        KY_ASSERT(document);
        if (document) life_ = document->Life();
        set(true);
    }
    KyCommandRunLock(const KyCommandRunLock&) = delete;
    KyCommandRunLock& operator=(const KyCommandRunLock&) = delete;
    virtual ~KyCommandRunLock() { set(false); }

private:
    void set(bool isRuning) {
        if (!life_.expired()) document_->isRuningCommand_ = isRuning;
    }

    KyDocBase* document_;
    std::weak_ptr<const void> life_;
};
class KyCommandRunNameLock {
public:
    KyCommandRunNameLock(KyDocBase* document, CString name) : document_(document) {
        KY_ASSERT(document);
        if (document) life_ = document->Life();
        set(name);
    }
    KyCommandRunNameLock(const KyCommandRunNameLock&) = delete;
    KyCommandRunNameLock& operator=(const KyCommandRunNameLock&) = delete;
    virtual ~KyCommandRunNameLock() { set({}); }

private:
    void set(const CString& name) {
        if (!life_.expired()) document_->runingCommandName_ = name;
    }

    KyDocBase* document_;
    std::weak_ptr<const void> life_;
};
