// Stroke fonts: glyphs interpreted and text measured per second, and how long a large font takes to open.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "fonts/ShxWriter.h"
#include "inc/KernelSettings.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyPath.h"

namespace {

// Every letter of the library's own text font, read from the file and run.
void InterpretGlyphs(benchmark::State& state) {
    const CString path = Ky::GetDllPath() + L"/Shx/txt.shx";
    double width, height, realWidth;
    int glyphs = 0;
    for (auto _ : state) {
        KyShxFile font;
        font.Open(path);
        for (unsigned short code = 33; code < 127; ++code)
            glyphs += font.Get(code, width, height, realWidth) != nullptr;
    }
    state.SetItemsProcessed(glyphs);
}
BENCHMARK(InterpretGlyphs);

void MeasureText(benchmark::State& state) {
    KyShxFilesManage fonts;
    fonts.Init();
    const CStringA text = KyShxFilesManage::ProcUnicode(L"The quick brown fox, %%u45%%d%%u, 東京 ±3", 936);
    double width = 0;
    for (auto _ : state) width = fonts.ComputeShxTextWidth(static_cast<const char*>(text), 0, 0, 2.5, 1, true);
    state.counters["width"] = width;
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(MeasureText);

// A font with as many characters as Chinese ones have, as a big font with its table and as a unifont without one.
void OpenFont(benchmark::State& state, std::string (*write)(const std::vector<shx::Shape>&)) {
    std::vector<shx::Shape> shapes{shx::font_information("large", 8, 2)};
    for (int lead = 0xB0; lead < 0xF8; ++lead)
        for (int trail = 0xA1; trail < 0xFF; ++trail)
            shapes.push_back({std::uint16_t(lead << 8 | trail), "", std::string(60, '\x14') + '\0'});
    const auto file = std::filesystem::temp_directory_path() / "kybench.shx";
    std::ofstream(file, std::ios::binary) << write(shapes);
    const CString path = FromUtf8(file.c_str());
    for (auto _ : state) {
        KyShxFile font;
        if (!font.Open(path)) state.SkipWithError("not a font");
    }
    std::filesystem::remove(file);
}
BENCHMARK_CAPTURE(OpenFont, BigFont, shx::big_font);
BENCHMARK_CAPTURE(OpenFont, Unifont, shx::unifont);

}  // namespace
