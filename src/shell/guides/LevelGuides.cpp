#include "shell/guides/LevelGuides.h"

#include "core/config/LevelStore.h"
#include "shell/guides/GuideRoles.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/StillPicture.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Hole = UITutorialWindow::Hole;

constexpr float spotSeconds = 0.4f;

// The window in that role, with which the guide then ends; null when there is none.
template <class Role> Role* Teach(UITutorialWindow& overlay, WindowID id) {
    UIWindowBase* window = UICenterMasterManager::I().GetGameWindow(id);
    if (window)
        overlay.EndWith(window->GetNode());
    return dynamic_cast<Role*>(window);
}

// Differences and the race: the pinch.
template <WindowID id> Routine TeachPinch(UITutorialWindow& overlay) {
    auto* level = Teach<IZoomLessonHost>(overlay, id);
    if (!level)
        co_return;
    const StillPicture still(UICenterMasterManager::I().GetGameWindow(id), *level);
    co_await overlay.PinchDemonstration(*level);
}

Routine Explain(UITutorialWindow& overlay, Node& subject, Hole from, Hole to, std::string_view key) {
    co_await overlay.Spotlight(subject, from, to, spotSeconds);
    overlay.Say(key);
    co_await overlay.ReadAndTap();
    overlay.Hush();
}

// Endless: what to look for, how many are left, the clock, and two finds.
Routine Tutorial_5(UITutorialWindow& overlay) {
    auto* level = Teach<IEndlessGuideHost>(overlay, WindowID_FifthMode);
    if (!level)
        co_return;
    co_await Explain(overlay, level->Tutor_GetTargetTypePos(), {240, {1401.6f, 259.2f}}, {30, {175.2f, 32.4f}},
                     "Showsobjects");
    co_await Explain(overlay, level->Tutor_GetRemainSizeTextPos(), {480}, {60}, "Remaining");
    co_await Explain(overlay, level->Tutor_GetTimerPos(), {480, {800, 0}}, {60, {100, 0}}, "Findall");
    overlay.HideHole();
    level->onTutorial = true;
    level->MarkItem(25);
    co_await Seconds{0.5};
    co_await WaitUntil([&] { return !level->HasMarkedItem(); });
    level->MarkItem(50);
    co_await Seconds{0.5};
    co_await WaitUntil([&] { return !level->HasMarkedItem(); });
}

// The classic big map: the pinch, the list and the first find.
Routine Tutorial_21(UITutorialWindow& overlay) {
    const auto& saves = LevelStore::I().levelInfos_BigMap.infos;
    auto* level = Teach<IBigMapGuideHost>(overlay, WindowID_BigMapMode);
    if (!level || saves.empty() || !saves.front()->foundClips.empty())
        co_return;
    co_await overlay.PinchDemonstration(*level, "Bigmap_08");
    Node* entry = level->GetFirstBigMapShowItem();
    if (!entry)
        co_return;
    const StillPicture still(UICenterMasterManager::I().GetGameWindow(WindowID_BigMapMode), *level);
    co_await overlay.Spotlight(*entry);
    overlay.Say("Bigmap_11");
    co_await overlay.ReadAndTap();
    overlay.Hush();
    overlay.HideHole();

    const Ref<Node> goal = level->GetFirstItem();
    if (!goal)
        co_return;
    level->MarkTulItem(*goal);
    overlay.Say("Bigmap_06");
    co_await WaitUntil([&] { return !goal || !goal->IsActive(); });
}

} // namespace

void RegisterLevelGuides() {
    GuideTable& guides = GuideTable::I();
    guides.Add(5, Tutorial_5);
    guides.Add(8, TeachPinch<WindowID_EighthMode>);
    guides.Add(10, TeachPinch<WindowID_PVPDifferentMode>);
    guides.Add(21, Tutorial_21);
}

} // namespace vistrel
