/*
 * Checks that progress on disk survives fresh starts, changed or broken tables, damaged files, a
 * killed process and a logout. A test boots the store, alters it through Config() or edits the
 * files directly, boots again, and compares either whole snapshots from AllSaves() or short texts.
 * In the texts from Letters(), P is a passed level, o an open one and - a locked one; Names()
 * pairs each level with its stars. Expected errors are announced through ExpectError() before the
 * start or call that logs them.
 */
#include "StoreTest.h"
#include "engine/base/Random.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace vistrel {
namespace {

using Saves = StoreTest;

constexpr const char* findObjTable = "WebFindObjConfig_Android";
constexpr const char* findObjSave = "WebLevelInfo_FindObj";

// Find-hidden and decode tables group their levels by chapter, while others are flat lists. This
// wraps a flat list so that one text can serve both.
std::string OneChapter(const std::string& levels) {
    return Concat(R"([{"chapterID": 1, "levels": )", levels, "}]");
}

// A template because the kinds of progress hold different entry types. The order is part of the
// text, so a moved entry shows up as well.
template <class Info> std::string Names(const LevelInfosOf<Info>& progress) {
    std::vector<std::string> names;
    for (const auto& entry : progress.infos)
        names.push_back(Concat(entry->levelName, ':', entry->starCount));
    return Join(names, " ");
}

TEST_F(Saves, AFreshStartWritesThemAll) {
    Boot();
    std::vector<std::string> names;
    // Backups are skipped, since whether one exists depends on how often a start writes that save.
    for (const auto& [name, text] : AllSaves())
        if (!name.ends_with(".bak"))
            names.push_back(name);
    EXPECT_EQ(
        Join(names, " "),
        "savedChapterInfo_FindHide savedFestivalInfo savedMuseumTaskSaveData savedPVPLibCache savedProps "
        "savedRankInfos savedSaveDataMuseumAppearance "
        "savedWebLevelInfo_BigMap savedWebLevelInfo_Decode savedWebLevelInfo_Different savedWebLevelInfo_FindHide "
        "savedWebLevelInfo_FindObj savedWebLevelInfo_FixGame savedWebLevelInfo_LimitTime "
        "savedWebMuseumFloorInfos savedWebMuseumGroupInfos savedWebMuseumThingsInfos savedWebMuseum_Avatar "
        "savedWebMuseum_Event savedWebMuseum_Profit");
    EXPECT_TRUE(Config().PropsPath().ends_with("/VexelSaved/savedProps"));

    for (const char* save :
         {findObjSave, "WebLevelInfo_Different", "WebLevelInfo_BigMap", "WebLevelInfo_FixGame", "WebLevelInfo_Decode"})
        EXPECT_EQ(Letters(FromJson<LevelInfos>(Saved(save))).find_last_not_of('-'), 0u)
            << save << ": only the first is open";
    EXPECT_TRUE(Letters(FromJson<LevelInfos>(Saved("WebLevelInfo_FindHide"))).starts_with("-----------o--o--o--"));
    EXPECT_TRUE(Letters(FromJson<LevelInfos>(Saved("FestivalInfo"))).starts_with("---------"));

    // The whole text is compared, so renaming or reordering a field of the save fails here even if
    // the store could still read its own new form.
    EXPECT_EQ(Saved("WebLevelInfo_LimitTime").Dump(),
              R"({"version":1,"unlockLevelCount":1,"infos":[{"levelName":"01","unlockLevel":false,"passLevel":false,)"
              R"("starCount":0,"sendAdjust_enter":false,"packageAcquired":false,"foundClipsCache":[],"foundClips":[],)"
              R"("gameType":0,"passLevelTime":-1}]})");
    EXPECT_EQ(Saved("WebLevelInfo_Decode")["infos"].At(0)["unlockTips"].Dump(), R"(["f-1","f-5"])");
    EXPECT_EQ(Saved("ChapterInfo_FindHide").Dump(),
              R"([{"unlock":true},{"unlock":true},{"unlock":true},{"unlock":false},{"unlock":false}])");
    EXPECT_EQ(Saved("PVPLibCache").At(2).Dump(), R"({"libID":3,"libGroups":[]})");
    EXPECT_EQ(Saved("RankInfos")["different"].Items().size(), 40u);
    EXPECT_TRUE(Saved("RankInfos").Dump().ends_with(R"("challenge":null,"pvpchallenge":null})"));

    const std::string name = Saved("Props")["currentName"].AsString();
    // The rest of the name is generated, so only its form is checked: "guest" and six more
    // characters.
    EXPECT_TRUE(name.starts_with("guest") && name.size() == 11) << name;
    // The key is spelled this way in the save itself; correcting it would lose the heads of
    // existing players.
    EXPECT_EQ(Saved("Props")["unlcokHeads"].Dump(), "[0,1,2,3,4,5,6,7,8,9]");
    EXPECT_EQ(Saved("Props").Entries().size(), 30u);
}

TEST_F(Saves, AFreshMuseumHasOneLockedFloor) {
    tables["Json/WebMuseumConfig"] = R"([{"id": 1, "time": 5, "frameNumber": 1, "tableNumber": 1}, {"id": 2}])";
    UseMuseumOption("B");
    Boot();
    // Frame 201 and table 101 differ only in their ids at first, so both share this tail, which
    // also closes their one-element list.
    const std::string stand = R"("floorID":1,"stage":1,"level":1,"unlock":false,"isPlace":false,"thingsInfo":null,)"
                              R"("decoration":false}])";
    const std::pair<const char*, std::string> beginnings[] = {
        {"WebMuseumFloorInfos",
         Concat(R"({"assignedAdmin":[],"infos":[{"id":1,"unlock":false,"showTime":false,"time":5,"frameNumber":1,)",
                R"("tableNumber":1,"admin_ID":0,"frameInfos":[{"id":201,)", stand, R"(,"tableInfos":[{"id":101,)",
                stand, R"(,"decorationPinot":[]}]})")},
        {"WebMuseum_Profit",
         R"({"eventBuff":0.0,"UserProfit":{"TempValue":20.0,"Unit":0},"floorProfitDatas":{},"offlineDT":null})"},
        {"WebMuseum_Avatar",
         R"({"avatarPairs":{},"freeGetDT":null,"adGetCount":0,"allGetCount":0,"adRefreshDT":null,"AdFreshDays":0})"},
        {"WebMuseumThingsInfos", R"({"infos":[{"id":51001,"floorID":0,"tableID":0,"name":"01_painting",)"
                                 R"("name_id":"01_painting","type":0,"isPlace":false,"unlock":false,)"},
        {"WebMuseumGroupInfos", R"({"infos":[]})"},
        {"WebMuseum_Event", R"({"eventTutorial":false,"richTut":false,"thiefTut":false,"EventRate2":0.0,)"},
        {"SaveDataMuseumAppearance", R"({"appearanceData":{}})"},
        {"MuseumTaskSaveData", R"({"currentIndex":0,"infos":[{"id":1,"finished":false,"canComplete":false},)"},
        {"WebMuseum_Pet2_Pet", R"([{"id":1,"unlock":false,"cLevel":0,"cExp":0},)"},
    };
    // Only the beginning is compared, because several of these saves go on with rows that depend
    // on the tables.
    for (const auto& [save, beginning] : beginnings)
        EXPECT_EQ(Saved(save).Dump().substr(0, beginning.size()), beginning);
}

// The snapshot includes the backups, so a second start may not even add or replace one of those.
TEST_F(Saves, ASecondStartChangesNothing) {
    UseMuseumOption("E");
    Boot();
    const Files first = AllSaves();
    Boot();
    EXPECT_EQ(AllSaves(), first);
    EXPECT_TRUE(Config().NewLevelsInfo.empty());
}

// A row finds its entry by the part of the name before the underscore, so 1_new inherits the star
// of 1_old. Find-object and find-hidden compare that part as a number and match 07 with 7; decode
// and fix-game compare it as text, so 07_padded starts at 0 and 7_padded remains behind it.
// Entries without a row are dropped by find-object and kept at the end by the other three.
TEST_F(Saves, StarsSurviveRowsThatAreRenamedAddedAndRemoved) {
    const auto useTable = [&](const std::string& levels) {
        for (const char* name : {findObjTable, "WebFixGameConfig_Android"})
            tables[name] = levels;
        for (const char* name : {"WebFindHideConfig_Android", "WebDecodeConfig_Android"})
            tables[name] = OneChapter(levels);
        Boot();
    };
    useTable(TableOf({"1_old", "2_gone", "7_padded"}));
    // Gives the first three levels 1, 2 and 3 stars, so each entry can be recognised by its count
    // after the rows have changed.
    const auto play = [](auto& progress) {
        for (int i = 0; i < 3; ++i)
            Pass(*progress.infos[i], i + 1);
        progress.Write();
    };
    play(Config().levelInfos_findObj);
    play(Config().levelInfos_findHide);
    play(Config().levelInfos_decode);
    play(Config().levelInfos_fixGame);

    useTable(TableOf({"1_new", "9_added", "07_padded"}));
    EXPECT_EQ(Names(FromJson<LevelInfos>(Saved(findObjSave))), "1_new:1 9_added:0 07_padded:3");
    EXPECT_EQ(Names(Config().levelInfos_findHide), "1_new:1 9_added:0 07_padded:3 2_gone:2");
    EXPECT_EQ(Names(Config().levelInfos_decode), "1_new:1 9_added:0 07_padded:0 2_gone:2 7_padded:3");
    EXPECT_EQ(Names(Config().levelInfos_fixGame), Names(Config().levelInfos_decode));
    EXPECT_EQ(Letters(Config().levelInfos_findObj), "PoP");
    // The added level must be announced exactly once, and below only the kinds whose tables
    // changed may report something new.
    EXPECT_EQ(std::ranges::count(Config().NewLevelsInfo, Config().GetWebLevelInfo_FindObjForName("9")), 1);
    EXPECT_TRUE(Config().HasNewLevel_FindObj && Config().HasNewLevel_FindHide && Config().HasNewLevel_Decode);
    EXPECT_FALSE(Config().HasNewLevel_Different || Config().HasNewLevel_BigMap);
}

// If heads that are no numbers were all read as the same one, a and b would match each other.
// Swapping the rows would then hand the three stars to the wrong level.
TEST_F(Saves, HeadsThatAreNoNumbersStayApart) {
    tables[findObjTable] = TableOf({"a_first", "b_second"});
    Boot();
    Pass(*Config().GetWebLevelInfo_FindObjForName("b"), 3);
    Config().WriteFindObjInfo();
    tables[findObjTable] = TableOf({"b_second", "a_first"});
    Boot();
    EXPECT_EQ(Names(Config().levelInfos_findObj), "b_second:3 a_first:0");
}

// The save lists one level but counts three as open, so the count must also open rows that had no
// entry yet.
TEST_F(Saves, TheSavedCountOpensLevelsByPosition) {
    tables[findObjTable] = TableOf({"1_a", "2_b", "3_c", "4_d"});
    files::Replace(PathOf(findObjSave), R"({"unlockLevelCount": 3, "infos": [{"levelName": "1_a"}]})");
    Boot();
    EXPECT_EQ(Letters(Config().levelInfos_findObj), "ooo-");
}

// 5_a and 05_b both have the number 5, and there is one row for them. The result keeps the three
// stars and clips 1 and 2 of the passed entry, not the single clip of the other.
TEST_F(Saves, DoubledFindHiddenEntriesFoldIntoTheLastOne) {
    tables["WebFindHideConfig_Android"] = OneChapter(TableOf({"5_c"}));
    files::Replace(PathOf("WebLevelInfo_FindHide"), R"({"infos": [
        {"levelName": "5_a", "unlockLevel": true, "passLevel": true, "starCount": 3, "foundClips": [1, 2]},
        {"levelName": "05_b", "foundClips": [9], "gameType": 2}]})");
    Boot();
    EXPECT_EQ(Names(Config().levelInfos_findHide), "5_c:3");
    EXPECT_EQ(Config().levelInfos_findHide.infos[0]->foundClips, (std::vector{1, 2}));
    EXPECT_EQ(Config().levelInfos_findHide.infos[0]->gameType, GameType::FindHide);
}

