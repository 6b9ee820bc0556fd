#include "modes/finding/objects/FindObjItem.h"

#include "core/base/ABTests.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/AdjustHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/finding/objects/FindObjGameWindow.h"
#include "shell/ads/AdManager.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr float previewFadeSeconds = 0.2f;
constexpr float lockedPreviewAlpha = 0.55f; // the warm ground shows through, like an old photograph

void ReportPackage(const std::string& step) {
    GameUtility::UmengAdjust("new_package", "Defualt", step);
}

} // namespace

void FindObjItem::Wake() {
    showingImg = Field<Image>("showingImg");
    levelnameText = Child<Label>("title/Text");
    GetNode().GetOrAdd<Button>().onClick.Add(this, [this] { PlayButtonOnClick(); });
    Child<Button>("package")->onClick.Add(this, [this] { PackageButtonOnClick(); });
}

void FindObjItem::OnDestroy() {
    data.UnRegisterSpriteAction();
}

void FindObjItem::SetInfo(const LevelItemData& level, int previousID) {
    data = level;
    levelnameText->SetText(data.m_TitleName);
    Child<Label>("number/Text")->SetText(Concat(data.m_LevelID));
    if (previousID > 0)
        Child<Label>("hint")->SetText(GameUtility::GetFormattedText("Menu_FinishFirst", previousID));
    Child("newImg")->SetActive(data.m_NewLevel);
    DrawState();

    data.RegisterSpriteAction(this, [this] { SetShowingImage(); });
    data.LoadSprite();
}

void FindObjItem::DrawState() {
    const bool locked = !data.m_Unlock;
    Child("lockImg")->SetActive(locked && !data.m_AdUnlock);
    Child("hint")->SetActive(locked && !data.m_AdUnlock && data.m_StarCount < 1);
    Child("adImg")->SetActive(locked && data.m_AdUnlock);
    Child("play")->SetActive(!locked && !data.m_PassLevel);
    Child("passed")->SetActive(!locked && data.m_PassLevel);
    Child("fullStarFrame")->SetActive(data.m_StarCount >= StarRule::maxStars);
    levelnameText->color = locked ? *Color::Parse("inkSoft") : defaultTextColor;

    showingImg->grey = locked && !data.m_PassLevel;
    showingImg->SetAlpha(showingImg->grey ? lockedPreviewAlpha : 1);

    Child("stars")->SetActive(data.m_StarCount > 0);
    for (int star = 1; star <= StarRule::maxStars; ++star)
        Child(Concat("stars/Star", star, "/Lit"))->SetActive(!locked && star <= data.m_StarCount);
    SetPackageButton();
}

void FindObjItem::SetShowingImage() {
    if (!data.texture)
        return;
    showingImg->sprite = Sprite::Whole(data.texture);
    showingImg->SetNodeActive(true);
    CanvasGroup& fader = showingImg->GetNode().GetOrAdd<CanvasGroup>();
    fader.alpha = 0;
    tween::Fade(fader, 1, previewFadeSeconds);
}

void FindObjItem::Unlock() {
    data.Unlock();
    DrawState();
}

void FindObjItem::EnterGame() const {
    UICenterMasterManager::I().ShowWindow(ABTest_025::IsBigMapMode() ? WindowID_BigMapMode : WindowID_SixthMode,
                                          LevelContextData{.levelID = data.m_LevelID, .assetName = data.m_AssetName});
}

void FindObjItem::PlayButtonOnClick() {
    if (data.m_Unlock)
        return EnterGame();
    if (data.m_AdUnlock)
        return OfferVideo();
    UICenterMasterManager::I().ShowWindow(
        WindowID_Tooltip, TooltipContextData{.context = GameUtility::GetText("Unlockother"), .gotoAction = [] {
                                                 UICenterMasterManager::I().MoveToFirstItemPos_Menu();
                                             }});
}

// The list hears of the granted video. Without a window for the offer, the card's own button is the offer.
void FindObjItem::OfferVideo() {
    if (AdManager::I().IsShowingAd())
        return;
    UICenterMasterManager& manager = UICenterMasterManager::I();
    if (!manager.HasWindowClass(WindowID_UnlockLevel)) {
        const std::string event = AdjustHelper::GetADEventMsg("unlock_FindObject");
        if (!GameUtility::SendADMessageButtonClick(AdDefine::AD_UnlockObjLevel, {event, "", data.m_AssetName}))
            GameUtility::ShowAdsNotReady();
        return;
    }

    const auto unlock = [card = Ref(this), asset = data.m_AssetName] {
        ConfigurationManager::I().UnlockLevel_FindObj(asset);
        ConfigurationManager::I().WriteFindObjInfo();
        if (card)
            card->Unlock();
    };
    manager.ShowWindow(WindowID_UnlockLevel, UnlockLevelContextData{.id = AdDefine::AD_UnlockObjLevel,
                                                                    .levelid = data.m_LevelID,
                                                                    .levelName = data.m_AssetName,
                                                                    .showingTextrue = data.texture,
                                                                    .unlockAction = unlock});
}

// The reward for three stars

void FindObjItem::SetPackageButton() {
    Child("package")->SetActive(ABTestCell_DecodeLeave3::NeedUsePersistentThreePackage() && !data.m_PackageAcquired &&
                                data.m_PassLevel && data.m_StarCount >= StarRule::maxStars &&
                                UICenterMasterManager::I().HasWindowClass(WindowID_Package));
}

void FindObjItem::PackageButtonOnClick() {
    if (!VexelAgent::HasIncentiveVideo())
        return GameUtility::ShowAdsNotReady();

    const std::string name = "findObj-" + ConfigurationManager::I().GetAdjustStrByID_FindObj(data.m_LevelID);
    const std::string level = FindObjGameWindow::PackageLabel(data.m_LevelID);
    const auto onClosed = [card = Ref(this), asset = data.m_AssetName, name](bool videoWatched) {
        if (!videoWatched)
            return;
        ReportPackage(name + "-video");
        ConfigurationManager::I().WritePacakgeAcquired(ResourcesUtils::GroupType_FindObj, asset);
        if (card) {
            card->data.m_PackageAcquired = true;
            card->SetPackageButton();
        }
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_Package, PackageContextData{.levelStr = level, .AdjustStr = name, .closeCallback = onClosed});
    ReportPackage(name + "-click");
}

} // namespace vistrel
