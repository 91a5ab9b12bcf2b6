/*
 * Reads one SHX font and turns its shape definitions into chains of strokes. Open reads the header
 * and index and leaves the file open, because Get loads a definition only when its code is first
 * asked for. RealGenShape interprets the bytes, and the strokes then stay in m_mapData until Close
 * frees them. Whatever Get returns belongs to the font.
 */
#include "inc/KyShxFile.h"

#include <algorithm>
#include <memory>

#include "inc/KyShxFilesManage.h"
#include "inc/PooledRecords.h"
#include "kybase/KyMem.h"
#include "kybase/KyPath.h"
#include "kykernel/font/ShapeInterpreter.h"
#include "kykernel/font/ShxTables.h"

KyShxFile::~KyShxFile() { Close(); }

bool KyShxFile::Open(const CString& path) {
    Close();
    // Close leaves the shape names alone, so those of the font opened before are dropped here.
    m_mapSymbolName.clear();
    if (!m_file.Open(path, CFile::readShared)) return false;

    CString name = KyT::AnalyzeFileName(path, 1);
    name.MakeLower();
    // For ltypeshp.shx this preset stands: the condition below skips reading its header and goes
    // straight to the index.
    ShxHeader header{kLtypeShpFile, kSingleByte, kLtypeShp, 50, 0};
    if ((name != L"ltypeshp.shx" && !readShxHeader(m_file, header)) ||
        !readShxIndex(m_file, header.format, m_index, m_mapSymbolName)) {
        Close();
        return false;
    }
    m_strFileName = name;
    m_format = header.format;
    m_version = header.version;
    m_dAscend = header.ascent;
    m_dDescend = header.descent;
    double value;
    if (KyShxFilesManage::GetShxFileHeight(name, value)) m_dAscend = value;
    // With -1 each glyph keeps the width that its definition gives; any other value replaces it in
    // Get.
    m_dWidth = KyShxFilesManage::GetShxFileWidth(name, value) ? value : -1;
    KyShxFilesManage::GetShxFileSpaceWidth(name, m_dSpaceWidth);
    if (name == L"ltfont_e.shx") addLinetypeTextCodes();
    // This interprets a glyph through Get, so the ascent and the fixed width must be set before.
    if (name == L"txt.shx") takeBlank();
    return true;
}

// Text fonts of one name differ: the letters of some are as wide as high, those of others have widths of their own.
void KyShxFile::takeBlank() {
    double width = 0, height, realWidth;
    Get(' ', width, height, realWidth);
    // The space width is a ratio to the glyph height: a blank 12 wide in a height of 24 gives 0.5.
    // When Get fails, width is still 0 and the unset height isn't read.
    if (width > 0) m_dSpaceWidth = width / height;
}

// Each code changes the characters after it, up to the code that undoes it. They draw nothing.
void KyShxFile::addLinetypeTextCodes() {
    const auto add = [this](unsigned short code, const KtGeMatrix2d& matrix) {
        m_mapMat.emplace(code, matrix);
        // The entry in m_mapData makes Get answer without looking in the file, with a width close
        // to 0 and a record that isn't null.
        m_mapData.emplace(code, stuShxData{1e-5, 12, 1e-5, pooled::newRecord(stuShxPline())});
    };
    const auto raised = [](double scale, double height) {
        return KtGeMatrix2d::translation({0, height}) * KtGeMatrix2d::scaling(scale);
    };
    add(130, raised(0.4, 24));
    // The inverse is built from the same numbers as the code before it, so a changed scale or
    // height has to be changed in both.
    add(131, raised(0.4, 24).invert());
    add(132, raised(0.5, 6));
    add(133, raised(0.5, 6).invert());
}

// Ends the life of every stroke chain that Get handed out. The lock keeps this apart from a Get on
// another thread.
void KyShxFile::Close() {
    KyShxFilesManageLock lock;
    m_file.Close();
    m_index.clear();
    for (const auto& [code, glyph] : m_mapData) FrreShxData(glyph);
    m_mapData.clear();
}

