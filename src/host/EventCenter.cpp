#include "host/EventCenter.h"

#include "host/MessageFlow.h"
#include "host/NativeRecords.h"

namespace vistrel {
namespace {

constexpr int becameActive = 1;
constexpr int enteredBackground = 2;

} // namespace

void EventCenter::Event::Add(Owner owner, Action handler) {
    const std::lock_guard lock(mutex);
    handlers.emplace_back(std::move(owner), std::move(handler));
}

void EventCenter::Event::Remove(const Owner& owner) {
    const std::lock_guard lock(mutex);
    std::erase_if(handlers, [&](const auto& handler) { return handler.first == owner; });
}

void EventCenter::Event::Call() {
    std::unique_lock lock(mutex);
    const auto snapshot = handlers;
    lock.unlock();
    for (const auto& [owner, handler] : snapshot)
        if (owner.IsAlive())
            handler();
}

EventCenter::EventCenter() {
    MessageFlow::Register(MessageRetain::AppLifeCallback, this);
}

EventCenter::~EventCenter() {
    MessageFlow::UnRegister(MessageRetain::AppLifeCallback);
}

void EventCenter::OnMessageReceived(const Message& msg) {
    if (msg.State == becameActive)
        CallApplicationBecomeActive();
    else if (msg.State == enteredBackground)
        CallApplicationEnterBackground();
}

void EventCenter::OnApplicationFocus(bool hasFocus) {
    OnMessageReceived(Message(MessageRetain::AppLifeCallback, hasFocus ? becameActive : enteredBackground));
}

} // namespace vistrel
