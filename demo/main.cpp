// A drawing in a window, that can be zoomed, panned, picked and measured: how a host uses the library.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>

#include "demo/Png.h"
#include "demo/Services.h"
#include "demo/Window.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyKernel.h"
#include "inc/KySystemEventManager.h"

namespace {
// What the view shows now.
bool save(demo::Document& document, const std::filesystem::path& file) {
    // No message loop runs while pictures are made, so the display is brought up to date here
    // before its buffer is read.
    KyDisplay::UpdateDisplay(&document, document.DisplayHandle());
    const KyBmpDC* const shown = KyDisplay::GetCurrentDisplayBuffer(document.DisplayHandle());
    if (!shown) return false;
    KyDIBSectionDC pixels({0, 0, shown->GetWidth(), shown->GetHeight()}, nullptr, 0, 0, 0);
    shown->CopyToDc(&pixels);
    const int width = pixels.Width(), height = pixels.Height();  // stored from the bottom row up
    auto* const bottom = reinterpret_cast<DWORD*>(pixels.Data());
    // The picture's top row is the last in memory, so the surface starts there with a negative
    // stride: of 3 rows with 100 pixels it reads offsets 200, 100 and 0.
    if (!demo::savePng({bottom + std::ptrdiff_t(width) * (height - 1), -width, width, height}, file.string()))
        return false;
    std::printf("%s\n", file.c_str());
    return true;
}

bool savePictures(demo::Document& document, const std::filesystem::path& folder) {
    std::error_code failed;
    // With the error code this doesn't throw. A folder that can't be made shows when the first
    // file isn't written.
    std::filesystem::create_directories(folder, failed);
    if (!save(document, folder / "sheet.png")) return false;
    // The view's state carries over: this picture and the next have the switched background, and
    // the next is also zoomed.
    document.SwitchBackground();
    if (!save(document, folder / "white.png")) return false;
    // A point of the section view, turned into view coordinates at the old scale, before the zoom
    // changes it.
    document.Zoom(4, document.View().DpointToVpoint(KtGePoint2d(240, 215)).convertXYPlanar2d());
    return save(document, folder / "section.png");
}
}  // namespace

int main(int argc, char** argv) {
    const bool wantsPictures = argc == 3 && std::string(argv[1]) == "--pictures";
    if (argc > 1 && !wantsPictures) {
        std::puts(
            "demo                    opens a drawing; without a display it writes pictures and says where\n"
            "demo --pictures FOLDER  writes pictures of the drawing");
        return 2;
    }
    auto screen = wantsPictures ? nullptr : platform::X11Screen();
    // Asked before screen is moved away below.
    const bool isShown = screen != nullptr;
    platform::UseScreen(std::move(screen));

    Ky::InitKernel(new demo::Services);
    const SIZE screenSize = platform::CurrentScreen().size();
    demo::Window window(std::min<int>(1400, screenSize.cx), std::min<int>(1020, screenSize.cy));
    Ky::SetMainWnd(&window);
    // Pictures are made both on request and for want of a display; in the second case they go
    // beside the program.
    if (!isShown) {
        const std::filesystem::path beside = std::filesystem::absolute(argv[0]).parent_path() / "pictures";
        if (savePictures(window.document(), wantsPictures ? argv[2] : beside)) return 0;
        std::fputs("The pictures can't be written.\n", stderr);
        return 1;
    }

    // A command that the program's end has cut short has already taken the quit message.
    for (MSG message; !KySystemEventManager::IsSuddenExitApping() && GetMessageW(&message, nullptr, 0, 0);)
        if (!AfxPreTranslateMessage(&message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    // Closing the window posts the quit message, for which GetMessageW gives 0.
    return 0;
}
