#include "engine/dev/Machine.h"

#include "engine/base/Strings.h"
#include "engine/draw/Renderer.h"

#include <SDL.h>
#include <SDL_opengl.h>
#include <fstream>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace vistrel::machine {
namespace {

constexpr const char* unknown = "unknown";

// The rest of the first line that begins so. The kernel's files have no size, so they are read as streams.
std::string Line(const std::string& path, std::string_view begin = {}) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);)
        if (const size_t value = line.find_first_not_of(" \t:", begin.size());
            line.starts_with(begin) && value != line.npos)
            return line.substr(value);
    return unknown;
}

std::string Megabytes(std::optional<int64_t> bytes) {
    return bytes ? Concat(*bytes / 1'000'000, "MB") : unknown;
}

int64_t ProcessBytes(std::string_view field) {
    return 1024 * std::atoll(Line("/proc/self/status", field).c_str());
}

std::string CardText(GLenum name) {
    if (!Renderer::Exists())
        return unknown;
    const auto getString = reinterpret_cast<decltype(&glGetString)>(SDL_GL_GetProcAddress("glGetString"));
    const GLubyte* text = getString ? getString(name) : nullptr;
    return text ? reinterpret_cast<const char*>(text) : unknown;
}

} // namespace

Facts MemoryFacts() {
    const int64_t reserved = ProcessBytes("VmData");
    const int64_t written = ProcessBytes("RssAnon");
    const struct mallinfo2 heap = mallinfo2();
    return {{"Reserved", Megabytes(reserved)},
            {"Allocated", Megabytes(written)},
            {"Reserved but unused", Megabytes(reserved - written)},
            {"Heap", Megabytes(heap.arena + heap.hblkhd)},
            {"Heap in use", Megabytes(heap.uordblks + heap.hblkhd)}};
}

Facts SystemFacts() {
    const std::string card = "/sys/class/drm/card0/device/";
    utsname system{};
    uname(&system);
    return {{"Operating system", Concat(system.sysname, " ", system.release)},
            {"System memory", Concat(SDL_GetSystemRAM(), "MB")},
            {"Processor", Line("/proc/cpuinfo", "model name")},
            {"Processors", Concat(ProcessorCount())},
            {"Graphics device", CardText(GL_RENDERER)},
            {"Graphics type", "OpenGL " + CardText(GL_VERSION)},
            {"Graphics memory", Megabytes(ParseInt64(Line(card + "mem_info_vram_total")))},
            {"Graphics device id", Line(card + "device")},
            {"Graphics vendor", CardText(GL_VENDOR)},
            {"Graphics vendor id", Line(card + "vendor")},
            {"Device model", Line("/sys/class/dmi/id/product_name")},
            {"Device name", system.nodename},
            {"Device type", Concat("Desktop, ", system.machine)},
            // Hashed, because pictures of this page get passed around.
            {"Device id", Concat(std::hash<std::string>()("vistrel" + Line("/etc/machine-id")))}};
}

std::string EngineVersion() {
    SDL_version version;
    SDL_GetVersion(&version);
    return Concat("SDL ", version.major, ".", version.minor, ".", version.patch);
}

Reachability NetworkReachability() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return Reachability::None;
    Reachability best = Reachability::None;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
        const int family = each->ifa_addr ? each->ifa_addr->sa_family : AF_UNSPEC;
        const bool isModem = std::string_view(each->ifa_name).starts_with("ww");
        if ((family == AF_INET || family == AF_INET6) &&
            (each->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING)
            best = std::max(best, isModem ? Reachability::Carrier : Reachability::LocalNetwork);
    }
    freeifaddrs(interfaces);
    return best;
}

int ProcessorCount() {
    return SDL_GetCPUCount();
}

double BusySeconds() {
    std::ifstream file("/proc/stat");
    std::string name;
    double user = 0, nice = 0, system = 0;
    file >> name >> user >> nice >> system;
    return (user + nice + system) / sysconf(_SC_CLK_TCK);
}

} // namespace vistrel::machine
