#include "shell/hub/TaskTipRoom.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/ScrollView.h"
#include "shell/hub/TaskTipManager.h"

namespace vistrel {
namespace {

constexpr float openHeight = 168;
constexpr float topMargin = 14;

} // namespace

Vec2 TaskTipRoom::WorldCorner() const {
    const Rect rect = GetNode().LocalRect();
    const std::optional<Vec2> offset = FreeCorner();
    return GetNode().ToWorld(offset ? Vec2{rect.min.x + offset->x, rect.max.y - offset->y}
                                    : Vec2{rect.Center().x - BannerSize().x / 2, rect.min.y + openHeight - topMargin});
}

Vec2 TaskTipRoom::BannerSize() const {
    return wideSize && Screen::I().IsWide() ? *wideSize : size;
}

std::optional<Vec2> TaskTipRoom::FreeCorner() const {
    return wideCorner && Screen::I().IsWide() ? wideCorner : corner;
}

void TaskTipRoom::OnEnable() {
    TaskTipManager::I().rooms.emplace_back(this);
}

void TaskTipRoom::OnDisable() {
    std::erase_if(TaskTipManager::I().rooms, [this](const auto& room) { return !room || room.Get() == this; });
}

void TaskTipRoom::Update() {
    constexpr float openSeconds = 0.3f;
    const bool isOpen = !FreeCorner() && TaskTipManager::I().FrontRoom() == this && TaskTipManager::I().HasTip();
    if (!isOpen && !listsEndEarly)
        return;
    const float step = openHeight * Time::Delta() / openSeconds;
    footHeight = std::clamp(footHeight + (isOpen ? step : -step), 0.f, openHeight);
    listsEndEarly = footHeight > 0;
    for (ScrollView* list : GetNode().GetAll<ScrollView>())
        if (list->GetNode().GetAbove<TaskTipRoom>() == this)
            listsEndEarly |= EndAboveFoot(*list);
}

bool TaskTipRoom::EndAboveFoot(ScrollView& list) const {
    Node& node = list.GetNode();
    Insets insets = node.GetInsets();
    const float height = node.Parent()->World().Inverse().Vector(GetNode().World().Vector({0, footHeight})).y;
    // Whoever has scrolled a list up to its end meanwhile keeps it there.
    const Rect limits = list.Limits();
    const bool scrolls = limits.max.y > limits.min.y;
    const float leeway = scrolls ? std::max(0.f, limits.max.y - list.Content().Position().y) : insets.bottom;
    insets.bottom = std::max(height, insets.bottom - leeway);
    if (insets != node.GetInsets())
        node.SetInsets(insets);
    return insets.bottom > 0;
}

} // namespace vistrel
