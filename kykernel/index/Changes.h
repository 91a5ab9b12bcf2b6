// The places where an index has changed since its display drew it last.
#pragma once
#include <unordered_map>
#include <utility>

#include "kykernel/index/Box.h"
#include "kykernel/index/UnitGeometry.h"

class Changes {
public:
    using Unit = SpaceData::stuGraphUnit;
    using Place = SpaceData::ChangedPlace;

    // What the unit paints now. Units of one entity that come one after the other share their places.
    void add(const Unit& unit) {
        if (!places_) return;
        if (!last_ || (unit.prev != last_ && unit.next != last_)) {
            joinLast();
            first_ = places_->size();
            place_ = painted_ = kMost;
        }
        last_ = &unit;
        const Place box = boxOf(unit);
        if (const auto moved = moved_.find(&unit); moved != moved_.end()) {
            place_ = grow(place_, box);
            painted_ = grow(painted_, moved->second);
        } else if (!sight_.overlaps(box)) {
            return;
        } else if (unit.isStroked() && !isSmall(box)) {
            addStretches(unit);
        } else if (isWideLine(unit) && !isSmall(box)) {
            addPart(alongDiagonal(unit, box));
        } else {
            addPart(box);
        }
    }
    // The index moves the unit's box alone. A line or a mark of the permanent grid is painted where its box is now, all
    // else where it was at first, until the unit ends.
    void keepPainted(const Unit& unit) { moved_.try_emplace(&unit, boxOf(unit)); }
    void end(const Unit& unit) { moved_.erase(&unit); }
    // For the next unit, whatever it belongs to. Without places the last unit stays: it alone tells that something out
    // of sight has changed.
    void beginPlace() {
        if (places_ && !places_->empty()) last_ = nullptr;
    }
    void addAll() {
        places_.reset();
        moved_.clear();
    }
    bool isEmpty() const { return places_ && places_->empty() && !last_; }  // the last one may lie out of sight
    const std::optional<std::vector<Place>>& places() const { return places_; }
    // The display has drawn them. It shows that area, with pixels of that size in L. A pan or a zoom draws all that
    // comes into sight anew, so from now on places are noted up to half the area's size around it.
    void forget(const SpaceData::DisplayArea& shown, double pixel) {
        const double w = (shown.x2 - shown.x1) / 2, h = (shown.y2 - shown.y1) / 2;
        sight_ = {shown.x1 - w, shown.y1 - h, shown.x2 + w, shown.y2 + h};
        last_ = nullptr;
        pixel_ = pixel;
        if (places_) return places_->clear();
        std::vector<Place> none;
        none.reserve(kMost);  // no edit may fail halfway for want of memory
        places_ = std::move(none);
    }

private:
    static constexpr std::size_t kMost = 1000;  // places

    static Place boxOf(const Unit& unit) {
        const PaintedBox box(unit);
        return {double(box.x1), double(box.y1), double(box.x2), double(box.y2)};
    }
    // It would take longer to draw its parts one by one.
    bool isSmall(const Place& place) const {
        constexpr double kSmall = 64;  // pixels
        return std::max(place.x2 - place.x1, place.y2 - place.y1) <= kSmall * pixel_;
    }

    // Small parts share a place with the one before.
    void addPart(const Place& part) {
        if (places_->size() > first_)
            if (const Place both = around(places_->back(), part); isSmall(both)) return void(places_->back() = both);
        grow(kMost, part);
    }

    static bool isWideLine(const Unit& unit) {
        return unit.kind() == SpaceData::kPlLineFill || unit.kind() == SpaceData::kPlDashedLineFill;
    }
    // The box with the diagonal that the unit follows more closely.
    static Place alongDiagonal(const Unit& unit, const Place& box) {
        const double w = box.x2 - box.x1, h = box.y2 - box.y1;
        double rising = 0, falling = 0;
        UnitGeometry(unit).everyPoint([&](const KtGePoint2d& p) {
            rising = std::max(rising, std::abs((p.x - box.x1) * h - (p.y - box.y1) * w));
            falling = std::max(falling, std::abs((p.x - box.x1) * h - (box.y2 - p.y) * w));
            return true;
        });
        const int slant = rising <= falling ? 1 : -1;
        return {box.x1, box.y1, box.x2, box.y2, slant, std::min(rising, falling) / std::hypot(w, h)};
    }

