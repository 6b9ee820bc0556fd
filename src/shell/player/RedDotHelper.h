#pragma once

#include "core/base/MMEventManager.h"

namespace vistrel {

// Red dots store nothing: the event only asks those of one kind to test their condition again.
struct RedDotHelper {
    static constexpr const char* Menu = "Menu"; // all of the main menu's
    static constexpr const char* CheckinRedDot = "CheckinRedDot";
    static constexpr const char* Personal = "Personal";
    static constexpr const char* Shop = "Shop";
    static constexpr const char* WeekCard = "WeekCard";
    static constexpr const char* MenuSetting = "MenuSetting";
    static constexpr const char* DecodeRect = "DecodeRect";
    static constexpr const char* MuseumRect = "MuseumRect";
    static constexpr const char* FindItemRect = "FindItemRect";
    static constexpr const char* ChallengeRect = "challengeRect";
    static constexpr const char* Task = "Task";
    static constexpr const char* Questionnaire = "Questionnaire_RedDot";

    struct RedDotEvent {
        static void Trigger(std::string type) { MMEventManager::TriggerEvent(RedDotEvent{std::move(type)}); }

        std::string RedDotType;
    };
};

enum class ReddotType { BigMap = 0, BlackWhite = 1, AIFind = 2, Del2 = 3 };

// Shows or hides the dot on the tab of a map.
struct ReddotEvent {
    static void Trigger(ReddotType type, bool show) { MMEventManager::TriggerEvent(ReddotEvent{type, show}); }

    ReddotType type = ReddotType::BigMap;
    bool show = false;
};

} // namespace vistrel
