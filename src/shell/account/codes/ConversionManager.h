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

    // Calls one of the two, unless no token can be had. Of two exchanges at once, both answers go to the later caller.
    void GetReward(std::string cdkey, OnFail onFail, OnSuccess onSuccess);

    // Spares: nothing in the game calls these.
    static CdkeyDataConfig CreateRewardData(int count, int itemId) { return {itemId == -1 ? 0 : itemId, count}; }
    // For developers: gives the last caller a fixed reward.
    void CdkeyFakeCallBack() const;

private:
    // Then exchanges the code, unless it is empty.
    void GetAPIToken(std::string cdkey = {});
    void SetAPIToken(const HttpReply& reply);
    void RealGetReward(const std::string& cdkey);
    void OnExchangeAnswer(const HttpReply& reply) const;

    std::string _token;
    std::string _uuid;
    OnFail _onExchangeFail;
    OnSuccess _onExchangeSuccess;
};

} // namespace vistrel
