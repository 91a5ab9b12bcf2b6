// A host that is itself loaded and unloaded: with it the library comes and goes.
#include "tests/Host.h"
#include "inc/KyDrawException.h"

namespace {
struct Counted : host::Kernel {
    explicit Counted(int* count) : count_(count) {}
    ~Counted() override { ++*count_; }
    int* count_;
};
}  // namespace

// Runs the library with a document, and counts the ends of the host object.
extern "C" void run(int* count) {
    Ky::InitKernel(new Counted(count));
    Ky::KyDrawExceptionInit();
    host::Frame frame;
    host::Document document("first");
    document.open(frame);
    host::runLoop({[&] { document.click(1, 2); }});
}
