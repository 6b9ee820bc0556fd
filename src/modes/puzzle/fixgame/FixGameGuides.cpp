#include "modes/puzzle/fixgame/FixGameGuides.h"

#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "engine/ui/Button.h"
#include "modes/puzzle/fixgame/UIFixGameWindow.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Script.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Shade = UITutorialWindow::Shade;
using Trigger = Ref<scenes::ZuTrigger>;

constexpr int entranceGuide = 19;

// By the numbers that the guided level gives its clips; 0 stands for none.
struct Lesson {
    int cover; // is tapped first
    bool coverNeedsGoal;
    int goal;
    int part;
    int place;
    float handDegrees;
};

constexpr Lesson lessons[] = {{43, true, 4, 48, 4, 0}, {15, false, 5, 18, 21, -30}, {0, false, 6, 24, 19, -30}};

Routine EndLesson(UITutorialWindow& overlay) {
    constexpr float restSeconds = 0.5f;
    overlay.HideHole();
    overlay.HideHand();
    overlay.ShowMask(Shade::Clear);
    co_await Seconds{restSeconds};
    overlay.HideMask();
}

Routine TeachTap(UITutorialWindow& overlay, Trigger clip) {
    overlay.Veil(&clip->GetNode());
    overlay.HandPulse(clip->GetNode());
    co_await overlay.WaitForTriggerClick(clip);
    co_await EndLesson(overlay);
}

Routine TeachDrag(UITutorialWindow& overlay, Trigger part, Trigger place, float handDegrees) {
    constexpr float slideSeconds = 1.5f;
    overlay.Veil(&part->GetNode());
    overlay.HandSlide(part->GetNode(), place->GetNode(), slideSeconds, handDegrees);
    co_await WaitUntil([&part] { return !part || !part->IsShown(); });
    co_await EndLesson(overlay);
}

// Level "03": two taps and three repairs, as far as they are still open.
Routine Tutorial_18(UITutorialWindow& overlay) {
    const Ref level = UICenterMasterManager::I().GetGameWindowScript<UIFixGameWindow>(WindowID_FixGameMode);
    if (!level)
        co_return;
    overlay.EndWith(level->GetNode());
    overlay.ShowMask(Shade::Dim);
    overlay.SayLarge(GameUtility::GetText("FixGame_tips_3"), 150);
    co_await overlay.ReadAndTap();
    overlay.HideMask();
    overlay.HideBubbles();

    for (const Lesson& lesson : lessons) {
        const Trigger cover = level->GetTriggerScriptByID(lesson.cover);
        const Trigger goal = level->GetTriggerScriptByID(lesson.goal);
        const Trigger part = level->GetTriggerScriptByID(lesson.part);
        const Trigger place = level->GetTriggerScriptByID(lesson.place);
        const bool isOpen = goal && goal->Script().goalItem && !level->GoalItemHasFound(lesson.goal);
        if (cover && cover->IsShown() && (isOpen || !lesson.coverNeedsGoal))
            co_await TeachTap(overlay, cover);
        if (isOpen && part && place)
            co_await TeachDrag(overlay, part, place, lesson.handDegrees);
    }
    SystemDefine::WriteTutorial(UIFixGameWindow::firstLevelGuide);
}

// The menu's tab of the fix game.
Routine Tutorial_19(UITutorialWindow& overlay) {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    const auto isPassed = [](const auto& info) { return info->passLevel; };
    if (!menu || std::ranges::any_of(LevelStore::I().levelInfos_fixGame.infos, isPassed))
        co_return;
    Node* tab = menu->GetNode().GetAll<ViceTopMenu>().at(0)->FindTab(PanelID::FixGame);
    if (!tab)
        co_return;
    overlay.EndWith(*tab);
    overlay.SayLarge(GameUtility::GetText("FixGame_tips_4"), 200);
    overlay.HandPulse(*tab);
    overlay.ShowMask(Shade::Clear);
    co_await overlay.ButtonSpotlight(*tab, 0.5f, 400, 200);
    overlay.HideMask();
    co_await overlay.WaitForClick(tab->Get<Button>());
}

} // namespace

void RegisterFixGameGuides() {
    GuideTable::I().Add(UIFixGameWindow::firstLevelGuide, Tutorial_18);
    GuideTable::I().Add(entranceGuide, Tutorial_19);
}

} // namespace vistrel
