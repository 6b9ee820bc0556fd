/*
 * Measures reading the configuration tables and saves, writing two large saves, and building and
 * applying a full cloud save. The baselines do the bare minimum on the same data: they parse the
 * same files, or replace a save with its own bytes. Helpers first bring the game's data to its
 * fullest state and write it, and the benchmarks then change or copy that. The plans all go by the
 * wall clock, since waiting for the disk takes no processor time.
 */
#include "Bench.h"
#include "core/base/PathUtilsEx.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/io/Resources.h"
#include "shell/account/cloud/CloudSave.h"

namespace vistrel {
namespace {

// With the museum's outputs, which the game reads only when it needs them.
void ReadEverything() {
    ConfigurationManager::I().ReadConfig();
    benchmark::DoNotOptimize(ConfigurationManager::I().GetWebMuseumBasicOutputConfig(1101, 1));
}

// The start of a player who has been here before. Each round has a store of its own, with nothing read yet.
void ReadConfig(benchmark::State& state) {
    BenchApp app;
    // This first read creates the saves, so that the rounds below find them in place.
    ConfigurationManager::I().ReadConfig();
    for (auto _ : state) {
        state.PauseTiming();
        // Drops the loaded configuration and the cached assets, then runs a frame, all with the
        // timer stopped. Otherwise a round could find its data still in memory.
        ConfigurationManager::I().GetNode().Destroy();
        ResourcesUtils::ClearAssetDic();
        app.Frame();
        state.ResumeTiming();
        ReadEverything();
    }
}

// The first start, which has to flush twenty new saves to the disk.
void ReadConfigFresh(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // Each BenchApp makes a new temporary folder, so every round starts without saves. Making
        // and removing it is not timed.
        auto app = std::make_unique<BenchApp>();
        state.ResumeTiming();
        ReadEverything();
        state.PauseTiming();
        app.reset();
        // The timer has to be running again when the round ends, as the next one begins by pausing
        // it.
        state.ResumeTiming();
    }
}

void ParseTheSameFiles(benchmark::State& state) {
    BenchApp app;
    // Creates the saves that are listed below; the new folder would have none to parse.
    ConfigurationManager::I().ReadConfig();
    const std::string folder = PathUtilsEx::FilesDir();
    for (auto _ : state) {
        for (const char* tables : {"Configs/", "Json/"})
            for (const std::string& table : Resources::I().List(tables))
                benchmark::DoNotOptimize(Json::Parse(*Resources::I().Read(table)));
        for (const std::string& save : files::List(folder))
            benchmark::DoNotOptimize(Json::Parse(*files::Read(Concat(folder, '/', save))));
    }
}

// The largest level save, with every level played through.
ConfigurationManager& PlayAllOfDecode() {
    ConfigurationManager& config = ConfigurationManager::I();
    config.ReadConfig();
    // Both lists get the same fourteen clips in every level, which makes the save long.
    for (const auto& entry : config.levelInfos_decode.infos)
        entry->foundClips = entry->foundClipsCache = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
    config.WriteDecodeInfo();
    return config;
}

void WriteSave(benchmark::State& state) {
    BenchApp app;
    ConfigurationManager& config = PlayAllOfDecode();
    for (auto _ : state) {
        // Changes the data, so that each round has something new to write.
        ++config.levelInfos_decode.unlockLevelCount;
        config.WriteDecodeInfo();
    }
}

void ReplaceBytesOf(const std::string& path, benchmark::State& state) {
    // Read once, before the timing. The file must exist already, which both callers ensure by
    // writing the save before they pass its path.
    const std::string bytes = *files::Read(path);
    for (auto _ : state)
        files::Replace(path, bytes);
}

void ReplaceTheSameBytes(benchmark::State& state) {
    BenchApp app;
    ReplaceBytesOf(PlayAllOfDecode().LevelInfoPath_Decode(), state);
}

// Every floor open, with an exhibit on every stand. Each level-up writes all of it.
ConfigurationManager& FillTheMuseum() {
    ConfigurationManager& config = ConfigurationManager::I();
    config.ReadConfig();
    // Starts from no floors, so that each configured floor is added exactly once, whatever the
    // save held.
    config.webMuseumFloorInfos = {};
    for (const WebMuseumConfig& floor : config.webMuseumConfig)
        config.webMuseumFloorInfos.infos.push_back(config.CreateFloorData(floor, true));
    for (const WebMuseumTableUnlockConfig& row : config.webMuseumTableUnlockConfig) {
        TableInfo& stand = *config.GetStand(row.id);
        stand.unlock = stand.isPlace = true;
        // Every stand shows the same first exhibit. It is the amount of data that matters here,
        // not its variety.
        stand.thingsInfo = config.webMuseumThingsInfos.infos.front();
    }
    config.WriteMuseumFloorInfos();
    return config;
}

void WriteMuseum(benchmark::State& state) {
    BenchApp app;
    ConfigurationManager& config = FillTheMuseum();
    for (auto _ : state) {
        // As in WriteSave, a small change makes every round's contents differ from the last.
        ++config.webMuseumFloorInfos.infos.front().time;
        config.WriteMuseumFloorInfos();
    }
}

void ReplaceTheMuseumsBytes(benchmark::State& state) {
    BenchApp app;
    ReplaceBytesOf(FillTheMuseum().WebMuseumFloorInfosPath(), state);
}

// All that an upload and a download do on the main thread. The first takes a frame for each section.
void BuildAndApplyCloudSave(benchmark::State& state) {
    BenchApp app;
    FillTheMuseum();
    SaveStore::I().waitsForDisk = false;
    for (auto _ : state) {
        // Lives until the end of the round, so building and applying fall into the same batch.
        const SaveStore::Batch frame;
        std::string text;
        // The callback fills the local text by reference, which holds because the loop below does
        // not leave before that has happened.
        Routines::I().Start(Owner::None(),
                            cloud::UpLoadFile({}, [&](const cloud::SaveFile& file) { text = ToJsonText(file); }));
        while (text.empty()) {
            // Steps the routine without letting game time pass. The text of a finished file is
            // never empty, so it also serves as the sign that the routine is done.
            Time::I().Advance(0);
            Routines::I().Step();
        }
        std::string error;
        cloud::DownLoadSaveFile(cloud::ParseSaveFile(text, error).value());
    }
}

// The goal covers the whole round trip, although the building alone is spread over several steps
// of the routine.
const Comparison cloudSave({.name = "A full cloud save, built and applied",
                            .run = BuildAndApplyCloudSave,
                            .baseline = ReplaceTheMuseumsBytes,
                            .maxMillis = 16,
                            .byWallClock = true});
const Comparison reading({.name = "Read tables and saves",
                          .run = ReadConfig,
                          .baseline = ParseTheSameFiles,
                          .maxMillis = 50,
                          .byWallClock = true});
// Shares its baseline with the plan above, so the two rows differ by what creating the saves
// costs.
const Comparison creating({.name = "Read tables, create saves",
                           .run = ReadConfigFresh,
                           .baseline = ParseTheSameFiles,
                           .maxMillis = 50,
                           .byWallClock = true});
const Comparison writing(
    {.name = "Write a save", .run = WriteSave, .baseline = ReplaceTheSameBytes, .maxMillis = 2, .byWallClock = true});
const Comparison writingTheMuseum({.name = "Write a full museum",
                                   .run = WriteMuseum,
                                   .baseline = ReplaceTheMuseumsBytes,
                                   .maxMillis = 2,
                                   .byWallClock = true});

} // namespace
} // namespace vistrel
