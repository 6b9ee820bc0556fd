#pragma once

#include "engine/base/Ref.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// The scene of every ad outside the maps. Pacing is set for each scene.
constexpr std::string_view defaultAdScene = "_default";

// A request for a rewarded video, which comes back with the host's answer. Its contexts begin with the reports of the
// button, as VideoOffer writes them.
struct IncentiveVideoMessage {
    int VideoName = 0;
    std::vector<std::string> Contexts;

    // None, and logged, when the text is not such a message.
    static std::optional<IncentiveVideoMessage> Parse(std::string_view text);
    // Empty when there are not that many.
    std::string Context(size_t index) const { return index < Contexts.size() ? Contexts[index] : ""; }
    // What the video is watched for, such as a level: the last context.
    std::string Subject() const { return Contexts.empty() ? "" : Contexts.back(); }
};

template <class F> void Describe(F& f, IncentiveVideoMessage& r) {
    f("VideoName", r.VideoName);
    f("Contexts", r.Contexts);
}

// What follows when a requested video is granted: once, however late, and also when whoever asked has gone.
struct VideoReward {
    // Takes the place of the video's row in VideoPayouts. A restart forgets it, and then that row pays.
    Action pay;
    // Shows what has been paid. Wrap it in WhileAlive.
    Action show;
    // When it has gone, so has `pay`.
    Owner owner = Owner::None();
};

} // namespace vistrel
