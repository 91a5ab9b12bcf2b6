// Runs the shape programs of one glyph: pen moves become strokes, arcs keep their circle.
#pragma once
#include <array>
#include <functional>
#include <optional>

#include "inc/KyShxFile.h"
#include "kykernel/font/ReadBytes.h"

// Puts a stroke of these points in front of the chain. Null, and the chain as it was, without memory.
KyShxFile::stuShxPline* addStroke(KyShxFile::stuShxPline*& chain, const double* x, const double* y,
                                  std::uint32_t count);

class ShapeInterpreter {
public:
    using Definition = std::array<std::uint8_t, 4096>;  // room for the longest and one 0 byte
    // Reads the definition of a shape that another one calls; its length, 0 when there is none, nothing when the file
    // can't be read now.
    using Source = std::function<std::optional<std::size_t>(unsigned short code, Definition&)>;

    // The strokes go to the chain, the last drawn in front. minX and maxX widen by every point where the pen is down.
    ShapeInterpreter(KyShxFile::ShxFileFormat format, Source source, KyShxFile::stuShxPline*& chain, double& minX,
                     double& maxX)
        : format_(format), source_(std::move(source)), chain_(chain), minX_(minX), maxX_(maxX) {}

    // Where the program leaves the pen. What no real glyph needs is left out: shapes may call themselves.
    KtGePoint2d run(Bytes definition, KtGePoint2d start, double scale);
    // False when something was left out for want of memory, or of an answer from the file.
    bool isComplete() const { return isComplete_; }

private:
    class Program;

    KtGePoint2d call(unsigned short code, KtGePoint2d start, double scale);
    bool spend(std::size_t bytes);

    // The stroke that the pen is drawing. A program leaves none open for the one it calls, nor for its caller.
    void add(KtGePoint2d point);
    void restart(KtGePoint2d point);
    void emit();
    void addArc(KtGePoint2d centre, double radius, double startAngle, double endAngle);

    KyShxFile::ShxFileFormat format_;
    Source source_;
    KyShxFile::stuShxPline*& chain_;
    double& minX_;
    double& maxX_;
    std::uint32_t count_ = 0;
    double x_[KyShxFile::kMaxPoints], y_[KyShxFile::kMaxPoints];
    int depth_ = 0, calls_ = 0;
    std::size_t bytesLeft_ = 250'000;
    bool isComplete_ = true;
};
