#include "SceneTest.h"
#include "engine/data/Files.h"
#include "engine/input/Device.h"
#include "support/Damage.h"
#include "support/ProgramTest.h"

#include <set>

namespace vistrel::scenes {
namespace {

using SceneFormatTest = ClipSceneTest;

constexpr Dialect everything{.unknownResults = {}, .unknownAnimations = {}};

Json EveryKind() {
    return Json::Parse(files::Read(SourceRoot() + "/tests/modes/scenes/every_kind.json").value()).value();
}

void CollectNumbers(const Json& json, std::string_view key, std::set<int>& numbers) {
    if (json.Find(key))
        numbers.insert(json[key].AsInt());
    for (const Json& item : json.Items())
        CollectNumbers(item, key, numbers);
    for (const auto& [name, member] : json.Entries())
        CollectNumbers(member, key, numbers);
}

Json Rewritten(std::string_view trigger, const Dialect& dialect = dialects::decode) {
    return WriteTrigger(ReadTrigger(Json::Parse(trigger).value(), dialect), dialect);
}

TEST_F(SceneFormatTest, AFileWithEveryKindIsWrittenAsItWasRead) {
    const Json file = EveryKind();
    for (const auto& [key, count] :
         {std::pair{"triggerType", 37}, {"cdtType", 9}, {"addActionType", 6}, {"resultType", 34}, {"animType", 8}}) {
        std::set<int> kinds;
        CollectNumbers(file, key, kinds);
        EXPECT_EQ(std::ssize(kinds), count) << key;
    }
    EXPECT_EQ(WriteLevel(ReadLevel(file, everything), everything).Dump(1), file.Dump(1));
    EXPECT_EQ(WriteLevel(ReadLevel(file["pages"], everything), everything), file["pages"]);
}

TEST_F(SceneFormatTest, ShortFormsAndOddValuesAreWrittenInFull) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("triggerType": 1, "waitTime": 0.1)", R"("triggerType":1,"waitTime":0.10000000149011612,"conditions":[])"},
        {R"("triggerType": 4294967313, "fingers": 3)", R"("triggerType":17,"fingers":3)"},
        {R"("triggerType": 29)", R"("gyroPro":{"axis":0,"valueMax":1.0,"valueMin":-1.0})"},
        {R"("triggerType": 36, "linePointColor": "#FFFFFF")", R"("linePoints":[],"linePointColor":"#00000000")"},
        {R"("triggerType": 0, "conditions": [{"cdtType": 2, "conTris": [{}]}])", R"({"consID":null,"results":[]})"},
        {R"("triggerType": 0, "results": [{"resultType": 5, "tsfItemID": 1, "endValue": [2, 2]}])", "[1.0,1.0,1.0]"},
        {R"("triggerType": 0, "results": [{"resultType": 24, "blinkDurTime": [2, 2]}])", "[1.0,0.0,1.0]"},
        {R"("triggerType": 0, "results": [{"resultType": 15}])", R"({"actId":0,"roomInfos":[]})"},
        {R"("triggerType": 0, "results": [{"resultType": 32, "shakeAnimItemID": 1}])", R"([{"resultType":32}])"},
    };
    for (const auto& [event, written] : cases) {
        const Json json = Rewritten(
            Concat(R"({"id": 1, "goalItem": false, "loop": false, "clauses": [{"failBreak": true, )", event, "}]}"));
        EXPECT_NE(json.Dump().find(written), std::string::npos) << json.Dump();
    }
}

TEST_F(SceneFormatTest, DialectsReadTheirOwnKeys) {
    const char* goal =
        R"({"id": 1, "goalItem": true, "isTrueGoal": true, "loop": false, "belongTo": 3, "showAsImg": true})";
    EXPECT_TRUE(Rewritten(goal)["isTrueGoal"].AsBool());
    EXPECT_FALSE(Rewritten(goal, dialects::bigMap)["isTrueGoal"].AsBool());
    EXPECT_EQ(Rewritten(goal, dialects::detective)["belongTo"].AsInt(), 3);
    EXPECT_THROW(Rewritten(R"({"id": 1, "goalItem": true, "loop": false})", dialects::detective), FormatError);
}

TEST_F(SceneFormatTest, AMistakeIsNamedWithItsPlace) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"pages": []})", "/scrollInfo must be an object"},
        {R"({"mainWidth": 1, "mainHeight": 1e99})", "/mainHeight must be a number"},
        {R"([{"mainWidth": 1, "mainHeight": 1, "mainName": "", "clipInfos": [{"enable": 1}]}])",
         "/0/clipInfos/0/enable must be true or false"},
    };
    for (const auto& [text, reason] : cases)
        try {
            ReadLevel(Json::Parse(text).value(), dialects::decode);
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_STREQ(error.what(), reason);
        }
}

TEST_F(SceneFormatTest, FuzzedLevelsAreRefusedOrCanBeWrittenPlayedAndSaved) {
    Device::I().hasGyroscope = true;
    Fuzz(EveryKind().Dump(), 600, [&](std::string_view damaged) {
        SceneLevel level;
        try {
            level = ReadLevel(Json::Parse(damaged).value_or(Json()), dialects::decode);
        } catch (const FormatError&) {
            return false;
        }
        const Json written = WriteLevel(level, dialects::decode);
        EXPECT_EQ(WriteLevel(ReadLevel(written, dialects::decode), dialects::decode), written);
        Build(level);
        Stroke({{}, {90, 0}});
        for (ZuTrigger* clip : scene->Triggers())
            for (const Clause& clause : clip->Script().clauses)
                for (const ZuEvent& event : clause.events)
                    clip->TriggerResultHandle(event.results);
        Frames();
        scene->FinishPending();
        Build(level, scene->Capture());
        return true;
    });
}

} // namespace
} // namespace vistrel::scenes
