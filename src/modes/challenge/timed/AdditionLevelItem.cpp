#include "modes/challenge/timed/AdditionLevelItem.h"

#include "core/base/ABTests.h"
#include "core/config/LevelStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/challenge/ChallengePopup.h"
#include "shell/ads/AdManager.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel::challenge {

void AdditionLevelItem::Wake() {
    GetNode().Get<Button>()->onClick.Add(this, [this] { UICenterMasterManager::I().ShowWindow(Level().window); });
    Child<Button>("openButton")->onClick.Add(this, [this] { OnOpenButtonClick(); });
}

void AdditionLevelItem::Show(int cardIndex) {
    index = cardIndex;
    info = Level().Record();

    const bool isLocked = !info->unlockLevel;
    GetNode().Get<Button>()->interactable = !isLocked;
    Child("play")->SetActive(!isLocked);
    Child("openButton")->SetActive(isLocked);
    if (isLocked)
        Video().ReportReady();

    Image& picture = *Field<Image>("showingImg");
    picture.SetSprite(Concat("Boards/", Level().board, "/card"));
    picture.grey = isLocked;
    RefreshTexts();
    RefreshStar();
    Field("lockImg")->SetActive(isLocked);
    if constexpr (ABTest_019::ContainLimitTimeLevelUnlockByMuseum())
        RefreshMuseumGate();
}

bool AdditionLevelItem::IsPassed() const {
    return info && info->unlockLevel && info->passLevel;
}

void AdditionLevelItem::RefreshTexts() const {
    // The names are numbered in the order plain, conveyor, shells.
    constexpr const char* names[] = {"LimitTime_LevelName_1", "LimitTime_LevelName_3", "LimitTime_LevelName_2"};
    Child<Label>("title/Text")->SetText(GameUtility::GetText(names[index]));
    Child<Label>("description/Text")
        ->SetText(info->passLevelTime < 1
                      ? GameUtility::GetText("LimitTime_Description")
                      : Format("{0}：{1}s", GameUtility::GetText("LimitTime_Best"), info->passLevelTime));
}

void AdditionLevelItem::RefreshStar() const {
    Node& stars = *Child("stars");
    stars.SetActive(info->passLevel);
    for (int i = 0; i < stars.ChildCount(); ++i)
        stars.ChildAt(i).Child("Lit")->SetActive(i < info->starCount);
}

void AdditionLevelItem::RefreshMuseumGate() const {
    Child("museum")->SetActive(!info->unlockLevel);
    Child("description")->SetActive(info->unlockLevel);
    Field("lockImg")->SetActive(false);
    const std::string floor = GameUtility::GetFormattedText("FloorNum", ABTest_019::GetUnlockLimitTimeLevelCondition());
    Child<Label>("museum/Text")
        ->SetText(GameUtility::GetFormattedText("UnlockByFloor", Concat("<color=yellow>", floor, "</color>")));
}

VideoOffer AdditionLevelItem::Video() const {
    return ChallengeVideo(Level().unlockVideo, "unlock_LimitTime",
                          {.stage_type = 7, .stage = index + 1, .type_sub = 1, .reward_type = 8});
}

void AdditionLevelItem::OnOpenButtonClick() {
    const Action refresh = WhileAlive(this, [this] { Show(index); });
    if (!VexelAgent::HasIncentiveVideo())
        OfferMagnifier(refresh);
    else if (!AdManager::I().IsShowingAd())
        Video().Ask({.show = refresh});
}

void AdditionLevelItem::OfferMagnifier(Action refresh) const {
    const auto unlock = [refresh, name = Level().assetName] {
        LevelStore::I().UnlockLevel_LimitTime(name);
        refresh();
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_UnlockLevelByPropWindow,
        UnlockLevelByPropWContextData{.unlockAction = unlock, .insteadOf = Level().unlockVideo});
}

} // namespace vistrel::challenge
