// A view of a coast, smoothed and with line widths: 20,000 islands whose vertices lie closer than a pixel, each filled
// and then lined by short polylines. They reach beyond the view, and together have about 2 million vertices.
#include "bench/common/CairoPicture.h"
#include "bench/common/Measure.h"
#include "bench/common/View.h"
#include "inc/KyExtents.h"
#include "inc/SpaceDataForGet.h"

namespace {
using namespace bench;
using Outline = std::vector<KtGePoint2d>;

// Adds what lies between two points, and the second: the middle moves aside, and both halves go on in the same way.
void shore(Outline& outline, KtGePoint2d from, KtGePoint2d to, std::mt19937& random) {
    constexpr double kFinest = 0.4, kRoughness = 0.9;
    const KtGeVector2d d = to - from;
    if (d.length() > kFinest) {
        const double aside = (random() / double(std::mt19937::max()) - 0.5) * kRoughness;
        const KtGePoint2d middle = from + d / 2 + KtGeVector2d(-d.y, d.x) * aside;
        shore(outline, from, middle, random);
        shore(outline, middle, to, random);
    } else {
        outline.push_back(to);
    }
}
// Few are large, most are as small as a pixel.
const std::vector<Outline>& islands() {
    static const std::vector<Outline> all = [] {
        std::mt19937 random(1);
        std::vector<Outline> islands;
        for (const Line& place : lines(20'000, 0, 0, 20)) {
            const double radius = 120 / std::sqrt(islands.size() + 1.0);
            Outline& outline = islands.emplace_back();
            const auto corner = [&](int i) {
                return place.from + KtGeVector2d(std::cos(i * M_PI / 3), std::sin(i * M_PI / 3)) * radius;
            };
            for (int i = 0; i < 6; ++i) shore(outline, corner(i), corner(i + 1), random);
        }
        return islands;
    }();
    return all;
}
// The island's whole border in pieces, each from the end of the one before it.
template <class Draw>
void eachPiece(const Outline& island, Draw draw) {
    constexpr std::size_t kEdges = 12;
    for (std::size_t i = 0; i < island.size(); i += kEdges) {
        Outline piece;
        for (std::size_t k = i; k <= std::min(i + kEdges, island.size()); ++k)
            piece.push_back(island[k % island.size()]);
        draw(piece);
    }
}

struct Here : View {
    Here() {
        setForm(true, true);
        build(islands(), [](GraphUnitOpt& builder, const Outline& island) {
            KyExtents box;
            GraphUnitOpt::stuLoop loop;
            for (const KtGePoint2d& p : island) loop.points.append(p), box.addPoint(p);
            const KtGePoint2d min = box.minPoint(), max = box.maxPoint();
            loop.minX = min.x, loop.minY = min.y, loop.maxX = max.x, loop.maxY = max.y;
            builder.SolidFill({loop}, min.x, min.y, max.x, max.y, false, 255, false);
            eachPiece(island, [&](const Outline& piece) { builder.Lines(piece, false, false); });
        });
    }
    void pick(KtGePoint2d at) { delete KyDisplay::GetDataFromPoint(at.x, at.y, display, 0); }
};
struct Cairo : CairoPicture {
    Cairo() : CairoPicture(true) {}
    void redraw() {
        for (const Outline& island : islands()) {
            loop(island);
            cairo_fill(context);
            eachPiece(island, [&](const Outline& piece) {
                for (const KtGePoint2d& p : piece) cairo_line_to(context, p.x, p.y);
                cairo_stroke(context);
            });
        }
    }
};
}  // namespace

void bench::benchmarks() {
    compare<Here, Cairo>("A redraw of a coast with 2 million vertices", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
    measure("A pan by 16 pixels along this coast", [](State& state) { kept<Here>().measurePans(state); });
    measure("The same, plain", [](State& state) {
        Here& drawing = kept<Here>();
        drawing.setForm(false, false);
        drawing.measurePans(state);
        drawing.setForm(true, true);
    });
    measure("A click that picks one of its lines", [](State& state) {
        Here& drawing = kept<Here>();
        std::size_t island = 0;
        for (auto _ : state) drawing.pick(islands()[island++ % 1000].front());
    });
}
