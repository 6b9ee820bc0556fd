#include "shell/menu/bars/MenuTopContent.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/PlayerStore.h"
#include "core/config/RuleTables.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

void OpenShop() {
    GameCenterController::I().ShowShopWindow({ShopContextData{.AdjustLevelContext = ""}});
}

void OpenSettings() {
    KeyValueUtils::SetInt("setting_community_clicked", 1); // nothing in the game reads it
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::MenuSetting);
    UICenterMasterManager::I().ShowWindow(WindowID_Settting);
}

bool HasHeadToClaim() {
    const int stars = ConfigurationManager::I().GetStarCount();
    const std::vector<int>& heads = PlayerStore::I().props.unlcokHeads;
    return std::ranges::any_of(RuleTables::I().levelBonusCfg, [&](const LevelBonusCfg& level) {
        return level.maxCount <= stars && std::ranges::count(heads, level.bonusIndex) == 0;
    });
}

} // namespace

void MenuTopContent::Wake() {
    m_PersonalBtn.Bind(this, Child<Button>("Personal"), WindowID_Personal2);
    m_ShopBtn.Bind(this, Child<Button>("Shop"), WindowID_Shop2Window, OpenShop);
    m_CheckInBtn.Bind(this, Child<Button>("Buttons/CheckIn"), WindowID_DailyBonus);
    m_WeekCardBtn.Bind(this, Child<Button>("Buttons/WeekCard"), WindowID_WeekCardWindow);
    m_SettingBtn.Bind(this, Child<Button>("Buttons/Setting"), WindowID_Settting, OpenSettings);
    m_HeadImg = Child<Image>("Personal/Head");
    m_ExperienceBG = Child<Image>("Experience/Fill");
    m_ExperienceText = Child<Label>("Experience/Text");
    m_NameText = Child<Label>("Name");
    m_GlassText = Child<Label>("Shop/Text");
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    EventRegister::MMEventStartListening<ProfileChangedEvent>(this);
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
}

void MenuTopContent::Refresh() {
    for (const Entrance& entrance : {m_ShopBtn, m_CheckInBtn, m_WeekCardBtn, m_SettingBtn})
        entrance.Offer();
    FreshLevelState();
    RefreshHeadImage();
    RefreshNameText();
    RefreshGlassCount();
}

void MenuTopContent::FreshLevelState() {
    const int stars = ConfigurationManager::I().GetStarCount();
    const LevelBonusCfg* level = RuleTables::I().GetLevelBonusCfg(stars);
    if (!level)
        return Debuger::Log("没有找到关卡奖励配置: no player level for ", stars, " stars");
    m_ExperienceText->SetText(level->ProgressText(stars));
    m_ExperienceBG->fillAmount = stars >= level->maxCount ? 1 : static_cast<float>(stars) / level->maxCount;
}

void MenuTopContent::RefreshHeadImage() {
    if (SpritePtr head = SpriteManager::I().GetHead(PlayerStore::I().props.currentHeadIndex))
        m_HeadImg->sprite = std::move(head);
}

void MenuTopContent::RefreshNameText() {
    m_NameText->SetText(PlayerStore::I().ShownName());
}

void MenuTopContent::RefreshGlassCount() {
    const bool isEndless = PropsHelper::HasInfiniteGlass();
    m_GlassText->SetText(isEndless ? "∞" : Concat(PropsHelper::GetProp_Glass()));
}

void MenuTopContent::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    const auto asksFor = [&](std::string_view type) {
        return event.RedDotType == type || event.RedDotType == RedDotHelper::Menu;
    };
    if (asksFor(RedDotHelper::CheckinRedDot))
        m_CheckInBtn.ShowRedDot(CheckInUtils::CanCheckIn());
    if (asksFor(RedDotHelper::Personal))
        m_PersonalBtn.ShowRedDot(HasHeadToClaim());
    if (asksFor(RedDotHelper::WeekCard))
        m_WeekCardBtn.ShowRedDot(WeekCard::bought.IsClaimDue() || WeekCard::free.IsClaimDue());
    if (asksFor(RedDotHelper::MenuSetting))
        m_SettingBtn.ShowRedDot(AdRemovalOffer::HasRedDot());
    // Not with the others: the shop keeps its daily bonus hidden, so nothing could put this dot out.
    if (event.RedDotType == RedDotHelper::Shop)
        m_ShopBtn.ShowRedDot(CheckInUtils::HasDailyBonus("Shop_CheckInTime"));
}

} // namespace vistrel
