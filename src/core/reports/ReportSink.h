#pragma once

#include "engine/data/Json.h"

namespace vistrel {

// The one way from the reports to the host. A report never throws, so that play never depends on one.
class ReportSink {
public:
    static void PostText(int key, int state, std::string_view text);
    // An event of the older format.
    static void PostLegacy(std::string_view event, std::string_view text);
    static void PostLegacy(std::string_view event, std::string_view key, std::string_view value);
    // Texts, numbers and nulls, by name.
    static void PostRecord(int key, const Json::Members& fields);
    static void PostUserProperty(int state, std::string_view key, std::string_view value, std::string_view type);

    // For reports that are sent once: true the first time that a preference key is asked for.
    static bool TakeFirstTime(const std::string& key);
};

} // namespace vistrel
