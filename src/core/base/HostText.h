#pragma once

#include "host/Message.h"

namespace vistrel {

// A message's text; empty when it carries none, or something else.
inline std::string_view HostText(const Message& message) {
    return message.DataType == Message::TypeString && message.RawData ? AsText(*message.RawData) : "";
}

} // namespace vistrel
