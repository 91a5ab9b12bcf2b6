/*
 * Keeps the registry of loaded SHX fonts, keyed by lower-case file name. An id is the address of a
 * font object, and it lasts until Clear destroys the font. LoadShxFile opens a font or, on
 * request, enters a default font under the missing name, so several names can share an id. Init
 * therefore loads the defaults before others can need them. An entry owns only a font that was
 * opened for it, and one lock guards both the registry and the glyph caches of the fonts.
 */
#include "inc/KyShxFilesManage.h"

#include <string_view>

#include "inc/KernelData.h"
#include "kybase/KyLog.h"
#include "kybase/KyPath.h"
#include "kykernel/font/ReadBytes.h"
#include "platform/system.h"

namespace {

constexpr const wchar_t* kChineseFont = L"hztxt.shx";

// Never destroyed: the registry is still used while the library unloads.
CriticalSection& section() {
    static auto* const section = new CriticalSection;
    return *section;
}

CString ProcShxFileName(const wchar_t* name) {
    // "romans" becomes "romans.shx". An empty name stays empty, which callers take as invalid.
    const CString text(name);
    const bool hasExtension = platform::Extension(text).GetLength() > 1;  // "txt." has none
    return text.IsEmpty() || hasExtension ? text : text + L".shx";
}

CString GetShxPath() {
    const CString setting = KernelData::Instance()->GetShxFileDir();
    if (platform::is_absolute(setting)) return setting;
    // A relative setting is a folder below that of the library.
    return setting.IsEmpty() ? Ky::GetDllPath() : Ky::GetDllPath() + L"\\" + setting;
}

// Where the font lies. Empty for a name that would lead out of the SHX folder: drawings may come from anywhere.
CString pathOf(const CString& fileName) {
    int at = 0;
    // Tokenize sets the position to -1 after the last part. Only whole parts count: "a\..\b.shx"
    // is refused, "a..b.shx" isn't.
    while (at >= 0)
        if (fileName.Tokenize(L"\\/", at) == L"..") return {};
    return GetShxPath() + L"\\" + fileName;
}

// The folder isn't part of the key, so "sub\TXT.SHX" and "txt.shx" are one font to the registry,
// and the one loaded first serves both.
CString keyOf(const CString& fileName) { return KyT::AnalyzeFileName(fileName, 1).MakeLower(); }

std::unique_ptr<KyShxFile> openFont(const CString& fileName) {
    auto file = std::make_unique<KyShxFile>();
    const CString path = pathOf(fileName);
    if (path.IsEmpty() || !file->Open(path)) return nullptr;
    return file;
}

std::int64_t idOf(const KyShxFile* file) { return reinterpret_cast<std::int64_t>(file); }
KyShxFile* fontOf(std::int64_t id) { return reinterpret_cast<KyShxFile*>(id); }

bool reportMissing(const CString& name) {
    Ky::ErrObj().Set1(L"加载%s字型文件失败!", name);
    return false;
}

void FindShxFile(const CString& folder, std::vector<CString>& files) {
    CFileFind find;
    BOOL more = find.FindFile(folder + L"\\*.shx");
    while (more) {
        // CFileFind describes a file only after this call, and the result tells whether another
        // follows. The last file thus comes with FALSE and still has to be handled below.
        more = find.FindNextFile();
        if (find.IsDirectory())
            FindShxFile(find.GetFilePath(), files);
        else
            files.push_back(find.GetFilePath());
    }
}

}  // namespace

// One thread may enter repeatedly: LoadShxFile holds the lock while it opens a font, and
// KyShxFile::Close takes it again. The section has to allow that.
KyShxFilesManageLock::KyShxFilesManageLock() { section().Enter(); }
KyShxFilesManageLock::~KyShxFilesManageLock() { section().Leave(); }
void KyShxFilesManageLock::Init() { section(); }

CString KyShxFilesManage::kDefTxtShx = L"txt.shx";
CString KyShxFilesManage::kDefBigTxtShx = L"hztxt.shx";

KyShxFilesManage::KyShxFilesManage() { KyShxFilesManageLock::Init(); }
KyShxFilesManage::~KyShxFilesManage() { Clear(); }

