// A drawing in a window, that can be zoomed, panned, picked and measured: how a host uses the library.
//   demo                   opens the window; without a display it writes pictures instead
//   demo --pictures FOLDER writes pictures of the sheet to the folder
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
    KyDisplay::UpdateDisplay(&document, document.DisplayHandle());
    const KyBmpDC* const shown = KyDisplay::GetCurrentDisplayBuffer(document.DisplayHandle());
    if (!shown) return false;
    KyDIBSectionDC pixels({0, 0, shown->GetWidth(), shown->GetHeight()}, nullptr, 0, 0, 0);
    shown->CopyToDc(&pixels);
    const int width = pixels.Width(), height = pixels.Height();  // stored from the bottom row up
    auto* const bottom = reinterpret_cast<DWORD*>(pixels.Data());
    if (!demo::savePng({bottom + std::ptrdiff_t(width) * (height - 1), -width, width, height}, file.string()))
        return false;
    std::printf("%s\n", file.c_str());
    return true;
}

int savePictures(demo::Document& document, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    bool saved = save(document, folder / "sheet.png");
    document.SwitchBackground();
    saved &= save(document, folder / "white.png");
    document.Zoom(4, document.View().DpointToVpoint(KtGePoint2d(240, 215)).convertXYPlanar2d());
    saved &= save(document, folder / "section.png");
    return saved ? 0 : 1;
}
}  // namespace

int main(int argc, char** argv) {
    const bool wantsPictures = argc == 3 && std::string(argv[1]) == "--pictures";
    auto screen = wantsPictures ? nullptr : platform::X11Screen();
    const bool isShown = screen != nullptr;
    platform::UseScreen(std::move(screen));

    Ky::InitKernel(new demo::Services);
    const SIZE screenSize = platform::CurrentScreen().size();
    demo::Window window(std::min<int>(1400, screenSize.cx), std::min<int>(1020, screenSize.cy));
    Ky::SetMainWnd(&window);
    if (!isShown) return savePictures(window.document(), wantsPictures ? argv[2] : "pictures");

    // A command that the program's end has cut short has already taken the quit message.
    for (MSG message; !KySystemEventManager::IsSuddenExitApping() && GetMessageW(&message, nullptr, 0, 0);)
        if (!AfxPreTranslateMessage(&message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    return 0;
}
