// One iteration is a second of play at 100,000 messages each way: the game posts, the desk host answers from its
// thread, and the main thread takes the answers in. The baseline passes as many texts through two locked queues.

#include "Bench.h"
#include "host/DeskLink.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"

#include <mutex>

namespace vistrel {
namespace {

constexpr int key = 7;
constexpr int framesPerSecond = 60;
constexpr int messagesPerFrame = 100'000 / framesPerSecond + 1;
const std::string payload = R"({"event_name": "level_start", "level": 12})";

struct Counter : Object, IMessageCallback {
    void OnMessageReceived(const Message&) override { ++count; }

    int64_t count = 0;
};

void EchoThroughHost(benchmark::State& state) {
    BenchApp app;
    DeskLink::I().AddScript(R"({"on": {"7": {"echo": true}}})", "the benchmark");
    Counter answers;
    MessageFlow::Register(key, &answers, Schedulers::MainNet());

    int64_t sent = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < framesPerSecond; ++frame) {
            for (int i = 0; i < messagesPerFrame; ++i, ++sent)
                VexelAgent::SendMessage(key, i, payload);
            app.Frame();
            if (sent - answers.count > messagesPerFrame)
                return state.SkipWithError("more than a frame's messages are waiting");
        }
    }
}

void EchoThroughQueues(benchmark::State& state) {
    std::mutex mutex;
    std::deque<std::string> queues[2];
    for (auto _ : state) {
        for (int frame = 0; frame < framesPerSecond; ++frame) {
            for (auto& queue : queues) {
                for (int i = 0; i < messagesPerFrame; ++i) {
                    const std::lock_guard lock(mutex);
                    queue.push_back(payload);
                }
                while (!queue.empty()) {
                    const std::lock_guard lock(mutex);
                    benchmark::DoNotOptimize(queue.front().data());
                    queue.pop_front();
                }
            }
        }
    }
}

const Comparison channel({.name = "Channel", .run = EchoThroughHost, .baseline = EchoThroughQueues, .maxMillis = 1000});

} // namespace
} // namespace vistrel
