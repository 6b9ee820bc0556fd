#pragma once

// Finds the game's reports in the host's traffic.

#include "support/TestHost.h"

namespace vistrel {

// How many lines from the game have that text anywhere in their payload.
inline int CountMentions(const TestHost& host, std::string_view part) {
    return std::ranges::count_if(host.Traffic(), [&](const HostTraffic& line) {
        const std::string payload = line.text + line.data.Dump() + std::string(line.bytes.begin(), line.bytes.end());
        return line.kind != "send" && payload.find(part) != std::string::npos;
    });
}

// The reports with that "event_name", oldest first.
inline std::vector<Json> ReportsNamed(const TestHost& host, std::string_view event) {
    std::vector<Json> reports;
    for (const HostTraffic& line : host.Traffic())
        if (line.data["event_name"].AsString() == event)
            reports.push_back(line.data);
    return reports;
}

} // namespace vistrel
