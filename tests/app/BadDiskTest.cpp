// The whole game on a disk that fails: nothing that the player has earned or bought may be lost.

#include "app/devtools/GameScript.h"
#include "core/base/PathUtilsEx.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/SaveStore.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/finding/LevelTest.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"
#include "support/FaultyDisk.h"
#include "support/Process.h"

#include <filesystem>

namespace vistrel {
namespace {

using Call = FaultyDisk::Call;

constexpr const char* levelSave = "savedWebLevelInfo_FindObj";
constexpr const char* preferences = "preferences.json";

struct Belongings {
    int stars = 0;
    int passedLevels = 0;
    int magnifiers = 0;
    bool hasNoAds = false;

    bool operator==(const Belongings&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Belongings& b) {
        return out << b.stars << " stars, " << b.passedLevels << " passed, " << b.magnifiers << " magnifiers, "
                   << (b.hasNoAds ? "no ads" : "ads");
    }
};

class BadDisk : public LevelTest {
protected:
    static Belongings Owned() {
        return {ConfigurationManager::I().levelInfos_findObj.StarCount(),
                PlayerDataHelper::GetRecord(PlayerRecord::CompleteTotal), PropsHelper::GetProp_Glass(),
                PurchaseManager::HasTakeOutAd()};
    }

    void Leave() {
        clock = nullptr;
        app.reset();
    }

    void Buy() {
        host.Send(SystemDefine::PurchaseCode, 0, SystemDefine::sku_glass5);
        host.Send(SystemDefine::PurchaseCode, 0, SystemDefine::sku_takeoutad);
        Frames(3);
    }

    // The files as a kill at this moment would leave them.
    std::string CopyOfDisk() {
        const std::string copy = Concat(dataFolder, "/copies/", ++copies);
        for (const std::string& name : files::List(dataFolder, true)) {
            if (name.starts_with("copies/"))
                continue;
            files::MakeFolder(std::filesystem::path(copy + "/" + name).parent_path());
            std::filesystem::copy_file(dataFolder + "/" + name, copy + "/" + name);
        }
        return copy;
    }

    Belongings OwnedIn(const std::string& folder) {
        options.engine.dataFolder = folder;
        Restart();
        ConfigurationManager::I().ReadConfig();
        return Owned();
    }

    // The text of the message box, which is then closed; empty when none comes.
    std::string Notice(float seconds = 3) {
        const auto isShown = [] {
            Windows().HideWindow(WindowID_AcquireItem); // the purchase may have its turn first
            return Windows().HasWindowShown(WindowID_CommonTip);
        };
        if (!RunUntil(isShown, seconds))
            return {};
        const std::string text = TextOf(WaitFor("UICommonTipWindow"));
        Tap("UICommonTipWindow/Confirm");
        WaitUntilGone("UICommonTipWindow");
        return text;
    }

    int copies = 0;
};

enum class Course {
    MendedInPlay,     // fails while the player earns and buys; then works for some seconds, until a kill
    MendedAtTheEnd,   // works again only as the game is left
    DuringOneStart,   // fails for one whole run
    OnceDuringAStart, // fails a single time
    FileGone,
    KilledAtEveryCall,
    SecondGame
};

struct Failure {
    const char* name;
    Course course;
    std::optional<Call> call; // none: every call that changes the disk
    int error = 0;
    const char* file = ""; // any, when empty
    bool withBackup = false;
};

void PrintTo(const Failure& failure, std::ostream* out) {
    *out << failure.name;
}

const Failure failures[] = {
    {"FullDisk", Course::MendedInPlay, Call::Write, ENOSPC},
    {"ReadOnlyDisk", Course::MendedInPlay, {}, EROFS},
    {"FailingFlush", Course::MendedAtTheEnd, Call::Flush, EIO},
    {"FailingRename", Course::MendedAtTheEnd, Call::Rename, EIO},
    {"OneFileRefused", Course::MendedInPlay, Call::Rename, EPERM, "preferences.json.new"},
    {"ForbiddenSave", Course::DuringOneStart, Call::OpenToRead, EACCES, levelSave},
    {"ForbiddenPreferences", Course::DuringOneStart, Call::OpenToRead, EACCES, preferences},
    {"ForbiddenSaveAndBackup", Course::DuringOneStart, Call::OpenToRead, EACCES, levelSave, true},
    {"LastingReadError", Course::DuringOneStart, Call::Read, EIO, levelSave},
    {"OneReadError", Course::OnceDuringAStart, Call::Read, EIO, levelSave},
    {"OneLookUpError", Course::OnceDuringAStart, Call::OpenToRead, EIO, preferences},
    {"MissingSave", Course::FileGone, {}, 0, levelSave},
    {"MissingPreferences", Course::FileGone, {}, 0, preferences},
    {"Kill", Course::KilledAtEveryCall},
    {"SecondGame", Course::SecondGame},
};

class InjectedFailure : public BadDisk, public testing::WithParamInterface<Failure> {
protected:
    void BreakDisk() {
        disk.emplace(dataFolder, [this](Call call, const std::string& path) {
            const bool applies =
                (failure.call ? call == failure.call : FaultyDisk::Changes(call)) &&
                (path.ends_with(failure.file) || (failure.withBackup && path.ends_with(Concat(failure.file, ".bak"))));
            return applies && (++strikes == 1 || failure.course != Course::OnceDuringAStart) ? failure.error : 0;
        });
    }

