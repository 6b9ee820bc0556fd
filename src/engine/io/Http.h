#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <string>
#include <vector>

namespace vistrel {

enum class HttpMethod { Get, Put, Post, Delete };

// One field of a multipart form; with a file name, it is a file.
struct FormPart {
    std::string name;
    std::string bytes;
    std::string fileName;
    std::string contentType;
};

struct HttpRequest {
    std::string url; // http or https only
    HttpMethod method = HttpMethod::Get;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    std::vector<FormPart> form; // sent in place of the body
    double timeoutSeconds = 30;
    // Streams the answer into this file, which is left only after a success.
    std::string saveTo;
    size_t sizeLimit = 256 << 20;
};

struct HttpReply {
    int status = 0; // 0 when no server answered
    std::string body;
    std::string error; // why the answer did not arrive whole

    bool Succeeded() const { return error.empty() && status >= 200 && status < 300; }
    // The error or the status, for a log.
    std::string Problem() const;
};

// A request on its way. Dropping the pointer does not stop it.
class HttpTransfer {
public:
    explicit HttpTransfer(HttpRequest request);
    ~HttpTransfer();

    const HttpRequest request;

    // From 0 to 1.
    float Progress() const;
    // Finished or aborted.
    bool IsOver() const;
    // There will be no reply. An unfinished file is gone when this returns.
    void Abort();

    // For the bodies of Http, on any thread. Receive is false when no more is wanted.
    void Expect(size_t byteCount);
    bool Receive(std::string_view bytes);
    void Finish(int status, std::string error = {});

private:
    friend class Http;
    struct State;
    std::unique_ptr<State> state;
};
using HttpTransferPtr = std::shared_ptr<HttpTransfer>;

// The way to the web. Requests run side by side, and certificates are always verified. Tests may replace it with
// a FakeHttp.
class Http : public Single<Http> {
public:
    using Done = std::function<void(const HttpReply&)>;

    static std::unique_ptr<Http> MakeDefault();
    virtual ~Http() = default;

    // `done` runs on the main thread, in a later frame. The request is aborted when its owner goes.
    HttpTransferPtr Send(Owner owner, HttpRequest request, Done done = {});

    // Makes a text safe as one part of a path or a query.
    static std::string Escape(const std::string& text);

protected:
    virtual void Perform(HttpTransferPtr transfer) = 0;
};

} // namespace vistrel
