/*
 * Runs the byte program of a shape and turns its pen moves into strokes at the head of a chain. A
 * Program holds the position, scale, pen and stack of one run, while the interpreter holds what
 * nested runs share: the point buffer, the limits on work and the completeness flag. A subshape
 * goes from Program back through the interpreter, which fetches its definition and starts another
 * Program. Because there is a single point buffer, an open stroke has to be emitted before another
 * program starts. Arcs bypass the buffer and become records of their own.
 */
#include "kykernel/font/ShapeInterpreter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "inc/PooledRecords.h"
#include "kybase/KyBase.h"

namespace {

using Pline = KyShxFile::stuShxPline;

// The order is part of the file format: each value is the byte that stands for the command. Bytes
// from 16 up aren't listed, since they are vectors and reach the default case of execute.
enum Command : std::uint8_t {
    kEnd,
    kPenDown,
    kPenUp,
    kDivideScale,
    kMultiplyScale,
    kPush,
    kPop,
    kSubshape,
    kMove,
    kMoves,
    kOctantArc,
    kFractionalArc,
    kBulgeArc,
    kBulgeArcs,
    kVerticalOnly,
    kNothing
};

// The directions of a vector, anticlockwise from +x. The longer component is 1.
constexpr KtGeVector2d kDirections[16] = {{1, 0},  {1, 0.5},  {1, 1},  {0.5, 1},   {0, 1},   {-0.5, 1},
                                          {-1, 1}, {-1, 0.5}, {-1, 0}, {-1, -0.5}, {-1, -1}, {-0.5, -1},
                                          {0, -1}, {0.5, -1}, {1, -1}, {1, -0.5}};

constexpr double kOctant = KyBase::kPI / 4;

KtGeVector2d polar(double radius, double angle) { return {radius * std::cos(angle), radius * std::sin(angle)}; }

// Offsets and bulges are stored in two's complement: 0xFE is -2.
int signedByte(std::uint8_t byte) { return static_cast<std::int8_t>(byte); }

}  // namespace

KyShxFile::stuShxPline* addStroke(Pline*& chain, const double* x, const double* y, std::uint32_t count) {
    // The record gets the old head as its next before the head moves, so a failed allocation
    // leaves nothing to undo.
    Pline* const stroke =
        pooled::newRecord(Pline{.next = chain}, count, [=](std::size_t i) { return KtGePoint2d(x[i], y[i]); });
    return stroke ? chain = stroke : nullptr;
}

// One run of one program. The scale, the pen and the stack are its own.
class ShapeInterpreter::Program {
public:
    Program(ShapeInterpreter& glyph, Bytes code, KtGePoint2d start, double scale)
        : glyph_(glyph), code_(code), position_(start), scale_(scale) {}

    // A program begins with the pen down, so the start goes into the buffer as the first point of
    // an open stroke. This overwrites whatever the buffer holds; a caller must have emitted its
    // own points by then. The loop ends at a 0 byte in command position or when the shared budget
    // is spent, and both ways the open stroke is still emitted.
    KtGePoint2d run() {
        glyph_.x_[0] = position_.x;
        glyph_.y_[0] = position_.y;
        glyph_.count_ = 1;
        for (std::size_t at = 0; code_[at] != kEnd;) {
            const std::uint8_t command = code_[at];
            const Bytes operands = code_.From(at + 1);
            const std::size_t size = 1 + operandCount(command, operands);
            if (!glyph_.spend(size)) break;
            at += size;
            // Text is always laid out horizontally: what is meant for vertical text only is passed over.
            const bool skipped = skipNext_;
            // The operands of a skipped command were already counted in size, so its bytes aren't
            // taken for commands. kNothing passes the skip on: after kVerticalOnly, kNothing,
            // kMove it is the move that gets skipped.
            skipNext_ = command == kVerticalOnly || (command == kNothing && skipped);
            if (!skipped) execute(command, operands);
        }
        if (penDown_) glyph_.emit();
        return position_;
    }

private:
    std::size_t operandCount(std::uint8_t command, Bytes operands) const {
        switch (command) {
            case kDivideScale:
            case kMultiplyScale:
                return 1;
            case kSubshape:
                // A first byte other than 0 is the code itself. A 0 announces a longer form, with
                // two more bytes in a big font and one more elsewhere. callSubshape has to read
                // the same layout.
                return operands[0] != 0 ? 1 : glyph_.format_ == KyShxFile::kBigfontFile ? 3 : 2;
            case kMove:
            case kOctantArc:
                return 2;
            case kFractionalArc:
                return 5;
            case kBulgeArc:
                return 3;
            case kMoves:
            case kBulgeArcs:
                // The 2 is for the closing pair, which has no bulge byte even in a list of arcs.
                // The moves 1, 2, 3, 4, 0, 0 have a list length of 4 and take 6 bytes.
                return listLength(operands, command == kMoves ? 2 : 3) + 2;
            default:
                return 0;
        }
    }

    // Of a list of moves that ends with the pair (0, 0).
    static std::size_t listLength(Bytes moves, std::size_t moveSize) {
        std::size_t length = 0;
        while (moves[length] != 0 || moves[length + 1] != 0) length += moveSize;
        return length;
    }

