// A document with a small view on the memory screen, its display, and what the window shows.
#pragma once
#include <list>

#include "inc/KernelType.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "tests/Host.h"
#include "tests/Picture.h"

inline const std::deque<std::int64_t> noContainers;

// 40 x 30 pixels unless said otherwise.
class View {
public:
    explicit View(int w = 40, int h = 30) {
        static const bool started = (Ky::InitKernel(new host::Kernel), true);
        (void)started;
        document->GetView()->Create({0, 0, w + 2, h + 2}, &frame_, 1);
        display = document->DispalyTable()->CreateRecord(document->GetView());
        document->DispalyTable()->SetCurDisplayData(display);
    }
    void paint() { KyDisplay::UpdateDisplay(document.get(), display); }
    // Puts a line into the index. View pixels, y down; the colour is a pixel.
    SpaceData::stuGraphUnit* addLine(double x1, double y1, double x2, double y2, DWORD colour = 0xFFFFFF) {
        const KyViewData& view = *KyDisplay::ViewData(display);
        SpaceData& index = *KyDisplay::TraitsSearchSpace(display);
        // The middle of the pixel, since coordinates are truncated.
        const auto x = [&](double vx, double vy) { return view.DxToLxDouble(view.VxToDx(vx + 0.5, vy - 0.5)); };
        const auto y = [&](double vx, double vy) { return view.DyToLyDouble(view.VyToDy(vx + 0.5, vy - 0.5)); };
        SpaceData::stuGraphUnit* unit;
        if (!index.BulidGraphUnit(false, &noContainers, 0, 0, unit, x(x1, y1), y(x1, y1), x(x2, y2), y(x2, y2),
                                  nextId_++, true, nullptr, true, 0x10000))
            return nullptr;
        properties_.emplace_back().color = Ky::stuPixel(colour);
        SpaceData::BulidLine(unit, &properties_.back());
        index.AddGraphUnit(unit);
        return unit;
    }
    platform::Surface window() const { return platform::test::picture(document->GetView()->m_hWnd); }
    DWORD pixel(int x, int y) const { return picture::pixel(window(), x, y); }
    picture::Sheet copy() const {
        const platform::Surface from = window();
        picture::Sheet to(from.width, from.height);
        platform::copyPixels(to, nullptr, 0, 0, from.width, from.height, from, 0, 0);
        return to;
    }

private:
    host::Frame frame_;
    std::list<Ky::stuLineGraphProperty> properties_;
    std::int64_t nextId_ = 1;

public:
    std::unique_ptr<host::Document> document = std::make_unique<host::Document>("view");
    void* display;
};
