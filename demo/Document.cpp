/*
 * Shows one sheet in one view and keeps the selection, while the kernel holds the units that are
 * drawn. Build empties the display, draws the whole sheet into it again through a Draft and renews
 * entities_, the map from ids to units; zooming, panning and resizing call it when the logic
 * square or the scale no longer serves. selected_ holds ids, which outlast a Build, whereas the
 * unit pointers do not. Open comes before the other view calls, as it makes the window and the
 * display record.
 */
#include "demo/Document.h"

#include "demo/Commands.h"
#include "demo/Sheet.h"
#include "inc/InformationFace.h"
#include "inc/KyCursorDrawManager.h"
#include "inc/KyDispalyTable.h"
#include "inc/KyDisplay.h"
#include "inc/KyKernel.h"
#include "inc/KyMessageManager.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/KyViewBase.h"
#include "inc/SpaceDataForGet.h"

namespace demo {
namespace {
constexpr COLORREF kBlack = 0, kWhite = 0xFFFFFF;

// Keeps its points in sheet millimetres and converts them on each Draw, so the line stays on its
// place in the drawing when the view moves.
class Band : public KyTempDisplayObjectNoBuffer {
public:
    explicit Band(std::vector<KtGePoint2d> points) : points_(std::move(points)) {}
    static KyDynCreate classBand;
    KyDynCreate* GetRuntimeClass() const override { return &classBand; }
    void Draw(CDC* dc) const override {
        std::vector<POINT> pixels;
        for (const KtGePoint2d& p : points_) {
            const KtGePoint3d pixel = GetViewData().DpointToVpoint(p);
            pixels.push_back({platform::to_int(pixel.x), platform::to_int(pixel.y)});
        }
        CPen pen(PS_SOLID, 1, RGB(240, 150, 30));
        CPen* const before = dc->SelectObject(&pen);
        dc->Polyline(pixels.data(), static_cast<int>(pixels.size()));
        // A pen must not be destroyed while selected in a device context, so the former one goes
        // back before pen leaves scope.
        dc->SelectObject(before);
    }

private:
    std::vector<KtGePoint2d> points_;
};
KyDynCreate Band::classBand{"demo::Band", sizeof(Band), nullptr};
const KY_CHILDCLASSINIT bandClass(Band::classBand, KyTempDisplayObjectNoBuffer::classKyTempDisplayObjectNoBuffer);

}  // namespace

// While a command runs, its own cycles see the input first, and what they leave goes to the navigation.
Document::Document()
    : KyDocBase(new Waiting, new IMessagePorc(nullptr), new KyViewBase), navigation_(std::make_unique<Navigation>()) {
    MsgManager().RegistIntelliCmd(navigation_.get());
}
// The body runs before the members are destroyed, so navigation_, registered above by its bare
// pointer, is still alive during FirstRelease.
Document::~Document() { FirstRelease(); }

const KyViewData& Document::View() const { return *KyDisplay::ViewData(DisplayHandle()); }

void Document::Open(CWnd& frame, const RECT& place) {
    GetView()->SetHightQualityDraw(true);
    GetView()->SetShowWidth(true);
    GetView()->SetShowWidthScale(0.045);  // pixels for a hundredth of a millimetre
    GetView()->Create(place, &frame, 1);
    DispalyTable()->SetCurDisplayData(DispalyTable()->CreateRecord(GetView()));
    Ky::SetActiveDoc(this);
    ZoomAll();
}

void Document::Resize(const RECT& place) {
    GetView()->MoveWindow(place);
    CRect area;
    GetView()->GetClientRect(&area);
    // A minimised window has an empty client area; the view keeps its former size then.
    if (area.Width() <= 0 || area.Height() <= 0) return;
    KyViewData& view = *KyDisplay::ViewData(DisplayHandle());
    unsigned leaves = 0;
    const bool fits = view.SetViewSize(area.Width(), area.Height(), leaves);
    // When the new size does not fit the logic square, it is set all the same, and ZoomAll or
    // Surround below makes a new square.
    if (!fits) view.SetViewSize(area.Width(), area.Height(), false);
    if (isWhole_)
        ZoomAll();
    else if (!fits)
        Surround();
    Repaint();
}

void Document::Repaint() {
    GetView()->Invalidate();
    TellPlace();
}

void Document::Build() {
    builtFor_ = View().GetDVscale();
    // entities_ points to units that this call discards, so the two are emptied together.
    KyDisplay::ReSetSpaceData(DisplayHandle());
    entities_.clear();
    {
        Draft draft(DisplayHandle(), &entities_);
        sheet::draw(draft);
    }  // the last entity ends with it
    // The new units carry no marks yet. The ids fit them because Draft counts from 1 in drawing
    // order, so sheet::draw has to keep that order between builds.
    Highlight(true);
    Repaint();
}

// ---- The view ------------------------------------------------------------------------------------------------------

void Document::ZoomAll() {
    constexpr double kMargin = 4;
    // A new logic square each time, so that the sheet always falls on the same pixels.
    KyDisplay::ViewData(DisplayHandle())
        ->ZoomWindowOfAlwaysReCalc(-kMargin, -kMargin, sheet::kWidth + kMargin, sheet::kHeight + kMargin);
    isWhole_ = true;
    Build();
}

// The units stay while the logic square does, unless the scale is so much finer that their curves would show corners.
void Document::Zoom(double factor, KtGePoint2d pixel) {
    constexpr double kFinest = 1e-5, kCoarsest = 10;  // millimetres per pixel
    constexpr double kMuchFiner = 1.5;
    const KyViewData& view = View();
    const double scale = view.GetDVscale() / factor;
    if (scale < kFinest || scale > kCoarsest) return;
    const KtGePoint2d fixed = view.VpointToDpoint2d(pixel);
    // Moves a window corner towards the fixed point by the factor: with 100 fixed, a corner at 0
    // and factor 1.25, it gives 100 - 100 / 1.25 = 20.
    const auto place = [&](double x, double y) { return fixed + (view.VpointToDpoint2d({x, y}) - fixed) / factor; };
    const KtGePoint2d a = place(0, view.GetVylongJs()), b = place(view.GetVxlong(), 0);
    bool needsNewSquare = false;
    unsigned leaves = 0;
    view.ZoomWTest(a.x, a.y, b.x, b.y, needsNewSquare, leaves);
    KyDisplay::ViewData(DisplayHandle())->ZoomW(a.x, a.y, b.x, b.y);
    isWhole_ = false;
    // Built at 0.2 mm per pixel, a first step of 1.25 gives 0.16, and 1.5 * 0.16 = 0.24 keeps the
    // units; a second gives 0.128, and 0.192 is below 0.2, so they are built anew.
    if (needsNewSquare || builtFor_ > kMuchFiner * scale) Build();
    Repaint();
}

void Document::Surround() {
    KyDisplay::ViewData(DisplayHandle())->ReCalcData(0, 0, 16);
    Build();
}

void Document::Pan(int right, int down) {
    KyViewData& view = *KyDisplay::ViewData(DisplayHandle());
    unsigned leaves = 0;
    // A trial on a temporary copy: the real view has not moved yet if Surround must first give it
    // a new logic square.
    KyViewData(view).OffsetLogicBase(-right, down, leaves, false);
    if (leaves) Surround();
    if (view.OffsetLogicBase(-right, down, leaves, false))
        KyDisplay::InvalidateMoveView(-right, -down, DisplayHandle());
    isWhole_ = false;
    Repaint();
}

// ---- Selection -----------------------------------------------------------------------------------------------------

void Document::Highlight(bool on) {
    for (const std::int64_t id : selected_)
        if (const auto entity = entities_.find(id); entity != entities_.end())
            KyDisplay::SetEntityDisplayDataVirtualFalg(entity->second, on);
}

void Document::Select(EntityIds entities) {
    // The old marks must go while selected_ still names their entities.
    Highlight(false);
    selected_ = std::move(entities);
    Highlight(true);
    Repaint();
}

void Document::Pick(KtGePoint2d at) {
    const std::unique_ptr<SpaceDataForGetPoint> found(KyDisplay::GetDataFromPoint(at.x, at.y, DisplayHandle(), 0));
    Select(found ? EntityIds{found->Data()->exdata} : EntityIds{});
}

void Document::SelectIn(KtGePoint2d a, KtGePoint2d b, bool crossing) {
    const std::unique_ptr<SpaceDataForGet> found(KyDisplay::GetFastSelectData(
        a.x, a.y, b.x, b.y, DisplayHandle(), crossing ? SpaceData::kCross : SpaceData::kWindow, true));
    EntityIds entities;
    // An entity of several units can turn up several times; the set keeps its id once.
    for (const auto* unit = found ? found->Data() : nullptr; unit; unit = unit->nextResult)
        entities.insert(unit->exdata);
    Select(std::move(entities));
}

// ---- Settings ------------------------------------------------------------------------------------------------------

void Document::SwitchBackground() {
    KyDisplay::SetBkColor(DisplayHandle(), KyDisplay::GetBkColor(DisplayHandle()) == kBlack ? kWhite : kBlack);
    Repaint();
}
void Document::SwitchWidths() {
    KyDisplay::SetIsShowWidth(DisplayHandle(), !KyDisplay::GetIsShowWidth(DisplayHandle()));
    Build();  // the detail has a display of its own
}
void Document::SwitchSmoothing() {
    KyViewData& view = *KyDisplay::ViewData(DisplayHandle());
    view.SetHightQualityDraw(!view.GetHightQualityDraw());
    Build();  // smoothed curves have more points
}

// ---- Messages to the user ------------------------------------------------------------------------------------------

void Document::ShowBand(std::vector<KtGePoint2d> points) {
    auto& objects = *KyDisplay::TraitsTempDispObjControlNoBuffer(DisplayHandle());
    // Removes the former band by its class, so there is at most one.
    objects.Del(&Band::classBand);
    if (!points.empty()) objects.Append(new Band(std::move(points)), false);
    Repaint();
}

void Document::Tell(const CString& tip) {
    GetInformationFace()->SetTipInfo(tip);
    GetInformationFace()->Notify();
}

void Document::TellPlace() {
    KtGePoint2d at;
    if (!KyDisplay::TraitsCursorDrawManager(DisplayHandle())->GetCursorPosDocCoord(at)) return;
    GetInformationFace()->SetCursorCoord(at.x, at.y, 0);
    GetInformationFace()->Notify();
}
}  // namespace demo
