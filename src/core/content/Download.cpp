/*
 * Shares downloads between callers that want the same file. StartOrJoin looks for a running one by
 * its temporary path and starts another when there is none; the map holds weak pointers, so the
 * callers keep a download alive. The reply sets done, which the holders poll, and after a success
 * moves the temporary file to its place.
 */
#include "core/content/Download.h"

#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"

namespace vistrel {
namespace {

constexpr double timeoutSeconds = 120;

// Kept in memory, since a temporary file may as well be left over from a run that was killed.
struct RunningDownloads : Single<RunningDownloads> {
    std::shared_ptr<Download> Find(const std::string& tempPath) const {
        const auto found = byTempPath.find(tempPath);
        const std::shared_ptr<Download> download = found == byTempPath.end() ? nullptr : found->second.lock();
        // An ended download is not joined, so a try after a failure sends a new request.
        return download && !download->IsDone() ? download : nullptr;
    }

    std::map<std::string, std::weak_ptr<Download>> byTempPath;
};

} // namespace

std::shared_ptr<Download> Download::StartOrJoin(const std::string& url, const std::string& savedPath) {
    // A savedPath of cache/levels/12.ab gives /12.abtemp in the temporary folder. It must contain
    // a slash, or substr throws.
    const std::string tempPath = ResourcesUtils::GetTempSavePath() + savedPath.substr(savedPath.rfind('/')) + "temp";
    RunningDownloads& running = RunningDownloads::I();
    std::shared_ptr<Download> download = running.Find(tempPath);
    if (!download) {
        download = std::make_shared<Download>(url, tempPath, savedPath);
        std::erase_if(running.byTempPath, [](const auto& entry) { return entry.second.expired(); });
        running.byTempPath[tempPath] = download;
    }
    return download;
}

bool Download::IsWriting(const std::string& tempPath) {
    return RunningDownloads::I().Find(tempPath) != nullptr;
}

Download::Download(const std::string& url, const std::string& tempPath, const std::string& savedPath) {
    const HttpRequest request{.url = url, .timeoutSeconds = timeoutSeconds, .saveTo = tempPath};
    transfer = Http::I().Send(this, request, [this, tempPath, savedPath](const HttpReply& reply) {
        done = true;
        // savedPath is touched only after a success, so a broken transfer leaves an older copy as
        // it was.
        if (!reply.Succeeded())
            problem = reply.Problem();
        else if (!files::MakeFolder(savedPath.substr(0, savedPath.rfind('/'))) || !files::Move(tempPath, savedPath))
            problem = "it cannot be saved";
    });
}

Download::~Download() {
    transfer->Abort();
}

} // namespace vistrel
