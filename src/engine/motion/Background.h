#pragma once

#include "engine/base/Workers.h"
#include "engine/motion/Routine.h"

#include <optional>

namespace vistrel {

// Work on a worker that a routine can wait for:
//
//     Background decoding([bytes] { return Pixels::Decode(bytes); });
//     co_await decoding;
//     Show(decoding.Result());
//
// It starts at once, and its result is there in a later frame. The work may outlive the routine: capture by value.
template <class T> class Background {
public:
    template <class Work> explicit Background(Work work) {
        Workers::I().Run(Owner::None(), std::move(work), [kept = result](T value) { kept->emplace(std::move(value)); });
    }

    WaitUntil operator co_await() const {
        return WaitUntil([this] { return result->has_value(); });
    }

    T& Result() const { return result->value(); }

private:
    std::shared_ptr<std::optional<T>> result = std::make_shared<std::optional<T>>();
};

template <class Work> Background(Work) -> Background<std::invoke_result_t<Work>>;

} // namespace vistrel
