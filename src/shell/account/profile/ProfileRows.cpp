#include "shell/account/profile/ProfileRows.h"

#include "core/config/ConfigurationManager.h"
#include "core/config/PlayerStore.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/tasks/TaskItem.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr Color CanAcquireColor{1, 0.32f, 0.027f, 1};
constexpr Color acquireBG{1, 0.95f, 0.75f, 1};
constexpr Color AcquiredColor{157 / 255.f, 138 / 255.f, 108 / 255.f, 1};

} // namespace

void AchievementItem::Wake() {
    m_Acquired = Child("Acquired");
    m_UnAcquired = Child("UnAcquired");
    m_BunusImage = Child<Image>("Head");
    m_UnAcquireTitleText = Child<Label>("UnAcquired/Title");
    m_UnAcquireStarText = Child<Label>("UnAcquired/Stars");
    m_ItemBGImage = Child<Image>("");
    m_AcqureButton = Child<Button>("");
    m_AcqureButton->onClick.Add(this, [this] { OnAcquireButtonClick(); });
}

void AchievementItem::SetInfo(const LevelBonusCfg& newCfg, bool isAcquired) {
    cfg = newCfg;
    acquired = isAcquired;
    RefreshShowing();
}

void AchievementItem::RefreshShowing() const {
    const int stars = std::clamp(ConfigurationManager::I().GetStarCount(), 0, std::max(0, cfg.maxCount));
    const bool canAcquire = !acquired && stars >= cfg.maxCount;
    m_Acquired->SetActive(acquired);
    m_UnAcquired->SetActive(!acquired);
    m_BunusImage->sprite = SpriteManager::I().GetHead(cfg.bonusIndex);
    m_ItemBGImage->color = canAcquire ? acquireBG : Color::White();
    m_AcqureButton->interactable = canAcquire;
    m_UnAcquireStarText->SetText(Format("{0}/{1}", stars, cfg.maxCount));
    m_UnAcquireTitleText->SetText(canAcquire ? GameUtility::GetText("Personal_CanAcquire")
                                             : GameUtility::GetFormattedText("Personal_LevelTo", cfg.levelID));
    m_UnAcquireTitleText->color = canAcquire ? CanAcquireColor : defaultTextColor;
}

void AchievementItem::OnAcquireButtonClick() {
    acquired = true;
    PlayerStore::I().AddLevelBonus(cfg.bonusIndex);
    RefreshShowing();
    UICenterMasterManager::I().ShowWindow(WindowID_AcquireHead, AcquireHeadContextData{.sprite = m_BunusImage->sprite});
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Personal);
}

void MedalItem::Wake() {
    m_Acquired = Child("Acquired");
    m_Icon = Child<Image>("Icon");
    m_Lock = Child("Lock");
    m_Title = Child<Label>("Title");
    m_Describe = Child<Label>("Describe");
}

// Spares: nothing in the game calls these.
void MedalItem::SetInfo(const MedalConfig& cfg, bool acquired) const {
    m_Icon->sprite = SpriteManager::I().GetPropIcon(cfg.badgeIcon);
    m_Icon->grey = !acquired;
    m_Lock->SetActive(!acquired);
    m_Acquired->SetActive(acquired);
    m_Title->SetText(GameUtility::GetText(cfg.badgeNameTextId));
    const TaskConfig* task = TaskHelper::GetTaskConfig(cfg.linkTaskId);
    m_Describe->SetText(task ? TaskItem::FormatDescribe(task->taskTargetType, task->logicValue) : "");
    m_Describe->color = acquired ? AcquiredColor : defaultTextColor;
}

} // namespace vistrel
