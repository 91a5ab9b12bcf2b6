// The conversions of text.h: code pages and UTF-8.
#include <iconv.h>

#include <array>
#include <atomic>
#include <bitset>
#include <mutex>
#include <optional>

#include "platform/text.h"

namespace platform {
namespace {
constexpr UINT kUtf8 = 65001;
constexpr char32_t kUnknown = 0xFFFD;

bool isHigh(wchar_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLow(wchar_t c) { return c >= 0xDC00 && c < 0xE000; }

// File names need not be UTF-8. A byte that is none becomes the unit 0xDC00 + byte, which no text holds alone, and
// turns into the same byte again.
bool isByte(wchar_t c) { return c >= 0xDC80 && c <= 0xDCFF; }

std::string toUtf8(std::wstring_view text) {
    std::string out;
    out.reserve(text.size());
    while (!text.empty()) {
        const wchar_t first = text[0];
        auto [c, size] = firstCharacter(text);
        text.remove_prefix(static_cast<std::size_t>(size));
        // The low half of a pair can lie in this range too, but firstCharacter() has then taken it
        // together with its high unit, so only a lone unit arrives here as first.
        if (isByte(first)) {
            out += static_cast<char>(first & 0xFF);
            continue;
        }
        if (size == 1 && (isHigh(first) || isLow(first))) c = kUnknown;
        const int more = c < 0x80 ? 0 : c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr unsigned char kLead[] = {0, 0xC0, 0xE0, 0xF0};
        // The lead byte takes the bits that are left above six for each further byte. For U+20AC
        // more is 2: 0xE0 | 0x2 gives 0xE2, then come 0x82 and 0xAC.
        out += static_cast<char>(kLead[more] | c >> 6 * more);
        for (int k = more - 1; k >= 0; --k) out += static_cast<char>(0x80 | (c >> 6 * k & 0x3F));
    }
    return out;
}

// Nothing when the text does not begin with a character in UTF-8.
std::optional<Character> firstOfUtf8(std::string_view text) {
    const auto lead = static_cast<unsigned char>(text[0]);
    if (lead < 0x80) return Character{lead, 1};
    const int length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // 0xC0 and 0xC1 could only begin two-byte forms of characters below 0x80, and leads above 0xF4
    // only values above 0x10FFFF. A character cut off by the end of the text is refused here,
    // before its bytes are read.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < static_cast<std::size_t>(length)) return {};
    char32_t c = lead & (0x7Fu >> length);
    for (int k = 1; k < length; ++k) {
        if ((text[k] & 0xC0) != 0x80) return {};
        c = c << 6 | (text[k] & 0x3F);
    }
    constexpr char32_t kLeast[] = {0x80, 0x800, 0x10000};
    // Refuses longer forms than needed, such as 0xE0 0x80 0x80 for 0, and encoded surrogates.
    // Their bytes then pass one by one as units of isByte() and come back unchanged.
    if (c < kLeast[length - 2] || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return {};
    return Character{c, length};
}

std::wstring fromUtf8(std::string_view text) {
    std::wstring out;
    out.reserve(text.size());
    while (!text.empty()) {
        // After a failure only one byte is consumed, and the next is tried as a new beginning.
        // ASCII never fails, so the unit lies from 0xDC80 to 0xDCFF, just what isByte()
        // recognises: 0xFF becomes 0xDCFF.
        const auto [c, length] =
            firstOfUtf8(text).value_or(Character{char32_t{0xDC00} + static_cast<unsigned char>(text[0]), 1});
        if (c >= 0x10000) {
            out += static_cast<wchar_t>(0xD800 + ((c - 0x10000) >> 10));
            out += static_cast<wchar_t>(0xDC00 + (c & 0x3FF));
        } else
            out += static_cast<wchar_t>(c);
        text.remove_prefix(static_cast<std::size_t>(length));
    }
    return out;
}

// Owns an iconv handle, hence no copies. It must be tested before it is called, since iconv_open()
// answers -1 for an unknown encoding.
class Conversion {
public:
    Conversion(const char* to, const char* from) : handle_(iconv_open(to, from)) {}
    Conversion(const Conversion&) = delete;
    Conversion& operator=(const Conversion&) = delete;
    ~Conversion() {
        if (*this) iconv_close(handle_);
    }
    explicit operator bool() const { return handle_ != reinterpret_cast<iconv_t>(-1); }

    // Converts one character; the answer is empty when the other encoding lacks it.
    std::string operator()(std::string text) const {
        std::array<char, 8> out;
        char *from = text.data(), *to = out.data();
        std::size_t left = text.size(), room = out.size();
        iconv(handle_, nullptr, nullptr, nullptr, nullptr);
        // iconv() counts the characters it converted irreversibly, so demanding 0 refuses
        // replacements as well as errors. The last call writes what is needed to return to the
        // initial shift state.
        const bool done = iconv(handle_, &from, &left, &to, &room) == 0 && left == 0 &&
                          iconv(handle_, nullptr, nullptr, &to, &room) == 0;
        return done ? std::string(out.data(), to) : std::string();
    }

private:
    iconv_t handle_;
};

// A code page of one and two bytes a character. A pair counts as lead byte << 8 | second byte; 0 stands for no form.
class CodePage {
public:
    // ASCII is set without iconv, so a page that iconv lacks still converts it; everything else
    // then turns into question marks.
    explicit CodePage(UINT number) {
        for (std::uint16_t c = 0; c < 0x80; ++c) codes_[c] = units_[c] = c;
        const std::string name = "CP" + std::to_string(number);
        const Conversion encode(name.c_str(), "UTF-16LE"), decode("UTF-16LE", name.c_str());
        KY_ASSERT_TEXT(encode && decode, "no such code page: " + name);
        if (encode && decode) fill(encode, decode);
    }

    std::string encode(std::wstring_view text) const {
        std::string out;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const auto c = static_cast<std::size_t>(text[i]);
            const unsigned code = c < codes_.size() && (codes_[c] || !c) ? codes_[c] : '?';
            if (code > 0xFF) out += static_cast<char>(code >> 8);
            out += static_cast<char>(code);
            if (isHigh(text[i]) && i + 1 < text.size() && isLow(text[i + 1])) ++i;  // one character of two units
        }
        return out;
    }

    std::wstring decode(std::string_view text) const {
        std::wstring out;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const auto c = static_cast<unsigned char>(text[i]);
            const auto second = static_cast<unsigned char>(i + 1 < text.size() ? text[i + 1] : 0);
            std::uint16_t unit = units_[c];
            // Pages without lead bytes stay out of this: there an undefined byte must become one
            // question mark and not swallow the next byte.
            if (!unit && c >= 0x80 && leads_.any()) {
                unit = units_[c << 8 | second];
                if (unit || second >= 0x80) ++i;  // an ASCII byte after a broken lead byte stays
            }
            out += unit || !c ? static_cast<wchar_t>(unit) : L'?';
        }
        return out;
    }

    bool isLead(unsigned char byte) const { return leads_[byte]; }
    char32_t character(unsigned code) const { return units_[code]; }
    // Answers only codes that decode to the same character again. Without a code the test reads
    // units_[0], which is 0 and so differs from every character but the null one.
    unsigned code(char32_t character) const {
        const unsigned code = character < codes_.size() ? codes_[character] : 0;
        return units_[code] == character ? code : 0;
    }

private:
    void fill(const Conversion& encode, const Conversion& decode) {
        const auto bytes = [](unsigned first, unsigned second) {
            return std::string{static_cast<char>(first), static_cast<char>(second)};
        };
        for (unsigned c = 0x80; c < codes_.size(); ++c) {
            const std::string code = encode(bytes(c, c >> 8));
            if (code.size() <= 2) codes_[c] = number(code);
        }
        // A byte that is a character alone can't be a lead byte; another becomes one as soon as a
        // pair decodes. Codes of pairs start at 0x8000, so they never meet those of single bytes
        // in units_.
        for (unsigned lead = 0x80; lead < 0x100; ++lead) {
            units_[lead] = unit(decode(bytes(lead, 0).substr(0, 1)));
            if (units_[lead]) continue;
            for (unsigned second = 0x31; second < 0xFF; ++second) {
                const std::uint16_t pair = unit(decode(bytes(lead, second)));
                units_[lead << 8 | second] = pair;
                if (pair) leads_.set(lead);
            }
        }
    }
    static std::uint16_t number(const std::string& code) {
        unsigned value = 0;
        for (const unsigned char byte : code) value = value << 8 | byte;
        return static_cast<std::uint16_t>(value);
    }
    // Swaps the two bytes, since number() reads the high one first: 0x2D 0x4E gives 0x4E2D. What
    // needs two units, or didn't decode, gives 0.
    static std::uint16_t unit(const std::string& utf16) {
        return utf16.size() == 2 ? number({utf16[1], utf16[0]}) : std::uint16_t{0};
    }

    std::array<std::uint16_t, 0x10000> codes_{}, units_{};
    std::bitset<0x100> leads_;
};

// Pages are made at their first use and stay: every character of a text asks for one.
const CodePage& codePage(UINT number) {
    // A list that only grows at its head. Entries never change or go away, so readers may walk it
    // without the lock.
    struct Known {
        const UINT number;
        const Known* const next;
        const CodePage page{number};
    };
    static constinit std::atomic<const Known*> pages{nullptr};
    static std::mutex& mutex = *new std::mutex;
    const auto find = [number] {
        const Known* known = pages;
        while (known && known->number != number) known = known->next;
        return known;
    };
    if (const Known* const known = find()) return known->page;
    const std::lock_guard lock(mutex);
    const Known* known = find();
    // The entry is complete before it is published in pages. An unknown number gets an entry as
    // well, so its assertion is reported once.
    if (!known) pages = known = new Known{number, pages};
    return known->page;
}

constinit std::atomic<UINT> ansiPage{936};

template <class C>
std::basic_string_view<C> view(const C* text, int n) {
    // Null gives an empty text; a negative n means up to the terminating null.
    if (!text) return {};
    return n < 0 ? std::basic_string_view<C>(text) : std::basic_string_view<C>(text, static_cast<std::size_t>(n));
}
}  // namespace
}  // namespace platform

