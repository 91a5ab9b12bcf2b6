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

    // What the unit paints now. Units of one entity that come one after the other share a place, and the last place
    // grows once there are many.
    void add(const Unit& unit) {
        if (!places_) return;
        if (!last_ || (unit.prev != last_ && unit.next != last_)) {
            joinLast();
            place_ = painted_ = kMost;
        }
        last_ = &unit;
        grow(place_, placeOf(unit));
        if (const auto moved = moved_.find(&unit); moved != moved_.end()) grow(painted_, moved->second);
    }
    // The index moves the unit's box alone. A line or a mark of the permanent grid is painted where its box is now, all
    // else where it was at first, until the unit ends.
    void keepPainted(const Unit& unit) { moved_.try_emplace(&unit, placeOf(unit)); }
    void end(const Unit& unit) { moved_.erase(&unit); }
    void beginPlace() { last_ = nullptr; }  // for the next unit, whatever it belongs to
    void addAll() {
        places_.reset();
        moved_.clear();
    }
    bool isEmpty() const { return places_ && places_->empty(); }
    const std::optional<std::vector<Place>>& places() const { return places_; }
    void forget() {
        last_ = nullptr;
        if (places_) return places_->clear();
        std::vector<Place> none;
        none.reserve(kMost);  // no edit may fail halfway for want of memory
        places_ = std::move(none);
    }

private:
    static constexpr std::size_t kMost = 1000;  // places

    // Of a single line, dashed or not; 0 of everything else.
    static int slantOf(const Unit& unit) {
        if (unit.kind() != SpaceData::kLine && unit.kind() != SpaceData::kDashedLine) return 0;
        const bool falls = unit.flags & SpaceData::c_uiFlagLineReversed;
        const double w = double(unit.x2) - unit.x1, h = double(unit.y2) - unit.y1;
        const bool isStraight = UnitGeometry(unit).everyPoint([&](KtGePoint2d p) {
            const double x = p.x - unit.x1, y = falls ? unit.y2 - p.y : p.y - unit.y1;
            return std::abs(x * h - y * w) <= w + h;  // all are whole numbers, rounded down
        });
        return !isStraight ? 0 : falls ? -1 : 1;
    }

    // The slant takes a while, and is of no use among many places.
    Place placeOf(const Unit& unit) const {
        const PaintedBox box(unit);
        const bool isOfMany = places_ && places_->size() == kMost;
        return {double(box.x1), double(box.y1), double(box.x2), double(box.y2), isOfMany ? 0 : slantOf(unit)};
    }

    // The place with this number. kMost stands for a new one, or for the last once there are that many.
    void grow(std::size_t& at, const Place& more) {
        if (at == kMost && places_->size() < kMost) {
            at = places_->size();
            return places_->push_back(more);
        }
        Place& place = (*places_)[std::min(at, kMost - 1)];
        place = around(place, more);
    }

    // An entity that was removed and built anew where it was needs one place, not two. So the last two are joined where
    // that leaves no more to draw; once there are kMost, the last one takes in all that follows.
    void joinLast() {
        if (places_->size() < 2 || places_->size() == kMost) return;
        const Place last = places_->back(), before = places_->end()[-2], both = around(before, last);
        if (sizeOf(both) > sizeOf(before) + sizeOf(last)) return;
        places_->pop_back();
        places_->back() = both;
    }
    static Place around(const Place& a, const Place& b) {
        return {std::min(a.x1, b.x1), std::min(a.y1, b.y1), std::max(a.x2, b.x2), std::max(a.y2, b.y2),
                a == b ? a.slant : 0};
    }
    // How much is drawn anew there; along a slanted line that is only a strip.
    static double sizeOf(const Place& place) {
        const double w = place.x2 - place.x1 + 1, h = place.y2 - place.y1 + 1;
        return place.slant ? std::max(w, h) : w * h;
    }

    std::optional<std::vector<Place>> places_;     // nothing: everything has changed, as before the first paint
    const Unit* last_ = nullptr;                   // only compared: it may be gone
    std::size_t place_ = kMost, painted_ = kMost;  // those of its entity
    std::unordered_map<const Unit*, Place> moved_;
};
