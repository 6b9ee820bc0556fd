#pragma once

// The lists of decode and of the festivals hold scenes and puzzles side by side, and Next leads from either to either.

#include "core/config/LevelMode.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

bool IsFestival(const LevelContextData& level);

// Festivals have a save of their own.
LevelSave SaveOf(const LevelContextData& level);

// Where Next leads.
struct DecodeStep {
    std::optional<LevelContextData> level; // empty when there is none, or it is locked
    WindowID window = WindowID_SeventhMode;
    bool endsAtMenu = false; // without a level: at the menu, and not at the festival's list

    static DecodeStep After(const LevelContextData& level);
    // Opens the level, or else leaves the one that has been played.
    void Take(const Action& returnToList) const;
};

} // namespace vistrel
