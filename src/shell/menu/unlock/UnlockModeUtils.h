#pragma once

#include "core/base/SubGameType.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

struct UnlockModeContextData : BaseWindowContextData {
    int area_id = 0; // a PlAreaID
    Action gotoCallBack;
    Action closeCallBack;
};

struct UnlockModeTipContextData : BaseWindowContextData {
    Action onCloseCallback;
    int mode = 0; // a PanelID
    std::string guideStr;
};

struct UnlockModeConditionTipWindowContextData : BaseWindowContextData {
    enum Mode { Decode = 1, Museum = 2, FindMode = 3, Challenge = 4 };

    int currentConditoin = 0;
    int needCondition = 0;
    int mode = Decode;
};

// The modes open one by one as the player passes decode levels. Each rule saves its decision, refreshes the menu's
// locks and, with `showTip`, announces the mode. It answers true when it has run and found the mode open; it does not
// run for a mode that is open already, unless the hub asks for a recheck. The close action may run several times.
struct UnlockModeUtils {
    using Callback = std::optional<GameSuccessCallback>;

    // The states of the report on an other-mode button.
    static constexpr int reportCounting = 1;
    static constexpr int reportDone = 2;
    // The window event that tells the success window that the player has declined a new mode.
    static constexpr int promptDismissedEvent = 1;

    static bool CheckAllGameModeUnlockState(const Action& onCloseCallback = {}, bool showTip = false,
                                            const Callback& callback = {});

    static bool CheckMuseumUnlockState(const Action& onCloseCallback, bool showTip, const Callback& callback);
    static bool CheckFindHideModeUnlockState(const Action& onCloseCallback, bool showTip);
    static bool CheckFindOjbModeUnlockState(const Action& onCloseCallback, bool showTip);
    static bool CheckDifferentModeUnlockState(const Action& onCloseCallback, bool showTip);
    static bool CheckPVPModeUnlockState(const Action& onCloseCallback, bool showTip);
    static bool CheckDetectiveModeUnlockState(const Action& onCloseCallback, bool showTip, const Callback& callback);
    // True once in the life of an install.
    static bool CheckFestivalChapterUnlockState(const Action& onCloseCallback, bool showTip, const Callback& callback);

    // Sets or clears the flag by the passed decode levels. Even a condition of 0 needs one decode record.
    static bool CheckUnlock(int condition, const std::string& guideStr, int mode, const Action& onCloseCallback,
                            bool& flag, bool showTip);
    // Tells the player what opens that panel.
    static void ShowLockedTip(int panelID);

    // After a prompt has led to a sub-game: reports whether the player went on to play it or turned to another mode.
    static void CheckOtherModeBtnReport(bool show, SubGameType gameType);
    static int GetOtherModeBtnReport(SubGameType gameType);
    static void ChangeOtherModeBtnReport(int state, SubGameType gameType);

    static constexpr const char* ShowedFestivalChapterKey = "22_ShowedFestivalChapterKey";

    // Spares: nothing in the game calls these.
    static void ClearModeBtnReport(SubGameType gameType);
    // Not one of those that CheckAllGameModeUnlockState asks.
    static bool CheckBigMapModeUnlockState(const Action& onCloseCallback, bool showTip, const Callback& callback);
    // The levels still to pass; may be negative.
    static int UnlockModeNeedCondition(int condition);
    // Over the level window of the player's first mode: shows how far it is to the next mode, if one is still locked.
    static void ShowUnlockModeConditionTipWindow();
};

} // namespace vistrel
