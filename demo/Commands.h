// How the demo reacts to the mouse and the keys.
#pragma once
#include <optional>

#include "demo/Document.h"
#include "inc/IMessagePorc.h"

namespace demo {
// At any time: the wheel zooms, the middle button pans, and a few keys change how the sheet is shown.
class Navigation : public IIntelliCmd {
protected:
    LRESULT OnViewMouseWheel(UINT flags, short delta, CPoint point) override;
    LRESULT OnViewMButtonDown(UINT flags, KtGePoint2d point) override;
    LRESULT OnViewMButtonDblClk(UINT flags, KtGePoint2d point) override;
    LRESULT OnViewMouseMove(UINT flags, KtGePoint2d point) override;
    LRESULT OnCmdEditMsg(MSG* message) override;

private:
    Document& document() const { return static_cast<Document&>(*GetDoc()); }
    KtGePoint2d last_;
};

// While no command runs: clicks and dragged rectangles select, and keys start commands.
class Waiting : public IMessagePorc {
public:
    Waiting() : IMessagePorc(nullptr) {}

protected:
    LRESULT OnViewLButtonDown(UINT flags, KtGePoint2d point) override;
    LRESULT OnViewLButtonDblClk(UINT flags, KtGePoint2d point) override { return OnViewLButtonDown(flags, point); }
    LRESULT OnViewMouseMove(UINT flags, KtGePoint2d point) override;
    LRESULT OnViewLButtonUp(UINT flags, KtGePoint2d point) override;
    LRESULT OnCmdEditMsg(MSG* message) override;

private:
    Document& document() const { return static_cast<Document&>(*GetDoc()); }
    std::optional<KtGePoint2d> start_;  // while the left button is down
};

// Asks for two points and tells the distance.
void measure(Document& document);
}  // namespace demo
