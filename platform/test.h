// Everything that tests set or observe of the layer: clocks, failures, input, pictures, fonts and the log.
#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/error.h"
#include "platform/resource.h"
#include "platform/surface.h"
#include "platform/system.h"

namespace platform::test {
void set_tick(DWORD tick);
void set_local_time(const LocalTime& time);
void set_sys_color(int index, COLORREF colour);

void set_cursor(POINT place);
void cursor_readable(bool readable);

using platform::Resource;
// The nth next request fails.
void fail(Resource resource, int nth = 1);
// Objects or bytes in use: finds leaks and pens left selected.
long long live(Resource resource);

// Runs when GetMessageW finds nothing; may post. False, or nothing posted, throws, so that no test hangs.
void on_empty_queue(std::function<bool()> hook);

Surface picture(HWND window);
Surface picture(HDC dc);

void use_fonts(const std::string& folder);
void set_substitute(const std::wstring& face);
void font_linking(bool on);

// The texts logged so far, in order.
std::vector<std::wstring> entries(LogKind kind);
void clear_log();
// At a test's beginning: assertions with one of these parts belong to it and aren't printed. Others show a fault.
void expect(std::initializer_list<std::wstring_view> assertions);
}  // namespace platform::test
