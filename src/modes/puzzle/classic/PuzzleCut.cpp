#include "modes/puzzle/classic/PuzzleCut.h"

#include "engine/base/Random.h"

#include <algorithm>
#include <bitset>

namespace vistrel {
namespace {

constexpr int minCount = 3;
constexpr int maxCount = 5;
constexpr int seatCount = SeatPosition::Row_X * SeatPosition::Row_Y;

// Each from its last cell, which comes first in reading order.
const PuzzlePiece shapes[] = {
    {"1", {{0, 0}}},
    {"2_1", {{0, 1}, {0, 0}}},
    {"2_2", {{1, 0}, {0, 0}}},
    {"3_1", {{0, 1}, {1, 0}, {0, 0}}},
    {"3_2", {{1, 1}, {1, 0}, {0, 0}}},
    {"3_3", {{1, 1}, {0, 1}, {0, 0}}},
    {"3_4", {{0, 1}, {-1, 1}, {0, 0}}},
    {"3_5", {{2, 0}, {1, 0}, {0, 0}}},
    {"3_6", {{0, 2}, {0, 1}, {0, 0}}},
    {"4_1", {{1, 1}, {0, 1}, {1, 0}, {0, 0}}},
    {"4_2", {{0, 2}, {0, 1}, {1, 0}, {0, 0}}},
    {"4_3", {{0, 2}, {1, 1}, {0, 1}, {0, 0}}},
    {"4_4", {{0, 2}, {-1, 2}, {0, 1}, {0, 0}}},
    {"5_1", {{1, 2}, {1, 1}, {2, 0}, {1, 0}, {0, 0}}},
    {"5_2", {{2, 2}, {1, 2}, {1, 1}, {1, 0}, {0, 0}}},
    {"5_3", {{0, 2}, {1, 1}, {0, 1}, {-1, 1}, {0, 0}}},
};

} // namespace

Seats PuzzlePiece::At(SeatPosition first) const {
    Seats moved;
    for (const SeatPosition cell : cells)
        moved.push_back(cell - cells.front() + first);
    return moved;
}

std::vector<PuzzlePiece> CutPuzzle() {
    std::vector<PuzzlePiece> pieces;
    std::bitset<seatCount> isCut;
    const auto isFree = [&](SeatPosition seat) { return seat.IsOnBoard() && !isCut[seat.Number()]; };
    for (int number = 0; number < seatCount; ++number) {
        if (isCut[number])
            continue;
        const SeatPosition anchor{number % SeatPosition::Row_X, number / SeatPosition::Row_X};
        std::vector<PuzzlePiece> options;
        for (int size = Random::Range(minCount, maxCount + 1); options.empty(); --size)
            for (const PuzzlePiece& shape : shapes)
                if (const Seats cells = shape.At(anchor + shape.cells.front());
                    std::ssize(cells) == size && std::ranges::all_of(cells, isFree))
                    options.push_back({shape.type, cells});
        pieces.push_back(options[Random::Range(0, static_cast<int>(options.size()))]);
        for (const SeatPosition cell : pieces.back().cells)
            isCut.set(cell.Number());
    }
    return pieces;
}

} // namespace vistrel
