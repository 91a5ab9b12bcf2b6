#include "platform/text.h"

#include <locale.h>
#include <wctype.h>

#include <cstdio>
#include <cstdlib>
#include <cwchar>

namespace platform {
namespace {
locale_t fixedLocale() {
    static const locale_t locale = [] {
        const locale_t unicode = newlocale(LC_ALL_MASK, "C.UTF-8", nullptr);
        return unicode ? unicode : newlocale(LC_ALL_MASK, "C", nullptr);
    }();
    return locale;
}
}  // namespace

wchar_t to_lower(wchar_t c) {
    if (c < 0x80) return c >= L'A' && c <= L'Z' ? c + 32 : c;
    return static_cast<wchar_t>(towlower_l(static_cast<wint_t>(c), fixedLocale()));
}

wchar_t to_upper(wchar_t c) {
    if (c < 0x80) return c >= L'a' && c <= L'z' ? c - 32 : c;
    return static_cast<wchar_t>(towupper_l(static_cast<wint_t>(c), fixedLocale()));
}

namespace {
// One conversion of a format: %[flags][width][.precision]letter
struct Conversion {
    std::string flags;
    int width = 0;
    int precision = -1;
    wchar_t letter = 0;
};

class Formatter {
public:
    Formatter(const wchar_t* format, std::initializer_list<FormatArgument> arguments)
        : at_(format ? format : L""), next_(arguments.begin()), end_(arguments.end()) {}

    std::wstring run() {
        while (*at_) {
            const wchar_t* const begin = at_;
            if (*at_++ != L'%') {
                out_ += *begin;
                continue;
            }
            const Conversion conversion = read();
            if (conversion.letter == L'%')
                out_ += L'%';
            else if (conversion.letter && std::wcschr(L"scdiuxXfFeEgGp", conversion.letter))
                put(conversion, take());
            else
                out_.append(begin, at_);  // not a conversion: the text as it stands
        }
        return std::move(out_);
    }

private:
    const FormatArgument* take() { return next_ == end_ ? nullptr : next_++; }

    int number() {
        constexpr int kMost = 0xFFFF;
        if (*at_ == L'*') {
            ++at_;
            const FormatArgument* argument = take();
            const bool fits = argument && argument->kind == FormatArgument::integer;
            return fits ? static_cast<int>(std::clamp<long long>(argument->i, -kMost, kMost)) : 0;
        }
        int n = 0;
        for (; *at_ >= L'0' && *at_ <= L'9'; ++at_) n = std::min(n * 10 + static_cast<int>(*at_ - L'0'), kMost);
        return n;
    }

    Conversion read() {
        Conversion conversion;
        for (; *at_ && std::wcschr(L"-+ #0", *at_); ++at_) conversion.flags += static_cast<char>(*at_);
        conversion.width = number();
        if (*at_ == L'.') ++at_, conversion.precision = number();
        while (*at_ && std::wcschr(L"hlLjzt", *at_)) ++at_;  // an argument knows its own size
        if (*at_) conversion.letter = *at_++;
        return conversion;
    }

    void put(const Conversion& c, const FormatArgument* argument) {
        if (!argument) return;
        switch (argument->kind) {
            case FormatArgument::integer:
                if (c.letter == L'c') return pad(c, std::wstring(1, static_cast<wchar_t>(argument->i)));
                if (c.letter == L'd' || c.letter == L'i') return print(c, "ll", argument->i);
                if (!std::wcschr(L"uxX", c.letter)) return;
                return print(c, "ll", argument->bytes > 4 ? argument->i : argument->i & 0xFFFFFFFF);
            case FormatArgument::real:
                if (std::wcschr(L"fFeEgG", c.letter)) print(c, "", argument->d);
                return;
            case FormatArgument::text:
                if (c.letter != L's' || !argument->s) return;
                return pad(c, std::wstring(argument->s, c.precision < 0 ? std::wcslen(argument->s)
                                                                        : wcsnlen(argument->s, c.precision)));
            case FormatArgument::pointer:
                if (c.letter != L'p') return;
                return print({c.flags, c.width, 16, L'X'}, "ll", reinterpret_cast<long long>(argument->p));
        }
    }

    void pad(const Conversion& c, const std::wstring& text) {
        const bool left = c.width < 0 || c.flags.find('-') != std::string::npos;
        const auto width = static_cast<std::size_t>(std::abs(c.width));
        const std::wstring space(width - std::min(width, text.size()), L' ');
        out_ += left ? text + space : space + text;
    }

    template <class T>
    void print(const Conversion& c, const char* size, T value) {
        const std::string format = "%" + c.flags + "*.*" + size + static_cast<char>(c.letter);
        const locale_t before = uselocale(fixedLocale());
        std::string text(64, '\0');
        const int n = std::snprintf(text.data(), text.size(), format.c_str(), c.width, c.precision, value);
        if (n >= static_cast<int>(text.size())) {
            text.resize(static_cast<std::size_t>(n) + 1);
            std::snprintf(text.data(), text.size(), format.c_str(), c.width, c.precision, value);
        }
        uselocale(before);
        out_.append(text.begin(), text.begin() + std::max(n, 0));
    }

    const wchar_t* at_;
    const FormatArgument* next_;
    const FormatArgument* end_;
    std::wstring out_;
};
}  // namespace

CString format(const wchar_t* format, std::initializer_list<FormatArgument> arguments) {
    return CString(Formatter(format, arguments).run());
}
}  // namespace platform

int _wcsicmp(const wchar_t* a, const wchar_t* b) { return CString(a).CompareNoCase(b); }
