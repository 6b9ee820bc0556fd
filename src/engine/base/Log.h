#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Strings.h"

namespace vistrel {

enum class LogType { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 };

struct LogEntry {
    LogType type;
    std::string text;
    std::string place; // for an exception: the node or callback that was running
};

// The engine's log, open to every thread. The arguments are joined as by Concat. An error means that something is
// broken: a test fails on one that it did not announce.
class Log {
public:
    template <class... T> static void Info(const T&... parts) { Write({LogType::Info, Concat(parts...)}); }
    template <class... T> static void Warning(const T&... parts) { Write({LogType::Warning, Concat(parts...)}); }
    template <class... T> static void Error(const T&... parts) { Write({LogType::Error, Concat(parts...)}); }
    // Logs the exception that is being handled.
    static void CaughtException(std::string_view place);
    static void Write(LogEntry entry);

    // Listeners run on the main thread, and do not hear what they log themselves.
    static void Listen(Owner owner, std::function<void(const LogEntry&)> listener);
    static void StopListening(const Owner& owner);

    // Which entries are printed. Errors always are, unless the console is off.
    enum class Console { Off, Problems, Everything };
    static void SetConsole(Console console);
};

// Runs a step that must not take others down with it. False, and logged, when it threw.
template <class F> bool Guard(std::string_view place, F&& step) {
    try {
        step();
        return true;
    } catch (...) {
        Log::CaughtException(place);
        return false;
    }
}

} // namespace vistrel
