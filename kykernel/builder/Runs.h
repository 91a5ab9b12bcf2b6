// What the units of lines, curves and stroke text hold: runs of points in the index square, gathered here point by
// point.
#pragma once
#include <optional>
#include <vector>

#include "inc/GraphUnitOpt.h"
#include "inc/PooledRecords.h"

using Run = SpaceData::stuPointRunUnit;

// The parts of a record, linked by `next`. Those that no record has taken are freed.
template <class Part>
class Chain {
public:
    Chain() = default;
    Chain(Chain&& other) noexcept : last_(other.last_), first_(other.take()) {}
    Chain& operator=(const Chain&) = delete;
    ~Chain() { pooled::freeChain(first_); }

    Part* first() const { return first_; }
    bool isEmpty() const { return !first_; }
    void append(Part* parts) {  // null adds nothing
        if (!parts) return;
        (last_ ? last_->next : first_) = parts;
        for (last_ = parts; last_->next;) last_ = last_->next;
    }
    Part* take() {
        last_ = nullptr;
        return std::exchange(first_, nullptr);
    }

private:
    Part* last_ = nullptr;
    Part* first_ = nullptr;
};

// Makes a record whose fields point at the first parts of the chains, and hands the chains over to it. Null when memory
// is short: then they keep their parts.
template <class Record, class... Parts>
Record* newRecord(const Record& value, Chain<Parts>&... chains) {
    Record* const record = pooled::newRecord(value);
    if (record) (chains.take(), ...);
    return record;
}

// Points gathered for the next run.
class RunPoints {
public:
    bool isEmpty() const { return points_.empty(); }
    std::size_t count() const { return points_.size(); }
    void add(const KtGePoint2d& p) { points_.push_back(p); }
    void moveTo(Chain<Run>& runs) {
        if (isEmpty()) return;
        runs.append(pooled::newRecord(Run{}, count(), [this](std::size_t i) { return points_[i]; }));
        points_.clear();
    }

private:
    std::vector<KtGePoint2d> points_;
};

// The part of a segment that lies in the index square, in whole numbers.
struct CutSegment {
    KtGePoint2d from, to;
    bool isOutside;

    CutSegment(const KtGePoint2d& a, const KtGePoint2d& b) {
        unsigned x1, y1, x2, y2;
        SpaceData::Code code1, code2;
        isOutside = !SpaceData::LineClipNoModifyParam(a.x, a.y, b.x, b.y, x1, y1, x2, y2, code1, code2);
        from = KtGePoint2d(x1, y1);
        to = KtGePoint2d(x2, y2);
    }
    void startLeft() {
        if (to.x < from.x) std::swap(from, to);
    }
};

// Makes runs of polylines, which are cut where they leave the square.
class Polylines {
public:
    void operator()(const KtGePoint2d& p) {
        if (last_) addSegment(*last_, p);
        last_ = p;
    }
    void end() {  // the next point begins another polyline
        points_.moveTo(runs_);
        last_.reset();
    }
    Chain<Run> take() { return end(), std::move(runs_); }

private:
    void addSegment(const KtGePoint2d& from, const KtGePoint2d& to) {
        KtGePoint2d a, b;
        SpaceData::Code leavesAtStart, leavesAtEnd;
        const bool isInside = SpaceData::LineClipDoubleNoModifyParam(from.x, from.y, to.x, to.y, a.x, a.y, b.x, b.y,
                                                                     leavesAtStart, leavesAtEnd);
        if (isInside && points_.isEmpty()) points_.add(a);
        if (isInside) points_.add(b);
        if (!isInside || leavesAtEnd) points_.moveTo(runs_);
    }

    std::optional<KtGePoint2d> last_;
    RunPoints points_;
    Chain<Run> runs_;
};

// Makes runs of single pieces that lie in the square, such as dashes.
class Pieces {
public:
    void add(const KtGePoint2d& from, const KtGePoint2d& to) {
        points_.add(from);
        points_.add(to);
        if (points_.count() >= GraphUnitOpt::c_uiMaxCoordArraySize) points_.moveTo(runs_);
    }
    bool isEmpty() const { return points_.isEmpty() && runs_.isEmpty(); }
    Chain<Run> take() { return points_.moveTo(runs_), std::move(runs_); }

private:
    RunPoints points_;
    Chain<Run> runs_;
};

template <class Path>
Chain<Run> runsAlong(const Path& path) {
    Polylines polylines;
    path(polylines);
    return polylines.take();
}
inline SpaceData::stuLinesPropery* newLines(Chain<Run> runs) {
    return newRecord(SpaceData::stuLinesPropery{nullptr, runs.first()}, runs);
}