// Null when the code has no definition or it can't be interpreted; the output values are then left
// untouched and nothing is cached.
const KyShxFile::stuShxPline* KyShxFile::Get(unsigned short code, double& width, double& height, double& realWidth) {
    constexpr double kGlyphScale = 2;
    KyShxFilesManageLock lock;
    auto found = m_mapData.find(code);
    if (found == m_mapData.end()) {
        ShapeInterpreter::Definition definition;
        const std::size_t length = readDefinition(code, definition.data(), definition.size()).value_or(0);
        if (length == 0) return nullptr;
        stuShxData glyph{0, kGlyphScale * m_dAscend, 0, nullptr};
        const auto free = [](stuShxData* unfinished) { FrreShxData(*unfinished); };
        // The interpreter may have added strokes before it fails, and this frees them on an early
        // return. It lets go only after the map holds the glyph, so a failing emplace doesn't leak
        // them either.
        std::unique_ptr<stuShxData, decltype(free)> owner(&glyph);
        if (!RealGenShape(definition.data(), {code, static_cast<std::uint16_t>(length), 0}, glyph.width, false,
                          kGlyphScale, m_format, glyph.pline, glyph.realWidth, nullptr, nullptr, nullptr, nullptr))
            return nullptr;
        if (m_dWidth != -1) glyph.width = m_dWidth;
        // Comes after the fixed width, so in this format the real extent wins.
        if (m_format == kLtypeShpFile) glyph.width = glyph.realWidth;
        found = m_mapData.emplace(code, glyph).first;
        owner.release();
    }
    width = found->second.width;
    height = found->second.height;
    realWidth = found->second.realWidth;
    return found->second.pline;
}

// 0 for a shape that the font lacks, that doesn't fit the buffer with a 0 byte after it, or that the file cuts short.
// Nothing when the file can't be read now.
std::optional<std::size_t> KyShxFile::readDefinition(unsigned short code, std::uint8_t* buffer, std::size_t size) {
    // The binary search relies on m_index being sorted by code.
    const auto found = std::ranges::lower_bound(m_index, code, {}, &stuShxIndex::code);
    if (found == m_index.end() || found->code != code || found->length >= size) return 0;
    const std::size_t length = found->length;
    try {
        m_file.Seek(found->offset, CFile::begin);
        return m_file.Read(buffer, static_cast<UINT>(length)) == length ? length : 0;
    } catch (CFileException* error) {
        error->Delete();
        return std::nullopt;
    }
}

// Runs one definition. The position and the extent each count only when both of their pointers are
// given; a given extent is the range to begin with, otherwise it begins as 0 to 0. The outputs and
// the chain are written even when the result is false, so the caller has to free the chain then
// too.
bool KyShxFile::RealGenShape(unsigned char* definition, const stuShxIndex& entry, double& width, bool keepStart,
                             double scale, ShxFileFormat format, stuShxPline*& chain, double& realWidth, double* x,
                             double* y, double* minX, double* maxX) {
    const bool hasPosition = x && y, hasExtent = minX && maxX;
    double left = hasExtent ? *minX : 0, right = hasExtent ? *maxX : 0;
    // A shape may call others by code, and those are read from this same font.
    const auto source = [this](unsigned short code, ShapeInterpreter::Definition& called) {
        return readDefinition(code, called.data(), called.size());
    };
    ShapeInterpreter interpreter(format, source, chain, left, right);
    const KtGePoint2d start = keepStart && hasPosition ? KtGePoint2d(*x, *y) : KtGePoint2d();
    const KtGePoint2d end = interpreter.run({definition, entry.length}, start, scale);
    // A bigfont character gets a fixed cell whatever the scale: an ascent of 8 gives 16, which is
    // also the height that Get sets.
    width = format == kBigfontFile ? 2 * m_dAscend : end.x;
    realWidth = right - left;
    if (hasPosition) *x = end.x, *y = end.y;
    if (hasExtent) *minX = left, *maxX = right;
    return interpreter.isComplete();
}

void KyShxFile::FrreShxData(const stuShxData& data) {
    for (stuShxPline* stroke = data.pline; stroke;) {
        stuShxPline* const next = stroke->next;
        // The pool needs the size that was allocated: five points take 40 bytes per array as
        // doubles, otherwise 20.
        const std::size_t size = stroke->count * (stroke->isDouble ? sizeof(double) : 4);
        MemPoolAlloc::deallocate(stroke->x, size);
        MemPoolAlloc::deallocate(stroke->y, size);
        MemPoolAlloc::deallocate(stroke, sizeof(stuShxPline));
        stroke = next;
    }
}

bool KyShxFile::GetQwmFormSymbolName(CString name, unsigned short& code) const {
    // The search is in upper case, so the index has to hold the names that way.
    const auto found = m_mapSymbolName.find(name.MakeUpper());
    code = found != m_mapSymbolName.end() ? found->second : 0;
    return found != m_mapSymbolName.end();
}

KtGeMatrix2d KyShxFile::GetMat(unsigned short code) const {
    const auto found = m_mapMat.find(code);
    return found != m_mapMat.end() ? found->second : KtGeMatrix2d::kIdentity;
}

bool KyShxFile::GetFormatLanguage(CFile& file, ShxFileFormat& format, ShxFileLanguage& language,
                                  ShxFileVersion& version, double& ascent, double& descent) {
    ShxHeader header;
    if (!readShxHeader(file, header)) return false;
    format = header.format;
    language = header.language;
    version = header.version;
    ascent = header.ascent;
    descent = header.descent;
    return true;
}
