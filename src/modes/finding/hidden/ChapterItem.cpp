#include "modes/finding/hidden/ChapterItem.h"

#include "core/base/ClockText.h"
#include "core/base/StringExtension.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerRecords.h"
#include "core/config/PlayerStore.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "modes/level/lists/CardLook.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr float lockedPreviewAlpha = 0.55f;

// Whether a daily picture is still to come, and there is room for it.
bool CheckNeedCountdown(const ChapterConfig& chapter) {
    const Props& props = PlayerStore::I().props;
    const auto isToCome = [&](const NormalLevelConfig& level) {
        const std::string head = StringExtension::Head(level.assetName);
        return std::ranges::count(props.acquiredFreeLevel, head) +
                   std::ranges::count(props.preAcquire_findhide, head) ==
               0;
    };
    return props.preAcquire_findhide.size() <= 1 && std::ranges::any_of(chapter.levels, isToCome);
}

} // namespace

void ChapterItem::Wake() {
    homeImg = Child<Image>("Face");
    showingImg = Field<Image>("showingImg");
    titleText = Field<Label>("titleText");
    descriptionText = Field<Label>("descriptionText");
    starImg = Field("starImage");
    lockImg = Field("lockImg");
    newImg = Field("newImg");
    redImg = Field("redImg");
    GetNode().Get<Button>()->onClick.Add(this, [this] { PlayButtonOnClick(); });
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
}

void ChapterItem::SetInfo(std::shared_ptr<ChapterItemData> data) {
    chapterData = std::move(data);
    homeImg->color = ColorOf(LookOf(chapterData->config.free, chapterData->config.adUnlock));
    lockImg->SetActive(!chapterData->unlock);
    newImg->SetActive(chapterData->newLevel);
    showingImg->grey = !chapterData->unlock;
    showingImg->SetAlpha(chapterData->unlock ? 1 : lockedPreviewAlpha);
    SetShowingImage();
    SetTexts();
    CheckRedImg();
}

void ChapterItem::SetShowingImage() {
    if (chapterData->config.free)
        showingImg->SetSprite("ui/calendar");
    else if (chapterData->texture)
        showingImg->sprite = Sprite::Whole(chapterData->texture);
    else
        chapterData->RegisterSpriteAction(this, [this] { SetShowingImage(); });
    showingImg->SetNodeActive(chapterData->config.free || chapterData->texture);
}

void FindHideSpChapter::SetShowingImage() {
    showingImg->SetSprite(chapterData->config.free ? "ui/calendar" : "ui/gem");
}

void ChapterItem::SetTexts() {
    const ChapterConfig& chapter = chapterData->config;
    titleText->SetText(FindHideChapters::Title(chapter));
    const bool countsDown = chapter.free && CheckNeedCountdown(chapter);
    starImg->SetActive(!countsDown && chapterData->unlock);
    if (countsDown) {
        const bool needShowTime = AcquirePicHelper::HasTargetAcquireStateFindHideLevel(AcquireState::InTiming);
        const int seconds = needShowTime ? AcquirePicHelper::GetRemainTime_FindHide() : 0;
        descriptionText->SetText(seconds > 0 ? CountdownText(seconds) : GameUtility::GetText("Countdown"));
    } else if (chapterData->unlock) {
        descriptionText->SetText(Format("x{0}", LevelStore::I().GetFindHideChapterStar(chapter.chapterID)));
    } else {
        descriptionText->SetText(GameUtility::GetText("Locked"));
    }
}

void ChapterItem::Update() {
    if (!chapterData->config.free || Time::UnscaledNow() < nextTickTime)
        return;
    nextTickTime = Time::UnscaledNow() + 1;
    if (AcquirePicHelper::GetRemainTime_FindHide() < 1 && AcquirePicHelper::CalculateFindHideAcquiredPicture())
        RedDotHelper::RedDotEvent::Trigger(RedDotHelper::FindItemRect);
    SetTexts();
}

void ChapterItem::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (IsRunning() && chapterData && event.RedDotType == RedDotHelper::FindItemRect)
        CheckRedImg();
}

void ChapterItem::CheckRedImg() {
    redImg->SetActive(chapterData->config.free &&
                      AcquirePicHelper::HasTargetAcquireStateFindHideLevel(AcquireState::TimeComplete));
}

void ChapterItem::PlayButtonOnClick() const {
    const int chapterID = chapterData->config.chapterID;
    if (!chapterData->unlock)
        return GameUtility::ShowTip(GameUtility::GetFormattedText(
            "StarsUnlockr", FindHideChapters::NumberOf(chapterID - 1), chapterData->config.unlockStar));
    GameCenterController::I().LastChapterID = chapterID;
    UICenterMasterManager::I().ShowWindow(WindowID_Chapter, ChapterContextData{.chapterId = chapterID});
    UICenterMasterManager::I().HideWindowDirectly(WindowID_Menu);
}

} // namespace vistrel
