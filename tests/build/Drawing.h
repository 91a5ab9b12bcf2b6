// A display without a window and a builder on it. L is the document, point for point, and a pixel is 1024 units, so
// that tests can say what records hold in the numbers that they gave.
#pragma once
#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"
#include "tests/Host.h"

namespace drawing {
using Unit = SpaceData::stuGraphUnit;
using Points = std::vector<KtGePoint2d>;
constexpr double kSide = SpaceData::c_uiX2;

// "0,0 4,0 | 7,2 9,2": the runs, one after the other.
template <class Run>
std::string text(const Run* run) {
    std::ostringstream out;
    for (; run; run = run->next) {
        for (unsigned i = 0; i < run->count; ++i) out << (i ? " " : "") << run->x[i] << ',' << run->y[i];
        if (run->next) out << " | ";
    }
    return out.str();
}

struct Drawing {
    explicit Drawing(bool toIndex = true) : builder(display, toIndex) {
        KyViewData& view = *builder.GetViewData();
        view.SetDxy1(0, 0);
        view.SetDscale(1);
        view.SetVscale(1.0 / 1024);
        look.graphProperty = &property;
        look.unitFlags = 0x10000;
        begin(1);
    }
    Drawing(const Drawing&) = delete;
    ~Drawing() { KyDisplay::Release(display); }

    void begin(std::int64_t entity) {
        builder.ReInitOpt(entity);
        builder.SetDisplayParam(&look);
    }
    void setPattern(std::vector<double> pattern) {
        look.dashPattern = std::move(pattern);
        look.patternLength = 0;
        for (const double l : look.dashPattern) look.patternLength += std::fabs(l);
    }

    // The last unit, and its record.
    const Unit* unit() const { return builder.GetLastGraphUnitData(); }
    template <class Record>
    const Record& record() const {
        return unit()->template record<Record>();
    }

private:
    static void* newDisplay() {
        static const bool isStarted = (Ky::InitKernel(new host::Kernel), true);
        (void)isStarted;
        return KyDisplay::InitDisplay(nullptr);
    }

public:
    Ky::stuLineGraphProperty property;
    Ky::stuDisplayParam look;
    void* const display = newDisplay();
    GraphUnitOpt builder;
};
}  // namespace drawing