// Callers keep these pointers. Reading the table again must leave the row at its address, and the
// entry must still be the one that gets saved, or the two stars given through it would be lost.
TEST_F(Saves, WhatWasHandedOutStaysLiveWhenATableIsReadAgain) {
    Boot();
    const NormalLevelConfig* row = Config().GetWebAssetConfig_Decode(1);
    const auto entry = Config().GetWebLevelInfo_DecodeByLevelID(1);
    Config().ReadDecodeConfig();
    EXPECT_EQ(Config().GetWebAssetConfig_Decode(1), row);
    Pass(*entry, 2);
    Config().WriteDecodeInfo();
    Boot();
    EXPECT_EQ(Config().GetDecodeStarCount(), 2);
}

TEST_F(Saves, AMissingOrBrokenTableChangesNoSave) {
    UseMuseumOption("B");
    Boot();
    OpenFloor(1);
    Config().WriteMuseumFloorInfos();
    // Progress is made before the snapshot, because a save that was wrongly reset could otherwise
    // look just like a fresh one.
    Pass(*Config().GetWebLevelInfo_FindObjForName("01"), 3);
    Config().CheckUnlockNextLevel_FindObj(true);
    const Files before = AllSaves();
    for (const char* name :
         {findObjTable, "WebFindHideConfig_Android", "WebDecodeConfig_Android", "WebDifferentConfig_Android",
          "WebFixGameConfig_Android", "BigMapConfig_A", "Festival_HalloweenConfig_Android",
          "Festival_ChristmasConfig_Android", "RandomLibSet", "RankAIRule1", "PassLevelConfig", "Json/WebMuseumConfig",
          "Json/WebMuseumThingsConfig", "Json/MuseumTaskDataConfig", "Json/Pet2_PetConfig"}) {
        ExpectError(ReplaceAll(name, "Json/", ""));
        // No value stands for a missing table, "[{" for one that cannot be parsed. Assigning
        // `tables` anew undoes the previous round, so one table at a time is bad.
        for (const auto& text : {std::optional<std::string>(), std::optional<std::string>("[{")}) {
            tables = {{name, text}};
            Boot();
            EXPECT_EQ(AllSaves(), before) << name;
            EXPECT_EQ(Config().GetFindObjThreeStarPassedQuantity(), 1) << name;
            EXPECT_EQ(Config().GetMaxUnlockFloorID(), 1) << name;
        }
    }
}

