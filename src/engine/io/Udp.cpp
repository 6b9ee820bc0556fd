/*
 * Sends one datagram and returns the first that arrives from the same peer, on a socket that lives
 * for a single call. Exchange resolves the name, sets the time-outs before it connects and sends,
 * and then blocks in recv. A failed system call becomes an exception that names the step, and
 * destructors release the socket and the address list on the way out.
 */
#include "engine/io/Udp.h"

#include <cerrno>
#include <memory>
#include <netdb.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace vistrel::udp {
namespace {

constexpr size_t largestReply = 1500;

template <class T> T Checked(T result, const std::string& step) {
    // A socket time-out surfaces as EAGAIN, so it is passed on as ETIMEDOUT to tell the caller
    // what happened.
    if (result < 0)
        throw std::system_error(errno == EAGAIN ? ETIMEDOUT : errno, std::generic_category(), step);
    return result;
}

class Socket {
public:
    Socket() : descriptor(Checked(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0), "opening a socket")) {}
    Socket(const Socket&) = delete;
    ~Socket() { close(descriptor); }

    void SetTimeout(int option, int millis) const {
        // 2500 ms become 2 s and 500000 microseconds.
        const timeval timeout{millis / 1000, millis % 1000 * 1000};
        Checked(setsockopt(descriptor, SOL_SOCKET, option, &timeout, sizeof timeout), "setting a time-out");
    }

    const int descriptor;
};

auto Resolve(const std::string& host, uint16_t port) {
    const addrinfo hints{.ai_family = AF_INET, .ai_socktype = SOCK_DGRAM};
    addrinfo* found = nullptr;
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
        throw std::runtime_error(std::string("looking the server up: ") + gai_strerror(error));
    return std::unique_ptr<addrinfo, void (*)(addrinfo*)>(found, freeaddrinfo);
}

} // namespace

std::string Exchange(const std::string& host, uint16_t port, std::string_view request, int sendTimeoutMillis,
                     int receiveTimeoutMillis) {
    const auto address = Resolve(host, port);
    const Socket socket;
    socket.SetTimeout(SO_SNDTIMEO, sendTimeoutMillis);
    socket.SetTimeout(SO_RCVTIMEO, receiveTimeoutMillis);
    // Connecting a datagram socket sends nothing; it fixes the peer, so that datagrams from
    // elsewhere are dropped and a refusal is reported as an error.
    Checked(connect(socket.descriptor, address->ai_addr, address->ai_addrlen), "connecting");
    Checked(send(socket.descriptor, request.data(), request.size(), 0), "sending");

    std::string reply(largestReply, 0);
    reply.resize(Checked(recv(socket.descriptor, reply.data(), reply.size(), 0), "receiving"));
    return reply;
}

} // namespace vistrel::udp
