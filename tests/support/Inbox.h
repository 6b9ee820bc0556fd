#pragma once

#include "engine/base/Strings.h"
#include "host/MessageFlow.h"

namespace vistrel {

// Receives messages as the game's components do, and keeps them.
struct Inbox final : Object, IMessageCallback {
    explicit Inbox(std::initializer_list<int> keys, IScheduler* scheduler = Schedulers::MainFramelet()) {
        for (const int key : keys)
            MessageFlow::Register(key, this, scheduler);
    }

    void OnMessageReceived(const Message& msg) override {
        messages.push_back(msg);
        Invoke(onMessage);
    }

    // What has come since the last call, as "key:state:text" with spaces between.
    std::string Take() {
        std::string all;
        for (const Message& message : std::exchange(messages, {}))
            all += Concat(all.empty() ? "" : " ", message.Key, ':', message.State,
                          message.RawData ? Concat(':', AsText(*message.RawData)) : "");
        return all;
    }

    std::vector<Message> messages;
    Action onMessage;
};

} // namespace vistrel
