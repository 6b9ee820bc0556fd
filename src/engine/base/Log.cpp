#include "engine/base/Log.h"

#include "engine/base/MainThread.h"
#include "engine/base/Signal.h"

#include <atomic>
#include <cstdio>

namespace vistrel {
namespace {

Signal<const LogEntry&> listeners;
bool tellingListeners = false;
std::atomic<Log::Console> consoleLevel = Log::Console::Problems;

void Print(const LogEntry& entry) {
    const bool isProblem = entry.type != LogType::Info;
    if (consoleLevel < (isProblem ? Log::Console::Problems : Log::Console::Everything))
        return;
    const char* label = !isProblem ? "" : entry.type == LogType::Warning ? "warning: " : "error: ";
    const std::string place = entry.place.empty() ? "" : " (in " + entry.place + ")";
    std::fprintf(stderr, "%s%s%s\n", label, entry.text.c_str(), place.c_str());
}

void TellListeners(const LogEntry& entry) {
    if (std::exchange(tellingListeners, true))
        return;
    listeners.Emit(entry);
    tellingListeners = false;
}

} // namespace

void Log::CaughtException(std::string_view place) {
    try {
        throw;
    } catch (const std::exception& exception) {
        Write({LogType::Exception, exception.what(), std::string(place)});
    } catch (...) {
        Write({LogType::Exception, "unknown exception", std::string(place)});
    }
}

void Log::Write(LogEntry entry) {
    Print(entry);
    if (MainThread::IsCurrent())
        TellListeners(entry);
    else
        MainThread::Post([entry = std::move(entry)] { TellListeners(entry); });
}

void Log::Listen(Owner owner, std::function<void(const LogEntry&)> listener) {
    listeners.Add(std::move(owner), std::move(listener));
}

void Log::StopListening(const Owner& owner) {
    listeners.Remove(owner);
}

void Log::SetConsole(Console console) {
    consoleLevel = console;
}

} // namespace vistrel
