// A document with a small view on the memory screen, its display, and what the window shows.
#pragma once
#include <optional>

#include "inc/GraphUnitOpt.h"
#include "inc/GraphUnitPropertyManage.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "tests/Host.h"
#include "tests/Picture.h"

// 40 x 30 pixels unless said otherwise.
class View {
public:
    explicit View(int w = 40, int h = 30) {
        static const bool started = (Ky::InitKernel(new host::Kernel), true);
        (void)started;
        document->GetView()->Create({0, 0, w + 2, h + 2}, &frame_, 1);
        display = document->DispalyTable()->CreateRecord(document->GetView());
        document->DispalyTable()->SetCurDisplayData(display);
        builder_.emplace(display, true);
    }
    void paint() { KyDisplay::UpdateDisplay(document.get(), display); }
    // The builder of a new entity, whose id is 1 for the first; the colour is a pixel.
    GraphUnitOpt& entity(DWORD colour = 0xFFFFFF) {
        Ky::stuLineGraphProperty property;
        property.color = Ky::stuPixel(colour);
        look_.unitFlags = SpaceData::kUnderneath;
        look_.graphProperty = const_cast<Ky::stuLineGraphProperty*>(
            KyDisplay::TraitsGraphUnitPropertyManage(display)->GetLineGraphProperty(property));
        builder_->ReInitOpt(++lastId_);
        builder_->SetDisplayParam(&look_);
        return *builder_;
    }
    // The document point of a view pixel. It is the pixel's middle, since coordinates are truncated.
    KtGePoint2d at(double x, double y) const {
        return KyDisplay::ViewData(display)->VpointToDpoint2d({x + 0.5, y - 0.5});
    }
    SpaceData::stuGraphUnit* addLine(double x1, double y1, double x2, double y2, DWORD colour = 0xFFFFFF) {
        GraphUnitOpt& builder = entity(colour);
        builder.Line(at(x1, y1), at(x2, y2));
        return builder.GetLastGraphUnitData();
    }
    platform::Surface window() const { return platform::test::picture(document->GetView()->m_hWnd); }
    DWORD pixel(int x, int y) const { return picture::pixel(window(), x, y); }
    picture::Sheet copy() const { return picture::Sheet(window()); }
    // Does the window show what it shows once all is drawn anew?
    testing::AssertionResult staysWhenRedrawn(int tolerance = 0) {
        const picture::Sheet shown = copy();
        KyDisplay::InvalidateAllBufer(display);
        paint();
        return picture::same(shown, window(), tolerance);
    }

private:
    host::Frame frame_;
    Ky::stuDisplayParam look_;
    std::int64_t lastId_ = 0;
    std::optional<GraphUnitOpt> builder_;

public:
    std::unique_ptr<host::Document> document = std::make_unique<host::Document>("view");
    void* display;
};
