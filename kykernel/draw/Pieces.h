// Dashes are stored piece by piece. Those that meet end to end, as on the chords of a curve, are drawn as one line.
#pragma once
#include <span>
#include <utility>

namespace kydraw {
// Does a piece go on where the line ends? Either may run the other way: those of a polyline may all begin at their left
// ends. A line of one piece still turns round for it.
template <class Point>
bool meets(std::span<Point> line, std::span<Point, 2> piece) {
    const auto isEndOf = [&](const Point& p) { return p == piece[0] || p == piece[1]; };
    if (line.size() == 2 && !isEndOf(line[1]) && isEndOf(line[0])) std::swap(line[0], line[1]);
    if (line.back() == piece[1]) std::swap(piece[0], piece[1]);
    return line.back() == piece[0];
}

// Calls draw with each line that the pieces make, two points each. The lines lie one after another in the list itself.
template <class Point, class Draw>
void eachLine(std::span<Point> pieces, Draw draw) {
    std::size_t start = 0, end = 0;
    for (std::size_t i = 0; i + 1 < pieces.size(); i += 2) {
        const std::span<Point, 2> piece(&pieces[i], 2);
        if (end == start || !meets(pieces.subspan(start, end - start), piece)) {
            if (end > start) draw(pieces.subspan(start, end - start));
            start = end;
            pieces[end++] = piece[0];
        }
        pieces[end++] = piece[1];
    }
    if (end > start) draw(pieces.subspan(start, end - start));
}
}  // namespace kydraw
