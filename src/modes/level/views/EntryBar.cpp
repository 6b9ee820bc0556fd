#include "modes/level/views/EntryBar.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel {
namespace {

constexpr float pitch = EntryBar::size + EntryBar::spacing;
constexpr float scrollSeconds = 0.2f;

// Of the grid.
constexpr int fewestColumns = 2;
constexpr int mostColumns = 4;
constexpr float columnWidth = 216;
constexpr float rowGap = 8;     // below an entry that has its name in it
constexpr float leastScale = 1; // it scrolls rather than making them smaller
constexpr float largestScale = 1.5f;

} // namespace

void EntryBar::Wake() {
    m_Scroll = Child<ScrollView>("EntryRow/itemShowingView");
    m_MoreBefore = Child<CanvasGroup>("EntryRow/moreBefore");
    m_MoreAfter = Child<CanvasGroup>("EntryRow/moreAfter");
    m_Scroll->onDragBegin.Add(this, [this] { scrolling.Kill(); });
}

void EntryBar::Update() {
    if (m_Scroll->Viewport().Parent()->Size() != fittedSize)
        Refit();
    else if (const Vec2 position = RestingPosition(); std::exchange(keptPosition, position) != position)
        front = std::ranges::find_if(entries, std::bind_front(&EntryBar::IsAllInView, this)) - entries.begin();
    ShowEdges();
}

void EntryBar::ShowEdges() {
    const Node& viewport = m_Scroll->Viewport();
    const Rect view = viewport.LocalRect();
    float cutBefore = 0, cutAfter = 0;
    const auto note = [](float& most, float hidden, float seen) { most = std::max(most, std::min(hidden, seen)); };
    for (const ShowingItem* entry : entries) {
        const Rect place = viewport.World().Inverse().Bounds(entry->GetNode().WorldBounds());
        if (m_Scroll->vertical) {
            note(cutBefore, place.max.y - view.max.y, view.max.y - place.min.y);
            note(cutAfter, view.min.y - place.min.y, place.max.y - view.min.y);
        } else {
            note(cutBefore, view.min.x - place.min.x, place.max.x - view.min.x);
            note(cutAfter, place.max.x - view.max.x, view.max.x - place.min.x);
        }
    }
    m_MoreBefore->alpha = Clamp01(cutBefore / spacing);
    m_MoreAfter->alpha = Clamp01(cutAfter / spacing);
}

Node& EntryBar::Row() const {
    return m_Scroll->Content();
}

bool EntryBar::IsInView(const ShowingItem& entry) const {
    const Vec2 common = m_Scroll->Viewport().WorldBounds().Intersection(entry.GetNode().WorldBounds()).Size();
    return common.x > 0 && common.y > 0;
}

void EntryBar::SetScrollable(bool scrollable) {
    m_Scroll->SetEnabled(scrollable);
}

void EntryBar::LayOut(std::vector<ShowingItem*> newEntries) {
    entries = std::move(newEntries);
    Arrange();
}

// The first entry in view stays so, also when all had room for a while, unless only found ones would show.
void EntryBar::Refit() {
    scrolling.Kill();
    m_Scroll->StopMovement();
    Arrange();
    if (front < entries.size())
        Row().SetPosition(Reachable(Row().Position() + WayToFront(*entries[front])));
    keptPosition = Row().Position();
    CheckShowingItemsOnCenter();
}

void EntryBar::Arrange() {
    fittedSize = m_Scroll->Viewport().Parent()->Size();
    m_Scroll->vertical = Screen::I().IsWide();
    m_Scroll->horizontal = !m_Scroll->vertical;
    if (m_Scroll->vertical)
        ArrangeInGrid();
    else
        ArrangeInRow();
}

void EntryBar::ArrangeInRow() {
    cell = {pitch, pitch};
    for (size_t i = 0; i < entries.size(); ++i)
        entries[i]->GetNode().SetPosition({pitch * (i + 0.5f), 0});
    Row().SetWidth(padding + pitch * entries.size());
    Node& viewport = m_Scroll->Viewport();
    viewport.SetSizeDelta({std::min(0.f, Row().Size().x - fittedSize.x), viewport.SizeDelta().y});
}

