// A document with a small view on the memory screen, its display, and what the window shows.
#pragma once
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
    }
    void paint() { KyDisplay::UpdateDisplay(document.get(), display); }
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

public:
    std::unique_ptr<host::Document> document = std::make_unique<host::Document>("view");
    void* display;
};
