// The process-wide registry of stroke fonts, and what text in them looks like: it loads each file once, puts a default
// font in place of a missing one, decodes the control codes of drawing text and measures it. KernelData owns it.
//
// Font files lie in the folder Shx beside the library's file, or where Ky::SetShxFileDir says; a host's own go there,
// too. A folder that is set before Ky::InitKernel must have the default fonts, or texts are question marks. Of the
// default fonts that come with the library hztxt.shx has the ideographs, kana and signs of Chinese text, and txt.shx
// Latin, Greek and Cyrillic letters, Hangul and other signs.
#pragma once
#include <memory>
#include <vector>

#include "inc/KyShxFile.h"

struct ShxCharacter;

// Held around everything that loads fonts or fills their glyph caches. Re-entrant.
class KyShxFilesManageLock {
public:
    KyShxFilesManageLock();
    KyShxFilesManageLock(const KyShxFilesManageLock&) = delete;
    KyShxFilesManageLock& operator=(const KyShxFilesManageLock&) = delete;
    virtual ~KyShxFilesManageLock();
    static void Init();
};

// Font ids stay valid until Clear. Where a text font and a big font are asked for, id 0 stands for the default one.
class KyShxFilesManage {
public:
    enum CharType : std::uint32_t { kDoubleByteChar, kUnderlineSwitch, kOverlineSwitch, kSingleByteChar };
    static constexpr std::int64_t kInvalidShxId = 0;
    static CString kDefTxtShx;
    static CString kDefBigTxtShx;

    KyShxFilesManage();
    KyShxFilesManage(const KyShxFilesManage&) = delete;
    KyShxFilesManage& operator=(const KyShxFilesManage&) = delete;
    virtual ~KyShxFilesManage();

    // ---- Fonts -----------------------------------------------------------------------------------------------------

    // Loads the default fonts and the shapes of line types. False, with the reason in the error object, without a
    // default font.
    bool Init();
    void Clear();

    // A name without extension means ".shx"; it lies below the SHX folder. A font that can't be loaded gives 0, or with
    // substitute the default font; then *loadInfo gets a message that the caller frees with free.
    std::int64_t LoadShxFile(const wchar_t* name, bool isBigFont, bool substitute, wchar_t** loadInfo);
    // Tries a name again that a default font stands for; 0 when it still fails.
    std::int64_t ReLoadShxFile(const wchar_t* name);
    bool IsHaveShxFile(const wchar_t* name) const;
    std::int64_t GetIdForShxFileName(CString name) const;
    void GetLoadFailedShxFile(std::vector<CString>& names) const;
    bool GetAllShxFile(std::vector<CString>& files) const;

    bool SetDefaultText(CString name);
    bool SetDefaultBigText(CString name);
    static const wchar_t* GetDefTxtShx() { return kDefTxtShx; }
    static const wchar_t* GetDefBigTxtShx() { return kDefBigTxtShx; }

    // By the file's first bytes alone.
    static KyShxFile::ShxFileFormat GetShxFileFormat2(const CString& path);
    static bool GetShxFileFormat(std::int64_t font, KyShxFile::ShxFileFormat& format);
    void GetShxFileParam(std::int64_t font, double& ascent, double& descent, double& spaceWidth) const;
    bool GetQwmFormSymbolName(std::int64_t font, CString shapeName, unsigned short& code) const;
    KtGeMatrix2d GetMat(std::int64_t textFont, std::int64_t bigFont, unsigned short code) const;

    // Values of a few known fonts that hold in place of their files' own. The name in lower case with its extension;
    // 0 and the usual value for any other. Every font has a space width: always 1.
    static int GetShxFileHeight(const CString& name, double& value);
    static int GetShxFileWidth(const CString& name, double& value);
    static int GetShxFileSpaceWidth(const CString& name, double& value);
    // Of a lead byte of 0x80 or more and a trail byte of 0x40 or more: a shape of the big font.
    static bool IsDoubleByte(unsigned short code) { return code >= 0x8000 && (code & 0xFF) >= 0x40; }

