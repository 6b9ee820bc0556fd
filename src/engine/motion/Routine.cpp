/*
 * Resumes coroutines frame by frame and ends them with their owner. A RoutineRun keeps a stack of
 * nested handles: awaiting a Routine pushes it, and RunToNextWait resumes the innermost, pops it
 * when done and goes on with the one around it, until an awaitable calls Wait. Start runs a
 * routine up to its first wait and Step wakes it in later frames. A Stop from inside the routine
 * just marks it and leaves the destruction to Resume.
 */
#include "engine/motion/Routine.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"

namespace vistrel {

template class Single<Routines>;

// A started routine, with the routines nested in it and what the innermost one waits for.
struct RoutineRun {
    RoutineRun(Owner owner, Routine routine, Routines::Until until)
        : owner(std::move(owner)), until(until), outermost(std::move(routine)) {
        Enter(outermost->handle);
    }

    void Enter(Routine::Handle handle) {
        handle.promise().run = this;
        nesting.push_back(handle);
    }

    void Wait(double seconds, const std::function<bool()>* newCondition) {
        // Frame times are rounded, and 6 frames must count as 0.1 s.
        constexpr double tolerance = 1e-5;
        waiting = true;
        // The frame that begins the wait neither wakes the routine nor counts towards its seconds.
        wakeFrame = Time::Frame() + 1;
        secondsLeft = seconds - tolerance;
        // Borrowed from the WaitUntil that is being awaited, which must stay in place until the
        // routine is resumed.
        condition = newCondition;
    }

    // One frame on. True when the wait is over.
    bool Wakes() { return Time::Frame() >= wakeFrame && (secondsLeft -= Time::Delta()) <= 0; }

    void Resume() {
        executing = true;
        Guard("a routine", [this] { RunToNextWait(); });
        executing = false;
        if (!waiting || stopped)
            Stop();
    }

    void RunToNextWait() {
        // Cleared first, so that a condition or routine that throws counts as not waiting and
        // Resume ends it.
        waiting = false;
        if (condition && !(*condition)()) {
            waiting = true;
            return;
        }
        while (!waiting && !stopped && !nesting.empty() && owner.IsAlive()) {
            const Routine::Handle innermost = nesting.back();
            innermost.resume();
            if (innermost.done())
                nesting.pop_back();
        }
        // An exception climbs from routine to routine through await_resume; here the outermost one
        // hands it to Guard.
        if (nesting.empty())
            outermost->await_resume();
    }

    void Stop() {
        stopped = true;
        if (!std::exchange(executing, true))
            outermost.reset(); // `executing` stays set: a scope guard in there may call Stop again
    }

    Owner owner;
    const int era = Time::Era();
    double secondsLeft = 0;
    int64_t wakeFrame = 0;
    bool waiting = false;
    bool executing = false;
    bool stopped = false;
    Routines::Until until;
    const std::function<bool()>* condition = nullptr;
    std::vector<Routine::Handle> nesting;
    // Destroying it also destroys the nested routines held in its frame; the handles in nesting
    // own nothing.
    std::optional<Routine> outermost;
};

Routine::~Routine() {
    if (handle)
        handle.destroy();
}

void Routine::await_suspend(Handle outer) const {
    outer.promise().run->Enter(handle);
}

void Routine::await_resume() const {
    if (handle.promise().exception)
        std::rethrow_exception(handle.promise().exception);
}

void Seconds::await_suspend(Routine::Handle handle) const {
    handle.promise().run->Wait(seconds, nullptr);
}

void WaitUntil::await_suspend(Routine::Handle handle) const {
    handle.promise().run->Wait(0, &condition);
}

bool RoutineHandle::IsRunning() const {
    const std::shared_ptr<RoutineRun> live = run.lock();
    return live && !live->stopped && live->owner.IsAlive();
}

void RoutineHandle::Stop() const {
    if (const std::shared_ptr<RoutineRun> live = run.lock())
        live->Stop();
}

Routines::~Routines() {
    StopAll();
}

RoutineHandle Routines::Start(Owner owner, Routine routine, Until until) {
    const auto run = std::make_shared<RoutineRun>(std::move(owner), std::move(routine), until);
    // Listed before it runs, so that a Stop for its owner during the first stretch finds it. The
    // local pointer keeps it alive meanwhile.
    runs.push_back(run);
    run->Resume();
    RoutineHandle handle;
    handle.run = run;
    return handle;
}

void Routines::Stop(const Owner& owner, Until until) {
    // By index, since locals destroyed by Stop may start routines and grow the list. OwnerIsGone
    // is the lower value and stops both kinds, OwnerIsHidden just those started with it.
    for (size_t i = 0; i < runs.size(); ++i)
        if (runs[i]->owner == owner && runs[i]->until >= until)
            runs[i]->Stop();
}

void Routines::Step() {
    for (size_t i = 0; i < runs.size(); ++i) {
        RoutineRun& run = *runs[i];
        Time::Enter(run.era);
        if (!run.owner.IsAlive())
            run.Stop();
        else if (!run.stopped && run.Wakes())
            run.Resume();
    }
    Time::LeaveEra();
    // Removed after the loop, so that the indices hold while routines run.
    std::erase_if(runs, [](const auto& run) { return run->stopped; });
}

void Routines::StopAll() {
    for (size_t i = 0; i < runs.size(); ++i)
        runs[i]->Stop();
    runs.clear();
}

} // namespace vistrel
