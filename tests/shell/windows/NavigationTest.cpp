#include "core/base/Events.h"
#include "core/base/SystemDefine.h"
#include "engine/io/Resources.h"
#include "engine/ui/CanvasGroup.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

// Takes its settings from letters, and a moment to close.
//   B, T: its site      H, D: hides or destroys others      C: clears the way back      I: ignores navigation
//   F: fixed            K: kept      N: a notice            M: leads back to the menu   +: in front
//   R: answers the back key itself   P: reported            !: its show, direct hide and text refresh throw
class FakeWindow : public UIWindowBase {
public:
    explicit FakeWindow(std::string settings) : settings(std::move(settings)) {}

    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        FailIfBroken();
    }
    void HideWindow(Action onComplete) override {
        tween::Delay(this, 0.4f, [this, onComplete] { UIWindowBase::HideWindow(onComplete); });
    }
    void HideWindowDirectly() override {
        FailIfBroken();
        tween::KillAll(this);
        UIWindowBase::HideWindowDirectly();
    }
    void RefreshText() override {
        FailIfBroken();
        ++refreshes;
    }

    std::string settings;
    int refreshes = 0;
    int lastEvent = 0;

private:
    bool Has(char letter) const { return settings.find(letter) != std::string::npos; }
    bool KeepWhenHidden() const override { return Has('K'); }
    void HandleWindowEvent(int eventId) override { lastEvent = eventId; }

    void FailIfBroken() const {
        if (Has('!'))
            throw std::runtime_error("broken");
    }

    WindowTraits InitWindowCoreData() const override {
        return {.PageType = Has('P') ? popupPage : 0,
                .sortID = 1000 + Has('+'),
                .preWindowID = Has('M') ? WindowID_Menu : WindowID_Invaild,
                .windowData = {.windowSite = Has('B')   ? UIWindowSite::Bottom
                                             : Has('T') ? UIWindowSite::Top
                                                        : UIWindowSite::Normal,
                               .showMode = Has('H')   ? UIWindowShowMode::HideOtherWindow
                                           : Has('D') ? UIWindowShowMode::DestoryOtherWindow
                                                      : UIWindowShowMode::DoNothing,
                               .navigationMode = Has('I') ? IgnoreNavigation : NormalNavigation,
                               .forceClearNavigation = Has('C'),
                               .fixedWindow = Has('F'),
                               .isNotice = Has('N')}};
    }

    void InitWindowOnAwake() override {
        returnPreLogic = [this] { return Has('R'); };
    }
};

class FakeLevel : public FakeWindow, public ILevelWindow {
public:
    using FakeWindow::FakeWindow;
    void Pause() override { UICenterMasterManager::I().ShowWindow(WindowID_Pause); }
    void SkipIncentiveADOnce() override {}
};

struct Fake {
    std::string_view name;
    WindowID id;
    const char* settings;
};

constexpr Fake fakes[] = {
    {"menu", WindowID_Menu, "BHCKR"},
    {"level", WindowID_SixthMode, "HCR"},
    {"badLevel", WindowID_FourthMode, "HC!"},
    {"pause", WindowID_Pause, "TP"},
    {"chapter", WindowID_Chapter, "M"},
    {"unlock", WindowID_UnlockLevel, "T"},
    {"byProp", WindowID_UnlockLevelByPropWindow, "T+"},
    {"festivals", WindowID_FestivalChapter, "M"},
    {"theme", WindowID_HalloweenThemeWindow, "+"},
    {"shop", WindowID_Shop2Window, "TR"},
    {"reward", WindowID_AcquireItem, "TI+"},
    {"taskTip", WindowID_TaskTip, "TIFKN+"},
    {"cover", WindowID_Rank, "TH"},
    {"wrecker", WindowID_Test, "D"},
};

template <size_t index> UIWindowBase& AddFake(Node& node) {
    node.name = fakes[index].name;
    if (fakes[index].id <= WindowID_BigMapMode)
        return node.Add<FakeLevel>(fakes[index].settings);
    return node.Add<FakeWindow>(fakes[index].settings);
}

class NavigationTest : public GameTest {
protected:
    NavigationTest() { Install(std::make_index_sequence<std::size(fakes)>()); }