    // Part of an outline that hardly bends.
    struct Stretch {
        KtGePoint2d start, end;
        double bend = 0;  // how far at most it strays from the line between its ends

        bool goesOnTo(const KtGePoint2d& to, double mostBend) {
            const KtGeVector2d before = end - start, next = to - end;
            if (before.x * next.x < 0 || before.y * next.y < 0) return false;  // it would leave the box round its ends
            const double more = std::abs(before.x * next.y - before.y * next.x) / std::max(start.distanceTo(to), 1.0);
            if (bend + more > mostBend) return false;
            end = to;
            bend += more;
            return true;
        }
        // Takes in what is painted up to so far beside the stretch. That makes the box wider, and its diagonal may then
        // lie as far from the line between the ends.
        Place place(double beside) const {
            const auto [left, right] = std::minmax(start.x, end.x);
            const auto [bottom, top] = std::minmax(start.y, end.y);
            const int slant = (end.x - start.x) * (end.y - start.y) < 0 ? -1 : 1;
            return {left - beside, bottom - beside, right + beside, top + beside, slant, bend + 2 * beside};
        }
    };
    // Turned views draw a circle's chords along their own axes. Those may lie up to the height of the arc over a chord
    // beside the stored ones.
    static double chordsStray(const Unit& unit) {
        if (unit.kind() != SpaceData::kQuarteredDisperseCircle) return 0;
        const unsigned chords = unit.record<SpaceData::stuQuarteredDisperseCirclePropery>().count - 1;
        return (unit.x2 - unit.x1) / 2.0 * (1 - std::cos(M_PI / 4 / chords));
    }

    // The box of a large outline may be all that the view shows. So each stretch of it that is in sight is a part,
    // dashed or not.
    void addStretches(const Unit& unit) {
        const double beside = chordsStray(unit);
        const Box sight{sight_.x1 - beside, sight_.y1 - beside, sight_.x2 + beside, sight_.y2 + beside};
        std::optional<Stretch> stretch;
        UnitGeometry(unit).anySegment([&](const KtGePoint2d& a, const KtGePoint2d& b) {
            const Box box{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
            if (!sight.overlaps(box)) return false;
            if (stretch && stretch->goesOnTo(a, pixel_) && stretch->goesOnTo(b, pixel_)) return false;
            if (stretch) addPart(stretch->place(beside));
            stretch = {a, b};
            return false;
        });
        if (stretch) addPart(stretch->place(beside));
    }

    // Returns the number of the place. kMost stands for a new one, or for the last once there are that many.
    std::size_t grow(std::size_t at, const Place& more) {
        if (at == kMost && places_->size() < kMost) return places_->push_back(more), places_->size() - 1;
        at = std::min(at, kMost - 1);
        (*places_)[at] = around((*places_)[at], more);
        return at;
    }

    // An entity that was removed and built anew where it was needs one place, not two. So the last two are joined where
    // one takes in the other; once there are kMost, the last one takes in all that follows.
    void joinLast() {
        if (places_->size() < 2 || places_->size() == kMost) return;
        const Place last = places_->back(), before = places_->end()[-2], both = around(before, last);
        if (both != before && both != last) return;
        places_->pop_back();
        places_->back() = both;
    }
    static Place around(const Place& a, const Place& b) {
        if (a == b) return a;
        return {std::min(a.x1, b.x1), std::min(a.y1, b.y1), std::max(a.x2, b.x2), std::max(a.y2, b.y2)};
    }

    std::optional<std::vector<Place>> places_;  // nothing: everything has changed, as before the first paint
    Box sight_{};
    double pixel_ = 1;
    const Unit* last_ = nullptr;                   // only compared: it may be gone
    std::size_t first_ = 0;                        // of its entity's places
    std::size_t place_ = kMost, painted_ = kMost;  // those that take in all that follows of it
    std::unordered_map<const Unit*, Place> moved_;
};
