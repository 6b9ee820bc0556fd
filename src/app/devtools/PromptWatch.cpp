#include "app/devtools/PromptWatch.h"

#include "engine/base/Log.h"
#include "engine/script/Pilot.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"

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
    const std::string trouble = Pile();
    if (trouble != std::exchange(reported, trouble) && !trouble.empty())
        Log::Error(trouble);
}

} // namespace vistrel
