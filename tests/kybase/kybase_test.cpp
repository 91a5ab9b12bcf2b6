/*
 * Checks the base helpers: angle and rectangle arithmetic, log entries, runtime class lookup and
 * folder paths. The log test writes through Ky and reads the entries back from the platform's test
 * log. The class test depends on the objects in the namespace above it, which are constructed in
 * the order they are declared.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "kybase/KyBase.h"
#include "kybase/KyLog.h"
#include "kybase/KyObj.h"
#include "kybase/KyPath.h"
#include "platform/test.h"

using testing::ElementsAre;

TEST(KyBase, AnglesComeIntoOneTurn) {
    for (double k : {-3.0, -1.0, 0.0, 2.0}) {
        double angle = 1 + k * KyBase::k2PI;
        KyT::NormalizerAng(&angle);
        EXPECT_NEAR(angle, 1, 1e-14);
    }
    // Adding a turn to -1e-20 rounds to exactly 2 pi, which is already the next turn, so 0 is
    // expected for both.
    double tiny = -1e-20, full = KyBase::k2PI;
    KyT::NormalizerAng(&tiny, &full);
    EXPECT_EQ(tiny, 0);
    EXPECT_EQ(full, 0);
    KyT::NormalizerAng(nullptr, nullptr);
}

TEST(KyBase, RectanglesOverlapOnlyWithAnArea) {
    double x1 = -1, y1 = -1, x2 = -1, y2 = -1;
    bool flag = false;
    EXPECT_FALSE(KyT::RectIntersect(0, 0, 4, 4, 4, 0, 8, 4, x1, y1, x2, y2, flag));
    EXPECT_EQ(x1, -1);
    // Corners may come in any order: 0..4 by 0..4 and 2..8 by 1..3 share 2..4 by 1..3.
    EXPECT_TRUE(KyT::RectIntersect(4, 4, 0, 0, 8, 1, 2, 3, x1, y1, x2, y2, flag));
    EXPECT_THAT((std::array{x1, y1, x2, y2}), ElementsAre(2, 1, 4, 3));
}

TEST(KyLog, EntriesReachTheLog) {
    Ky::ErrObj().Set1(L"加载%s字型文件失败!", CString(L"txt.shx"));
    Ky::ErrObj().Out();
    // Without arguments the text is not treated as a format, so its %s stays.
    Ky::ErrObj().Out(L"other %s");
    Ky::BugObj().OutInfoBegin(L"File:%s,Line:%d", KyDebug::ProcFilePath("/src/draw/Draw.cpp"), 7);
    Ky::BugObj().OutInfoEndNoFormat(L" 100%d");
    EXPECT_THAT(platform::test::entries(platform::LogKind::userError),
                ElementsAre(L"加载txt.shx字型文件失败!", L"other %s"));
    EXPECT_THAT(platform::test::entries(platform::LogKind::debugEntry), ElementsAre(L"File:Draw.cpp,Line:7 100%d"));
}

namespace {
KyDynCreate base{"Base", 0, nullptr}, derived{"Derived", 0, nullptr}, other{"Other", 0, nullptr};
KY_CHILDCLASSINIT linkDerived(derived, base);  // before the parent is known
KY_CLASSINIT initDerived(derived), initBase(base), initOther(other);

struct Derived : KyObj {
    KyDynCreate* GetRuntimeClass() const override { return &derived; }
};
}  // namespace

TEST(KyObj, KnowsItsClasses) {
    const Derived object;
    // No link here names a parent for base, yet the search must still reach classKyObj.
    EXPECT_TRUE(object.IsKindOf(&derived) && object.IsKindOf(&base) && object.IsKindOf(&KyObj::classKyObj));
    EXPECT_FALSE(object.IsKindOf(&other) || object.IsKindOf(nullptr) || KyObj().IsKindOf(&base));
}

TEST(KyPath, FoldersEndWithoutSeparator) {
    namespace fs = std::filesystem;
    EXPECT_TRUE(fs::exists(fs::path(ToUtf8(Ky::GetDllPath())) / "libkykernel.so"));
    setenv("TMPDIR", "/tmp/", 1);
    EXPECT_EQ(Ky::GetTempPathW(), L"/tmp");
    // A TMPDIR that names no existing folder gives way to /tmp.
    setenv("TMPDIR", "/none", 1);
    EXPECT_EQ(Ky::GetTempPathW(), L"/tmp");
    EXPECT_EQ(KyT::AnalyzeFileName(L"C:\\a/b\\Txt.SHX"), L"Txt.SHX");
}
