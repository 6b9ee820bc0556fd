#include "modes/level/lists/LevelListRect.h"

#include "core/base/SystemDefine.h"
#include "core/content/DownloadManager.h"
#include "core/content/TexturePool.h"
#include "engine/data/Settings.h"
#include "host/VexelAgent.h"
#include "modes/level/lists/LevelList.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

void LevelListRect::Wake() {
    grid = Child<LevelGrid>("List");
    unCompleteItem = Field("UncompleteItem");
    // It may have opened a level, or passed one that the player has left meanwhile.
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage&) { Refresh(); });
    m_UrgeBtn.Bind(this, unCompleteItem->Child<Button>("button"), WindowID_Pushmore);
    unCompleteItem->Child<Button>("sendbutton")->onClick.Add(this, [] {
        VexelAgent::SendMessage(SystemDefine::OpenUrl, 0, Settings::I()["social.levelIdeasForm"].AsString());
    });
}

void LevelListRect::Show(Action onComplete) {
    SetNodeActive(true);
    if (!style.pageName.empty())
        VexelAgent::SendMessage(SystemDefine::UMengModeIdleTime, 0, style.pageName);
    grid->InitMoveBtn();
    grid->onBottomButton = [this] { MoveToFirstUnlockItem(); };
    m_UrgeBtn.Offer();
    DownloadManager::I().ClearStack();
    levelItemDatas = ReadInfo();
    SetBlockADItems();
    Arrange();
    ScrollOnShow();
    BaseMenuRect::Show(std::move(onComplete));
    RedDotHelper::RedDotEvent::Trigger(style.redDot);
}

void LevelListRect::Hide() {
    if (!GetNode().IsActiveSelf())
        return;
    grid->Clear();
    levelItemDatas.clear();
    TexturePool::ClearPool();
    BaseMenuRect::Hide();
}

void LevelListRect::Refresh() {
    if (!IsRunning())
        return;
    levelItemDatas = ReadInfo();
    Arrange();
    RedDotHelper::RedDotEvent::Trigger(style.redDot);
}

Action LevelListRect::RefreshAction() {
    return WhileAlive(this, [this] { Refresh(); });
}

void LevelListRect::Arrange() {
    grid->SetCells(MakeCells());
}

void LevelListRect::MoveToFirstUnlockItem() {
    MoveToNextLevel(*grid, levelItemDatas, style.mostWithoutTopButton);
}

void LevelListRect::AllowScrolling(bool allow) {
    grid->AllowScrolling(allow);
}

// The hub saves them afterwards. Those of decode are the museum's to open.
void LevelListRect::UnlockAllADLevel() {
    for (LevelItemData& level : levelItemDatas)
        if (level.m_AdUnlock && level.m_ChapterID == 0)
            level.Unlock();
    Refresh();
}

void LevelListRect::OnUnlockVideo(const IncentiveVideoMessage& video) {
    if (IsRunning())
        EnterLevelOfVideo(video, levelItemDatas);
}

} // namespace vistrel