    // ---- Text ------------------------------------------------------------------------------------------------------
    // Narrow text is in the ANSI code page, which is 936 until SetACP names that of the host's country. A double-byte
    // character is looked for in the big font, then in the text font; any other in the text font, then in hztxt.shx.
    // Text fonts are numbered by Unicode and big fonts by the ANSI code page, but hztxt.shx always by code page 936.

    // In place of a character's code.
    enum : int { kTextEnd = -1, kOverline = -2, kUnderline = -3 };  // the last two switch: "%%O", "%%U"
    // The first character's number in a text font of this version, or the two bytes of a double-byte one, the first
    // high. With toUnicode the character itself.
    static int GetCharCode(const char* text, KyShxFile::ShxFileVersion version, int& charSize, bool& isDoubleByte,
                           bool toUnicode);
    // The text as the functions below take it. What the ANSI code page wouldn't read as the same character from the
    // bytes of this code page travels as an escape.
    static CStringA ProcUnicode(CString text, int codePage);

    // The glyph of a code. A character that no font holds gets the '?' glyph, or with useQuestionGlyph off no strokes.
    // Sizes that aren't known stay as they are.
    bool GetData(std::int64_t textFont, std::int64_t bigFont, unsigned short code, double& width, double& height,
                 CharType& type, const KyShxFile::stuShxPline*& strokes, double& realWidth, bool useQuestionGlyph);
    // The glyph of the text's first character, which takes charSize bytes; false at the end. code may be null.
    bool GetData(std::int64_t textFont, std::int64_t bigFont, const char* text, double& width, double& height,
                 int& charSize, CharType& type, const KyShxFile::stuShxPline*& strokes, double& realWidth, int* code);

    // The sum of the advances; with realWidth it ends where the last character's strokes do.
    double ComputeShxTextWidth(const char* text, std::int64_t textFont, std::int64_t bigFont, double height,
                               double widthFactor, bool realWidth);
    double ComputeShxTextWidth(CString text, std::int64_t textFont, std::int64_t bigFont, double height,
                               double widthFactor, bool realWidth);
    bool ComputeShxTextWidthEx(const char* text, std::int64_t textFont, std::int64_t bigFont, double height,
                               double widthFactor, double& width, double& realWidth, bool wantRealWidth);
    // The height is that of the line, from the highest to the lowest letter. How wide GraphUnitOpt::TrueTypeText draws
    // a text, KyT::CalcTextWidth tells.
    double ComputeTrueTypeTextWidth(const char* text, CString faceName, bool bold, int, int, double height,
                                    double widthFactor);

private:
    struct Entry {
        std::unique_ptr<KyShxFile> owned;  // null: a default font stands for a file that failed
        KyShxFile* file;
    };
    struct Fonts {
        KyShxFile* text;
        KyShxFile* big;
    };
    struct Glyph {  // the caller's outputs
        const KyShxFile::stuShxPline*& strokes;
        double &width, &height, &realWidth;
    };

    std::int64_t keep(const CString& key, Entry entry);
    bool setDefault(const CString& name, CString& setting, KyShxFile*& font);
    Fonts fontsOf(std::int64_t textFont, std::int64_t bigFont) const;
    static KyShxFile::ShxFileVersion versionOf(const KyShxFile* textFont);
    static double spaceWidth(std::int64_t textFont, std::int64_t bigFont);
    bool findGlyph(Fonts fonts, const ShxCharacter& character, Glyph glyph) const;
    void standIn(int number, double spaceWidth, double spaceHeight, Glyph glyph) const;
    struct TextWidth {
        double advance, real;
    };
    TextWidth measure(const char* text, std::int64_t textFont, std::int64_t bigFont, double height, double widthFactor);

    std::map<CString, Entry> m_files;  // by file name alone, in lower case
    KyShxFile* m_defaultText = nullptr;
    KyShxFile* m_defaultBig = nullptr;
    KyShxFile* m_chinese = nullptr;  // hztxt.shx: has what text fonts lack, whatever the default fonts are
    KyShxFile::stuShxData m_question{10, 10, 0, nullptr};
};
