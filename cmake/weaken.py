"""Makes every undefined symbol of a shared library weak: the library then loads while parts of it are still missing."""
import struct
import sys

with open(sys.argv[1], "r+b") as library:
    data = bytearray(library.read())
    (sections,) = struct.unpack_from("<Q", data, 0x28)
    size, count = struct.unpack_from("<HH", data, 0x3A)
    for header in range(sections, sections + size * count, size):
        if struct.unpack_from("<I", data, header + 4)[0] != 11:  # the dynamic symbols
            continue
        begin, length = struct.unpack_from("<QQ", data, header + 0x18)
        for symbol in range(begin, begin + length, 24):
            info, section = data[symbol + 4], struct.unpack_from("<H", data, symbol + 6)[0]
            if section == 0 and info >> 4 == 1:
                data[symbol + 4] = 2 << 4 | info & 15
    library.seek(0)
    library.write(data)
