#include "shell/menu/panels/LevelGrid.h"

#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ScrollView.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {
namespace {

constexpr float columnPitch = 500; // roughly
constexpr int fewestColumns = 2;
constexpr float leastBannerWidth = 960;
constexpr float previewAspect = 512.f / 448;
constexpr float captionHeight = 186;
constexpr Insets padding{60, 14, 60, 76};
constexpr float spacing = 40;
constexpr float edgeAlpha = 0.35f;
constexpr float edgeFadeLength = 60;

void Put(Node& node, const Rect& place) {
    node.SetAnchors({0.5f, 1}, {0.5f, 1});
    node.SetPivot({0.5f, 0.5f});
    node.SetSize(place.Size());
    node.SetPosition(place.Center());
}

} // namespace

void LevelGrid::Wake() {
    scrollRect = Child<ScrollView>("Viewport");
    content = Child("Viewport/FreeLayout");
    m_Edge = Child<Graphic>("Edge");
    m_TopBtn = Child("topBtn");
    m_BottomBtn = Child("bottomBtn");
    Child<Button>("topBtn")->onClick.Add(this, [this] { MoveToTop(); });
    Child<Button>("bottomBtn")->onClick.Add(this, [this] { Invoke(onBottomButton); });
    scrollRect->onDragBegin.Add(this, [this] { scroll.Kill(); });
    scrollRect->onMoved.Add(this, [this] { RefreshLevelItems(); });
}

void LevelGrid::Update() {
    if (GetNode().Size() != fittedSize)
        Refit();
    if (maxVelocity > 0)
        scrollRect->velocity.y = std::clamp(scrollRect->velocity.y, -maxVelocity, maxVelocity);
    m_Edge->SetAlpha(edgeAlpha * Clamp01(content->Position().y / edgeFadeLength));
}

// Cards

void LevelGrid::SetCells(std::vector<Cell> newCells) {
    for (Slot& slot : slots)
        ReleaseCard(slot);
    slots.clear();
    heldY = NAN;
    for (Cell& cell : newCells)
        slots.push_back({std::move(cell)});
    RecalculateContentLength();
}

void LevelGrid::Clear() {
    for (Slot& slot : slots)
        ReleaseCard(slot);
    slots.clear();
    for (const auto& [pattern, cards] : std::exchange(spareCards, {}))
        for (Node* card : cards)
            card->DestroyNow();
}

// The card to which the list has moved, or else the one nearest to the middle, stays where it is, also when a list that
// was at its top for a while grows long again.
void LevelGrid::Refit() {
    const float viewHeight = scrollRect->Viewport().Size().y;
    scroll.Complete();
    if (const float y = content->Position().y; y != heldY) {
        const float middle = -y - (viewHeight + fittedSize.y - GetNode().Size().y) / 2;
        const auto fromMiddle = [middle](const Slot& slot) { return std::abs(slot.place.Center().y - middle); };
        heldSlot = y < 1 ? slots.size() : std::ranges::min_element(slots, {}, fromMiddle) - slots.begin();
        heldOffset = heldSlot < slots.size() ? slots[heldSlot].place.Center().y - middle : 0;
    }
    RecalculateContentLength();
    if (heldSlot < slots.size()) {
        const Slot& held = slots[heldSlot];
        const float y = heldOffset ? *heldOffset - held.place.Center().y - viewHeight / 2 : PositionShowing(held);
        content->SetY(scrollRect->Clamped({0, y}).y);
        RefreshLevelItems();
    }
    heldY = content->Position().y;
}

void LevelGrid::RecalculateContentLength() {
    fittedSize = GetNode().Size();
    float bottom = padding.top - spacing; // the depth of the last row's lower edge
    for (size_t next = 0; next < slots.size();) {
        const Row row = RowFrom(next);
        bottom += spacing + row.cardSize.y;
        for (int column = 0; column < row.count; ++column) {
            Slot& slot = slots[next++];
            const Vec2 corner{row.left + column * (row.cardSize.x + spacing), -bottom};
            slot.place = {corner, corner + row.cardSize};
            if (Node* node = slot.card ? slot.card : slot.cell.node.Get())
                Put(*node, slot.place);
        }
    }
    content->SetHeight(bottom + padding.bottom);
    RefreshLevelItems();
}

