// From logic coordinates, in which records hold their geometry, to the pixels of a target. Up and down: rows counted
// from the bottom and from the top.
#pragma once
#include <memory>
#include <span>
#include <typeinfo>
#include <vector>

#include "inc/KyCDCViewData.h"
#include "platform/area.h"

namespace kydraw {
template <class Number>
struct Coords {  // a polyline or an outline
    unsigned count;
    const Number* x;
    const Number* y;
};
using Points = std::vector<POINT>;

class ViewMap {
public:
    virtual ~ViewMap() = default;
    virtual POINT up(double lx, double ly) const = 0;
    virtual POINT down(double lx, double ly) const = 0;
    virtual KtGePoint2d exact(double lx, double ly) const = 0;                         // down, not truncated
    virtual KtGePoint2d picture(double lx, double ly) const { return exact(lx, ly); }  // of characters and images
    // Down and exact: a whole number is the middle of a pixel, of the one that whole points have there.
    virtual platform::RealPoint middle(double lx, double ly) const = 0;
    // A whole run in the index square, as whole logic points. The points stay in the list until it is used again.
    virtual std::span<const POINT> up(const Coords<unsigned>& run, Points& list) const = 0;
    virtual std::span<const POINT> down(const Coords<unsigned>& run, Points& list) const = 0;
    virtual std::span<const POINT> down(const Coords<double>& run, Points& list) const = 0;
    virtual double length(double l) const = 0;
    virtual COLORREF background() const = 0;
    virtual void* display() const { return nullptr; }  // whose view it is, if any

    bool isTurned() const { return up(0, kFar).x != up(0, 0).x; }  // a view turned upside down counts as not turned
    bool isUpright() const { return !isTurned() && up(kFar, 0).x > up(0, 0).x; }

private:
    static constexpr double kFar = SpaceData::c_uiX2;
};

// The view's own pixels.
class ViewAdapter : public KyXorDrawViewData {
public:
    explicit ViewAdapter(const KyXorDrawViewData& view) : KyXorDrawViewData(view) {}
    void* display() const { return view_.DisplayHandle(); }
    platform::RealPoint exactUp(double lx, double ly) const {
        const KtGePoint2d p = view_.Display_LpointToMemBmpPoint(lx, ly);
        return {p.x, p.y};
    }
    platform::RealPoint middle(double lx, double ly) const {
        const platform::RealPoint up = exactUp(lx, ly);
        return {up.x - 0.5, view_.GetVylongJs() + 0.5 - up.y};
    }
    // An unturned view's place in the drawing counts in whole pixels here, so that pictures and lines move by the same
    // when the view is panned.
    KtGePoint2d picture(double lx, double ly) const {
        if (view_.IsViewRotation()) return {LxToVVxEx(lx, ly), LyToVVyEx(lx, ly)};
        return {view_.Display_LxToVVxDoubleExOnRotation(lx), view_.Display_LyToVVyDoubleExOnRotation(ly)};
    }
};
inline platform::RealPoint middleOn(const ViewAdapter& view, double lx, double ly) { return view.middle(lx, ly); }
inline platform::RealPoint middleOn(const KyCDCViewData& device, double lx, double ly) {
    return {device.LxToVVxEx(lx, ly) - 0.5, device.LyToVVyEx(lx, ly) + 0.5};
}

// Adapter: const KyCDCViewData& for any, or one of its classes, whose conversions are then compiled into the loops.
template <class Adapter>
class AdapterMap : public ViewMap {
public:
    explicit AdapterMap(Adapter adapter) : adapter_(adapter) {}
    POINT up(double lx, double ly) const override { return {adapter_.LxToVVx(lx, ly), adapter_.LyToMemBmpVy(lx, ly)}; }
    POINT down(double lx, double ly) const override { return {adapter_.LxToVVx(lx, ly), adapter_.LyToVVy(lx, ly)}; }
    KtGePoint2d exact(double lx, double ly) const override {
        return {adapter_.LxToVVxEx(lx, ly), adapter_.LyToVVyEx(lx, ly)};
    }
    platform::RealPoint middle(double lx, double ly) const override { return middleOn(adapter_, lx, ly); }
    std::span<const POINT> up(const Coords<unsigned>& run, Points& list) const override {
        return converted(run, list, [this](int lx, int ly) {
            return POINT{adapter_.LxToVVx(lx, ly), adapter_.LyToMemBmpVy(lx, ly)};
        });
    }
    std::span<const POINT> down(const Coords<unsigned>& run, Points& list) const override { return below(run, list); }
    std::span<const POINT> down(const Coords<double>& run, Points& list) const override { return below(run, list); }
    double length(double l) const override { return adapter_.LlongToVlongEx(l); }
    COLORREF background() const override { return adapter_.GetBkColor(); }

protected:
    Adapter adapter_;

private:
    template <class Number>
    std::span<const POINT> below(const Coords<Number>& run, Points& list) const {
        return converted(run, list, [this](int lx, int ly) {
            return POINT{adapter_.LxToVVx(lx, ly), adapter_.LyToVVy(lx, ly)};
        });
    }
    template <class Number, class Convert>
    static std::span<const POINT> converted(const Coords<Number>& run, Points& list, Convert convert) {
        if (list.size() < run.count) list.resize(run.count);
        for (unsigned i = 0; i < run.count; ++i) list[i] = convert(whole(run.x[i]), whole(run.y[i]));
        return {list.data(), run.count};
    }
    static int whole(unsigned l) { return static_cast<int>(l); }
    static int whole(double l) { return platform::to_int(l); }
};

// Onto the view's own picture, in whole pixels.
class BitmapMap final : public AdapterMap<ViewAdapter> {
public:
    explicit BitmapMap(const KyXorDrawViewData& view) : AdapterMap(ViewAdapter(view)) {}
    explicit BitmapMap(const KyViewData& view) : BitmapMap(KyXorDrawViewData(&view)) {}
    void* display() const override { return adapter_.display(); }
    KtGePoint2d picture(double lx, double ly) const override { return adapter_.picture(lx, ly); }
};

// Through the view's own adapter come the view's own pixels. One that a host derives from it may have others.
inline std::unique_ptr<ViewMap> mapOf(const KyCDCViewData& device) {
    if (typeid(device) != typeid(KyXorDrawViewData)) return std::make_unique<AdapterMap<const KyCDCViewData&>>(device);
    return std::make_unique<BitmapMap>(static_cast<const KyXorDrawViewData&>(device));
}

// The same for what is smoothed, which has exact points: pixel 0 reaches from 0 to 1.
class ExactMap final : public AdapterMap<ViewAdapter> {
public:
    explicit ExactMap(const KyXorDrawViewData& view) : AdapterMap(ViewAdapter(view)) {}
    void* display() const override { return adapter_.display(); }
    platform::RealPoint exactUp(double lx, double ly) const { return adapter_.exactUp(lx, ly); }
    template <class Number>
    void exactUp(const Coords<Number>& run, platform::Figure& list) const {
        list.resize(run.count);
        for (unsigned i = 0; i < run.count; ++i) list[i] = adapter_.exactUp(run.x[i], run.y[i]);
    }
};
}  // namespace kydraw