using namespace platform;

UINT GetACP() { return ansiPage; }
void SetACP(UINT page) { ansiPage = page; }

bool IsDBCSLeadByteEx(UINT page, unsigned char byte) {
    if (!page) page = GetACP();
    return byte >= 0x80 && page != kUtf8 && codePage(page).isLead(byte);
}

CStringA WideCharToMultiByte(UINT page, const wchar_t* text, int n) {
    if (!page) page = GetACP();
    return CStringA(page == kUtf8 ? toUtf8(view(text, n)) : codePage(page).encode(view(text, n)));
}

CString MultiByteToWideChar(UINT page, const char* text, int n) {
    if (!page) page = GetACP();
    return CString(page == kUtf8 ? fromUtf8(view(text, n)) : codePage(page).decode(view(text, n)));
}

platform::Character platform::firstCharacter(std::wstring_view text) {
    const auto c = static_cast<char32_t>(text[0]);
    // 0xD83D 0xDE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600. A lone surrogate comes back as it
    // is, with size 1, which toUtf8() relies on.
    if (isHigh(text[0]) && text.size() > 1 && isLow(text[1]))
        return {0x10000 + ((c - 0xD800) << 10) + (text[1] - 0xDC00), 2};
    return {c > 0x10FFFF ? kUnknown : c, 1};
}