TEST_F(Saves, ATableOfTheWrongRowsChangesNoSave) {
    Boot();
    Pass(*Config().GetWebLevelInfo_FindObjForName("01"), 3);
    Config().CheckUnlockNextLevel_FindObj(true);
    const Files before = AllSaves();
    // This is valid JSON, unlike the broken text above, but the first row lacks the asset name and
    // the second is not an object.
    tables[findObjTable] = R"([{"id": 1, "asset": "01_study"}, 2])";
    Boot();
    EXPECT_EQ(AllSaves(), before);
}

TEST_F(Saves, DamagedOnesAreSetAsideAndTheGameStarts) {
    ExpectError("set aside");
    UseMuseumOption("E");
    Boot();
    Files sound = AllSaves();
    // Without backups the store has nothing to fall back on and must set the file aside and begin
    // afresh.
    std::erase_if(sound, [](const auto& file) { return file.first.ends_with(".bak"); });
    // In turn: cut in half, empty, not JSON at all, and valid JSON of the wrong kind, a list where
    // an object belongs or the reverse.
    const std::function<std::string(const std::string&)> damages[] = {
        [](const std::string& text) { return text.substr(0, text.size() / 2); }, [](const std::string&) { return ""; },
        [](const std::string&) { return "\xff\xfe junk"; },
        [](const std::string& text) { return text.starts_with('[') ? "{}" : "[]"; }};
    for (const auto& damage : damages) {
        // Clears the files set aside in the previous round, which could otherwise satisfy the
        // checks below.
        files::Remove(PathUtilsEx::FilesDir());
        for (const auto& [name, text] : sound)
            files::Replace(Concat(PathUtilsEx::FilesDir(), '/', name), damage(text));
        Boot();
        Files after = AllSaves();
        // The damaged text is kept under .broken, and the new save equals the first one. That
        // includes the generated guest name in savedProps, so it must come out the same at each
        // start here.
        for (const auto& [name, text] : sound) {
            EXPECT_EQ(after.at(name + ".broken"), damage(text));
            EXPECT_EQ(after[name], text);
        }
    }
}

