#pragma once

#include <memory>
#include <optional>
#include <string>

namespace vistrel {

// Stands in for the cloud's storage and, through Accounts, for its services, on this machine only. A request
// GET /images%2FNAME?alt=media gets the file images/NAME of its folder. PUT /fault, with a fault's name as the body,
// makes it misbehave from then on.
class CloudServer {
public:
    enum class Fault {
        None,
        Fail,     // status 503
        Stall,    // half of the file, then nothing until the fault is lifted
        CutOff,   // half of the file, then the connection is closed
        Nonsense, // noise, as a success
        Portal    // a login page, as a success
    };
    // "none", "fail", "stall", "cut-off", "nonsense" or "portal".
    static std::optional<Fault> ParseFault(std::string_view name);

    // Serves until it is destroyed. Port 0 takes a free one. Throws when it cannot listen. Cloud saves and
    // redeemed codes are kept in the folder `store`; without one, they end with the server.
    explicit CloudServer(std::string root, int port = 0, std::string store = {});
    ~CloudServer();

    int Port() const;
    // What the setting "cloud.storage" takes.
    std::string Address() const;

    void SetFault(Fault fault);
    // How often a file, such as "images/NAME", was asked for.
    int RequestCount(const std::string& object) const;

private:
    class Service;
    std::unique_ptr<Service> service;
};

} // namespace vistrel
