#ifdef KYKERNEL_XCB
#include "platform/x11_pixels.h"

#include <sys/ipc.h>
#include <sys/shm.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <random>
#include <utility>

namespace platform {
SharedPixels::SharedPixels(xcb_connection_t* connection, const xcb_screen_t& screen, xcb_gcontext_t pen)
    : connection_(connection), screen_(screen), pen_(pen) {
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(connection, &xcb_shm_id);
    serves_ = extension && extension->present;
}

// The server detaches the memory by itself when the connection ends.
SharedPixels::~SharedPixels() {
    if (pixels_) ::shmdt(pixels_);
}

DWORD* SharedPixels::room(std::size_t count) {
    if (serves_ && count > count_) {
        end();
        // At least as large as the screen, so that no new memory is needed at every step while the user makes a window
        // larger.
        serves_ = make(std::max<std::size_t>(count, std::size_t{screen_.width_in_pixels} * screen_.height_in_pixels));
    }
    if (read_) std::free(xcb_get_input_focus_reply(connection_, *std::exchange(read_, {}), nullptr));
    return serves_ ? pixels_ : nullptr;
}

void SharedPixels::show(xcb_drawable_t target, int left, int top, int width, int height) {
    xcb_shm_put_image(connection_, target, pen_, width, height, 0, 0, width, height, left, top, screen_.root_depth,
                      XCB_IMAGE_FORMAT_Z_PIXMAP, false, segment_, 0);
    read_ = xcb_get_input_focus(connection_);
}

bool SharedPixels::make(std::size_t count) {
    const int id = ::shmget(IPC_PRIVATE, count * sizeof(DWORD), IPC_CREAT | 0600);
    if (id < 0) return false;
    if (void* const memory = ::shmat(id, nullptr, 0); memory != reinterpret_cast<void*>(-1)) {
        pixels_ = static_cast<DWORD*>(memory);
        count_ = count;
        segment_ = xcb_generate_id(connection_);
        xcb_shm_attach(connection_, segment_, id, true);
    }
    const bool isMade = pixels_ && isShared();
    ::shmctl(id, IPC_RMID, nullptr);  // the memory is freed when the last process detaches it
    if (!isMade) end();
    return isMade;
}

// A server on another machine or in another container refuses, or finds somebody else's memory under the same number.
bool SharedPixels::isShared() {
    const DWORD sign = std::random_device()() & 0xFFFFFF;
    const xcb_pixmap_t sheet = xcb_generate_id(connection_);
    xcb_create_pixmap(connection_, screen_.root_depth, sheet, screen_.root, 1, 1);
    pixels_[0] = sign;
    show(sheet, 0, 0, 1, 1);
    const auto request = xcb_get_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, sheet, 0, 0, 1, 1, ~0u);
    const std::unique_ptr<xcb_get_image_reply_t, decltype(&std::free)> answer(
        xcb_get_image_reply(connection_, request, nullptr), &std::free);
    xcb_free_pixmap(connection_, sheet);
    return answer && xcb_get_image_data_length(answer.get()) == sizeof(DWORD) &&
           (*reinterpret_cast<const DWORD*>(xcb_get_image_data(answer.get())) & 0xFFFFFF) == sign;
}

void SharedPixels::end() {
    if (!pixels_) return;
    xcb_shm_detach(connection_, segment_);
    ::shmdt(pixels_);
    pixels_ = nullptr;
    count_ = 0;
}
}  // namespace platform
#endif
