#include "modes/maps/shell/MainThreadActionQueue.h"

#include <mutex>
#include <queue>

namespace vistrel::maps {
namespace {

// Like the engine's own queue, it must be there whichever thread posts first.
std::recursive_mutex mutex;
std::queue<Action> s_ActionQueue;

} // namespace

void MainThreadActionQueue::Process() {
    const std::scoped_lock lock(mutex);
    while (!s_ActionQueue.empty()) {
        const Action action = std::move(s_ActionQueue.front());
        s_ActionQueue.pop();
        Invoke(action);
    }
}

// Spares: nothing in the game calls these.
void MainThreadActionQueue::Add(Action action) {
    const std::scoped_lock lock(mutex);
    s_ActionQueue.push(std::move(action));
}

} // namespace vistrel::maps
