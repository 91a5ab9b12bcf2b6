/*
 * Reads the installed outline fonts from fontconfig into one sorted list that lives as long as the
 * process, and answers by name or by character which face serves. A question by name goes through
 * a map of lower-case names, and among the faces found there the nearest in width, slant and
 * weight wins. A question by character walks an order of faces that is worked out once for each
 * language, weight and slant and then kept, together with its answers. Names, orders and answers
 * all hold plain pointers into the one list, so replacing the list must drop them with it.
 */
#include "platform/face_list.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <new>
#include <tuple>
#include <unordered_map>

#include "platform/face.h"
#include "platform/retry.h"
#include "platform/test.h"

namespace platform {
namespace {
constexpr int kNameLength = 31;

struct Faces {
    std::vector<FaceEntry> entries;                           // sorted by name
    // The pointers lead into entries. Moving the struct keeps them valid, because a moved vector
    // hands over its storage; copying it would not.
    std::map<CString, std::vector<const FaceEntry*>> byName;  // in lower case; translated names too
};
template <class Object>
using Owned = std::unique_ptr<Object, void (*)(Object*)>;

// What was found out for one language, weight and slant.
struct Links {
    std::vector<const FaceEntry*> order;               // in which faces are asked for what others lack
    std::unordered_map<UINT, const FaceEntry*> known;  // what linkedFace answered
};
struct FaceList : Faces {
    std::map<std::tuple<std::string, int, bool>, Links> links;
    CString substitute = L"DejaVu Sans";
    bool linking = true;
    Owned<FcConfig> testsOwn{nullptr, FcConfigDestroy};  // tests may use fonts of their own instead of the system's
    bool wasRead = false;
    Retry retry;

    // The links go first, since they point into the entries that are freed here.
    void set(Faces faces) {
        links.clear();
        static_cast<Faces&>(*this) = std::move(faces);
    }
};

// Empty when the pattern has no i-th value, which is what ends the loops over names.
CString text(FcPattern* pattern, const char* what, int i) {
    FcChar8* value = nullptr;
    if (FcPatternGetString(pattern, what, i, &value) != FcResultMatch) return {};
    return FromUtf8(reinterpret_cast<const char*>(value)).Left(kNameLength);
}
int number(FcPattern* pattern, const char* what, int otherwise) {
    int value = otherwise;
    FcPatternGetInteger(pattern, what, 0, &value);
    return value;
}

// The last English name is that of the small family: "DejaVu Sans Condensed" beside "DejaVu Sans".
CString familyName(FcPattern* pattern) {
    // The first name counts whatever its language. The loop stops at the first later name that
    // isn't English.
    CString name = text(pattern, FC_FAMILY, 0);
    for (int i = 1; text(pattern, FC_FAMILYLANG, i) == L"en"; ++i) name = text(pattern, FC_FAMILY, i);
    return name;
}

std::string fileOf(FcPattern* pattern) {
    FcChar8* file = nullptr;
    FcPatternGetString(pattern, FC_FILE, 0, &file);
    return file ? reinterpret_cast<const char*>(file) : "";
}

FaceEntry entry(FcPattern* pattern) {
    // The pattern keeps ownership of this set. FcCharSetCopy adds a reference, so that the entry's
    // set outlives the pattern, and an empty set stands in where there is none.
    FcCharSet* characters = nullptr;
    FcPatternGetCharSet(pattern, FC_CHARSET, 0, &characters);
    return {.file = fileOf(pattern),
            .index = number(pattern, FC_INDEX, 0),
            .name = familyName(pattern),
            .fullName = text(pattern, FC_FULLNAME, 0),
            .style = text(pattern, FC_STYLE, 0),
            .width = number(pattern, FC_WIDTH, FC_WIDTH_NORMAL),
            .weight = FcWeightToOpenType(number(pattern, FC_WEIGHT, FC_WEIGHT_REGULAR)),
            .italic = number(pattern, FC_SLANT, FC_SLANT_ROMAN) != FC_SLANT_ROMAN,
            .trueType = text(pattern, FC_FONTFORMAT, 0) == L"TrueType",
            .characters = {characters ? FcCharSetCopy(characters) : FcCharSetCreate(), FcCharSetDestroy}};
}

// The outlines that a configuration knows. A variable font appears by its named instances. Without memory the answers
// are null, and there are no faces.
Faces read(FcConfig* config) {
    Faces faces;
    const Owned<FcPattern> wanted(FcPatternCreate(), FcPatternDestroy);
    const Owned<FcObjectSet> properties(
        FcObjectSetBuild(FC_FILE, FC_INDEX, FC_FAMILY, FC_FAMILYLANG, FC_FULLNAME, FC_STYLE, FC_WIDTH, FC_WEIGHT,
                         FC_SLANT, FC_FONTFORMAT, FC_CHARSET, nullptr),
        FcObjectSetDestroy);
    if (!wanted || !properties || !FcPatternAddBool(wanted.get(), FC_OUTLINE, FcTrue) ||
        !FcPatternAddBool(wanted.get(), FC_VARIABLE, FcFalse))
        return faces;
    const Owned<FcFontSet> found(FcFontList(config, wanted.get(), properties.get()), FcFontSetDestroy);
    if (!found) return faces;

    // The patterns belong to found and are needed again below, for the names that an entry doesn't
    // keep.
    std::vector<std::pair<FaceEntry, FcPattern*>> sorted;
    for (int i = 0; i < found->nfont; ++i) sorted.emplace_back(entry(found->fonts[i]), found->fonts[i]);
    std::sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) {
        // Faces of one family come to stand side by side, which families() relies on. File and
        // index make the order the same at each run.
        return std::tie(a.first.name, a.first.file, a.first.index) <
               std::tie(b.first.name, b.first.file, b.first.index);
    });
    // Without this, push_back could move the entries and leave the pointers in byName dangling.
    faces.entries.reserve(sorted.size());
    for (auto& [face, pattern] : sorted) {
        faces.entries.push_back(std::move(face));
        for (int i = 0; !text(pattern, FC_FAMILY, i).IsEmpty(); ++i)
            faces.byName[text(pattern, FC_FAMILY, i).MakeLower()].push_back(&faces.entries.back());
    }
    return faces;
}

