/*
 * Opens scalable font faces with FreeType and turns their glyphs into contours of points on and
 * off quadratic curves, in font units. Face::open() keeps one Face for each file and index.
 * glyph() loads an outline once, and read(), contour() and addCubic() rebuild it, with cubic
 * curves replaced. glyphIndex() looks at the outline too, to tell a missing character from a blank
 * one. columnGlyph() adds vertical forms and turned copies for text in columns. Library and caches
 * have no lock here, so calls must not overlap.
 */
#include "platform/face.h"

#include <ft2build.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include "platform/retry.h"
#include "platform/vertical.h"

namespace platform {
namespace {
FT_Library library() {
    static FT_Library started = nullptr;
    if (!started) FT_Init_FreeType(&started);
    return started;
}

using Point = Glyph::Point;
Point middle(Point a, Point b) { return {(a.x + b.x) / 2, (a.y + b.y) / 2, true}; }

// Replaces a cubic curve by quadratic ones that stay within a quarter of a unit.
void addCubic(Point p0, Point c1, Point c2, Point p3, std::vector<Point>& to) {
    const double bend = std::hypot(p3.x - 3 * c2.x + 3 * c1.x - p0.x, p3.y - 3 * c2.y + 3 * c1.y - p0.y);
    // One quadratic curve misses the cubic by at most sqrt(3)/36 of bend, and n pieces by n cubed
    // times less, hence the cube root. A bend of 1000 means 48.1 units or 192.5 quarters, whose
    // root, 5.8, is rounded up to 6 pieces. A bend of 0 still needs one.
    const int pieces = std::max(1, static_cast<int>(std::ceil(std::cbrt(std::sqrt(3.0) / 36 * bend / 0.25))));
    const auto at = [](double t, double a, double b, double c, double d) {
        const double u = 1 - t;
        return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
    };
    const auto slope = [](double t, double a, double b, double c, double d) {
        const double u = 1 - t;
        return 3 * (u * u * (b - a) + 2 * u * t * (c - b) + t * t * (d - c));
    };
    for (int i = 0; i < pieces; ++i) {
        const double t0 = static_cast<double>(i) / pieces, t1 = static_cast<double>(i + 1) / pieces;
        // The control point is the middle of the ends, moved by a quarter of the change in slope.
        // For ordinates 0, 20, 20, 0 in one piece the slopes are 60 and -60, so it is 0 + 120 / 4
        // = 30, which matches the cubic exactly.
        const auto control = [&](double a, double b, double c, double d) {
            return static_cast<float>((at(t0, a, b, c, d) + at(t1, a, b, c, d)) / 2 +
                                      (slope(t0, a, b, c, d) - slope(t1, a, b, c, d)) * (t1 - t0) / 4);
        };
        to.push_back({control(p0.x, c1.x, c2.x, p3.x), control(p0.y, c1.y, c2.y, p3.y), false});
        to.push_back({static_cast<float>(at(t1, p0.x, c1.x, c2.x, p3.x)),
                      static_cast<float>(at(t1, p0.y, c1.y, c2.y, p3.y)), true});
    }
}

std::vector<Point> contour(std::span<const FT_Vector> points, std::span<const unsigned char> tags) {
    const auto point = [&](std::size_t i) {
        return Point{static_cast<float>(points[i].x), static_cast<float>(points[i].y),
                     FT_CURVE_TAG(tags[i]) == FT_CURVE_TAG_ON};
    };
    // The result must begin on the curve. If the first point is a control point, the last one
    // serves when it is on the curve, and is then taken off the end; else the start is the middle
    // of both. The contour is closed: its last point leads back to the start.
    std::size_t begin = 0, end = points.size();
    Point start = point(0);
    if (start.onCurve)
        begin = 1;
    else if (point(end - 1).onCurve)
        start = point(--end);
    else
        start = middle(start, point(end - 1));

    std::vector<Point> result{start};
    for (std::size_t i = begin; i < end; ++i) {
        if (FT_CURVE_TAG(tags[i]) == FT_CURVE_TAG_CUBIC && i + 1 < end) {
            const Point to = i + 2 < end ? point(i + 2) : start;
            // The first argument is passed by value, which matters because addCubic() makes the
            // vector that holds result.back() grow.
            addCubic(result.back(), point(i), point(i + 1), to, result);
            i += 2;
        } else {
            // Control points in a row are kept as they are; the implied point on the curve,
            // halfway between them, isn't added.
            result.push_back(point(i));
        }
    }
    return result;
}

Glyph read(const FT_GlyphSlot slot) {
    const FT_Glyph_Metrics& measures = slot->metrics;
    Glyph glyph;
    glyph.advance = static_cast<int>(measures.horiAdvance);
    glyph.left = static_cast<int>(measures.horiBearingX);
    glyph.top = static_cast<int>(measures.horiBearingY);
    glyph.width = static_cast<int>(measures.width);
    glyph.height = static_cast<int>(measures.height);
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return glyph;
    const FT_Outline& outline = slot->outline;
    std::size_t first = 0;
    for (int i = 0; i < outline.n_contours; ++i) {
        // FreeType gives the index of the last point of each contour: ends 3 and 7 mean two
        // contours of four points.
        const std::size_t n = static_cast<std::size_t>(outline.contours[i]) + 1 - first;
        if (n > 1)  // a single point is an anchor, not a shape
            glyph.contours.push_back(
                contour({outline.points + first, n}, {reinterpret_cast<unsigned char*>(outline.tags) + first, n}));
        first += n;
    }
    return glyph;
}

// A glyph turned by 90 degrees to the left about the middle of its cell. The cell of an ideograph is taken to be an em
// high, since what faces say of their vertical cells is often wrong.
Glyph turned(const Glyph& glyph, const Face::Measures& face) {
    // With 1000 units per em, ascent 880, descent 120 and advance 1000, middle is 380, right 880
    // and up -120. The corner (0, -120) goes to (1000, -120), and the middle of the cell, (500,
    // 380), stays in place.
    const int middle = (face.ascent - face.descent) / 2;
    const int right = middle + face.unitsPerEm / 2, up = middle - glyph.advance / 2;
    Glyph result = glyph;
    result.advance = face.unitsPerEm;
    result.left = right - glyph.top;
    result.top = up + glyph.left + glyph.width;
    std::swap(result.width, result.height);
    for (auto& contour : result.contours)
        for (Point& p : contour) p = {static_cast<float>(right) - p.y, static_cast<float>(up) + p.x, p.onCurve};
    return result;
}

// Characters that have no shape: spaces, including that of symbol fonts (0xF020), and signs that only control how text
// is set.
bool isBlank(UINT character) {
    constexpr struct {
        UINT first, last;
    } kBlanks[] = {{0x00, 0x20},       {0x7F, 0xA0},       {0xAD, 0xAD},       {0x34F, 0x34F},    {0x61C, 0x61C},
                   {0x115F, 0x1160},   {0x1680, 0x1680},   {0x17B4, 0x17B5},   {0x180B, 0x180F},  {0x2000, 0x200F},
                   {0x2028, 0x202F},   {0x205F, 0x206F},   {0x2800, 0x2800},   {0x3000, 0x3000},  {0x3164, 0x3164},
                   {0xF020, 0xF020},   {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF},   {0xFFA0, 0xFFA0},  {0xFFF0, 0xFFFB},
                   {0x1BCA0, 0x1BCA3}, {0x1D159, 0x1D159}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(kBlanks, [&](const auto& b) { return b.first <= character && character <= b.last; });
}

Face::Measures measure(FT_Face face) {
    const auto* os2 = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    // The Windows measures come first, then those of the face, then one em above the baseline. A
    // descent is negative in the face but positive in OS/2 and here, hence the change of sign.
    const bool known = os2 && os2->usWinAscent + os2->usWinDescent > 0;
    const bool listed = face->ascender - face->descender > 0;
    return {.unitsPerEm = face->units_per_EM,
            .ascent = known    ? os2->usWinAscent
                      : listed ? face->ascender
                               : face->units_per_EM,
            .descent = known    ? os2->usWinDescent
                       : listed ? -face->descender
                                : 0,
            .averageWidth = os2 ? os2->xAvgCharWidth : face->max_advance_width,
            .underlinePosition = face->underline_position,
            .underlineThickness = face->underline_thickness};
}
}  // namespace

Face* Face::open(const std::string& file, int index) {
    struct Opened {
        Face* face = nullptr;
        Retry retry;
    };
    static auto& opened = *new std::map<std::pair<std::string, int>, Opened>;
    Opened& known = opened[{file, index}];
    if (known.face || !known.retry.isDue()) return known.face;
    FT_Face face = nullptr;
    if (FT_New_Face(library(), file.c_str(), index, &face) != 0) return nullptr;
    if (FT_IS_SCALABLE(face) && face->units_per_EM > 0) known.face = new (std::nothrow) Face(face);
    // Without a Face nothing owns the FreeType face, so it is closed here; fonts that can't be
    // scaled come this way too.
    if (!known.face) return FT_Done_Face(face), nullptr;
    // FreeType selects a Unicode map by itself when there is one, so this only concerns fonts
    // without it.
    if (!face->charmap) FT_Select_Charmap(face, FT_ENCODING_MS_SYMBOL);
    return known.face;
}

Face::Face(FT_Face face) : face_(face), measures_(measure(face)) {}

UINT Face::glyphIndex(UINT character) {
    UINT index = FT_Get_Char_Index(face_, character);
    const bool symbols = face_->charmap && face_->charmap->encoding == FT_ENCODING_MS_SYMBOL;
    // Symbol fonts hold their characters from 0xF000 on, so 0x41 is found at 0xF041.
    if (index == 0 && symbols && character < 0x100) index = FT_Get_Char_Index(face_, 0xF000 + character);
    const Glyph* const shape = index ? glyph(index) : nullptr;
    // An index whose glyph is empty counts as missing, 0, unless the character is blank by nature.
    // A glyph that can't be loaded keeps its index.
    return shape && shape->contours.empty() && !isBlank(character) ? 0 : index;
}

const Glyph* Face::glyph(UINT index) {
    if (const auto known = glyphs_.find(index); known != glyphs_.end()) return &known->second;
    if (FT_Load_Glyph(face_, index, FT_LOAD_NO_SCALE) != 0) return nullptr;
    return &glyphs_.emplace(index, read(face_->glyph)).first->second;
}

const Glyph* Face::columnGlyph(UINT character, UINT index) {
    if (!verticalForms_) {
        constexpr DWORD kGsub = 0x47535542;
        // table() answers -1 for a face without this table; the forms are then made from an empty
        // one, and only once.
        std::vector<BYTE> gsub(static_cast<std::size_t>(std::max(0LL, table(kGsub, 0, nullptr, 0))));
        if (!gsub.empty()) table(kGsub, 0, gsub.data(), static_cast<DWORD>(gsub.size()));
        verticalForms_ = verticalForms(gsub);
    }
    const auto form = verticalForms_->find(index);
    const bool hasForm = form != verticalForms_->end();
    if (!standsInColumn(character, hasForm)) return glyph(index);
    if (hasForm) index = form->second;
    // The key is the index after the substitution, so a glyph isn't confused with its vertical
    // form.
    if (const auto known = turned_.find(index); known != turned_.end()) return &known->second;
    const Glyph* upright = glyph(index);
    return upright ? &turned_.emplace(index, turned(*upright, measures_)).first->second : nullptr;
}

long long Face::table(DWORD tag, DWORD offset, void* buffer, DWORD size) const {
    FT_ULong length = 0;
    // To FreeType tag 0 means the whole file, which is refused here. The length of 0 asks for the
    // size alone.
    if (tag == 0 || FT_Load_Sfnt_Table(face_, tag, 0, nullptr, &length) != 0 || offset > length) return -1;
    FT_ULong count = length - offset;
    if (!buffer) return static_cast<long long>(count);
    count = std::min<FT_ULong>(count, size);
    // With a count of 0 FreeType would report the size instead of reading, hence the test. A table
    // of 100 bytes, read from offset 90 with room for 50, gives 10.
    if (count > 0 && FT_Load_Sfnt_Table(face_, tag, offset, static_cast<FT_Byte*>(buffer), &count) != 0) return -1;
    return static_cast<long long>(count);
}

std::vector<BYTE> Face::charsets() const {
    struct {
        int bit;
        BYTE charset;
    } constexpr pages[] = {{0, 0},   {1, 238},  {2, 204},  {3, 161},  {4, 162},  {5, 177},  {6, 178},  {7, 186},
                           {8, 163}, {16, 222}, {17, 128}, {18, 134}, {19, 129}, {20, 136}, {21, 130}, {31, 2}};
    const auto* os2 = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face_, FT_SFNT_OS2));
    std::vector<BYTE> result;
    for (const auto& page : pages)
        if (os2 && (os2->ulCodePageRange1 >> page.bit & 1)) result.push_back(page.charset);
    // The answer is never empty: a face that names none of these pages counts as charset 0.
    if (result.empty()) result.push_back(0);
    return result;
}
}  // namespace platform
