#include "shell/hub/GameCenterController.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "host/VexelAgent.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr double nextLevelSeconds = 1.1;

ShowWindowData WithoutWayBack(WindowContext context = {}) {
    return {.contextData = std::move(context), .forceClearBackSeqData = true};
}

void SendPassedLevelCount() {
    VexelAgent::SendMessage(SystemDefine::SendPassedLevelCount, LevelStore::I().GetPassedLevelCount());
}

void LetTasksGoOn() {
    TaskTipManager::I().CanShowTip = true;
    TaskHelper::SetCanEnterNextTaskGroup(true);
}

} // namespace

void GameCenterController::ReturnToMenuWindow() {
    try {
        ReturnToList(WindowID_Menu, {});
    } catch (const std::exception& failure) {
        Log::Error("Vexel:GameCenterController:ReturnToMenuWindow:", failure.what());
    }
}

void GameCenterController::ReturnToChapterWindow() {
    ReturnToList(WindowID_Chapter, ChapterContextData{.chapterId = LastChapterID});
}

void GameCenterController::ReturnToMenuWindow_Delay(float delay) {
    SendPassedLevelCount();
    ClearScreen();
    UICenterMasterManager::I().ShowWindowDelay(delay, WindowID_Menu, WithoutWayBack(), this);
    LetTasksGoOn();
}

void GameCenterController::ReturnToFestivalWindow(int modeType) {
    ClearScreen();
    OpenPopupGates();
    if (modeType == FestivalChapterConfig::christmas)
        UICenterMasterManager::I().ShowWindow(WindowID_ChristmasThemeWindow, WithoutWayBack());
    else if (modeType == FestivalChapterConfig::halloween)
        UICenterMasterManager::I().ShowWindow(WindowID_HalloweenThemeWindow, WithoutWayBack());
}

// The gates open before the list shows, so that a guide or an offer which it brings up can hold them.
void GameCenterController::ReturnToList(WindowID id, WindowContext context) {
    SendPassedLevelCount();
    ClearScreen();
    OpenPopupGates();
    UICenterMasterManager::I().ShowWindow(id, WithoutWayBack(std::move(context)));
    LetTasksGoOn();
}

void GameCenterController::ClearScreen() {
    nextLevel.Stop();
    UICenterMasterManager::I().HideAllShownWindow(true);
}

void GameCenterController::OpenPopupGates() {
    CanPopWindow.ReleaseAll();
    CanPopWindowTwo.ReleaseAll();
}

// Spares: nothing in the game calls these.
void GameCenterController::EnterNextLevel(UIWindowBase* window, int index, ShowWindowData data) {
    if (!window)
        return;
    const WindowID id = window->ID();
    window->DestroyWindow();
    nextLevel.Stop();
    nextLevel = StartRoutine(LoadNextLevel(id, index, std::move(data)));
}

Routine GameCenterController::LoadNextLevel(WindowID id, int index, ShowWindowData data) {
    UICenterMasterManager::I().ShowWindow(WindowID_Load, LoadContextData{.index = index});
    co_await Seconds{nextLevelSeconds};
    UICenterMasterManager::I().ShowWindow(id, data);
}

} // namespace vistrel
