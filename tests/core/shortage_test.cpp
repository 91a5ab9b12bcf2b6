// The machine runs short for a moment: each request of the library is refused once, in a process of its own. Whatever
// that call answers, the next one gives the right picture, and nothing is left over.
#include <execinfo.h>
#include <gmock/gmock.h>
#include <malloc.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "inc/GraphUnitDraw.h"
#include "inc/KyCursorDrawManager.h"
#include "inc/KyShxFilesManage.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/SpaceDataForGet.h"
#include "platform/face_list.h"
#include "platform/vector.h"
#include "tests/display/View.h"

namespace {
// Both counters get their values at compile time, because new can be called before the
// constructors of global objects have run.
constinit std::atomic<long long> blocksOfNew{0};
constinit std::atomic<int> untilRefused{0};  // by new; 0: never
}  // namespace

[[gnu::noinline]] void* operator new(std::size_t n) {
    // Counts down to the one request to refuse: set to 2, the first call lowers it to 1 and
    // succeeds, the second finds 1, throws and leaves 0. The check for more than 0 keeps it at
    // rest there, so later requests succeed.
    if (untilRefused.load(std::memory_order_relaxed) > 0 && untilRefused.fetch_sub(1) == 1) {
        void* callers[32];  // for whoever looks for the cause
        backtrace_symbols_fd(callers, backtrace(callers, std::size(callers)), STDERR_FILENO);
        throw std::bad_alloc();
    }
    // malloc may answer null for a size of 0, which would look like a shortage, while new has to
    // return a block.
    void* const block = std::malloc(n ? n : 1);
    if (!block) throw std::bad_alloc();
    ++blocksOfNew;
    return block;
}
// Goes through the throwing form, so that these requests are counted and refused by the same
// counters.
void* operator new(std::size_t n, const std::nothrow_t&) noexcept {
    try {
        return operator new(n);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}
[[gnu::noinline]] void operator delete(void* block) noexcept {
    if (!block) return;
    --blocksOfNew;
    std::memset(block, 0xDD, malloc_usable_size(block));  // whoever still reads it is found out
    asm volatile("" : : "r"(block) : "memory");           // and the compiler leaves this in
    std::free(block);
}
void operator delete(void* block, std::size_t) noexcept { operator delete(block); }

namespace {
using platform::test::Resource;

// What can be refused; the first stands for new.
constexpr struct {
    const char* name;
    // Not read in the row for new: left() and inUse() recognise that row by its address, not by
    // this value.
    Resource resource;
} kinds[] = {{"new", {}},
             {"pool", Resource::pool},
             {"global memory", Resource::globalMemory},
             {"bitmap", Resource::bitmap},
             {"region", Resource::region},
             {"font", Resource::font},
             {"window", Resource::window},
             {"window class", Resource::windowClass}};
using Kind = decltype(&kinds[0]);

std::atomic<int>& left(Kind kind) {
    return kind == kinds ? untilRefused : platform::resourceCounts[static_cast<int>(kind->resource)].untilFailure;
}

std::string inUse(long long newBefore) {
    platform::test::clear_log();
    // Counted before the stream below exists, since memory that it takes from new would pass for a
    // leftover.
    const long long more = blocksOfNew - newBefore;
    std::ostringstream out;
    out << "new " << more;
    for (const auto& kind : kinds)
        if (&kind != kinds) out << ", " << kind.name << ' ' << platform::test::live(kind.resource);
    return out.str();
}

// Runs work in children, and keeps in memory what the last one wrote: there are thousands.
class Children {
public:
    Children() = default;
    Children(const Children&) = delete;
    ~Children() { ::close(output_); }

    // The child's answer, or 100 and more for a crash.
    int run(const std::function<int()>& work) const {
        ::ftruncate(output_, 0);
        ::lseek(output_, 0, SEEK_SET);
        // Parent and child share the descriptor's position, so the file is rewound as well as
        // emptied: without the rewind the next output would start behind a gap of zero bytes.
        const pid_t child = ::fork();
        if (child == 0) {
            ::dup2(output_, STDERR_FILENO);
            ::_exit(work());
        }
        int status = 0;
        ::waitpid(child, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : 100 + WTERMSIG(status);
    }
    std::string output() const {
        std::ostringstream content;
        // Opening the path under /proc gives a reader with a position of its own at the start,
        // while the shared one stays where the child left it.
        content << std::ifstream("/proc/self/fd/" + std::to_string(output_)).rdbuf();
        return content.str();
    }

private:
    const int output_ = ::memfd_create("output", MFD_CLOEXEC);
};

// Each test prepares its view in the parent, which doesn't run the act itself. Every try is a
// child with a fresh copy of that state, so one that fails or crashes doesn't disturb the next.
// The first child runs without a refusal and supplies the expected text; the others must end with
// the same picture and the same counts of what is in use.
class Shortage : public testing::Test {
protected:
    // The act is done twice, first with one refusal, and then the view ends.
    void everyRequestOf(const std::function<void()>& act) { someRequestsOf(act, 1); }
    void someRequestsOf(const std::function<void()>& act, int step) {
        enum { kAsWithout, kOther = 10, kNeverAsked };  // a sanitizer that finds something answers 1
        std::string expected;
        const auto run = [&](Kind kind, int nth) {
            const long long before = blocksOfNew;
            left(kind) = nth;
            try {
                act();
            } catch (const std::exception&) {
            } catch (CException* exception) {
                exception->Delete();
            }
            // Anything left means that the act made fewer requests than nth: with nth 6 and four
            // requests, 2 remain, and the loop for this kind ends. The exchange also switches the
            // refusal off, so that the second act runs undisturbed.
            if (left(kind).exchange(0) > 0) return static_cast<int>(kNeverAsked);
            platform::test::set_tick(GetTickCount() + 2000);  // faces are tried again after a while
            act();
            const std::string picture = text(view->window());
            // The view has to end before the count, so that what it still owns isn't taken for a
            // leftover; the picture must be read before that.
            view.reset();
            const std::string outcome = picture + inUse(before);
            std::fprintf(stderr, "\n%s", outcome.c_str());
            return static_cast<int>(outcome == expected ? kAsWithout : kOther);
        };
        // The expected text is still empty, so this run can't match it and must answer kOther;
        // another number means that the act fails even without a refusal.
        ASSERT_EQ(children.run([&] { return run(kinds, 0); }), kOther) << children.output();
        expected = children.output();
        expected.erase(0, expected.rfind('\n') + 1);
#ifdef __SANITIZE_ADDRESS__
        step *= 13;  // children take long then
#endif
        for (const auto& kind : kinds)
            for (int nth = 1, failures = 0; failures < 100; nth += step) {
                const int answer = children.run([&] { return run(&kind, nth); });
                if (answer == kNeverAsked) break;
                if (answer == kAsWithout) continue;
                ++failures;
                ADD_FAILURE() << kind.name << ' ' << nth << " gives " << answer << ", not " << expected << '\n'
                              << children.output();
            }
    }

    std::optional<View> view{std::in_place, 100, 80};
    const Children children;

private:
    static std::string text(const platform::Surface& picture) {
        // The factor 31 makes a pixel's place count, so the same colours in another order change
        // the sum; overflow simply wraps, as the type is unsigned.
        std::size_t sum = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) sum = sum * 31 + picture::pixel(picture, x, y);
        return "picture " + std::to_string(sum) + ", ";
    }
};

void drawText(View& view) {
    using B = GraphUnitOpt;
    KyDisplay::ReSetSpaceData(view.display);
    view.entity(0xFFFF00).ShxText(view.at(5, 40), L"8A", B::kTextLeft, B::kTextBase, 0, 0, 20, 0, 1, 0, false, false,
                                  false, nullptr);
    view.entity(0x00FFFF).TrueTypeText(view.at(50, 40), L"8中", B::kTextLeft, B::kTextBase, L"No Such Face", false, 0,
                                       0, 0, 20, 0, 1, false, false, false, nullptr);
    view.paint();
}

void addPicture(View& view, const std::filesystem::path& file) {
    GraphUnitOpt& builder = view.entity();
    const std::vector<KtGePoint2d> clip{view.at(60, 60), view.at(60, 40), view.at(90, 50)};
    // Loaded only after clip has its memory: a refusal there comes while there is no picture to
    // lose.
    Gdiplus::Image* picture = Gdiplus::Image::FromFile(file.wstring().c_str());
    builder.Image(view.at(60, 60), view.at(60, 40), view.at(90, 40), view.at(90, 60), picture, clip);
}

// Units whose drawing asks for pens, brushes, regions and memory of its own.
void addUnits(View& view) {
    view.addLine(5, 5, 90, 70, 0xFF0000);
    view.entity(0x00FF00).circle({50, 40, 0}, 30);
    view.entity(0x0000FF).Arc({50, 40}, 20, 1, 4);
    view.entity(0x808080).PermanentGrid({70, 20, 0}, 3, 0xFFFFFF);
    GraphUnitOpt::stuLoop area, hole;
    for (const KtGePoint2d p : {KtGePoint2d(10, 10), {40, 10}, {40, 30}, {10, 30}}) area.points.append(p);
    for (const KtGePoint2d p : {KtGePoint2d(20, 15), {30, 15}, {30, 25}}) hole.points.append(p);
    area.minX = area.minY = 10, area.maxX = 40, area.maxY = 30;
    hole.minX = 20, hole.minY = 15, hole.maxX = 30, hole.maxY = 25, hole.loopType = 1;
    view.entity(0xFF00FF).SolidFill({area, hole}, 10, 10, 40, 30, false, 128, true);
    // The two points after the width are the middles of the short ends, as 59,7 lies between 60,5
    // and 58,9; the last two are the corners of the surrounding box.
    view.entity(0xFF8000).PlLineFill({{60, 5}, {90, 15}, {88, 19}, {58, 9}}, 4, {59, 7}, {89, 17}, {58, 5}, {90, 19});
}

TEST_F(Shortage, AFirstPaint) {
    addUnits(*view);
    everyRequestOf([this] { view->paint(); });
}

TEST_F(Shortage, ASmoothPaint) {
    addUnits(*view);
    KyDisplay::ViewData(view->display)->SetHightQualityDraw(true);
    KyDisplay::SetIsShowWidth(view->display, true);
    everyRequestOf([this] { view->paint(); });
}

// It reads the list of faces, which takes hundreds of requests even for a folder with one.
TEST_F(Shortage, AFirstText) {
    const std::filesystem::path list =
        std::filesystem::temp_directory_path() / ("shortage" + std::to_string(::getpid()) + ".conf");
    std::ofstream(list) << "<fontconfig><dir>/usr/share/fonts/truetype/wqy</dir></fontconfig>";
    setenv("FONTCONFIG_FILE", list.c_str(), true);
    someRequestsOf([this] { drawText(*view); }, 17);
    std::filesystem::remove(list);
}

TEST_F(Shortage, ATextOfKnownFaces) {
    platform::bytesOf(0, L'中');  // the code page's table would take half of each child's time
    // The second one for the standard font, which takes the place of a refused one.
    for (const char* language : {"zh-cn", ""}) ASSERT_TRUE(platform::linkedFace(L'中', language, 400, false));
    everyRequestOf([this] { drawText(*view); });
}

TEST_F(Shortage, AChineseFontThatIsLoadedLate) {
    SetACP(1252);
    KyShxFilesManage fonts;
    // The widths are ignored; memory is what is compared here. The fonts outlive the act, so what
    // they hold is counted in the expected run too, and a refused load has to reach the same
    // amount in the second round.
    everyRequestOf([&] {
        const auto read = [&] { fonts.ComputeShxTextWidth(CString(L"中"), 0, 0, 10, 1, false); };
        read();
        fonts.LoadShxFile(L"hztxt", true, false, nullptr);
        read();
    });
}

TEST_F(Shortage, UnitsOfEveryKind) {
    everyRequestOf([this] {
        KyDisplay::ReSetSpaceData(view->display);
        addUnits(*view);
        view->paint();
    });
}

TEST_F(Shortage, APicture) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("shortage" + std::to_string(::getpid()) + ".png");
    picture::savePng(picture::Sheet(90, 60, 0x3080FF), file);
    everyRequestOf([&] {
        KyDisplay::ReSetSpaceData(view->display);
        addPicture(*view, file);
        view->paint();
    });
    std::filesystem::remove(file);
}

TEST_F(Shortage, APan) {
    view->addLine(40, 30, 60, 50);
    view->addLine(0, 0, 99, 79, 0xFF0000);
    const auto slow = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) {
        // Moves the clock by 100 ms in each call, so that the object seems slow to draw without
        // the test having to wait.
        platform::test::set_tick(GetTickCount() + 100);
        return true;
    };
    view->entity().OwnerDraw({50, 40}, {53, 43}, this, slow, nullptr, false, false);
    view->paint();
    everyRequestOf([this] {
        unsigned status;
        // Both rounds pan, so the expected picture is 14 by 10 away from the start: a refused
        // first pan must still have moved the base.
        KyDisplay::ViewData(view->display)->OffsetLogicBase(7, 5, status, false);
        KyDisplay::InvalidateMoveView(7, -5, view->display);
        view->paint();
    });
}