    Belongings EarnAndBuy() {
        Open(1);
        while (!Saved(1).passLevel)
            FindTargets(*this, 1);
        Buy();
        return Owned();
    }

    void FailInPlay() {
        ExpectError("cannot be written: " + Reason());
        Open(1);
        BreakDisk();
        Buy();
        while (!Saved(1).passLevel)
            FindTargets(*this, 1);
        EXPECT_EQ(Notice(), "") << "it waits for the level's end";
        FindAllTargets(*this);
        EXPECT_TRUE(WaitForOutcome());
        EXPECT_NE(Notice().find("cannot be saved"), std::string::npos) << "\"Next\" does not pass the menu";
        GameCenterController::I().ReturnToMenuWindow();
        Wait(4);
        EXPECT_EQ(Notice(), "") << "the player is told once";
        const Belongings earned = Owned();
        disk.reset();
        if (failure.course == Course::MendedAtTheEnd)
            return ExpectKept(earned, dataFolder);
        Wait(4);
        ExpectKept(earned, CopyOfDisk());
    }

    void FailAtTheStart() {
        const Belongings earned = EarnAndBuy();
        Leave();
        BreakDisk();
        if (failure.course == Course::OnceDuringAStart) {
            StartAgain();
            EXPECT_EQ(Owned(), earned);
            EXPECT_EQ(Notice(), "");
        } else {
            ExpectError("is left alone: " + Reason());
            StartAgain();
            const std::string notice = Notice();
            EXPECT_TRUE(notice.find(failure.file == std::string_view(preferences) ? "Boosters, purchases"
                                                                                  : "Find objects: ") != notice.npos)
                << notice;
            // A write that would do harm, to each file that could not be read.
            if (failure.file != std::string_view(preferences)) {
                Saved(1).starCount = 0;
                ConfigurationManager::I().WriteFindObjInfo();
            }
            if (failure.file != std::string_view(levelSave))
                PropsHelper::SetProp(PropID::Glass, 0);
        }
        Leave();
        disk.reset();
        EXPECT_GT(strikes, 0);
        for (const std::string& name : files::List(dataFolder, true))
            EXPECT_EQ(name.find(".broken"), name.npos) << name;
        ExpectKept(earned, dataFolder);
    }

    void LoseFile() {
        const Belongings earned = EarnAndBuy();
        // A backup is one write behind.
        Saved(1).packageAcquired = true;
        ConfigurationManager::I().WriteFindObjInfo();
        Preferences::I().SetInt("later", 1);
        Leave();
        for (const std::string& name : files::List(dataFolder, true))
            if (name.ends_with(failure.file))
                strikes += std::filesystem::remove(dataFolder + "/" + name);
        EXPECT_EQ(strikes, 1);
        StartAgain();
        ExpectKept(earned, dataFolder);
    }

    // The find that passes a level changes the level's save and the preferences.
    void KillEverywhere() {
        Buy();
        Open(1);
        std::vector<std::string> leftOvers;
        Belongings before;
        disk.emplace(dataFolder, [&](Call call, const std::string&) {
            if (FaultyDisk::Changes(call) && Saved(1).passLevel)
                leftOvers.push_back(CopyOfDisk());
            return 0;
        });
        while (!Saved(1).passLevel) {
            before = Owned();
            FindTargets(*this, 1);
        }
        disk.reset();
        const Belongings after = Owned();
        ASSERT_EQ(after.passedLevels, before.passedLevels + 1);
        ASSERT_GT(after.stars, before.stars);

        int whole = 0;
        for (const std::string& folder : leftOvers) {
            const Belongings found = OwnedIn(folder);
            whole += found == after;
            EXPECT_EQ(found, whole > 0 ? after : before) << folder;
            EXPECT_EQ(OwnedIn(folder), found) << "at the start after that";
        }
        EXPECT_GT(whole, 0);
        EXPECT_LT(whole, std::ssize(leftOvers));
    }

