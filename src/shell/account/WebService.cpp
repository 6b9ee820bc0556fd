#include "shell/account/WebService.h"

#include "engine/base/Log.h"
#include "engine/data/Settings.h"

namespace vistrel {

bool IsPrivateAddress(std::string_view url) {
    return url.starts_with("https://") || IsLoopback(url);
}

bool IsLoopback(std::string_view url) {
    constexpr std::string_view loopback = "http://127.0.0.1";
    if (!url.starts_with(loopback))
        return false;
    // Only a port may follow the host: "127.0.0.1.example.org" and "127.0.0.1:1@example.org" are elsewhere.
    url.remove_prefix(loopback.size());
    const std::string_view port = url.substr(0, url.find('/'));
    return port.empty() || (port[0] == ':' && port.find_first_not_of("0123456789", 1) == port.npos);
}

std::string ServiceAddress(std::string_view setting) {
    std::string url = Settings::I()[setting].AsString();
    if (!IsPrivateAddress(url)) {
        Log::Warning("The service of the setting \"", setting, "\" is off: it has no https address");
        return {};
    }
    if (url.ends_with('/'))
        url.pop_back();
    return url;
}

} // namespace vistrel