// Each edit asks first whether it is still to be done, so that the second round does what the first one couldn't.
TEST_F(Shortage, AnEdit) {
    auto* const selected = view->addLine(5, 5, 30, 20);
    auto* const raised = view->addLine(40, 5, 60, 20, 0xFF0000);
    view->addLine(40, 20, 60, 5, 0x00FF00);
    view->addLine(5, 60, 30, 75);
    view->addLine(70, 60, 90, 75);
    view->paint();
    everyRequestOf([=, this] {
        KyDisplay::SetEntityDisplayDataVirtualFalg(selected, true);
        SpaceData::ModifyDisplayOrder(raised, SpaceData::kInFront);
        KyDisplay::RemoveSpaceData(4, view->display);
        // The box encloses the line from 70,60 to 90,75. After the move by 30 the line lies
        // outside it, so a second round finds nothing and doesn't move it again.
        const KtGePoint2d a = view->at(68, 78), b = view->at(92, 58);
        const std::unique_ptr<SpaceDataForGet> moved(
            KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, view->display, SpaceData::kWindow, false));
        if (moved) moved->Move(0, KyDisplay::ViewData(view->display)->VlongToLlong(30));
        view->paint();
    });
}

// What a list couldn't take stays the caller's, who deletes it: the next paint or message finds nothing of it.
TEST_F(Shortage, WhatTheHostAdds) {
    struct Shape : KyTempDisplayObject {
        bool IsEqual(const KyTempDisplayObject& other) const override { return this == &other; }
        void Draw(KyBmpDC* dc) const override { dc->SetPixel(20, 20, 0xFFFFFF); }
    };
    struct Mark : KyTempDisplayObjectNoBuffer {
        void Draw(CDC* dc) const override { dc->SetPixel(30, 20, 0xFFFFFF); }
    };
    bool hasShape = false, hasMark = false;
    std::unique_ptr<IIntelliCmd> command;
    everyRequestOf([&] {
        view->document->view(WM_LBUTTONDOWN);
        // Drops what the host has recorded, whose strings would otherwise count as memory in use.
        host::tellings();
        if (!hasShape) {
            auto shape = std::make_unique<Shape>();
            // Until Append has returned, the unique_ptr owns the shape, so an exception deletes it
            // and the flag stays false for the second round; release() afterwards leaves the shape
            // to the list.
            KyDisplay::TraitsTempDisplayObjectControl(view->display)->Append(shape.get(), false);
            hasShape = shape.release();
        }
        if (!hasMark) {
            auto mark = std::make_unique<Mark>();
            KyDisplay::TraitsTempDispObjControlNoBuffer(view->display)->Append(mark.get(), true);
            hasMark = mark.release();
        }
        if (!command) {
            auto made = std::make_unique<IIntelliCmd>();
            view->document->MsgManager().RegistIntelliCmd(made.get());
            command = std::move(made);
        }
        view->paint();
    });
}

