#pragma once

#include <cstdint>
#include <string>

namespace vistrel {

// Network time over SNTP, in milliseconds since 1970; 0 stands for no usable time. Any thread may call.
class NetTimestampUtils {
public:
    // The server is "host" or "host:port". Blocks for up to both time-outs, and throws when no reply comes.
    static int64_t RequestTimestampFromNtpThrowException(const std::string& server, int sendTimeout,
                                                         int receiveTimeout);
};

} // namespace vistrel
