/*
 * Hands each call to the one Preferences instance of the engine and keeps no state of its own.
 * Callers therefore include only the light header and stay independent of the engine's.
 */
#include "core/base/KeyValueUtils.h"

#include "engine/data/Preferences.h"

namespace vistrel {

bool KeyValueUtils::HasKey(std::string_view key) {
    return Preferences::I().Has(key);
}

void KeyValueUtils::SetString(std::string_view key, std::string_view value) {
    Preferences::I().SetString(key, value);
}

// The text comes back as a string of its own, so the caller may keep it while the key is written
// again.
std::string KeyValueUtils::GetString(std::string_view key, std::string_view fallback) {
    return Preferences::I().GetString(key, fallback);
}

void KeyValueUtils::SetInt(std::string_view key, int value) {
    Preferences::I().SetInt(key, value);
}

// Kept apart from SetInt down to the store, which has a separate call for it; merging the two here
// would hide the difference from the store.
void KeyValueUtils::SetCounter(std::string_view key, int value) {
    Preferences::I().SetCounter(key, value);
}

int KeyValueUtils::GetInt(std::string_view key, int fallback) {
    return Preferences::I().GetInt(key, fallback);
}

void KeyValueUtils::SetFloat(std::string_view key, float value) {
    Preferences::I().SetFloat(key, value);
}

float KeyValueUtils::GetFloat(std::string_view key, float fallback) {
    return Preferences::I().GetFloat(key, fallback);
}

void KeyValueUtils::DeleteKey(std::string_view key) {
    Preferences::I().Delete(key);
}

void KeyValueUtils::Save() {
    Preferences::I().Save();
}

// Spares: nothing in the game calls these.
void KeyValueUtils::DeleteAll() {
    Preferences::I().DeleteAll();
}

} // namespace vistrel
