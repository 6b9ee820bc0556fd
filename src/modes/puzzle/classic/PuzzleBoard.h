#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Pointer.h"
#include "modes/puzzle/classic/PuzzleCut.h"

#include <map>

namespace vistrel {

class Image;
class PuzzleBoard;
class ScrollView;

// A piece. It rests in its slot of the tray, or on the board: grey on a wrong place, and for good on its own.
class ClassicPuzzleDragItem : public Component, public DragHandler {
public:
    ClassicPuzzleDragItem(PuzzleBoard& board, Node& slot, PuzzlePiece piece)
        : piece(std::move(piece)), board(board), slot(slot) {}

    const PuzzlePiece piece;

    // The pictures of all the board's cells, by their numbers.
    void SetInfo(const std::vector<SpritePtr>& sprites);
    // Those that it lies on; none in the tray or under the finger.
    const Seats& Occupied() const { return occupied; }
    bool IsPlaced() const { return occupied == piece.cells; }
    bool IsGrey() const;
    Node& Slot() const { return slot; }
    // The cell that follows the finger.
    Node& FirstCell() const;
    void SetSpriteColor(Color color);

    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

private:
    void ReturnToTray();
    void SitDown(Seats seats);
    void SetGrayMaterial(bool show);

    PuzzleBoard& board;
    Node& slot;
    std::vector<Image*> imgList;
    Image* handle = nullptr; // in the tray it is taken by its whole rectangle
    Node* shadows = nullptr;
    Node* wrongCover = nullptr;
    Seats occupied;
    Seats lastPositionList;    // where the drag began
    std::optional<int> finger; // that drags it
};

// The board of the classic puzzle with its tray. It stands on the window, whose fields it uses.
class PuzzleBoard : public Component {
public:
    static constexpr float CellSize = 120;

    Signal<> onPlaced; // a piece has been let go over its own place
    Signal<> onLanded; // and has arrived there

    // With a new cut.
    void Deal(SpritePtr picture, const std::vector<SpritePtr>& cells);
    void Clear();

    const std::vector<ClassicPuzzleDragItem*>& Pieces() const { return targetList; }
    int FoundItemNum() const;
    Vec2 WorldPositionOf(SeatPosition seat) const;

    void Wake() override;
    void Update() override;

    // Spares: nothing in the game calls these.

    // Until the next cut, a seat can show a picture of its own under the pieces, and can be closed to them.
    void SetCellImg(SeatPosition seat, SpritePtr sprite);
    void SetCellColor(SeatPosition seat, Color color);
    void SetSeatState(SeatPosition seat, bool canSitDown);

private:
    friend class ClassicPuzzleDragItem;

    SeatPosition SeatAt(Vec2 world) const;
    bool CanSitDown(const Seats& seats) const;
    // In a row that scrolls, or in the column of a wide window in several. Within that time a row closes up.
    void LayOutTray(float seconds = 0);
    void LayOutRows();
    // One piece moves at a time, and the tray stands still meanwhile.
    void SetOnDrag(bool value);

    Image* m_PuzzleMainTexture = nullptr;
    Node* m_SeatPoint = nullptr;
    Node* m_DragPoint = nullptr;
    ScrollView* tray = nullptr;
    Vec2 fittedSize; // of the tray
    std::vector<ClassicPuzzleDragItem*> targetList;
    bool onDrag = false;

    // For the spares.
    Image& CellImgOf(SeatPosition seat);

    std::map<int, Image*> cellImgs; // by the seat's number
    Seats closedSeats;
};

} // namespace vistrel
