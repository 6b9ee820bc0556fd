/*
 * Keeps the values in a map in memory, filled once from a single file and written back as one
 * whole object. Setters and deletions change the map and note in due the earliest time for a
 * write. HandOver compares that time with the clock and passes the map to SaveStore; the
 * destructor passes on what still waits.
 */
#include "engine/data/Preferences.h"

#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"

namespace vistrel {

template class Single<Preferences>;
namespace {

constexpr double secondsBetweenCounts = 30;

} // namespace

std::string Preferences::Path() {
    return Folders::I().data + "/preferences.json";
}

Preferences::Preferences() : path(Path()) {
    const Json saved = SaveStore::I().Read(path, &Json::IsObject).value_or(Json());
    values.insert(saved.Entries().begin(), saved.Entries().end());
}

Preferences::~Preferences() {
    if (due)
        Write();
}

const Json& Preferences::Get(std::string_view key) const {
    // Static because a reference to it is returned, which must outlive the call.
    static const Json none;
    const auto found = values.find(key);
    return found == values.end() ? none : found->second;
}

bool Preferences::Has(std::string_view key) const {
    return values.contains(key);
}

int Preferences::GetInt(std::string_view key, int fallback) const {
    const Json& value = Get(key);
    return value.IsInteger() ? value.AsInt(fallback) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const Json& value = Get(key);
    // The counterpart of GetInt: integers are refused here and reals there. SetFloat with 2 still
    // reads back after a restart, since reals are written with a fraction.
    return value.IsInteger() ? fallback : value.AsFloat(fallback);
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
    return Get(key).AsString(fallback);
}

void Preferences::Set(std::string_view key, Json value, double dueTime) {
    if (Get(key) == value)
        return;
    values.insert_or_assign(std::string(key), std::move(value));
    // The earliest time wins. A counter set at 100 is due at 130, and setting it again at 110 does
    // not move that to 140.
    due = std::min(due.value_or(dueTime), dueTime);
}

void Preferences::SetInt(std::string_view key, int value) {
    Set(key, value);
}
void Preferences::SetCounter(std::string_view key, int value) {
    Set(key, value, Time::UnscaledNow() + secondsBetweenCounts);
}
void Preferences::SetFloat(std::string_view key, float value) {
    Set(key, value);
}
void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(key, value);
}

void Preferences::Delete(std::string_view key) {
    if (values.erase(std::string(key)) > 0)
        due = atOnce;
}

void Preferences::DeleteByPrefix(std::string_view prefix) {
    if (std::erase_if(values, [&](const auto& entry) { return entry.first.starts_with(prefix); }) > 0)
        due = atOnce;
}

void Preferences::DeleteAll() {
    values.clear();
    // A change still waiting would otherwise bring the file back at the next HandOver.
    due.reset();
    SaveStore::I().Erase(path);
}

void Preferences::Save() {
    // Needs its name: an unnamed batch would end on this line, before Hurry.
    const SaveStore::Batch batch;
    SaveStore::I().Hurry();
}

void Preferences::HandOver() {
    if (due && Time::UnscaledNow() >= *due)
        Write();
}

void Preferences::Write() {
    due.reset();
    SaveStore::I().Write(path, Json::Object({values.begin(), values.end()}));
}

} // namespace vistrel
