/*
 * Checks how data is turned into text and back, and how it outlives restarts. Records and JSON are
 * tested by themselves; preferences, saves and settings run inside a game, in a data folder whose
 * files the tests damage, remove or block. Restart drops what is in memory, so what is read
 * afterwards came from disk. Errors that a test provokes are announced before the call that logs
 * them.
 */
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Record.h"
#include "engine/data/SaveStore.h"
#include "engine/data/Settings.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

enum class Kind { Plain, Rare = 7 };

// The count starts at 5 rather than 0, so a default that was kept can be told from a value that
// was zeroed.
struct Row {
    int count = 5;
    float share = 0;
    Kind kind = Kind::Plain;
    std::optional<std::string> note;
    std::map<int, std::vector<bool>> flags;
    std::vector<std::shared_ptr<Row>> rows;
};

// One list of fields serves both reading and writing, and its order is the order in the JSON. A
// field missing here would be neither saved nor loaded.
template <class F> void Describe(F& f, Row& r) {
    f("count", r.count);
    f("share", r.share);
    f("kind", r.kind);
    f("note", r.note);
    f("flags", r.flags);
    f("rows", r.rows);
}

using DataTest = GameTest;

TEST(Record, RoundTripsInDeclarationOrder) {
    const std::string text = R"({"count":1,"share":0.1,"kind":7,"note":"é\n\"","flags":{"3":[true]},"rows":[)"
                             R"({"count":5,"share":3.0,"kind":0,"note":null,"flags":{},"rows":[]}]})";
    EXPECT_EQ(ToJsonText(ParseRecord<Row>(text).value()), text);
}

TEST(Record, KeepsDefaultsForWhatItCannotUse) {
    // A value of the wrong type or out of range leaves its field alone: "9" isn't converted, 1e40
    // fits no int and 1e300 no float. The key 4294967297 is 2^32 + 1 and would become 1 if it were
    // cut to 32 bits. Unusable rows are dropped and unknown names ignored.
    for (const char* text : {"{}", R"({"count": null})", R"({"count": "9", "rows": [null, 3], "other": 1})",
                             R"({"count": 1e40, "share": 1e300, "flags": {"x": [], "4294967297": []}, "note": 4})"})
        EXPECT_TRUE(SameRecord(ParseRecord<Row>(text).value(), Row())) << text;
    // Only an object can be a record. The 100,000 open brackets must fail as an ordinary error
    // instead of exhausting the stack.
    for (const std::string& text :
         {std::string("[1]"), std::string("{"), std::string("null"), std::string(100000, '[')})
        EXPECT_FALSE(ParseRecord<Row>(text));
}

TEST(Json, WhatItWritesCanAlwaysBeRead) {
    // The string holds a byte that UTF-8 doesn't allow, an encoded surrogate and a control
    // character, and NaN has no form in JSON; the writer must replace or escape them.
    const Json odd = Json::Array{"a\xFF\xED\xA0\x80\x01", std::nan(""), 1e300};
    EXPECT_TRUE(Json::Parse(odd.Dump(2)));
}

TEST(Strings, FormatsFields) {
    EXPECT_EQ(Format("{1} {0} {{x}}", 1.5, "a"), "a 1.5 {x}");
    // After the comma comes the width: 4 aligns the 7 to the right, -4 to the left.
    EXPECT_EQ(Format("{0:d2}:{1:00}|{2,4}|{2,-4}|", 3, 12, 7), "03:12|   7|7   |");
    EXPECT_EQ(Format("{0:N2} {1:F1} {2:0.##}", -1234567.891, 2, 0.5), "-1,234,567.89 2.0 0.5");
    for (const char* broken : {"{1}", "{x}", "{0", "}"})
        EXPECT_THROW(Format(broken, 1), std::invalid_argument) << broken;
}

