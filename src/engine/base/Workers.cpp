/*
 * Runs jobs on three threads and sends their endings to the main thread. Start queues the work
 * with its ending, and Serve takes the oldest job, runs it without the lock and posts the ending.
 * One mutex guards the queue and the count of unfinished jobs, and one condition reports changes
 * to both.
 */
#include "engine/base/Workers.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace vistrel {

struct Workers::Pool {
    static constexpr int threadCount = 3;

    struct Job {
        Action work;
        Action done;
    };

    void Serve(std::stop_token stop) {
        std::unique_lock lock(mutex);
        while (changed.wait(lock, stop, [&] { return !jobs.empty(); }) && !stop.stop_requested()) {
            Job job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            Guard("a worker", job.work);
            // The whole job goes back, so that what it captured is also released on the main thread.
            MainThread::Post([job = std::move(job)] { job.done(); });
            lock.lock();
            // Counted down after the post, so that once WaitUntilIdle returns, the endings are
            // already with the main thread.
            --unfinished;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable_any changed;
    std::deque<Job> jobs;
    int unfinished = 0;
    // Declared last and so destroyed first: each thread is asked to stop and joined while the
    // mutex and queue it uses still exist. Jobs not yet begun are dropped.
    std::vector<std::jthread> threads;
};

Workers::Workers() : pool(std::make_unique<Pool>()) {
    for (int i = 0; i < Pool::threadCount; ++i)
        pool->threads.emplace_back([served = pool.get()](std::stop_token stop) { served->Serve(stop); });
}

Workers::~Workers() = default;

void Workers::Start(Owner owner, Action work, Action done) {
    const std::scoped_lock lock(pool->mutex);
    pool->jobs.push_back({std::move(work), WhileAlive(std::move(owner), std::move(done))});
    ++pool->unfinished;
    pool->changed.notify_all();
}

void Workers::WaitUntilIdle() {
    std::unique_lock lock(pool->mutex);
    pool->changed.wait(lock, [&] { return pool->unfinished == 0; });
}

} // namespace vistrel
