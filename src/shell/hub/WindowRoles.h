#pragma once

#include "core/base/PlAreaID.h"
#include "engine/base/Ref.h"

// What the hub, the tasks and the maps' facade ask of windows in higher rooms, which implement these.

namespace vistrel {

class Node;

// The menu and the chapter window: lists in which a purchase opens the levels that were locked behind an ad.
class IAdLockedList {
public:
    virtual void UnlockAllADLevel() = 0;

protected:
    ~IAdLockedList() = default;
};

// The menu, which steps back while a map or a detective game runs.
class ISubGameMenu {
public:
    virtual void ChangeVisiable(bool show) = 0;
    virtual void EnterSubGame(PlAreaID areaID) = 0;
    virtual void ExitSubGame(PlAreaID areaID) = 0;
    virtual void ReleaseSubGameList() = 0;

protected:
    ~ISubGameMenu() = default;
};

// The panels of the main menu. These are neither the numbers of PlAreaID nor those of GameType.
struct PanelID {
    static constexpr int None = -1;
    static constexpr int LastFind = 0; // a request: whichever find panel was open last
    static constexpr int FindHide = 1;
    static constexpr int Different = 2;
    static constexpr int FindObj = 3;
    static constexpr int Decode = 4;
    static constexpr int Challenge = 6;
    static constexpr int Museum = 7;
    static constexpr int Detective = 9;
    static constexpr int FixGame = 11;
    static constexpr int BigMap = 15;
    static constexpr int FindCat = 17;
    static constexpr int AIFind = 18;
    static constexpr int Detective2 = 19;
};

// The menu, as the tasks and their rewards see it.
class ITaskMenu {
public:
    virtual void GotoTargetPanel(int panelID, bool needMove = true, bool forceShow = false) = 0;
    virtual void DecodeRectToFirstLevel() = 0;
    virtual void DecodeRectToFirstLimitTimeLevel() = 0;
    virtual void ForceFreshCurrentRect() = 0;
    // The player's picture in the top bar, to which badges fly.
    virtual Node& Level() const = 0;

protected:
    ~ITaskMenu() = default;
};

// The result of a level, over which the tasks may lie.
class ILevelResult {
public:
    // Leaves the level as the result's menu button does, and calls `then` once that has led back.
    virtual void ReturnToMenu(const Action& then) = 0;

protected:
    ~ILevelResult() = default;
};

// The menu, which steps back and lets go of its lists while a cloud save may change what they show.
class IAccountMenu {
public:
    virtual void ActiveAllRect(bool active) = 0;
    virtual void DestroyModeRes() = 0;
    // Shows the decode panel afresh, with the locks of the bottom bar as they are now.
    virtual void ShowDecodePanel(bool forceShow) = 0;

protected:
    ~IAccountMenu() = default;
};

} // namespace vistrel
