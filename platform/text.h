// Strings whose wide elements are UTF-16 units, the one formatter behind every wide format, and code pages.
#pragma once
#include <algorithm>
#include <compare>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "platform/error.h"

namespace platform {
// Letter by letter in the fixed locale "C.UTF-8", so that the process's locale changes no key.
wchar_t to_lower(wchar_t c);
wchar_t to_upper(wchar_t c);
}  // namespace platform

// A value type over a run of C. Positions count elements; comparison is by element, case-sensitive.
template <class C>
class CStringT {
    using View = std::basic_string_view<C>;

public:
    CStringT() = default;
    CStringT(const C* text) : text_(text ? View(text) : View()) {}
    CStringT(const C* text, int n) : text_(text, static_cast<std::size_t>(n)) {}
    explicit CStringT(View text) : text_(text) {}

    operator const C*() const { return text_.c_str(); }
    View view() const { return text_; }

    int GetLength() const { return static_cast<int>(text_.size()); }
    bool IsEmpty() const { return text_.empty(); }
    void Empty() { text_.clear(); }

    CStringT& operator+=(const CStringT& other) { return text_ += other.text_, *this; }
    CStringT& operator+=(const C* other) { return text_ += CStringT(other).text_, *this; }
    CStringT& operator+=(C c) { return text_ += c, *this; }
    friend CStringT operator+(CStringT a, const CStringT& b) { return std::move(a += b); }
    friend CStringT operator+(CStringT a, const C* b) { return std::move(a += b); }
    friend CStringT operator+(const C* a, const CStringT& b) { return CStringT(a) += b; }
    friend CStringT operator+(CStringT a, C b) { return std::move(a += b); }
    friend CStringT operator+(C a, const CStringT& b) { return CStringT(&a, 1) += b; }

    friend bool operator==(const CStringT& a, const CStringT& b) { return a.text_ == b.text_; }
    friend bool operator==(const CStringT& a, const C* b) { return a.text_ == CStringT(b).text_; }
    friend bool operator==(const C* a, const CStringT& b) { return b == a; }
    friend auto operator<=>(const CStringT& a, const CStringT& b) { return a.text_ <=> b.text_; }

    // -1 when not found.
    int Find(const C* text, int start = 0) const { return position(text_.find(text, from(start))); }
    int Find(C c, int start = 0) const { return position(text_.find(c, from(start))); }
    int ReverseFind(C c) const { return position(text_.rfind(c)); }

    // Counts beyond the end are cut.
    CStringT Left(int n) const { return Mid(0, n); }
    CStringT Mid(int i) const { return Mid(i, GetLength()); }
    CStringT Mid(int i, int n) const {
        i = std::clamp(i, 0, GetLength());
        return CStringT(text_.c_str() + i, std::clamp(n, 0, GetLength() - i));
    }
    CStringT Right(int n) const { return Mid(GetLength() - std::clamp(n, 0, GetLength())); }

    // Every occurrence, left to right; how many there were.
    int Replace(const C* old, const C* with) {
        const CStringT was(old), now(with);  // either may lie in this text
        int count = 0;
        if (was.IsEmpty()) return 0;
        for (std::size_t at = 0; (at = text_.find(was.text_, at)) != text_.npos; at += now.text_.size(), ++count)
            text_.replace(at, was.text_.size(), now.text_);
        return count;
    }
    CStringT& Trim(C c) {
        const auto last = text_.find_last_not_of(c);
        text_.erase(last + 1);
        text_.erase(0, std::min(text_.find_first_not_of(c), text_.size()));
        return *this;
    }
    // The next run without separators, from pos on; pos is -1 at the end.
    CStringT Tokenize(const C* separators, int& pos) const {
        const auto begin = pos < 0 ? text_.npos : text_.find_first_not_of(separators, static_cast<std::size_t>(pos));
        if (begin == text_.npos) return pos = -1, CStringT();
        const auto end = std::min(text_.find_first_of(separators, begin), text_.size());
        pos = static_cast<int>(std::min(end + 1, text_.size()));
        return CStringT(View(text_).substr(begin, end - begin));
    }

    CStringT& MakeLower() { return each(platform::to_lower); }
    CStringT& MakeUpper() { return each(platform::to_upper); }
    int CompareNoCase(const C* other) const {
        return CStringT(*this).MakeLower().text_.compare(CStringT(other).MakeLower().text_);
    }

    template <class... Args>
    void Format(const C* format, const Args&... args);  // wide strings only

private:
    static std::size_t from(int start) { return static_cast<std::size_t>(std::max(start, 0)); }
    static int position(std::size_t at) { return at == std::string::npos ? -1 : static_cast<int>(at); }
    CStringT& each(wchar_t (*letter)(wchar_t)) {
        for (C& c : text_)  // bytes above ASCII are parts of characters and stay as they are
            if (sizeof(C) > 1 || static_cast<unsigned char>(c) < 0x80) c = static_cast<C>(letter(c));
        return *this;
    }
    std::basic_string<C> text_;
};
using CString = CStringT<wchar_t>;
using CStringA = CStringT<char>;

namespace platform {
// One argument of a format, with its type: nothing is read beyond the arguments, whatever the format says.
struct FormatArgument {
    enum Kind { integer, real, text, pointer } kind;
    union {
        long long i;
        double d;
        const wchar_t* s;
        const void* p;
    };
    int bytes = 8;  // of an integer: decides how a negative one looks as %u and %x

    template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T> FormatArgument(T v)
        : kind(integer), i(static_cast<long long>(v)), bytes(sizeof(T)) {}
    FormatArgument(double v) : kind(real), d(v) {}
    FormatArgument(const wchar_t* v) : kind(text), s(v) {}
    FormatArgument(const char*) = delete;  // %s takes wide text
    FormatArgument(const CString& v) : kind(text), s(v) {}
    FormatArgument(const void* v) : kind(pointer), p(v) {}
};
// %s %c %d %i %u %x %X %f %e %g %p %% with flags, width and precision. A missing or unfitting argument prints nothing.
CString format(const wchar_t* format, std::initializer_list<FormatArgument> arguments);
}  // namespace platform

template <class C>
template <class... Args>
void CStringT<C>::Format(const C* format, const Args&... args) {
    *this = platform::format(format, {platform::FormatArgument(args)...});
}

int _wcsicmp(const wchar_t* a, const wchar_t* b);

// The process's ANSI code page, 936 at start.
UINT GetACP();
void SetACP(UINT page);

// Page 0 is GetACP(), here and below. Does the byte begin a pair that is one character?
bool IsDBCSLeadByteEx(UINT page, unsigned char byte);
// One unit gives at most two bytes; a character without form in the page gives one '?'.
CStringA WideCharToMultiByte(UINT page, const wchar_t* text, int n = -1);
// One unit per character.
CString MultiByteToWideChar(UINT page, const char* text, int n = -1);

namespace platform {
// The first character of a text that isn't empty, and how many elements it takes.
struct Character {
    char32_t code;  // 0 for bytes that are none
    int size;
};
// Two UTF-16 units that belong together are one character.
Character firstCharacter(std::wstring_view text);
// A lead byte takes the next one with it from 0x40 on, whether the two are a character or not, and below that when they
// are one.
Character firstCharacter(UINT page, std::string_view text);
// The bytes as one number, the first one highest. 0 when the page has none that are read as this character again.
unsigned bytesOf(UINT page, char32_t character);
}  // namespace platform

CString FromUtf8(const char* text);
CString FromUtf16(const std::uint16_t* text);
std::string ToUtf8(const CString& text);
