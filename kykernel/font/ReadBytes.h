// Reading parts of a font file.
#pragma once
#include "platform/bytes.h"
#include "platform/file.h"

// How many bytes the file has there, at most size. An I/O error counts as the file's end.
inline std::size_t readBytes(CFile& file, std::uint32_t offset, void* buffer, std::size_t size) {
    try {
        file.Seek(offset, CFile::begin);
        return file.Read(buffer, static_cast<UINT>(size));
    } catch (CFileException* error) {
        error->Delete();
        return 0;
    }
}
inline std::vector<std::uint8_t> readBytes(CFile& file, std::uint32_t offset, std::size_t size) {
    std::vector<std::uint8_t> bytes(size);
    bytes.resize(readBytes(file, offset, bytes.data(), size));
    return bytes;
}