void EntryBar::ArrangeInGrid() {
    Node& viewport = m_Scroll->Viewport();
    viewport.SetSizeDelta({0, viewport.SizeDelta().y});
    cell = {columnWidth, entries.empty() ? pitch : std::max(entries.front()->GetNode().Size().y + rowGap, pitch)};

    const int count = static_cast<int>(entries.size());
    const Vec2 room = viewport.Size();
    const auto rowsOf = [&](int columns) { return (count + columns - 1) / columns; };
    const auto scaleOf = [&](int columns) {
        const float highest = std::max(room.y / rowsOf(columns) / cell.y, leastScale);
        return std::min({(room.x - padding) / columns / columnWidth, highest, largestScale});
    };
    int columns = mostColumns;
    for (int fewer = mostColumns - 1; fewer >= fewestColumns; --fewer)
        if (scaleOf(fewer) > scaleOf(columns))
            columns = fewer;

    Row().SetScale(scaleOf(columns));
    Row().SetSize(cell * Vec2{float(columns), float(rowsOf(columns))});
    for (int i = 0; i < count; ++i)
        entries[i]->GetNode().SetPosition(
            {cell.x * (i % columns + 0.5f), Row().Size().y / 2 - cell.y * (i / columns + 0.5f)});
}

void EntryBar::Rewind() {
    tween::KillAll(this);
    scrolling.Kill();
    m_Scroll->StopMovement();
    LayOut({});
    Row().SetPosition({});
    keptPosition = {};
    front = 0;
}

int EntryBar::CompletedCount() const {
    return static_cast<int>(std::ranges::count_if(entries, &ShowingItem::completed));
}

Vec2 EntryBar::RestingPosition() const {
    return scrolling.IsActive() ? destination : Row().Position();
}

Vec2 EntryBar::PlaceOf(const ShowingItem& entry) const {
    return m_Scroll->Viewport().ToLocal(entry.GetNode().WorldPosition()) + RestingPosition() - Row().Position();
}

Rect EntryBar::Room() const {
    const Vec2 reach = cell * Row().Scale() / 2;
    const float right = m_Scroll->vertical ? reach.x : size / 2;
    return m_Scroll->Viewport().LocalRect().Shrunk({reach.x, reach.y, right, reach.y});
}

Vec2 EntryBar::WayIntoView(const ShowingItem& entry) const {
    const Vec2 place = PlaceOf(entry);
    const Rect room = Room();
    const Vec2 wanted{std::max(room.min.x, std::min(place.x, room.max.x)),
                      std::min(room.max.y, std::max(place.y, room.min.y))};
    return Reachable(RestingPosition() + wanted - place) - RestingPosition();
}

Vec2 EntryBar::WayToFront(const ShowingItem& entry) const {
    return Vec2{Room().min.x, Room().max.y} - PlaceOf(entry);
}

Vec2 EntryBar::Reachable(Vec2 position) const {
    const Vec2 reached = m_Scroll->Clamped(position);
    return m_Scroll->vertical ? Vec2{Row().Position().x, reached.y} : Vec2{reached.x, Row().Position().y};
}

void EntryBar::MoveShowingItemToCenter(const ShowingItem& entry, Action onComplete) {
    const Vec2 way = WayIntoView(entry);
    if (way.Length() < 1)
        return Invoke(onComplete);
    destination = Reachable(RestingPosition() + way);
    m_Scroll->StopMovement();
    scrolling.Kill();
    scrolling = tween::Move(Row(), destination, scrollSeconds);
    tween::Delay(this, scrollSeconds, std::move(onComplete));
}

void EntryBar::CheckShowingItemsOnCenter() {
    const ShowingItem* firstOpen = nullptr;
    for (const ShowingItem* entry : entries) {
        if (entry->completed)
            continue;
        if (IsAllInView(entry))
            return;
        firstOpen = firstOpen ? firstOpen : entry;
    }
    if (firstOpen && !m_Scroll->IsDragging())
        MoveShowingItemToCenter(*firstOpen);
}

Vec2 EntryBar::LandingPoint(const ShowingItem& entry) const {
    return entry.GetCenterWorldPosition() + Row().Parent()->World().Vector(RestingPosition() - Row().Position());
}

} // namespace vistrel
