// A document's displays, such as one for each of its sheets. The document's view shows the current one.
#pragma once
#include <vector>

class KyViewBase;

class KyDispalyTable {
public:
    KyDispalyTable() = default;
    KyDispalyTable(const KyDispalyTable&) = delete;
    KyDispalyTable& operator=(const KyDispalyTable&) = delete;
    virtual ~KyDispalyTable() { Clear(); }

    void* CreateRecord(KyViewBase* view);  // for a view whose window exists; the current display stays
    void RemoveRcord(void* display);       // tells the event reactors while the display is still whole
    void Clear();                          // ends all displays without telling

    // Returns the previous one. A display keeps its size and its cursor's place: after a switch give it the view's, as
    // after a resize, and invalidate the view.
    void* SetCurDisplayData(void* display);
    void* DisplayHandle() const { return current_; }
    void GetAllDisplayHandle(std::vector<void*>& out) const;  // appends

    void FreeAllOleData();
    void FreeAllImageData();

private:
    std::vector<void*> displays_;
    void* current_ = nullptr;
};