    void StartSecondGame() {
        const auto second = [&] {
            return Process({Folders::I().program + "/vistrel", "--headless", "--data", dataFolder, "--size", "540x960",
                            "--shot", dataFolder + "/shot.png"});
        };
        const Belongings earned = EarnAndBuy();
        EXPECT_EQ(second().Wait(), 1);
        EXPECT_FALSE(files::Exists(dataFolder + "/shot.png"));
        ExpectKept(earned, dataFolder);
    }

    void ExpectKept(const Belongings& earned, const std::string& folder) {
        EXPECT_TRUE(earned.stars > 0 && earned.passedLevels > 0 && earned.magnifiers >= 5 && earned.hasNoAds) << earned;
        EXPECT_EQ(OwnedIn(folder), earned);
    }

    std::string Reason() const { return std::generic_category().message(failure.error); }

    const Failure& failure = GetParam();
    int strikes = 0;
    std::optional<FaultyDisk> disk;
};

TEST_P(InjectedFailure, LosesNoStarBoosterOrPurchase) {
    switch (failure.course) {
    case Course::MendedInPlay:
    case Course::MendedAtTheEnd:
        return FailInPlay();
    case Course::DuringOneStart:
    case Course::OnceDuringAStart:
        return FailAtTheStart();
    case Course::FileGone:
        return LoseFile();
    case Course::KilledAtEveryCall:
        return KillEverywhere();
    case Course::SecondGame:
        return StartSecondGame();
    }
}

INSTANTIATE_TEST_SUITE_P(BadDisk, InjectedFailure, testing::ValuesIn(failures), testing::PrintToStringParamName());

// From each of these results the next level follows without a page in between.
struct Result {
    const char* mode;
    const char* asset;
    std::vector<const char*> gift; // the buttons of what lies over the result at first
};

class ResultOnAFullDisk : public BadDisk, public testing::WithParamInterface<Result> {};

TEST_P(ResultOnAFullDisk, SaysThatNothingIsSaved) {
    const auto& [mode, asset, gift] = GetParam();
    ExpectError("cannot be written: ");
    GameScript script("", {});
    script.Run({"level", mode, asset});
    ASSERT_TRUE(RunUntil(ScriptVocabulary::I().modes.at(mode).isInPlay, 60));
    const FaultyDisk disk(dataFolder, [](Call call, const std::string&) { return call == Call::Write ? ENOSPC : 0; });
    script.Run({"solve"});
    for (const char* button : gift)
        Tap(button);
    EXPECT_NE(Notice(10).find("cannot be saved"), std::string::npos);
}

INSTANTIATE_TEST_SUITE_P(BadDisk, ResultOnAFullDisk,
                         testing::Values(Result{"stories", "01", {"GiftWindow/Free", "GiftWindow/Close"}},
                                         Result{"cases", "18", {"UIPackageWindow/giveupBtn"}}, Result{"ai", "1"},
                                         Result{"race", "1"}),
                         [](const auto& info) { return info.param.mode; });

// One file or folder that stands in the way for good. Everything else must still reach the disk.
struct Obstacle {
    enum Kind { Folder, File, Protected };

