#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/SpriteManager.h"
#include "engine/data/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "shell/account/profile/DirtyWords.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

using enum DirtyWordsMatchMode;
using ProfileTest = StartedGameTest;

TEST(DirtyWords, MatchesAsItsModeSays) {
    const DirtyWords words({"ab", "abcd", "x", "", "坏话"});
    const struct {
        const char* text;
        const char* shortest;
        const char* longest;
    } cases[] = {{"abcx", "*cx", "*x"}, {"xaby", "x*y", "x*y"}, {"x", "x", "x"},
                 {"a b", "a b", "a b"}, {"AB", "AB", "AB"},     {"说坏话", "说*", "说*"}};
    for (const auto& [text, shortest, longest] : cases) {
        EXPECT_EQ(words.Replace(text, Min), shortest);
        EXPECT_EQ(words.Replace(text, Max), longest);
        EXPECT_EQ(words.Contains(text, Min, false), std::string_view(text) != shortest) << text;
    }
    EXPECT_TRUE(words.Contains("a-* b", Min, true));
    EXPECT_TRUE(words.Contains("....ab", Min, 2, 3));
    EXPECT_FALSE(words.Contains(".....ab", Min, 2, 3));
    EXPECT_FALSE(words.Replace("", Min));
    EXPECT_THROW(words.Check(u"ab", DirtyWordsMatchMode{2}, 0), std::out_of_range);
}

TEST_F(ProfileTest, ANameHasTwoCharactersAndNoListedWord) {
    for (const char* name : {"Al", " Al ", "小明", "s h i t"})
        EXPECT_TRUE(IsAcceptableName(name)) << name;
    for (const char* name : {"", "A", "  A ", "   ", "\u3000明", "oh fuck", "大傻逼", "ein Arschloch", "씨발놈"})
        EXPECT_FALSE(IsAcceptableName(name)) << name;
}

// The filter looks for its words anywhere in a name.
TEST_F(ProfileTest, PeopleOfEveryLanguageCanUseTheirOwnNames) {
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {"English", {"Cockburn", "Hancock", "Dickinson", "Hitchcock", "Cassandra"}},
        {"Chinese", {"王伟", "李娜", "张敏", "刘洋", "欧阳娜娜"}},
        {"Traditional Chinese", {"陳怡君", "林志豪", "黃雅婷", "馬英傑", "歐陽菲菲"}},
        {"Arabic", {"نازية", "طاهرة", "فاطمة", "عبد الله", "Nazih"}},
        {"French", {"Connard", "Éloïse", "Cunégonde", "Ignace", "Benoît"}},
        {"German", {"Wichser", "Fuchs", "Kuntz", "Ignaz", "Jürgen"}},
        {"Hindi", {"Harshita", "Shital", "Akshita", "नाज़िया", "रणदीप"}},
        {"Indonesian", {"Nazirah", "Kurniawati", "Siti Nurhaliza", "Bambang", "Dewi"}},
        {"Italian", {"Ignazio", "Ignazia", "Nazzareno", "Assunta", "Concetta"}},
        {"Japanese", {"Takeshita", "yamashita", "Matsushita", "Kinoshita", "木下"}},
        {"Korean", {"김민준", "이서연", "박지우", "신세경", "조시은"}},
        {"Malay", {"Nazim", "Nazirul", "Fakhrul", "Kuntum", "Norashikin"}},
        {"Polish", {"Ignacy", "Łukasz", "Wojciech", "Małgorzata", "Kuncewicz"}},
        {"Portuguese", {"João", "Conceição", "Assunção", "Nazaré", "Inácio"}},
        {"Russian", {"Slutsky", "Слуцкая", "Сукачёв", "Назир", "Наталья"}},
        {"Spanish", {"Nazario", "Concepción", "Ignacio", "Iñaki", "Jesús"}},
        {"Thai", {"Siriporn", "pornthip", "Supaporn", "ศิริพร", "พรทิพย์"}},
        {"Turkish", {"Nazif", "Nazire", "Nazım", "İbrahim", "Ayşe"}},
        {"Vietnamese", {"Phúc", "Phuc", "Dũng", "Dung", "Bích"}},
    };
    for (const auto& [language, names] : cases)
        for (const char* name : names)
            EXPECT_TRUE(IsAcceptableName(name)) << language << " " << name;
}

TEST_F(ProfileTest, StarsEarnAPictureOnceWhichTheMenuThenShows) {
    ConfigurationManager& config = ConfigurationManager::I();
    const LevelBonusCfg first = config.levelBonusCfg.at(0);
    config.levelInfos_decode.infos.at(0)->starCount = first.maxCount;
    Tap("UIMenuWindow/Personal");
    Wait(1);
    Button& row = *Find("UIPersonal2Window/Rows")->ChildAt(0).Get<Button>();
    Tap(row.GetNode());
    row.Click();
    EXPECT_EQ(std::ranges::count(config.props.unlcokHeads, first.bonusIndex), 1);
    UICenterMasterManager::I().HideWindowDirectly(WindowID_AcquireHead);

    Tap("UIPersonal2Window/HeadButton");
    Tap(Concat("Head_", first.bonusIndex));
    Tap(Concat("Head_", config.levelBonusCfg.at(1).bonusIndex)); // locked
    Tap("UIHeadSettingWindow/confirm");
    EXPECT_EQ(Find("UIMenuWindow/Personal/Head")->Get<Image>()->sprite, SpriteManager::I().GetHead(first.bonusIndex));
    StartAgain();
    EXPECT_EQ(ConfigurationManager::I().props.currentHeadIndex, first.bonusIndex);
}

TEST_F(ProfileTest, ErasingLeavesNoSaveAndEndsTheGame) {
    UICenterMasterManager::I().ShowWindow(WindowID_LogoutIos);
    Tap("UILogoutIosWindow/confirm");
    EXPECT_FALSE(app->engine.IsQuitting()) << "the button waits five seconds";
    Wait(5);
    Find("UILogoutIosWindow/confirm")->Get<Button>()->Click();
    EXPECT_TRUE(app->engine.IsQuitting());
    EXPECT_EQ(host.Count(1017), 1);
    app.reset();
    for (const std::string& name : files::List(dataFolder, true))
        EXPECT_TRUE(name.find("saved") == name.npos && name.find("preferences") == name.npos) << name;
}

} // namespace
} // namespace vistrel
