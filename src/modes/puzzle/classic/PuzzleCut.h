#pragma once

#include <string_view>
#include <vector>

namespace vistrel {

// A cell of the board, from its top left corner; or the way from one cell to another.
struct SeatPosition {
    static constexpr int Row_X = 8;
    static constexpr int Row_Y = 10;

    int x = 0;
    int y = 0;

    bool IsOnBoard() const { return x >= 0 && x < Row_X && y >= 0 && y < Row_Y; }
    int Number() const { return y * Row_X + x; }
    SeatPosition operator+(SeatPosition other) const { return {x + other.x, y + other.y}; }
    SeatPosition operator-(SeatPosition other) const { return {x - other.x, y - other.y}; }
    bool operator==(const SeatPosition&) const = default;
};

using Seats = std::vector<SeatPosition>;

struct PuzzlePiece {
    std::string_view type; // its shape, such as "4_2"
    Seats cells;           // the first is the one that follows the finger

    // Its cells when the first of them lies there.
    Seats At(SeatPosition first) const;
};

// Cuts the board into random pieces: of three to five cells, and smaller ones where nothing else fits.
std::vector<PuzzlePiece> CutPuzzle();

} // namespace vistrel
