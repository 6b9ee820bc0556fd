#include "modes/level/lists/LevelCard.h"

#include "core/base/ABTests.h"
#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/level/StarRule.h"
#include "modes/level/lists/CardLook.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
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

std::string LevelCard::NameOf(int levelID) {
    return Concat("Level_", levelID);
}

LevelGrid::Cell LevelCard::CellFor(std::string pattern, const LevelItemData& level, Action onChanged) {
    return {.name = NameOf(level.m_LevelID), .pattern = std::move(pattern), .bind = [level, onChanged](Node& card) {
                card.Get<LevelCard>()->SetInfo(level, onChanged);
            }};
}

void LevelCard::Wake() {
    playButton = GetNode().Get<Button>();
    playButton->onClick.Add(this, [this] { PlayButtonOnClick(); });
    bgImg = Child<Image>("Face");
    vicebgImg = Child("vicebg");
    showingImg = Field<Image>("showingImg");
    levelnameText = Child<Label>("title/Text");
    hintText = Child<Label>("hint");
    m_Number = Child<Label>("number/Text");
    lockImg = Child("lockImg");
    adImg = Child("adImg");
    newImg = Child("newImg");
    m_Play = Child("play");
    m_Passed = Child("passed");
    fullStarFrame = Child("fullStarFrame");
    starsTf = Child("stars");
    for (const auto& star : starsTf->Children())
        litStars.push_back(star->Child("Lit"));
}

void LevelCard::OnDestroy() {
    if (m_LevelData)
        m_LevelData->UnRegisterSpriteAction();
}

void LevelCard::SetInfo(const LevelItemData& level, Action changed) {
    onChanged = std::move(changed);
    const std::unique_ptr<LevelItemData> previous = std::exchange(m_LevelData, std::make_unique<LevelItemData>(level));
    RefreshDisplay();

    // The new reference is taken first, so that a preview that stays is not unloaded in between.
    showingImg->SetNodeActive(false);
    m_LevelData->RegisterSpriteAction(this, [this, frame = Time::Frame()] { SetShowingImage(Time::Frame() != frame); });
    if (previous)
        previous->UnRegisterSpriteAction();
    m_LevelData->LoadSprite();
}

void LevelCard::RefreshDisplay() {
    const LevelItemData& data = Data();
    const bool locked = !data.m_Unlock;
    playButton->interactable = true;
    bgImg->color = ColorOf(LookOf(data.m_Free, data.m_AdUnlock));
    vicebgImg->SetActive(!data.m_AdUnlock);
    levelnameText->SetText(data.m_TitleName);
    levelnameText->color = locked ? *Color::Parse("inkSoft") : defaultTextColor;
    m_Number->SetText(Concat(data.m_LevelID));
    newImg->SetActive(data.m_NewLevel);
    lockImg->SetActive(locked && !data.m_AdUnlock);
    adImg->SetActive(locked && data.m_AdUnlock);
    hintText->SetNodeActive(false);
    m_Play->SetActive(!locked && !data.m_PassLevel);
    m_Passed->SetActive(!locked && data.m_PassLevel);
    fullStarFrame->SetActive(data.m_StarCount >= StarRule::maxStars);
    SetGrey(locked && !data.m_PassLevel);
    starsTf->SetActive(data.m_StarCount > 0);
    for (int star = 0; Node * lit : litStars)
        lit->SetActive(!locked && star++ < data.m_StarCount);
}

void LevelCard::SetGrey(bool grey) {
    showingImg->grey = grey;
    showingImg->SetAlpha(grey ? lockedPreviewAlpha : 1);
}

void LevelCard::SetShowingImage(bool fadeIn) {
    if (!m_LevelData->texture)
        return;
    showingImg->sprite = Sprite::Whole(m_LevelData->texture);
    showingImg->SetNodeActive(true);
    CanvasGroup& fader = showingImg->GetNode().GetOrAdd<CanvasGroup>();
    tween::KillAll(showingImg->GetNode());
    fader.alpha = fadeIn ? 0 : 1;
    if (fadeIn)
        tween::Fade(fader, 1, previewFadeSeconds);
}

int LevelCard::UnlockVideo() const {
    return Data().Mode().unlockVideo.value_or(0);
}

Action LevelCard::UnlockAction() const {
    return [level = Data(), changed = onChanged]() mutable {
        level.UnlockAndSave();
        Invoke(changed);
    };
}

// The list hears of a granted video itself.
void LevelCard::PlayButtonOnClick() {
    const LevelItemData data = Data();
    if (data.m_Unlock)
        return data.EnterGame();
    if (!data.m_AdUnlock)
        return ShowLockedTip();
    UICenterMasterManager::I().ShowWindow(WindowID_UnlockLevel, UnlockLevelContextData{.id = UnlockVideo(),
                                                                                       .levelid = data.m_LevelID,
                                                                                       .levelName = data.m_AssetName,
                                                                                       .showingTextrue = data.texture,
                                                                                       .unlockAction = UnlockAction()});
}

void LevelCard::ShowLockedTip() const {
    const auto goToNextLevel = [inChapter = Data().m_GroupType == ResourcesUtils::GroupType_FindHide] {
        if (inChapter)
            UICenterMasterManager::I().MoveToFirstItemPos_Chapter();
        else
            UICenterMasterManager::I().MoveToFirstItemPos_Menu();
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_Tooltip,
        TooltipContextData{.context = GameUtility::GetText("Unlockother"), .gotoAction = goToNextLevel});
}

// The reward for three stars

void PackageLevelCard::Wake() {
    LevelCard::Wake();
    packageButton = Child<Button>("package");
    packageButton->onClick.Add(this, [this] { PackageButtonOnClick(); });
}

void PackageLevelCard::RefreshDisplay() {
    LevelCard::RefreshDisplay();
    bool isOffered = false;
    if constexpr (ABTestCell_DecodeLeave3::NeedUsePersistentThreePackage())
        isOffered = !Data().m_PackageAcquired && Data().m_PassLevel && Data().m_StarCount >= StarRule::maxStars;
    packageButton->SetNodeActive(isOffered);
}

void PackageLevelCard::PackageButtonOnClick() {
    if (!VexelAgent::HasIncentiveVideo())
        return GameUtility::ShowAdsNotReady();
    const std::string name = PackageName();
    const auto onClosed = [level = Data(), changed = onChanged, name](bool videoWatched) {
        if (!videoWatched)
            return;
        ReportPackage(name + "-video");
        LevelStore::I().WritePacakgeAcquired(level.m_GroupType, level.m_AssetName);
        Invoke(changed);
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_Package, PackageContextData{.levelStr = PackageLabel(), .AdjustStr = name, .closeCallback = onClosed});
    ReportPackage(name + "-click");
}

} // namespace vistrel
