#include "engine/base/MainThread.h"

#include "engine/base/Log.h"

#include <mutex>
#include <thread>
#include <vector>

namespace vistrel {
namespace {

const std::thread::id mainThread = std::this_thread::get_id();
std::mutex mutex;
std::vector<Action> posted;

std::vector<Action> TakePosted() {
    const std::scoped_lock lock(mutex);
    return std::exchange(posted, {});
}

} // namespace

bool MainThread::IsCurrent() {
    return std::this_thread::get_id() == mainThread;
}

void MainThread::Post(Action work) {
    const std::scoped_lock lock(mutex);
    posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
    for (const Action& work : TakePosted())
        Guard("posted work", work);
}

void MainThread::DropPosted() {
    TakePosted();
}

} // namespace vistrel
