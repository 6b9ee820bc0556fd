#include "modes/level/picture/TargetBar.h"

#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "modes/level/views/ShowingItem_FindObj.h"

namespace vistrel {
namespace {

constexpr float pitch = TargetBar::size + TargetBar::spacing;
constexpr float scrollSeconds = 0.2f;
constexpr float pageSeconds = 0.4f;

void ShowEdge(CanvasGroup& edge, float hiddenUnits) {
    edge.alpha = Clamp01((hiddenUnits - TargetBar::spacing) / TargetBar::spacing);
}

} // namespace

void TargetBar::Wake() {
    m_Scroll = Child<ScrollView>("itemShowingView");
    m_MoreLeft = Child<CanvasGroup>("moreLeft");
    m_MoreRight = Child<CanvasGroup>("moreRight");
    m_Scroll->onDragBegin.Add(this, [this] { scrolling.Kill(); });
}

void TargetBar::Update() {
    const Rect limits = m_Scroll->Limits();
    const float x = m_Scroll->Content().Position().x;
    ShowEdge(*m_MoreLeft, limits.max.x - x);
    ShowEdge(*m_MoreRight, x - limits.min.x);
}

void TargetBar::Clear() {
    tween::KillAll(this);
    scrolling.Kill();
    for (Entry* entry : Entries())
        entry->Hide();
    usedCount = 0;
    m_Scroll->StopMovement();
    m_Scroll->Content().SetX(0);
    m_Scroll->Content().SetWidth(0);
}

TargetBar::Entry& TargetBar::Add(int id, SpritePtr sprite, std::string_view name) {
    Node& row = m_Scroll->Content();
    if (usedCount == showingItems.size()) {
        Entry& made = Templates::I().Instantiate("UIPrefab/ShowingItem_FindObj", row).GetOrAdd<Entry>();
        made.GetNode().SetX(padding + size / 2 + pitch * usedCount);
        made.onTap.Add(this, [this, &made] { onEntryTapped.Emit(made); });
        showingItems.push_back(&made);
    }
    Entry& entry = *showingItems[usedCount++];
    entry.LoadSprite(id, std::move(sprite));
    if (!name.empty()) {
        entry.GetNode().name = name;
        entry.RefreshText();
    }
    row.SetWidth(padding + pitch * usedCount);
    return entry;
}

TargetBar::Entry* TargetBar::GetShowingItemForID(int id) const {
    const auto entries = Entries();
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return found == entries.end() ? nullptr : *found;
}

int TargetBar::CompletedCount() const {
    return static_cast<int>(std::ranges::count_if(Entries(), &Entry::completed));
}

void TargetBar::RefreshText() {
    for (Entry* entry : Entries())
        entry->RefreshText();
}

float TargetBar::RestingX() const {
    return scrolling.IsActive() ? destinationX : m_Scroll->Content().Position().x;
}

float TargetBar::WayIntoView(const Entry& entry) const {
    const float middle = RestingX() + entry.GetNode().Position().x;
    const float reach = size / 2 + padding;
    const float wanted = std::max(reach, std::min(middle, m_Scroll->Viewport().Size().x - reach));
    return Reachable(RestingX() + wanted - middle) - RestingX();
}

float TargetBar::Reachable(float x) const {
    return m_Scroll->Clamped({x, 0}).x;
}

void TargetBar::ScrollBy(float units, float seconds) {
    destinationX = Reachable(RestingX() + units);
    m_Scroll->StopMovement();
    scrolling.Kill();
    scrolling = tween::MoveX(m_Scroll->Content(), destinationX, seconds);
}

void TargetBar::MoveShowingItemToCenter(const Entry& entry, Action onComplete) {
    const float way = WayIntoView(entry);
    if (std::abs(way) < 1)
        return Invoke(onComplete);
    ScrollBy(way, scrollSeconds);
    tween::Delay(this, scrollSeconds, std::move(onComplete));
}

void TargetBar::CheckShowingItemsOnCenter() {
    const Entry* firstOpen = nullptr;
    for (const Entry* entry : Entries()) {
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

Vec2 TargetBar::LandingPoint(const Entry& entry) const {
    const Node& row = m_Scroll->Content();
    return entry.GetCenterWorldPosition() + row.World().Vector({RestingX() - row.Position().x, 0});
}

} // namespace vistrel
