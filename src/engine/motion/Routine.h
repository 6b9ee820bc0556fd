#pragma once

// Routines are coroutines that the engine resumes once a frame:
//
//     Routine Lamp::Blink() {
//         while (true) {
//             co_await Seconds{0.5f};
//             Toggle();
//         }
//     }
//
// They can wait for Seconds, NextFrame, WaitUntil, a Tween, a RoutineHandle, or another Routine, which then runs inside
// them. Write them as functions with parameters by value, never as lambdas: a lambda's captures die before it does.

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <coroutine>
#include <exception>
#include <vector>

namespace vistrel {

struct RoutineRun;

class [[nodiscard]] Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { exception = std::current_exception(); }

        RoutineRun* run = nullptr;
        std::exception_ptr exception;
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    ~Routine();

    bool await_ready() const { return false; }
    void await_suspend(Handle outer) const;
    void await_resume() const;

private:
    friend class Routines;
    friend struct RoutineRun;
    explicit Routine(Handle handle) : handle(handle) {}

    Handle handle;
};

// Of game time.
struct Seconds {
    double seconds;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) const;
    void await_resume() const {}
};

struct NextFrame : Seconds {
    NextFrame() : Seconds{0} {}
};

// Asks once a frame, and does not wait at all when the condition already holds.
class WaitUntil {
public:
    explicit WaitUntil(std::function<bool()> condition) : condition(std::move(condition)) {}

    bool await_ready() const { return condition(); }
    void await_suspend(Routine::Handle handle) const;
    void await_resume() const {}

private:
    std::function<bool()> condition;
};

// Names a started routine. Dropping the handle does not stop it.
class RoutineHandle {
public:
    bool IsRunning() const;
    // Its locals are destroyed at once, or, when it stops itself, at its next wait.
    void Stop() const;

    WaitUntil operator co_await() const {
        return WaitUntil([this] { return !IsRunning(); });
    }

private:
    friend class Routines;
    std::weak_ptr<RoutineRun> run;
};

// Runs all routines. Components use their own StartRoutine.
class Routines : public Single<Routines> {
public:
    ~Routines();

    enum class Until { OwnerIsGone, OwnerIsHidden };
    // Runs at once up to its first wait. An exception ends it and is logged.
    RoutineHandle Start(Owner owner, Routine routine, Until until = Until::OwnerIsGone);
    void Stop(const Owner& owner, Until until = Until::OwnerIsGone);

    // For the engine.
    void Step();
    void StopAll();

private:
    std::vector<std::shared_ptr<RoutineRun>> runs;
};
extern template class Single<Routines>;

} // namespace vistrel