    template <size_t... index> static void Install(std::index_sequence<index...>) {
        Resources::I().Override("UIPrefab/FakeWindow", R"({"anchor": "stretch"})");
        (Manager().ReplaceWindowClass(fakes[index].id, {"FakeWindow", AddFake<index>}), ...);
    }

    static UICenterMasterManager& Manager() { return UICenterMasterManager::I(); }
    static WindowID Id(std::string_view name) { return std::ranges::find(fakes, name, &Fake::name)->id; }
    static FakeWindow* Window(std::string_view name) { return Manager().GetGameWindowScript<FakeWindow>(Id(name)); }

    // Steps: "name" shows, "-name" closes, "~name" hides directly, "<" is the back key. A step that ends in "." is
    // followed by the next one at once.
    void Play(std::string_view steps) {
        for (std::string step : Split(steps, ' ')) {
            const bool hurried = step.ends_with('.');
            step.resize(step.size() - hurried);
            if (step == "<")
                Manager().PopNavigationWindow();
            else if (step[0] == '-')
                Manager().CloseWindow(Id(step.substr(1)));
            else if (step[0] == '~')
                Manager().HideWindowDirectly(Id(step.substr(1)));
            else
                Manager().ShowWindow(Id(step));
            if (!hurried)
                Wait(0.5);
        }
    }

    // From back to front, with a star at the one that has the back key.
    static std::string OnScreen() {
        std::vector<std::string> names;
        for (const UIWindowBase* window : Manager().CanvasTf().GetAll<UIWindowBase>(false))
            names.push_back(window->GetNode().name + (window->ID() == Manager().CurrentWindow() ? "*" : ""));
        EXPECT_EQ(names.size(), Manager().ShownWindows().size());
        return Join(names, " ");
    }
};

TEST_F(NavigationTest, StepsEndWhereThePlayerExpects) {
    const std::pair<const char*, const char*> cases[] = {
        {"menu <", "menu*"},
        {"menu level pause", "level pause*"},
        {"menu level pause <", "level*"},
        {"menu level pause < <", "level*"},
        {"menu level pause level", "level pause*"},
        // The chapter's card hides the menu, before or after it opens the list.
        {"menu chapter ~menu <", "menu*"},
        {"menu chapter ~menu -chapter", "menu*"},
        {"menu ~menu chapter <", "menu*"},
        {"menu level ~level chapter <", "menu*"},
        // Two popups close in either order, and neither comes back.
        {"menu unlock byProp", "menu unlock byProp*"},
        {"menu unlock byProp <", "menu unlock*"},
        {"menu unlock byProp -unlock", "menu byProp*"},
        {"menu unlock byProp -unlock <", "menu*"},
        {"menu unlock byProp -byProp. -unlock", "menu*"},
        {"menu unlock byProp -unlock. -byProp", "menu*"},
        {"menu unlock byProp <. <", "menu unlock*"},
        {"menu festivals ~menu theme <", "festivals*"},
        {"menu festivals ~menu theme < <", "menu*"},
        {"menu shop <", "menu shop*"},
        {"menu shop -shop", "menu*"},
        {"menu unlock reward", "menu unlock* reward"},
        {"menu unlock reward <", "menu unlock*"},
        {"menu unlock reward taskTip < <", "menu* taskTip"},
        {"menu taskTip unlock level", "level* taskTip"},
        {"menu chapter cover", "cover*"},
        {"menu chapter cover <", "chapter*"},
        {"menu chapter cover < <", "menu*"},
        // Depth goes by site, then sort id, then the order of showing.
        {"menu byProp unlock pause theme chapter", "menu chapter* theme unlock pause byProp"},
        // Shown again while it closes: it comes back once it has gone.
        {"menu unlock -unlock. unlock", "menu unlock*"},
        {"menu unlock -unlock. unlock <", "menu*"},
    };
    for (const auto& [steps, expected] : cases) {
        Manager().HideAllShownWindow(true);
        Play(steps);
        EXPECT_EQ(OnScreen(), expected) << steps;
    }
}

TEST_F(NavigationTest, ShowDataBendsTheWayBack) {
    Play("menu unlock");
    Manager().ShowWindow(WindowID_Menu, {.checkNavigation = true});
    Wait(0.5);
    EXPECT_EQ(OnScreen(), "menu*");

    for (const ShowWindowData& data : {ShowWindowData{.ignoreAddNavData = true}, {.forceClearBackSeqData = true}}) {
        Manager().ShowWindow(WindowID_Pause, data);
        Play("unlock <");
        EXPECT_EQ(OnScreen(), "menu pause*");
        Play("<");
        EXPECT_EQ(OnScreen(), "menu*");
    }
}