platform::Character platform::firstCharacter(UINT page, std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) return {first, 1};
    if (!page) page = GetACP();
    if (page == kUtf8) return firstOfUtf8(text).value_or(Character{0, 1});
    const CodePage& table = codePage(page);
    const auto second = static_cast<unsigned char>(text.size() > 1 ? text[1] : 0);
    const unsigned pair = first << 8 | second;
    // From 0x40 on the second byte belongs to the lead byte even if the pair is no character,
    // which gives 0 with size 2. A smaller one is taken only if the pair is known.
    if (table.isLead(first) && (second >= 0x40 || table.character(pair))) return {table.character(pair), 2};
    return {table.character(first), 1};
}

unsigned platform::bytesOf(UINT page, char32_t character) {
    if (character < 0x80) return character;
    if (!page) page = GetACP();
    if (page != kUtf8) return codePage(page).code(character);
    // toUtf8() would turn these into a raw byte or U+FFFD.
    if (character >= 0xD800 && character < 0xE000) return 0;
    const auto unit = static_cast<wchar_t>(character);
    unsigned bytes = 0;
    // The first byte ends up highest: U+20AC gives 0xE282AC.
    for (const char byte : toUtf8({&unit, 1})) bytes = bytes << 8 | static_cast<unsigned char>(byte);
    return bytes;
}

CString FromUtf8(const char* text) { return CString(fromUtf8(view(text, -1))); }

CString FromUtf16(const std::uint16_t* text) {
    std::wstring wide;
    // Copies unit by unit up to the terminating zero, so pairs stay pairs; null gives an empty
    // text.
    for (; text && *text; ++text) wide += static_cast<wchar_t>(*text);
    return CString(wide);
}

std::string ToUtf8(const CString& text) { return toUtf8(text.view()); }
