#pragma once

#include "core/base/KeyValueUtils.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"

namespace vistrel {

// A record that is kept as JSON text in the preference store. An unreadable one is set aside, and reads as absent.
template <class T> std::optional<T> LoadRecord(std::string_view key) {
    const std::string text = KeyValueUtils::GetString(key);
    if (text.empty())
        return std::nullopt;
    std::optional<T> record = ParseRecord<T>(text);
    if (!record) {
        Log::Warning("The preference \"", key, "\" is unreadable and has been set aside");
        KeyValueUtils::SetString(Concat(key, "_bad"), text);
        KeyValueUtils::DeleteKey(key);
    }
    return record;
}

template <class T> void SaveRecord(std::string_view key, const T& record) {
    KeyValueUtils::SetString(key, ToJsonText(record));
}

} // namespace vistrel
