#pragma once

#include "engine/base/Strings.h"
#include "host/NativeDataStreams.h"

#include <gtest/gtest.h>

namespace vistrel {

// From pairs such as "02 00 FF".
inline Bytes Hex(std::string_view pairs) {
    Bytes bytes;
    for (const std::string& pair : Split(pairs, ' '))
        if (!pair.empty())
            bytes.push_back(static_cast<uint8_t>(std::stoi(pair, nullptr, 16)));
    return bytes;
}

// The text of what a step throws; empty when it does not.
template <class F> std::string ErrorOf(F step) {
    try {
        step();
        return {};
    } catch (const std::exception& error) {
        return error.what();
    }
}

} // namespace vistrel
