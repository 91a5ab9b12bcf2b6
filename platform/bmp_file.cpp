// The BMP reader: 1 to 32 bits a pixel, with palettes, channel masks and run lengths, in either order of rows.
#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>

#include "platform/picture_file.h"

namespace platform {
namespace {
constexpr DWORD kOpaque = 0xFF000000;
enum Compression : DWORD { none = 0, runs8 = 1, runs4 = 2, masks = 3 };

class BmpFile {
public:
    explicit BmpFile(std::span<const BYTE> file) : file_(file) {}

    Pixels read() {
        const DWORD headerSize = number(14, 4);
        const bool small = headerSize == 12;  // the oldest form
        if (!small && headerSize < 40) return nullptr;
        width_ = static_cast<int>(number(18, small ? 2 : 4));
        const int height = static_cast<int>(number(small ? 20 : 22, small ? 2 : 4));
        bits_ = static_cast<int>(number(small ? 24 : 28, 2));
        const DWORD compression = small ? DWORD{none} : number(30, 4);
        data_ = number(10, 4);

        pixels_ = newPixels(width_, std::abs(static_cast<long long>(height)));
        surface_ = surfaceOf(pixels_);
        if (!pixels_) return nullptr;
        // Stored from the bottom up, unless the height is negative.
        if (height > 0) surface_.top = surface_.row(surface_.height - 1), surface_.stride = -surface_.stride;

        readPalette(14 + headerSize, small ? 3 : 4, small ? 0 : number(46, 4));
        const bool runs = (compression == runs8 && bits_ == 8) || (compression == runs4 && bits_ == 4);
        if (!runs && compression != none && compression != masks) return nullptr;
        return (runs ? readRuns() : readRows(compression == masks)) ? pixels_ : nullptr;
    }

private:
    struct Channel {
        DWORD mask;
        DWORD of(DWORD value) const {  // spread over 0 to 255
            const DWORD most = mask ? mask >> std::countr_zero(mask) : 1;
            const std::uint64_t v = mask ? (value & mask) >> std::countr_zero(mask) : 0;
            return static_cast<DWORD>((v * 255 + most / 2) / most);
        }
    };

    // Little-endian; what lies beyond the end of the file is 0.
    DWORD number(std::size_t at, int bytes) const {
        DWORD value = 0;
        for (int i = 0; i < bytes && at + i < file_.size(); ++i) value |= DWORD{file_[at + i]} << 8 * i;
        return value;
    }

    void readPalette(std::size_t at, int entrySize, DWORD used) {
        palette_.fill(kOpaque);
        if (bits_ > 8) return;
        const DWORD most = 1u << bits_;
        for (DWORD i = 0; i < (used ? std::min(used, most) : most); ++i)
            palette_[i] = kOpaque | number(at + i * entrySize, 3);
    }

    bool readRows(bool masked) {
        constexpr std::array known{1, 4, 8, 16, 24, 32};
        if (std::find(known.begin(), known.end(), bits_) == known.end()) return false;
        const std::size_t row = (std::size_t(width_) * bits_ + 31) / 32 * 4,
                          last = (std::size_t(width_) * bits_ + 7) / 8;
        if (data_ + row * (surface_.height - 1) + last > file_.size()) return false;

        std::array<Channel, 3> channels{{{0xFF0000}, {0xFF00}, {0xFF}}};
        if (bits_ == 16) channels = {{{0x7C00}, {0x3E0}, {0x1F}}};
        if (masked)
            for (int i = 0; i < 3; ++i) channels[i].mask = number(54 + 4 * i, 4);
        const bool plain = !masked && bits_ >= 24;

        for (int y = 0; y < surface_.height; ++y)
            for (int x = 0; x < width_; ++x) {
                const std::size_t at = data_ + row * y;
                DWORD& pixel = surface_.row(y)[x];
                if (bits_ <= 8) {
                    const int place = x * bits_;
                    pixel = palette_[file_[at + place / 8] >> (8 - bits_ - place % 8) & ((1 << bits_) - 1)];
                } else {
                    const DWORD value = number(at + std::size_t(x) * bits_ / 8, bits_ / 8);
                    pixel = kOpaque |
                            (plain ? value & 0xFFFFFF
                                   : channels[0].of(value) << 16 | channels[1].of(value) << 8 | channels[2].of(value));
                }
            }
        return true;
    }

    // Pairs of a count and an index, or of 0 and a command. Pixels that no run reaches stay transparent.
    bool readRuns() {
        int x = 0, y = 0;
        const auto put = [&](int index) {
            if (x < width_) surface_.row(y)[x++] = palette_[index];
        };
        const auto part = [&](int byte, int i) { return bits_ == 8 ? byte : i % 2 ? byte & 15 : byte >> 4; };
        for (std::size_t at = data_; at + 1 < file_.size() && y < surface_.height;) {
            const int count = file_[at], value = file_[at + 1];
            at += 2;
            if (count > 0) {
                for (int i = 0; i < count; ++i) put(part(value, i));
            } else if (value == 0) {
                x = 0, ++y;
            } else if (value == 1) {
                return true;
            } else if (value == 2) {
                x = std::min(width_, x + static_cast<int>(number(at, 1)));
                y += static_cast<int>(number(at + 1, 1));
                at += 2;
            } else {
                for (int i = 0; i < value; ++i) put(part(static_cast<int>(number(at + i * bits_ / 8, 1)), i));
                at += (value * bits_ + 15) / 16 * 2;
            }
        }
        return y >= surface_.height;
    }

    std::span<const BYTE> file_;
    std::size_t data_ = 0;
    int width_ = 0, bits_ = 0;
    std::array<DWORD, 256> palette_;
    Pixels pixels_;
    Surface surface_;  // in the file's order of rows
};
}  // namespace

Pixels readBmp(std::span<const BYTE> file) { return BmpFile(file).read(); }
}  // namespace platform
