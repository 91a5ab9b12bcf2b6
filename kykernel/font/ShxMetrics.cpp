// Values of known fonts that hold in place of what their files say.
#include <algorithm>
#include <iterator>

#include "inc/KyShxFilesManage.h"

namespace {

// Marks a column in which the font has no value of its own, so no real value may be -1.
constexpr double kUsual = -1;
constexpr double kUsualSize = 1, kUsualSpaceWidth = 0.5;

constexpr struct Metrics {
    std::wstring_view fileName;
    double height, width, spaceWidth;
    bool spaceFromBigFont;
} kMetrics[] = {
    {L"gbcbig.shx", 92, 134, 0.95, false},       {L"wlc-c.shx", 96, 130, kUsual, false},
    {L"txt.shx", kUsual, kUsual, 1, false},      {L"hztxt.shx", kUsual, kUsual, 0.5, false},
    {L"gbenor.shx", kUsual, kUsual, 0.44, true}, {L"kytext.shx", 9, 19.962, 0.4, false},
};

// Whole names are compared, case included, so a name has to be spelled as in the table.
const Metrics* find(const CString& name) {
    const auto* known = std::find_if(std::begin(kMetrics), std::end(kMetrics),
                                     [&](const Metrics& font) { return font.fileName == name.view(); });
    return known != std::end(kMetrics) ? known : nullptr;
}

// 1 when the font has a value of its own.
int take(const CString& name, double Metrics::*member, double usual, double& value) {
    // The value is set either way; the result tells where it came from. For gbenor.shx the height
    // is unlisted, so value becomes 1 and the result is 0.
    const Metrics* const font = find(name);
    const bool listed = font && font->*member != kUsual;
    value = listed ? font->*member : usual;
    return listed;
}

}  // namespace

int KyShxFilesManage::GetShxFileHeight(const CString& name, double& value) {
    return take(name, &Metrics::height, kUsualSize, value);
}

int KyShxFilesManage::GetShxFileWidth(const CString& name, double& value) {
    return take(name, &Metrics::width, kUsualSize, value);
}

int KyShxFilesManage::GetShxFileSpaceWidth(const CString& name, double& value) {
    take(name, &Metrics::spaceWidth, kUsualSpaceWidth, value);
    // Unlike height and width, the space width counts as known even when it is the usual 0.5.
    return 1;
}

// The two numbers are KyShxFile pointers, 0 for no font. Only a font marked spaceFromBigFont hands
// the question to the big font, and only when there is one.
double KyShxFilesManage::spaceWidth(std::int64_t textFont, std::int64_t bigFont) {
    if (!textFont) return kUsualSpaceWidth;
    const auto* const text = reinterpret_cast<const KyShxFile*>(textFont);
    const auto* const big = reinterpret_cast<const KyShxFile*>(bigFont);
    const Metrics* const known = find(text->GetFileName());
    return big && known && known->spaceFromBigFont ? big->GetSpaceWidth() : text->GetSpaceWidth();
}
