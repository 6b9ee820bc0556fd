#include "modes/finding/decode/DecodeGuides.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "modes/finding/decode/UISeventhModeWindow.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Script.h"
#include "modes/scenes/goals/ShowingItem_Decode.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Shade = UITutorialWindow::Shade;
using Trigger = Ref<scenes::ZuTrigger>;

// The numbers that the guided levels give their clips.
namespace clip {

enum First {
    FirstGoal = 1,
    FirstCover = 2,
    Key = 7,
    Envelope = 12,
    Lock = 13,
    SecondGoal = 20,
    ThirdOpener = 21,
    ThirdGoal = 23,
    ToolCover = 25,
    Tool = 27,
    ToolTarget = 32,
    ToolResult = 37,
    LastGoal = 38
};

enum Sixty { Revealed = 12, Dragged = 15 };

} // namespace clip

// A guide's view of the decode window. The guide ends with the window's picture, so the window outlives it.
class Lesson {
public:
    explicit Lesson(UITutorialWindow& overlay)
        : overlay(overlay),
          level(UICenterMasterManager::I().GetGameWindowScript<UISeventhModeWindow>(WindowID_SeventhMode)) {
        if (level)
            overlay.EndWith(level->GetNode());
    }
    Lesson(const Lesson&) = delete;
    ~Lesson() {
        if (level)
            level->SetForbidOperation(false);
    }

    Node& NodeOf(int id) const { return *Ref(level->GetTutorTarget(id)); }
    bool Has(std::initializer_list<int> ids) const {
        return std::ranges::all_of(ids, [this](int id) { return level->GetZutriggerByID(id) != nullptr; });
    }
    bool IsShown(int id) const { return Has({id}) && NodeOf(id).IsActiveSelf(); }
    bool IsFound(int id) const { return level->GoalItemHasFound(id); }
    bool IsOpenGoal(int id) const {
        return Has({id}) && level->GetZutriggerByID(id)->Script().goalItem && !IsFound(id);
    }

    // Leads to the first entry of the bar, and ends when its hint is open.
    Routine OpenFirstHint(std::string_view key) const {
        Node& entry = level->GetFirstShowingItem()->GetNode();
        co_await overlay.Spotlight(entry);
        overlay.PassThrough(&entry);
        overlay.Say(key);
        overlay.HandPulse();
        co_await WaitUntil([this] { return level->HasTipShowing(); });
        overlay.Hush();
        overlay.Veil();
    }

    // Only that clip takes taps, until `until` is hidden.
    Routine AllowOnly(int id, int until) const {
        overlay.Veil(&NodeOf(id));
        co_await WaitUntil([this, until] { return !IsShown(until); });
    }

    // The key into the lock, and the goal that comes out.
    Routine TeachDrag() const {
        overlay.HandSlide(NodeOf(clip::Key), NodeOf(clip::Lock));
        co_await AllowOnly(clip::Key, clip::Lock);
        overlay.HandPulse(NodeOf(clip::SecondGoal));
        overlay.Veil(&NodeOf(clip::SecondGoal));
        co_await WaitUntil([this] { return IsFound(clip::SecondGoal); });
        overlay.HideHole();
        overlay.Hush();
        overlay.ReleaseBackKey();
    }

    // Only points; the player is free.
    Routine PointAtLastGoal() const {
        if (IsShown(clip::ToolCover)) {
            overlay.HandPulse(NodeOf(clip::ToolCover));
            co_await PointUntil([this] { return !IsShown(clip::ToolCover); });
        }
        overlay.HandSlide(NodeOf(clip::Tool), NodeOf(clip::ToolTarget));
        co_await PointUntil(
            [this] { return IsShown(clip::ToolResult) || IsShown(clip::LastGoal) || IsFound(clip::LastGoal); });
        overlay.HideHand();
        co_await Seconds{2};
        overlay.HandPulse(NodeOf(clip::LastGoal));
        co_await PointUntil([this] { return IsFound(clip::LastGoal); });
    }

    // The hand makes way for a hint or an exhibit that the player looks at meanwhile.
    WaitUntil PointUntil(std::function<bool()> isDone) const {
        return WaitUntil([this, isDone] {
            overlay.SetHandActive(!level->HasTipShowing() && !level->HasExhibitShowing());
            return isDone();
        });
    }

    Routine TeachTap(int id) const {
        constexpr float spotSeconds = 0.5f;
        overlay.HandPulse(NodeOf(id));
        // The clip takes taps while the hole closes in.
        overlay.StartRoutine(overlay.ButtonSpotlight(NodeOf(id), spotSeconds));
        co_await overlay.WaitForTriggerClick(Trigger(level->GetZutriggerByID(id)));
        overlay.HideHole();
        overlay.HideHand();
    }

    UITutorialWindow& overlay;
    const Ref<UISeventhModeWindow> level;
};

// Level "01": the hint, a tap and a drag; later, if the player is stuck, the way to one more goal.
Routine Tutorial_9(UITutorialWindow& overlay) {
    constexpr float secondsToTryAlone = 10;
    const Lesson lesson(overlay);
    if (!lesson.level || !lesson.level->GetFirstShowingItem() || !lesson.Has({clip::FirstGoal, clip::FirstCover}))
        co_return;
    lesson.level->SetForbidOperation(true);
    co_await lesson.OpenFirstHint("Clicktohints");
    overlay.HandPulse(lesson.NodeOf(clip::FirstGoal));
    co_await lesson.AllowOnly(clip::FirstCover, clip::FirstCover);
    overlay.Veil(&lesson.NodeOf(clip::FirstGoal));
    co_await WaitUntil([&] { return lesson.IsFound(clip::FirstGoal); });
    lesson.level->SetForbidOperation(false);
    lesson.level->CloseTips();

    if (!lesson.Has({clip::Key, clip::Lock, clip::SecondGoal}))
        co_return;
    co_await lesson.TeachDrag();
    co_await Seconds{secondsToTryAlone};
    if (lesson.Has({clip::Tool, clip::ToolTarget, clip::LastGoal}) && !lesson.IsFound(clip::LastGoal) &&
        !lesson.IsShown(clip::LastGoal) && !lesson.IsShown(clip::ToolResult))
        co_await lesson.PointAtLastGoal();
}

