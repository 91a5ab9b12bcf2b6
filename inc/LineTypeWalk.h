// How the elements of a line type follow each other along one segment, and where one with texts or shapes runs on. The
// dash functions and the builder lay their pieces over this walk.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <span>

#include "inc/KernelType.h"
#include "kyge/KtGePoint.h"

class LineTypeWalk {
public:
    // The elements of a line type, repeated without end.
    struct Pattern {
        std::span<const double> lengths;                                    // in the units of the segment
        const std::vector<Ky::stuComplexLineTypeUnit>* lineType = nullptr;  // null for a simple one

        int count() const { return static_cast<int>(lengths.size()); }
        int after(int i) const { return i + 1 < count() ? i + 1 : 0; }
        int before(int i) const { return (i > 0 ? i : count()) - 1; }
        double lengthOf(int i) const { return std::fabs(lengths[i]); }
        bool hasItem(int i) const { return lineType && (*lineType)[i].hasItem(); }
        // Dashes are drawn, and dots, which are given as 0. Those at whose place the next dash or dot begins add
        // nothing to it and are left out: many patterns are padded with zeros.
        bool isDrawn(int i) const {
            const auto isInk = [this](int k) { return lengths[k] > 0 || (lengths[k] == 0 && !hasItem(k)); };
            return lengths[i] > 0 || (isInk(i) && !isInk(after(i)));
        }
        bool isSolid() const {  // one element, or zeros alone
            return count() < 2 || std::ranges::all_of(lengths, [](double length) { return length == 0; });
        }
        // Texts and shapes that stand in one place are one sign. It is drawn with its last part, the only one that may
        // have a length.
        bool endsSign(int i) const { return hasItem(i) && !(lengths[i] == 0 && hasItem(after(i))); }
        template <class DrawItem>
        void drawSign(int last, DrawItem drawItem) const {
            int i = last;
            while (lengths[before(i)] == 0 && hasItem(before(i))) i = before(i);
            for (; i != last; i = after(i)) drawItem(i);
            drawItem(last);
        }
        // How much of the gap after a sign is its own. Two share the gap between them.
        double gapAfter(int i) const {
            const int next = after(i);
            if (!(lengths[next] < 0) || hasItem(next)) return 0;
            return lengthOf(next) / (hasItem(after(next)) ? 2 : 1);
        }
        // Where a text or shape has no room, a line of dots runs on in dots. They are as close as its own, but between
        // a fiftieth and a tenth of the pattern apart, so that small figures are seen. 0 for a line that runs on solid:
        // one with a dash, or without dots.
        double dotsApart() const {
            double whole = 0;
            for (const double length : lengths) whole += std::fabs(length);
            double apart = whole / 10;
            bool hasDots = false;
            for (int i = 0; i < count(); ++i) {
                if (lengths[i] > 0) return 0;
                if (!isDrawn(i)) continue;
                hasDots = true;
                if (isDrawn(after(after(i)))) apart = std::min(apart, lengthOf(after(i)));
            }
            return hasDots ? std::max(apart, whole / 50) : 0;
        }
        // Draws the line where a text or shape has no room. A line of dots has one at `to`, but none at `from`.
        template <class Draw>
        void runOn(double from, double to, Draw draw) const {
            const double apart = dotsApart();
            if (apart == 0) return draw(from, to);
            const double steps = std::ceil((to - from) / apart);
            for (double i = 1; i <= steps; ++i) {
                const double at = std::lerp(from, to, i / steps);
                draw(at, at);
            }
        }
    };
    // An element by its distances from the segment's start. One that began on the segment before has a negative begin,
    // and the last one ends at the segment's end or beyond it.
    struct Element {
        int index;
        double begin, end;
    };

    static constexpr std::size_t kMost = 3000;  // the usual limit for the elements on a segment

    LineTypeWalk(const KtGePoint2d& from, const KtGePoint2d& to)
        : from_(from), to_(to), length_(from.distanceTo(to)), along_((to - from) / length_) {}

    double length() const { return length_; }
    bool isLast(const Element& element) const { return !(element.end < length_); }
    // The point at a distance from the start. A negative one lies on the line before the segment; for one beyond the
    // end the answer is the end.
    KtGePoint2d at(double distance) const { return distance < length_ ? from_ + along_ * distance : to_; }

    // Visits the elements in turn, from the first, of which a part may be used up, to the one that reaches the
    // segment's end, but no more than `most`. Returns where the last one ends.
    template <class Visit>
    double elements(const Pattern& pattern, int first, double used, std::size_t most, Visit visit) const {
        double end = -used;
        for (int i = first; most > 0 && end < length_; --most, i = pattern.after(i)) {
            const double begin = end;
            end += pattern.lengthOf(i);
            visit(Element{i, begin, end});
        }
        return end;
    }

    // Lays a line type with texts or shapes that begins anew with the segment. A text or shape is drawn only when the
    // element after it lies on the segment, too, or the share of it that `room` gives.
    //
    // The gap that the line type begins with is drawn, unless a text or shape that has no dash lies in it or at its
    // end, or the line is one of dots. Where the line ends in a gap, or its last text or shape has no room, it runs on
    // to its end from the last dash, or from the last text or shape with its gap, unless no more than `slack` is left.
    // All other gaps stay open.
    template <class Draw, class DrawItem>
    void layItems(const Pattern& pattern, std::size_t most, double room, double slack, Draw draw,
                  DrawItem drawItem) const {
        const double end = length_ - slack;
        double reached = 0;
        const double laid = elements(pattern, 0, 0, most, [&](const Element& e) {
            if (!(e.end < end)) return;
            const int next = pattern.after(e.index);
            const bool hasItem = pattern.hasItem(e.index);
            const bool isFirstGap = e.begin == 0 && pattern.lengths[0] < 0 && !hasItem &&
                                    (!pattern.hasItem(next) || pattern.isDrawn(next)) && pattern.dotsApart() == 0;
            const bool isDrawn = pattern.isDrawn(e.index) || isFirstGap;
            if (hasItem && e.end + room * pattern.lengthOf(next) < length_ && pattern.endsSign(e.index)) {
                pattern.drawSign(e.index, [&](int i) { drawItem(i, e.begin); });
                reached = e.end + pattern.gapAfter(e.index);
            }
            if (isDrawn) draw(e.begin, e.end);
            if (isDrawn || (!hasItem && pattern.isDrawn(next))) reached = e.end;
        });
        if (!(reached < end)) return;
        if (laid < length_)
            draw(reached, length_);
        else
            pattern.runOn(reached, length_, draw);
    }

private:
    KtGePoint2d from_, to_;
    double length_;
    KtGeVector2d along_;
};
