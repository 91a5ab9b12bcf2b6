#include "platform/face_list.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <tuple>

#include "platform/test.h"

namespace platform {
namespace {
constexpr int kNameLength = 31;

struct FaceList {
    std::vector<FaceEntry> entries;                           // sorted by name
    std::map<CString, std::vector<const FaceEntry*>> byName;  // in lower case; translated names too
    CString substitute = L"DejaVu Sans";
    bool linking = true;
};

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
    return {.file = reinterpret_cast<const char*>(file),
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

// The outlines that a configuration knows. A variable font appears by its named instances.
void read(FcConfig* config, FaceList& list) {
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddBool(wanted, FC_OUTLINE, FcTrue);
    FcPatternAddBool(wanted, FC_VARIABLE, FcFalse);
    FcObjectSet* properties = FcObjectSetBuild(FC_FILE, FC_INDEX, FC_FAMILY, FC_FAMILYLANG, FC_FULLNAME, FC_STYLE,
                                               FC_WIDTH, FC_WEIGHT, FC_SLANT, FC_FONTFORMAT, FC_CHARSET, nullptr);
    FcFontSet* found = FcFontList(config, wanted, properties);

    std::vector<std::pair<FaceEntry, FcPattern*>> faces;
    for (int i = 0; i < found->nfont; ++i) faces.emplace_back(entry(found->fonts[i]), found->fonts[i]);
    std::sort(faces.begin(), faces.end(), [](const auto& a, const auto& b) {
        return std::tie(a.first.name, a.first.file, a.first.index) <
               std::tie(b.first.name, b.first.file, b.first.index);
    });
    list.byName.clear();
    list.entries.clear();
    list.entries.reserve(faces.size());
    for (auto& [face, pattern] : faces) {
        list.entries.push_back(std::move(face));
        for (int i = 0; !text(pattern, FC_FAMILY, i).IsEmpty(); ++i)
            list.byName[text(pattern, FC_FAMILY, i).MakeLower()].push_back(&list.entries.back());
    }
    FcFontSetDestroy(found);
    FcObjectSetDestroy(properties);
    FcPatternDestroy(wanted);
}

FaceList& faceList() {
    static FaceList& list = *[] {
        auto* made = new FaceList;
        read(nullptr, *made);
        return made;
    }();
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

const FaceEntry* linkedFace(wchar_t character, int weight, bool italic) {
    if (!faceList().linking) return nullptr;
    const auto holds = [&](const FaceEntry& face) {
        return FcCharSetHasChar(face.characters.get(), static_cast<FcChar32>(character)) == FcTrue;
    };
    const FaceEntry* substitute = substituteFace(weight, italic);
    return substitute && holds(*substitute) ? substitute : nearest(facesThat(holds), weight, italic);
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
    read(config, faceList());
    FcConfigDestroy(config);
}
void test::set_substitute(const std::wstring& face) { faceList().substitute = face.c_str(); }
void test::font_linking(bool on) { faceList().linking = on; }
}  // namespace platform