    void execute(std::uint8_t command, Bytes operands) {
        switch (command) {
            case kPenDown:
                // Only a change of the pen matters: a second pen down in a row must not break the
                // stroke in two.
                if (!std::exchange(penDown_, true)) glyph_.restart(position_);
                break;
            case kPenUp:
                if (std::exchange(penDown_, false)) glyph_.emit();
                break;
            case kDivideScale:
                // A divisor of 0 is ignored and the scale stays as it was.
                if (operands[0] != 0) scale_ /= operands[0];
                break;
            case kMultiplyScale:
                scale_ *= operands[0];
                break;
            case kPush:
                stack_.push_back(position_);
                break;
            case kPop:
                pop();
                break;
            case kSubshape:
                callSubshape(operands);
                break;
            case kMove:
                moveBy({double(signedByte(operands[0])), double(signedByte(operands[1]))});
                break;
            case kMoves:
                // Each pair runs as a kMove of its own, so the list shares its signs, scaling and
                // pen handling.
                for (; operands[0] != 0 || operands[1] != 0; operands = operands.From(2)) execute(kMove, operands);
                break;
            case kOctantArc:
                octantArc(operands[0], operands[1]);
                break;
            case kFractionalArc:
                fractionalArc(operands);
                break;
            case kBulgeArc:
                bulgeArc(signedByte(operands[0]), signedByte(operands[1]), signedByte(operands[2]));
                break;
            case kBulgeArcs:
                for (; operands[0] != 0 || operands[1] != 0; operands = operands.From(3)) execute(kBulgeArc, operands);
                break;
            case kVerticalOnly:
            case kNothing:
                break;
            default:
                // The high four bits are the length and the low four the direction: 0x34 moves 3
                // units along direction 4, straight up.
                moveBy(kDirections[command & 15] * (command >> 4));
        }
    }

    void moveBy(KtGeVector2d units) {
        position_ = position_ + units * scale_;
        if (penDown_) glyph_.add(position_);
    }

    // Only the position comes back, not the scale or the pen. The jump must not be drawn, so with
    // the pen down a new stroke starts there. A pop without a push does nothing.
    void pop() {
        if (stack_.empty()) return;
        position_ = stack_.back();
        stack_.pop_back();
        if (penDown_) glyph_.restart(position_);
    }

    void callSubshape(Bytes operands) {
        int code = operands[0];
        if (code == 0) code = glyph_.format_ == KyShxFile::kBigfontFile ? operands.BigWord(1) : operands[1];
        // The called program writes into the same point buffer, so this stroke must be finished
        // first. The subshape starts with the current scale and its own pen down; only its end
        // position returns, and a new stroke begins there.
        if (penDown_) glyph_.emit();
        position_ = glyph_.call(static_cast<unsigned short>(code), position_, scale_);
        if (penDown_) glyph_.restart(position_);
    }

    // The low four bits count the octants, 0 meaning a whole circle, the next three give the first
    // octant and the top bit means clockwise. Flags 0x12 run from 45 to 135 degrees, 0x92 from 45
    // to -45.
    void octantArc(int radius, int flags) {
        const int octants = flags & 15 ? flags & 15 : 8;
        const double start = kOctant * (flags >> 4 & 7);
        const bool clockwise = flags & 0x80;
        arc(radius, start, start + kOctant * (clockwise ? -octants : octants), clockwise);
    }

    // Both ends may lie between two octants, by 1/256 steps.
    void fractionalArc(Bytes operands) {
        const int flags = operands[4], octants = flags & 7 ? flags & 7 : 8;
        const double startOffset = operands[0] / 256.0, endOffset = operands[1] / 256.0;
        // The count includes the octant in which the arc ends, so an end offset replaces the last
        // whole octant. With first octant 0, 2 octants, a start byte of 128 and an end byte of 64,
        // the arc runs from 0.5 to 1.25 octants, or 22.5 to 56.25 degrees.
        const double span = endOffset > 0 ? octants - 1 + endOffset : octants;
        const bool clockwise = flags & 0x80;
        const double first = flags >> 4 & 7, direction = clockwise ? -1 : 1;
        arc(operands.BigWord(2), kOctant * (first + direction * startOffset), kOctant * (first + direction * span),
            clockwise);
    }

    // Along a chord; a bulge of 127 is a half circle, a negative one runs clockwise.
    void bulgeArc(int dx, int dy, int bulge) {
        // A bulge of 0 is a straight line and would divide by zero below. Without a chord there is
        // no direction for an arc, so that one is dropped.
        if (bulge == 0) return moveBy({double(dx), double(dy)});
        if (dx == 0 && dy == 0) return;
        // The bulge is the tangent of a quarter of the sweep. For dx 2, dy 0 and bulge 127, b is
        // 1, the sweep 180 degrees and the radius 2 * 2 / 4 = 1. The middle of the arc lies below
        // the chord at 270 degrees, so it runs from 180 to 360.
        const double b = bulge / 127.0, sweep = 4 * std::atan(b);
        const double radius = std::hypot(dx, dy) * (1 + b * b) / (4 * std::fabs(b));
        const KtGeVector2d fromCentre = bulge > 0 ? KtGeVector2d(dy, -dx) : KtGeVector2d(-dy, dx);
        double middle = fromCentre.angle();
        if (middle <= -KyBase::kPI / 2) middle += KyBase::k2PI;
        arc(radius, middle - sweep / 2, middle + sweep / 2, bulge < 0);
    }