    const char* name;
    Kind kind;
    const char* path;
    const char* error;
    const char* notice = ""; // what the message to the player names; none for what they would not miss
};

void PrintTo(const Obstacle& obstacle, std::ostream* out) {
    *out << obstacle.name;
}

const Obstacle obstacles[] = {
    {"AFolderForASave", Obstacle::Folder, "VexelSaved/savedNativeADOnlineParam", "Is a directory"},
    {"AFileForAFolder", Obstacle::File, "Detective", "Not a directory", "Stories: "},
    {"AProtectedFolder", Obstacle::Protected, "Detective/Map/", "Permission denied", "Stories: "},
    {"AFolderForTheJournal", Obstacle::Folder, "saves.journal", "set aside"},
    {"AFolderForTheNextJournal", Obstacle::Folder, "saves.journal.new", "set aside"},
    {"AFolderForTheNextPreferences", Obstacle::Folder, "preferences.json.new", "set aside"},
    {"AFolderForTheNextSave", Obstacle::Folder, "VexelSaved/savedWebLevelInfo_FindObj.new", "set aside"},
};

class LastingObstacle : public BadDisk, public testing::WithParamInterface<Obstacle> {};

TEST_P(LastingObstacle, KeepsNothingElseOffTheDisk) {
    const Obstacle& obstacle = GetParam();
    const std::string path = dataFolder + "/" + obstacle.path;
    ExpectError(obstacle.error);
    Leave();
    std::optional<FaultyDisk> disk;
    if (obstacle.kind == Obstacle::Folder) {
        std::filesystem::remove(path);
        files::MakeFolder(path + "/with something in it");
    } else if (obstacle.kind == Obstacle::File)
        files::Replace(path, "");
    else
        disk.emplace(dataFolder, [&](Call call, const std::string& file) {
            return FaultyDisk::Changes(call) && file.starts_with(path) ? EACCES : 0;
        });
    StartAgain();

    SaveStore::I().Write(dataFolder + "/Detective/Map/detective_1", Json::Array{1});
    SaveStore::I().Write(PathUtilsEx::SavedDir() + "NativeADOnlineParam", Json::Array{1});
    Open(1);
    while (!Saved(1).passLevel)
        FindTargets(*this, 1);
    Buy();
    GameCenterController::I().ReturnToMenuWindow();
    const std::string notice = Notice();
    EXPECT_TRUE(*obstacle.notice ? notice.find(obstacle.notice) != notice.npos : notice.empty()) << notice;
    SaveStore::I().Write(dataFolder + "/Detective/Map/detective_2", Json::Array{1});
    EXPECT_EQ(Notice(), "") << "the player is told once of each mode";
    const Belongings earned = Owned();
    EXPECT_TRUE(earned.stars > 0 && earned.hasNoAds) << earned;
    EXPECT_EQ(OwnedIn(CopyOfDisk()), earned);
}

INSTANTIATE_TEST_SUITE_P(BadDisk, LastingObstacle, testing::ValuesIn(obstacles), testing::PrintToStringParamName());

TEST_F(BadDisk, UntouchedPlaySparesTheDiskAndStillCountsItsTime) {
    Open(1);
    int writes = 0;
    std::optional<FaultyDisk> disk;
    disk.emplace(dataFolder, [&](Call call, const std::string& path) {
        writes += call == Call::Rename && path.ends_with("preferences.json.new");
        return 0;
    });
    Wait(120);
    disk.reset();
    EXPECT_GE(writes, 1);
    EXPECT_LE(writes, 4);

    const auto played = [] { return BaseGameWindow::GetGameDuration(GameType::FindObj, 0, 1); };
    const int seconds = played();
    EXPECT_GE(seconds, 100);
    StartAgain();
    EXPECT_EQ(played(), seconds);
}

struct Keys {
    int count = 3;
};
template <class F> void Describe(F& f, Keys& r) {
    f("count", r.count);
}

TEST_F(BadDisk, ALogoutLeavesNoSaveOfAnyModeEvenWhenItIsCutShort) {
    const std::string path = dataFolder + "/Mode/keys";
    SaveFile::Claim(dataFolder + "/Mode/");
    vistrel::Saved<Keys> keys(path);
    for (keys->count = 0; keys->count < 2; ++keys->count)
        keys.Write();
    EXPECT_EQ(vistrel::Saved<Keys>(path)->count, 1);
    Buy();
    const std::string cutShort = CopyOfDisk();
    files::Replace(cutShort + "/saves.erasing", "");

    ConfigurationManager::I().DeleteAllSavedInfo();
    keys.Write();
    Buy();
    Wait(2);
    Leave();
    for (const std::string& name : files::List(dataFolder, true))
        EXPECT_TRUE(name.starts_with("copies/") || name.starts_with("desk-account")) << name;

    options.engine.dataFolder = cutShort;
    Restart();
    SaveFile::Claim(cutShort + "/Mode/");
    StartGame(*this);
    EXPECT_FALSE(Owned().hasNoAds);
    EXPECT_TRUE(vistrel::Saved<Keys>(cutShort + "/Mode/keys").IsNew());

    ExpectError("has not been claimed");
    vistrel::Saved<Keys>(cutShort + "/Other/keys");
}

} // namespace
} // namespace vistrel
