#include "host/NetTimestampUtils.h"

#include "engine/base/Strings.h"
#include "engine/io/Udp.h"

#include <stdexcept>

namespace vistrel {
namespace {

constexpr int ntpPort = 123;
constexpr size_t packetSize = 48;
constexpr char clientOfVersion3 = 0x1B;
constexpr size_t transmitTimeAt = 40;
constexpr int64_t secondsFrom1900To1970 = 2'208'988'800;
constexpr int64_t eraSeconds = int64_t{1} << 32;
constexpr int64_t earliestMillis = 1'600'000'000'000; // September 2020

int64_t BigEndian32(std::string_view bytes) {
    int64_t value = 0;
    for (const char byte : bytes.substr(0, 4))
        value = value << 8 | static_cast<uint8_t>(byte);
    return value;
}

int64_t TransmitMillis(std::string_view reply) {
    if (reply.size() < packetSize)
        return 0;
    int64_t seconds = BigEndian32(reply.substr(transmitTimeAt));
    const int64_t fraction = BigEndian32(reply.substr(transmitTimeAt + 4));
    // The count wraps in 2036, so small values belong to the next era; 0 means that the server set no time.
    if (seconds != 0 && seconds < eraSeconds / 2)
        seconds += eraSeconds;
    const int64_t millis = (seconds - secondsFrom1900To1970) * 1000 + (fraction * 1000 >> 32);
    return millis < earliestMillis ? 0 : millis;
}

} // namespace

int64_t NetTimestampUtils::RequestTimestampFromNtpThrowException(const std::string& server, int sendTimeout,
                                                                 int receiveTimeout) {
    const std::vector<std::string> parts = Split(server, ':');
    const int port = parts.size() > 1 ? ParseInt(parts[1]).value_or(0) : ntpPort;
    if (server.empty() || parts.size() > 2 || port <= 0 || port > UINT16_MAX)
        throw std::invalid_argument("The time server must be given as host or host:port.");

    std::string request(packetSize, 0);
    request[0] = clientOfVersion3;
    return TransmitMillis(udp::Exchange(parts[0], port, request, sendTimeout, receiveTimeout));
}

} // namespace vistrel
