#include "engine/io/Http.h"

#include "engine/Engine.h"
#include "engine/base/Strings.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/motion/Routine.h"

#include <cstdio>
#include <mutex>
#include <thread>

namespace vistrel {
namespace {

bool IsWebAddress(std::string_view url) {
    const std::string lower = ToLower(url);
    return lower.starts_with("http://") || lower.starts_with("https://");
}

// A line break in a header would let its value write headers of its own.
bool HasPlainHeaders(const HttpRequest& request) {
    return std::ranges::all_of(request.headers, [](const auto& header) {
        return (header.first + header.second).find_first_of("\r\n") == std::string::npos;
    });
}

struct AbortOnExit {
    ~AbortOnExit() { transfer.Abort(); }

    HttpTransfer& transfer;
};

// Without a window, frames run as fast as they can. They must not outrun a server, or every time-out would strike.
void GiveItAFrame(const HttpTransfer& transfer) {
    if (!Engine::I().IsHeadless() || Clock::I().IsManual())
        return;
    for (int millis = 0; millis < Engine::frameSeconds * 1000 && !transfer.IsOver(); ++millis)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// A routine, because those end with their owner.
Routine Deliver(HttpTransferPtr transfer, Action deliver) {
    const AbortOnExit guard{*transfer};
    co_await NextFrame{};
    co_await WaitUntil([&] {
        GiveItAFrame(*transfer);
        return transfer->IsOver();
    });
    deliver();
}

} // namespace

std::string HttpReply::Problem() const {
    return error.empty() ? Concat("status ", status) : error;
}

struct HttpTransfer::State {
    void OpenFile(const std::string& path) {
        files::MakeFolder(path.substr(0, path.rfind('/')));
        file = std::fopen(path.c_str(), "wb");
        if (!file)
            reply.error = cannotWrite;
    }

    void CloseFile(const std::string& path) {
        if (!file)
            return;
        if (std::fclose(std::exchange(file, nullptr)) != 0)
            reply.error = cannotWrite;
        if (!reply.Succeeded())
            std::remove(path.c_str());
    }

    static constexpr const char* cannotWrite = "the file cannot be written";

    std::mutex mutex;
    HttpReply reply;
    std::FILE* file = nullptr;
    size_t expected = 0;
    size_t received = 0;
    bool over = false;
    bool aborted = false;
};

HttpTransfer::HttpTransfer(HttpRequest wanted) : request(std::move(wanted)), state(std::make_unique<State>()) {
    if (!request.saveTo.empty())
        state->OpenFile(request.saveTo);
}

HttpTransfer::~HttpTransfer() {
    Abort();
}

float HttpTransfer::Progress() const {
    const std::scoped_lock lock(state->mutex);
    if (state->reply.Succeeded())
        return 1;
    return state->expected == 0 ? 0 : std::min(1.f, static_cast<float>(state->received) / state->expected);
}

bool HttpTransfer::IsOver() const {
    const std::scoped_lock lock(state->mutex);
    return state->over;
}

void HttpTransfer::Abort() {
    const std::scoped_lock lock(state->mutex);
    state->aborted = true;
    state->over = true;
    state->CloseFile(request.saveTo);
}

void HttpTransfer::Expect(size_t byteCount) {
    const std::scoped_lock lock(state->mutex);
    state->expected = byteCount;
}

bool HttpTransfer::Receive(std::string_view bytes) {
    const std::scoped_lock lock(state->mutex);
    HttpReply& reply = state->reply;
    if (state->over || !reply.error.empty())
        return false;

    state->received += bytes.size();
    if (state->received > request.sizeLimit)
        reply.error = "the answer is too large";
    else if (!state->file)
        reply.body += bytes;
    else if (std::fwrite(bytes.data(), 1, bytes.size(), state->file) != bytes.size())
        reply.error = State::cannotWrite;
    return reply.error.empty();
}

void HttpTransfer::Finish(int status, std::string error) {
    const std::scoped_lock lock(state->mutex);
    if (std::exchange(state->over, true))
        return;
    state->reply.status = status;
    if (state->reply.error.empty())
        state->reply.error = std::move(error);
    state->CloseFile(request.saveTo);
}

HttpTransferPtr Http::Send(Owner owner, HttpRequest request, Done done) {
    const auto transfer = std::make_shared<HttpTransfer>(std::move(request));
    if (!owner.IsAlive())
        transfer->Abort();
    else if (!IsWebAddress(transfer->request.url))
        transfer->Finish(0, "not a web address");
    else if (!HasPlainHeaders(transfer->request))
        transfer->Finish(0, "a header holds a line break");
    else
        Perform(transfer);

    Routines::I().Start(std::move(owner), Deliver(transfer, [transfer, done = std::move(done)] {
                            if (!transfer->state->aborted)
                                Invoke(done, transfer->state->reply);
                        }));
    return transfer;
}

} // namespace vistrel
