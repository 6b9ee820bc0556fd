#include "shell/account/AccountManager.h"

#include "core/base/Debuger.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/StoredRecord.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/data/Files.h"
#include "shell/account/WebService.h"
#include "shell/account/cloud/CloudProtocol.h"
#include "shell/account/cloud/CloudSave.h"
#include "shell/hub/AccountEvents.h"

namespace vistrel {
namespace {

using State = AccountManager::HttpRequestState;
using enum AccountManager::HttpRequestState;

constexpr const char* serviceSetting = "account.url";
constexpr const char* VistrelSaveName = "save";
constexpr int CurrentSaveVersion = 0;
constexpr int ok = 200;
constexpr int illegalVersion = 400;
constexpr int secondsBetweenUploads = 600;
constexpr size_t largestAnswer = 512 << 10;           // a player who has everything needs a quarter of it
constexpr int64_t latestMillis = 253'370'764'800'000; // the year 9999

OnlineSaveInfo StoredBook() {
    return LoadRecord<OnlineSaveInfo>(AccountManager::OnlineSaveInfo_SaveKey).value_or(OnlineSaveInfo());
}

std::string BookPath() {
    return "/book/" + Http::Escape(AccountManager::GetSaveBookID());
}

bool Arrived(const HttpReply& reply) {
    if (!reply.Succeeded())
        Log::Warning("The cloud-save service failed: ", reply.Problem());
    return reply.Succeeded();
}

// An answer that does not parse is logged, and has the code 0.
template <class T> T Parse(const std::string& text, std::string_view recordName) {
    const std::optional<T> answer = ParseRecord<T>(text);
    if (!answer)
        Debuger::LogError("Vexel:", recordName, " 转换json出错:", "it is no JSON object");
    return answer.value_or(T());
}

// The answer stays out of the log: whoever knows a file's address can read the file.
State NoteListing(const std::string& text, bool setLoacalSha) {
    const auto answer = Parse<GetAllSaveResponse>(text, "GetAllSaveResponse");
    if (answer.code != ok)
        return Failed;
    if (!answer.result) {
        Debuger::LogError("Vexel:GetAllSaveResponse 转换json出错:", "it has no result");
        return Failed;
    }
    const auto newest = std::ranges::max_element(*answer.result, {}, &GetAllSaveResponseResult::updatedAt);
    if (newest == answer.result->end()) {
        // Or else an upload would look for a book that has been deleted elsewhere.
        KeyValueUtils::DeleteKey(AccountManager::OnlineSaveInfo_SaveKey);
        return NoSaveFile;
    }

    OnlineSaveInfo book = StoredBook();
    book.bookID = newest->id;
    book.saveVersion = newest->version;
    const auto file = std::find_if(newest->files.rbegin(), newest->files.rend(),
                                   [](const auto& entry) { return entry.name == VistrelSaveName; });
    const bool hasFile = file != newest->files.rend();
    if (hasFile) {
        book.updatedTime = file->updatedAt;
        book.saveInfoURL = file->url;
        book.sha2 = file->sha2;
        if (setLoacalSha)
            book.sha_local = file->sha2;
    }
    SaveRecord(AccountManager::OnlineSaveInfo_SaveKey, book);
    return hasFile ? HasSaveFile : NoSaveFile;
}

} // namespace

void AccountManager::Call(std::string path, HttpRequest request, Report report, Answer onAnswer) {
    const std::string service = ServiceAddress(serviceSetting);
    if (service.empty() || GetSaveUID().empty())
        return Invoke(report, Failed);
    request.url = Concat(service, "/api/library/", Http::Escape(GetSaveUID()), path);
    request.sizeLimit = largestAnswer;

    const Owner owner(*requests);
    GetX_Token(WhileAlive(owner, [=, this](const std::string& token) mutable {
        if (token.empty()) {
            Debuger::LogError("Vexel:账号令牌获取失败!");
            return Invoke(report, Failed);
        }
        request.headers.emplace_back("x-token", token);
        // The service gives its reason for refusing an upload in the body. And once the file is on its way, the time of
        // the upload must be noted whether or not anybody still waits.
        const bool isUpload = request.method == HttpMethod::Post;
        Http::I().Send(isUpload ? Owner(this) : owner, std::move(request), [=](const HttpReply& reply) {
            if (Arrived(reply) || (isUpload && !reply.body.empty()))
                onAnswer(reply.body);
            else
                Invoke(report, Failed);
        });
    }));
}

void AccountManager::GetAllSaveInfo(Report action, bool setLoacalSha) {
    completeAction = std::move(action);
    const Report report = [this](State state) { Invoke(completeAction, state); };
    Call("/books", {}, report, [=](const std::string& text) { report(NoteListing(text, setLoacalSha)); });
}

void AccountManager::CreateSave(Report report) {
    Debuger::Log("Vexel:CreateSave uid:", GetSaveUID());
    const HttpRequest request{
        .method = HttpMethod::Put,
        .headers = {{"Content-Type", "application/json"}},
        .body = ToJsonText(CreateSaveFileRequest{.name = Concat("VistrelSave_", CurrentSaveVersion)})};
    Call("/book", request, report, [report](const std::string& text) {
        Debuger::Log("Vexel:CreateSave 返回：", text);
        const auto answer = Parse<CreateSaveFileResponse>(text, "CreateSaveFileResponse");
        if (answer.code != ok || answer.result.empty())
            return Invoke(report, Failed);
        SaveRecord(OnlineSaveInfo_SaveKey, OnlineSaveInfo{.bookID = answer.result});
        Invoke(report, Success);
    });
}

void AccountManager::FetchSave(Report report, std::function<void(cloud::SaveFile)> onFile) {
    const std::string url = StoredBook().saveInfoURL.value_or("");
    // The service names the address. Only a service on this machine may send the game to this machine.
    if (!IsPrivateAddress(url) || (IsLoopback(url) && !IsLoopback(ServiceAddress(serviceSetting))))
        return Invoke(report, Failed);
    Http::I().Send(*requests, {.url = url, .sizeLimit = largestAnswer}, [=](const HttpReply& reply) {
        if (!Arrived(reply))
            return Invoke(report, Failed);
        // As it came, for whoever has to look into a save that does not work.
        files::Replace(PathUtilsEx::SavedDir() + "onlineSaveFile", reply.body);
        std::string error;
        if (std::optional<cloud::SaveFile> file = cloud::ParseSaveFile(reply.body, error))
            return onFile(std::move(*file));
        Debuger::LogError("Vexel:DownLoadSave 转换Save json出错:", error);
        Invoke(report, Failed);
    });
}

void AccountManager::DownLoadSave(Report report) {
    OnlineSaveInfo book = StoredBook();
    if (book.sha2 && book.sha2 == book.sha_local)
        return Invoke(report, SameVersion);
    if (book.bookID && book.saveInfoURL.value_or("").empty())
        return Invoke(report, Success); // a new book holds nothing to fetch
    book.sha_local = book.sha2;
    FetchSave(report, [report, book](cloud::SaveFile file) {
        cloud::DownLoadSaveFile(std::move(file));
        SaveRecord(OnlineSaveInfo_SaveKey, book);
        CloudSaveAppliedEvent::Trigger();
        Invoke(report, Success);
    });
}

void AccountManager::UploadSave(Report report) {
    if (GetSaveBookID().empty())
        CreateSave(
            [this, report](State state) { state == Success ? RealUploadSave({}, report) : Invoke(report, Failed); });
    else if (StoredBook().saveInfoURL.value_or("").empty())
        RealUploadSave({}, report);
    else
        FetchSave(report, [this, report](cloud::SaveFile file) { RealUploadSave(std::move(file), report); });
}

void AccountManager::RealUploadSave(cloud::SaveFile onlineSave, Report report) {
    Debuger::Log("当前上传的存档编号：", GetSaveBookID());
    Routines::I().Start(*requests,
                        cloud::UpLoadFile(std::move(onlineSave),
                                          [this, report](const cloud::SaveFile& file) { SendSave(file, report); }));
}

void AccountManager::SendSave(const cloud::SaveFile& file, Report report) {
    const HttpRequest request{.method = HttpMethod::Post,
                              .form = {{"command", ToJsonText(UpdateCommand()), "file.dat", "application/json"},
                                       {"syncOne", ToJsonText(file), VistrelSaveName, "application/json"}}};
    Call(BookPath(), request, report, [report](const std::string& text) {
        Debuger::Log("Vexel:UploadSave:", text);
        const int code = Parse<UpdateSaveFileResponse>(text, "UpdateSaveFileResponse").code;
        if (code != ok)
            return Invoke(report, code == illegalVersion ? IllegalVersion : Failed);
        Debuger::Log(Format("已修改存档{0}!", GetSaveBookID()));
        PersistentDate::SaveDatetime(SaveDataUpLoadTime_SaveKey);
        Invoke(report, Success);
    });
}

void AccountManager::DeleteSave(Report report) {
    if (GetSaveBookID().empty())
        return Invoke(report, Failed);
    Call(BookPath(), {.method = HttpMethod::Delete}, report, [report](const std::string& text) {
        Debuger::Log(Format("存档 {0} 删除成功!", GetSaveBookID()));
        const int code = Parse<DeleteSaveFileResponse>(text, "DeleteSaveFileResponse").code;
        if (code != 0) // also a refusal: the next listing finds the book again
            KeyValueUtils::DeleteKey(OnlineSaveInfo_SaveKey);
        Invoke(report, code == ok ? Success : Failed);
    });
}

void AccountManager::StopCurrentHttpRequest() {
    requests = std::make_unique<Object>();
}

bool AccountManager::CheckCanUpLoad() {
    return KeyValueUtils::GetString(SaveDataUpLoadTime_SaveKey).empty() ||
           TimeUtility::TickCount() - PersistentDate::LoadPastTimestamp(SaveDataUpLoadTime_SaveKey) >=
               secondsBetweenUploads;
}

DateTime AccountManager::GetUpdatedTime() {
    const auto book = LoadRecord<OnlineSaveInfo>(OnlineSaveInfo_SaveKey);
    return book ? TimeUtility::ToLocalTime(std::clamp(book->updatedTime, int64_t{0}, latestMillis)) : DateTime();
}

std::string AccountManager::GetSaveBookID() {
    return StoredBook().bookID.value_or("");
}

} // namespace vistrel
