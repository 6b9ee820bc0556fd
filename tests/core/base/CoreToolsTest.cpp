#include "core/base/BigNum.h"
#include "core/base/Debuger.h"
#include "core/base/Events.h"
#include "core/base/JsonSplit.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/ObjPools.h"
#include "core/base/PlatformUtils.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/base/ZuSingleton.h"
#include "core/reports/FirebaseTapper.h"
#include "engine/data/Record.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "host/NativeRecords.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using CoreTools = GameTest;

TEST(Money, IsReadFromDigitsAndShownShort) {
    const struct {
        const char* digits;
        BigNum value;
        const char* shown;
        const char* full;
    } cases[] = {
        {"", {0, 0}, "0", "0"},
        {"000", {0, 0}, "0", "0"},
        {"0.5", {0.5, 0}, "0.5", "0.5"},
        {"999", {999, 0}, "999", "999"},
        {"1000", {1, 1}, "1K", "1000"},
        {"1125", {1.125, 1}, "1.12K", "1125"},
        {"1375", {1.375, 1}, "1.38K", "1375"},
        {"999600", {999.6, 1}, "1000K", "999600"},
        {"12345678", {12.345, 2}, "12.3M", "12345000"},
        {"123456789", {123.456, 2}, "123M", "123456000"},
        {"1500000000", {1.5, 3}, "1.5B", "1500000000"},
    };
    for (const auto& [digits, value, shown, full] : cases) {
        EXPECT_EQ(BigNum(digits), value) << digits;
        EXPECT_EQ(value.ToString(), shown);
        EXPECT_EQ(value.ToValueStr(), full);
    }
    for (const auto& [unit, shown] :
         {std::pair{4, "1T"}, {5, "1aa"}, {30, "1az"}, {31, "1ba"}, {680, "1zz"}, {700, "1zz"}, {-1, "1"}})
        EXPECT_EQ(BigNum(1, unit).ToString(), shown);
    for (const char* nonsense : {"abc", "12.50", "1234567x"})
        EXPECT_THROW(BigNum{nonsense}, std::invalid_argument);
}

TEST(Money, Calculates) {
    const std::pair<BigNum, BigNum> results[] = {
        {BigNum(-7), {0, 0}},
        {BigNum(600) + 900, {1.5, 1}},
        {BigNum(5, 3) + BigNum(7, 2), {5.007, 3}},
        {BigNum(7, 1) + BigNum(5, 3), {5, 3}},
        {Extend::ToBigNum(2000) + 1.5f, {3.5, 1}},
        {BigNum(2, 1) - 1.5f, {500, 0}},
        {BigNum(2, 1) - 3.f, {0, 0}},
        {BigNum(2) - 5, {3, 0}},
        {BigNum(5, 1) - BigNum(5, 1), {0, 0}},
        {BigNum(1, 1) - 1, {999, 0}},
        {BigNum(1) / 2.0, {0.5, 0}},
        {BigNum(2, 1) * 1e6, {2, 3}},
        {BigNum(999.9999999, 1) * 1.0, {1, 2}},
        {BigNum(3) * std::nan(""), {0, 0}},
    };
    for (const auto& [result, expected] : results)
        EXPECT_EQ(ToJsonText(result), ToJsonText(expected));
    EXPECT_GT(BigNum(1) / 0.0, BigNum(1, 100));
    EXPECT_LT(BigNum(999), BigNum(1, 1));
    EXPECT_FLOAT_EQ(BigNum(1, 1) / BigNum(500), 2);
    EXPECT_FLOAT_EQ(BigNum(500) / BigNum(1, 1), 0.5f);
    EXPECT_EQ(BigNum(1, 2) / BigNum(1), 3.4028235e38f);
    EXPECT_EQ(BigNum(1) / BigNum(1, 2), 0);
}

TEST(Money, IsSavedAsMantissaAndUnit) {
    EXPECT_EQ(ToJsonText(BigNum(12500)), R"({"TempValue":12.5,"Unit":1})");
    EXPECT_EQ(ParseRecord<BigNum>(R"({"TempValue": 2.5, "Unit": 4})")->ToString(), "2.5T");
    EXPECT_EQ(ParseRecord<BigNum>(R"({"TempValue": 1000, "Unit": 1})")->ToString(), "1M");
    EXPECT_EQ(ParseRecord<BigNum>(R"({"TempValue": -1, "Unit": 4})"), BigNum());
}