bool KyShxFilesManage::Init() {
    Clear();
    unsigned char question[] = {0x00, 0x02, 0x0E, 0x03, 0x02, 0x0E, 0x08, 0xFD, 0xF4, 0x0E, 0x04, 0x02, 0x54,
                                0x01, 0x12, 0x10, 0x1E, 0x1C, 0x1A, 0x1C, 0x02, 0x1C, 0x01, 0x1C, 0x02, 0x30,
                                0x0E, 0x03, 0x02, 0x0E, 0x08, 0xF9, 0xFA, 0x0E, 0x04, 0x02, 0x00};
    // A temporary font object interprets the bytes, so this glyph exists even when no font file
    // can be read. The strokes belong to m_question, not to that object.
    KyShxFile().RealGenShape(question, {L'?', sizeof question, 0}, m_question.width, false, 2, KyShxFile::kShapeFile,
                             m_question.pline, m_question.realWidth, nullptr, nullptr, nullptr, nullptr);
    KY_ASSERT(m_question.pline);
    // RealGenShape reports only widths, so the height is set by hand.
    m_question.height = 12;

    // No substitute is allowed, since the defaults are what would stand in. Without either of them
    // Init fails; the two fonts after them may be missing.
    m_defaultText = fontOf(LoadShxFile(kDefTxtShx, false, false, nullptr));
    if (!m_defaultText) return reportMissing(kDefTxtShx);
    m_defaultBig = fontOf(LoadShxFile(kDefBigTxtShx, true, false, nullptr));
    if (!m_defaultBig) return reportMissing(kDefBigTxtShx);
    LoadShxFile(kChineseFont, true, false, nullptr);
    if (!LoadShxFile(L"ltypeshp.shx", false, false, nullptr)) {
        Ky::BugObj().OutInfoBegin(L"File:%s,Line:%d", KyDebug::ProcFilePath(__FILE__), __LINE__);
        Ky::BugObj().OutInfoEndNoFormat(L"ltypeshp.shx 加载失败");
    }
    return true;
}

// Invalidates all ids given out before. The pointers are reset along with the fonts that they
// point at, and the strokes of m_question are freed separately, as no font owns them. Its null
// pointer keeps a second Clear from freeing them twice.
void KyShxFilesManage::Clear() {
    m_files.clear();
    m_defaultText = m_defaultBig = m_chinese = nullptr;
    KyShxFile::FrreShxData(m_question);
    m_question.pline = nullptr;
}

std::int64_t KyShxFilesManage::LoadShxFile(const wchar_t* name, bool isBigFont, bool substitute, wchar_t** loadInfo) {
    const CString fileName = ProcShxFileName(name);
    if (fileName.IsEmpty()) return kInvalidShxId;
    if (loadInfo) *loadInfo = nullptr;
    const CString key = keyOf(fileName);
    KyShxFilesManageLock lock;
    const auto known = m_files.find(key);
    if (known != m_files.end()) return idOf(known->second.file);

    std::unique_ptr<KyShxFile> file = openFont(fileName);
    if (!file && !substitute) return kInvalidShxId;
    KyShxFile* const used = file ? file.get() : isBigFont ? m_defaultBig : m_defaultText;
    if (!file && loadInfo) {
        // The text comes from wcsdup, so the caller has to release it with free.
        const CString& standIn = isBigFont ? kDefBigTxtShx : kDefTxtShx;
        *loadInfo = wcsdup(KyT::Format(L"正在用[%s] 替换 [%s]", standIn, key));
    }
    return keep(key, {std::move(file), used});
}

std::int64_t KyShxFilesManage::keep(const CString& key, Entry entry) {
    // Without memory the font isn't kept but ends here, and then nothing may point at it.
    const bool isChinese = entry.owned && key == kChineseFont;
    KyShxFile* const used = m_files.insert_or_assign(key, std::move(entry)).first->second.file;
    if (isChinese) m_chinese = used;
    return idOf(used);
}

std::int64_t KyShxFilesManage::ReLoadShxFile(const wchar_t* name) {
    const CString fileName = ProcShxFileName(name);
    if (fileName.IsEmpty()) return kInvalidShxId;
    const CString key = keyOf(fileName);
    KyShxFilesManageLock lock;
    const auto known = m_files.find(key);
    if (known != m_files.end() && known->second.owned) return idOf(known->second.file);

    std::unique_ptr<KyShxFile> file = openFont(fileName);
    if (!file) return kInvalidShxId;
    KyShxFile* const used = file.get();
    return keep(key, {std::move(file), used});
}

bool KyShxFilesManage::IsHaveShxFile(const wchar_t* name) const {
    const CString fileName = ProcShxFileName(name);
    const CString path = fileName.IsEmpty() ? fileName : pathOf(fileName);
    // Asks the disk, not the registry: a loaded font whose file has gone since counts as missing.
    return !path.IsEmpty() && CFile::GetStatus(path);
}

std::int64_t KyShxFilesManage::GetIdForShxFileName(CString name) const {
    KyShxFilesManageLock lock;
    const auto known = m_files.find(keyOf(ProcShxFileName(name)));
    return known != m_files.end() ? idOf(known->second.file) : kInvalidShxId;
}

