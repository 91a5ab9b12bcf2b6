// 2-D extents that grow point by point, with a flag of their own for each axis. Used wherever something is measured.
#pragma once
#include "kyge/KtGePoint.h"
#include "platform/error.h"

class KyExtents {
public:
    KyExtents() = default;
    KyExtents(const KtGePoint2d& min, const KtGePoint2d& max) { set(min, max); }

    void set(const KtGePoint2d& min, const KtGePoint2d& max) {
        KY_ASSERT(max.x >= min.x);
        KY_ASSERT(max.y >= min.y);
        mMinPoint = min;
        mMaxPoint = max;
        mValidX = mValidY = true;
    }
    void addX(double x) { widen(x, mMinPoint.x, mMaxPoint.x, mValidX); }
    void addY(double y) { widen(y, mMinPoint.y, mMaxPoint.y, mValidY); }
    void addPoint(const KtGePoint2d& p) {
        addX(p.x);
        addY(p.y);
    }
    void addPoint(const KtGePoint3d& p) { addPoint(p.convertXYPlanar2d()); }
    // Does nothing unless the other extents hold a value on both axes.
    void addExt(const KyExtents& other) {
        if (!other.isValid()) return;
        addPoint(other.mMinPoint);
        addPoint(other.mMaxPoint);
    }

    bool isValid() const { return mValidX && mValidY; }
    void setInValid() { mValidX = mValidY = false; }
    KtGePoint2d minPoint() const {
        KY_ASSERT(isValid());
        return mMinPoint;
    }
    KtGePoint2d maxPoint() const {
        KY_ASSERT(isValid());
        return mMaxPoint;
    }

private:
    static void widen(double v, double& min, double& max, bool& valid) {
        if (!valid) min = max = v;
        if (min > v) min = v;
        if (v > max) max = v;
        valid = true;
    }

    KtGePoint2d mMinPoint;
    KtGePoint2d mMaxPoint;
    bool mValidX = false;
    bool mValidY = false;
};
