#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/io/Http.h"

namespace vistrel {

// One line of what a gift code is worth.
struct CdkeyDataConfig {
    int item_id = 0;
    int count = 0;
    std::string item_name;
};
template <class F> void Describe(F& f, CdkeyDataConfig& r) {
    f("item_id", r.item_id);
    f("count", r.count);
    f("item_name", r.item_name);
}

// The client of the gift-code service. It grants nothing itself.
class ConversionManager : public ZuSingleton<ConversionManager> {
public:
    enum class Failure { InvalidCode = 1, Other = 2 };
    using OnFail = std::function<void(Failure)>;
    using OnSuccess = std::function<void(const std::vector<CdkeyDataConfig>&)>;

    // Gives the player an id, and asks for a token ahead of the first code.
    void Initialize();
    static bool HasService();

    // Calls one of the two, once. It is ignored while another code is being exchanged.
    void GetReward(std::string cdkey, OnFail onFail, OnSuccess onSuccess);

    // Spares: nothing in the game calls these.
    static CdkeyDataConfig CreateRewardData(int count, int itemId) { return {itemId == -1 ? 0 : itemId, count}; }
    // For developers: ends the exchange that is under way with a fixed reward.
    void CdkeyFakeCallBack();

private:
    struct Exchange : Object {
        std::string code;
        OnFail onFail;
        OnSuccess onSuccess;
        bool hasNewToken = false;
    };

    void GetAPIToken(Owner owner, Action then);
    void SetAPIToken(const HttpReply& reply);
    void ExchangeWithNewToken();
    void RealGetReward();
    void OnExchangeAnswer(const HttpReply& reply);
    void Fail(Failure failure);

    std::string _token;
    double tokenEnd = 0; // in steady seconds
    std::string _uuid;
    std::unique_ptr<Exchange> exchange;
};

} // namespace vistrel