// Fontconfig crashes when memory is short at its start, so this is tried before.
bool hasMemory() {
    constexpr std::size_t kPlenty = 16 << 20;
    void* const memory = GlobalAlloc(GMEM_MOVEABLE, kPlenty);
    GlobalFree(memory);
    return memory != nullptr;
}

// When fontconfig can't open files at its start, it finds no fonts, and that stays so until it is started again.
FaceList& faceList() {
    static FaceList& list = *new FaceList;
    // Reading is repeated only while there are no faces. Once there are some, the entries stay
    // where they are, and pointers to them remain good until a test brings its own fonts.
    if (!list.testsOwn && list.entries.empty() && list.retry.isDue() && hasMemory()) {
        if (std::exchange(list.wasRead, true)) FcInitReinitialize();
        list.set(read(nullptr));
    }
    return list;
}

// Faces that drawings name, and others whose letters are as wide: the first installed one counts. Names are in small
// letters.
constexpr std::pair<const wchar_t*, const wchar_t*> kAsWide[] = {
    {L"arial", L"liberation sans"},
    {L"arial", L"arimo"},
    {L"arial narrow", L"liberation sans narrow"},
    {L"calibri", L"carlito"},
    {L"cambria", L"caladea"},
    {L"courier new", L"liberation mono"},
    {L"times new roman", L"liberation serif"},
};

// Smaller is nearer. Weight 0 leaves it open, which means regular.
auto distance(const FaceEntry& face, int weight, bool italic) {
    if (weight == 0) weight = 400;
    // Compared from left to right: width outweighs slant, and slant outweighs weight. For an
    // upright 700, an upright 400 gives (0, false, 300) and beats an italic 700 with (0, true, 0).
    // A condensed face that is also listed under its wide family's name loses to any face there of
    // normal width.
    return std::tuple(std::abs(face.width - FC_WIDTH_NORMAL), face.italic != italic, std::abs(face.weight - weight));
}
const FaceEntry* nearest(const std::vector<const FaceEntry*>& faces, int weight, bool italic) {
    const auto nearer = [&](auto* a, auto* b) { return distance(*a, weight, italic) < distance(*b, weight, italic); };
    // Of equally near faces the first wins, thus the one that comes first in the sorted entries.
    const auto best = std::min_element(faces.begin(), faces.end(), nearer);
    return best == faces.end() ? nullptr : *best;
}

