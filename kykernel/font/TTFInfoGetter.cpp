/*
 * Lists the TrueType faces of a character set and finds those of a given name. The first request
 * for a set asks GDI and keeps the sorted list in m_ttfInfoMap; later ones search that list.
 * Callers get pointers into the kept lists and use them after the lock is released, so a list must
 * not change once it is stored.
 */
#include "inc/TTFInfoGetter.h"

#include <algorithm>

namespace {

// Sorting needs the first form, equal_range the two mixed ones. All ignore case in the same way; a
// search that ordered names differently from the sort would miss faces.
struct ByName {
    bool operator()(const TTFInfo& a, const TTFInfo& b) const { return (*this)(a, b.elfLogFont.lfFaceName); }
    bool operator()(const TTFInfo& a, const wchar_t* b) const { return _wcsicmp(a.elfLogFont.lfFaceName, b) < 0; }
    bool operator()(const wchar_t* a, const TTFInfo& b) const { return _wcsicmp(a, b.elfLogFont.lfFaceName) < 0; }
};

// GDI calls this once per font, with the vector passed through as a number. The cast needs TTFInfo
// to be laid out like the structure GDI hands over, which begins with the LOGFONTW. A result of
// zero would end the listing early.
int addTrueTypeFace(const LOGFONTW* font, const void*, DWORD type, LPARAM faces) {
    if (type & TRUETYPE_FONTTYPE)
        reinterpret_cast<std::vector<TTFInfo>*>(faces)->push_back(*reinterpret_cast<const TTFInfo*>(font));
    return TRUE;
}

std::vector<TTFInfo> enumerate(BYTE charSet, HDC dc) {
    LOGFONTW wanted{};
    wanted.lfCharSet = charSet;
    std::vector<TTFInfo> faces;
    EnumFontFamiliesExW(dc, &wanted, addTrueTypeFace, reinterpret_cast<LPARAM>(&faces), 0);
    std::sort(faces.begin(), faces.end(), ByName());
    return faces;
}

}  // namespace

const std::vector<TTFInfo>* TTFInfoGetter::GetCharsetFaces(BYTE charSet, HDC dc) {
    const std::lock_guard lock(platform::facesMutex);
    // The key is the character set alone, so the context matters only until a list has been
    // stored. An empty result is not stored, and the next call asks GDI again.
    auto known = m_ttfInfoMap.find(charSet);
    if (known == m_ttfInfoMap.end()) {
        const HDC screen = dc ? nullptr : GetDC(nullptr);
        std::vector<TTFInfo> faces = enumerate(charSet, dc ? dc : screen);
        if (screen) ReleaseDC(nullptr, screen);
        if (faces.empty()) return nullptr;  // perhaps only for now
        known = m_ttfInfoMap.emplace(charSet, std::move(faces)).first;
    }
    return &known->second;
}

// No name means the whole list. Otherwise the sort has put faces of one name side by side, so they
// form a single run, empty if the name is unknown.
std::span<const TTFInfo> TTFInfoGetter::Named(const wchar_t* faceName, BYTE charSet, HDC dc) {
    const std::vector<TTFInfo>* const faces = GetCharsetFaces(charSet, dc);
    if (!faces) return {};
    if (!faceName) return *faces;
    const auto [first, last] = std::equal_range(faces->begin(), faces->end(), faceName, ByName());
    return {first, last};
}

// Replaces the result of the call before and returns the count. The entries point into the stored
// list and are not copies.
int TTFInfoGetter::FindFaces(const wchar_t* faceName, BYTE charSet, HDC dc) {
    m_result.clear();
    for (const TTFInfo& face : Named(faceName, charSet, dc)) m_result.push_back(&face);
    return static_cast<int>(m_result.size());
}

TTFInfoGetter& GetTTFInfoGetter() {
    static TTFInfoGetter getter;
    return getter;
}
