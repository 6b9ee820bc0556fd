#include "cloud/CloudServer.h"

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

namespace {

using vistrel::CloudServer;

constexpr const char* usage =
    R"(usage: vistrel-cloud [--root DIR] [--store DIR] [--port N] [--port-file FILE] [--fault NAME]
  --root       the folder to serve; by default the built content's "cloud"
  --store      where cloud saves and redeemed codes are kept; by default they end with the server
  --port       by default a free one
  --port-file  gets the port's number once the server listens
  --fault      none, fail, stall, cut-off, nonsense or portal; later: curl -X PUT -d NAME ADDRESS/fault
)";

std::string BuiltCloudFolder() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().replace_filename("content/cloud");
}

// Renamed into place, so that whoever waits for the file never reads half of it.
void WritePortFile(const std::string& path, int port) {
    std::ofstream(path + ".new") << port << '\n';
    std::filesystem::rename(path + ".new", path);
}

} // namespace

int main(int count, char** arguments) try {
    std::map<std::string, std::string> options{
        {"--root", BuiltCloudFolder()}, {"--store", ""}, {"--port", "0"}, {"--port-file", ""}, {"--fault", "none"}};
    bool understood = count % 2 == 1;
    for (int i = 1; understood && i < count; i += 2) {
        understood = options.contains(arguments[i]);
        options[arguments[i]] = arguments[i + 1];
    }
    const auto fault = CloudServer::ParseFault(options["--fault"]);
    if (!understood || !fault) {
        std::fputs(usage, stderr);
        return 2;
    }

    // Blocked before any thread starts, so that only the wait below hears them.
    sigset_t endings;
    sigemptyset(&endings);
    for (const int ending : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    CloudServer server(options["--root"], std::stoi(options["--port"]), options["--store"]);
    server.SetFault(*fault);
    if (!options["--port-file"].empty())
        WritePortFile(options["--port-file"], server.Port());
    std::printf("Serving %s at %s\n", options["--root"].c_str(), server.Address().c_str());
    std::fflush(stdout);

    int heard = 0;
    sigwait(&endings, &heard);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "vistrel-cloud: %s\n", error.what());
    return 1;
}
