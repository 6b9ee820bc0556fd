#include "shell/account/codes/ConversionManager.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/PropConfig.h"
#include "engine/data/Record.h"
#include "engine/data/Settings.h"
#include "shell/account/WebService.h"

#include <random>

namespace vistrel {
namespace {

constexpr const char* uuidKey = "UserUUID";
constexpr const char* CdKeyError = "InvalidExchangeCodeError";
constexpr double Http_Time_Out = 10;
constexpr size_t largestAnswer = 64 << 10;

std::string Setting(std::string_view name) {
    return Settings::I()["giftCodes"][name].AsString();
}

bool HasService() {
    return IsPrivateAddress(Setting("url")) && !Setting("appId").empty() && !Setting("appSecret").empty();
}

// Not from the game's random source, which a seed makes repeat itself.
std::string NewGuid() {
    std::random_device random;
    std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (char& digit : guid)
        if (digit == 'x')
            digit = "0123456789abcdef"[random() % 16];
    return guid;
}

HttpRequest Post(std::string_view path, const Json& body) {
    return {.url = Concat(ServiceAddress("giftCodes.url"), path),
            .method = HttpMethod::Post,
            .headers = {{"Content-Type", "application/json;charset=utf-8"}},
            .body = body.Dump(),
            .timeoutSeconds = Http_Time_Out,
            .sizeLimit = largestAnswer};
}

} // namespace

void ConversionManager::Initialize() {
    _uuid = KeyValueUtils::GetString(uuidKey);
    if (_uuid.empty())
        KeyValueUtils::SetString(uuidKey, _uuid = NewGuid());
    GetAPIToken();
}

void ConversionManager::GetReward(std::string cdkey, OnFail onFail, OnSuccess onSuccess) {
    _onExchangeFail = std::move(onFail);
    _onExchangeSuccess = std::move(onSuccess);
    if (_token.empty())
        GetAPIToken(std::move(cdkey));
    else
        RealGetReward(cdkey);
}

void ConversionManager::GetAPIToken(std::string cdkey) {
    if (!HasService())
        return;
    const Json body = Json::Object({{"app_id", Setting("appId")}, {"app_secret", Setting("appSecret")}});
    Http::I().Send(this, Post("/v2/auth", body), [this, cdkey = std::move(cdkey)](const HttpReply& reply) {
        SetAPIToken(reply);
        if (!_token.empty() && !cdkey.empty())
            RealGetReward(cdkey);
    });
}

// The answer itself stays out of the log, since it may hold a token. Being offline is no error.
void ConversionManager::SetAPIToken(const HttpReply& reply) {
    const Json answer = Json::Parse(reply.body).value_or(Json());
    _token = reply.Succeeded() ? answer["data"]["access_token"].AsString() : "";
    if (!_token.empty())
        return;
    if (!reply.Succeeded())
        Log::Warning(Format("获取接口令牌失败！ result:{0}  error:{1}", reply.status, reply.error));
    else if (reply.body.empty())
        Debuger::LogError("未获取到返回内容: the answer to the request for a gift code token is empty");
    else if (!answer.IsObject())
        Debuger::LogError("返回内容格式不对:", reply.body.size(), " bytes");
    else if (const Json& error = answer["error"]; error.IsObject())
        Debuger::LogError("Error!name:", error["name"].AsString(), "  message:", error["message"].AsString());
    else
        Debuger::LogError("获取到的信息为空: the answer to the request for a gift code token holds none");
}

void ConversionManager::RealGetReward(const std::string& cdkey) {
    HttpRequest request = Post("/v2/exchange", Json::Object({{"uid", _uuid}, {"code", cdkey}}));
    request.headers.emplace_back("Authorization", "Bearer " + _token);
    Http::I().Send(this, std::move(request), [this](const HttpReply& reply) { OnExchangeAnswer(reply); });
}

void ConversionManager::OnExchangeAnswer(const HttpReply& reply) const {
    const Json answer = Json::Parse(reply.body).value_or(Json());
    const Json& error = answer["error"];
    const Json& lines = answer["data"]["configs"];
    if (error["name"].AsString() == CdKeyError)
        Invoke(_onExchangeFail, Failure::InvalidCode);
    else if (error.IsObject() || !reply.Succeeded())
        Invoke(_onExchangeFail, Failure::Other);
    else if (!lines.IsArray())
        Invoke(_onExchangeFail, Failure::InvalidCode);
    else
        Invoke(_onExchangeSuccess, FromJson<std::vector<CdkeyDataConfig>>(lines));
}

// Spares: nothing in the game calls these.
void ConversionManager::CdkeyFakeCallBack() const {
    constexpr int adRemoval = 100001;
    Invoke(_onExchangeSuccess, std::vector{CreateRewardData(3, PropID::Glass), CreateRewardData(2, PropID::Scanner),
                                           CreateRewardData(1, adRemoval)});
}

} // namespace vistrel
