// What a process can run out of, counted: tests let the next request fail and find what was never given back.
#pragma once

namespace platform {
enum class Resource {
    pool,
    globalMemory,
    bitmap,
    region,
    pen,
    brush,
    font,
    palette,
    window,
    windowClass,
    extensionModule
};

// False: there is none left, so nothing is counted. n is a number of objects, or of bytes for memory.
bool request(Resource resource, long long n = 1);
void release(Resource resource, long long n = 1);
}  // namespace platform
