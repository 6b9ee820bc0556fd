#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <cstdint>
#include <optional>

namespace vistrel {

// Real time, as well as it can be known when the player may set the device's date.
//
// It runs on the steady clock, which nobody can set, and is saved together with that clock's reading, so it also runs
// on between two starts of the game. Only after the device has been restarted is the device's date believed, and never
// one that lies before the saved time. The network's time replaces all of that, backwards too.
class TrustedClock : public Single<TrustedClock>, public Object {
public:
    // Blocks, on a worker. Milliseconds since 1970, or 0 for no answer.
    using NetworkQuery = std::function<int64_t()>;

    TrustedClock();

    int64_t UtcMillis() const;
    // After a restart of the device, until the network has answered, or has been asked twice in vain. What cannot be
    // undone waits for that.
    bool IsGuess() const { return isGuess && networkQuery && failedQueries < 2; }
    // Asks until there is an answer. Being offline is normal, and nothing waits for it.
    void FollowNetwork(NetworkQuery query);
    // For scripts: that much time has passed.
    void Skip(int64_t millis) { Set(UtcMillis() + millis); }
    // Now and then: saves the time, and asks the network again, when either is due.
    void Update();

private:
    int64_t RecoverTime();
    void Set(int64_t utcMillis);
    void Save();
    void AskNetwork();
    void OnNetworkAnswer(int64_t utcMillis, double askedAt);

    int64_t offsetMillis = 0; // from the steady clock
    bool isGuess = false;
    NetworkQuery networkQuery;
    int failedQueries = 0;
    // In steady seconds.
    double nextSave = 0;
    std::optional<double> nextQuery;
};

} // namespace vistrel
