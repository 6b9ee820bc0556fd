#pragma once

#include "core/base/DateTime.h"
#include "core/base/ZuSingleton.h"
#include "engine/io/Http.h"
#include "host/MessageCallback.h"

#include <deque>

namespace vistrel {

namespace cloud {
struct SaveFile;
}

struct AccountInfo {
    int accountType = 0; // 1 Facebook, 2 Google, 3 Apple
    std::string UID;
    std::string UserName;
};
template <class F> void Describe(F& f, AccountInfo& r) {
    f("accountType", r.accountType);
    f("UID", r.UID);
    f("UserName", r.UserName);
}

// What this device knows of the book that holds the player's cloud save.
struct OnlineSaveInfo {
    std::optional<std::string> bookID;
    int saveVersion = 0;
    int64_t updatedTime = 0; // in milliseconds since 1970
    std::optional<std::string> saveInfoURL;
    std::optional<std::string> sha2;      // of the cloud's file, as it was last listed
    std::optional<std::string> sha_local; // of the file that this device has last taken or given
};
template <class F> void Describe(F& f, OnlineSaveInfo& r) {
    f("bookID", r.bookID);
    f("saveVersion", r.saveVersion);
    f("updatedTime", r.updatedTime);
    f("saveInfoURL", r.saveInfoURL);
    f("sha2", r.sha2);
    f("sha_local", r.sha_local);
}

// Signs the player in through the host, and is the client of the cloud-save service. A callback that captures a window
// is wrapped in WhileAlive by its caller.
class AccountManager : public ZuSingleton<AccountManager>, public IMessageCallback {
public:
    enum class HttpRequestState { Failed, Success, HasSaveFile, NoSaveFile, IllegalVersion, SameVersion };
    using Report = std::function<void(HttpRequestState)>;

    static constexpr const char* OnlineSaveInfo_SaveKey = "Account_OnlineSaveInfo_SaveKey";
    static constexpr const char* SaveDataUpLoadTime_SaveKey = "SaveDataUpLoadTime_SaveKey";

    void Initialize();

    // The account

    void Login(int loginType, std::function<void(bool)> completeAction);
    void RemoveLoginCallBack() { loginAction = {}; }
    // The token is empty when the host refuses one.
    void GetX_Token(std::function<void(const std::string&)> completeAction);
    static void SavePlayerAccountInfo(const AccountInfo& opm);
    // Tells the host, and forgets account and book. The local progress stays.
    void Unbind();
    static std::optional<AccountInfo> GetAccountInfo();
    static bool IsLoggedIn() { return GetAccountInfo().has_value(); }
    static bool CanShowSaveFile();

    // The cloud save. Each operation reports once, unless it is stopped or the host does not answer.

    // Failed, HasSaveFile or NoSaveFile. With `setLoacalSha`, the listed file counts as this device's own.
    void GetAllSaveInfo(Report action, bool setLoacalSha);
    void RemoveCompleteAction() { completeAction = {}; }
    void CreateSave(Report report);
    // Fetches the cloud's file and, unless this device has it already, merges it into the local saves.
    void DownLoadSave(Report report);
    // Writes the local progress over the cloud's file.
    void UploadSave(Report report);
    void DeleteSave(Report report);
    // All but an upload whose file is already on its way.
    void StopCurrentHttpRequest();

    static bool CheckCanUpLoad();
    static DateTime GetUpdatedTime();
    static std::string GetSaveUID() { return GetAccountInfo().value_or(AccountInfo()).UID; }
    static std::string GetSaveBookID();

    // Account work that may wait. One action runs every 0.2 seconds.
    std::deque<Action> actionQueue;

    void Update() override;
    void OnMessageReceived(const Message& msg) override;

    // Spares: nothing in the game calls these.

    // Ends a sign-in as failed, without the host.
    static void SendBackMessage();

private:
    using Answer = std::function<void(const std::string& text)>;

    // Sends the request, with a fresh token, to that path of the player's library.
    void Call(std::string path, HttpRequest request, Report report, Answer onAnswer);
    void FetchSave(Report report, std::function<void(cloud::SaveFile)> onFile);
    void RealUploadSave(cloud::SaveFile onlineSave, Report report);
    void SendSave(const cloud::SaveFile& file, Report report);

    std::function<void(bool)> loginAction;
    int tempLoginType = 0;
    std::function<void(const std::string&)> XTokenAction;
    Report completeAction;                                         // of the listing
    std::unique_ptr<Object> requests = std::make_unique<Object>(); // owns the transfers that can be stopped
    float _timer = 0;
};

} // namespace vistrel
