// What stands behind an HDC, for those who draw on a context without its CDC: windows, fonts and vector graphics.
// A window opens one on its picture and leaves it to the CDC, which ends it:
//
//     Attach(new ContextObject(picture, [window](const RECT& changed) { ... show it ... }));
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <unordered_map>

#include "platform/dc.h"
#include "platform/path.h"

struct ContextObject {
    // Draws on the picture, which it keeps alive. `whenDone` is called as the context ends, with the rectangle that was
    // drawn on, if any. A context without a picture (the screen's) draws nothing.
    explicit ContextObject(std::shared_ptr<BitmapObject> picture, std::function<void(const RECT&)> whenDone = {});
    ~ContextObject();

    const platform::Surface& surface() const;
    const platform::Area* clipArea() const { return clip ? &*clip : nullptr; }
    // Whoever changes pixels without the functions of dc.h says where.
    void touch(const RECT& rect);
    bool isWatched() const { return whenDone_ != nullptr; }  // false: nobody wants to hear what touch() tells

    // Puts the object in the place of the one of its kind and returns that; null when it can't be selected here.
    std::shared_ptr<GdiObject> select(std::shared_ptr<GdiObject> object);
    // The caller's object for one that `select` returned. When the caller has none any more, it is a wrapper that lives
    // as long as the context.
    CGdiObject* lasting(const std::shared_ptr<GdiObject>& object);

    bool isMemory = false;  // takes other bitmaps, and is as large as its bitmap
    std::shared_ptr<BitmapObject> bitmap;
    std::shared_ptr<PenObject> pen;
    std::shared_ptr<BrushObject> brush;
    std::shared_ptr<PaletteObject> palette;
    std::shared_ptr<GdiObject> font;  // null: stockFont()
    std::optional<platform::Area> clip;
    platform::Mix mix = platform::Mix::copy;
    platform::Fill fill = platform::Fill::alternate;
    COLORREF background = 0xFFFFFF, text = 0;

    POINT position{};
    platform::Dashes dots{3, 3};  // where the next LineTo takes up a dotted pen's pattern
    std::optional<platform::Path> path;
    bool isRecording = false;  // lines go into the path, until EndPath

    int mapMode = MM_TEXT;
    SIZE windowExt{1, 1};
    SIZE viewportExt{1, 1};
    std::map<int, int> caps;  // the answers that SetDeviceCaps has fixed

    CDC* owner = nullptr;          // ends the context
    std::unique_ptr<CDC> wrapper;  // of CDC::FromHandle, when there is no owner

private:
    std::unordered_map<GdiObject*, std::unique_ptr<CGdiObject>> wrappers_;
    std::function<void(const RECT&)> whenDone_;
    RECT changed_{};
};

namespace platform {
// The font of a new context; in font.cpp.
std::shared_ptr<GdiObject> stockFont();
}  // namespace platform
