// The catalogue of the installed TrueType faces, asked by character set and name. KyDoFont looks here when the system
// chose another face than the one it was asked for.
#pragma once
#include <map>
#include <span>
#include <vector>

#include "platform/font.h"

using TTFInfo = ENUMLOGFONTEXW;

class TTFInfoGetter {
public:
    // How many faces of the character set bear the name, in any case; null means every face. A null context means the
    // screen.
    int FindFaces(const wchar_t* faceName, BYTE charSet, HDC dc);
    // One of them; valid until the next FindFaces.
    const TTFInfo* GetResult(int index) const { return m_result.at(static_cast<std::size_t>(index)); }
    // The same faces. Any thread may ask, and they stay valid.
    std::span<const TTFInfo> Named(const wchar_t* faceName, BYTE charSet, HDC dc);
    // Sorted by name without case; null when there is none. The system is asked until it names some.
    const std::vector<TTFInfo>* GetCharsetFaces(BYTE charSet, HDC dc);

private:
    std::vector<const TTFInfo*> m_result;
    std::map<BYTE, std::vector<TTFInfo>> m_ttfInfoMap;
};

TTFInfoGetter& GetTTFInfoGetter();
