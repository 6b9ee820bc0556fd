#include "core/content/FindObjConfig.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "modes/scenes/authoring/CenterManager_Trigger_pages.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "modes/scenes/authoring/TriggerEditors.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"
#include "support/GameTest.h"

namespace vistrel::scenes {
namespace {

const std::string level = "01_treehouse";

class Authoring : public GameTest {
protected:
    Json Read(const std::string& path) const { return Json::Parse(files::Read(Path(path)).value()).value(); }
    std::string Path(const std::string& path) const { return Folders::I().data + "/" + path; }
    void Fill(const std::string& input, const std::string& text) {
        WaitFor("Authoring/" + input + "/Field").Get<TextField>()->SetText(text);
    }
    std::string Message() { return TextOf(WaitFor("Authoring/Message")); }

    static Json ClipRecord(int id, int parentID = 0, int layer = 0) {
        return WriteClip(
            {.objName = Concat("clip", id), .layer = layer, .parentID = parentID, .triggerInfo = TriggerInfo{.id = id}},
            dialects::authoring);
    }
    static Json Page(Json::Array clips) {
        return Json::Object({{"mainName", "main-0"}, {"mainWidth", 9.0}, {"mainHeight", 9.0}, {"clipInfos", clips}});
    }
    static std::vector<int> Column(const Json& clips, const char* key) {
        std::vector<int> column;
        for (const Json& clip : clips.Items())
            column.push_back((clip.Find(key) ? clip : clip["triggerInfo"])[key].AsInt());
        return column;
    }