TEST_F(DataTest, PreferencesSurviveARestartAndKeepTheirKinds) {
    Preferences::I().SetInt("count", 3);
    Preferences::I().SetFloat("share", 2);
    Preferences::I().SetString("flag", "value");
    Restart();
    EXPECT_EQ(Preferences::I().GetInt("count"), 3);
    EXPECT_EQ(Preferences::I().GetFloat("share"), 2);
    // A value is returned only as the kind it was stored as; the float isn't converted, so the
    // default comes back.
    EXPECT_EQ(Preferences::I().GetInt("share", -1), -1);
    EXPECT_EQ(Preferences::I().GetString("count", "none"), "none");
    Preferences::I().DeleteAll();
    Restart();
    EXPECT_FALSE(Preferences::I().Has("flag"));
}

TEST_F(DataTest, ADamagedSaveIsSetAsideAndItsBackupTakesOver) {
    const std::string path = dataFolder + "/save";
    SaveStore& store = SaveStore::I();
    store.Write(path, Json::Array{1});
    // The second write turns the first value into the backup, which the damaged file then falls
    // back on.
    store.Write(path, Json::Array{2});
    files::Replace(path, "[2");
    ExpectError("set aside as save.broken");
    EXPECT_EQ(store.Read(path), Json(Json::Array{1}));

    files::Replace(path, "");
    // A bare 7 is valid JSON but not accepted as a save, so the backup is set aside too and
    // nothing is left to read.
    files::Replace(path + ".bak", "7");
    ExpectError("set aside as save.bak.broken");
    EXPECT_FALSE(store.Read(path));
    // The empty file must not replace the damaged one that was set aside earlier, which may still
    // hold something worth rescuing.
    EXPECT_EQ(files::Read(path + ".broken"), "[2");
}

TEST_F(DataTest, AMissingSaveTakesItsBackupUnlessTheGameErasedIt) {
    const std::string path = dataFolder + "/save";
    files::Replace(path + ".bak", "[1]");
    EXPECT_EQ(SaveStore::I().Read(path), Json(Json::Array{1}));
    SaveStore::I().Write(path, Json::Array{2});
    // Erasing must also rule out the backup, or the restart would bring the old save back.
    SaveStore::I().Erase(path);
    Restart();
    EXPECT_FALSE(SaveStore::I().Read(path));
}

TEST_F(DataTest, ASaveWhosePlaceIsTakenIsReadAgainAndGoesThereOnceItCan) {
    const std::string path = dataFolder + "/save";
    // A folder that isn't empty can't be replaced by a file, so the write has to keep its data
    // elsewhere until the place is free.
    files::MakeFolder(path + "/with something in it");
    ExpectError("Is a directory");
    SaveStore::I().Write(path, Json::Array{1});
    Restart();
    EXPECT_EQ(SaveStore::I().Read(path), Json(Json::Array{1}));

    std::filesystem::remove_all(path);
    Restart();
    EXPECT_EQ(files::Read(path), "[1]");
}

TEST_F(DataTest, WritingBesideTheFramesKeepsTheLastOfEverySave) {
    SaveStore& store = SaveStore::I();
    // Lets writes finish beside the frames, so the file may lag behind; the read in the loop must
    // still return the newest value.
    store.waitsForDisk = false;
    const std::string path = dataFolder + "/save";
    for (int count = 1; count <= 300; ++count) {
        const SaveStore::Batch batch;
        store.Write(path, Json::Array{count});
        Preferences::I().SetInt("count", count);
        ASSERT_EQ(store.Read(path), Json(Json::Array{count}));
    }
    // The short sleep gives the disk real time on each try. It returns 0 on success, so the
    // comparison decides.
    EXPECT_TRUE(RunUntil([&] { return usleep(1000) == 0 && files::Read(path) == "[300]"; }, 100));
    Restart();
    EXPECT_EQ(Preferences::I().GetInt("count"), 300);
}

TEST_F(DataTest, ThePlayersSettingsOverlayTheShippedOnes) {
    files::Replace(dataFolder + "/settings.json", R"({"group": {"a": 1, "b": 2}})");
    Restart();
    Settings::I().Override("group.b", 3);
    EXPECT_EQ(Settings::I()["group"].Dump(), R"({"a":1,"b":3})");
    // Looking inside a number gives null instead of failing.
    EXPECT_TRUE(Settings::I()["group.a.deeper"].IsNull());
}

} // namespace
} // namespace vistrel
