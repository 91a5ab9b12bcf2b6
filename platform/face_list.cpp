#include "platform/face_list.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <tuple>

#include "platform/retry.h"
#include "platform/test.h"

namespace platform {
namespace {
constexpr int kNameLength = 31;

struct Faces {
    std::vector<FaceEntry> entries;                           // sorted by name
    std::map<CString, std::vector<const FaceEntry*>> byName;  // in lower case; translated names too
};
struct FaceList : Faces {
    std::map<std::tuple<UINT, int, bool>, const FaceEntry*> linked;  // what linkedFace answered
    CString substitute = L"DejaVu Sans";
    bool linking = true;
    bool isSystems = true, wasRead = false;  // a test gives its own
    Retry retry;

    void set(Faces faces) {
        linked.clear();
        static_cast<Faces&>(*this) = std::move(faces);
    }
};

template <class Object>
using Owned = std::unique_ptr<Object, void (*)(Object*)>;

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
    CString name = text(pattern, FC_FAMILY, 0);
    for (int i = 1; text(pattern, FC_FAMILYLANG, i) == L"en"; ++i) name = text(pattern, FC_FAMILY, i);
    return name;
}

FaceEntry entry(FcPattern* pattern) {
    FcChar8* file = nullptr;
    FcPatternGetString(pattern, FC_FILE, 0, &file);
    FcCharSet* characters = nullptr;
    FcPatternGetCharSet(pattern, FC_CHARSET, 0, &characters);
    return {.file = file ? reinterpret_cast<const char*>(file) : "",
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

    std::vector<std::pair<FaceEntry, FcPattern*>> sorted;
    for (int i = 0; i < found->nfont; ++i) sorted.emplace_back(entry(found->fonts[i]), found->fonts[i]);
    std::sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) {
        return std::tie(a.first.name, a.first.file, a.first.index) <
               std::tie(b.first.name, b.first.file, b.first.index);
    });
    faces.entries.reserve(sorted.size());
    for (auto& [face, pattern] : sorted) {
        faces.entries.push_back(std::move(face));
        for (int i = 0; !text(pattern, FC_FAMILY, i).IsEmpty(); ++i)
            faces.byName[text(pattern, FC_FAMILY, i).MakeLower()].push_back(&faces.entries.back());
    }
    return faces;
}

// Fontconfig faults when it starts without memory.
bool hasMemory() {
    constexpr std::size_t kPlenty = 16 << 20;
    void* const memory = GlobalAlloc(GHND, kPlenty);
    GlobalFree(memory);
    return memory != nullptr;
}

// Without file handles fontconfig finds nothing, and keeps that until it starts again.
FaceList& faceList() {
    static FaceList& list = *new FaceList;
    if (list.isSystems && list.entries.empty() && list.retry.isDue() && hasMemory()) {
        if (std::exchange(list.wasRead, true)) FcInitReinitialize();
        list.set(read(nullptr));
    }
    return list;
}

// Smaller is nearer. Weight 0 leaves it open, which means regular.
auto distance(const FaceEntry& face, int weight, bool italic) {
    if (weight == 0) weight = 400;
    return std::tuple(std::abs(face.width - FC_WIDTH_NORMAL), face.italic != italic, std::abs(face.weight - weight));
}
const FaceEntry* nearest(const std::vector<const FaceEntry*>& faces, int weight, bool italic) {
    const auto nearer = [&](auto* a, auto* b) { return distance(*a, weight, italic) < distance(*b, weight, italic); };
    const auto best = std::min_element(faces.begin(), faces.end(), nearer);
    return best == faces.end() ? nullptr : *best;
}
template <class Condition>
std::vector<const FaceEntry*> facesThat(Condition condition) {
    std::vector<const FaceEntry*> faces;
    for (const FaceEntry& face : faceList().entries)
        if (condition(face)) faces.push_back(&face);
    return faces;
}
}  // namespace

const FaceEntry* findFace(const CString& name, int weight, bool italic) {
    const auto found = faceList().byName.find(name.Left(kNameLength).MakeLower());
    return found == faceList().byName.end() ? nullptr : nearest(found->second, weight, italic);
}

const FaceEntry* substituteFace(int weight, bool italic) {
    const FaceEntry* face = findFace(faceList().substitute, weight, italic);
    return face ? face : nearest(facesThat([](auto&) { return true; }), weight, italic);
}

bool FaceEntry::holds(UINT character) const { return FcCharSetHasChar(characters.get(), character) == FcTrue; }

const FaceEntry* linkedFace(UINT character, int weight, bool italic) {
    FaceList& list = faceList();
    if (!list.linking) return nullptr;
    const auto [known, isNew] = list.linked.try_emplace({character, weight, italic}, nullptr);
    if (isNew) {
        const FaceEntry* substitute = substituteFace(weight, italic);
        known->second =
            substitute && substitute->holds(character)
                ? substitute
                : nearest(facesThat([&](const FaceEntry& face) { return face.holds(character); }), weight, italic);
    }
    return known->second;
}

std::vector<const FaceEntry*> families() {
    std::vector<const FaceEntry*> result;
    for (const FaceEntry& face : faceList().entries)
        if (result.empty() || result.back()->name != face.name) result.push_back(findFace(face.name, 400, false));
    return result;
}

void test::use_fonts(const std::string& folder) {
    FcConfig* config = FcConfigCreate();
    for (const auto& file : std::filesystem::directory_iterator(folder))
        FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(file.path().c_str()));
    faceList().isSystems = false;
    faceList().set(read(config));
    FcConfigDestroy(config);
}
void test::set_substitute(const std::wstring& face) {
    faceList().substitute = face.c_str();
    faceList().linked.clear();
}
void test::font_linking(bool on) { faceList().linking = on; }
}  // namespace platform
