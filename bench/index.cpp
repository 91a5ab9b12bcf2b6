// The spatial index on a drawing of a million lines, beside Boost's R-tree filled one by one or at once.
#include <malloc.h>

#include <boost/geometry.hpp>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <random>

#include "bench/common/Measure.h"
#include "exgeo/ExGeoImp.h"
#include "inc/KernelType.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"

namespace {
using namespace bench;

// A drawing of 100,000 a side that fills the index square, with lines and windows of up to 100 a side.
constexpr double kUnit = SpaceData::c_uiX2 / 100'000.0;
constexpr int kLines = 1'000'000, kQueries = 10'000;
// The tolerance is two units of the drawing, while the move is given directly in the index's
// coordinates and not multiplied by kUnit.
constexpr double kTolerance = 2 * kUnit, kMove = 1'000'000;

// Serves for lines and for windows. Those made by Scene have their smaller coordinates first,
// which boxOf() relies on.
struct Line {
    double x1, y1, x2, y2;
};
constexpr Line kEverything{0, 0, SpaceData::c_uiX2, SpaceData::c_uiY2};
struct Scene {
    std::vector<Line> lines, windows;
    Scene() {
        std::mt19937 random(1);
        // 99,900 plus a size of at most 100 keeps the far corner within the 100,000 of the
        // drawing.
        std::uniform_real_distribution<double> place(0, 99'900), size(0, 100);
        const auto box = [&](double w, double h) {
            const double x = place(random) * kUnit, y = place(random) * kUnit;
            // Whole numbers, so that the indexes compare exactly the same coordinates at the
            // borders of a window.
            return Line{std::trunc(x), std::trunc(y), std::trunc(x + w * kUnit), std::trunc(y + h * kUnit)};
        };
        for (int i = 0; i < kLines; ++i) lines.push_back(box(size(random), size(random)));
        // Comes from the same generator after the lines, so a change to kLines changes the windows
        // as well.
        for (int i = 0; i < kQueries; ++i) windows.push_back(box(100, 100));
    }
};
const Scene& scene() { return kept<const Scene>(); }

class Here {
public:
    Here() {
        std::deque<std::int64_t> none;
        for (std::int64_t i = 0; i < kLines; ++i) {
            const Line& l = scene().lines[i];
            SpaceData::stuGraphUnit* unit;
            // Sets unit, which the next two calls need: first it is given its line, then it goes
            // into the index. The running number goes along, because pick() must return the same
            // number as the R-tree's for the answers to agree.
            index_.BulidGraphUnit(false, &none, 0, i, unit, l.x1, l.y1, l.x2, l.y2, i, true, nullptr, true, 0x10000);
            SpaceData::BulidLine(unit, &property_);
            index_.AddGraphUnit(unit);
        }
    }
    void find(const Line& w) { index_.GetForDisplayNoVirtual(w.x1, w.y1, w.x2, w.y2, chains_); }
    // Counts the chain that the last find() left, so it needs a find() before it.
    int found() const {
        int n = 0;
        for (auto* unit = chains_[1]; unit; unit = unit->nextResult) ++n;
        return n;
    }
    std::int64_t pick(double x, double y) {
        const SpaceDataForGetPoint point(&index_, x, y, kTolerance, view_);
        // -1 stands for no line at this point, as in RTree::pick().
        return point.Data() ? point.Data()->exdata : -1;
    }
    void move(const Line& w) {
        // The result can be null, which is when the window holds no line.
        if (const auto found = in(w)) found->Move(kMove, kMove);
    }
    void remove(const Line& w) {
        if (const auto found = in(w)) found->Del();
    }

private:
    // Takes ownership of the selection that Get returns, so it is deleted after the move or
    // removal.
    std::unique_ptr<SpaceDataForGet> in(const Line& w) {
        return std::unique_ptr<SpaceDataForGet>(index_.Get(w.x1, w.y1, w.x2, w.y2, SpaceData::kBox, 0));
    }

    // One property is passed by address for all the units. It is declared above index_ and so
    // outlives it.
    Ky::stuLineGraphProperty property_;
    KyViewData view_{nullptr, 1920, 1080};
    SpaceData index_;
    std::vector<SpaceData::stuGraphUnit*> chains_;
};

namespace bg = boost::geometry;
using Point = bg::model::d2::point_xy<double>;
using BoostBox = bg::model::box<Point>;
using Value = std::pair<BoostBox, int>;
using Tree = bg::index::rtree<Value, bg::index::quadratic<16>>;
BoostBox boxOf(const Line& l) { return {{l.x1, l.y1}, {l.x2, l.y2}}; }

class RTree {
public:
    void find(const Line& w) {
        // The query appends to found_, so the last result has to go first.
        found_.clear();
        tree_.query(bg::index::intersects(boxOf(w)), std::back_inserter(found_));
    }
    int found() const { return static_cast<int>(found_.size()); }
    std::int64_t pick(double x, double y) {
        // The tree knows only boxes, so this finds candidates near the point; a slanting line can
        // miss the point although its box touches it.
        find({x - kTolerance, y - kTolerance, x + kTolerance, y + kTolerance});
        std::int64_t top = -1;
        for (const auto& [box, i] : found_) {
            const Line& l = scene().lines[i];
            // The highest number was added last and lies on top. Comparing numbers first spares
            // the test of lines that could not win.
            if (i > top && KyT::PointOnLine(l.x1, l.y1, l.x2, l.y2, x, y, kTolerance)) top = i;
        }
        return top;
    }