// Fontconfig's own order for a language, or for the user's.
std::vector<const FaceEntry*> sorted(const std::string& language, int weight, bool italic) {
    FcConfig* const config = faceList().testsOwn.get();
    const Owned<FcPattern> wanted(hasMemory() ? FcPatternCreate() : nullptr, FcPatternDestroy);
    // Throwing, rather than returning an empty order, keeps linksFor from storing a failure as the
    // answer.
    if (!wanted) throw std::bad_alloc();
    if (!language.empty())
        // Without the second one, the user's language would count as well.
        for (const char* name : {language.c_str(), "und"})
            FcPatternAddString(wanted.get(), FC_LANG, reinterpret_cast<const FcChar8*>(name));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, FcWeightFromOpenType(weight ? weight : 400));
    FcPatternAddInteger(wanted.get(), FC_SLANT, italic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    FcConfigSubstitute(config, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    // FcFalse keeps also those fonts that add no new characters to the ones before them.
    const Owned<FcFontSet> found(FcFontSort(config, wanted.get(), FcFalse, nullptr, &result), FcFontSetDestroy);
    if (!found) throw std::bad_alloc();

    // Fontconfig answers with patterns of its own, so file and index lead back to our entries.
    // Fonts that were not listed, such as bitmaps, drop out.
    std::map<std::pair<std::string, int>, const FaceEntry*> places;
    for (const FaceEntry& face : faceList().entries) places[{face.file, face.index}] = &face;
    std::vector<const FaceEntry*> order;
    for (int i = 0; i < found->nfont; ++i) {
        const auto place = places.find({fileOf(found->fonts[i]), number(found->fonts[i], FC_INDEX, 0)});
        if (place != places.end()) order.push_back(place->second);
    }
    return order;
}
// The reference stays good while other styles are added, as a map doesn't move its elements. It
// ends when the links are cleared.
Links& linksFor(const std::string& language, int weight, bool italic) {
    auto& links = faceList().links;
    const std::tuple style(language, weight, italic);
    if (const auto known = links.find(style); known != links.end()) return known->second;
    std::vector<const FaceEntry*> order = sorted(language, weight, italic);
    // The substitute may come again further down, which costs no more than a second look.
    if (const FaceEntry* first = findFace(faceList().substitute, weight, italic)) order.insert(order.begin(), first);
    return links.emplace(style, Links{std::move(order), {}}).first->second;
}
}  // namespace

const FaceEntry* findFace(const CString& name, int weight, bool italic) {
    const auto& faces = faceList().byName;
    // Cut and lowered just as the keys of byName are, or long names would never match.
    const CString key = name.Left(kNameLength).MakeLower();
    auto found = faces.find(key);
    // Runs on only until something is found: "Arial" itself, then Liberation Sans, then Arimo.
    for (const auto& [missing, other] : kAsWide)
        if (found == faces.end() && key == missing) found = faces.find(other);
    return found == faces.end() ? nullptr : nearest(found->second, weight, italic);
}

const FaceEntry* substituteFace(const std::string& language, int weight, bool italic) {
    if (const FaceEntry* face = findFace(faceList().substitute, weight, italic)) return face;
    const auto& order = linksFor(language, weight, italic).order;
    return order.empty() ? nullptr : order.front();
}

bool FaceEntry::holds(UINT character) const { return FcCharSetHasChar(characters.get(), character) == FcTrue; }
Face* FaceEntry::open() const { return Face::open(file, index); }

const FaceEntry* linkedFace(UINT character, const std::string& language, int weight, bool italic) {
    if (!faceList().linking) return nullptr;
    Links& links = linksFor(language, weight, italic);
    if (const auto known = links.known.find(character); known != links.known.end()) return known->second;
    for (const FaceEntry* entry : links.order) {
        if (!entry->holds(character)) continue;
        Face* const face = entry->open();
        // Not remembered, so the next call tries the file again.
        if (!face) return entry;
        // A face can list a character and yet have an empty glyph for it; then the index is 0 and
        // the search goes on.
        if (face->glyphIndex(character)) return links.known[character] = entry;
    }
    // That no face has the character is remembered too, which spares the walk through all of them
    // next time.
    return links.known[character] = nullptr;
}

std::vector<const FaceEntry*> families() {
    std::vector<const FaceEntry*> result;
    for (const FaceEntry& face : faceList().entries)
        if (result.empty() || result.back()->name != face.name) result.push_back(findFace(face.name, 400, false));
    return result;
}

// Pointers to entries that were obtained before this call are invalid after it.
void test::use_fonts(const std::string& folder) {
    Owned<FcConfig>& config = faceList().testsOwn;
    config.reset(FcConfigCreate());
    for (const auto& file : std::filesystem::directory_iterator(folder))
        FcConfigAppFontAddFile(config.get(), reinterpret_cast<const FcChar8*>(file.path().c_str()));
    faceList().set(read(config.get()));
}
void test::set_substitute(const std::wstring& face) {
    faceList().substitute = face.c_str();
    // Each stored order begins with the old substitute, and the known answers may rest on it.
    faceList().links.clear();
}
// The links can stay, because linkedFace looks at this switch before it uses them.
void test::font_linking(bool on) { faceList().linking = on; }
}  // namespace platform
