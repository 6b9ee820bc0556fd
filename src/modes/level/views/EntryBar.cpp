#include "modes/level/views/EntryBar.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel {
namespace {

constexpr float pitch = EntryBar::size + EntryBar::spacing;
constexpr float scrollSeconds = 0.2f;
constexpr float pageSeconds = 0.4f;

void ShowEdge(CanvasGroup& edge, float hiddenUnits) {
    edge.alpha = Clamp01((hiddenUnits - EntryBar::spacing) / EntryBar::spacing);
}

} // namespace

void EntryBar::Wake() {
    m_Scroll = Child<ScrollView>("EntryRow/itemShowingView");
    m_MoreLeft = Child<CanvasGroup>("EntryRow/moreLeft");
    m_MoreRight = Child<CanvasGroup>("EntryRow/moreRight");
    m_Scroll->onDragBegin.Add(this, [this] { scrolling.Kill(); });
}

void EntryBar::Update() {
    FitViewport(); // the window may have been resized
    const Rect limits = m_Scroll->Limits();
    const float x = m_Scroll->Content().Position().x;
    ShowEdge(*m_MoreLeft, limits.max.x - x);
    ShowEdge(*m_MoreRight, x - limits.min.x);
}

void EntryBar::FitViewport() {
    Node& viewport = m_Scroll->Viewport();
    const float room = viewport.Parent()->Size().x;
    viewport.SetSizeDelta({std::min(0.f, Row().Size().x - room), viewport.SizeDelta().y});
}

Node& EntryBar::Row() const {
    return m_Scroll->Content();
}

void EntryBar::SetScrollable(bool scrollable) {
    m_Scroll->SetEnabled(scrollable);
}

void EntryBar::LayOut(std::vector<ShowingItem*> newEntries) {
    entries = std::move(newEntries);
    for (size_t i = 0; i < entries.size(); ++i)
        entries[i]->GetNode().SetX(padding + size / 2 + pitch * i);
    Row().SetWidth(padding + pitch * entries.size());
    FitViewport();
}

void EntryBar::Rewind() {
    tween::KillAll(this);
    scrolling.Kill();
    m_Scroll->StopMovement();
    LayOut({});
    Row().SetX(0);
}

int EntryBar::CompletedCount() const {
    return static_cast<int>(std::ranges::count_if(entries, &ShowingItem::completed));
}

float EntryBar::RestingX() const {
    return scrolling.IsActive() ? destinationX : m_Scroll->Content().Position().x;
}

float EntryBar::WayIntoView(const ShowingItem& entry) const {
    const float middle = RestingX() + entry.GetNode().Position().x;
    const float reach = size / 2 + padding;
    const float wanted = std::max(reach, std::min(middle, m_Scroll->Viewport().Size().x - reach));
    return Reachable(RestingX() + wanted - middle) - RestingX();
}

float EntryBar::Reachable(float x) const {
    return m_Scroll->Clamped({x, 0}).x;
}

void EntryBar::ScrollBy(float units, float seconds) {
    destinationX = Reachable(RestingX() + units);
    m_Scroll->StopMovement();
    scrolling.Kill();
    scrolling = tween::MoveX(m_Scroll->Content(), destinationX, seconds);
}

void EntryBar::MoveShowingItemToCenter(const ShowingItem& entry, Action onComplete) {
    const float way = WayIntoView(entry);
    if (std::abs(way) < 1)
        return Invoke(onComplete);
    ScrollBy(way, scrollSeconds);
    tween::Delay(this, scrollSeconds, std::move(onComplete));
}

void EntryBar::CheckShowingItemsOnCenter() {
    const ShowingItem* firstOpen = nullptr;
    for (const ShowingItem* entry : entries) {
        if (entry->completed)
            continue;
        if (std::abs(WayIntoView(*entry)) < 1)
            return;
        firstOpen = firstOpen ? firstOpen : entry;
    }
    // To the front, so that those after it show too.
    if (firstOpen && !m_Scroll->IsDragging())
        ScrollBy(size / 2 + padding - firstOpen->GetNode().Position().x - RestingX(), pageSeconds);
}

Vec2 EntryBar::LandingPoint(const ShowingItem& entry) const {
    const Node& row = m_Scroll->Content();
    return entry.GetCenterWorldPosition() + row.World().Vector({RestingX() - row.Position().x, 0});
}

} // namespace vistrel
