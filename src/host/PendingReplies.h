#pragma once

#include "host/Schedulers.h"

#include <mutex>

namespace vistrel {

// Spares: the game itself asks for no reply that comes later.

// The handle of a reply that the host still owes. Dropping it changes nothing; any thread may use it.
class IVexelAgentDisposable {
public:
    virtual ~IVexelAgentDisposable() = default;

    // True once the reply is being handled, or will never be.
    virtual bool Disposed() const = 0;
    // The reply will be ignored. The host is not told.
    virtual void Dispose() = 0;
};

using ReplyHandle = std::shared_ptr<IVexelAgentDisposable>;

// Where nothing is pending.
class NullVexelAgentDisposable final : public IVexelAgentDisposable {
public:
    bool Disposed() const override { return true; }
    void Dispose() override {}
};

// Several pending replies that are given up together.
class DisposableManager {
public:
    void Add(ReplyHandle handle);
    void Remove(const ReplyHandle& handle);
    void Clear();

private:
    std::mutex mutex;
    std::vector<ReplyHandle> disposables;
};

// Tokens with the top bit set: a new call under one replaces the call that still waits.
struct PinToken {
    static constexpr int64_t IncentiveVideoCallback = INT64_MIN + 1;
};

// The calls whose replies the host delivers later, under a token.
class PendingReplies {
public:
    // Runs on the host's thread, while the reply's bytes are valid, and gives the step that hands the reply on.
    using Decoder = std::function<Action(std::optional<ByteSpan> reply)>;

    static ReplyHandle Call(int key, const INativeDataWriter* argument, Owner owner, Decoder decode,
                            IScheduler* scheduler, std::optional<int64_t> fixedToken = {});
};

} // namespace vistrel
