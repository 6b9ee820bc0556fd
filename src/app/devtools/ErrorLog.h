#pragma once

#include "engine/base/Log.h"

namespace vistrel {

// Keeps the errors that are logged while it lives.
struct ErrorLog : Object {
    ErrorLog() {
        Log::Listen(this, [this](const LogEntry& entry) {
            if (entry.type != LogType::Info && entry.type != LogType::Warning)
                lines.push_back(entry.text);
        });
    }

    std::vector<std::string> lines;
};

} // namespace vistrel
