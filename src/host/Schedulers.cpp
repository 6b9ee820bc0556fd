#include "host/Schedulers.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/scene/Scene.h"

#include <deque>
#include <mutex>

namespace vistrel {
namespace {

// Hands everything to the engine's posted work.
class VexelSchedulerNet final : public IScheduler {
public:
    bool EqSchedulerThread() const override { return MainThread::IsCurrent(); }

    void IntoMessageQueue(MessageReceiver receiver, Message message) override {
        if (receiver.callback)
            IntoQueue([receiver = std::move(receiver), message = std::move(message)] { receiver.Deliver(message); });
    }

    void IntoQueue(Action task) override {
        if (task)
            MainThread::Post(std::move(task));
    }
};

// Holds messages until a frame has room for them.
class FrameQueue final : public IScheduler {
public:
    bool EqSchedulerThread() const override { return MainThread::IsCurrent(); }

    void IntoMessageQueue(MessageReceiver receiver, Message message) override {
        const std::lock_guard lock(mutex);
        waiting.push_back({std::move(receiver), std::move(message)});
    }

    void IntoQueue(Action) override { throw std::logic_error("UnSupported, Please use Schedulers.MainNet."); }

    // A message whose receiver has gone still takes its place in the frame.
    void DeliverSome() {
        for (int i = 0; i < Schedulers::messagesPerFrame; ++i)
            if (const std::optional<Delivery> next = Take())
                Guard("a host message", [&] { next->receiver.Deliver(next->message); });
    }

private:
    struct Delivery {
        MessageReceiver receiver;
        Message message;
    };

    std::optional<Delivery> Take() {
        const std::lock_guard lock(mutex);
        if (waiting.empty())
            return std::nullopt;
        Delivery next = std::move(waiting.front());
        waiting.pop_front();
        return next;
    }

    std::mutex mutex;
    std::deque<Delivery> waiting;
};

// Steps the queue. The queue itself stays outside the scene, so that the host's threads never touch a node.
class VexelSchedulerBehaviour final : public Component {
public:
    explicit VexelSchedulerBehaviour(FrameQueue& queue) : queue(queue) {}

    void Update() override {
        Time::LeaveEra(); // what a message sets in motion would else stand still with all that is older than a window
        queue.DeliverSome();
    }

private:
    FrameQueue& queue;
};

struct SchedulerState : Single<SchedulerState> {
    VexelSchedulerNet net;
    FrameQueue framelet;
    Ref<VexelSchedulerBehaviour> behaviour;
};

} // namespace

IScheduler* Schedulers::MainNet() {
    return &SchedulerState::I().net;
}

IScheduler* Schedulers::MainFramelet() {
    SchedulerState& state = SchedulerState::I();
    if (!state.behaviour)
        state.behaviour = Scene::Root().AddChild("MessageFlowScheduler").Add<VexelSchedulerBehaviour>(state.framelet);
    return &state.framelet;
}

} // namespace vistrel
