// TrueType text: a unit for each character, with its outline and with what it takes to draw it by its font.
#include <cmath>
#include <cstdlib>
#include <cwchar>

#include "inc/KyDoFont.h"
#include "inc/TrueTypeLine.h"
#include "kybase/KyBase.h"
#include "kykernel/builder/Emit.h"
#include "kykernel/builder/Runs.h"

using platform::FixedPoint;

namespace {
// A point of an outline, rounded to whole design units.
struct DesignPoint {
    int x, y;
    explicit DesignPoint(FixedPoint p) : DesignPoint(FixedToIntRound(p.x), FixedToIntRound(p.y)) {}
    DesignPoint(int px, int py) : x(px), y(py) {}
    friend bool operator==(const DesignPoint&, const DesignPoint&) = default;
};
// The point that lies the given number of thirds on the way from a to b.
DesignPoint between(DesignPoint a, DesignPoint b, int thirds) {
    return {a.x + thirds * (b.x - a.x) / 3, a.y + thirds * (b.y - a.y) / 3};
}

// Makes closed contours of cubic curves from an outline: a start, then three points a piece.
class ContourCollector {
public:
    using Contour = SpaceData::stuTrueTypeLoopData;

    // The matrix takes design units to the document. Each point of the outline gives three at most.
    ContourCollector(const KyViewData& view, const KtGeMatrix2d& matrix, std::size_t outlineSize)
        : view_(view), matrix_(matrix) {
        points_.reserve(3 * outlineSize / sizeof(POINTFX));
        types_.reserve(3 * outlineSize / sizeof(POINTFX));
    }

    void start(FixedPoint point) {
        points_.clear();
        types_.clear();
        first_ = last_ = DesignPoint(point);
        add(first_, kPolygon);
    }
    void lineTo(FixedPoint point) { lineTo(DesignPoint(point), kPolygon); }
    void curveTo(FixedPoint control, FixedPoint point) {
        const DesignPoint b(control), c(point);
        add(between(last_, b, 2), kPolygon);
        add(between(b, c, 1), kPolygon);
        add(c, kPolygon);
        last_ = c;
    }
    void close() {
        if (points_.size() < 3) return;
        if (last_ != first_) lineTo(first_, kCurveOnly);
        contours_.append(newContour());
    }
    Chain<Contour>& contours() { return contours_; }

private:
    // Does a point belong to the contour's polygon, too? Its corners are enough for that.
    enum Type : std::uint8_t { kPolygon = 0, kCurveOnly = 1 };

    void lineTo(DesignPoint end, Type type) {
        add(end, kCurveOnly);
        add(last_, kCurveOnly);
        add(end, type);
        last_ = end;
    }
    void add(DesignPoint p, Type type) {
        points_.push_back(toLogic(view_, KtGePoint2d(p.x, p.y).transformBy(matrix_)));
        types_.push_back(type);
    }
    Contour* newContour() const {
        const auto count = static_cast<std::uint32_t>(points_.size());
        Contour contour{};
        contour.types = pooled::newArray<std::uint8_t>(count);
        if (!contour.types) return nullptr;
        std::copy(types_.begin(), types_.end(), contour.types);
        Contour* const made = pooled::newRecord(contour, count, [this](std::size_t i) { return points_[i]; });
        if (!made) pooled::freeArray(contour.types, count);
        return made;
    }

    const KyViewData& view_;
    const KtGeMatrix2d& matrix_;
    DesignPoint first_{0, 0}, last_{0, 0};
    std::vector<KtGePoint2d> points_;
    std::vector<std::uint8_t> types_;
    Chain<Contour> contours_;
};
}  // namespace

bool GraphUnitOpt::GetOtmAscent(CDC* context, double& ascent) {
    const std::optional<double> height = context ? capitalHeight(*context) : std::nullopt;
    ascent = std::floor(height.value_or(0) + 0.5);
    return height.has_value();
}

