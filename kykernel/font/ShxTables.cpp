/*
 * Recognizes the format of a font file and builds the index of its shapes: code, length and
 * offset. readShxHeader tries one check after another, and each reads the font's first definition
 * for its height. The format found there later tells readShxIndex which reader to use. Each reader
 * adds entries in file order, some also collect names, and the index is sorted only at the end.
 * Little-trusted input is expected throughout: counts and sizes are tested and a short read ends
 * the work.
 */
#include "kykernel/font/ShxTables.h"

#include <algorithm>
#include <cstring>

#include "kykernel/font/ReadBytes.h"

namespace {

using Shx = KyShxFile;

// Where the tables begin. Unifonts and big fonts are known by their structure, not by their first line.
constexpr std::uint32_t kShapeCount = 28, kShapeEntries = 30;
// The counts lie inside the fixed head of the file; the information or the ranges follow it
// directly.
constexpr std::uint32_t kUnifontCount = 25, kUnifontInformation = 31;
constexpr std::uint32_t kBigfontCount = 27, kBigfontRanges = 31;

struct FontInformation {
    std::uint8_t above, below, modes;
};

// A font's first definition: its name, a 0 byte and the three values.
bool readInformation(CFile& file, std::uint32_t offset, FontInformation& information) {
    // The definition's length isn't looked up. Reading up to the largest 16-bit length covers it,
    // and near the end of the file fewer bytes come back.
    constexpr std::size_t kLongestDefinition = 0xFFFF;
    const auto bytes = readBytes(file, offset, kLongestDefinition);
    const auto name_end = std::find(bytes.begin(), bytes.end(), 0);
    // Covers both a name without its 0 byte, where the distance is 0, and a file that ends before
    // the third value.
    if (bytes.end() - name_end <= 3) return false;
    information = {name_end[1], name_end[2], name_end[3]};
    return true;
}

// Some fonts list the two the other way round.
bool takeHeight(FontInformation information, ShxHeader& header) {
    header.ascent = std::max(information.above, information.below);
    header.descent = std::min(information.above, information.below);
    // A font whose two values are both 0 has no height and is refused, although the header's other
    // fields are already set by then.
    return header.ascent > 0;
}

bool CheckEShape(CFile& file, ShxHeader& header) {
    const char kFirstLine[] = "AutoCAD-86 shapes 1.";
    // Without the closing null this is the length of the text, and so the position of the digit
    // that tells the two versions apart.
    constexpr std::size_t kVersion = sizeof kFirstLine - 1;
    const auto head = readBytes(file, 0, kShapeEntries + 2);
    const Bytes bytes(head);
    if (head.size() < kShapeEntries + 2 || std::memcmp(head.data(), kFirstLine, kVersion) != 0) return false;
    if (bytes[kVersion] != '0' && bytes[kVersion] != '1') return false;
    const auto count = static_cast<std::int16_t>(bytes.Word(kShapeCount));
    FontInformation information;
    // The table has 4 bytes for each shape and the first definition follows it: with 2 shapes it
    // starts at 30 + 8 = 38.
    if (count <= 0 || !readInformation(file, kShapeEntries + 4u * count, information)) return false;
    header.format = Shx::kShapeFile;
    header.language = Shx::kSingleByte;
    header.version = bytes[kVersion] == '0' ? Shx::kShapes10 : Shx::kShapes11;
    return takeHeight(information, header);
}

bool CheckUnifont(CFile& file, ShxHeader& header) {
    constexpr int kLastMode = 2;
    const auto head = readBytes(file, 0, kUnifontInformation);
    const Bytes bytes(head);
    const auto count = static_cast<std::int32_t>(bytes.DoubleWord(kUnifontCount));
    FontInformation information;
    if (head.size() < kUnifontInformation || count <= 0 || count > INT16_MAX) return false;
    if (!readInformation(file, kUnifontInformation, information)) return false;
    // With no first line to go by, implausible values mean that this is some other file. So here
    // the height may not be listed the other way round.
    if (information.modes > kLastMode || information.above < information.below) return false;
    header.format = Shx::kUnifontFile;
    header.language = Shx::kSingleByte;
    header.version = Shx::kUnifont10;
    return takeHeight(information, header);
}

bool CheckBIGFONT(CFile& file, ShxHeader& header) {
    constexpr int kMostRanges = 20;
    // The number of ranges is the last word of the head. Each range takes 4 bytes, so with 2 of
    // them the first index entry is at 31 + 8 = 39.
    const int ranges = Bytes(readBytes(file, 0, kBigfontRanges)).Word(kBigfontRanges - 2);
    if (ranges < 1 || ranges > kMostRanges) return false;
    const auto entry = readBytes(file, kBigfontRanges + 4u * ranges, Shx::kStuShxIndexLen);
    const auto offset = Bytes(entry).DoubleWord(4);
    FontInformation information;
    // The first entry must be code 0, the font's information, with a usable offset. This is what
    // tells a big font from an arbitrary file.
    if (Bytes(entry).Word(0) != 0 || offset == 0 || offset > INT32_MAX) return false;
    if (!readInformation(file, offset, information)) return false;
    header.format = Shx::kBigfontFile;
    header.language = Shx::kDoubleByte;
    header.version = Shx::kBigfont10;
    return takeHeight(information, header);
}

// The names of symbols. False for a text font, which has hundreds of shapes and no names worth a search.
bool readNames(CFile& file, const ShxIndex& shapes, ShxNames& names) {
    constexpr std::size_t kMostShapes = 300, kLongestName = 252;
    const auto unusable = [](const Shx::stuShxIndex& shape) { return shape.length < 2 || shape.length > INT16_MAX; };
    // One shape of an unusable length is enough to give up on names for the whole file.
    if (shapes.size() > kMostShapes || std::ranges::any_of(shapes, unusable)) return false;
    for (const auto& shape : shapes) {
        if (shape.code == 0) continue;
        const auto bytes = readBytes(file, shape.offset, std::min<std::size_t>(shape.length, kLongestName + 1));
        const auto end = std::find(bytes.begin(), bytes.end(), 0);
        const auto length = end - bytes.begin();
        // The name has no end within the bytes read, though the shape goes on.
        const bool cut = end == bytes.end() && bytes.size() < shape.length;
        // A name that is cut or holds 0xFF ends the search, but the names found so far stay and
        // the result is still true.
        if (cut || std::find(bytes.begin(), end, 0xFF) != end) break;
        const char* text = reinterpret_cast<const char*>(bytes.data());
        // Names are kept in upper case, so a search has to use upper case too.
        names.emplace(MultiByteToWideChar(0, text, static_cast<int>(length)).MakeUpper(), shape.code);
    }
    return true;
}

bool DealShapeFile(CFile& file, ShxIndex& index, ShxNames& names) {
    const std::size_t count = Bytes(readBytes(file, kShapeCount, 2)).Word(0);
    const auto table = readBytes(file, kShapeEntries, 4 * count);
    if (count == 0 || table.size() < 4 * count) return false;
    index.reserve(count);
    // The table holds no offsets. The definitions follow it in the same order, so each offset is
    // the sum of the lengths before it: for 2 shapes of 10 and 7 bytes, 38 and 48.
    auto offset = static_cast<std::uint32_t>(kShapeEntries + 4 * count);
    for (std::size_t at = 0; at < table.size(); at += 4) {
        index.push_back({Bytes(table).Word(at), Bytes(table).Word(at + 2), offset});
        offset += index.back().length;
    }
    // The first shape of a font says how high it is.
    if (!readNames(file, index, names) || index[0].code == 0) index.erase(index.begin());
    // A file with nothing but its information has no shapes to offer.
    return !index.empty();
}

// There is no table: each shape has its code and length in front of it.
bool DealUnifontFile(CFile& file, ShxIndex& index) {
    constexpr std::size_t kBlock = 0x10000, kRecord = 4;
    const auto head = readBytes(file, kUnifontCount, 6);
    std::uint32_t offset = kUnifontInformation + Bytes(head).Word(4), blockStart = 0;
    std::vector<std::uint8_t> block;
    // The count includes the information, which was passed over above, hence one less.
    for (int left = Bytes(head).Word(0) - 1; left > 0; --left) {
        // Only the 4 bytes of code and length have to be in the block, not the shape itself. The
        // empty block at the start and a shape that reaches beyond the block both lead to a new
        // read at offset.
        if (offset + kRecord > blockStart + block.size()) {
            block = readBytes(file, blockStart = offset, kBlock);
            if (block.size() < kRecord) return false;
        }
        const Bytes record = Bytes(block).From(offset - blockStart);
        offset += kRecord;
        // The offset is that of the definition, behind code and length: a record at 100 with
        // length 20 is entered with 104, and the next one starts at 124.
        index.push_back({record.Word(0), record.Word(2), offset});
        offset += record.Word(2);
    }
    return !index.empty();
}

bool DealBigfontFile(CFile& file, ShxIndex& index) {
    constexpr int kLongestShape = 4096;
    const auto head = readBytes(file, kBigfontCount, 4);
    const std::size_t count = Bytes(head).Word(0), size = Shx::kStuShxIndexLen;
    const auto table = readBytes(file, kBigfontRanges + 4u * Bytes(head).Word(2), size * count);
    index.reserve(count);
    // Starts at the second entry, as the first is the font's information. If the file ends early,
    // only whole entries are taken.
    for (std::size_t at = size; at + size <= table.size(); at += size) {
        const Bytes entry = Bytes(table).From(at);
        if (entry.DoubleWord(4) != 0 && entry.Word(2) <= kLongestShape)
            index.push_back({entry.Word(0), entry.Word(2), entry.DoubleWord(4)});
    }
    return !index.empty();
}

// The file is known and never parsed. Each offset is that of the 0 byte that ends the shape's name.
bool DealLtypeShpFile(ShxIndex& index, ShxNames& names) {
    static constexpr struct {
        const wchar_t* name;
        Shx::stuShxIndex entry;
    } kShapes[] = {{L"TRACK1", {130, 6, 60}}, {L"ZIG", {131, 3, 70}}, {L"BOX", {132, 6, 77}},
                   {L"CIRC1", {133, 4, 89}},  {L"BAT", {134, 6, 97}}, {L"AMZIGZAG", {135, 14, 112}}};
    for (const auto& shape : kShapes) {
        // As the offset points at the 0 byte, a definition read from there has an empty name; the
        // real name comes from this table.
        index.push_back(shape.entry);
        names.emplace(shape.name, shape.entry.code);
    }
    return true;
}

bool readEntries(CFile& file, Shx::ShxFileFormat format, ShxIndex& index, ShxNames& names) {
    switch (format) {
        case Shx::kShapeFile:
            return DealShapeFile(file, index, names);
        case Shx::kUnifontFile:
            return DealUnifontFile(file, index);
        case Shx::kLtypeShpFile:
            return DealLtypeShpFile(index, names);
        case Shx::kBigfontFile:
            return DealBigfontFile(file, index);
        case Shx::kNotShxFile:
            break;
    }
    return false;
}

}  // namespace

bool readShxHeader(CFile& file, ShxHeader& header) {
    // The first check that succeeds decides. The one with a first line to compare goes before the
    // two that judge by structure. After false, the header may still hold values of a check that
    // failed late.
    return CheckEShape(file, header) || CheckUnifont(file, header) || CheckBIGFONT(file, header);
}

bool readShxIndex(CFile& file, Shx::ShxFileFormat format, ShxIndex& index, ShxNames& names) {
    // Sorting has to wait until here, because DealShapeFile needs the file's order for its offsets
    // and its first entry. It also happens after a failure, when the index may hold part of the
    // shapes.
    const bool hasShapes = readEntries(file, format, index, names);
    // Most files are in order. Of shapes with one code the first counts.
    if (!std::ranges::is_sorted(index, {}, &Shx::stuShxIndex::code))
        std::ranges::stable_sort(index, {}, &Shx::stuShxIndex::code);
    return hasShapes;
}
