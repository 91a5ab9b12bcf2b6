// Bytes from a font file. What lies beyond their end reads as 0, so that a damaged file leads nowhere.
#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

class Bytes {
public:
    Bytes(const void* data, std::size_t size) : data_(static_cast<const std::uint8_t*>(data)), size_(size) {}
    Bytes(const std::vector<std::uint8_t>& bytes) : Bytes(bytes.data(), bytes.size()) {}

    const std::uint8_t* data() const { return data_; }
    std::size_t size() const { return size_; }
    std::uint8_t operator[](std::size_t i) const { return i < size_ ? data_[i] : 0; }
    Bytes From(std::size_t i) const { return i < size_ ? Bytes(data_ + i, size_ - i) : Bytes(nullptr, 0); }

    // Little-endian in stroke fonts, big-endian in TrueType fonts.
    std::uint16_t Word(std::size_t i) const { return static_cast<std::uint16_t>((*this)[i] | (*this)[i + 1] << 8); }
    std::uint32_t DoubleWord(std::size_t i) const { return Word(i) | std::uint32_t{Word(i + 2)} << 16; }
    std::uint16_t BigWord(std::size_t i) const { return static_cast<std::uint16_t>((*this)[i] << 8 | (*this)[i + 1]); }
    std::uint32_t BigDoubleWord(std::size_t i) const { return std::uint32_t{BigWord(i)} << 16 | BigWord(i + 2); }

private:
    const std::uint8_t* data_;
    std::size_t size_;
};
