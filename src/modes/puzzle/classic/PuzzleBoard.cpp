#include "modes/puzzle/classic/PuzzleBoard.h"

#include "core/audio/AudioManager.h"
#include "core/base/SystemDefine.h"
#include "engine/base/Random.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "host/VexelAgent.h"

#include <cmath>

namespace vistrel {
namespace {

constexpr float cellSize = PuzzleBoard::CellSize;
constexpr float trayScale = 0.8f;
constexpr float trayGap = 40;
constexpr float rowsGap = 34;             // where they stand in rows
constexpr float smallestTrayShare = 0.3f; // of that scale
constexpr float AnimationTime = 0.3f;
constexpr Vec2 liftedBy{-40, 60}; // so that the finger does not hide it
constexpr Vec2 shadowOffset{4, -8};
constexpr Color shadowColor{0.37f, 0.23f, 0.12f, 0.4f};
constexpr Color wrongColor{1, 0, 0, 0.2f};

// From the middle of the board.
Vec2 MiddleOf(SeatPosition seat) {
    return Vec2{seat.x - (SeatPosition::Row_X - 1) / 2.f, (SeatPosition::Row_Y - 1) / 2.f - seat.y} * cellSize;
}

Rect BoundsOf(const Seats& seats) {
    const auto [left, right] = std::ranges::minmax(seats, {}, &SeatPosition::x);
    const auto [top, bottom] = std::ranges::minmax(seats, {}, &SeatPosition::y);
    const Vec2 half{cellSize / 2, cellSize / 2};
    return {MiddleOf({left.x, bottom.y}) - half, MiddleOf({right.x, top.y}) + half};
}

} // namespace

// The board

void PuzzleBoard::Wake() {
    m_PuzzleMainTexture = Field<Image>("m_PuzzleMainTexture");
    m_SeatPoint = Field("m_SeatPoint");
    m_DragPoint = Field("m_DragPoint");
    tray = Field<ScrollView>("pieceTray");
}

void PuzzleBoard::Deal(SpritePtr picture, const std::vector<SpritePtr>& cells) {
    m_PuzzleMainTexture->sprite = std::move(picture);
    Node& row = tray->Content();
    for (PuzzlePiece& piece : CutPuzzle()) {
        Node& slot = row.AddChild(Concat(targetList.size(), "_", piece.type));
        slot.SetAnchors({0, 0.5f}, {0, 0.5f});
        slot.SetSize(BoundsOf(piece.cells).Size() * trayScale);
        slot.SetSiblingIndex(Random::Range(0, static_cast<int>(row.ChildCount())));
        targetList.push_back(&slot.AddChild("Piece").Add<ClassicPuzzleDragItem>(*this, slot, std::move(piece)));
        targetList.back()->SetInfo(cells);
    }
    LayOutTray();
    row.SetX(0);
}

void PuzzleBoard::Clear() {
    targetList.clear();
    cellImgs.clear();
    closedSeats.clear();
    for (Node* parent : {m_SeatPoint, m_DragPoint, &tray->Content()})
        while (parent->ChildCount() > 0)
            parent->Children().back()->DestroyNow();
    m_PuzzleMainTexture->sprite = nullptr;
    SetOnDrag(false);
}

int PuzzleBoard::FoundItemNum() const {
    return std::ranges::count_if(targetList, &ClassicPuzzleDragItem::IsPlaced);
}

Vec2 PuzzleBoard::WorldPositionOf(SeatPosition seat) const {
    return m_SeatPoint->ToWorld(MiddleOf(seat));
}

SeatPosition PuzzleBoard::SeatAt(Vec2 world) const {
    const Vec2 cells = (m_SeatPoint->ToLocal(world) - MiddleOf({})) / cellSize;
    return {static_cast<int>(std::lround(cells.x)), static_cast<int>(std::lround(-cells.y))};
}

bool PuzzleBoard::CanSitDown(const Seats& seats) const {
    const auto meets = [&](const Seats& others) { return std::ranges::find_first_of(seats, others) != seats.end(); };
    return std::ranges::all_of(seats, &SeatPosition::IsOnBoard) && !meets(closedSeats) &&
           std::ranges::none_of(targetList, meets, &ClassicPuzzleDragItem::Occupied);
}

void PuzzleBoard::Update() {
    if (tray->GetNode().Size() != fittedSize)
        LayOutTray();
}

void PuzzleBoard::LayOutTray(float seconds) {
    fittedSize = tray->GetNode().Size();
    tray->elastic = !Screen::I().IsWide(); // there all of them are in view
    for (const auto& slot : tray->Content().Children())
        tween::KillAll(*slot);
    if (Screen::I().IsWide())
        return LayOutRows();
    float x = trayGap;
    for (const auto& slot : tray->Content().Children())
        if (slot->IsActiveSelf()) {
            const Vec2 place{x + slot->Size().x / 2, 0};
            if (seconds > 0)
                tween::Move(*slot, place, seconds);
            else
                slot->SetPosition(place);
            x += slot->Size().x + trayGap;
        }
    tray->Content().SetWidth(x);
}

// As large as all of them fit. A piece that is on the board keeps its place open, so that the others stay where they
// are.
void PuzzleBoard::LayOutRows() {
    Node& content = tray->Content();
    const auto place = [&](float share) {
        const Vec2 room = fittedSize / share;
        std::vector<Node*> row;
        float top = 0;
        Vec2 rowSize;
        const auto endRow = [&] {
            float x = (room.x - rowSize.x) / 2;
            for (Node* slot : std::exchange(row, {})) {
                slot->SetPosition({x + slot->Size().x / 2, room.y / 2 - top - rowSize.y / 2});
                x += slot->Size().x + rowsGap;
            }
            top += rowSize.y + rowsGap;
            rowSize = {};
        };
        for (const auto& slot : content.Children()) {
            const Vec2 size = slot->Size();
            if (!row.empty() && rowSize.x + rowsGap + size.x > room.x)
                endRow();
            rowSize = {rowSize.x + size.x + (row.empty() ? 0 : rowsGap), std::max(rowSize.y, size.y)};
            row.push_back(slot.get());
        }
        endRow();
        return top - rowsGap <= room.y;
    };
    float share = 1;
    while (!place(share) && share > smallestTrayShare)
        share -= 0.02f;
    content.SetScale(share);
    content.SetSize(fittedSize / share);
}

void PuzzleBoard::SetOnDrag(bool value) {
    onDrag = value;
    tray->StopMovement();
    tray->SetEnabled(!value);
}

// A piece

void ClassicPuzzleDragItem::SetInfo(const std::vector<SpritePtr>& sprites) {
    Node& node = GetNode();
    const Rect bounds = BoundsOf(piece.cells);
    node.SetSize(bounds.Size());
    node.SetScale(trayScale);
    shadows = &node.AddChild("Shadows");
    Node& pictures = node.AddChild("Cells");
    wrongCover = &node.AddChild("WrongCover");
    shadows->SetPosition(shadowOffset);
    wrongCover->SetActive(false);
    handle = &node.Add<Image>();
    handle->color = Color::Clear();
    handle->takesTaps = true;
    for (const SeatPosition seat : piece.cells) {
        const auto addCell = [&](Node& layer, Color color) -> Image& {
            Node& cell = layer.AddChild("Cell");
            cell.SetSize({cellSize, cellSize});
            cell.SetPosition(MiddleOf(seat) - bounds.Center());
            Image& image = cell.Add<Image>();
            image.color = color;
            image.takesTaps = &layer == &pictures;
            return image;
        };
        addCell(*shadows, shadowColor);
        addCell(*wrongCover, wrongColor);
        imgList.push_back(&addCell(pictures, Color::White()));
        imgList.back()->sprite = sprites[seat.Number()];
    }
}

bool ClassicPuzzleDragItem::IsGrey() const {
    return wrongCover->IsActiveSelf();
}

Node& ClassicPuzzleDragItem::FirstCell() const {
    return imgList.front()->GetNode();
}

void ClassicPuzzleDragItem::SetSpriteColor(Color color) {
    for (Image* image : imgList)
        image->color = color;
}

void ClassicPuzzleDragItem::OnDragBegin(const PointerEvent& event) {
    if (board.onDrag || IsPlaced())
        return;
    finger = event.finger;
    board.SetOnDrag(true);
    lastPositionList = std::exchange(occupied, {});
    SetGrayMaterial(false);
    shadows->SetActive(false);
    GetNode().SetParent(*board.m_DragPoint, Node::Keep::World);
    GetNode().SetScale(1);
    AudioManager::I().PlaySound(AudioName::ClassicPuzzle_Drag);
}

void ClassicPuzzleDragItem::OnDrag(const PointerEvent& event) {
    if (finger == event.finger)
        GetNode().SetPosition(board.m_DragPoint->ToLocal(event.world) - FirstCell().Position() + liftedBy);
}

// Right is what the finger points at or what is seen; anything else is judged by what is seen.
void ClassicPuzzleDragItem::OnDragEnd(const PointerEvent& event) {
    if (finger != event.finger)
        return;
    finger.reset();
    const SeatPosition pointedAt = board.SeatAt(event.world);
    const bool isOverTray = !pointedAt.IsOnBoard() && board.tray->GetNode().WorldBounds().Contains(event.world);
    Seats seats = piece.At(pointedAt);
    if (seats != piece.cells)
        seats = piece.At(board.SeatAt(FirstCell().WorldPosition()));
    if (!isOverTray && board.CanSitDown(seats))
        SitDown(std::move(seats));
    else if (isOverTray || lastPositionList.empty())
        ReturnToTray();
    else
        SitDown(lastPositionList);
    if (!IsPlaced())
        AudioManager::I().PlaySound(AudioName::ClassicPuzzle_Drag);
}

void ClassicPuzzleDragItem::ReturnToTray() {
    Node& node = GetNode();
    SetSpriteColor(Color::White());
    const float slotShare = slot.World().xAxis.Length() / board.m_DragPoint->World().xAxis.Length();
    tween::Sequence(this)
        .Append(tween::Move(node, board.m_DragPoint->ToLocal(slot.WorldPosition()), AnimationTime))
        .Join(tween::Scale(node, trayScale * slotShare, AnimationTime))
        .OnComplete([this, &node] {
            node.SetParent(slot);
            node.SetPosition({});
            node.SetScale(trayScale);
            handle->takesTaps = true;
            shadows->SetActive(true);
            board.SetOnDrag(false);
        });
}

void ClassicPuzzleDragItem::SitDown(Seats seats) {
    occupied = std::move(seats);
    handle->takesTaps = false; // there it would cover its neighbours
    const Vec2 place = BoundsOf(occupied).Center();
    tween::Move(GetNode(), board.m_DragPoint->ToLocal(board.m_SeatPoint->ToWorld(place)), AnimationTime)
        .OnComplete([this, place] {
            GetNode().SetParent(*board.m_SeatPoint);
            GetNode().SetPosition(place);
            board.SetOnDrag(false);
            if (!IsPlaced())
                return SetGrayMaterial(true);
            AudioManager::I().PlaySound(AudioName::ClassicPuzzle_RightPlace);
            if (!AudioManager::I().GetShakeMuteState())
                VexelAgent::SendMessage(SystemDefine::ClassicPuzzleShake, 0);
            board.onLanded.Emit();
        });
    if (!IsPlaced())
        return;
    slot.SetActive(false);
    board.LayOutTray(AnimationTime);
    board.onPlaced.Emit();
}

void ClassicPuzzleDragItem::SetGrayMaterial(bool show) {
    wrongCover->SetActive(show);
    for (Image* image : imgList)
        image->grey = show;
}

// Spares: nothing in the game calls these.
void PuzzleBoard::SetCellImg(SeatPosition seat, SpritePtr sprite) {
    Image& image = CellImgOf(seat);
    image.sprite = std::move(sprite);
    image.SetNodeActive(true);
}

void PuzzleBoard::SetCellColor(SeatPosition seat, Color color) {
    CellImgOf(seat).color = color;
}

void PuzzleBoard::SetSeatState(SeatPosition seat, bool canSitDown) {
    std::erase(closedSeats, seat);
    if (!canSitDown)
        closedSeats.push_back(seat);
}

Image& PuzzleBoard::CellImgOf(SeatPosition seat) {
    Image*& image = cellImgs[seat.Number()];
    if (!image) {
        Node& cell = m_SeatPoint->AddChild(Concat(seat.y, "_", seat.x));
        cell.SetSize({cellSize, cellSize});
        cell.SetPosition(MiddleOf(seat));
        cell.SetSiblingIndex(0);
        cell.SetActive(false);
        image = &cell.Add<Image>();
    }
    return *image;
}

} // namespace vistrel
