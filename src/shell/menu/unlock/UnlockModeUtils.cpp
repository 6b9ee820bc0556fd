#include "shell/menu/unlock/UnlockModeUtils.h"

#include "core/base/ABTests.h"
#include "core/base/Events.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

int PassedDecodeLevels() {
    const auto& entries = LevelStore::I().levelInfos_decode.infos;
    return static_cast<int>(std::ranges::count(entries, true, &NormalLevelInfo::passLevel));
}

// Runs the core rule, if it is due, on the flag of that panel.
bool CheckFlag(bool& flag, const PanelRow& panel, int condition, const Action& onCloseCallback, bool showTip) {
    if (flag && !GameCenterController::I().needRecheck)
        return false;
    const std::string guide = showTip ? GameUtility::GetText(panel.opensAfter.openedKey) : "";
    const bool isOpen = UnlockModeUtils::CheckUnlock(condition, guide, panel.id, onCloseCallback, flag, showTip);
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->RefreshMenuBottomBtn();
    return isOpen;
}

bool CheckPanel(int panelID, const Action& onCloseCallback = {}, bool showTip = false) {
    const PanelRow& panel = *MenuPanels::Find(panelID);
    return CheckFlag(PlayerStore::I().props.*panel.unlockFlag, panel, panel.opensAfter.levels(), onCloseCallback,
                     showTip);
}

bool OrClose(bool isOpen, const Action& onCloseCallback) {
    if (!isOpen)
        Invoke(onCloseCallback);
    return isOpen;
}

void Announce(PlAreaID area, Action go, Action later) {
    UICenterMasterManager::I().ShowWindow(WindowID_UnlockModeWindow,
                                          UnlockModeContextData{.area_id = static_cast<int>(area),
                                                                .gotoCallBack = std::move(go),
                                                                .closeCallBack = std::move(later)});
}

// The success window goes on to the next level when the player declines.
void AnnounceAfterLevel(PlAreaID area, Action go) {
    Announce(area, std::move(go),
             [] { WindowEvent::Trigger(WindowID_GameSuccessB, UnlockModeUtils::promptDismissedEvent); });
}

Action MenuActionOf(const UnlockModeUtils::Callback& callback) {
    return callback ? callback->MenuAction : Action();
}

int PassedFindHideLevels() {
    const LevelStore& store = LevelStore::I();
    const auto& entries = store.levelInfos_findHide.infos;
    int passed = 0;
    for (const ChapterConfig& chapter : store.findHideConfig) {
        if (chapter.adUnlock || chapter.free)
            continue;
        for (const NormalLevelConfig& level : chapter.levels) {
            const auto entry = std::ranges::find(entries, level.assetName, &NormalLevelInfo::levelName);
            passed += entry != entries.end() && (*entry)->passLevel;
        }
    }
    return passed;
}

// The level whose pass makes that many; empty when there is none.
std::string NameOfLevel(int number) {
    const LevelStore& store = LevelStore::I();
    if (number < 1)
        return {};
    if (ABTest_007::FromDecodeStart()) {
        for (const DecodeChapterConfig& chapter : store.decodeConfig)
            for (const NormalLevelConfig& level : chapter.levels)
                if (--number == 0)
                    return Concat(level.levelID, ".", GameUtility::GetText(level.levelName));
        return {};
    }
    // The player's first two chapters come after the free one and the ad one.
    constexpr size_t firstChapter = 2;
    for (size_t i = firstChapter; i < std::min(store.findHideConfig.size(), firstChapter + 2); ++i)
        for (const NormalLevelConfig& level : store.findHideConfig[i].levels)
            if (--number == 0)
                return Concat(GameUtility::GetFormattedText("Chapter", i - firstChapter + 1), " ",
                              GameUtility::GetFormattedText("LevelNumber", level.levelID));
    return {};
}

std::string PassLevelTip(int condition) {
    const std::string level = NameOfLevel(condition);
    return level.empty() ? GameUtility::GetText("MenuUnlock")
                         : GameUtility::GetFormattedText("Museum_tip_lockGuide", level);
}

std::string LockedTip(const PanelRow& panel) {
    const PanelCondition& condition = panel.opensAfter;
    const int levels = condition.levels ? condition.levels() : 0;
    return condition.lockedKey.empty() ? PassLevelTip(levels)
                                       : GameUtility::GetFormattedText(condition.lockedKey, levels);
}

} // namespace

bool UnlockModeUtils::CheckUnlock(int condition, const std::string& guideStr, int mode, const Action& onCloseCallback,
                                  bool& flag, bool showTip) {
    if (PassedDecodeLevels() < condition) {
        if (std::exchange(flag, false))
            PlayerStore::I().WriteProps();
        return false;
    }
    if (LevelStore::I().levelInfos_decode.infos.empty())
        return false;
    if (std::exchange(flag, true))
        return true;

    PlayerStore::I().WriteProps();
    if (showTip)
        UICenterMasterManager::I().ShowWindow(
            WindowID_UnlockModeTipWindow,
            UnlockModeTipContextData{.onCloseCallback = onCloseCallback, .mode = mode, .guideStr = guideStr});
    return true;
}