TEST_F(Saves, AnUnreadableOneFallsBackOnItsBackup) {
    ExpectError("cannot be read");
    Boot();
    Pass(*Config().GetWebLevelInfo_FindObjForName("01"), 3);
    Config().WriteFindObjInfo();
    // This saves a second time, so the backup is the file that already holds the pass. After a
    // single write it would still be the state before it.
    Config().CheckUnlockNextLevel_FindObj(true);
    // A folder in place of the file makes the path exist but impossible to read, which differs
    // from a save that is simply missing.
    files::Remove(PathOf(findObjSave));
    files::MakeFolder(PathOf(findObjSave));
    Boot();
    EXPECT_EQ(Letters(Config().levelInfos_findObj), "Po" + std::string(Config().findObjConfig.size() - 2, '-'));
}

// Runs in a child process: saves one more find after another, and reports each once its write has returned.
[[noreturn]] void FindUntilKilled(LevelStore& store, int reports) {
    std::vector<int>& finds = store.levelInfos_findObj.infos[0]->foundClips;
    for (;;) {
        // Each find adds one element, so the length of the saved list tells how many writes got
        // through.
        finds.push_back(static_cast<int>(finds.size()));
        store.WriteFindObjInfo();
        // Reporting after the write means that a reported find must be on disk. _exit ends the
        // child without running the exit handlers and flushing the buffers it copied from the test
        // process.
        if (write(reports, "+", 1) != 1)
            _exit(1);
    }
}

