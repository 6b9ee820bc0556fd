#include "modes/stories/Detective2Rect.h"

#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/stories/DetectiveManager.h"
#include "modes/stories/DetectiveTutorial.h"
#include "shell/ads/AdManager.h"

namespace vistrel::stories {
namespace {

constexpr int leastCells = 30;
constexpr float tipSeconds = 2;
constexpr float scrollSeconds = 0.3f;
constexpr float belowRibbon = 19; // of a number
// One after the other, chapter by chapter.
constexpr Color chapterColors[] = {{0.96f, 0.78f, 0.47f}, {0.55f, 0.80f, 0.75f}, {0.94f, 0.64f, 0.57f},
                                   {0.67f, 0.73f, 0.93f}, {0.74f, 0.85f, 0.52f}, {0.87f, 0.69f, 0.90f}};
constexpr Color lockedShade{0.78f, 0.76f, 0.84f};

} // namespace

void Detective2Rect::Wake() {
    BaseMenuRect::Wake();
    m_Scroll = Field<ScrollView>("m_Scroll");
    Node& cells = *Field("storyCells");
    DetectiveManager& manager = DetectiveManager::I();
    for (const Story& story : manager.progress.Stories()) {
        Node& cell = *items.emplace_back(&Templates::I().Instantiate("UIPrefab/stories/LevelItem", cells));
        cell.name = Concat("Story_", story.chapterID, "_", story.levelID);
        cell.Child<Image>("Photo")->SetSprite(Concat("stories/photo_", story.assetName));
        cell.Child("Ribbon")->SetActive(story.endsChapter);
        Node& number = *cell.Child("Number");
        number.SetY(number.Position().y - (story.endsChapter ? belowRibbon : 0));
        DetectiveManager::OnGatedClick(cell, this, [this, story] { OnStoryTapped(story); });
    }
    while (cells.ChildCount() < leastCells) {
        Node& cell = Templates::I().Instantiate("UIPrefab/stories/LastItem", cells);
        DetectiveManager::OnGatedClick(cell, this, [this, &cell] { ToggleTip(cell); });
    }
    manager.onExit.Add(this, [this] { RefreshShow(); });
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage&) { RefreshShow(); });
}

void Detective2Rect::Show(Action onComplete) {
    BaseMenuRect::Show(std::move(onComplete));
    RefreshShow();
    if (hasTutorial) // it goes on
        return;
    DetectiveManager& manager = DetectiveManager::I();
    hasTutorial = !items.empty() && !manager.GameWindow() && DetectiveManager::HasTutorial(DelTutorialStep::Step1);
    if (hasTutorial)
        manager.ShowTutorialWindow().ShowListStep(*this, *items.front());
}

void Detective2Rect::Hide() {
    if (std::exchange(hasTutorial, false))
        DetectiveManager::I().HideTutorialWindow();
    BaseMenuRect::Hide();
}

void Detective2Rect::AllowScrolling(bool allow) {
    m_Scroll->vertical = allow;
}

void Detective2Rect::RefreshShow() {
    StoryProgress& progress = DetectiveManager::I().progress;
    for (const Story& story : progress.Stories()) {
        const NormalLevelInfo& info = progress.Info(story);
        Node& cell = *items[story.index];
        const Color shade = info.unlockLevel ? Color::White() : lockedShade;
        const Color folder = chapterColors[(story.chapterID - 1) % std::size(chapterColors)] * shade;
        cell.Get<Image>()->color = folder;
        cell.Child<Image>("Front")->color = folder;
        cell.Child<Image>("Photo")->color = shade;
        cell.Child("Solved")->SetActive(info.passLevel);
        cell.Child("Lock")->SetActive(!info.unlockLevel);
        Label& number = *cell.Child<Label>("Number");
        number.SetNodeActive(info.unlockLevel);
        number.SetText(Concat(story.chapterID, "-", story.levelID));
    }
}

void Detective2Rect::OnStoryTapped(const Story& story) {
    DetectiveManager& manager = DetectiveManager::I();
    if (!manager.progress.Info(story).unlockLevel)
        return ToggleTip(*items[story.index]);
    if (std::exchange(hasTutorial, false))
        DetectiveManager::EndTutorial(DelTutorialStep::Step1);
    manager.EnterLevel(story);
}

void Detective2Rect::ToggleTip(Node& cell) {
    Node& tip = *cell.Child("Tip");
    tween::KillAll(tip);
    tip.SetActive(!tip.IsActiveSelf());
    tween::Delay(tip, tipSeconds, [&tip] { tip.SetActive(false); });
    const Rect view = m_Scroll->Viewport().WorldBounds(), place = cell.WorldBounds();
    if (place.min.y < view.min.y || place.max.y > view.max.y)
        tween::Move(m_Scroll->Content(), m_Scroll->PositionShowing(cell), scrollSeconds).SetEase(Ease::OutCubic);
}

} // namespace vistrel::stories
