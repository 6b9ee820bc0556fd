#include "modes/finding/Guides.h"

#include "core/config/LevelStore.h"
#include "modes/finding/hidden/FindHideGameWindow.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBarGameWindow.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/StillPicture.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr float panSeconds = 0.5f;
constexpr float panLessonSeconds = 2.5f;

// The first open target and its entry, in view. Both are null when there is nothing to teach.
struct Lesson {
    SpriteClip* target = nullptr;
    ShowingItem_FindObj* entry = nullptr;
};

Lesson BeginLesson(UITutorialWindow& overlay, TargetBarGameWindow* level) {
    SpriteClip* target = level ? level->FindOneItem() : nullptr;
    ShowingItem_FindObj* entry = target ? level->GetShowingItemForID(target->id) : nullptr;
    if (!entry)
        return {};
    overlay.EndWith(target->GetNode());
    level->MoveShowingItemToCenter(*entry);
    return {target, entry};
}

Routine TeachPan(UITutorialWindow& overlay, FindHideGameWindow& level) {
    constexpr Vec2 handPlace{200, 0};
    overlay.Say("SingleFinger");
    Node& hand = overlay.ShowHand(handPlace);
    co_await Seconds{UITutorialWindow::readSeconds};
    level.Tutor_Move(panSeconds);
    tween::Sequence(hand)
        .Append(tween::Move(hand, handPlace + FindHideGameWindow::lessonPan, panSeconds))
        .Wait(panSeconds)
        .Append(tween::Move(hand, handPlace, panSeconds));
    co_await Seconds{panLessonSeconds};
    overlay.Hush();
}

Routine TeachFind(UITutorialWindow& overlay, TargetBarGameWindow& level, Lesson lesson) {
    SpriteClip& target = *lesson.target;
    co_await overlay.Spotlight(lesson.entry->GetNode());
    overlay.Say("FindItem");
    co_await overlay.ReadAndTap();
    overlay.Hush();
    overlay.Veil();

    // The glide frees the picture when it ends, and it must stay free if the guide has been cut short by then.
    const Object running;
    level.MoveToSpriteClipSite(target, WhileAlive(running, [&level] { level.CloseScroll(true); }));
    co_await WaitUntil([&] { return !level.View().IsGliding(); });
    co_await overlay.Spotlight(target.GetRaycastRect(), &target.GetRaycastRect());
    overlay.HandPulse();
    co_await WaitUntil([&] { return level.Tutor_ClickTargetItem(target.id); });
}

// Find hidden: the pinch, the pan, the bar and the first find.
Routine Tutorial_4(UITutorialWindow& overlay) {
    constexpr int firstChapter = 3;
    auto* level = UICenterMasterManager::I().GetGameWindowScript<FindHideGameWindow>(WindowID_FourthMode);
    if (LevelStore::I().GetFindHideChapterStar(firstChapter) >= 2)
        co_return;
    const Lesson lesson = BeginLesson(overlay, level);
    if (!lesson.target)
        co_return;
    const StillPicture still(level, *level);
    co_await overlay.PinchDemonstration(*level);
    co_await TeachPan(overlay, *level);
    co_await TeachFind(overlay, *level, lesson);
}

// Find objects: the pinch, the bar and the first find.
Routine Tutorial_6(UITutorialWindow& overlay) {
    const auto& saves = LevelStore::I().levelInfos_findObj.infos;
    auto* level = UICenterMasterManager::I().GetGameWindowScript<TargetBarGameWindow>(WindowID_SixthMode);
    if (saves.empty() || !saves.front()->foundClips.empty())
        co_return;
    const Lesson lesson = BeginLesson(overlay, level);
    if (!lesson.target)
        co_return;
    const StillPicture still(level, *level);
    co_await overlay.PinchDemonstration(*level);
    co_await TeachFind(overlay, *level, lesson);
}

} // namespace

void RegisterFindingGuides() {
    GuideTable::I().Add(4, Tutorial_4);
    GuideTable::I().Add(6, Tutorial_6);
}

} // namespace vistrel
