#include "shell/hub/TaskTipRoom.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "shell/hub/TaskTipManager.h"

namespace vistrel {

Vec2 TaskTipRoom::WorldCorner() const {
    constexpr Vec2 margin{14, 18};
    const Node& page = *GetNode().Parent();
    const Rect rect = page.LocalRect();
    const Vec2 offset = FreeCorner().value_or(margin);
    return page.World().Point({rect.min.x + offset.x, rect.max.y - offset.y});
}

std::optional<float> TaskTipRoom::BannerWidth() const {
    return Screen::I().IsWide() ? wideWidth : std::nullopt;
}

std::optional<Vec2> TaskTipRoom::FreeCorner() const {
    return wideCorner && Screen::I().IsWide() ? wideCorner : corner;
}

void TaskTipRoom::OnEnable() {
    TaskTipManager::I().rooms.emplace_back(this);
}

void TaskTipRoom::OnDisable() {
    std::erase_if(TaskTipManager::I().rooms, [this](const auto& room) { return !room || room.Get() == this; });
    SetHeight(0);
}

void TaskTipRoom::Update() {
    constexpr float openHeight = 196;
    constexpr float openSeconds = 0.3f;
    constexpr double restSeconds = 0.5;
    const bool isOpen = !FreeCorner() && TaskTipManager::I().HasTipIn(*this);
    // What the player is about to touch must not move away.
    if (!isOpen && height == openHeight && Input::I().IdleSeconds() < restSeconds)
        return;
    const float step = openHeight * Time::Delta() / openSeconds;
    SetHeight(std::clamp(height + (isOpen ? step : -step), 0.f, openHeight));
}

void TaskTipRoom::SetHeight(float newHeight) {
    if (std::exchange(height, newHeight) != newHeight)
        GetNode().Stretch({.top = height});
}

} // namespace vistrel