LevelGrid::Row LevelGrid::RowFrom(size_t first) const {
    const float width = fittedSize.x - padding.left - padding.right;
    const Vec2 ownSize = slots[first].cell.size;
    const auto end = std::find_if(slots.begin() + first, slots.end(),
                                  [ownSize](const Slot& slot) { return slot.cell.size != ownSize; });
    const int alike = static_cast<int>(end - slots.begin() - first);
    const auto cardWidth = [width](int count) { return (width - spacing * (count - 1)) / count; };
    if (ownSize.y > 0) {
        const float least = ownSize.x > 0 ? ownSize.x : leastBannerWidth;
        const int fitting = std::max(1, static_cast<int>((width + spacing) / (least + spacing)));
        const int count = std::min(fitting, alike);
        const Vec2 cardSize{ownSize.x > 0 ? ownSize.x : cardWidth(count), ownSize.y};
        return {.count = count, .cardSize = cardSize, .left = -(count * (cardSize.x + spacing) - spacing) / 2};
    }
    const auto cardOf = [](float previewWidth) {
        return Vec2{previewWidth, std::round(previewWidth / previewAspect) + captionHeight};
    };
    const int columns = std::max(fewestColumns, static_cast<int>(std::lround(fittedSize.x / columnPitch)));
    if (columns > fewestColumns && std::ssize(slots) == alike && alike < columns) {
        // All that there is: as large as the view is high, and in the middle.
        const float highest = scrollRect->Viewport().Size().y - padding.top - padding.bottom - captionHeight;
        const float previewWidth =
            std::floor(std::min(cardWidth(std::max(alike, fewestColumns)), highest * previewAspect));
        return {.count = alike,
                .cardSize = cardOf(previewWidth),
                .left = -(alike * (previewWidth + spacing) - spacing) / 2};
    }
    return {.count = std::min(columns, alike), .cardSize = cardOf(std::floor(cardWidth(columns))), .left = -width / 2};
}

void LevelGrid::RefreshLevelItems() {
    const float top = -content->Position().y;
    const float bottom = top - scrollRect->Viewport().Size().y;
    const auto isWanted = [&](const Slot& slot) {
        return !slot.cell.pattern.empty() && (!recycles || (slot.place.min.y < top && slot.place.max.y > bottom));
    };
    for (Slot& slot : slots)
        if (!isWanted(slot))
            ReleaseCard(slot);
    for (Slot& slot : slots)
        if (!slot.card && isWanted(slot)) {
            slot.card = &TakeCard(slot.cell.pattern);
            slot.card->name = slot.cell.name;
            Put(*slot.card, slot.place);
            slot.cell.bind(*slot.card);
        }
}

// First in, first out, so that after SetCells each card shows what it showed before.
Node& LevelGrid::TakeCard(const std::string& pattern) {
    std::vector<Node*>& spares = spareCards[pattern];
    if (spares.empty())
        return Templates::I().Instantiate("UIPrefab/" + pattern, *content);
    Node& card = *spares.front();
    spares.erase(spares.begin());
    card.SetActive(true);
    return card;
}

void LevelGrid::ReleaseCard(Slot& slot) {
    if (Node* card = std::exchange(slot.card, nullptr)) {
        card->SetActive(false);
        card->name = "Spare";
        spareCards[slot.cell.pattern].push_back(card);
    }
}

// Scrolling

void LevelGrid::MoveTo(std::string_view name, bool offerTop, Action onComplete) {
    const auto slot = std::ranges::find_if(slots, [&](const Slot& each) { return each.cell.name == name; });
    if (slot == slots.end())
        return Invoke(onComplete);
    aimedSlot = slot - slots.begin();
    ScrollTo(PositionShowing(*slot), offerTop ? m_TopBtn : nullptr, std::move(onComplete));
}

float LevelGrid::PositionShowing(const Slot& slot) const {
    const float viewHeight = scrollRect->Viewport().Size().y;
    // A wide window is low, and would cut what stands above the first cards.
    const bool isSeenFromTop = Screen::I().IsWide() && -slot.place.min.y <= viewHeight;
    return isSeenFromTop ? 0 : -slot.place.Center().y - viewHeight / 2;
}

void LevelGrid::MoveToTop() {
    aimedSlot = slots.size();
    ScrollTo(0, onBottomButton ? m_BottomBtn : nullptr, {});
}

void LevelGrid::InitMoveBtn() {
    scroll.Kill();
    scrollRect->StopMovement();
    m_TopBtn->SetActive(false);
    m_BottomBtn->SetActive(false);
}

void LevelGrid::AllowScrolling(bool allow) {
    scrollRect->SetEnabled(allow);
}

void LevelGrid::ScrollTo(float y, Node* thenShow, Action onComplete) {
    // The action has a timer of its own, since a drag or another scroll may end this one.
    if (onComplete)
        tween::Delay(Owner::None(), BaseMenuRect::moveSeconds, std::move(onComplete));
    if (scrollRect->IsDragging())
        return;
    InitMoveBtn();
    scroll = tween::MoveY(*content, scrollRect->Clamped({0, y}).y, BaseMenuRect::moveSeconds)
                 .SetEase(Ease::InOutSine)
                 .OnUpdate([this] { RefreshLevelItems(); })
                 .OnComplete([this, thenShow] {
                     heldSlot = aimedSlot;
                     heldOffset.reset();
                     heldY = content->Position().y;
                     if (thenShow)
                         thenShow->SetActive(true);
                 });
}

} // namespace vistrel
