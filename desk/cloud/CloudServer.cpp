#include "cloud/CloudServer.h"

#include "cloud/Accounts.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <httplib.h>
#include <sstream>
#include <utility>

namespace vistrel {
namespace {

using Fault = CloudServer::Fault;

constexpr const char* loopback = "127.0.0.1";
constexpr size_t largestRequest = 2 << 20;
constexpr size_t threads = 32;
constexpr const char* binary = "application/octet-stream";
constexpr const char* portalPage = "<!DOCTYPE html>\n<html><head><title>Welcome, guest</title></head>\n"
                                   "<body>Rooms 1,2,3: please sign in to use this network.</body></html>\n";

constexpr std::pair<std::string_view, Fault> faultNames[] = {
    {"none", Fault::None},      {"fail", Fault::Fail},         {"stall", Fault::Stall},
    {"cut-off", Fault::CutOff}, {"nonsense", Fault::Nonsense}, {"portal", Fault::Portal},
};

std::string Noise() {
    std::minstd_rand random;
    std::string bytes(4096, '\0');
    std::ranges::generate(bytes, [&] { return static_cast<char>(random()); });
    return bytes;
}

std::optional<std::string> ReadObject(const std::string& root, const std::string& object) {
    const std::filesystem::path relative(object);
    if (object.find('\0') != object.npos ||
        std::ranges::any_of(relative, [](const auto& name) { return name == ".." || name == "private"; }))
        return std::nullopt;
    const std::string path = root + "/" + object;
    if (std::error_code ignored; !std::filesystem::is_regular_file(path, ignored))
        return std::nullopt;
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return std::move(bytes).str();
}

} // namespace

class CloudServer::Service {
public:
    Service(std::string folder, int wantedPort, std::string store)
        : root(std::move(folder)), accounts(root, std::move(store)) {
        server.set_payload_max_length(largestRequest);
        accounts.Route(server, [this](Accounts::Handler handler) { return WithFaults(std::move(handler)); });
        server.Get("/(.+)",
                   WithFaults([this](const auto& request, auto& response) { Serve(request.matches[1], response); }));
        server.Put("/fault", [this](const auto& request, auto& response) {
            const std::optional<Fault> named = ParseFault(request.body);
            fault = named.value_or(fault);
            response.status = named ? 204 : 400;
        });
        // A kept or idle connection holds a thread, and the end of the server.
        server.set_keep_alive_max_count(1);
        server.set_keep_alive_timeout(1);
        server.set_read_timeout(1);
        server.new_task_queue = [] { return new httplib::ThreadPool(threads); };

        port = wantedPort == 0 ? server.bind_to_any_port(loopback)
                               : (server.bind_to_port(loopback, wantedPort) ? wantedPort : -1);
        if (port < 0)
            throw std::runtime_error("cannot listen on port " + std::to_string(wantedPort));
        thread = std::jthread([this] { server.listen_after_bind(); });
        while (!server.is_running()) // until then it would miss a stop
            std::this_thread::yield();
    }

    ~Service() {
        fault = Fault::None;
        server.stop();
    }

    int RequestCount(const std::string& object) {
        const std::scoped_lock lock(mutex);
        return requestCounts[object];
    }

    std::atomic<Fault> fault = Fault::None;
    int port = 0;

private:
    Accounts::Handler WithFaults(Accounts::Handler handler) {
        return [this, handler](const httplib::Request& request, httplib::Response& response) {
            {
                const std::scoped_lock lock(mutex);
                ++requestCounts[request.path.substr(1)];
            }
            const Fault now = fault;
            if (now == Fault::Fail)
                response.status = 503;
            else if (now == Fault::Nonsense)
                response.set_content(Noise(), binary);
            else if (now == Fault::Portal)
                response.set_content(portalPage, "text/html");
            else if (request.ranges.size() > 1) // each could be the whole file once more
                response.status = 416;
            else
                handler(request, response);
            if ((now == Fault::Stall || now == Fault::CutOff) && !response.body.empty())
                SendHalf(std::exchange(response.body, {}), now, response);
        };
    }

    void Serve(const std::string& object, httplib::Response& response) const {
        if (const std::optional<std::string> bytes = ReadObject(root, object))
            response.set_content(*bytes, binary);
        else
            response.status = 404;
    }

    void SendHalf(const std::string& bytes, Fault kind, httplib::Response& response) {
        response.set_content_provider(bytes.size(), binary, [=, this](size_t, size_t, httplib::DataSink& sink) {
            const size_t half = bytes.size() / 2;
            sink.write(bytes.data(), half);
            while (kind == Fault::Stall && fault == Fault::Stall && sink.is_writable())
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            return kind == Fault::Stall && sink.write(bytes.data() + half, bytes.size() - half);
        });
    }

    const std::string root;
    Accounts accounts;
    std::mutex mutex;
    std::map<std::string, int> requestCounts;
    httplib::Server server;
    std::jthread thread;
};

std::optional<Fault> CloudServer::ParseFault(std::string_view name) {
    for (const auto& [faultName, fault] : faultNames)
        if (faultName == name)
            return fault;
    return std::nullopt;
}

CloudServer::CloudServer(std::string root, int port, std::string store)
    : service(std::make_unique<Service>(std::move(root), port, std::move(store))) {}

CloudServer::~CloudServer() = default;

int CloudServer::Port() const {
    return service->port;
}

std::string CloudServer::Address() const {
    return std::string("http://") + loopback + ":" + std::to_string(Port()) + "/";
}

void CloudServer::SetFault(Fault fault) {
    service->fault = fault;
}

int CloudServer::RequestCount(const std::string& object) const {
    return service->RequestCount(object);
}

} // namespace vistrel
