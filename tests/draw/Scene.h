// Graph units put together by hand, for drawings without an index or a builder. Points are document points; a new view
// shows (0, 0) to its size, one unit a pixel, y upward. Points at halves lie in the middle of their pixels.
#pragma once
#include <cmath>
#include <memory>
#include <vector>

#include "inc/KyViewData.h"

namespace scene {
using Unit = SpaceData::stuGraphUnit;
using Property = Ky::stuLineGraphProperty;
using Kind = SpaceData::GraphUnitKind;
using Line = std::vector<KtGePoint2d>;

// A view of that size, turned about its middle, one unit a pixel.
inline KyViewData turnedView(int width, int height, double angle) {
    KyViewData view(nullptr, width, height);
    const KtGePoint2d centre(width / 2.0, height / 2.0);
    const auto turn = KtGeMatrix2d::rotation(angle, centre);
    const KtGePoint2d a = KtGePoint2d(0, 0).transformBy(turn), b = KtGePoint2d(width, height).transformBy(turn);
    view.ZoomW(a.x, a.y, b.x, b.y, &angle);
    return view;
}

inline Line circle(KtGePoint2d centre, double rx, double ry, double from = 0, double to = 2 * M_PI, int steps = 48) {
    Line out;
    for (int i = 0; i <= steps; ++i) {
        const double angle = from + (to - from) * i / steps;
        out.push_back({centre.x + rx * std::cos(angle), centre.y + ry * std::sin(angle)});
    }
    return out;
}

struct SolidLook {
    bool useBackground = false;
    std::uint8_t alpha = 255;
    bool outline = false;
};

class Scene {
public:
    explicit Scene(const KyViewData& view) : view_(view) {}
    std::vector<Unit*> chains{nullptr, nullptr};  // units come into the last

    // The units that follow have this property.
    Property& property(DWORD rgb, unsigned weight = 0) {
        now_ = &keep(Property());
        now_->color.value = rgb;
        now_->lineWeight = weight;
        return *now_;
    }

    Unit& line(KtGePoint2d from, KtGePoint2d to) {
        Unit& unit = add(SpaceData::kLine, now_, {from, to});
        if ((from.x < to.x) != (from.y < to.y)) unit.flags |= SpaceData::c_uiFlagLineReversed;
        return unit;
    }
    Unit& lines(Kind kind, const std::vector<Line>& runs) {  // polylines, curves, SHX text, hatches
        return add(kind, &keep(SpaceData::stuLinesPropery{now_, chain(runs)}), all(runs));
    }
    Unit& dashed(const std::vector<Line>& dashes, const std::vector<Line>& strokes) {
        return add(SpaceData::kDashedLine, &keep(SpaceData::stuDashedLinePropery{now_, chain(dashes), chain(strokes)}),
                   all(dashes));
    }
    Unit& quartered(Kind kind, KtGePoint2d centre, double rx, double ry) {
        const Line quarter = circle({0, 0}, rx, ry, 0, M_PI / 2, 12);
        auto& dx = keep(std::vector<int>());
        auto& dy = keep(std::vector<int>());
        for (const auto& p : quarter) {
            dx.push_back(view_.DlongToLlong(p.x));
            dy.push_back(view_.DlongToLlong(p.y));
        }
        const KtGePoint2d l = logic(centre);
        return add(kind,
                   &keep(SpaceData::stuQuarteredDisperseCirclePropery{now_, int(l.x), int(l.y),
                                                                      unsigned(quarter.size()), dx.data(), dy.data()}),
                   {{centre.x - rx, centre.y - ry}, {centre.x + rx, centre.y + ry}});
    }

    Unit& solid(const std::vector<Line>& loops, const std::vector<unsigned>& values = {}, SolidLook look = {}) {
        SpaceData::stuLoopData* next = nullptr;
        for (std::size_t i = loops.size(); i-- > 0;) {
            const auto [x, y] = coordinates<double>(loops[i]);
            const auto [x1, x2] = std::minmax_element(x, x + loops[i].size());
            const auto [y1, y2] = std::minmax_element(y, y + loops[i].size());
            next = &keep(SpaceData::stuLoopData{true, unsigned(loops[i].size()), x, y, unsigned(*x1), unsigned(*y1),
                                                unsigned(*x2), unsigned(*y2), i < values.size() ? values[i] : 0, next});
        }
        return add(SpaceData::kSolidFill,
                   &keep(SpaceData::stuSolidFillPropery{now_, next, look.useBackground, look.alpha, look.outline}),
                   all(loops));
    }
    // Of any kind, with nothing to draw.
    Unit& empty(Kind kind, const Line& within) {
        struct Record {
            void* property;
            std::uint64_t fields[15];
        };
        return add(kind, &keep(Record{now_, {}}), within);
    }

protected:
    template <class T>
    T& keep(T value) {
        auto kept = std::make_shared<T>(std::move(value));
        kept_.push_back(kept);
        return *kept;
    }
    KtGePoint2d logic(KtGePoint2d p) const { return {view_.DxToLxDouble(p.x), view_.DyToLyDouble(p.y)}; }
    Unit& add(Kind kind, void* record, const Line& within) {
        Unit& unit = keep(Unit{});
        unit.property = record;
        unit.flags = kind;
        unit.x1 = unit.y1 = ~0u;
        for (const KtGePoint2d& p : within) {
            const unsigned x = unsigned(logic(p).x), y = unsigned(logic(p).y);
            unit.x1 = std::min(unit.x1, x), unit.x2 = std::max(unit.x2, x);
            unit.y1 = std::min(unit.y1, y), unit.y2 = std::max(unit.y2, y);
        }
        unit.extent = std::max(unit.x2 - unit.x1, unit.y2 - unit.y1);
        Unit** end = &chains.back();
        while (*end) end = &(*end)->nextResult;
        return *end = &unit, unit;
    }
    static Line all(const std::vector<Line>& runs) {
        Line out;
        for (const Line& run : runs) out.insert(out.end(), run.begin(), run.end());
        return out;
    }
    template <class T>
    std::pair<T*, T*> coordinates(const Line& line) {
        auto& x = keep(std::vector<T>());
        auto& y = keep(std::vector<T>());
        for (const KtGePoint2d& p : line) {
            x.push_back(T(logic(p).x));
            y.push_back(T(logic(p).y));
        }
        return {x.data(), y.data()};
    }
    SpaceData::stuPointRunUnit* chain(const std::vector<Line>& runs) {
        SpaceData::stuPointRunUnit* next = nullptr;
        for (std::size_t i = runs.size(); i-- > 0;) {
            const auto [x, y] = coordinates<unsigned>(runs[i]);
            next = &keep(SpaceData::stuPointRunUnit{unsigned(runs[i].size()), x, y, next});
        }
        return next;
    }

private:
    const KyViewData& view_;
    std::vector<std::shared_ptr<void>> kept_;
    Property* now_ = nullptr;
};
}  // namespace scene
