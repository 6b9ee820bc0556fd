#pragma once

#include "engine/io/Http.h"

#include <optional>

namespace vistrel {

// A network that the test plays itself: `auto& web = FakeHttp::Install();`.
class FakeHttp : public Http {
public:
    static FakeHttp& Install() { return Http::Replace(std::make_unique<FakeHttp>()); }

    static void Answer(HttpTransfer& transfer, const HttpReply& reply) {
        transfer.Receive(reply.body);
        transfer.Finish(reply.status, reply.error);
    }

    // Without a reply from here, a request hangs until the test answers it.
    std::function<std::optional<HttpReply>(const HttpRequest&)> serve;
    std::vector<HttpTransferPtr> transfers;

private:
    void Perform(HttpTransferPtr transfer) override {
        transfers.push_back(transfer);
        if (const auto reply = serve ? serve(transfer->request) : std::nullopt)
            Answer(*transfer, *reply);
    }
};

} // namespace vistrel