    const std::string paged = "Modules/Hidden/DecodeLvRes/Res/decodelevel_" + level + "/config.json";
};

TEST_F(Authoring, APreviewPlaysButOnlyADragChangesTheFile) {
    AuthoringTool& tool = OpenAuthoringTool("pages");
    tool.OpenLevel(level);
    SceneLevel original = ReadLevel(Read(paged), dialects::authoring);
    original.layout = SceneLevel::Layout::PageList;
    const auto saved = [&] {
        Tap("Authoring/save");
        return WriteLevel(ReadLevel(Read(paged), dialects::authoring), dialects::authoring);
    };

    Tap("Authoring/preview");
    Tap("Authoring/shutters");
    EXPECT_TRUE(Find("Authoring/owl"));
    const Json first = saved();
    EXPECT_EQ(first.At(0)["clipInfos"].Items().size(), original.pages[0].clipInfos.size());
    for (size_t index = 0; ClipInfo clip : original.pages[0].clipInfos) {
        clip.startRotate.z = WrapDegrees(clip.startRotate.z);
        EXPECT_EQ(first.At(0)["clipInfos"].At(index++), WriteClip(clip, dialects::authoring)) << clip.objName;
    }

    Tap("Authoring/load");
    EXPECT_EQ(saved(), first);
    const Vec2 before = tool.Stage().GetTriggerScriptByID(7)->GetNode().Position();
    Drag(WaitFor("Authoring/key"), {100, 0});
    EXPECT_NE(saved(), first);
    Tap("Authoring/load");
    EXPECT_NEAR(tool.Stage().GetTriggerScriptByID(7)->GetNode().Position().x, before.x + 100, 1);
}

TEST_F(Authoring, ARepairIsSavedUnderAnotherNameWithItsPicture) {
    AuthoringTool& tool = OpenAuthoringTool("fixgame");
    tool.OpenLevel("04_cottage");
    Fill("ConfigName", "mine");
    for (const char* command : {"save", "clear", "load"})
        Tap(Concat("Authoring/", command));
    EXPECT_TRUE(tool.Stage().Pages().at(0)->MainImage().sprite);
}

TEST_F(Authoring, AScrolledSceneStaysWhereThePreviewHasLeftIt) {
    AuthoringTool& tool = OpenAuthoringTool("pages");
    tool.OpenLevel("06_pirates");
    const std::string pirates = "Modules/Hidden/DecodeLvRes/Res/decodelevel_06_pirates/config.json";
    const Json start = Read(pirates)["scrollInfo"]["currentPos"];
    auto& view = *tool.Stage().GetNode().Get<ScrollView>();
    EXPECT_NEAR(view.NormalizedPosition().x, start.At(0).AsFloat(), 0.01f);
    Tap("Authoring/preview");
    view.SetNormalizedPosition({0.7f, 0});
    Tap("Authoring/preview");
    EXPECT_NEAR(view.NormalizedPosition().x, 0.7f, 0.01f);
    Tap("Authoring/save");
    EXPECT_EQ(Read(pirates)["scrollInfo"]["currentPos"], start);
}

TEST_F(Authoring, IdsAreGivenInSceneOrderAndChildrenKeepTheirParents) {
    files::Replace(Path(paged), Page({ClipRecord(3, 0, 1), ClipRecord(0), ClipRecord(7),
                                      ClipRecord(0, 7).Set("Mask", 1), ClipRecord(5, 0, 2).Set("triggerInfo", nullptr)})
                                    .Dump());
    OpenAuthoringTool("pages").OpenLevel(level);
    const auto after = [&](const std::string& command, const char* key) {
        Tap("Authoring/" + command);
        Tap("Authoring/save");
        return Column(Read(paged).At(0)["clipInfos"], key);
    };
    EXPECT_EQ(after("AllocateID", "id"), (std::vector{8, 7, 9, 3, 0}));
    EXPECT_EQ(after("SpawnZuTrigger", "id"), (std::vector{8, 7, 9, 3, 10}));
    EXPECT_EQ(after("RestartAllocateID", "parentID"), (std::vector{0, 0, 2, 0, 0}));
    EXPECT_EQ(after("ClearID", "Mask"), (std::vector{0, 0, 1, 0, 0}));
    for (const char* line : {"Triggers.Count:5", "Name:clip", "检测结束"})
        ExpectError(line);
    EXPECT_EQ(after("CheckTriggerID", "parentID"), (std::vector{0, 0, 0, 0, 0}));
}

TEST_F(Authoring, ABrokenFileLeavesTheSceneAndALockedScrollIsKept) {
    const Json page = Page({ClipRecord(1)}).Set("pageInfo", *Json::Parse(R"({"id": 0, "oriScale": 1.0,
        "oriAlpha": 1.0, "isActive": true})"));
    const Json scroll =
        *Json::Parse(R"({"active": false, "moveSpeed": 1.0, "size": [9.0, 9.0], "currentPos": [0.0, 0.5]})");
    files::Replace(Path(paged), Json::Object({{"scrollInfo", scroll}, {"pages", Json().Push(page)}}).Dump());
    AuthoringTool& tool = OpenAuthoringTool("pages");
    tool.OpenLevel(level);
    for (const std::string& broken : {std::string("{"), Page({ClipRecord(1, 0, 99)}).Dump(), std::string("{}")}) {
        files::Replace(Path(paged), broken);
        Tap("Authoring/load");
        Tap("Authoring/confirmBtn");
        EXPECT_TRUE(tool.Stage().GetTriggerScriptByID(1)) << broken;
    }
    EXPECT_EQ(tool.Stage().GetNode().Size(), Screen::designSize);
    Tap("Authoring/save");
    EXPECT_EQ(Read(paged)["scrollInfo"], scroll);

    Fill("ConfigName", "../up");
    Tap("Authoring/save");
    EXPECT_EQ(Message(), "\"../up\" is no name for a file");
}

TEST_F(Authoring, ThePanelAsksBeforeItReplacesAFileOrTheScene) {
    files::Replace(Path("Output/" + level + ".json"), Page({ClipRecord(1)}).Dump());
    files::Replace(Path("Output/copy.json"), "null");
    AuthoringTool& tool = OpenAuthoringTool("page");
    tool.OpenLevel(level);

    Fill("saveInput", "copy");
    Tap("Authoring/saveBtn");
    EXPECT_EQ(Message(), "已有名为‘copy’的文件，确定覆盖?");
    Tap("Authoring/cancelBtn");
    EXPECT_TRUE(Read("Output/copy.json").IsNull());
    Tap("Authoring/saveBtn");
    Tap("Authoring/confirmBtn");
    EXPECT_EQ(Message(), "保存成功！");
    EXPECT_FALSE(Read("Output/copy.json")["clipInfos"].At(0).Find("objName"));
    Tap("Authoring/confirmBtn");
    Tap("Authoring/save");
    EXPECT_EQ(Read("Output/t-" + level + ".json"), Read("Output/copy.json"));

    Fill("readInput", "none");
    Tap("Authoring/readBtn");
    EXPECT_EQ(Message(), "没有找到文件名为none的文件");
    Tap("Authoring/confirmBtn");
    Fill("readInput", "copy");
    Tap("Authoring/readBtn");
    Tap("Authoring/confirmBtn");
    Wait(1.5);
    EXPECT_TRUE(tool.Stage().Triggers().empty());
    Wait(0.6);
    EXPECT_TRUE(tool.Stage().GetTriggerScriptByID(1));
}

TEST_F(Authoring, TheChosenRoomComesForwardAndRoomsAreSavedAsTheyWere) {
    Json rooms;
    for (const int id : {4, 5}) {
        Json room = Page({ClipRecord(id)});
        room.Overlay(*Json::Parse(R"({"piovt_x": 0.5, "piovt_y": 0.5, "width": 1080.0, "height": 1920.0, "dx": 100.0,
                                      "dy": 200.0, "scaleX": 0.25, "scaleY": 0.25})"));
        rooms.Push(room.Set("roomid", id));
    }
    files::Replace(Path("Output/" + level + ".json"), rooms.Dump());
    auto& tool = AuthoringTool::Open<CenterManager_Trigger1>();
    tool.OpenLevel(level);
    const auto scaleOf = [&](int id) {
        return tool.Stage().GetTriggerScriptByID(id)->GetNode().GetAbove<LevelPageController>()->GetNode().Scale().x;
    };

    tool.ChangeRoomID(5);
    tool.ChangeRoomID(6);
    EXPECT_EQ(std::pair(scaleOf(4), scaleOf(5)), std::pair(0.25f, 1.f));
    Tap("Authoring/save");
    EXPECT_EQ(Read("Output/t-" + level + ".json").At(1)["scaleX"].AsFloat(), 0.25f);
    tool.SetRoomPage(6);
    EXPECT_EQ(scaleOf(5), 0.25f);
}

TEST_F(Authoring, TheLayoutEditorKeepsAnimations) {
    FindObjConfig config{.mainName = "main", .bgColor = "#102030", .mainWidth = 900, .mainHeight = 4000};
    config.clipInfos = {
        {.clipName = "a", .clipAnimations = {{.animtionType = 0, .duration = 1, .endValue = {50, 0, 0}}}},
        {.clipName = "b", .parent = "a"}};
    files::Replace(Path("Output/01_study.json"), ToJsonText(config));
    AuthoringTool& tool = OpenAuthoringTool("layout");
    tool.OpenLevel("01_study");
    const Rect view = WaitFor("Authoring/view").WorldBounds();
    const Rect picture = tool.Stage().Pages().at(0)->MainImage().GetNode().WorldBounds();
    EXPECT_LT(std::abs(picture.min.y - view.min.y) + std::abs(picture.max.y - view.max.y), 0.01f);
    Tap("Authoring/playBtn");
    Wait(0.5);
    EXPECT_GT(tool.Stage().Triggers().at(0)->GetNode().Position().x, 10);

    Fill("saveInput", "out");
    Fill("dragArea_x", "wide");
    Tap("Authoring/saveBtn");
    EXPECT_FALSE(files::Exists(Path("Output/out.json")));
    Tap("Authoring/confirmBtn");
    Fill("dragArea_x", "2048");
    Tap("Authoring/saveBtn");

    const auto out = FromJson<FindObjConfig>(Read("Output/out.json"));
    EXPECT_FALSE(tool.IsPlaying());
    EXPECT_EQ(Concat(out.bgColor, " ", out.layerHeight, " ", out.useBoundary), "#102030 3072 true");
    EXPECT_TRUE(SameRecord(out.clipInfos.at(0).clipAnimations, config.clipInfos[0].clipAnimations));
    EXPECT_EQ(std::pair(out.clipInfos[0].dx, out.clipInfos.at(1).parent), std::pair(0.f, std::string("a")));
}

} // namespace
} // namespace vistrel::scenes
