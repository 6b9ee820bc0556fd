/*
 * Asks the host for the letters of the configured experiments, stores them and answers lookups.
 * Initialize sets up the steps, the cells and the deadline before it posts the keys; the answer
 * comes back through OnMessageReceived. An answer in time is stored and followed by the cells'
 * steps, which read the dependent tables again. A late one is stored too, but the letters in force
 * are pinned in optionsOfThisRun until the program ends.
 */
#include "core/reports/ABTestManager.h"

#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/config/RuleTables.h"
#include "core/reports/ReportSink.h"
#include "engine/base/Time.h"
#include "engine/data/Record.h"
#include "engine/data/Settings.h"
#include "engine/io/Resources.h"
#include "host/MessageFlow.h"

namespace vistrel {

namespace {

constexpr std::string_view tablePath = "Configs/ABTests";
constexpr std::string_view defaultOption = "A";
// The menu waits a little longer than this.
constexpr double answerSeconds = 3;

// The tables that depend on a letter are read again when it has arrived.
constexpr std::pair<std::string_view, void (*)()> tableSteps[] = {
    {"ReadPassLevelConfig", [] { RuleTables::I().ReadPassLevelConfig(); }},
    {"ReadFindHideConfig", [] { LevelStore::I().ReadFindHideConfig(); }},
    {"ReadDecodeConfig", [] { LevelStore::I().ReadDecodeConfig(); }},
    {"ReadFestivalChapterConfig", [] { LevelStore::I().ReadFestivalChapterConfig(true); }},
    {"ReadBigMapConfig",
     [] {
         LevelStore::I().ReadBigMapConfig();
         LevelStore::I().ReadBigMapInfo();
         LevelStore::I().CheckUnlockNextLevel_BigMap(true);
     }},
    {"ReadMuseumConfig", [] { MuseumStore::I().ReadMuseumConfig(); }},
    {"ReadOrCreateMuseumInfo", [] { MuseumStore::I().ReadOrCreateMuseumInfo(); }},
    {"ReadMuseumTaskConfig", [] { MuseumStore::I().ReadMuseumTaskConfig(); }},
    {"ReadAndWriteMuseumTaskSaveInfo", [] { MuseumStore::I().ReadAndWriteMuseumTaskSaveInfo(); }},
};

std::string SaveKey(std::string_view key) {
    return Concat("ABTestOption_", key);
}

// Exactly one capital: "B" passes, while "b", "AB" and empty text do not.
bool IsLetter(std::string_view text) {
    return text.size() == 1 && text[0] >= 'A' && text[0] <= 'Z';
}

} // namespace

void ABTestManager::Initialize() {
    if (!IsEnabled())
        return;
    for (const auto& [name, step] : tableSteps)
        SetConfirmStep(std::string(name), this, step);
    // Runs before HasTest is asked, and the deadline is set before the keys go out, because the
    // handler judges an answer by both.
    ReadCells();
    received = false;
    answerDeadline = Time::Now() + answerSeconds;
    MessageFlow::Register(SystemDefine::AbTest, this, Schedulers::MainFramelet());
    if (!HasTest())
        return;

    Json keys;
    for (const Cell& cell : cells)
        keys.Push(cell.key);
    ReportSink::PostText(SystemDefine::AbTest, 0, keys.Dump());
}

void ABTestManager::ReadCells() {
    FromJson(Json::ParseOrLog(Resources::I().Read(tablePath).value_or("[]"), tablePath), cells);
    std::erase_if(cells, [](const Cell& cell) { return cell.key.empty(); });
}

// The first valid source wins: the developer's override, the letter pinned for this run, the
// stored letter, then "A". The pinned one must come before the stored one, which may already hold
// the letter for the next start.
std::string ABTestManager::GetOption(std::string_view key) {
    if (std::string forced = Settings::I()["abTests.override"][key].AsString(); IsLetter(forced))
        return forced;
    if (const auto known = optionsOfThisRun.find(key); known != optionsOfThisRun.end())
        return known->second;
    const std::string stored = KeyValueUtils::GetString(SaveKey(key));
    return IsLetter(stored) ? stored : std::string(defaultOption);
}

std::string ABTestManager::GetCurrentTestOption() {
    return HasTest() ? GetOption(cells.back().key) : std::string(defaultOption);
}

// A step offered under a name already taken replaces the earlier one.
void ABTestManager::SetConfirmStep(std::string name, Owner owner, Action step) {
    confirmSteps[std::move(name)] = WhileAlive(std::move(owner), std::move(step));
}

void ABTestManager::OnMessageReceived(const Message& msg) {
    const std::optional<Json> assignment = Json::Parse(HostText(msg));
    if (!assignment || !assignment->IsObject())
        return Debuger::LogWarning("The host's assignment of experiments is unreadable");

    // Worked out before received is set, since only a first answer can be in time. With Initialize
    // at second 10, an answer at 12.5 is in time and one at 13.5 is late.
    const bool inTime = HasTest() && !received && Time::Now() <= answerDeadline;
    received = true;
    for (const auto& [key, letter] : assignment->Entries())
        Store(key, letter.AsString(), inTime);
    // Runs after the loop has stored every letter, so a step that reads several experiments sees
    // them all. Each cell's steps run, even if the answer left that cell out.
    if (inTime)
        for (const Cell& cell : cells)
            Confirm(cell);
    MessageFlow::SendMessage(SystemDefine::SdkxInitOver, 0);
}

void ABTestManager::Store(const std::string& key, const std::string& letter, bool holdsAtOnce) {
    if (!IsLetter(letter))
        return Debuger::LogWarning("The experiment ", key, " was assigned something that is no letter");
    // Must precede the write below, as GetOption reads the stored letter. If B is stored and C
    // comes late, B is pinned and C saved; a further late D changes only what is saved, because
    // emplace keeps the first entry.
    if (!holdsAtOnce)
        optionsOfThisRun.emplace(key, GetOption(key));
    KeyValueUtils::SetString(SaveKey(key), letter);
}

void ABTestManager::Confirm(const Cell& cell) {
    for (const std::string& name : cell.confirm)
        if (const auto step = confirmSteps.find(name); step != confirmSteps.end())
            Guard(name, step->second);
        else
            Log::Error(tablePath, ": there is no step \"", name, "\"");
}

} // namespace vistrel
