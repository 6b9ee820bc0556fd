#include "modes/finding/festivals/FestivalItems.h"

#include "core/base/ClockText.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/level/lists/TimedLevelCard.h"
#include "shell/ads/VideoOffer.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

std::string FestivalLevelItem::TimeText(int64_t seconds) {
    constexpr int hour = 3600;
    constexpr int day = 24 * hour;
    return seconds < day ? CountdownText(static_cast<int>(seconds))
                         : GameUtility::GetFormattedText("Halloween_tips_4", seconds / day, seconds % day / hour);
}

void FestivalLevelItem::Wake() {
    LevelCard::Wake();
    m_CountDown = Child("countDown");
    m_CountDownText = Field<Label>("m_CountDownText");
    Field<Button>("m_ADGetBtn")->onClick.Add(this, [this] {
        VideoOffer{
            .video = UnlockVideo(), .adId = "early_unlock_level_festival", .contexts = {Concat(Data().m_LevelID)}}
            .Ask();
    });
}

std::optional<int64_t> FestivalLevelItem::SecondsLeft() const {
    const int64_t untilFree = Data().m_Unlock ? 0 : Own().SecondsUntilFree();
    return untilFree > 0 ? untilFree : Own().SecondsUntilOpen(Data());
}

void FestivalLevelItem::RefreshDisplay() {
    LevelCard::RefreshDisplay();
    const bool waits = SecondsLeft().has_value();
    levelnameText->SetText(Concat(Data().m_LevelID, ".", Data().m_TitleName));
    starsTf->SetActive(Data().m_Unlock && Data().m_PassLevel);
    lockImg->SetActive(!Data().m_Unlock && !waits);
    adImg->SetActive(false);
    m_CountDown->SetActive(waits);
    RefreshTimeText();
}

void FestivalLevelItem::RefreshTimeText() {
    m_CountDownText->SetText(TimeText(SecondsLeft().value_or(0)));
}

void FestivalLevelItem::PlayButtonOnClick() {
    if (Data().m_Unlock)
        LevelCard::PlayButtonOnClick();
    else if (!m_CountDown->IsActiveSelf())
        GameUtility::ShowTip(GameUtility::GetText("Unlockother"));
}

// The chapter list's card

void FestivalChapterItem::Wake() {
    GetNode().Get<Button>()->onClick.Add(this, [this] {
        if (festival)
            UICenterMasterManager::I().ShowWindow(festival->window);
    });
}

void FestivalChapterItem::SetInfo(int modeType) {
    festival = Festival::OfModeType(modeType);
    if (!festival)
        return;
    Field<Label>("m_LevelNameText")->SetText(GameUtility::GetText(festival->titleKey));
    Field<Image>("scene")->SetSprite(Concat("festivals/backdrops/", festival->name));
    const std::vector<LevelItemData> levels = festival->ReadLevels();
    if (levels.empty())
        return;
    firstLevel.emplace(levels.front()).RegisterSpriteAction(this, [this] {
        if (firstLevel->texture)
            Field<Image>("m_ShowingImg")->sprite = Sprite::Whole(firstLevel->texture);
        Field("photo")->SetActive(firstLevel->texture != nullptr);
    });
    firstLevel->LoadSprite();
}

void FestivalChapterItem::OnDestroy() {
    if (firstLevel)
        firstLevel->UnRegisterSpriteAction();
}

} // namespace vistrel