TEST_F(NavigationTest, OnlyKeptWindowsOutliveTheirHide) {
    Play("menu taskTip unlock");
    Manager().HideAllShownWindow(false);
    EXPECT_EQ(OnScreen(), "taskTip");
    EXPECT_TRUE(Window("menu"));
    EXPECT_FALSE(Window("unlock"));

    Play("menu wrecker");
    EXPECT_FALSE(Window("menu"));
}

TEST_F(NavigationTest, AWindowThatShowsItselfIsManagedAllTheSame) {
    Play("menu ~menu");
    Window("menu")->ShowWindow({});
    EXPECT_EQ(OnScreen(), "menu*");
    Play("level");
    EXPECT_EQ(OnScreen(), "level*");
}

TEST_F(NavigationTest, OtherNodesStayInFrontOfWindows) {
    const Node& effect = Manager().UINormalWindowRoot().AddChild("Effect");
    Play("level theme");
    EXPECT_EQ(effect.SiblingIndex(), 2);
}

TEST_F(NavigationTest, ADelayedShowEndsWithItsOwner) {
    Play("level");
    Manager().ShowWindowDelay(0.3f, WindowID_Pause, {}, Window("level"));
    Manager().ShowWindowDelay(0.3f, WindowID_UnlockLevel);
    Play("menu");
    EXPECT_EQ(OnScreen(), "menu unlock*");
}

TEST_F(NavigationTest, OneBrokenWindowHarmsNoOther) {
    Play("menu unlock pause");
    Window("pause")->settings += "!";
    ExpectError(":RefreshText:broken");
    Manager().RefreshText();
    EXPECT_EQ(Window("menu")->refreshes + Window("unlock")->refreshes, 2);

    ExpectError(":HideWindowDirectly:broken");
    ExpectError(":ShowWindow:broken");
    Manager().onLevelFailed.Add(Owner::None(), [] { Manager().ShowWindow(WindowID_Menu); });
    Play("badLevel");
    EXPECT_EQ(OnScreen(), "menu*");
    EXPECT_FALSE(Window("badLevel"));
}

TEST_F(NavigationTest, UnknownIdsShowNothing) {
    Manager().ShowWindow(WindowID{110});
    ExpectError("## Current UI Manager has no control power of 37");
    Manager().ShowWindow(WindowID{37});
    EXPECT_EQ(OnScreen(), "");
}

TEST_F(NavigationTest, PauseEventsAndReportsReachTheirWindow) {
    Play("menu");
    Manager().PauseGame();
    Play("level");
    Manager().PauseGame();
    EXPECT_EQ(OnScreen(), "level pause*");

    WindowEvent::Trigger(WindowID_Pause, 7);
    EXPECT_EQ(Window("pause")->lastEvent, 7);
    EXPECT_EQ(Window("level")->lastEvent, 0);

    Play("<");
    EXPECT_EQ(host.Count(SystemDefine::DEPTHREPORT_PAGE_OPEN), 1);
    EXPECT_EQ(host.Count(SystemDefine::DEPTHREPORT_PAGE_CLOSED), 1);
}

TEST_F(NavigationTest, TheLaterTransparencyWins) {
    Play("menu");
    Window("menu")->TransparencyWindow(false, 0.3f);
    Window("menu")->TransparencyWindow(true);
    Wait(0.5);
    const auto* group = Window("menu")->GetNode().Get<CanvasGroup>();
    EXPECT_EQ(group->alpha, 0);
    EXPECT_FALSE(group->blocksTaps);
}

TEST_F(NavigationTest, AReloadRebuildsTheWindowsAndKeepsTheWayBack) {
    Play("menu unlock byProp");
    const Ref<FakeWindow> old = Window("unlock");
    Resources::I().Reload();
    Frames(2);
    EXPECT_FALSE(old);
    EXPECT_EQ(OnScreen(), "menu unlock byProp*");
    Play("< <");
    EXPECT_EQ(OnScreen(), "menu*");
}

} // namespace
} // namespace vistrel
