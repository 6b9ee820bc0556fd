#include "shell/account/codes/ConversionManager.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/PropConfig.h"
#include "engine/base/Time.h"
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
    if (HasService())
        GetAPIToken(this, {});
}

bool ConversionManager::HasService() {
    return IsPrivateAddress(Setting("url")) && !Setting("appId").empty() && !Setting("appSecret").empty();
}

void ConversionManager::GetReward(std::string cdkey, OnFail onFail, OnSuccess onSuccess) {
    if (exchange)
        return;
    exchange = std::make_unique<Exchange>();
    exchange->code = std::move(cdkey);
    exchange->onFail = std::move(onFail);
    exchange->onSuccess = std::move(onSuccess);
    if (!HasService())
        Fail(Failure::Other);
    else if (_token.empty() || Clock::I().SteadySeconds() >= tokenEnd)
        ExchangeWithNewToken();
    else
        RealGetReward();
}

void ConversionManager::GetAPIToken(Owner owner, Action then) {
    const Json body = Json::Object({{"app_id", Setting("appId")}, {"app_secret", Setting("appSecret")}});
    Http::I().Send(std::move(owner), Post("/v2/auth", body), [this, then](const HttpReply& reply) {
        SetAPIToken(reply);
        Invoke(then);
    });
}

// The answer itself stays out of the log, since it may hold a token. Being offline is no error.
void ConversionManager::SetAPIToken(const HttpReply& reply) {
    const Json answer = Json::Parse(reply.body).value_or(Json());
    _token = reply.Succeeded() ? answer["data"]["access_token"].AsString() : "";
    tokenEnd = Clock::I().SteadySeconds() + answer["data"]["expires_in"].AsDouble(INFINITY);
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

void ConversionManager::ExchangeWithNewToken() {
    exchange->hasNewToken = true;
    GetAPIToken(*exchange, [this] { _token.empty() ? Fail(Failure::Other) : RealGetReward(); });
}

void ConversionManager::RealGetReward() {
    HttpRequest request = Post("/v2/exchange", Json::Object({{"uid", _uuid}, {"code", exchange->code}}));
    request.headers.emplace_back("Authorization", "Bearer " + _token);
    Http::I().Send(*exchange, std::move(request), [this](const HttpReply& reply) { OnExchangeAnswer(reply); });
}

void ConversionManager::OnExchangeAnswer(const HttpReply& reply) {
    constexpr int unauthorized = 401;
    const Json answer = Json::Parse(reply.body).value_or(Json());
    const Json& error = answer["error"];
    const Json& lines = answer["data"]["configs"];
    if (error["name"].AsString() == CdKeyError)
        Fail(Failure::InvalidCode);
    else if (reply.status == unauthorized && !exchange->hasNewToken)
        ExchangeWithNewToken();
    else if (error.IsObject() || !reply.Succeeded())
        Fail(Failure::Other);
    else if (!lines.IsArray())
        Fail(Failure::InvalidCode);
    else
        Invoke(std::exchange(exchange, {})->onSuccess, FromJson<std::vector<CdkeyDataConfig>>(lines));
}

void ConversionManager::Fail(Failure failure) {
    Invoke(std::exchange(exchange, {})->onFail, failure);
}

// Spares: nothing in the game calls these.
void ConversionManager::CdkeyFakeCallBack() {
    constexpr int adRemoval = 100001;
    if (exchange)
        Invoke(std::exchange(exchange, {})->onSuccess,
               std::vector{CreateRewardData(3, PropID::Glass), CreateRewardData(2, PropID::Scanner),
                           CreateRewardData(1, adRemoval)});
}

} // namespace vistrel