    void move(const Line& w) {
        // A box cannot be changed inside the tree, so its values are taken out, shifted and put in
        // again. This works because remove() leaves them in found_.
        remove(w);
        for (Value& value : found_) {
            bg::add_point(value.first.min_corner(), Point(kMove, kMove));
            bg::add_point(value.first.max_corner(), Point(kMove, kMove));
            tree_.insert(value);
        }
    }
    void remove(const Line& w) {
        // The query is finished before the first removal, so the tree does not change while it is
        // being searched.
        find(w);
        for (const Value& value : found_) tree_.remove(value);
    }

protected:
    Tree tree_;
    std::vector<Value> found_;
};
struct OneByOne : RTree {
    static constexpr const char* kName = "Boost's R-tree, filled one by one";
    OneByOne() {
        // The number beside the box leads back to the line in scene(), which pick() needs for its
        // exact test.
        for (int i = 0; i < kLines; ++i) tree_.insert({boxOf(scene().lines[i]), i});
    }
};
struct FilledAtOnce : RTree {
    static constexpr const char* kName = "Boost's R-tree, filled at once";
    FilledAtOnce() {
        std::vector<Value> values;
        for (int i = 0; i < kLines; ++i) values.emplace_back(boxOf(scene().lines[i]), i);
        // Built from the whole range, the tree is packed in one go and not split step by step as
        // by single inserts.
        tree_ = Tree(values);
    }
};

double memory() {
    const auto in = mallinfo2();
    // Large blocks are mapped apart from the heap and counted only in hblkhd, so both figures are
    // needed.
    return static_cast<double>(in.uordblks + in.hblkhd);
}
template <class Index>
struct Built {
    // The comma makes sure that the scene exists before memory is read; otherwise its million
    // lines would be charged to the index. The order of the three members matters too: read,
    // build, read again.
    const double before = (scene(), memory());
    Index index;
    const double bytes = memory() - before;
};

template <class Work>
void onMillionLines(const std::string& what, Work work) {
    compare<Here, OneByOne, FilledAtOnce>(what, work);
}
}  // namespace

void bench::benchmarks() {
    onMillionLines("A million lines put into the index", []<class Index>(State& state) {
        { const Index first; }  // new memory is slow on a virtual machine
        for (auto _ : state) {
            auto index = std::make_unique<Index>();
            // Only the filling is timed; freeing the index is not.
            state.PauseTiming();
            index.reset();
            state.ResumeTiming();
        }
    });
    onMillionLines("Memory of a line in the index", []<class Index>(State& state) {
        // Nothing is timed here, but the framework expects its loop to be run. The figure comes
        // from the kept index.
        for (auto _ : state) continue;
        state.counters[kBytes] = kept<Built<Index>>().bytes / kLines;
    });
    onMillionLines("All of a million lines found", []<class Index>(State& state) {
        // This index is kept and shared with other benchmarks, so the work on it must not change
        // it.
        Index& index = kept<Built<Index>>().index;
        for (auto _ : state) index.find(kEverything);
        answer(state, index.found());
    });
    onMillionLines("Lines in 10,000 small windows found", []<class Index>(State& state) {
        Index& index = kept<Built<Index>>().index;
        int found = 0;
        for (auto _ : state) {
            found = 0;
            for (const Line& w : scene().windows) {
                index.find(w);
                // Here the counting is part of the timed work, for each window.
                found += index.found();
            }
        }
        answer(state, found);
    });
    onMillionLines("The top line at each of 10,000 points found", []<class Index>(State& state) {
        Index& index = kept<Built<Index>>().index;
        std::int64_t sum = 0;
        for (auto _ : state) {
            sum = 0;
            // A point without a line adds -1 to the sum.
            for (const Line& w : scene().windows) sum += index.pick(std::trunc(w.x1), std::trunc(w.y1));
        }
        answer(state, static_cast<double>(sum));
    });
    onMillionLines("Lines in 10,000 small windows moved, then removed", []<class Index>(State& state) {
        for (auto _ : state) {
            state.PauseTiming();
            // Moving and removing change the index, so each round builds its own, with the clock
            // stopped.
            auto index = std::make_unique<Index>();
            state.ResumeTiming();
            // A line moved into a later window is found and moved again, so the result depends on
            // the order of the windows, which is the same for all the indexes.
            for (const Line& w : scene().windows) index->move(w);
            for (const Line& w : scene().windows) index->remove(w);
            state.PauseTiming();
            // The answer is the number of lines still found in the whole square, counted outside
            // the timing.
            index->find(kEverything);
            answer(state, index->found());
            index.reset();
            state.ResumeTiming();
        }
    });
}
