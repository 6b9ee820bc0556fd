/*
 * Fits four kinds of content into the general load. Bundles and pictures supply ReadFile, which
 * works in the background and stores the result once the wait is over. Tables turn the order
 * round: the saved or else the shipped text is stored first, and then the web is asked for a newer
 * one, which is saved without replacing a text in use. Address files are not opened; for them the
 * state alone tells whether they are valid.
 */
#include "core/content/Assets.h"

#include "core/base/JsonSplit.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Strings.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/draw/PictureSize.h"
#include "engine/io/Http.h"
#include "engine/io/Resources.h"
#include "engine/motion/Background.h"

namespace vistrel {
namespace {

constexpr int subpackageError = 3;

constexpr std::string_view configResourceHead = "Configs/";
constexpr double configTimeoutSeconds = 45;
constexpr double configPatienceSeconds = 50;
constexpr size_t configSizeLimit = 256 << 10; // it is parsed at every start

template <class Content> struct Reading {
    Content content;
    std::string error;
};

// Every table has numbers in its rows. The page of a login portal, which also arrives as a success, has no such rows.
bool LooksLikeTable(const std::string& text) {
    if (Trim(text).starts_with('<') || Trim(text).starts_with('{') || ToLower(text).find("<html") != text.npos)
        return false;
    // Blank lines do not count, and at least half of the rest must be rows with a number. One
    // heading over one row passes, with 2 lines and 1 row; two headings over one row do not, as 2
    // is less than 3.
    int lines = 0;
    int rows = 0;
    for (const std::string& line : Split(text, '\n')) {
        const std::vector<std::string> cells = Split(line, ',');
        lines += !Trim(line).empty();
        rows += cells.size() >= 2 && std::ranges::any_of(cells, [](auto& cell) { return ParseInt(cell).has_value(); });
    }
    return rows > 0 && rows * 2 >= lines;
}

} // namespace

Routine ABAsset::ReadFile(std::string path, std::string& error) {
    const Background reading([path] {
        Reading<BundlePtr> read;
        read.content = Bundle::Open(path, &read.error);
        return read;
    });
    co_await reading;
    bundle = reading.Result().content;
    error = reading.Result().error;
}

void ABAsset::FailReport() {
    PlReportHelper::DownLoadCouting(subpackageError);
}

void ABAsset::Discard() {
    UnloadAsset();
    // Set after UnloadAsset, which leaves NotStarted behind when it has dropped a bundle.
    state = AssetState::LoadFail;
    DeleteSavedCopy();
}

void ABAsset::DeleteSavedCopy() const {
    if (!locations.savedPath.empty())
        files::Remove(locations.savedPath);
}

Routine ImageAsset::ReadFile(std::string path, std::string& error) {
    const Background reading([path] {
        Reading<std::optional<Pixels>> read;
        if (const std::optional<std::string> bytes = files::Read(path))
            read.content = DecodeSinglePicture(*bytes, &read.error);
        return read;
    });
    co_await reading;
    if (std::optional<Pixels>& pixels = reading.Result().content)
        texture = std::make_shared<Texture>(std::move(*pixels), name);
    error = reading.Result().error;
}

ConfigAsset::ConfigAsset(std::string name, AssetLocations locations, bool isJson)
    : AssetBase(std::move(name), std::move(locations)), isJson(isJson) {}

void ConfigAsset::StartDownload() {
    TryNext(LoadType::Saved);
}

void ConfigAsset::LoadAssetForSaved() {
    std::string saved = files::Read(locations.savedPath, configSizeLimit).value_or("");
    if (!IsUsable(saved)) {
        files::Remove(locations.savedPath);
        return TryNext(LoadType::Streaming);
    }
    context = std::move(saved);
    // Forced, since the text just stored makes the asset valid, and LoadAsset would end the load
    // before the web was asked.
    TryNext(LoadType::Web, true);
}

void ConfigAsset::LoadAssetForStreaming() {
    // The streaming path only tells that there is a shipped copy. The resource is found by the
    // name up to its first dot, so shop.csv is read from Configs/shop.
    if (!locations.streamingPath.empty())
        context = Resources::I().Read(Concat(configResourceHead, name.substr(0, name.find('.')))).value_or("");
    TryNext(LoadType::Web, true);
}

void ConfigAsset::LoadAssetForWeb() {
    if (locations.webPath.empty())
        CompleteWithoutRefresh();
    else
        Run(IEWebLoad());
}

Routine ConfigAsset::IEWebLoad() {
    const Object waiting; // the request ends with this routine
    std::optional<HttpReply> reply;
    const HttpTransferPtr transfer = Http::I().Send(
        waiting, {.url = locations.webPath, .timeoutSeconds = configTimeoutSeconds, .sizeLimit = configSizeLimit},
        [&reply](const HttpReply& answer) { reply = answer; });

    const double deadline = Time::Now() + configPatienceSeconds;
    while (!reply && Time::Now() <= deadline) {
        co_await NextFrame{};
        downloadProcess = transfer->Progress();
    }
    // The order matters: the body is checked before Replace may touch the saved copy, so a failed
    // or unusable reply costs no more than the refresh.
    if (!reply || !reply->Succeeded() || !IsUsable(reply->body) || !files::Replace(locations.savedPath, reply->body)) {
        CompleteWithoutRefresh();
        co_return;
    }
    // With a text in use the load ends right here, and the new copy is read at the next start.
    OnWebDownloadSuccess();
}

bool ConfigAsset::IsUsable(const std::string& text) const {
    return isJson ? JsonSplit::IsJson(text) && Json::Parse(text) : LooksLikeTable(text);
}

void ConfigAsset::CompleteWithoutRefresh() {
    // A failed refresh is no failure of the asset as long as it has a text.
    Complete(IsValid() ? AssetState::LoadSuccess : AssetState::LoadFail);
}

// A name that is not plain gets no locations, and its loads end in LoadFail without a request.
AddrAsset::AddrAsset(const std::string& name, std::string savedPath, std::string webPath)
    : AssetBase(name, files::IsPlainName(name) ? AssetLocations{{}, savedPath, webPath} : AssetLocations{}) {
    loadType = LoadType::Saved;
}

void AddrAsset::StartDownload() {
    if (state == AssetState::Loading)
        return;
    UseDownLoad = false;
    TryNext(LoadType::Web);
}

void AddrAsset::LoadAssetForSaved() {
    // Also the step after a download. Should the file be gone by then, the web step finds
    // downloaded set and fails the load.
    if (files::Exists(locations.savedPath))
        Complete(AssetState::LoadSuccess);
    else
        TryNext(LoadType::Web);
}

void AddrAsset::FailReport() {
    PlReportHelper::DownLoadCouting(subpackageError);
}

} // namespace vistrel