TEST_F(Saves, AProcessKilledAtAnyMomentLosesNoFind) {
    Boot();
    size_t finished = 0;
    while (finished < 500) {
        int reports[2];
        ASSERT_EQ(pipe(reports), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0)
            FindUntilKilled(Config(), reports[1]);
        // The parent must give up its own writing end, or the reads below would never see the end
        // of the pipe once the child is dead.
        close(reports[1]);
        char report = 0;
        // Waiting for 20 more reports guarantees progress in each round, so 500 finds take at most
        // 25 rounds.
        const size_t killAfter = finished + 20;
        while (finished < killAfter && read(reports[0], &report, 1) == 1)
            ++finished;
        // A random delay of up to 10 ms lets the kill land at different points of a write.
        usleep(Random::Range(0, 10'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        ASSERT_EQ(finished, killAfter);
        // Reports sent between the last read and the kill are still in the pipe and belong to the
        // finished finds.
        while (read(reports[0], &report, 1) == 1)
            ++finished;
        close(reports[0]);

        Config().levelInfos_findObj.Read();
        ASSERT_EQ(Config().levelInfos_findObj.infos.size(), Config().findObjConfig.size());
        const size_t saved = Config().levelInfos_findObj.infos[0]->foundClips.size();
        // The child may die after its write but before its report. With 23 reports the file may
        // thus hold 23 or 24 finds; fewer means a lost one.
        ASSERT_TRUE(saved == finished || saved == finished + 1) << saved << " saved of " << finished;
        // The next child is forked from the store just read, so counting goes on from what the
        // file holds, including an unreported find.
        finished = saved;
    }
    Boot();
    EXPECT_EQ(Config().levelInfos_findObj.infos[0]->foundClips.size(), finished);
}

TEST_F(Saves, NoneIsWrittenBeforeItWasRead) {
    Boot();
    const Files before = AllSaves();
    // Restarts without reading anything. A write at this point would replace good saves with empty
    // state, so each of the four must be refused with its own error.
    Restart();
    ExpectError("props was null");
    ExpectError("levelInfos_findObj was null");
    ExpectError("FixGameData was null");
    ExpectError("博物馆 was null");
    Config().WriteMuseumFloorInfos();
    Config().WriteProps();
    Config().WriteFindObjInfo();
    Config().WriteFixGameInfo();
    EXPECT_EQ(AllSaves(), before);
}

TEST_F(Saves, ALogoutErasesThemAllAndNothingWritesThemBack) {
    Boot();
    Config().ChangeHead(3);
    // One map lies directly in the folder and one in a subfolder; the logout removes only the
    // first.
    files::Replace(PathUtilsEx::MapDir() + "/1", "map");
    files::Replace(PathUtilsEx::MapDir() + "/kept/2", "map");
    Config().DeleteAllSavedInfo();
    // These calls would normally save. After the logout they must not bring any file back, or the
    // erased player would return at the next start.
    Config().ChangeHead(4);
    Config().WriteMuseumTaskSaveInfo();
    Config().UnlockAllADLevelInfo();
    Config().ChangeAudioInfo(true, true, true);
    EXPECT_EQ(AllSaves(), Files());
    EXPECT_EQ(files::List(PathUtilsEx::MapDir(), true), std::vector<std::string>{"kept/2"});
    Boot();
    EXPECT_EQ(Config().props.currentHeadIndex, 0);
}

TEST_F(Saves, ThePlayersChoicesAndReportsAreRemembered) {
    Boot();
    EXPECT_TRUE(Config().ChangeHead(5));
    EXPECT_TRUE(Config().UmengAdjust_GameTime("hour"));
    EXPECT_TRUE(Config().NeedAdjustPvpLevel(2));
    // Asking is what records the sublevel: the first answer is no, and the same question after the
    // restart gets a yes.
    EXPECT_FALSE(Config().HasSublevelCache(7));
    Config().ChangeAudioInfo(true, false, false);
    // Only the number in front has to match, so 02_other marks level 02. ClassicPuzzle goes to the
    // festival levels, and an unknown kind marks nothing, not even the existing level 01.
    Config().WritePacakgeAcquired("FindObj", "02_other");
    Config().WritePacakgeAcquired("ClassicPuzzle", "CP1_other");
    Config().WritePacakgeAcquired("Nonsense", "01_study");
    Boot();
    EXPECT_FALSE(Config().ChangeHead(5));
    EXPECT_FALSE(Config().UmengAdjust_GameTime("hour"));
    EXPECT_FALSE(Config().NeedAdjustPvpLevel(2));
    EXPECT_TRUE(Config().HasSublevelCache(7));
    EXPECT_TRUE(SameRecord(Config().audioInfo, {true, false, false}));
    EXPECT_TRUE(Config().GetWebLevelInfo_FindObjForName("02")->packageAcquired);
    EXPECT_TRUE(Config().GetWebLevelInfo_FestivalForName("CP1")->packageAcquired);
    EXPECT_FALSE(Config().GetWebLevelInfo_FindObjForName("01")->packageAcquired);
    EXPECT_FALSE(Config().GetWebLevelInfo_DecodeForName("02")->packageAcquired);
}

TEST_F(Saves, AbsurdNumbersAreBroughtIntoRangeAndWrongKindsAreLogged) {
    for (const char* number : {"2147483647", "-2147483648"}) {
        for (const char* save : {"WebLevelInfo_FindObj", "WebLevelInfo_FindHide", "WebLevelInfo_Decode"})
            files::Replace(PathOf(save), Format(R"({{"unlockLevelCount": {0}, "infos": [
                {{"levelName": "01", "starCount": {0}, "passLevel": true, "unlockLevel": true}},
                {{"levelName": "02", "starCount": {0}, "passLevel": "yes"}}]}})",
                                                number));
        files::Replace(PathOf("Props"), Format(R"({{"pvpStarCount": {0}}})", number));
        std::string warnings;
        // Declared after `warnings`, so it is destroyed before the string that the callback writes
        // to.
        const Object listening;
        Log::Listen(listening, [&](const LogEntry& entry) { warnings += entry.text; });
        Boot();
        // Stars are limited to 0 to 3 per level: two levels with the largest number give 6, with
        // the smallest 0. The total below also includes the huge PVP count and must not wrap
        // around to a negative number.
        EXPECT_EQ(Config().levelInfos_findObj.StarCount(), number[0] == '-' ? 0 : 6);
        EXPECT_GE(Config().GetStarCount(), 0);
        EXPECT_NE(warnings.find(R"(infos.1.passLevel: cannot use "yes")"), warnings.npos);
    }
}

// The null name is replaced while the other fields are kept. Nothing is written between the two
// starts, so the first one has to save the new name itself.
TEST_F(Saves, ANamelessPlayerGetsAGuestNameForGood) {
    files::Replace(PathOf("Props"), R"({"currentName": null, "pvpStarCount": 4})");
    Boot();
    const std::string name = Config().props.currentName;
    EXPECT_TRUE(name.starts_with("guest"));
    Boot();
    EXPECT_EQ(Config().props.currentName, name);
    EXPECT_EQ(Config().props.pvpStarCount, 4);
}

} // namespace
} // namespace vistrel
