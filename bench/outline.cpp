// The outlines of a text's characters, as the unit builder asks for them (a font a character, first the size, then the
// records), beside the same outlines taken from FreeType.
#include <benchmark/benchmark.h>
#include <ft2build.h>

#include <string>

#include "platform/font.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {
const std::wstring kText = L"The quick brown fox jumps over 13 lazy dogs & runs 240.75 m";

void ofLayer(benchmark::State& state) {
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    std::vector<BYTE> records;
    GLYPHMETRICS metrics;
    // Each FIXED holds the fraction first and the whole part second, so {0, 1} is 1.0.
    const MAT2 identity{{0, 1}, {0, 0}, {0, 0}, {0, 1}};
    std::size_t bytes = 0;
    for (auto _ : state) {
        // Reset in each pass, so the counter shows the bytes of one text however often it is
        // repeated.
        bytes = 0;
        for (const wchar_t c : kText) {
            CFont font;
            // A negative height asks for the size of the em square. DejaVu Sans has 2048 units to
            // the em, so the outlines come in the font's own units, like those FreeType loads
            // unscaled below.
            font.CreateFont(-2048, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans");
            CFont* before = dc.SelectObject(&font);
            // Without a buffer the call only returns the number of bytes needed; the second call
            // fills them in.
            const DWORD size = dc.GetGlyphOutline(c, GGO_NATIVE, &metrics, 0, nullptr, &identity);
            records.resize(size);
            dc.GetGlyphOutline(c, GGO_NATIVE, &metrics, size, records.data(), &identity);
            // The font must leave the context before it is destroyed at the end of this turn of
            // the loop.
            dc.SelectObject(before);
            bytes += size;
        }
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(kText.size()));
    state.counters["bytes"] = static_cast<double>(bytes);
}

void ofFreeType(benchmark::State& state) {
    FT_Library library;
    FT_Face face;
    FT_Init_FreeType(&library);
    if (FT_New_Face(library, "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0, &face) != 0)
        return state.SkipWithError("no font");
    std::vector<FT_Vector> points;
    for (auto _ : state)
        for (const wchar_t c : kText) {
            // Without scaling no character size need be set on the face.
            FT_Load_Char(face, static_cast<FT_ULong>(c), FT_LOAD_NO_SCALE);
            const FT_Outline& outline = face->glyph->outline;
            // The outline belongs to the face's glyph slot, which the next load overwrites, so the
            // points are copied out.
            points.assign(outline.points, outline.points + outline.n_points);
            benchmark::DoNotOptimize(points.data());
        }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(kText.size()));
    FT_Done_Face(face);
    FT_Done_FreeType(library);
}
BENCHMARK(ofLayer);
BENCHMARK(ofFreeType);
}  // namespace
