#include "host/InternalVexelContext.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "host/NativeBridge.h"

#include <atomic>

namespace vistrel {
namespace {

struct Tokens : Single<Tokens> {
    std::atomic<int64_t> last = 1;
};

} // namespace

void InternalVexelContext::Install() {
    try {
        NativeBridge::I().VexelStarted();
    } catch (const std::exception& error) {
        Log::Warning(error.what());
    }
}

int64_t InternalVexelContext::NewID() {
    return ++Tokens::I().last;
}

// Spares: nothing in the game calls these.
bool InternalVexelContext::IsVexelThread() {
    return MainThread::IsCurrent();
}

void InternalDebug::Log(std::string_view message) {
    vistrel::Log::Info("VexelAgent-> ", message);
}

} // namespace vistrel
