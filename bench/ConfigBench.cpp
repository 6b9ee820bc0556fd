#include "Bench.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/PathUtilsEx.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

// The start of a player who has been here before. Each round has a store of its own, with nothing read yet.
void ReadConfig(benchmark::State& state) {
    BenchApp app;
    ConfigurationManager::I().ReadConfig();
    for (auto _ : state) {
        state.PauseTiming();
        ConfigurationManager::I().GetNode().Destroy();
        ResourcesUtils::ClearAssetDic();
        app.Frame();
        state.ResumeTiming();
        ConfigurationManager::I().ReadConfig();
    }
}

// The first start, which has to flush a dozen new saves to the disk.
void ReadConfigFresh(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto app = std::make_unique<BenchApp>();
        state.ResumeTiming();
        ConfigurationManager::I().ReadConfig();
        state.PauseTiming();
        app.reset();
        state.ResumeTiming();
    }
}

void ParseTheSameFiles(benchmark::State& state) {
    BenchApp app;
    ConfigurationManager::I().ReadConfig();
    const std::string folder = PathUtilsEx::FilesDir();
    for (auto _ : state) {
        for (const std::string& table : Resources::I().List("Configs/"))
            benchmark::DoNotOptimize(Json::Parse(*Resources::I().Read(table)));
        for (const std::string& save : files::List(folder))
            benchmark::DoNotOptimize(Json::Parse(*files::Read(Concat(folder, '/', save))));
    }
}

// The largest save, with every level played through.
ConfigurationManager& PlayAllOfDecode() {
    ConfigurationManager& config = ConfigurationManager::I();
    config.ReadConfig();
    for (const auto& entry : config.levelInfos_decode.infos)
        entry->foundClips = entry->foundClipsCache = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
    config.WriteDecodeInfo();
    return config;
}

void WriteSave(benchmark::State& state) {
    BenchApp app;
    ConfigurationManager& config = PlayAllOfDecode();
    for (auto _ : state) {
        ++config.levelInfos_decode.unlockLevelCount;
        config.WriteDecodeInfo();
    }
}

void ReplaceTheSameBytes(benchmark::State& state) {
    BenchApp app;
    const std::string path = PlayAllOfDecode().LevelInfoPath_Decode();
    const std::string bytes = *files::Read(path);
    for (auto _ : state)
        files::Replace(path, bytes);
}

const Comparison reading({.name = "Read tables and saves",
                          .run = ReadConfig,
                          .baseline = ParseTheSameFiles,
                          .maxMillis = 50,
                          .byWallClock = true});
const Comparison creating({.name = "Read tables, create saves",
                           .run = ReadConfigFresh,
                           .baseline = ParseTheSameFiles,
                           .maxMillis = 50,
                           .byWallClock = true});
const Comparison writing(
    {.name = "Write a save", .run = WriteSave, .baseline = ReplaceTheSameBytes, .maxMillis = 2, .byWallClock = true});

} // namespace
} // namespace vistrel
