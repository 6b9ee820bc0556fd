#include "app/devtools/trials/TestScenes.h"
#include "cloud/CloudServer.h"
#include "core/base/Debuger.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/time/TimeUtility.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class DeveloperToolsTest : public GameTest {
protected:
    void Start(bool developer = true) {
        Settings::I().Override("developer.tools", developer);
        Preferences::I().SetInt("decodeEnterTutorial", 1);
        app->Start();
        Wait(1);
        Debuger::I().EnableLog = true;
        Log::Listen(hearing, [this](const LogEntry& entry) { log += entry.text + "\n"; });
    }

    void PressF8() {
        Input::I().FeedKey(Key::F8);
        Wait(1);
    }

    // Some labels hold a slash, which a path cannot.
    void Press(std::string_view label) {
        Node& button = *WaitFor("UIDebugWindow").FindBelow(label);
        ScrollTo(button);
        Tap(button);
        Wait(0.4);
    }

    bool IsShown(WindowID id) const { return UICenterMasterManager::I().HasWindowShown(id); }

    Object hearing;
    std::string log;
};

TEST_F(DeveloperToolsTest, NothingLeadsThereWithoutTheSwitch) {
    Start(false);
    PressF8();
    EXPECT_FALSE(IsShown(WindowID_Debug));
    EXPECT_FALSE(Find("MenuTestBtn"));
}

TEST_F(DeveloperToolsTest, TheSwitchesFlipAndSayWhatTheyDid) {
    Start();
    PressF8();
    const std::pair<const char*, const char*> presses[] = {
        {"开启日志", "关闭了Vexel开发日志"},         {"开启日志", "开启了Vexel开发日志"},
        {"设置新/老用户", "设置为了老玩家"},         {"设置新/老用户", "设置成了新玩家"},
        {"开启/关闭时间防作弊", "关闭了时间防作弊"}, {"Vexel查看网络连接", "Vexel判定:"},
        {"重置侦探2所有教程", "已重置侦探2所有教程"}};
    Preferences::I().SetInt("DetectiveTutorial_Step3", 1);
    for (const auto& [label, tip] : presses) {
        Press(label);
        EXPECT_TRUE(TextOf(WaitFor("UIDebugWindow/Container/Tip")).starts_with(tip)) << label;
        Wait(4);
        EXPECT_FALSE(Find("UIDebugWindow/Container/Tip"));
    }
    EXPECT_TRUE(TimeSystem::IsForbidCheck());
    EXPECT_EQ(Preferences::I().GetInt("DetectiveTutorial_Step3"), 0);

    Preferences::I().SetString("takeout", "value");
    Press("清除免广告");
    EXPECT_FALSE(Preferences::I().Has("takeout"));
}

TEST_F(DeveloperToolsTest, ThePanelLeadsToTheTestWindowAndTheMenusButton) {
    Start();
    PressF8();
    Press("Menu test button");
    Tap("MenuTestBtn");
    EXPECT_EQ(ConfigurationManager::I().props.pvpStarCount, 880);
    ASSERT_TRUE(RunUntil([&] { return IsShown(WindowID_CommonTip); }));
    UICenterMasterManager::I().HideWindowDirectly(WindowID_CommonTip);

    PressF8();
    Press("Windows");
    Press("159 Test");
    EXPECT_EQ(WaitFor("UITestWindow").Field("m_Content")->ChildCount(), 1);
}

TEST_F(DeveloperToolsTest, EveryGuideBearsBeingStartedAtTheMenu) {
    Start();
    for (const auto& [id, guide] : GuideTable::I().All()) {
        SCOPED_TRACE(id);
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = id});
        Wait(2);
        GameCenterController::I().GetTutorialWindow().HideWindow();
        Frames();
    }
}

TEST_F(DeveloperToolsTest, TheBulkDownloadTakesWhatIsShippedAndFetchesTheRest) {
    CloudServer server(Folders::I().content + "/cloud");
    Settings::I().Override("cloud.storage", server.Address());
    Start();
    ConfigurationManager& tables = ConfigurationManager::I();
    tables.decodeConfig.resize(1);
    tables.decodeConfig[0].levels = {{.assetName = "01_treehouse"}, {.assetName = "17_canals"}};
    tables.findHideConfig.resize(1);
    tables.findHideConfig[0].levels = {{.assetName = "99_nowhere"}, {.assetName = "01_attic"}};
    const auto fileName = [](const char* asset, const char* group) {
        return ResourcesUtils::GetLevelAssetCompletelyName(asset, group);
    };
    const auto isThere = [&](const char* asset, const char* group) {
        return Bundle::Open(ResourcesUtils::GetTestSavedPathByName(fileName(asset, group))) != nullptr;
    };
    files::Replace(Concat(ResourcesUtils::GetTempSavePath(), "/", fileName("17_canals", "Decode"), "temp"),
                   "left over");

    const Node& scene = trials::OpenTestScene("Downloads");
    Tap("m_DownLoadAllBtn");
    ASSERT_TRUE(RunUntil(
        [&] { return scene.Field<Label>("m_TitleText")->Text() == "找隐藏模块 资源下载完毕 是否有错:True"; }, 6000));
    EXPECT_TRUE(isThere("01_treehouse", "Decode"));
    EXPECT_TRUE(isThere("17_canals", "Decode"));
    EXPECT_TRUE(isThere("01_attic", "FindHide"));
    Wait(1);
    EXPECT_FALSE(isThere("01_study", "FindObj")) << "it stops after the mode that failed";
}

TEST_F(DeveloperToolsTest, TheRacesBundlesAreListedAndFetched) {
    Start();
    trials::OpenTestScene("RaceBundles");
    Tap("Test1");
    ExpectError("资源总数:");
    Tap("Test2");
    EXPECT_TRUE(RunUntil([&] { return log.find("失败0个") != log.npos; }));
    EXPECT_NE(log.find("已下载完毕!"), log.npos);
}

TEST_F(DeveloperToolsTest, TheTilesAreSwappedHome) {
    Start();
    const Node& board = *trials::OpenTestScene("Tiles").FindBelow("Board");
    Frames();
    for (const auto& cell : board.Children())
        for (const auto& other : board.Children())
            if (Node* piece = other->Find(cell->name); piece && other != cell) {
                EXPECT_EQ(log.find("Win!!!"), log.npos);
                Drag(*piece, cell->LocalPosition() - other->LocalPosition());
            }
    EXPECT_NE(log.find("Win!!!"), log.npos);
}

TEST_F(DeveloperToolsTest, EveryButtonOfTheOtherScenesWorks) {
    Settings::I().Override("developer.loginToken", "a.signed.token");
    Start();
    for (const char* error : {"0", "dic:0"})
        ExpectError(error);
    for (const char* name : {"Effects", "Services", "Experiments"}) {
        const Node& scene = trials::OpenTestScene(name);
        for (const auto& button : scene.Field("m_Root")->Children()) {
            Tap(*button);
            Tap(*button);
        }
        Wait(6);
    }
    for (const char* line :
         {"完成了爆炸", "Length:22", "x_token holds a value: true", "500\n600", "OnComplete\nOnKill"})
        EXPECT_NE(log.find(line), log.npos) << line;
    EXPECT_EQ(log.find("a.signed.token"), log.npos);
}

} // namespace
} // namespace vistrel
