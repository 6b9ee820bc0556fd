#include "core/time/TimeUtility.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "host/VexelAgent.h"
#include "support/Process.h"
#include "support/StartedGameTest.h"
#include "support/Wire.h"

#include <chrono>
#include <fcntl.h>
#include <netinet/in.h>
#include <pwd.h>
#include <thread>
#include <unistd.h>

namespace vistrel {
namespace {

using namespace std::chrono_literals;
using NetworkTimeTest = GameTest;

// A UDP port of this machine that the system has chosen.
class LocalPort {
public:
    LocalPort() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(descriptor, reinterpret_cast<sockaddr*>(&address), size), 0);
        getsockname(descriptor, reinterpret_cast<sockaddr*>(&address), &size);
        number = ntohs(address.sin_port);
    }
    ~LocalPort() { close(descriptor); }

    std::string Server() const { return Concat("127.0.0.1:", number); }

    // Gives the request.
    Bytes AnswerOnce(const Bytes& reply) const {
        const timeval patience{.tv_sec = 30};
        setsockopt(descriptor, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        Bytes request(100);
        sockaddr peer;
        socklen_t size = sizeof peer;
        request.resize(std::max<ssize_t>(0, recvfrom(descriptor, request.data(), request.size(), 0, &peer, &size)));
        sendto(descriptor, reply.data(), reply.size(), 0, &peer, size);
        return request;
    }

    const int descriptor = socket(AF_INET, SOCK_DGRAM, 0);
    int number = 0;
};

// Debian's chrony, which ./check unpacks beside the build folders. With -x it cannot set the machine's clock.
class Chrony : Process {
public:
    static std::string Program() { return Folders::I().program + "/../unpacked/usr/sbin/chronyd"; }

    // It takes no path with a space in it, so it gets the folder as an open file.
    Chrony(int port, int folder)
        : Process({Program(), "-x", "-d", "-4", "-U", "-L", "2", "-t", "60", "-u", getpwuid(getuid())->pw_name,
                   Concat("port ", port), "bindaddress 127.0.0.1", "allow 127.0.0.1", "local stratum 8", "cmdport 0",
                   "bindcmdaddress /", Concat("pidfile /proc/self/fd/", folder, "/chronyd.pid")}) {}
};

TEST_F(NetworkTimeTest, RepliesAreReadAndDoubtfulOnesGiveNoTime) {
    const struct {
        const char* transmitTime;
        int64_t millis;
    } cases[] = {
        {"E3 4B 1A 00 00 00 00 00", 1'604'361'088'000},
        {"E3 4B 1A 00 80 00 00 00", 1'604'361'088'500},
        {"00 00 00 01 00 00 00 00", 2'085'978'497'000}, // a second after the count wraps in 2036
        {"00 00 00 00 00 00 00 00", 0},
        {"E0 00 00 00 00 00 00 00", 0}, // 2019
        {"E3 4B 1A 00 00 00 00", 0},    // a byte short
    };
    Bytes request(48);
    request[0] = 0x1B;
    for (const auto& [transmitTime, millis] : cases) {
        Bytes reply(40); // only the time counts, whatever stands before it
        std::ranges::copy(Hex(transmitTime), std::back_inserter(reply));
        const LocalPort port;
        const std::jthread server([&] { EXPECT_EQ(port.AnswerOnce(reply), request); });
        EXPECT_EQ(VexelAgent::RequestTimestampFromNtpThrow(port.Server()), millis) << transmitTime;
    }
}

TEST_F(NetworkTimeTest, TheStartedGameGoesByTheServerOfItsSettings) {
    const LocalPort port;
    const std::jthread server([&] {
        Bytes reply(40);
        reply[0] = 0x1C;
        std::ranges::copy(Hex("E3 4B 1A 00 00 00 00 00"), std::back_inserter(reply));
        port.AnswerOnce(reply);
    });
    Settings::I().Override("host.ntpServer", port.Server());
    Clock::Replace(Clock::MakeDefault());
    StartGame(*this);
    Wait(1.1);
    EXPECT_NEAR(TimeUtility::TickCount(), 1'604'361'088, 300);
}

TEST_F(NetworkTimeTest, SilenceEndsWithTheTimeOut) {
    const LocalPort silent;
    const auto start = std::chrono::steady_clock::now();
    ExpectError("the network's time");
    EXPECT_EQ(VexelAgent::RequestTimestampFromNtp(silent.Server(), 100, 100), 0);
    const auto waited = std::chrono::steady_clock::now() - start;
    EXPECT_TRUE(waited >= 90ms && waited < 2500ms);
    EXPECT_THROW(VexelAgent::RequestTimestampFromNtpThrow(silent.Server(), 10, 10), std::runtime_error);
    for (const char* server : {"", "127.0.0.1:x", "127.0.0.1:70000"})
        EXPECT_THROW(VexelAgent::RequestTimestampFromNtpThrow(server), std::invalid_argument) << server;
}

TEST_F(NetworkTimeTest, ARealServerTellsTheTime) {
    if (!files::Exists(Chrony::Program()))
        GTEST_SKIP() << "chrony is not unpacked; ./check does that on Debian";
    const int port = LocalPort().number;
    const int folder = open(dataFolder.c_str(), O_RDONLY | O_DIRECTORY);
    const Chrony server(port, folder);
    close(folder);
    Settings::I().Override("host.ntpServer", Concat("127.0.0.1:", port));

    int64_t millis = 0;
    for (int tries = 0; tries < 200 && millis == 0; ++tries) {
        std::this_thread::sleep_for(25ms);
        try {
            millis = VexelAgent::RequestTimestampFromNtpThrow();
        } catch (const std::runtime_error&) { // it has not started yet
        }
    }
    EXPECT_NEAR(millis, Clock::MakeDefault()->UtcMillis(), 2000);
}

} // namespace
} // namespace vistrel