    // From where the pen stands. It may end before the angle where it began, and then runs round nearly the whole
    // circle.
    void arc(double units, double from, double to, bool clockwise) {
        const double radius = units * scale_;
        // The centre follows from the pen's position and the angle at which the arc leaves it. The
        // pen moves to the end even when it is up.
        const KtGePoint2d centre = position_ - polar(radius, from);
        position_ = centre + polar(radius, to);
        if (!penDown_) return;
        // This emits the line that leads to the arc and opens the next stroke at the arc's end. It
        // comes before addArc so that the chain keeps the drawing order.
        glyph_.restart(position_);
        // Stored arcs run anticlockwise, so a clockwise one is stored from its end to its start.
        if (clockwise) std::swap(from, to);
        glyph_.addArc(centre, radius, from, to);
    }

    ShapeInterpreter& glyph_;
    Bytes code_;
    KtGePoint2d position_;
    double scale_;
    bool penDown_ = true;
    bool skipNext_ = false;
    std::vector<KtGePoint2d> stack_;
};

KtGePoint2d ShapeInterpreter::run(Bytes definition, KtGePoint2d start, double scale) {
    // A definition begins with its name and a 0 byte; the program follows. A shape without a name
    // begins with the 0 itself.
    std::size_t nameLength = 0;
    while (nameLength < definition.size() && definition[nameLength] != 0) ++nameLength;
    return Program(*this, definition.From(nameLength + 1), start, scale).run();
}

KtGePoint2d ShapeInterpreter::call(unsigned short code, KtGePoint2d start, double scale) {
    constexpr int kDeepestCall = 16, kMostCalls = 4096;
    // The depth bounds nesting, the number of calls bounds the total over the interpreter's life.
    // Beyond either one the subshape counts as empty: the pen stays where it is and isComplete_
    // isn't touched.
    if (depth_ == kDeepestCall || calls_ == kMostCalls) return start;
    ++calls_;
    ++depth_;
    // Each level needs its own buffer, because the calling program is still reading its code from
    // the one above.
    Definition definition;
    const std::optional<std::size_t> length = source_(code, definition);
    // No answer from the source marks the glyph incomplete, whereas a length of 0 is a valid
    // answer that draws nothing.
    isComplete_ &= length.has_value();
    const KtGePoint2d end = length.value_or(0) ? run({definition.data(), *length}, start, scale) : start;
    --depth_;
    return end;
}

// The budget covers all programs of this interpreter together. A refused amount isn't deducted, so
// a shorter command of a caller may still run.
bool ShapeInterpreter::spend(std::size_t bytes) {
    if (bytes > bytesLeft_) return false;
    bytesLeft_ -= bytes;
    return true;
}

void ShapeInterpreter::add(KtGePoint2d point) {
    // A full buffer becomes a stroke, and its last point also opens the next one, so the line has
    // no gap.
    if (count_ == KyShxFile::kMaxPoints) {
        const double x = x_[count_ - 1], y = y_[count_ - 1];
        emit();
        x_[0] = x;
        y_[0] = y;
        count_ = 1;
    }
    x_[count_] = point.x;
    y_[count_++] = point.y;
    minX_ = std::min(minX_, point.x);
    maxX_ = std::max(maxX_, point.x);
}

void ShapeInterpreter::restart(KtGePoint2d point) {
    emit();
    add(point);
}

void ShapeInterpreter::emit() {
    // A single point is no stroke and vanishes here. The buffer is emptied even when memory runs
    // out, so drawing goes on with the next stroke.
    if (count_ > 1 && !addStroke(chain_, x_, y_, count_)) isComplete_ = false;
    count_ = 0;
}

void ShapeInterpreter::addArc(KtGePoint2d centre, double radius, double startAngle, double endAngle) {
    // A scale or radius of 0 leaves nothing to draw.
    if (KyT::IsZero(radius)) return;
    const KtGePoint2d start = centre + polar(radius, startAngle), end = centre + polar(radius, endAngle);
    const double x[] = {start.x, end.x}, y[] = {start.y, end.y};
    minX_ = std::min({minX_, start.x, end.x});
    maxX_ = std::max({maxX_, start.x, end.x});
    Pline* arc = addStroke(chain_, x, y, 2);
    if (!arc) return void(isComplete_ = false);
    constexpr double kLessThanWhole = 1e-13;  // keeps a full circle from closing to nothing
    arc->isArc = true;
    arc->centerX = centre.x;
    arc->centerY = centre.y;
    arc->radius = radius;
    arc->startAngle = startAngle;
    arc->endAngle = endAngle - kLessThanWhole;
}
