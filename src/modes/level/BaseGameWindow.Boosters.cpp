// What a booster costs and reports. What it shows is the mode's business.

#include "modes/level/BaseGameWindow.h"
#include "core/audio/AudioManager.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "engine/input/Input.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/ItemBase.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr std::string_view usePlace = "in_level_prop";

void SendUseDepthReport(std::string_view resourceId, std::string_view left, std::string_view subKey) {
    constexpr int use = 2;
    AdjustHelper::SendPropsDepthReport(use, resourceId, "-1", left, usePlace, subKey, 0);
}

} // namespace

bool BaseGameWindow::HasInfiniteGlass() {
    return KeyValueUtils::HasKey(SystemDefine::HasInfiniteGlass);
}

void BaseGameWindow::GlassToolOnClick(int id, bool canUseInfiniteGlass) {
    if (Input::I().Touches().size() > 1 || GlassToolUsed)
        return;
    ItemBase* target = id < 0 ? FindOneItem() : FindTargetItem(id);
    if (!target)
        return;
    const std::string paid = KeyValueUtils::GetString(PaidMarkKey());
    if (!paid.empty() && paid == currentTagetID)
        ShowMark(*target);
    else if (PropsHelper::GetProp_Glass() > 0 || (canUseInfiniteGlass && HasInfiniteGlass()))
        OnUseGlassToolSuccess(*target, canUseInfiniteGlass);
    else
        OnUseGlassToolFail();
}

void BaseGameWindow::OnUseGlassToolSuccess(ItemBase& item, bool canUseInfiniteGlass) {
    SpendGlass(canUseInfiniteGlass);
    usedToolsInLevel = true;
    if (const std::string key = PaidMarkKey(); !key.empty())
        KeyValueUtils::SetString(key, currentTagetID);
    ShowMark(item);
}

void BaseGameWindow::ShowMark(ItemBase& item) {
    GlassToolUsed = true;
    AudioManager::I().PlaySound(AudioName::GlassTool);
    MarkItem(item);
}

void BaseGameWindow::SpendGlass(bool canUseInfiniteGlass) {
    const bool isFree = canUseInfiniteGlass && HasInfiniteGlass();
    if (!isFree) {
        PropsHelper::ChangeProp_Glass(-1);
        if (sendGlassPl)
            PlReportHelper::ResUseReport("放大镜", usePlace, 1);
    }
    stageRecord.CountUse(PropID::Glass);
    SendUseDepthReport("1", isFree ? "∞" : Concat(PropsHelper::GetProp_Glass()), currentTagetID);
}

void BaseGameWindow::CloseGlassToolView() {
    GlassToolUsed = false;
    targetGlassItem = nullptr;
    GlassToolShowingItem::Hide();
}

void BaseGameWindow::CheckCloseGlassToolView(const ItemBase& item) {
    if (targetGlassItem != &item)
        return;
    KeyValueUtils::DeleteKey(PaidMarkKey());
    CloseGlassToolView();
}

void BaseGameWindow::TimerToolOnClick() {
    if (PropsHelper::GetProp_Timer() > 0)
        OnUseTimerToolSuccess();
    else
        OnUseTimerToolFail();
}

void BaseGameWindow::OnUseTimerToolSuccess() {
    ReportBoosterUse("加时器", "2", PropsHelper::ChangeProp_Timer(-1));
    stageRecord.CountUse(PropID::Timer);
    AudioManager::I().PlaySound(AudioName::TimerTool);
}

void BaseGameWindow::SpendScanner(std::string_view stepId, int stepOrder) {
    usedToolsInLevel = true;
    ReportBoosterUse("扫描仪", "3", PropsHelper::ChangeProp_Scanner(-1), stepId, stepOrder);
}

void BaseGameWindow::ReportBoosterUse(std::string_view name, std::string_view resourceId, int left,
                                      std::string_view stepId, int stepOrder) const {
    PlReportHelper::ResUseReport(name, usePlace, 1, stepId, stepOrder);
    std::string place = Concat(GameType());
    if (m_LevelData->levelID > 0 || !m_LevelData->assetName.empty()) // a mode against the clock may have no level
        place += Concat("_", m_LevelData->chapterID, "_", m_LevelData->levelID);
    SendUseDepthReport(resourceId, Concat(left), place);
}

void BaseGameWindow::OpenShop() {
    Interrupt();
    AudioManager::I().StopSound(AudioName::RedTime);
    const ShopContextData shop{.CloseCallback = WhileShown(&BaseGameWindow::PauseCallback),
                               .GameType = static_cast<int>(GameType()),
                               .AdjustLevelContext = AdjustLevelContext(),
                               .ADEvent = GetVideoADAdjust(),
                               .area_id = static_cast<int>(area_id)};
    GameCenterController::I().ShowShopWindow({.contextData = shop});
    ResumeUnlessShown(WindowID_Shop2Window);
}

} // namespace vistrel
