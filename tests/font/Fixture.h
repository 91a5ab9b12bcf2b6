// For the font tests: a folder of its own as the SHX folder, and a glyph's strokes as text.
#pragma once
#include <gmock/gmock.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "fonts/ShxWriter.h"
#include "inc/KernelSettings.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyPath.h"

using namespace std::string_literals;
namespace fs = std::filesystem;
using Shx = KyShxFile;

struct ShxFolder : testing::Test {
    const fs::path folder = fs::temp_directory_path() / ("kyfont" + std::to_string(getpid()));

    ShxFolder() {
        fs::create_directories(folder);
        Ky::SetShxFileDir(Path(""));
        KyShxFilesManage::kDefTxtShx = L"txt.shx";
        KyShxFilesManage::kDefBigTxtShx = L"hztxt.shx";
    }
    ~ShxFolder() override { fs::remove_all(folder); }

    CString Path(const fs::path& name) const { return FromUtf8((folder / name).c_str()); }
    void Write(const fs::path& name, const std::string& bytes) const {
        fs::create_directories((folder / name).parent_path());
        fs::remove(folder / name);  // writing over a file waits for the disk
        std::ofstream(folder / name, std::ios::binary) << bytes;
    }
    // The fonts that the library comes with.
    void InstallFonts() const {
        for (const char* name : {"txt.shx", "hztxt.shx", "ltypeshp.shx"})
            fs::copy_file(ToUtf8(Ky::GetDllPath()) + "/Shx/" + name, folder / name);
    }
};

// The strokes in the order in which they were drawn: "(0,0)(0,2)", an arc with its "centre radius from..to" in degrees.
inline std::string Strokes(const Shx::stuShxPline* chain) {
    const auto round = [](double v) { return std::round(v * 1e6) / 1e6 + 0.0; };
    std::string all;
    for (; chain; chain = chain->next) {
        std::ostringstream stroke;
        for (unsigned i = 0; i < chain->count; ++i)
            stroke << '(' << round(chain->x[i]) << ',' << round(chain->y[i]) << ')';
        if (chain->isArc)
            stroke << " arc (" << round(chain->centerX) << ',' << round(chain->centerY) << ") " << round(chain->radius)
                   << ' ' << round(chain->startAngle * 180 / M_PI) << ".." << round(chain->endAngle * 180 / M_PI);
        all = stroke.str() + (all.empty() ? "" : " | ") + all;
    }
    return all;
}
