#pragma once

#include "engine/io/Resources.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/WindowRoles.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "support/StartedGameTest.h"

namespace vistrel {

// Takes the place of any window, and notes what the hub asks of it.
class StandIn : public UIWindowBase, public IAdLockedList, public ISubGameMenu {
public:
    void ShowWindow(const WindowContext& newContext) override {
        UIWindowBase::ShowWindow(newContext);
        context = newContext;
    }

    void UnlockAllADLevel() override { asked += "unlock "; }
    void ChangeVisiable(bool show) override { asked += show ? "show " : "hide "; }
    void EnterSubGame(PlAreaID areaID) override { asked += Concat("enter", areaID, ' '); }
    void ExitSubGame(PlAreaID areaID) override { asked += Concat("exit", areaID, ' '); }
    void ReleaseSubGameList() override { asked += "release "; }

    WindowContext context;
    std::string asked;
};

// The hub among stand-ins, so that all the traffic that the host sees is the hub's own.
class HubTest : public GameTest {
public:
    HubTest() { UseStandIns(); }

    void Start() { StartGame(*this); }

    // A new game on the same saves, not yet started.
    void Relaunch() {
        Restart();
        UseStandIns();
    }

    // From the host, and delivered.
    template <class... Text> void Hear(int key, int state = 0, const Text&... text) {
        host.Send(key, state, text...);
        Frames();
    }

    static GameCenterController& Hub() { return GameCenterController::I(); }
    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static StandIn* Window(WindowID id) { return Windows().GetGameWindowScript<StandIn>(id); }

    // The ids of the shown windows, in the order of their showing.
    static std::vector<WindowID> Shown() {
        std::vector<WindowID> ids;
        for (const Ref<UIWindowBase>& window : Windows().ShownWindows())
            ids.push_back(window->ID());
        return ids;
    }

    template <class T = StandIn> static void Replace(WindowID id) {
        Windows().ReplaceWindowClass(id, {"StandIn", [](Node& node) -> UIWindowBase& { return node.Add<T>(); }});
    }

    Object listener;

private:
    static void UseStandIns() {
        Resources::I().Override("UIPrefab/StandIn", R"({"anchor": "stretch"})");
        for (const WindowID id :
             {WindowID_Menu, WindowID_Chapter, WindowID_SixthMode, WindowID_Load, WindowID_Pause, WindowID_AcquireItem,
              WindowID_GiftWindow, WindowID_Shop2Window, WindowID_UnlockLevel, WindowID_SalePackage, WindowID_TaskTip,
              WindowID_PurchaseWindow, WindowID_HalloweenThemeWindow, WindowID_ChristmasThemeWindow})
            Replace(id);
    }
};

class StartedHubTest : public HubTest {
protected:
    void SetUp() override { Start(); }
};

using WindowIDs = std::vector<WindowID>;

} // namespace vistrel
