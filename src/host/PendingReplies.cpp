#include "host/PendingReplies.h"

#include "engine/base/Log.h"
#include "host/HostDoor.h"
#include "host/InternalVexelContext.h"
#include "host/NativeBridge.h"

#include <algorithm>
#include <atomic>
#include <map>

namespace vistrel {
namespace {

class CallbackDisposable final : public IVexelAgentDisposable {
public:
    explicit CallbackDisposable(int64_t token) : token(token) {}

    bool Disposed() const override { return disposed; }
    void Dispose() override;

    const int64_t token;
    std::atomic<bool> disposed = false;
};

struct PendingReply {
    std::shared_ptr<CallbackDisposable> handle;
    Owner owner;
    PendingReplies::Decoder decode;
    IScheduler* scheduler;
};

// The pending replies by token. While it exists, the host has its way back.
class ConnectionProxy : public Single<ConnectionProxy> {
public:
    ConnectionProxy() {
        Schedulers::MainNet(); // made first, so that the schedulers outlive the entries that point at them
        door.Open(*this);
        NativeBridge::I().SetConnectionCallback(&MessageCallbackProxy);
    }
    ~ConnectionProxy() {
        if (NativeBridge::Exists() && NativeBridge::I().SetConnectionCallback.Exists())
            NativeBridge::I().SetConnectionCallback(nullptr);
        door.Close();
        for (const auto& [token, reply] : byToken)
            reply.handle->disposed = true;
    }

    void Add(PendingReply reply) {
        const int64_t token = reply.handle->token;
        Take(token);
        const std::lock_guard lock(mutex);
        byToken.emplace(token, std::move(reply));
    }

    std::optional<PendingReply> Take(int64_t token) {
        const std::lock_guard lock(mutex);
        auto entry = byToken.extract(token);
        if (!entry)
            return std::nullopt;
        entry.mapped().handle->disposed = true;
        return std::move(entry.mapped());
    }

private:
    // An exception must not travel into the host.
    static void MessageCallbackProxy(int32_t, int64_t token, const void* data, int32_t size) {
        door.Enter([&](ConnectionProxy& proxy) {
            Guard("a host reply", [&] {
                if (const std::optional<PendingReply> reply = proxy.Take(token))
                    Run(*reply, static_cast<const uint8_t*>(data), std::max(size, 0));
            });
        });
    }

    static void Run(const PendingReply& reply, const uint8_t* data, size_t size) {
        Action step = WhileAlive(reply.owner, reply.decode(data ? std::optional(ByteSpan(data, size)) : std::nullopt));
        if (!reply.scheduler || reply.scheduler->EqSchedulerThread())
            step();
        else
            reply.scheduler->IntoQueue(std::move(step));
    }

    static inline HostDoor<ConnectionProxy> door;

    std::mutex mutex;
    std::map<int64_t, PendingReply> byToken;
};

void CallbackDisposable::Dispose() {
    if (!disposed.exchange(true))
        ConnectionProxy::I().Take(token);
}

} // namespace

ReplyHandle PendingReplies::Call(int key, const INativeDataWriter* argument, Owner owner, Decoder decode,
                                 IScheduler* scheduler, std::optional<int64_t> fixedToken) {
    const NativeBridge::Argument passed(argument);
    const auto handle = std::make_shared<CallbackDisposable>(fixedToken ? *fixedToken : InternalVexelContext::NewID());
    // The entry comes first, because the host may reply during the call.
    ConnectionProxy::I().Add({handle, std::move(owner), std::move(decode), scheduler});
    NativeBridge::I().CallNativeCallBack(key, handle->token, passed.Data(), passed.Size());
    return handle;
}

void DisposableManager::Add(ReplyHandle handle) {
    const std::lock_guard lock(mutex);
    if (handle && std::ranges::count(disposables, handle) == 0)
        disposables.push_back(std::move(handle));
}

void DisposableManager::Remove(const ReplyHandle& handle) {
    const std::lock_guard lock(mutex);
    std::erase(disposables, handle);
}

void DisposableManager::Clear() {
    const std::lock_guard lock(mutex);
    for (const ReplyHandle& handle : std::exchange(disposables, {}))
        if (!handle->Disposed())
            handle->Dispose();
}

} // namespace vistrel
