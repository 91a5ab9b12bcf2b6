// What a stroke-font file says of itself: its kind, how high its letters are, and where each shape lies.
#pragma once
#include "inc/KyShxFile.h"

struct ShxHeader {
    KyShxFile::ShxFileFormat format;
    KyShxFile::ShxFileLanguage language;
    KyShxFile::ShxFileVersion version;
    double ascent, descent;
};
using ShxIndex = std::vector<KyShxFile::stuShxIndex>;  // by code
using ShxNames = std::map<CString, unsigned short>;    // in upper case

// False for a file that is no font.
bool readShxHeader(CFile& file, ShxHeader& header);
// Fills both; only shape files have names. False when the index is cut short or holds nothing.
bool readShxIndex(CFile& file, KyShxFile::ShxFileFormat format, ShxIndex& index, ShxNames& names);
