#include "core/config/ConfigurationManager.h"
#include "core/config/FestivalHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/Question.h"
#include "shell/player/QuestionnaireHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

class Notifications : public PlayerTest {
public:
    // What the host is given, as "id:seconds" with 0 for one that is off.
    std::string Send() {
        host.ClearTraffic();
        NotifyHelper::SendNotifyData();
        std::string summary;
        for (const HostTraffic& message : host.Received(1079)) {
            for (const Json& entry : message.data.Items()) {
                EXPECT_EQ(entry["valid"].AsBool(), entry["seconds"].AsInt() > 0);
                EXPECT_NE(entry["text"].AsString(), "");
                summary += Concat(entry["id"].AsString(), ':', entry["seconds"].AsInt(), ' ');
            }
        }
        return summary;
    }
};

TEST_F(Notifications, OnlyWhatChangedAndIsAllowedGoesToTheHost) {
    NotifyHelper::SetNotifyData("Notify_2", true, 500);
    NotifyHelper::SetNotifyData("Notify_4", true, 50, {3});
    Pass(100);
    EXPECT_EQ(Send(), "Notify_1:86400 Notify_2:400 Notify_4:0 ");
    EXPECT_EQ(Send(), "Notify_1:86400 ");

    KeyValueUtils::SetString("NofityData_Online_SaveKey", R"([{"eventID": "1_1", "vaild": false}])");
    EXPECT_EQ(Send(), "");
    NotifyHelper::SetAllNotifyChanged();
    EXPECT_EQ(Send(), "Notify_2:400 Notify_4:0 ");
    NotifyHelper::SetNotifyData("Notify_2", false);
    EXPECT_EQ(Send(), "Notify_2:0 ");
}

using TurnTable = PlayerTest;

TEST_F(TurnTable, StartsOnceForThoseWhoQualifyAndRunsOut) {
    TurnTableInfo offer{.vaild = true, .version = 1, .inGameDay = 1, .ADCount = 1, .eventTime = 2};
    PlayerDataHelper::SetFirstInGameDay();
    PlayerDataHelper::AddVideoCount();
    EXPECT_FALSE(TurnTableHelper::TryStartEvent(offer));
    EXPECT_EQ(TurnTableHelper::GetRemainTime(), 0);

    Pass(oneDay);
    EXPECT_TRUE(TurnTableHelper::TryStartEvent(offer));
    TurnTableHelper::ChangeStarCount(5);
    for (const int days : {2, 1, 0}) {
        Pass(oneHour);
        EXPECT_EQ(TurnTableHelper::GetRemainTime(), days);
        EXPECT_EQ(TurnTableHelper::TurnTableEventVaild(), days > 0);
        Pass(oneDay);
    }

    offer.version = 2;
    EXPECT_FALSE(TurnTableHelper::TryStartEvent(offer));
    offer.reStart = true;
    EXPECT_TRUE(TurnTableHelper::TryStartEvent(offer));
    EXPECT_FALSE(TurnTableHelper::TryStartEvent(offer));
    EXPECT_EQ(TurnTableHelper::GetStarCount(), 5);

    offer.version = 3;
    EXPECT_FALSE(TurnTableHelper::TryStartEvent(offer)) << "one that is running goes on";
    Pass(2 * oneDay);
    offer.version = 1;
    EXPECT_TRUE(TurnTableHelper::TryStartEvent(offer)) << "the last one had its version from a wrong date";
}

TEST_F(TurnTable, StarsThatAreTakenBackCannotBeFarmed) {
    HeardEvents<TurnTableEvent> heard;
    for (const int change : {6, -6, -3, 3, 1})
        TurnTableHelper::ChangeStarCount(change);
    std::vector<int> shown;
    for (const TurnTableEvent& event : heard.events)
        shown.push_back(event.data);
    EXPECT_EQ(shown, (std::vector{6, 0, 0, 0, 1}));
}

using Festival = GameTest;

