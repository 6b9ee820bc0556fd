#pragma once

#include <string>

namespace vistrel {

// The address in that setting, without a closing slash. Empty when the service is off, which is logged as a warning.
std::string ServiceAddress(std::string_view setting);

// Whether secrets may be sent there: it is https, or else on the loopback address.
bool IsPrivateAddress(std::string_view url);
bool IsLoopback(std::string_view url);

} // namespace vistrel
