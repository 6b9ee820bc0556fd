#include "shell/ads/IncentiveVideo.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"

namespace vistrel {

std::optional<IncentiveVideoMessage> IncentiveVideoMessage::Parse(std::string_view text) {
    std::optional<IncentiveVideoMessage> message = ParseRecord<IncentiveVideoMessage>(text);
    if (message && message->VideoName != 0)
        return message;
    Log::Warning("Not the answer to a video: ", text);
    return std::nullopt;
}

} // namespace vistrel
