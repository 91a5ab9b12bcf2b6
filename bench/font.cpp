// Stroke fonts, and the outlines of TrueType characters beside FreeType.
#include <ft2build.h>

#include <filesystem>
#include <fstream>

#include "bench/common/Measure.h"
#include "fonts/ShxWriter.h"
#include "inc/KernelSettings.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyPath.h"
#include "platform/outline.h"
#include FT_FREETYPE_H

namespace {
using namespace bench;

// Every letter of the library's own text font, read from the file and run.
void interpretGlyphs(State& state) {
    const CString path = Ky::GetDllPath() + L"/Shx/txt.shx";
    double width, height, realWidth;
    // Counts over all rounds, as SetItemsProcessed expects a total and not a number per round.
    int glyphs = 0;
    for (auto _ : state) {
        // A new object each round, so that opening the file is timed along with its characters.
        KyShxFile font;
        font.Open(path);
        // Codes 33 to 126 are the 94 visible ASCII characters; the space at 32 is left out.
        for (unsigned short code = 33; code < 127; ++code)
            glyphs += font.Get(code, width, height, realWidth) != nullptr;
    }
    state.SetItemsProcessed(glyphs);
}

void measureText(State& state) {
    KyShxFilesManage fonts;
    fonts.Init();
    // Converted once, before the loop, so only the measuring is timed. 936 is the code page for
    // simplified Chinese.
    const CStringA text = KyShxFilesManage::ProcUnicode(L"The quick brown fox, %%u45%%d%%u, 東京 ±3", 936);
    for (auto _ : state)
        benchmark::DoNotOptimize(fonts.ComputeShxTextWidth(static_cast<const char*>(text), 0, 0, 2.5, 1, true));
    state.SetItemsProcessed(state.iterations());
}

// With as many characters as Chinese fonts have.
void openFont(State& state, std::string (*write)(const std::vector<shx::Shape>&)) {
    std::vector<shx::Shape> shapes{shx::font_information("large", 8, 2)};
    // 72 lead bytes times 94 trail bytes make 6,768 characters, the first with the code 0xB0A1.
    // Each has 60 equal bytes and a closing zero.
    for (int lead = 0xB0; lead < 0xF8; ++lead)
        for (int trail = 0xA1; trail < 0xFF; ++trail)
            shapes.push_back({std::uint16_t(lead << 8 | trail), "", std::string(60, '\x14') + '\0'});
    const auto file = std::filesystem::temp_directory_path() / "kybench.shx";
    // The stream is a temporary, so the file is written out and closed at the end of this
    // statement, before it is opened below.
    std::ofstream(file, std::ios::binary) << write(shapes);
    const CString path = FromUtf8(file.c_str());
    for (auto _ : state) {
        KyShxFile font;
        if (!font.Open(path)) state.SkipWithError("not a font");
    }
    std::filesystem::remove(file);
}

// As the unit builder asks for outlines. Returns the contours.
class Here {
public:
    Here() {
        // A negative height sets the em size, not the cell height. DejaVu Sans has 2,048 units to
        // the em, so the outlines come in the font's own units, as from FreeType below.
        font_.CreateFont(-2048, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans");
        dc_.CreateCompatibleDC(nullptr);
        dc_.SelectObject(&font_);
    }
    int outline(wchar_t character) {
        GLYPHMETRICS metrics;
        platform::readOutline(dc_.GetSafeHdc(), UINT(character), GGO_NATIVE, metrics, records_);
        int contours = 0;
        // Each contour starts with a header whose cb is the size in bytes of the header and its
        // curves. Records of 100 and 60 bytes move `at` from 0 to 100 to 160, which gives 2
        // contours.
        for (std::size_t at = 0; at < records_.size(); ++contours)
            at += reinterpret_cast<const TTPOLYGONHEADER&>(records_[at]).cb;
        return contours;
    }

private:
    // Declared before dc_ and so destroyed after it: the font must outlive the context it is
    // selected into.
    CFont font_;
    CDC dc_;
    std::vector<BYTE> records_;
};
class FreeType {
public:
    static constexpr const char* kName = "FreeType";
    FreeType() {
        FT_Init_FreeType(&library_);
        FT_New_Face(library_, "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0, &face_);
    }
    // This frees the library's faces too, so face_ needs no call of its own.
    ~FreeType() { FT_Done_FreeType(library_); }
    int outline(wchar_t character) {
        // Without scaling the points are in font units, and no character size has to be set first.
        FT_Load_Char(face_, FT_ULong(character), FT_LOAD_NO_SCALE);
        const FT_Outline& outline = face_->glyph->outline;
        // The next load overwrites the glyph slot, so the points are copied out, as Here also ends
        // with the outline in its own buffer.
        points_.assign(outline.points, outline.points + outline.n_points);
        return outline.n_contours;
    }

private:
    FT_Library library_;
    FT_Face face_;
    std::vector<FT_Vector> points_;
};
}  // namespace

void bench::benchmarks() {
    measure("Characters of a stroke font read and interpreted", interpretGlyphs);
    measure("Texts measured in a stroke font", measureText);
    measure("A big font with 6,768 characters opened", [](State& state) { openFont(state, shx::big_font); });
    measure("A Unicode stroke font with 6,768 characters opened", [](State& state) { openFont(state, shx::unifont); });
    compare<Here, FreeType>("Outlines of 50 TrueType characters", []<class Font>(State& state) {
        Font font;
        int contours = 0;
        for (auto _ : state) {
            contours = 0;
            // The 50 codes run from 'A' to 'r', with the six signs between 'Z' and 'a' among them.
            for (wchar_t c = L'A'; c < L'A' + 50; ++c) contours += font.outline(c);
        }
        answer(state, contours);
    });
}
