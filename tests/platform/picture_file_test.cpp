// Pictures read from files: what is whole is read exactly, what is broken gives null.
#include "platform/picture_file.h"

#include <gtest/gtest.h>
#include <jpeglib.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <memory>
#include <random>

#include "platform/vector.h"
#include "tests/Picture.h"

namespace fs = std::filesystem;

namespace {
using Bytes = std::string;

// Gives the lowest byte first, so little(0x7C00, 2) is 00 7C. A negative size arrives as its two's
// complement, which is how a height of -2 gets into a header. At most 4 bytes may be asked for, as
// the shift must stay below 32.
Bytes little(std::uint32_t value, int bytes) {
    Bytes result;
    for (int i = 0; i < bytes; ++i) result += static_cast<char>(value >> 8 * i);
    return result;
}

// The cases fill this by position, so the order of the fields matters.
struct Bmp {
    int width, height, bits;
    std::uint32_t compression = 0;
    Bytes palette;  // or the masks
    Bytes pixels;
    Bytes file() const {
        // These fields add up to the 40 bytes announced in the first one. The 20 zeros include the
        // number of colours, although some cases store only three.
        const Bytes info = little(40, 4) + little(width, 4) + little(height, 4) + little(1, 2) + little(bits, 2) +
                           little(compression, 4) + Bytes(20, '\0') + palette;
        // The file header takes 14 bytes, so the pixels start at 14 plus the info header and
        // palette, which is 54 without a palette.
        return "BM" + Bytes(8, '\0') + little(14 + info.size(), 4) + info + pixels;
    }
};

struct PictureFile : testing::Test {
    // The process number keeps test programs that run at the same time from sharing a file.
    PictureFile() : path(fs::temp_directory_path() / ("picture-" + std::to_string(::getpid()))) {}
    ~PictureFile() override { fs::remove_all(path); }

    static platform::Pixels read(const Bytes& bytes) {
        return platform::readPicture({reinterpret_cast<const BYTE*>(bytes.data()), bytes.size()});
    }
    // As "rrggbb rrggbb/..." from the top, with "-" for a transparent pixel; empty for null.
    std::string show(const Bytes& bytes) {
        const platform::Pixels pixels = read(bytes);
        // The surface is only a view, so pixels has to stay alive while it is read.
        const platform::Surface s = platform::surfaceOf(pixels);
        std::string result;
        for (int y = 0; y < s.height; ++y)
            for (int x = 0; x < s.width; ++x) {
                char text[8];
                std::snprintf(text, sizeof text, "%06x", picture::pixel(s, x, y));
                // Only an alpha of 0 gives "-"; a partly transparent pixel still shows its colour.
                // The first pixel of all gets no separator.
                result += (x ? " " : y ? "/" : "") + std::string(s.row(y)[x] >> 24 ? text : "-");
            }
        return result;
    }

