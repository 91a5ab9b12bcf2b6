// Where a line of text lies, whatever its font.
#include <algorithm>

#include "inc/GraphUnitOpt.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyBase.h"
#include "kyge/KtGeCurve2d.h"

bool GraphUnitOpt::ComputeText(const KtGePoint2d& insertion, double width, TextHorzMode horizontal,
                               TextVertMode vertical, double height, double rotation, double oblique, bool upsideDown,
                               bool backward, bool, const KtGeMatrix2d* matrix, KtGePoint2d& start,
                               KtGeMatrix2d& placement) {
    const auto mirror = [&](const KtGeVector2d& axis) {
        return KtGeMatrix2d::mirroring(KtGeLineSeg2d(insertion, insertion + axis));
    };
    placement = KtGeMatrix2d::rotation(rotation, insertion);
    if (upsideDown) placement *= mirror({1, 0});
    if (backward) placement *= mirror({0, 1});

    start = insertion;
    if (horizontal == kTextCenter || horizontal == kTextMid) start.x -= width / 2;
    if (horizontal == kTextRight) start.x -= width;
    if (vertical == kTextVertMid) start.y -= height / 2;
    if (vertical == kTextTop) start.y -= height;

    // An angle at which the letters would lie flat on the base line is ignored.
    const bool isFlat = KyT::IsZero(std::remainder(oblique - KyBase::kPI / 2, KyBase::kPI), 0.001);
    if (!KyT::IsZero(oblique) && !isFlat) placement *= KtGeMatrix2d::shear(std::tan(oblique), 0, start);
    if (matrix) placement = *matrix * placement;
    return true;
}

bool GraphUnitOpt::IsHz(const CString& text) {
    const CStringA bytes = KyShxFilesManage::ProcUnicode(text, 0);
    return std::ranges::any_of(bytes.view(), [](char c) { return IsDBCSLeadByteEx(0, static_cast<unsigned char>(c)); });
}

bool GraphUnitOpt::IsHz2(const unsigned short* text) {
    CString wide;
    for (; *text; ++text) wide += static_cast<wchar_t>(*text);
    return IsHz(wide);
}
