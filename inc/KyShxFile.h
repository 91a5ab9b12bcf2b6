// One opened stroke-font file: a shape file, a unifont, a big font for double-byte characters, or "ltypeshp.shx" with
// the shapes of line types. KyShxFilesManage owns the files; their addresses are the font ids of drawing text.
#pragma once
#include <cstdint>
#include <map>
#include <optional>

#include "kyge/KtGeMatrix2d.h"
#include "platform/file.h"

class KyShxFile {
public:
    enum ShxFileFormat : std::uint32_t { kShapeFile, kUnifontFile, kBigfontFile, kLtypeShpFile, kNotShxFile };
    enum ShxFileLanguage : std::uint32_t { kSingleByte, kDoubleByte };
    enum ShxFileVersion : std::uint32_t { kShapes10, kShapes11, kUnifont10, kBigfont10, kLtypeShp };

    static constexpr unsigned kStuShxIndexLen = 8;
    static constexpr int kInvalidData = 99999;
    static constexpr int kShortLen = 2;
    static constexpr int kENGLISHUPLIMIT = 256;
    static constexpr double kBIGFONTRevisoryWidth = 0.08;

    // Where a shape's definition lies in the file: its name, a 0 byte, its program.
    struct stuShxIndex {
        std::uint16_t code;
        std::uint16_t length;
        std::uint32_t offset;
    };
    // One stroke of a glyph. An arc has its two end points and runs counter-clockwise; its angles are radians.
    struct stuShxPline {
        std::uint32_t isDouble = 1;  // 0: the arrays hold 4-byte elements; the library makes none of these
        std::uint32_t count = 0;     // at most kMaxPoints
        stuShxPline* next = nullptr;
        double* x = nullptr;
        double* y = nullptr;
        bool isArc = false;
        double centerX = 0, centerY = 0, radius = 1, startAngle = 0, endAngle = 1;
    };
    static constexpr std::uint32_t kMaxPoints = 800;
    struct stuShxData {
        double width, height;  // the advance, and the height that a text's height stands for
        double realWidth;      // how far the drawn points reach
        stuShxPline* pline;    // the last drawn stroke first
    };

    KyShxFile() = default;
    KyShxFile(const KyShxFile&) = delete;
    KyShxFile& operator=(const KyShxFile&) = delete;
    virtual ~KyShxFile();

    // False, and the object is empty, for a file that is missing, isn't a font or has no shape.
    bool Open(const CString& path);
    void Close();

    // The glyph of a code, kept until Close. Null when the font lacks it or it can't be read now, and then the outputs
    // stay as they are, or when it has no stroke.
    const stuShxPline* Get(unsigned short code, double& width, double& height, double& realWidth);
    // Runs one definition of entry.length bytes and puts its strokes in front of chain. It starts at (*x, *y) when
    // keepStart is set, else at the origin; x and y receive where it ends. minX and maxX widen by what is drawn. Each
    // pair may be null. False when strokes are missing for want of memory, or because the file couldn't be read.
    bool RealGenShape(unsigned char* definition, const stuShxIndex& entry, double& width, bool keepStart, double scale,
                      ShxFileFormat format, stuShxPline*& chain, double& realWidth, double* x, double* y, double* minX,
                      double* maxX);
    static void FrreShxData(const stuShxData& data);

    // False and code 0 for an unknown name. Case doesn't matter.
    bool GetQwmFormSymbolName(CString name, unsigned short& code) const;
    // What a code of the line-type text font does to the characters after it; for others the identity.
    KtGeMatrix2d GetMat(unsigned short code) const;

    ShxFileFormat GetShxFileFormat() const { return m_format; }
    ShxFileVersion GetShxFileVersion() const { return m_version; }
    double GetAscend() const { return m_dAscend; }
    double GetDescend() const { return m_dDescend; }
    double GetSpaceWidth() const { return m_dSpaceWidth; }
    CString GetFileName() const { return m_strFileName; }  // lower case, with extension, without folder

    // What kind of font an open file is.
    static bool GetFormatLanguage(CFile& file, ShxFileFormat& format, ShxFileLanguage& language,
                                  ShxFileVersion& version, double& ascent, double& descent);

private:
    std::optional<std::size_t> readDefinition(unsigned short code, std::uint8_t* buffer, std::size_t size);
    void addLinetypeTextCodes();
    void takeBlank();

    std::vector<stuShxIndex> m_index;  // by code
    std::map<unsigned short, stuShxData> m_mapData;
    std::map<unsigned short, KtGeMatrix2d> m_mapMat;
    CFile m_file;
    ShxFileFormat m_format = kShapeFile;
    ShxFileVersion m_version = kShapes10;
    double m_dAscend = 1;
    double m_dDescend = 1;
    double m_dWidth = -1;  // of every glyph; -1: each has its own
    double m_dSpaceWidth = 0.5;
    std::map<CString, unsigned short> m_mapSymbolName;
    CString m_strFileName;
};
