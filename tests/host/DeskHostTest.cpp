#include "engine/data/Files.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Device.h"
#include "engine/ui/Label.h"
#include "host/DeskLink.h"
#include "host/GameEntrance.h"
#include "host/InternalVexelContext.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "support/GameTest.h"
#include "support/Inbox.h"

namespace vistrel {
namespace {

// A tiny game: it asks two things when it is started, and reports each answer.
struct SmallGame : AbsGameEntrance, IMessageCallback {
    void StartGame(const std::optional<GameInfo>& info) override {
        VexelAgent::SendMessage(1, static_cast<int>(info->Map), info->Param);
        for (const int key : {1050, 1078}) {
            MessageFlow::Register(key, this, Schedulers::MainFramelet());
            VexelAgent::SendMessage(key, 0);
        }
        VexelAgent::SendMessage(2, VexelAgent::CallNativeReturn<BoolNativeData>(1083)->Data);
    }

    void OnMessageReceived(const Message& msg) override { VexelAgent::SendMessage(3, msg.Key); }
};

class DeskHostTest : public GameTest {
public:
    static void Buy(std::string_view product) {
        VexelAgent::SendMessage(1004, 0, Concat(R"({"order_id": ")", product, "\"}"));
    }
    static bool AskForVideo() {
        return VexelAgent::CallNativeReturn<BoolNativeData>(1015, StringNativeData("{\"VideoName\":7}"))->Data;
    }
    static bool IsSignedIn() { return VexelAgent::CallNativeReturn<BoolNativeData>(1089)->Data; }
    static Node* Notice() { return Scene::Root().Find("DeskNotice"); }

    void Press(std::string_view button) {
        ASSERT_TRUE(Notice());
        Tap(*Notice()->Field(button));
        Frames();
    }
};

TEST_F(DeskHostTest, AScriptFileStartsTheGameAndAllTrafficIsRecorded) {
    options.hostScript = dataFolder + "/script.json";
    files::Replace(options.hostScript, R"({"start": "12#34#hi", // with a comment
        "on": {"1050": {"state": 1, "after": 0.5}, "1083": {"return": false}},
        "send": {"key": 1078, "text": "pushed", "after": 1}})");
    Restart();
    InternalVexelContext::Install();
    Scene::Root().AddChild("Game").Add<SmallGame>();
    DeskLink::I().StartGame();
    Wait(1);

    std::vector<std::string> lines;
    for (const HostTraffic& line : host.Traffic())
        lines.push_back(Concat(line.kind, ' ', line.key, ' ', line.state, ' ', line.text));
    EXPECT_EQ(lines, (std::vector<std::string>{"started 0 0 ", "post 1 12 hi", "post 1050 0 ", "post 1078 0 ",
                                               "ask 1083 0 ", "post 2 0 ", "send 1078 0 desk", "post 3 1078 ",
                                               "send 1050 1 ", "post 3 1050 ", "send 1078 0 pushed", "post 3 1078 "}));
}

TEST_F(DeskHostTest, EveryQuestionOfTheStartIsAnsweredInTheNextFrame) {
    for (const int key :
         {1003, 1016, 1018, 1023, 1036, 1039, 1050, 1056, 1059, 1061, 1064, 1068, 1069, 1070, 1073, 1078}) {
        Inbox inbox({key});
        VexelAgent::SendMessage(key, 0);
        Frames();
        EXPECT_EQ(inbox.messages.size(), 1u) << key;
    }
    EXPECT_FALSE(VexelAgent::HasInterstitial());
    EXPECT_TRUE(VexelAgent::HasIncentiveVideo());
}

TEST_F(DeskHostTest, ScriptsDelayDoubleRefuseAndSilence) {
    Inbox inbox({1004, 1015, 1023});
    host.On(1004, R"({"usual": true, "times": 2, "after": 1})");
    host.On(1015, R"({"return": false})");
    host.Silence(1023);
    Buy("vip");
    VexelAgent::SendMessage(1023, 0);
    EXPECT_FALSE(AskForVideo());
    Frames(59);
    EXPECT_EQ(inbox.Take(), "");
    Frames();
    EXPECT_EQ(inbox.Take(), "1004:0:vip 1004:0:vip");

    host.On(1015, R"({"state": 0, "echo": true})");
    EXPECT_TRUE(AskForVideo());
    Frames();
    EXPECT_EQ(inbox.Take(), R"(1015:0:{"VideoName":7})");
}

TEST_F(DeskHostTest, AFaultyScriptIsReportedAndChangesNothing) {
    for (const char* error : {"no field \"stat\"", "no message key", "no field \"sned\""})
        ExpectError(error);
    host.Script(R"({"on": {"1050": [], "1003": {"stat": 1}}})");
    host.Script(R"({"on": {"1050": [], "ten": []}})");
    host.Script(R"({"on": {"1050": []}, "sned": []})");
    Inbox inbox({1050});
    VexelAgent::SendMessage(1050, 0);
    Frames();
    EXPECT_EQ(inbox.Take(), "1050:0");
}

TEST_F(DeskHostTest, OnlineParametersAreGivenAtOnceOrPushed) {
    Inbox inbox({1057});
    host.SetParameter("speed", "3");
    EXPECT_EQ(VexelAgent::CallNativeReturn<StringNativeData>(1057, StringNativeData("speed"))->Data, "3");
    EXPECT_EQ(VexelAgent::GetOnlineParam("unknown"), "");
    VexelAgent::SendMessage(1057, 0, R"({"key": "speed"})");
    Frames();
    EXPECT_EQ(inbox.Take(), R"(1057:0:{"key":"speed","context":"3"})");
}

