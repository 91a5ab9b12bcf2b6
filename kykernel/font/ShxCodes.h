// The characters of drawing text, which travels in the bytes of the ANSI code page with control codes between them.
#pragma once
#include "inc/KyShxFile.h"

// hztxt.shx, the font of Chinese drawings, is numbered by this code page under every other one, too.
constexpr UINT kChinesePage = 936;

struct ShxCharacter {
    int size;           // in the text
    char32_t unicode;   // 0 where the text names a number of its font, and for bytes that are no character
    unsigned pair = 0;  // of a double-byte character
    int number = 0;     // in the text font; or one of the special values of KyShxFilesManage
};

// The first character of a text for a text font of this version.
ShxCharacter readCharacter(const char* text, KyShxFile::ShxFileVersion version);
// The double-byte character with these two bytes in the code page.
ShxCharacter characterOfPair(int size, UINT page, unsigned pair, KyShxFile::ShxFileVersion version);
// Marks that join letters, turn the direction of writing or choose the look of a sign, and the one that begins files.
bool isUnseen(char32_t character);
