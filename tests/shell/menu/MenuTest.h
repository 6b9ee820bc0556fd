#pragma once

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

namespace vistrel {

struct FakePanel : BaseMenuRect {
    void Show(Action onComplete) override {
        ++shows;
        BaseMenuRect::Show(std::move(onComplete));
    }
    void ReleaseList() override { ++releases; }

    int shows = 0;
    int releases = 0;
};

struct FakeWindow : UIWindowBase {
    void ShowWindow(const WindowContext& shownWith) override {
        UIWindowBase::ShowWindow(shownWith);
        context = shownWith;
    }

    WindowContext context;
};

// A game that is not yet started, in which a test may put stand-ins for panels and windows.
class MenuTest : public GameTest {
public:
    // The guide into the first decode level would cover the menu.
    MenuTest() { SystemDefine::WriteTutorial(MenuGuides::decodeEnter); }

    static UIMenuWindow& Menu() { return *UIMenuWindow::Find(); }
    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static ConfigurationManager& Config() { return ConfigurationManager::I(); }

    // Until the menu takes taps.
    void Start() {
        StartGame(*this);
        Wait(1.1);
    }

    void StartOn(int panelID) {
        Start();
        Menu().GotoTargetPanel(panelID);
        Wait(1.1);
    }

    void ShowMenuAgain() {
        GameCenterController::I().ReturnToMenuWindow();
        Wait(1.1);
    }

    static void AddEveryMode() {
        Templates::I().Register<FakePanel>("FakePanel");
        for (const PanelRow& row : MenuPanels::Rows())
            if (row.id != PanelID::FindObj)
                MenuPanels::I().Substitute(row.id,
                                           Templates::I().Parse(R"({"anchor": "stretch", "FakePanel": {}})", row.name));
    }

    static void AddWindow(WindowID id) {
        if (id == WindowID_DailyBonus || id == WindowID_Package)
            Settings::I().Override("popups.unasked", true);
        Windows().ReplaceWindowClass(
            id, {"Parts/RedDot", [](Node& node) -> UIWindowBase& { return node.Add<FakeWindow>(); }, nullptr});
    }

    // What a window of AddWindow was last shown with.
    template <class Context> static Context ContextOf(WindowID id) {
        const auto* window = Windows().GetGameWindowScript<FakeWindow>(id);
        if (!window)
            throw std::runtime_error(WindowName(id) + " is not shown");
        return window->context.Get<Context>();
    }

    static void PassDecodeLevels(int count) {
        for (int i = 0; const auto& entry : Config().levelInfos_decode.infos)
            entry->unlockLevel = entry->passLevel = i++ < count;
    }

    std::string Tip() {
        Frames(2);
        return Windows().HasWindowShown(WindowID_Tooltip) ? TextOf(*Find("UITooltipWindow")) : "";
    }

    // Whether the host has been sent that text under any key.
    bool Reported(std::string_view part) const { return CountMentions(host, part) > 0; }
};

} // namespace vistrel
