// What receives a view's messages: a host derives from these classes and overrides the handlers it needs. A handler's
// answer that is not 0 means handled, and nobody else is asked.
#pragma once
#include "kyge/KtGePoint.h"
#include "platform/message.h"

class CWnd;
class KyDocBase;

// Turns window messages into calls of virtual handlers. A pixel is one of the view's window, y down, with a fraction
// where the host has put an exact point under the cursor; KyViewData::VpointToDpoint gives the place in the document.
//
// Hosts are compiled against the order of the virtual functions: it can't change, and none can be added.
class IMessage {
public:
    explicit IMessage(KyDocBase* document = nullptr) : document_(document) {}
    void SetDoc(KyDocBase* document) { document_ = document; }
    KyDocBase* GetDoc() const { return document_; }

    virtual LRESULT ViewMsg(MSG* message);     // a message of the view window
    virtual LRESULT CmdEditMsg(MSG* message);  // one of the host's command-line window

protected:
    virtual LRESULT OnViewMsg(MSG* message);  // what no mouse handler has taken; keys go to the host's input windows
    // Keys typed in the view come here, too, when the host has no input window; for them only 1 means handled. No
    // WM_CHAR follows them, unless the host's own loop translates them: the character is in the key-down's lParam, from
    // bit 32 on. The wheel goes on to the view.
    virtual LRESULT OnCmdEditMsg(MSG* message);
    virtual LRESULT OnViewLButtonDown(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewLButtonUp(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewMouseMove(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewMButtonDown(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewMButtonUp(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewMouseWheel(UINT flags, short delta, CPoint pixel) { return 0; }
    virtual LRESULT OnViewMButtonDblClk(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewLButtonDblClk(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewRButtonDown(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnViewRButtonUp(UINT flags, KtGePoint2d pixel) { return 0; }
    virtual LRESULT OnSetCursor(CWnd* window, UINT hitCode, UINT mouseMessage) { return 0; }

private:
    LRESULT callMouseHandler(const MSG& message);

    KyDocBase* document_;
};

// Sees every message that a strategy leaves unhandled. Registered with KyMessageManager::RegistIntelliCmd.
class IIntelliCmd : public IMessage {
public:
    explicit IIntelliCmd(KyDocBase* document = nullptr) : IMessage(document) {}
    virtual ~IIntelliCmd() = default;
};