TEST_F(Shortage, APrint) {
    addUnits(*view);
    everyRequestOf([this] {
        std::vector<SpaceData::stuGraphUnit*> units;
        SpaceData::stuGraphUnit* highlighted;
        KyDisplay::GetDisplayDataAndVirtual(units, highlighted, view->display);
        CClientDC paper(view->document->GetView());
        const CRect all(0, 0, 100, 80);
        // The paper is the view's own window, so the print ends up in the picture that is
        // compared; the white covers what was there.
        paper.FillSolidRect(&all, 0xFFFFFF);
        KtGeMatrix2d same;
        GraphUnitDraw(units, *KyDisplay::ViewData(view->display)).PrintDraw(1, same, 1, 1, &paper, 100, 80, 1);
    });
}

// A document of its own, which ends with a temporary command and another cursor.
TEST_F(Shortage, ADocument) {
    host::Frame frame;
    everyRequestOf([&] {
        // Each part has an owner until all three are made, so a refusal of the second doesn't lose
        // the first; the document then takes them over together.
        auto waiting = std::make_unique<IMessagePorc>(nullptr), running = std::make_unique<IMessagePorc>(nullptr);
        auto window = std::make_unique<KyViewBase>();
        KyDocBase other(waiting.release(), running.release(), window.release());
        other.GetView()->Create({0, 0, 40, 30}, &frame, 1);
        void* const display = other.DispalyTable()->CreateRecord(other.GetView());
        other.DispalyTable()->SetCurDisplayData(display);
        struct Given {
            // RunCmd clears the variable when it takes the command over, and deleting null does
            // nothing; a command that it couldn't take is deleted here.
            ~Given() { delete command; }
            CTempMessageCommand* command = new CTempMessageCommand;
        } given;
        other.GetTempMessageCommandManager()->RunCmd(given.command);
        // Declared last, so that the cursor ends before the document whose display it uses.
        const KySpecialCursor cursor(display, KyCursorDrawManager::kPickBox);
        KyDisplay::UpdateDisplay(&other, display);
    });
    // No document that wasn't made hears of this.
    Ky::SystemEventManager().FireStartRunCommand(view->document.get(), L"LINE", nullptr);
}
}  // namespace
