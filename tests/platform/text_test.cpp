/*
 * Checks the string class, the formatter and the conversions between wide text, code pages and
 * UTF-8. Limits count as much as results: positions past the end, missing arguments and bytes
 * without a character must give a defined text. Code pages get a question mark for what they can't
 * express, while bytes that aren't UTF-8 survive the way there and back.
 */
#include "platform/text.h"

#include <gtest/gtest.h>

#include <clocale>

#include "platform/test.h"

using platform::format;

TEST(Text, FindsCutsAndReplaces) {
    const CString text = L"one two two";
    EXPECT_EQ(text.Find(L"two", 5), 8);
    EXPECT_EQ(text.Find(L'x'), -1);
    EXPECT_EQ(text.Find(L"o", 99), -1);
    EXPECT_EQ(text.ReverseFind(L'o'), 10);
    EXPECT_EQ(text.Left(3) + text.Mid(3, 99) + text.Right(-1), text);
    EXPECT_EQ(text.Mid(20, 2), L"");

    CString grown = text;
    // The new text contains the old one, so replaced parts must not be searched again: two places
    // are found, not more.
    EXPECT_EQ(grown.Replace(L"two", L"two two"), 2);
    EXPECT_EQ(grown, L"one two two two two");
    // The text searched for is the string being changed, and a null replacement deletes what was
    // found.
    EXPECT_EQ(grown.Replace(grown, nullptr), 1);
    EXPECT_TRUE(grown.IsEmpty());
    EXPECT_EQ(CString(L"xx a x").Trim(L'x'), L" a ");
    EXPECT_EQ(CString(L"xx").Trim(L'x'), L"");
}

TEST(Text, TokensAreNeverEmpty) {
    const CString text = L",,a;b,,";
    std::vector<CString> tokens;
    int at = 0;
    // at turns negative when no token is left, so it is tested before the token is stored;
    // otherwise an empty one would be added at the end.
    for (CString token = text.Tokenize(L",;", at); at >= 0; token = text.Tokenize(L",;", at)) tokens.push_back(token);
    EXPECT_EQ(tokens, (std::vector<CString>{L"a", L"b"}));
}

TEST(Text, LettersChangeCaseInAnyLocale) {
    std::setlocale(LC_ALL, "C");
    EXPECT_EQ(CString(L"ТЕКСТ Éa").MakeLower(), L"текст éa");
    EXPECT_EQ(_wcsicmp(L"Ärger", L"ÄRGER"), 0);
    EXPECT_LT(_wcsicmp(L"a", L"B"), 0);
    EXPECT_EQ(CStringA("\xC4\xE3 dwg").MakeUpper(), "\xC4\xE3 DWG") << "bytes of other characters stay";
}

TEST(Text, Formats) {
    const CString name = L"楷体";
    EXPECT_EQ(format(L"%s|%5s|%-4s|%.1s", {name, L"ab", L"ab", L"ab"}), L"楷体|   ab|ab  |a");
    EXPECT_EQ(format(L"%d %05d %+i %u %x %X %c", {-3, 42, 7, -1, 255, -1, L'中'}),
              L"-3 00042 +7 4294967295 ff FFFFFFFF 中");
    EXPECT_EQ(format(L"%lld %ld", {1LL << 40, std::uint64_t{9}}), L"1099511627776 9");
    // 1.005 has no exact double; the nearest lies just below it, so two places give 1.00.
    EXPECT_EQ(format(L"%.2f %8.3f %g %e", {1.005, -2.5, 1e10, 1.0}), L"1.00   -2.500 1e+10 1.000000e+00");
    EXPECT_EQ(format(L"%*d|%-*d|", {4, 1, 4, 1}), L"   1|1   |");
    // The 0 and the point, then 80 digits.
    EXPECT_EQ(format(L"%.80f", {0.5}).GetLength(), 82);
    EXPECT_EQ(format(L"100%% %", {}), L"100% %");
}

TEST(Text, FormatReadsNothingBeyondItsArguments) {
    EXPECT_EQ(format(L"[%s][%d]", {}), L"[][]");
    // Not one of the four arguments has the kind its conversion asks for. A wrong one is used up
    // without output, so the next conversion takes the next argument.
    EXPECT_EQ(format(L"[%s][%d][%f][%c]", {5, L"text", 5, 1.5}), L"[][][][]");
    EXPECT_EQ(format(L"[%s][%s]", {static_cast<const wchar_t*>(nullptr), 1.5}), L"[][]");
    EXPECT_EQ(format(nullptr, {1}), L"");
}