bool UnlockModeUtils::CheckAllGameModeUnlockState(const Action& onCloseCallback, bool showTip,
                                                  const Callback& callback) {
    bool any = CheckMuseumUnlockState(onCloseCallback, showTip, callback);
    any |= CheckPVPModeUnlockState({}, showTip);
    any |= CheckFindHideModeUnlockState({}, showTip);
    any |= CheckFindOjbModeUnlockState({}, showTip);
    any |= CheckDifferentModeUnlockState({}, showTip);
    any |= CheckDetectiveModeUnlockState(onCloseCallback, showTip, callback);
    any |= CheckFestivalChapterUnlockState(onCloseCallback, showTip, callback);
    GameCenterController::I().needRecheck = false;
    return any;
}

bool UnlockModeUtils::CheckMuseumUnlockState(const Action& onCloseCallback, bool showTip, const Callback& callback) {
    Invoke(onCloseCallback);
    if (!CheckPanel(PanelID::Museum))
        return false;
    if (showTip)
        AnnounceAfterLevel(PlAreaID::Art, callback ? callback->MuseumAction : Action());
    return true;
}

bool UnlockModeUtils::CheckFindHideModeUnlockState(const Action& onCloseCallback, bool showTip) {
    return OrClose(CheckPanel(PanelID::FindHide, onCloseCallback, showTip), onCloseCallback);
}

bool UnlockModeUtils::CheckFindOjbModeUnlockState(const Action& onCloseCallback, bool showTip) {
    return OrClose(CheckPanel(PanelID::FindObj, onCloseCallback, showTip), onCloseCallback);
}

bool UnlockModeUtils::CheckDifferentModeUnlockState(const Action& onCloseCallback, bool showTip) {
    return OrClose(CheckPanel(PanelID::Different, onCloseCallback, showTip), onCloseCallback);
}

bool UnlockModeUtils::CheckPVPModeUnlockState(const Action& onCloseCallback, bool showTip) {
    return OrClose(CheckPanel(PanelID::Challenge, onCloseCallback, showTip), onCloseCallback);
}

bool UnlockModeUtils::CheckDetectiveModeUnlockState(const Action& onCloseCallback, bool showTip,
                                                    const Callback& callback) {
    const int first = MenuPanels::InFamily(ModeFamily::Detective).front();
    const bool isOpen = CheckPanel(first);
    if (isOpen && showTip)
        AnnounceAfterLevel(first == PanelID::Detective2 ? PlAreaID::Del2 : PlAreaID::Detective, MenuActionOf(callback));
    return OrClose(isOpen, onCloseCallback);
}

bool UnlockModeUtils::CheckFestivalChapterUnlockState(const Action& onCloseCallback, bool showTip,
                                                      const Callback& callback) {
    if (KeyValueUtils::GetInt(ShowedFestivalChapterKey) == 1)
        return false;
    if (LevelStore::I().GetMaxLevel_Decode(false) < ABTest_021::GetUnlockFestivalContidion())
        return OrClose(false, onCloseCallback);
    if (showTip)
        AnnounceAfterLevel(PlAreaID::Hallows_2021, MenuActionOf(callback));
    KeyValueUtils::SetInt(ShowedFestivalChapterKey, 1);
    return true;
}

void UnlockModeUtils::ShowLockedTip(int panelID) {
    if (const PanelRow* panel = MenuPanels::Find(panelID))
        GameUtility::ShowTip(LockedTip(*panel));
}

// Spares: nothing in the game calls these.
bool UnlockModeUtils::CheckBigMapModeUnlockState(const Action& onCloseCallback, bool showTip,
                                                 const Callback& callback) {
    Invoke(onCloseCallback);
    constexpr int condition = 4;
    if (!CheckFlag(PlayerStore::I().props.unlockBigMap, *MenuPanels::Find(PanelID::BigMap), condition, {}, false))
        return false;
    const auto go = [toMenu = MenuActionOf(callback)] {
        Invoke(toMenu);
        GameCenterController::I().FobidCheckIn = true;
    };
    if (showTip)
        Announce(PlAreaID::FindLarge, go, {});
    return true;
}

int UnlockModeUtils::UnlockModeNeedCondition(int condition) {
    return condition - (ABTest_007::FromDecodeStart() ? PassedDecodeLevels() : PassedFindHideLevels());
}

void UnlockModeUtils::ShowUnlockModeConditionTipWindow() {
    using Tip = UnlockModeConditionTipWindowContextData;
    using Step = std::pair<int, Tip::Mode>; // the passed levels that open a mode
    const bool fromDecode = ABTest_007::FromDecodeStart();
    UICenterMasterManager& manager = UICenterMasterManager::I();
    if (!manager.HasWindowShown(fromDecode ? WindowID_SeventhMode : WindowID_FourthMode))
        return;

    std::vector<Step> steps{{ABTest_007::GetDecodeUnlockCondition(), Tip::Decode}};
    if (fromDecode)
        steps = {{ABTest_007::GetMuseumUnlockCondition(), Tip::Museum},
                 {ABTest_007::GetFindHideUnlockCondition(), Tip::FindMode}};
    steps.insert(steps.end(), {{ABTest_007::GetFindObjUnlockCondition(), Tip::FindMode},
                               {ABTest_007::GetDifferentUnlockCondition(), Tip::FindMode},
                               {ABTest_007::GetPvPUnlockCondition(), Tip::Challenge}});
    for (int previous = 0; const auto& [condition, mode] : steps) {
        const int span = condition - std::exchange(previous, condition);
        if (const int remaining = UnlockModeNeedCondition(condition); remaining >= 0)
            return manager.ShowWindow(WindowID_UnlockModeConditionTipWindow,
                                      Tip{.currentConditoin = span - remaining, .needCondition = span, .mode = mode});
    }
}

} // namespace vistrel
