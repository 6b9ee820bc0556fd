#pragma once

#include "engine/io/Http.h"

namespace vistrel {

// One file on its way from the web into the cache, by way of a temporary file. All who want the same file share one
// download, and it is aborted when the last of them lets go.
class Download : public Object {
public:
    static std::shared_ptr<Download> StartOrJoin(const std::string& url, const std::string& savedPath);
    // Whether a download is writing this temporary file.
    static bool IsWriting(const std::string& tempPath);

    Download(const std::string& url, const std::string& tempPath, const std::string& savedPath);
    ~Download() override;

    float Progress() const { return transfer->Progress(); }
    bool IsDone() const { return done; }
    // Empty when the file is in the cache.
    const std::string& Problem() const { return problem; }

private:
    HttpTransferPtr transfer;
    std::string problem;
    bool done = false;
};

} // namespace vistrel
