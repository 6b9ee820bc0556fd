#pragma once

#include <functional>
#include <memory>
#include <string>

namespace httplib {
class Server;
struct Request;
struct Response;
} // namespace httplib

namespace vistrel {

// Stands in for the cloud-save service and the gift-code service: see desk/README.md.
class Accounts {
public:
    // `root` is the served folder, with the list of gift codes. What players send is kept in `store`, or only in memory
    // when that is empty.
    Accounts(const std::string& root, std::string store);
    ~Accounts();

    using Handler = std::function<void(const httplib::Request&, httplib::Response&)>;
    // Adds its paths to the server, each with its handler as `wrap` has made it.
    void Route(httplib::Server& server, const std::function<Handler(Handler)>& wrap);

private:
    class Service;
    std::unique_ptr<Service> service;
};

} // namespace vistrel
