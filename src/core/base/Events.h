#pragma once

// The events that belong to no one subsystem. The others are declared beside those who trigger them.

#include "core/base/MMEventManager.h"

namespace vistrel {

class Texture;
enum class WindowID : int;

// Something has been bought: "takeout" for ad removal.
struct PurchaseEvent {
    static void Trigger(std::string type) { MMEventManager::TriggerEvent(PurchaseEvent{std::move(type)}); }

    std::string type;
};

// A word to one window.
struct WindowEvent {
    static void Trigger(WindowID id, int eventId) { MMEventManager::TriggerEvent(WindowEvent{id, eventId}); }

    WindowID id{};
    int eventId = 0;
};

struct LanguageChangeEvent {
    static void Trigger(std::string newName) { MMEventManager::TriggerEvent(LanguageChangeEvent{std::move(newName)}); }

    std::string EventName;
};

// Shows or hides the bars at the edges of the main menu.
struct MenuVisEvent {
    static constexpr int leftType = 1;

    static void LeftVisiable(bool show) {
        MMEventManager::TriggerEvent(MenuVisEvent{.type = leftType, .leftShow = show});
    }

    int type = 0;
    bool leftShow = false;
    bool rightShow = false;
    bool upShow = false;
    bool downShow = false;
};

// The list of levels that must not be offered has arrived.
struct BannedListGetEvent {
    static void Trigger(std::string newName) { MMEventManager::TriggerEvent(BannedListGetEvent{std::move(newName)}); }

    std::string EventName;
};

// A wait has been shortened by so many seconds.
struct ReduceTimeEvent {
    static constexpr int all = -1;

    static void Trigger(std::string name, int reduceTime) {
        MMEventManager::TriggerEvent(ReduceTimeEvent{std::move(name), reduceTime});
    }

    std::string Name;
    int ReduceTime = 0;
};

struct ImageLoadCompelteEvent {
    static void Trigger(std::shared_ptr<vistrel::Texture> texture) {
        MMEventManager::TriggerEvent(ImageLoadCompelteEvent{std::move(texture)});
    }

    std::shared_ptr<vistrel::Texture> Texture;
};

// An event that is nothing but its name.
struct MMGameEvent {
    static void Trigger(std::string newName) { MMEventManager::TriggerEvent(MMGameEvent{std::move(newName)}); }

    std::string EventName;
};

} // namespace vistrel