void KyShxFilesManage::GetLoadFailedShxFile(std::vector<CString>& names) const {
    KyShxFilesManageLock lock;
    for (const auto& [key, entry] : m_files)
        if (!entry.owned) names.push_back(key);
}

bool KyShxFilesManage::GetAllShxFile(std::vector<CString>& files) const {
    FindShxFile(GetShxPath(), files);
    // The list is appended to, so entries that the caller already had make this true as well.
    return !files.empty();
}

// A name that failed before is tried again, since a default font must be the font that was named.
bool KyShxFilesManage::setDefault(const CString& name, CString& setting, KyShxFile*& font) {
    KyShxFile* const file = fontOf(ReLoadShxFile(name));
    if (!file) return reportMissing(name);
    // Reached only on success, so a failed change leaves the former default in force. The name is
    // static and outlasts Clear: the next Init loads this font as the default.
    setting = name;
    font = file;
    return true;
}
bool KyShxFilesManage::SetDefaultText(CString name) { return setDefault(name, kDefTxtShx, m_defaultText); }
bool KyShxFilesManage::SetDefaultBigText(CString name) { return setDefault(name, kDefBigTxtShx, m_defaultBig); }

KyShxFile::ShxFileFormat KyShxFilesManage::GetShxFileFormat2(const CString& path) {
    static constexpr struct {
        std::string_view text;
        KyShxFile::ShxFileFormat format;
    } kFirstLines[] = {{"AutoCAD-86 shapes 1.0\r\n", KyShxFile::kShapeFile},
                       {"AutoCAD-86 shapes 1.1\r\n\x1A", KyShxFile::kShapeFile},
                       {"AutoCAD-86 unifont 1.0\r\n\x1A", KyShxFile::kUnifontFile},
                       {"AutoCAD-86 bigfont 1.0\r\n\x1A", KyShxFile::kBigfontFile}};
    CFile file;
    if (!file.Open(path, CFile::readShared)) return KyShxFile::kNotShxFile;
    // The longest first line has 25 bytes. A line longer than this buffer could never match.
    char head[32];
    const std::string_view read(head, readBytes(file, 0, head, sizeof head));
    for (const auto& line : kFirstLines)
        if (read.substr(0, line.text.size()) == line.text) return line.format;
    return KyShxFile::kNotShxFile;
}

bool KyShxFilesManage::GetShxFileFormat(std::int64_t font, KyShxFile::ShxFileFormat& format) {
    // The format is set even for id 0, where no font is looked at.
    format = font ? fontOf(font)->GetShxFileFormat() : KyShxFile::kShapeFile;
    return font != kInvalidShxId;
}

void KyShxFilesManage::GetShxFileParam(std::int64_t font, double& ascent, double& descent, double& spaceWidth) const {
    // Only the text font matters here. Id 0 means the default one, and the fixed values below
    // serve while that isn't loaded.
    const KyShxFile* const file = fontsOf(font, kInvalidShxId).text;
    ascent = file ? file->GetAscend() : 1;
    descent = file ? file->GetDescend() : 0;
    spaceWidth = file ? file->GetSpaceWidth() : 0.5;
}

bool KyShxFilesManage::GetQwmFormSymbolName(std::int64_t font, CString shapeName, unsigned short& code) const {
    // Id 0 doesn't fall back to a default here: the answer is false and the code stays unchanged.
    return font && fontOf(font)->GetQwmFormSymbolName(shapeName, code);
}

KtGeMatrix2d KyShxFilesManage::GetMat(std::int64_t textFont, std::int64_t bigFont, unsigned short code) const {
    const Fonts fonts = fontsOf(textFont, bigFont);
    // The code alone decides which font is asked, so a matrix for a single-byte code has to be in
    // the text font.
    const KyShxFile* const font = IsDoubleByte(code) ? fonts.big : fonts.text;
    return font ? font->GetMat(code) : KtGeMatrix2d::kIdentity;
}

KyShxFile::ShxFileVersion KyShxFilesManage::versionOf(const KyShxFile* textFont) {
    return textFont ? textFont->GetShxFileVersion() : KyShxFile::kShapes10;
}

KyShxFilesManage::Fonts KyShxFilesManage::fontsOf(std::int64_t textFont, std::int64_t bigFont) const {
    // Other ids are used as addresses without a check, so they must come from this registry and
    // not be older than the last Clear. A default may itself be null.
    return {textFont ? fontOf(textFont) : m_defaultText, bigFont ? fontOf(bigFont) : m_defaultBig};
}
