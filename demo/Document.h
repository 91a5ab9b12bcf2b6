// The demo's document: one sheet in one view, and what the commands do with them. Points are millimetres on the sheet
// unless said otherwise.
#pragma once
#include <memory>
#include <set>
#include <vector>

#include "demo/Draft.h"
#include "inc/KyDocBase.h"
#include "inc/KyViewData.h"

class CWnd;
class IIntelliCmd;

namespace demo {
using EntityIds = std::set<std::int64_t>;

class Document : public KyDocBase {
public:
    Document();
    ~Document() override;
    void Open(CWnd& frame, const RECT& place);  // makes the view's window and shows the whole sheet
    void Resize(const RECT& place);             // the whole sheet stays whole
    const KyViewData& View() const;

    void ZoomAll();
    void Zoom(double factor, KtGePoint2d pixel);  // the point under the pixel stays there
    void Pan(int right, int down);                // by pixels

    const EntityIds& Selected() const { return selected_; }
    void Select(EntityIds entities);
    void Pick(KtGePoint2d at);
    // What the rectangle holds, or also what it crosses.
    void SelectIn(KtGePoint2d a, KtGePoint2d b, bool crossing);

    void SwitchBackground();
    void SwitchWidths();
    void SwitchSmoothing();

    // A line over the drawing until the next call; an empty one removes it.
    void ShowBand(std::vector<KtGePoint2d> points);
    void Tell(const CString& tip);  // in the status line
    void TellPlace();               // that of the mouse
    void Repaint();

private:
    void Build();     // all units anew
    void Surround();  // with a new logic square, for a view that leaves its own
    void Highlight(bool on);

    std::unique_ptr<IIntelliCmd> navigation_;
    Entities entities_;
    EntityIds selected_;
    bool isWhole_ = true;  // as ZoomAll has left the view
    double builtFor_ = 0;  // the scale that the curves' chords were made for, in millimetres per pixel
};
}  // namespace demo
