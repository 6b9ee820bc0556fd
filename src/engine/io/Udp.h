#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace vistrel::udp {

// Sends one datagram over IPv4 and waits for one in return. Blocks its thread; throws std::runtime_error when the name
// is unknown, the datagram is refused or the time runs out.
std::string Exchange(const std::string& host, uint16_t port, std::string_view request, int sendTimeoutMillis,
                     int receiveTimeoutMillis);

} // namespace vistrel::udp
