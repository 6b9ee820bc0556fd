#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

namespace vistrel {

// A few threads for work that would stall a frame, such as decoding a picture.
class Workers : public Single<Workers> {
public:
    Workers();
    ~Workers();

    // Runs `work` on a worker, where it must touch nothing of the scene, then `done` with its result on the main
    // thread, unless the owner has gone. Work that throws is logged and gives a default result.
    template <class Work, class Done> void Run(Owner owner, Work work, Done done) {
        const auto result = std::make_shared<decltype(work())>();
        Start(
            std::move(owner), [result, work = std::move(work)]() mutable { *result = work(); },
            [result, done = std::move(done)]() mutable { done(std::move(*result)); });
    }

    // Blocks until all work has ended. Runs without a window do so before each frame, which makes them repeatable.
    void WaitUntilIdle();

private:
    void Start(Owner owner, Action work, Action done);

    struct Pool;
    std::unique_ptr<Pool> pool;
};

} // namespace vistrel