TEST_F(DeskHostTest, OnlyWhatLastsIsRestoredInALaterRun) {
    for (const char* product : {"inapp_find_1", "inapp_sale", "vip", "inapp_weekly_1"})
        Buy(product);
    Restart();
    Inbox inbox({1004, 1052, 1053});
    VexelAgent::SendMessage(1100, 0);
    Frames();
    EXPECT_EQ(inbox.Take(), "1004:0:noads 1004:0:vip");
}

TEST_F(DeskHostTest, SigningInLastsUntilSigningOut) {
    EXPECT_FALSE(IsSignedIn());
    VexelAgent::SendMessage(5001, 2);
    Frames();
    EXPECT_EQ(host.Traffic().back().data["UID"].AsString(), "desk-player");

    Restart();
    Inbox inbox({5002});
    EXPECT_TRUE(IsSignedIn());
    for (const int key : {5002, 5003, 5002})
        VexelAgent::SendMessage(key, 0);
    Frames();
    EXPECT_EQ(inbox.Take(), "5002:1:desk-player-token 5002:0");
}

TEST_F(DeskHostTest, ThePlayerDecidesAPurchaseWhileTheGameStandsStill) {
    host.Script(R"({"notices": "show"})");
    Inbox inbox({1004});
    Buy("inapp_find_3");
    Buy("inapp_find_3"); // a double tap asks once
    Wait(0.5);
    ASSERT_TRUE(Notice());
    EXPECT_EQ(Notice()->Field<Label>("price")->Text(), "$2.99");
    EXPECT_EQ(Time::Scale(), 0);
    Press("buy");
    EXPECT_EQ(inbox.Take(), "1004:0:inapp_find_3");
    EXPECT_FALSE(Notice());

    Buy("vip");
    Frames();
    Press("cancel");
    Buy("vip");
    Frames();
    Back();
    EXPECT_FALSE(Notice());
    VexelAgent::SendMessage(1100, 0);
    Frames();
    EXPECT_EQ(inbox.Take(), "");
    Press("close");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(DeskHostTest, AVideoRewardsAfterItsCountdownUnlessCancelled) {
    host.Script(R"({"notices": "show", "videoSeconds": 3})");
    Inbox inbox({1015});
    EXPECT_TRUE(AskForVideo());
    EXPECT_FALSE(AskForVideo());
    Wait(2.5);
    ASSERT_TRUE(Notice());
    EXPECT_EQ(Notice()->Field<Label>("count")->Text(), "1");
    EXPECT_EQ(inbox.Take(), "");
    Wait(0.6);
    EXPECT_EQ(inbox.Take(), R"(1015:1:{"VideoName":7})");

    EXPECT_TRUE(AskForVideo());
    Frames();
    Press("skip");
    Wait(4);
    EXPECT_EQ(inbox.Take(), R"(1015:0:{"VideoName":7})");
}

TEST_F(DeskHostTest, ALanguageChangeRedrawsEveryTextOfTheNoticeInFourScripts) {
    using Language = SystemLanguageExtend;
    host.Script(R"({"notices": "show"})");
    Buy("inapp_find_3");
    Wait(0.5);

    const auto pixelsOf = [](const Pixels& picture, const Node& node) {
        const Vec2 low = Screen::I().ToPixel(node.WorldBounds().min);
        const Vec2 high = Screen::I().ToPixel(node.WorldBounds().max);
        std::string pixels;
        for (int y = picture.height - high.y; y < picture.height - low.y; ++y) {
            const auto row = picture.rgba.begin() + y * picture.width * 4;
            pixels.append(row + static_cast<int>(low.x) * 4, row + static_cast<int>(high.x) * 4);
        }
        return pixels;
    };
    std::map<std::string, std::set<std::string>> looks;
    for (const Language& language :
         {Language::English, Language::ChineseSimplified, Language::Arabic, Language::Thai, Language::English}) {
        I18n::I().SetCurrentLanguageExtend(language);
        Frames();
        const Pixels picture = Renderer::I().Capture();
        if (const char* folder = std::getenv("VISTREL_SHOTS"))
            Shot(Concat(folder, "/DeskNotice-", language.Name, ".png"));
        for (const char* text : {"Title", "Note", "Cancel/Text", "Buy/Text"})
            looks[text].insert(pixelsOf(picture, *Notice()->Child(Concat("Panel/Purchase/", text))));
    }
    // Back in English, each looks as it did at first.
    for (const auto& [text, different] : looks)
        EXPECT_EQ(different.size(), 4u) << text;
}

TEST_F(DeskHostTest, LinksOpenAndLeavingQuits) {
    VexelAgent::SendMessage(1035, 0, "https://example.org/");
    VexelAgent::Return(ReturnState::Refresh, 0);
    Frames(2);
    EXPECT_EQ(Device::I().OpenedLinks().size(), 1u);
    EXPECT_FALSE(Engine::I().IsQuitting());
    VexelAgent::Return(ReturnState::Normal, 0);
    Frames();
    EXPECT_TRUE(Engine::I().IsQuitting());
}

} // namespace
} // namespace vistrel
