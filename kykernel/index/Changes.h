// The places where an index has changed since its display drew it last.
#pragma once
#include <numeric>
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
            grow(place_, box);
            grow(painted_, moved->second);
        } else if (unit.isStroked() && !isSmall(box)) {
            addStretches(unit, box);
        } else {
            addPart(box);
        }
    }
    // The index moves the unit's box alone. A line or a mark of the permanent grid is painted where its box is now, all
    // else where it was at first, until the unit ends.
    void keepPainted(const Unit& unit) { moved_.try_emplace(&unit, boxOf(unit)); }
    void end(const Unit& unit) { moved_.erase(&unit); }
    void beginPlace() { last_ = nullptr; }  // for the next unit, whatever it belongs to
    void addAll() {
        places_.reset();
        moved_.clear();
    }
    bool isEmpty() const { return places_ && places_->empty(); }
    const std::optional<std::vector<Place>>& places() const { return places_; }
    // The display has drawn them, with pixels of that size in L.
    void forget(double pixel) {
        last_ = nullptr;
        pixel_ = pixel;
        if (places_) return places_->clear();
        std::vector<Place> none;
        none.reserve(kMost);  // no edit may fail halfway for want of memory
        places_ = std::move(none);
    }

private:
    static constexpr std::size_t kMost = 1000;      // places
    static constexpr std::size_t kMostParts = 300;  // from here on an entity has one place, so that others find some

    static Place boxOf(const Unit& unit) {
        const PaintedBox box(unit);
        return {double(box.x1), double(box.y1), double(box.x2), double(box.y2)};
    }
    // It would take longer to draw its parts one by one.
    bool isSmall(const Place& place) const {
        constexpr double kSmall = 64;  // pixels
        return std::max(place.x2 - place.x1, place.y2 - place.y1) <= kSmall * pixel_;
    }

    // Small parts share a place with the one before. An entity may take half of what is left of kMostParts; one more
    // place takes in the rest. True when the part has a place of its own.
    bool addPart(const Place& part) {
        if (place_ == kMost && places_->size() > first_)
            if (const Place both = around(places_->back(), part); isSmall(both)) return places_->back() = both, false;
        if (place_ == kMost && places_->size() < std::midpoint(first_, kMostParts))
            return places_->push_back(part), true;
        return grow(place_, part), false;
    }

    // The box of a large outline may be all that the view shows. So each straight stretch of it is a part, dashed or
    // not, until the entity has a place for the rest: that takes in the whole box.
    void addStretches(const Unit& unit, const Place& box) {
        KtGePoint2d start;
        KtGeVector2d way;  // of the last stretch
        bool isStraight = false;
        const auto addSegment = [&](KtGePoint2d a, KtGePoint2d b) {
            if (way.x == 0 && way.y == 0) way = b - start;  // it begins with a dot
            const auto isOnWay = [&](KtGePoint2d p) {
                const double slack = std::max(pixel_ / 4, 1.0);  // records hold whole numbers
                return std::abs(way.x * (p.y - start.y) - way.y * (p.x - start.x)) <= slack * way.length();
            };
            Place part{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
            if (isStraight && isOnWay(a) && isOnWay(b)) {
                part = around(places_->back(), part);
            } else {
                start = a;
                way = b - a;
                isStraight = addPart(part);
            }
            part.slant = way.x * way.y < 0 ? -1 : 1;
            if (isStraight) places_->back() = part;
            return place_ != kMost;
        };
        if (UnitGeometry(unit).anySegment(addSegment)) grow(place_, box);
    }

    // The place with this number. kMost stands for a new one, or for the last once there are that many.
    void grow(std::size_t& at, const Place& more) {
        if (at == kMost) {
            at = std::min(places_->size(), kMost - 1);
            if (places_->size() < kMost) return places_->push_back(more);
        }
        (*places_)[at] = around((*places_)[at], more);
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
        return {std::min(a.x1, b.x1), std::min(a.y1, b.y1), std::max(a.x2, b.x2), std::max(a.y2, b.y2),
                a == b ? a.slant : 0};
    }

    std::optional<std::vector<Place>> places_;  // nothing: everything has changed, as before the first paint
    double pixel_ = 1;
    const Unit* last_ = nullptr;                   // only compared: it may be gone
    std::size_t first_ = 0;                        // of its entity's places
    std::size_t place_ = kMost, painted_ = kMost;  // those that take in all that follows of it
    std::unordered_map<const Unit*, Place> moved_;
};