TEST_F(Festival, ChristmasOpensForThoseWhoWatchedWhenItsDayComes) {
    clock->SetUtcMillis(DateTime(2021, 12, 4, 23).Millis());
    ConfigurationManager& config = ConfigurationManager::I();
    config.ReadConfig();
    const auto level = config.GetWebLevelInfo_FestivalForName(config.christmasLevelConfig.back().assetName);
    ASSERT_TRUE(level);
    KeyValueUtils::SetFlag(FestivalHelper::WatchedADKey);
    EXPECT_EQ(FestivalHelper::CheckChristmasUnlock(), oneHour);
    EXPECT_FALSE(level->unlockLevel);

    clock->Skip(2 * oneHour);
    TimeUtility::UpdateTime();
    EXPECT_EQ(FestivalHelper::CheckChristmasUnlock(), 0);
    EXPECT_TRUE(level->unlockLevel);
}

TEST_F(Festival, OnlyChristmasChangesTheLook) {
    Node& window = Make(R"({"FestivalStyleTool": {"positions": {"Logo": [0, 40]}, "snow": "Snow"},
                            "children": [{"name": "Logo"}, {"name": "Snow", "active": false}]})");
    FestivalStyleTool& tool = *window.Get<FestivalStyleTool>();
    tool.ShowAnim(0, true);
    EXPECT_FALSE(window.Child("Snow")->IsActive());
    tool.ShowAnim(FestivalStyleTool::christmasType, true);
    EXPECT_TRUE(window.Child("Snow")->IsActive());
    EXPECT_EQ(window.Child("Logo")->Position().y, 40);
    tool.ActiveFestivalAnim(false);
    EXPECT_FALSE(window.Child("Snow")->IsActive());
}

using Survey = PlayerTest;

TEST_F(Survey, ItsLinkIsAWebAddressAndIsOfferedOnce) {
    QuestionnaireInfo info{.id = "spring", .switch_on = true, .url = {{"English", "file:///etc/passwd"}}};
    EXPECT_FALSE(QuestionnaireHelper::IsOffered(info, true));
    QuestionnaireHelper::Open(info, true);
    EXPECT_EQ(host.Count(1035), 0);

    info.url["English"] = "https://example.org/en";
    I18n::I().Init(SystemLanguageExtend::Thai);
    EXPECT_TRUE(QuestionnaireHelper::IsOffered(info, true));
    QuestionnaireHelper::Open(info, true);
    EXPECT_EQ(host.Received(1035).at(0).text, "https://example.org/en");
    EXPECT_FALSE(QuestionnaireHelper::IsOffered(info, true));
    info.id = "summer";
    EXPECT_TRUE(QuestionnaireHelper::IsOffered(info, true));
}

TEST_F(Survey, IsSubmittedOnce) {
    EXPECT_FALSE(QuestionnaireHelper::IsOffered({}, false));
    KeyValueUtils::SetInt("ShowQuestion_SaveKey", 1);
    EXPECT_TRUE(QuestionnaireHelper::IsOffered({}, false));
    QuestionnaireHelper::Submit({101, 202});
    QuestionnaireHelper::Submit({102});
    ASSERT_EQ(host.Count(1029), 1);
    EXPECT_EQ(host.Received(1029)[0].data["data"]["data"].AsString(), "[101,202]");
    EXPECT_FALSE(QuestionnaireHelper::IsOffered({}, false));
}

TEST_F(Survey, ASingleChoiceLocksTheOtherOptions) {
    Node& node = Make(R"({"Question": {"id": 3}, "children": [{"name": "Title", "Label": {}},
        {"name": "Options", "children": [{"Toggle": {}, "children": [{"name": "Text", "Label": {}}]}]}]})");
    Question& question = *node.Get<Question>();
    int changes = 0;
    question.optionAction = [&] { ++changes; };
    EXPECT_NE(node.Child<Label>("Title")->Text().find("$1.99"), std::string::npos);
    EXPECT_EQ(node.Child<Label>("Options/303/Text")->Text(), GameUtility::GetText("Survey_14"));

    node.Child<Toggle>("Options/302")->Click();
    EXPECT_EQ(question.GetSelectedOptions(), std::vector{302});
    EXPECT_FALSE(node.Child<Toggle>("Options/301")->IsUsable());
    node.Child<Toggle>("Options/302")->Click();
    EXPECT_FALSE(question.Complete());
    EXPECT_TRUE(node.Child<Toggle>("Options/301")->IsUsable());
    EXPECT_EQ(changes, 2);
}

} // namespace
} // namespace vistrel
