// The faces that exist on this machine, as fontconfig knows them, and which one serves for a name or a character.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/text.h"

struct _FcCharSet;

namespace platform {
class Face;

// One face of a font file. Names are cut to 31 characters, as in font records.
struct FaceEntry {
    std::string file;
    int index;     // within the file
    CString name;  // of a family of up to four faces: regular, bold, italic and both
    CString fullName, style;
    int width;   // 100 = normal
    int weight;  // 400 = regular, 700 = bold
    bool italic;
    bool trueType;  // quadratic outlines
    std::shared_ptr<const _FcCharSet> characters;

    bool holds(UINT character) const;  // by its own account: the shape may be empty
    Face* open() const;                // null when it can't be read
};

// The family's face that comes nearest in weight and slant, whatever the name's case. Where no family has the name, one
// whose letters are as wide serves for some; else null.
const FaceEntry* findFace(const CString& name, int weight, bool italic);
// Serves for names that no family has. Null only when there are no faces at all. The language, as in "zh-cn", decides
// whose forms ideographs take; without one it is the user's own.
const FaceEntry* substituteFace(const std::string& language, int weight, bool italic);
// One that has a shape for the character, or can't be read now: the substitute, or the first one in fontconfig's order.
// Null when there is none, or when linking is off.
const FaceEntry* linkedFace(UINT character, const std::string& language, int weight, bool italic);
// The most regular face of each family, sorted by name.
std::vector<const FaceEntry*> families();
}  // namespace platform