TEST(Text, ConvertsCodePages) {
    EXPECT_EQ(GetACP(), 936u);
    struct {
        UINT page;
        const wchar_t* wide;
        const char* narrow;
    } const cases[] = {
        {0, L"a°中", "a\xA1\xE3\xD6\xD0"},
        {932, L"日本", "\x93\xFA\x96\x7B"},
        {949, L"한", "\xC7\xD1"},
        {950, L"中", "\xA4\xA4"},
        {874, L"ก", "\xA1"},
        {1250, L"Ł", "\xA3"},
        {1251, L"Ж", "\xC6"},
        {1252, L"é€", "\xE9\x80"},
        {1258, L"ư", "\xFD"},
        {65001, L"é中", "é中"},
    };
    for (const auto& [page, wide, narrow] : cases) {
        EXPECT_EQ(WideCharToMultiByte(page, wide), narrow) << page;
        EXPECT_EQ(MultiByteToWideChar(page, narrow), wide) << page;
    }
    // Page 0 stands for the current one and now follows 1252, which has é but not 中.
    SetACP(1252);
    EXPECT_EQ(WideCharToMultiByte(0, L"é中"), "\xE9?");
}

TEST(Text, TheBytesThatBeginAPair) {
    struct {
        UINT page;
        std::vector<int> leads, singles;
    } const cases[] = {{0, {0x81, 0xFE}, {'A', 0x80, 0xFF}},
                       {932, {0x81, 0x9F, 0xE0}, {0xA0, 0xB1, 0xDF}},
                       {1251, {}, {0x80, 0x98, 0xCF, 0xFF}},
                       {65001, {}, {0xE4}}};
    for (const auto& [page, leads, singles] : cases) {
        for (int byte : leads) EXPECT_TRUE(IsDBCSLeadByteEx(page, static_cast<unsigned char>(byte))) << page;
        for (int byte : singles) EXPECT_FALSE(IsDBCSLeadByteEx(page, static_cast<unsigned char>(byte))) << page;
    }
    EXPECT_EQ(MultiByteToWideChar(1251, "\x98\xCF"), L"?П") << "a byte without a character takes no other with it";
}

TEST(Text, OneMarkForACharacterWithoutForm) {
    platform::test::expect({L"no such code page: CP4711"});
    EXPECT_EQ(WideCharToMultiByte(936, L"a\xB0A1\x2205z"), "a??z");
    // Two units that together form one character give one mark, not two.
    EXPECT_EQ(WideCharToMultiByte(936, CString(L"\xD83D") + L"\xDE00!"), "?!");
    EXPECT_EQ(MultiByteToWideChar(936, "\xFF\xFFx\xD6"), L"?x?");
    EXPECT_EQ(MultiByteToWideChar(936, "\xD6 z"), L"? z") << "a broken character takes no other with it";
    // The length counts wide characters; one of them makes two bytes here.
    EXPECT_EQ(WideCharToMultiByte(936, L"中中", 1), "\xD6\xD0");
    platform::test::clear_log();
    EXPECT_EQ(WideCharToMultiByte(4711, L"a中"), "a?");
    EXPECT_EQ(platform::test::entries(platform::LogKind::assertion).size(), 1u);
}

TEST(Text, Utf8KeepsEveryFileName) {
    const CString smile = FromUtf8("\xF0\x9F\x98\x80");
    EXPECT_EQ(smile.GetLength(), 2);
    EXPECT_EQ(ToUtf8(smile), "\xF0\x9F\x98\x80");
    // None of these is valid UTF-8, yet the bytes must come back unchanged.
    for (const char* bytes : {"\xD6\xD0.shx", "\xC0\xAF", "\xED\xA0\x80", "a\xE4", "\xF5\x80\x80\x80"})
        EXPECT_EQ(ToUtf8(FromUtf8(bytes)), bytes);
    // Half a pair on its own becomes U+FFFD, in bytes EF BF BD.
    EXPECT_EQ(ToUtf8(CString(L"\xD800")), "\xEF\xBF\xBD");
    const std::uint16_t units[] = {'a', 0x4E2D, 0};
    EXPECT_EQ(FromUtf16(units), L"a中");
}