    Bytes onDisk() const {
        std::ifstream in(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    Bytes png(const platform::Surface& s) {
        EXPECT_TRUE(picture::savePng(s, path));
        return onDisk();
    }
    // Writes a picture of one grey into memory. The colour space must be set before
    // jpeg_set_defaults, which depends on it, and the progression after it, or the defaults would
    // undo it.
    static Bytes jpeg(int width, int height, BYTE grey, bool inSeveralScans = false) {
        jpeg_compress_struct out{};
        jpeg_error_mgr errors;
        out.err = jpeg_std_error(&errors);
        jpeg_create_compress(&out);
        unsigned char* memory = nullptr;
        unsigned long size = 0;
        jpeg_mem_dest(&out, &memory, &size);
        out.image_width = width, out.image_height = height;
        out.input_components = 1, out.in_color_space = JCS_GRAYSCALE;
        jpeg_set_defaults(&out);
        if (inSeveralScans) jpeg_simple_progression(&out);
        jpeg_start_compress(&out, TRUE);
        std::vector<JSAMPLE> row(width, grey);
        // Each call writes one row and moves next_scanline on, and the same row serves for the
        // whole picture.
        for (JSAMPROW rows = row.data(); out.next_scanline < out.image_height;) jpeg_write_scanlines(&out, &rows, 1);
        jpeg_finish_compress(&out);
        jpeg_destroy_compress(&out);
        // The library allocates the buffer and settles its address and size in
        // jpeg_finish_compress, so the copy is made after that and before the free.
        const Bytes result(reinterpret_cast<char*>(memory), size);
        std::free(memory);
        return result;
    }

    const fs::path path;
};
}  // namespace

TEST_F(PictureFile, ReadsEveryFormOfBmp) {
    // Colours 0, 1 and 2 of the palette cases. An indexed row holds their numbers, leftmost in the
    // highest bits: 0xA0 at 1 bit starts with 1, 0, 1, hence red, 112233, red.
    const Bytes colours = little(0x112233, 4) + little(0xFF0000, 4) + little(0x00FF00, 4);
    // Underscores mostly fill a row up to 4 bytes. Channels of fewer bits are stretched to 8: blue
    // 16 of 31 becomes 0x84, and green 32 of 63 becomes 0x82. In the run lengths the bottom row
    // comes first, and pixels that are jumped over or left out stay transparent. Literals with
    // zero bytes need their length, or they would end at the first zero.
    const struct {
        const char* what;
        Bmp file;
        const char* pixels;
    } cases[] = {
        {"24 bits, from the bottom up", {1, 2, 24, 0, "", "\x01\x02\x03_\x04\x05\x06_"}, "060504/030201"},
        {"from the top down", {1, -2, 24, 0, "", "\x01\x02\x03_\x04\x05\x06_"}, "030201/060504"},
        {"32 bits", {2, 1, 32, 0, "", "\x01\x02\x03_\x04\x05\x06_"}, "030201 060504"},
        {"32 bits with masks",
         {1, 1, 32, 3, little(0xFF, 4) + little(0xFF00, 4) + little(0xFF0000, 4), "\x01\x02\x03_"},
         "010203"},
        {"16 bits", {2, 1, 16, 0, "", little(0x7C00, 2) + little(0x0010, 2)}, "ff0000 000084"},
        {"16 bits with masks",
         {2, 1, 16, 3, little(0xF800, 4) + little(0x7E0, 4) + little(0x1F, 4), little(0xF800, 2) + little(0x400, 2)},
         "ff0000 008200"},
        {"8 bits", {3, 1, 8, 0, colours, Bytes("\x01\x00\x02_", 4)}, "ff0000 112233 00ff00"},
        {"4 bits", {3, 1, 4, 0, colours, Bytes("\x10\x20__", 4)}, "ff0000 112233 00ff00"},
        {"1 bit", {3, 1, 1, 0, colours, "\xA0___"}, "ff0000 112233 ff0000"},
        // two pixels of colour 1, end of line, one of colour 2, three pixels one by one, a jump, the end
        {"run lengths of 8 bits",
         {4, 3, 8, 1, colours,
          Bytes("\x02\x01\x00\x00\x01\x02\x00\x03\x01\x02\x01_\x00\x00\x00\x02\x03\x00\x01\x02\x00\x01", 22)},
         "- - - 00ff00/00ff00 ff0000 00ff00 ff0000/ff0000 ff0000 - -"},
        {"run lengths of 4 bits",
         {5, 1, 4, 2, colours, Bytes("\x02\x12\x00\x03\x21\x20\x00\x01", 8)},
         "ff0000 00ff00 00ff00 ff0000 00ff00"},
    };
    for (const auto& c : cases) EXPECT_EQ(show(c.file.file()), c.pixels) << c.what;
    // The oldest header: sizes of 16 bits, colours of 3 bytes.
    EXPECT_EQ(show("BM" + Bytes(8, '\0') + little(32, 4) + little(12, 4) + little(1, 2) + little(1, 2) + little(1, 2) +
                   little(1, 2) + "\x01\x02\x03\x04\x05\x06" + "\x80___"),
              "060504");
}

TEST_F(PictureFile, ReadsPngAndJpeg) {
    picture::Sheet sheet(3, 2, 0x102030);
    // One odd pixel in the last corner shows up swapped rows or columns.
    sheet.row(1)[2] = 0xFF8001;
    EXPECT_EQ(show(png(sheet)), "102030 102030 102030/102030 102030 ff8001");
    EXPECT_EQ(show(jpeg(2, 1, 0x80)), "808080 808080");

    // Half transparent: the colours are stored multiplied.
    png_image image{};
    image.version = PNG_IMAGE_VERSION, image.width = image.height = 1, image.format = PNG_FORMAT_RGBA;
    ASSERT_TRUE(png_image_write_to_file(&image, path.c_str(), 0, "\xFF\x80\x00\x80", 0, nullptr));
    // With alpha 0x80, red 0xFF becomes 0x80 and green 0x80 becomes 128 * 128 / 255, about 64 or
    // 0x40.
    EXPECT_EQ(*platform::surfaceOf(read(onDisk())).top, 0x80804000u);

    // 16 bits, as scanners write them: without a gamma.
    const std::uint16_t grey = 0x8080;
    image.format = PNG_FORMAT_LINEAR_Y;
    ASSERT_TRUE(png_image_write_to_file(&image, path.c_str(), 0, &grey, 0, nullptr));
    Bytes file = onDisk();
    // A chunk is length, type, data and checksum, here 4 bytes each. The search finds the type, so
    // the chunk begins 4 bytes earlier. Without it the grey must come out as its high byte, not
    // brightened as linear light.
    file.erase(file.find("gAMA") - 4, 16);
    EXPECT_EQ(show(file), "808080");
}

TEST_F(PictureFile, AHalvedPictureHasTheMeanOfFourPixels) {
    const platform::Pixels whole = platform::newPixels(3, 3);
    const DWORD clear = 0, white = 0xFFFFFFFF, red = 0xFFFF0000, faint = 0x04040201;
    const DWORD pixels[] = {white, red, clear, white, red, white, faint, faint, white};
    std::copy_n(pixels, 9, platform::surfaceOf(whole).top);
    // Three pixels a side give two, as the odd column and row still count. The top left is the
    // mean of two white and two red pixels, so green is 510 / 4, rounded up to 0x80. The top right
    // has only a clear and a white one to mix.
    const platform::Pixels half = platform::halved(whole);
    const platform::Surface s = platform::surfaceOf(half);
    ASSERT_EQ(s.width * 10 + s.height, 22);
    EXPECT_EQ(s.row(0)[0], 0xFFFF8080u);
    EXPECT_EQ(s.row(0)[1], 0x80808080u) << "half transparent";
    EXPECT_EQ(s.row(1)[0], faint);
    EXPECT_EQ(s.row(1)[1], white);
}

TEST_F(PictureFile, BrokenFilesGiveNullOrAPictureOfTheirSizeButNeverAFault) {
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(7);
    picture::Sheet noise(40, 40);
    // Noise hardly compresses, so the PNG stays long and most cuts fall into its pixel data.
    for (DWORD& pixel : noise.pixels) pixel = random() & 0xFFFFFF;
    const Bytes files[] = {png(noise), jpeg(40, 40, 0x80), Bmp{40, 40, 24, 0, "", Bytes(40 * 40 * 3, 'x')}.file(),
                           Bmp{40, 2, 8, 1, Bytes(1024, 'x'), Bytes("\x28\x01\x00\x00\x28\x02\x00\x01", 8)}.file()};
    for (const Bytes& file : files) {
        ASSERT_TRUE(read(file));
        const std::size_t step = file.size() / 50 + 1;
        // At least 13 bytes are cut off, because a PNG ends in a 12-byte chunk without pixels and
        // might be read whole without it.
        for (std::size_t size = 0; size + 12 < file.size(); size += step)
            EXPECT_FALSE(read(file.substr(0, size))) << file.substr(0, 2) << size;
        for (int i = 0; i < 300; ++i) {
            Bytes broken = file;
            // The changes stay within the first 200 bytes, where the headers are, or within the
            // file if it is shorter.
            for (int k = 0; k < 3; ++k)
                broken[random() % std::min<std::size_t>(broken.size(), 200)] = static_cast<char>(random());
            // Either result is accepted here; the call only has to return.
            read(broken);
        }
    }
}

// A few bytes may claim any size, and the scans of such a file are unpacked before its first row can be read.
TEST_F(PictureFile, HugeOnesAreRefusedByTheirHeader) {
    // At 4 bytes a pixel this is 2,147,418,112 bytes, just under 2^31, and one more row goes over
    // it. A side of 32768 is refused whatever the other one is.
    EXPECT_TRUE(platform::isPictureSize(32767, 16384));
    EXPECT_FALSE(platform::isPictureSize(32767, 16385)) << "more than 2 GB";
    EXPECT_FALSE(platform::isPictureSize(32768, 1));
    Bytes file = jpeg(16, 16, 0x80, true);
    // The marker takes 2 bytes, the segment length 2 and the precision 1; then come height and
    // width with 2 bytes each.
    const std::size_t size = file.find("\xFF\xC2") + 5;
    ASSERT_TRUE(read(file));
    file.replace(size, 4, "\x7D\x00\x7D\x00", 4);  // 32,000 x 32,000
    const std::clock_t start = std::clock();
    EXPECT_FALSE(read(file));
    // This is processor time, so a tenth of a second leaves no room for unpacking the scans first.
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 10);
}

TEST_F(PictureFile, AnImageIsNullWithoutAReadableFile) {
    using Gdiplus::Image;
    const std::wstring name = path.wstring();
    EXPECT_FALSE(Image::FromFile(name.c_str()));
    EXPECT_FALSE(Image::FromFile(L"/tmp"));
    EXPECT_FALSE(Image::FromFile(L""));
    // The temporary stream is closed at the end of the statement, so the file is complete when the
    // next line opens it. Its header claims 2^30 pixels a side, with one byte of data.
    std::ofstream(path) << Bmp{1 << 30, 1 << 30, 24, 0, "", "x"}.file();
    EXPECT_FALSE(Image::FromFile(name.c_str()));
    std::ofstream(path, std::ios::binary) << jpeg(7, 5, 0);
    // The caller owns the image that FromFile returns.
    const std::unique_ptr<Image> image(Image::FromFile(name.c_str()));
    ASSERT_TRUE(image);
    EXPECT_EQ(image->GetWidth(), 7u);
    EXPECT_EQ(image->GetHeight(), 5u);
}