TEST(JsonPreCheck, PassesAndFailsByItsOwnRules) {
    for (const char* text : {R"({"a":1})", R"({"a": 1, "b": 2})", R"({"a":"b","c":[1,2]})",
                             R"({"a":{"b":true},"c":"d"})", R"({"a":[{"b":1}]})", R"({"a":[]})", "{}", "[]", "[1,2]",
                             R"(["a","b"])", "{a:1}", R"({"a":-1.5})", R"({"a":"say \"}\""})", R"([{"a":1},{"a":2}])"})
        EXPECT_TRUE(JsonSplit::IsJson(text)) << text;

    const std::pair<const char*, int> failures[] = {
        {"[[1],[2]]", 4}, {"[1.5]", 2}, {"[-1]", 1}, {R"({"a":1,b:2})", 7}, {R"({"a":[1,-2]})", 8}, {"[1,]", 3},
        {R"({"a":1)", 0}, {"abc}", 0},  {"{", 0},    {"<html></html>", 0}};
    for (const auto& [text, expectedIndex] : failures) {
        int index = -1;
        EXPECT_FALSE(JsonSplit::IsJson(text, index)) << text;
        EXPECT_EQ(index, expectedIndex) << text;
    }
}

TEST(JsonPreCheck, RefusesEndlessNesting) {
    std::string text;
    for (int depth = 0; depth < 100'000; ++depth)
        text += R"({"a":)";
    EXPECT_FALSE(JsonSplit::IsJson(text + "1" + std::string(100'000, '}')));
}

TEST(AssetNames, AreKnownByTheirHeads) {
    EXPECT_EQ(StringExtension::Head("plain"), "plain");
    EXPECT_EQ(StringExtension::HeadForSort("CP12_chapter3", GameType::ClassicPuzzle), "1012");
    EXPECT_EQ(StringExtension::HeadForSort("CP12_chapter3", GameType::Decode), "CP12");
    EXPECT_TRUE(StringExtension::EqualsFirst("12_a", "12"));
    EXPECT_FALSE(StringExtension::EqualsFirst("12_a", "1_a"));
}

struct Hearer : Object, MMEventListener<PurchaseEvent>, MMEventListener<MenuVisEvent> {
    Hearer(char name, std::string& heard) : name(name), heard(heard) {}
    void Listen() { EventRegister::MMEventStartListening<PurchaseEvent>(this); }
    void Stop() { EventRegister::MMEventStopListening<PurchaseEvent>(this); }
    void OnMMEvent(const PurchaseEvent&) override {
        heard += name;
        Invoke(std::exchange(once, {}));
    }
    void OnMMEvent(const MenuVisEvent& event) override { heard += Concat(event.type, event.leftShow, event.rightShow); }

    char name;
    std::string& heard;
    Action once;
};

TEST_F(CoreTools, AnEventReachesEachListenerThatIsStillRegisteredOnce) {
    std::string heard;
    const auto trigger = [&] {
        heard.clear();
        PurchaseEvent::Trigger("takeout");
        return heard;
    };
    Hearer a('a', heard), b('b', heard), c('c', heard);
    auto d = std::make_unique<Hearer>('d', heard);
    for (Hearer* hearer : {&a, &b, &a, &c})
        hearer->Listen();
    EXPECT_EQ(trigger(), "abc");

    a.once = [&] {
        a.Stop();
        d->Listen();
    };
    EXPECT_EQ(trigger(), "abcd");
    c.once = [&] {
        PurchaseEvent::Trigger("from within");
        b.Stop();
        b.Listen();
    };
    EXPECT_EQ(trigger(), "bcbcdd");
    d->Stop();
    d->Listen();
    c.Stop();
    c.Listen();
    b.once = [&] { c.Stop(); };
    EXPECT_EQ(trigger(), "bd");
    b.once = [] { throw std::runtime_error("a clumsy listener"); };
    ExpectError("a clumsy listener");
    EXPECT_EQ(trigger(), "bd");
    d.reset();
    EXPECT_EQ(trigger(), "b");

    EventRegister::MMEventStartListening<MenuVisEvent>(&b);
    MenuVisEvent::LeftVisiable(true);
    EXPECT_EQ(heard, "b1truefalse");
}

TEST_F(CoreTools, TheTwoKindsOfTutorialFlagAnswerOppositeQuestions) {
    EXPECT_TRUE(SystemDefine::HasTutorial(21));
    EXPECT_FALSE(SystemDefine::CompletedMuseumTutorial(7));
    SystemDefine::WriteTutorial(21);
    SystemDefine::WriteMuseumTutorial(7);
    Restart();
    EXPECT_TRUE(KeyValueUtils::HasKey("newBigMap") && KeyValueUtils::HasKey("PetTutorial"));
    EXPECT_FALSE(SystemDefine::HasTutorial(21));
    EXPECT_TRUE(SystemDefine::CompletedMuseumTutorial(7));
    SystemDefine::ResetTutorial(21);
    EXPECT_TRUE(SystemDefine::HasTutorial(21));
    for (const int unused : {-1, 6, 22})
        EXPECT_FALSE(SystemDefine::HasTutorial(unused));
    for (const int unused : {0, 5, 14}) {
        SystemDefine::WriteMuseumTutorial(unused);
        EXPECT_FALSE(SystemDefine::CompletedMuseumTutorial(unused));
    }
}

TEST_F(CoreTools, TheCanvasFitsEachShapeOfScreen) {
    const struct {
        Vec2 pixels, canvas;
        float scale, zoom;
    } screens[] = {
        {{1080, 1920}, {1080, 1920}, 1, 0},
        {{540, 1200}, {1080, 2400}, 0.625f, 0},
        {{1260, 1920}, {1260, 1920}, 7 / 6.f, 0.1f},
        {{2880, 3840}, {1440, 1920}, 8 / 3.f, 0.2f},
    };
    for (const auto& [pixels, canvas, scale, zoom] : screens) {
        Screen::I().pixelSize = pixels;
        EXPECT_EQ(Vec2(SystemDefine::RealWidth(), SystemDefine::RealHeight()), canvas);
        EXPECT_FLOAT_EQ(SystemDefine::GetRealScale(), scale);
        EXPECT_FLOAT_EQ(SystemDefine::CalculateZoomValue(pixels.x / pixels.y), zoom);
    }
}

TEST_F(CoreTools, TheLogSwitchSilencesAllButErrors) {
    std::vector<std::string> lines;
    const Object listening;
    Log::Listen(listening, [&](const LogEntry& entry) { lines.push_back(entry.text); });
    Debuger::LogC("seven", 7);
    Debuger::LogC("two", 2, "red");
    Debuger::I().EnableLog = false;
    Debuger::Log("plain");
    Debuger::LogWarning("warning");
    ExpectError("error 1");
    Debuger::LogError("error ", 1);
    EXPECT_EQ(Join(lines, "|"), "<color=#00FF1D>VexelLog1:seven</color>|<color=red>VexelLog2:two</color>|error 1");
}

struct Pooled : ZuSingleton<Pooled> {};

TEST_F(CoreTools, APoolKeepsOneMoreThanItsBoundAndHandsOutTheOldestFirst) {
    Templates::I().Register<Pooled>("Pooled");
    Pooled& model = Pooled::I();
    EXPECT_EQ(&Pooled::I(), &model);
    ObjPools<Pooled> pool(model.GetNode(), 2);
    std::vector<Ref<Pooled>> items;
    for (int i = 0; i < 4; ++i)
        items.emplace_back(pool.PopOne());
    for (const Ref<Pooled>& item : items)
        pool.PushOne(*item);
    items[0]->GetNode().Destroy();
    Frames();
    EXPECT_FALSE(items[3]);
    EXPECT_EQ(&pool.PopOne(), items[1].Get());
    pool.ClearAll();
    Frames();
    EXPECT_TRUE(items[1] && !items[2]);
}

TEST_F(CoreTools, TheBannerAndTheNotchTakeTheirRoom) {
    host.On(ConnectionRetain::GetBannerHeight, R"({"return": 100.0})");
    Screen::I().pixelSize = {540, 960};
    EXPECT_EQ(PlatformUtils::GetBannerHeight(true), 100);
    EXPECT_EQ(PlatformUtils::GetBannerHeight(false), 200);
    KeyValueUtils::SetFlag(SystemDefine::HasTakeoutAD);
    EXPECT_EQ(PlatformUtils::GetBannerHeight(true), 0);

    Screen::I().notchPixels = {5, 40, 5, 20};
    ShareRectI offset;
    PlatformUtils::GetNotchScreenOffset(offset);
    EXPECT_EQ(Concat(offset.Left, ' ', offset.Top, ' ', offset.Right, ' ', offset.Bottom), "0 40 0 20");
}

TEST_F(CoreTools, FirebaseEventsGoToTheHost) {
    FirebaseTapper::FirebaseReport(FirebaseTapper::FindHide_5);
    FirebaseTapper::SendTakeoutADBtnTapper({.result = 1, .button = 2});
    ExpectError("exactly one value for b");
    FirebaseTapper::FirebaseReport("short", std::vector<std::string>{"a", "b"}, {"1"});
    const auto sent = host.Received(SystemDefine::FireBaseTapper);
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].text, R"({"event":"hidden_05","data":null})");
    EXPECT_EQ(sent[1].text, R"({"event":"app_adfree","data":{"result":"1","button":"2"}})");
}

} // namespace
} // namespace vistrel
