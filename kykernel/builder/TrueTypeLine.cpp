#include "inc/TrueTypeLine.h"

#include <algorithm>
#include <map>
#include <optional>
#include <tuple>
#include <unordered_map>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDoFont.h"
#include "inc/KyShxFilesManage.h"
#include "kykernel/font/ShxCodes.h"

namespace {
using Glyph = TrueTypeLine::Glyph;
using Style = std::tuple<CString, bool, int, BYTE>;  // face, bold, pitch and family, character set

// Twice the area of an outline, without the bends of its curves; below 0 where it runs clockwise.
struct SignedArea {
    void start(platform::FixedPoint p) { first = last = p; }
    void lineTo(platform::FixedPoint p) {
        area += double(last.x) * p.y - double(p.x) * last.y;
        last = p;
    }
    void curveTo(platform::FixedPoint, platform::FixedPoint p) { lineTo(p); }
    void close() { lineTo(first); }

    double area = 0;
    platform::FixedPoint first{}, last{};
};

// Adds the line under a character as one more contour. It runs round in the same direction as the others: where they
// cross it, filling by winding would otherwise leave a hole.
void underline(Glyph& glyph, HDC dc) {
    OUTLINETEXTMETRICW metrics{};
    GetOutlineTextMetricsW(dc, sizeof metrics, &metrics);
    SignedArea letter;
    platform::eachContour(glyph.outline.data(), glyph.outline.size(), true, letter);

    const double thickness = static_cast<int>(metrics.otmsUnderscoreSize);
    const LONG top = DoubleToFixed(metrics.otmsUnderscorePosition), right = DoubleToFixed(glyph.advance);
    const LONG bottom = DoubleToFixed(metrics.otmsUnderscorePosition - thickness);
    platform::FixedPoint corners[] = {{0, top}, {right, top}, {right, bottom}, {0, bottom}};
    if (letter.area > 0) std::ranges::reverse(corners);
    const struct {
        DWORD size, type;
        platform::FixedPoint start;
        WORD lines, count;
        platform::FixedPoint others[3];
    } rule{sizeof rule, TT_POLYGON_TYPE, corners[0], TT_PRIM_LINE, 3, {corners[1], corners[2], corners[3]}};
    const BYTE* const bytes = reinterpret_cast<const BYTE*>(&rule);
    glyph.outline.insert(glyph.outline.end(), bytes, bytes + sizeof rule);
}

// The measures and glyphs of one style, kept since drawings ask for them again and again. What was answered while the
// face couldn't be read isn't kept: the next question reads it again.
class StyleGlyphs {
public:
    explicit StyleGlyphs(const Style& style) : style_(style) {}

    double capitalHeight() {  // 0 when it isn't known
        if (capitalHeight_) return *capitalHeight_;
        double height = 0;
        if (withFont([&](CDC& dc) { return GraphUnitOpt::GetOtmAscent(&dc, height); })) capitalHeight_ = height;
        return height;
    }
    std::shared_ptr<const Glyph> of(unsigned code, bool isUnderlined) {
        auto& glyphs = glyphs_[isUnderlined];
        if (const auto known = glyphs.find(code); known != glyphs.end()) return known->second;
        const auto glyph = std::make_shared<Glyph>();
        const bool isRead = withFont([&](CDC& dc) {
            GLYPHMETRICS metrics{};
            if (!platform::readOutline(dc.GetSafeHdc(), code, GGO_NATIVE, metrics, glyph->outline)) return false;
            glyph->advance = metrics.gmCellIncX;
            if (isUnderlined) underline(*glyph, dc.GetSafeHdc());
            return true;
        });
        if (isRead) glyphs.emplace(code, glyph);
        return glyph;
    }

private:
    template <class Ask>
    bool withFont(Ask ask) const {
        const auto& [face, isBold, pitchAndFamily, charSet] = style_;
        CFont font;
        const BOOL isMade = font.CreateFont(-KyDoFont::kEmHeight, 0, 0, 0, isBold ? 700 : 400, 0, 0, 0, charSet, 0, 0,
                                            0, static_cast<BYTE>(pitchAndFamily), face);
        KY_ASSERT(isMade);
        CDC dc;
        dc.CreateCompatibleDC(nullptr);
        dc.SelectObject(&font);
        return ask(dc) && isMade && !font.IsStandIn();
    }

    const Style style_;
    std::optional<double> capitalHeight_;
    std::unordered_map<unsigned, std::shared_ptr<const Glyph>> glyphs_[2];  // without and with a line under them
};

StyleGlyphs& glyphsOf(const Style& style) {
    static std::map<Style, StyleGlyphs> styles;
    return styles.try_emplace(style, style).first->second;
}
}  // namespace

TrueTypeLine::TrueTypeLine(const CString& text, const CString& face, bool bold, int pitchAndFamily, double height) {
    constexpr double kUsualCapital = KyDoFont::kEmHeight / 1.385;  // for a font that has no "A" to measure
    constexpr double kShare = 0.9953;                              // how much of the text's height a capital has
    const BYTE codePageSet = GetCharsetFromACP();
    const std::lock_guard lock(platform::facesMutex);
    StyleGlyphs& doubleByte = glyphsOf({face, bold, pitchAndFamily, codePageSet});
    StyleGlyphs& singleByte = glyphsOf({face, bold, pitchAndFamily, 0});
    const double capital = singleByte.capitalHeight();
    scale_ = capital > 0 ? height / capital * kShare : height / kUsualCapital;

    using Fonts = KyShxFilesManage;
    CString letters = text;
    letters.Replace(L"Ø", L"\\U+00D8");  // else it becomes a diameter sign, as stroke fonts draw it
    const CStringA bytes = Fonts::ProcUnicode(std::move(letters), 0);
    bool isUnderlined = false, isDoubleByte = false;
    int size = 0;
    for (const char* at = bytes;; at += size) {
        const int code = Fonts::GetCharCode(at, KyShxFile::kBigfont10, size, isDoubleByte, true);
        if (code == Fonts::kTextEnd) return;
        if (code == Fonts::kUnderline) isUnderlined = !isUnderlined;
        if (code < 0 || isUnseen(static_cast<char32_t>(code))) continue;  // many faces have signs for unseen marks
        StyleGlyphs& glyphs = isDoubleByte ? doubleByte : singleByte;
        characters_.push_back({static_cast<unsigned>(code), isUnderlined, isDoubleByte ? codePageSet : BYTE{0},
                               glyphs.of(static_cast<unsigned>(code), isUnderlined)});
    }
}

double TrueTypeLine::width(double widthFactor) const {
    double advance = 0;
    for (const Character& character : characters_) advance += character.glyph->advance;
    return advance * scale_ * widthFactor;
}
