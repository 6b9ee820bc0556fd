#include "shell/account/AccountManager.h"

#include "core/base/HostText.h"
#include "core/base/StoredRecord.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "core/reports/ABTestManager.h"
#include "engine/base/Time.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "shell/hub/AccountEvents.h"

namespace vistrel {
namespace {

constexpr float _aiProcessDelay = 0.2f;

} // namespace

void AccountManager::Initialize() {
    for (const int key : {SystemDefine::Account_Login, SystemDefine::Account_GetXToken})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void AccountManager::Login(int loginType, std::function<void(bool)> onAnswer) {
    loginAction = std::move(onAnswer);
    tempLoginType = loginType;
    VexelAgent::SendMessage(SystemDefine::Account_Login, loginType);
}

void AccountManager::GetX_Token(std::function<void(const std::string&)> onToken) {
    // Whoever has asked before and still waits gets the same token.
    XTokenAction = [earlier = std::move(XTokenAction), onToken = std::move(onToken)](const std::string& token) {
        Invoke(earlier, token);
        onToken(token);
    };
    VexelAgent::SendMessage(SystemDefine::Account_GetXToken, 0);
}

void AccountManager::OnMessageReceived(const Message& msg) {
    const std::string text(msg.State == 1 ? HostText(msg) : "");
    if (msg.Key == SystemDefine::Account_GetXToken)
        return Invoke(std::exchange(XTokenAction, {}), text); // a second answer must not send a request again

    AccountInfo account = ParseRecord<AccountInfo>(text).value_or(AccountInfo());
    account.accountType = tempLoginType;
    if (!account.UID.empty())
        SavePlayerAccountInfo(account);
    Invoke(loginAction, !account.UID.empty());
}

void AccountManager::SavePlayerAccountInfo(const AccountInfo& opm) {
    if (opm.UID != GetSaveUID())
        KeyValueUtils::DeleteKey(OnlineSaveInfo_SaveKey); // it is another account's book
    SaveRecord(PlayerStore::AccountInfo_SaveKey, opm);
    if (!opm.UserName.empty()) {
        PlayerStore::I().props.accountName = opm.UserName;
        PlayerStore::I().WriteProps();
    }
    ProfileChangedEvent::Trigger();
}

void AccountManager::Unbind() {
    VexelAgent::SendMessage(SystemDefine::Account_Unbind, 0);
    StopCurrentHttpRequest();
    KeyValueUtils::DeleteKey(PlayerStore::AccountInfo_SaveKey);
    KeyValueUtils::DeleteKey(OnlineSaveInfo_SaveKey);
    KeyValueUtils::SetInt(SystemDefine::PLAYER_HAVE_SAVE_FILE, 0);
    ProfileChangedEvent::Trigger();
}

std::optional<AccountInfo> AccountManager::GetAccountInfo() {
    return LoadRecord<AccountInfo>(PlayerStore::AccountInfo_SaveKey);
}

bool AccountManager::CanShowSaveFile() {
    return KeyValueUtils::GetInt(SystemDefine::PLAYER_HAVE_SAVE_FILE) == 1 || !ABTestManager::I().HasTest();
}

void AccountManager::Update() {
    if (actionQueue.empty() || (_timer += Time::Delta()) <= _aiProcessDelay)
        return;
    _timer -= _aiProcessDelay;
    const Action next = std::move(actionQueue.front());
    actionQueue.pop_front();
    Invoke(next);
}

// Spares: nothing in the game calls these.
void AccountManager::SendBackMessage() {
    MessageFlow::SendMessage(SystemDefine::Account_Login, 0);
}

} // namespace vistrel