OUTLINETEXTMETRICW* GraphUnitOpt::ttfGetOutlineTextMetrics(CDC* context) {
    KY_ASSERT(context);
    const HDC dc = context ? context->GetSafeHdc() : nullptr;
    const UINT size = GetOutlineTextMetricsW(dc, 0, nullptr);
    if (size == 0) return nullptr;
    auto metrics = std::make_unique<BYTE[]>(size);
    auto* const result = reinterpret_cast<OUTLINETEXTMETRICW*>(metrics.get());
    return GetOutlineTextMetricsW(dc, size, result) ? metrics.release(), result : nullptr;
}

void GraphUnitOpt::TrueTypeText(const KtGePoint2d& insertion, CString text, TextHorzMode horizontal,
                                TextVertMode vertical, CString face, bool bold, int, int pitchAndFamily, double oblique,
                                double height, double rotation, double widthFactor, bool upsideDown, bool backward,
                                bool mirrored, const KtGeMatrix2d* matrix) {
    const TrueTypeLine line(text, face, bold, pitchAndFamily, height);
    const double xScale = line.scale() * widthFactor, yScale = line.scale();
    KtGePoint2d pen;
    KtGeMatrix2d placement;
    ComputeText(insertion, line.width(widthFactor), horizontal, vertical, height, rotation, oblique, upsideDown,
                backward, mirrored, matrix, pen, placement);

    bool isRotated = !KyT::IsZero(rotation);
    if (matrix) {
        KtGePoint2d origin;
        KtGeVector2d xAxis, yAxis;
        matrix->getCoordSystem(origin, xAxis, yAxis);
        isRotated |= xAxis.angle() != 0;
    }
    const double size = placement.scale();
    for (const TrueTypeLine::Character& c : line.characters()) {
        const stuTrueTypeOutline outline{static_cast<std::uint32_t>(c.glyph->outline.size()), c.glyph->advance, c.code,
                                         c.glyph->outline.data()};
        const KtGeMatrix2d cell = KtGeMatrix2d().setCoordSystem(pen, {xScale, 0}, {0, yScale});
        AddTrueTypeChar(outline, placement * cell, KyDoFont::kEmHeight, isRotated, xScale * size, yScale * size,
                        static_cast<int>(c.code), pitchAndFamily, face, bold, c.isUnderlined, c.charSet);
        pen.x += xScale * c.glyph->advance;
    }
}

void GraphUnitOpt::AddTrueTypeChar(const stuTrueTypeOutline& outline, KtGeMatrix2d matrix, double emHeight,
                                   bool rotated, double xScale, double yScale, int, int pitchAndFamily,
                                   const wchar_t* face, bool bold, bool underline, BYTE charSet) {
    using Record = SpaceData::stuTrueTypePropery;
    KY_ASSERT(emHeight > 0);
    const double advance = outline.advance;
    Corners cell{{{0, 0}, {0, emHeight}, {advance, emHeight}, {advance, 0}}};
    for (KtGePoint2d& corner : cell) corner = toLogic(*view_, corner.transformBy(matrix));
    const UnitPlace box = boxRound(cell);
    emit(box, [&](Unit* unit, void* property) {
        ContourCollector collector(*view_, matrix, outline.size);
        platform::eachContour(outline.data, outline.size, true, collector);

        Record record{};
        setCorners(record, cell);
        record.charSize =
            view_->DlongToLlongDouble(std::max(std::fabs(advance * xScale), std::fabs(emHeight * yScale)));
        record.contours = collector.contours().first();
        record.ttFlags =
            static_cast<std::uint8_t>((isInSquare(box) ? Record::c_inSpace : 0) | (rotated ? 0 : Record::c_upright) |
                                      (bold ? Record::c_bold : 0) | (underline ? Record::c_underline : 0));
        record.charCode = outline.code;
        record.fontHeight = platform::to_int(emHeight);
        record.fontWidth = outline.advance > 0 ? outline.advance : record.fontHeight;
        record.pitchAndFamily = pitchAndFamily;
        record.faceName = face && *face ? wcsdup(face) : nullptr;
        record.charset = charSet;
        record.faceValue = KernelData::Instance()->GetFontCharSet(face);
        auto* const made = newRecord(record, collector.contours());
        if (!made) std::free(record.faceName);
        SpaceData::BulidTrueTypeFill(unit, property, made);
    });
}
