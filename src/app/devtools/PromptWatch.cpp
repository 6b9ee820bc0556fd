#include "app/devtools/PromptWatch.h"

#include "engine/base/Log.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/script/Pilot.h"
#include "engine/ui/Button.h"
#include "modes/museum/floors/FloorItem.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

struct PromptKind {
    std::string_view window;
    std::string_view declineButton;
};

constexpr PromptKind promptKinds[] = {
    {"UIDailyBonusWindow", "Close"},      {"UIPackageWindow", "giveupBtn"},
    {"UISalePackageWindow", "giveupBtn"}, {"UICommentViceWindow2", "Close"},
    {"UIPurchaseWindow", "Close"},        {"UIUnlockModeWindow", "Later"},
    {"UIUnlockModeTipWindow", "Later"},   {"UIUnlockLevelByMuseumWindow", "Close"},
    {"UIMuseumGroupTipWindow", "Close"},  {"UIMuseumOfflineProfitWindow", "GetBtn"},
    {"UIOpenNotifyWindow", "No"},
};

constexpr std::string_view guideLayers[] = {"UITutorialWindow", "UIFloorTutorialFirstWindow", "DetectiveTutorial",
                                            "Layer_Guide"};

struct Prompt {
    Node* window;
    const PromptKind* kind;
};

// Not all of them are known to the manager. One that is leaving has made way.
std::vector<Prompt> OpenPrompts() {
    std::vector<Prompt> open;
    const UICenterMasterManager& manager = UICenterMasterManager::I();
    for (const Node* root : {&manager.UINormalWindowRoot(), &manager.UITopWidowRoot()})
        for (int i = 0; i < root->ChildCount(); ++i) {
            Node& node = root->ChildAt(i);
            const PromptKind* kind = std::ranges::find(promptKinds, node.name, &PromptKind::window);
            if (kind != std::end(promptKinds) && node.IsActive() && !node.Get<UIWindowBase>()->IsClosing())
                open.push_back({&node, kind});
        }
    return open;
}

std::optional<Rect> TaskBanner() {
    const UIWindowBase* window = UICenterMasterManager::I().GetGameWindow(WindowID_TaskTip);
    return window && window->IsShown() ? std::optional(window->GetNode().Child("Container")->WorldBounds())
                                       : std::nullopt;
}

// A task's banner takes no taps, so the player could press what it hides.
std::string CoveredButton(const Rect& banner) {
    constexpr int columns = 12, rows = 4;
    for (int i = 0; i < columns * rows; ++i) {
        const Vec2 share{(i % columns + 0.5f) / columns, (i / columns + 0.5f) / rows};
        const std::vector<Node*> hits = Input::I().RayCast(Screen::I().ToPixel(banner.min + banner.Size() * share));
        // The museum's floors run below its bars too, and the player scrolls them.
        if (!hits.empty() && hits[0]->GetAbove<Button>() && !hits[0]->GetAbove<museum::FloorItem>())
            return Concat("A task's banner covers ", hits[0]->Path());
    }
    return {};
}

// Empty when all is well.
std::string Pile() {
    const std::vector<Prompt> open = OpenPrompts();
    if (open.empty())
        return {};
    if (open.size() > 1)
        return Concat(open[0].window->name, " and ", open[1].window->name, " are up at once");
    const std::string_view* guide = std::ranges::find_if(guideLayers, Pilot::Find);
    return guide == std::end(guideLayers) ? "" : Concat(open[0].window->name, " is up while ", *guide, " runs");
}

} // namespace

void PromptWatch::Dismiss(Pilot& pilot) {
    constexpr double quietSeconds = 2.5;
    while (pilot.RunUntil([] { return !OpenPrompts().empty(); }, quietSeconds)) {
        if (const std::string pile = Pile(); !pile.empty())
            throw std::runtime_error(pile);
        const PromptKind& kind = *OpenPrompts().front().kind;
        pilot.Tap(Concat(kind.window, "/", kind.declineButton));
    }
}

void PromptWatch::LateUpdate() {
    std::string trouble = Pile();
    const std::optional<Rect> banner = TaskBanner();
    const bool isAtRest = std::exchange(lastBanner, banner) == banner;
    const std::string covered = banner && isAtRest ? CoveredButton(*banner) : "";
    coveredFrames = covered.empty() ? 0 : coveredFrames + 1;
    constexpr int mostFrames = 30; // a page that has just come up takes a moment to make room
    if (trouble.empty() && coveredFrames > mostFrames)
        trouble = covered;
    if (trouble != std::exchange(reported, trouble) && !trouble.empty())
        Log::Error(trouble);
}

} // namespace vistrel