// Level "01" in a longer form, which goes on where it was cut short.
Routine Tutorial_12(UITutorialWindow& overlay) {
    constexpr int guide = 12;
    constexpr const char* firstGoalKey = "Tutorial_12_2";
    constexpr const char* thirdGoalKey = "Tutorial_12_3";
    const Lesson lesson(overlay);
    if (!lesson.level)
        co_return;
    if (!KeyValueUtils::HasKey(firstGoalKey)) {
        // The goal may still be behind its cover.
        if (lesson.IsOpenGoal(clip::FirstGoal) && !lesson.IsShown(clip::FirstGoal) && lesson.IsShown(clip::FirstCover))
            co_await lesson.TeachTap(clip::FirstCover);
        if (lesson.IsOpenGoal(clip::FirstGoal))
            co_await lesson.TeachTap(clip::FirstGoal);
        KeyValueUtils::SetFlag(firstGoalKey);
    }
    if (!KeyValueUtils::HasKey(thirdGoalKey)) {
        KeyValueUtils::SetFlag(thirdGoalKey);
        if (lesson.IsOpenGoal(clip::ThirdGoal) && lesson.IsShown(clip::ThirdOpener)) {
            co_await lesson.TeachTap(clip::ThirdOpener);
            co_await WaitUntil([&] { return lesson.IsShown(clip::ThirdGoal) || lesson.IsFound(clip::ThirdGoal); });
            if (lesson.IsOpenGoal(clip::ThirdGoal))
                co_await lesson.TeachTap(clip::ThirdGoal);
            co_await Seconds{1};
        }
    }
    if (lesson.IsOpenGoal(clip::Envelope))
        co_await lesson.TeachTap(clip::Envelope);
    if (lesson.IsOpenGoal(clip::SecondGoal)) {
        co_await Seconds{0.5};
        if (!lesson.Has({clip::Key, clip::Lock}))
            co_return;
        co_await lesson.TeachDrag();
    }
    if (lesson.IsOpenGoal(clip::LastGoal) && lesson.Has({clip::Tool, clip::ToolTarget}))
        co_await lesson.PointAtLastGoal();
    SystemDefine::WriteTutorial(guide);
}

// Level "60": the button that buys a hint, and one drag.
Routine Tutorial_13(UITutorialWindow& overlay) {
    constexpr int guide = 13;
    constexpr float secondsToRead = 3;
    const Lesson lesson(overlay);
    if (!lesson.level || !lesson.level->GetFirstShowingItem())
        co_return;
    overlay.ShowMask(Shade::Dim);
    overlay.SayLarge(GameUtility::GetText("GuideFind_13"), 150);
    co_await overlay.ReadAndTap();
    overlay.HideMask();
    overlay.Hush();
    co_await lesson.OpenFirstHint("GuideFind_14");
    co_await Seconds{0.5};

    if (Node& hintButton = lesson.level->Tutorial_GetGetTipBtn(); hintButton.IsActive()) {
        overlay.HandPulse(hintButton);
        overlay.StartRoutine(overlay.ButtonSpotlight(hintButton, 0.4f));
        co_await overlay.WaitForClick(hintButton.Get<Button>());
        overlay.HideHole();
        overlay.Hush();
    }
    co_await Seconds{0.5};

    if (!lesson.Has({clip::Dragged, clip::Revealed}))
        co_return;
    // Above a banner the hint may cover the thing to drag, and nothing would take a tap any more.
    const Node& hintPanel = *lesson.level->Tutorial_GetGetTipBtn().Parent();
    if (hintPanel.WorldBounds().Contains(lesson.NodeOf(clip::Dragged).WorldBounds().Center())) {
        overlay.Veil();
        co_await Seconds{secondsToRead};
        lesson.level->CloseTips();
    }
    overlay.Veil(&lesson.NodeOf(clip::Dragged));
    overlay.HandSlide(lesson.NodeOf(clip::Dragged), lesson.NodeOf(clip::Revealed));
    co_await WaitUntil([&] { return lesson.IsShown(clip::Revealed) || lesson.IsFound(clip::Revealed); });
    overlay.HideHand();
    overlay.ShowMask(Shade::Clear);
    overlay.SayLarge(GameUtility::GetText("GuideFind_15"), -260);
    co_await overlay.ReadAndTap();
    SystemDefine::WriteTutorial(guide);
}

// Spares: nothing in the game starts this guide, a word over a moving scene.
Routine Tutorial_14(UITutorialWindow& overlay) {
    overlay.ShowMask(Shade::Clear);
    overlay.SayLarge("在移动中寻找任务道具这难不倒你吧!", 550);
    co_await overlay.ReadAndTap();
}

} // namespace

void RegisterDecodeGuides() {
    GuideTable& guides = GuideTable::I();
    guides.Add(9, Tutorial_9);
    guides.Add(12, Tutorial_12);
    guides.Add(13, Tutorial_13);
    guides.Add(14, Tutorial_14);
}

} // namespace vistrel
