#include "engine/data/SaveStore.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"

#include <filesystem>

namespace vistrel {
namespace {

constexpr double retrySeconds = 3;

// One file has one name, however its path was put together.
std::string KeyOf(const std::string& path) {
    return std::filesystem::path(path).lexically_normal();
}

} // namespace

SaveStore::Batch::Batch() {
    ++I().openBatches;
}

SaveStore::Batch::~Batch() {
    if (Preferences::Exists())
        Preferences::I().HandOver();
    if (--I().openBatches == 0)
        I().EndBatch();
}

SaveStore::SaveStore()
    : journal(KeyOf(Folders::I().data + "/saves.journal")), unsaved(saves::Unfinished(journal)),
      hasNews(!unsaved.empty()) {}

SaveStore::~SaveStore() {
    Flush();
}

std::optional<Json> SaveStore::Read(const std::string& path, const saves::ShapeTest& isUsable) {
    const std::string key = KeyOf(path);
    for (const saves::Changes* held : {&unsaved, &standIns})
        if (const auto found = held->find(key); found != held->end())
            return found->second ? std::optional(*found->second) : std::nullopt;

    saves::Reading reading = saves::Read(key, isUsable);
    if (!reading.problem.empty()) {
        Note(Trouble::Kind::NotRead, key, Concat(key, ": cannot be read, and is left alone: ", reading.problem));
        standIns[key] = reading.json ? std::make_shared<Json>(*reading.json) : nullptr;
    }
    return std::move(reading.json);
}

void SaveStore::Write(const std::string& path, Json json) {
    Put(path, std::make_shared<Json>(std::move(json)));
}

void SaveStore::Erase(const std::string& path) {
    Put(path, nullptr);
}

void SaveStore::Put(const std::string& path, std::shared_ptr<const Json> json) {
    const std::string key = KeyOf(path);
    if (isClosed)
        return WarnOnce(key, "is not written after a logout");
    if (standIns.contains(key))
        WarnOnce(key, "could not be read, so its changes end with this run");
    (standIns.contains(key) ? standIns : unsaved)[key] = std::move(json);
    hasNews = true;
    if (openBatches == 0)
        Flush();
}

void SaveStore::EndBatch() {
    const bool waits = std::exchange(isHurried, false) || waitsForDisk;
    if (writing.valid() && !waits && writing.wait_for(std::chrono::seconds(0)) == std::future_status::timeout)
        return;
    FinishWriting();
    if (!hasNews && !(retryTime && Time::UnscaledNow() >= *retryTime))
        return;
    if (waits)
        Flush();
    else
        StartWriting(std::launch::async | std::launch::deferred);
}

bool SaveStore::Flush() {
    FinishWriting();
    StartWriting(std::launch::deferred);
    FinishWriting();
    return unsaved.empty();
}

void SaveStore::StartWriting(std::launch where) {
    hasNews = false;
    if (unsaved.empty())
        return;
    beingWritten = unsaved;
    writing = std::async(where, [this] { return saves::Write(beingWritten, journal); });
}

void SaveStore::FinishWriting() {
    if (!writing.valid())
        return;
    const saves::Writing result = writing.get();
    const saves::Changes written = std::exchange(beingWritten, {});
    if (!result.failure.empty())
        Note(Trouble::Kind::NothingIsWritten, "", result.failure);
    for (const auto& [path, reason] : result.refused)
        Note(Trouble::Kind::NotWritten, path, reason);
    if (result.failure.empty())
        for (const auto& [path, json] : written)
            if (!result.refused.contains(path) && unsaved.at(path) == json)
                unsaved.erase(path);
    if (result.failure.empty() && result.refused.empty())
        retryTime.reset();
    else
        retryTime = Time::UnscaledNow() + retrySeconds;
}

void SaveStore::Note(Trouble::Kind kind, const std::string& file, const std::string& reason) {
    if (!noted.emplace(kind, file).second)
        return;
    Log::Error(reason);
    const auto same = std::ranges::find(troubles, kind, &Trouble::kind);
    (same == troubles.end() ? troubles.emplace_back(kind) : *same).files.push_back(file);
}

void SaveStore::WarnOnce(const std::string& file, std::string_view reason) {
    if (warned.insert(file).second)
        Log::Warning(file, ": ", reason);
}

void SaveStore::Abandon() {
    FinishWriting();
    unsaved.clear();
    standIns.clear();
    retryTime.reset();
    files::Remove(journal);
}

std::optional<SaveStore::Trouble> SaveStore::TakeTrouble() {
    if (troubles.empty())
        return std::nullopt;
    Trouble first = std::move(troubles.front());
    troubles.erase(troubles.begin());
    return first;
}

} // namespace vistrel
