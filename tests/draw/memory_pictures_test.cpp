/*
 * Checks bitmaps held in memory by the pixels they end up with: their first background, copies
 * between them, lending the bitmap to another device context, clipping, and drawing after the
 * bitmap could not be made. Data() counts rows from the bottom up, while picture() and column()
 * count from the top, so expected values depend on which one a test reads.
 */
#include <gmock/gmock.h>

#include "inc/KyDisplayDC.h"
#include "platform/test.h"
#include "tests/Picture.h"

namespace {
using platform::test::picture;
using platform::test::Resource;

KyDIBSectionDC section(int w, int h, COLORREF background = 0, COLORREF gradient = 0, int mode = 0) {
    return KyDIBSectionDC(CRect(0, 0, w, h), nullptr, background, gradient, mode);
}
// From the top row down, as 0xRRGGBB.
std::vector<DWORD> column(const CDC& dc) {
    // Reads just the last column, so changes further left have to be checked by pixel().
    const platform::Surface s = picture(dc.GetSafeHdc());
    std::vector<DWORD> out;
    for (int y = 0; y < s.height; ++y) out.push_back(picture::pixel(s, s.width - 1, y));
    return out;
}

TEST(MemoryPictures, BeginWithTheirBackground) {
    EXPECT_EQ(section(2, 2, 0xFFFFFF).Data()[3].value, 0xFFFFFFFFu);
    EXPECT_EQ(section(2, 2, RGB(1, 2, 3)).Data()[3].value, 0x010203u);
    EXPECT_EQ(section(2, 2).Data()[3].value, 0u);
    EXPECT_EQ(section(2, 2, RGB(1, 2, 3), RGB(1, 2, 3), 1).Data()[3].value, 0x010203u);
    for (const int mode : {1, 2}) {  // both upward; the last of 64 bands falls short of the second colour
        // With 128 rows each of the 64 bands is 2 rows high. Row 125 is in the second band: red 64
        // / 64 = 1 and blue 255 * 63 / 64 = 251, so 0x0100FB.
        const auto rows = column(section(3, 128, RGB(0, 0, 255), RGB(64, 0, 0), mode));
        EXPECT_EQ(rows[127], 0x0000FFu);
        EXPECT_EQ(rows[126], 0x0000FFu);
        EXPECT_EQ(rows[125], 0x0100FBu);
        EXPECT_EQ(rows[0], 0x3F0003u);
    }
    // With fewer rows than bands, a row shows the last band that falls on it: from the top 63, 42
    // and 21, the red values here.
    EXPECT_THAT(column(section(1, 3, RGB(0, 0, 0), RGB(64, 0, 0), 1)),
                testing::ElementsAre(0x3F0000, 0x2A0000, 0x150000));
}

TEST(MemoryPictures, CopyThemselvesWholeAndInParts) {
    KyDIBSectionDC from = section(4, 3);
    for (int i = 0; i < 12; ++i) from.Data()[i].value = i + 1u;  // the top row: 9 to 12
    // The rectangle begins at (5, 5), yet the pictures match from (0, 0) on: only its size
    // matters.
    KyBmpDC to(CRect(5, 5, 9, 8), &from);
    from.CopyToDc(to);
    EXPECT_TRUE(picture::same(picture(from.GetSafeHdc()), picture(to.GetSafeHdc())));
    const KyBmpDC copy(to);
    to.FillSolidColor(0);
    EXPECT_EQ(picture::painted(picture(to.GetSafeHdc())), 0);
    // Puts the source's top left 2 by 2 pixels at (2, 1), so the last column gets 10 and 6 below
    // an untouched 0.
    copy.CopyToDc(2, 1, 2, 2, 0, 0, to);
    EXPECT_THAT(column(to), testing::ElementsAre(0, 10, 6));
    copy.CopyToDc(1, 1, to);
    EXPECT_THAT(column(to), testing::ElementsAre(0, 10, 6)) << "beyond the source nothing changes";
    EXPECT_EQ(picture::pixel(picture(to.GetSafeHdc()), 0, 0), 6u);

    // Sends the copies down the path for palette devices; the live count shows that no palette is
    // left behind.
    from.SetDeviceCaps(RASTERCAPS, RC_PALETTE);
    const long long palettes = platform::test::live(Resource::palette);
    copy.CopyToDc(from);
    section(4, 3).CopyToDc(from);
    EXPECT_EQ(platform::test::live(Resource::palette), palettes);
    EXPECT_EQ(picture::painted(picture(from.GetSafeHdc())), 0);
}

TEST(MemoryPictures, LendTheirBitmap) {
    KyBmpDC picture(CRect(0, 0, 4, 3), std::make_unique<CDC>().get());
    picture.DrawLine(0, 1, 4, 1, Ky::stuPixel(0xFF0000), 1);
    // GDI lets a bitmap be selected into one device context at a time, so it must be released
    // before other can take it. The second call must do no harm.
    picture.SelectOldBitmap();
    picture.SelectOldBitmap();
    CDC other;
    other.CreateCompatibleDC(nullptr);
    EXPECT_TRUE(other.SelectObject(picture.GetBitmap()));
    EXPECT_THAT(column(other), testing::ElementsAre(0, 0xFF0000, 0));
}

TEST(MemoryPictures, ClipToTheirLastColumnAndRow) {
    const KyDIBSectionDC picture = section(5, 9);
    double x1 = -10, y1 = 5, x2 = 10, y2 = 5;
    EXPECT_TRUE(picture.ClipLineSeg(x1, y1, x2, y2));
    EXPECT_EQ(std::make_pair(x1, x2), std::make_pair(0.0, 4.0));
    std::vector<KtGePoint2d> area{{-1, -1}, {20, -1}, {20, 20}, {-1, 20}};
    EXPECT_TRUE(picture.RegionClip(area));
    for (const KtGePoint2d& p : area) EXPECT_TRUE(p.x <= 4 && p.y <= 8);
    // Both ends now lie left of column 0, so no part of the line remains.
    x1 = x2 = -1;
    EXPECT_FALSE(picture.ClipLineSeg(x1, y1, x2, y2));
}

TEST(MemoryPictures, ThatCantBeMadeTakeNothing) {
    platform::test::expect({L"section_"});
    // Makes the bitmap fail, so the calls below run on a picture of width 0 and must do nothing.
    platform::test::fail(Resource::bitmap);
    KyDIBSectionDC none = section(40, 30, 0xFFFFFF, 0xFF, 1);
    EXPECT_EQ(none.Width(), 0);
    const Ky::stuPixel white(0xFFFFFF);
    none.SetPixel(0, 0, white);
    none.FastDrawLineEx(0, 0, 9, 9, white);
    none.FastDrawXorLineEx(-5, 0, 9, 9, white);
    none.FastRectFill(0, 0, 9, 9, white);
    none.FastDrawCircle(3, 3, 2, white);
    none.DrawLineExShowWidth(0, 0, 9, 9, white, 3);
    KyBmpDC to(CRect(0, 0, 4, 3), &none);
    none.CopyToDc(to);
    EXPECT_EQ(picture::painted(picture(to.GetSafeHdc())), 0);
}
}  // namespace
