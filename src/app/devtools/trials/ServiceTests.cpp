// Trials of the native ad, the gift-code service and the account. They answer in the log.

#include "app/devtools/trials/TestScenes.h"
#include "core/base/BigNum.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"
#include "shell/account/codes/ConversionManager.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::trials {
namespace {

class NativeADTest : public Trial {
public:
    void Wake() override {
        OnClick("closeBtn",
                [] { GameCenterController::I().HideNativeAd(Settings::I()["nativeAds.first"].AsString()); });
    }
};

class TestForTest : public Trial {
public:
    void Start() override {
        ConversionManager::I().Initialize();
        tween::Delay(this, 2, Redeem);
    }

private:
    static void Redeem() {
        ConversionManager::I().GetReward(
            Settings::I()["developer.giftCode"].AsString(),
            [](ConversionManager::Failure state) { Log::Error("兑换失败：", state); },
            [](const std::vector<CdkeyDataConfig>& rewards) {
                Log::Error("兑换成功！");
                for (const CdkeyDataConfig& reward : rewards)
                    Log::Error(reward.item_id, " ");
            });
    }
};

class Test_Account : public Trial {
public:
    void Wake() override {
        OnClick("tokenBtn", StoreToken);
        OnClick("timeBtn", Test);
        OnClick("countBtn", Test1);

        const std::string originStr = "1234567891234567890123";
        const BigNum amount(originStr);
        Log::Info("originStr:", originStr, "  length:", originStr.size());
        Log::Info(amount.ToString());
        Log::Info("targetStr:", amount.ToValueStr(), "   Length:", amount.ToValueStr().size());
    }

private:
    static void StoreToken() {
        constexpr const char* key = "x_token";
        const std::string token = Settings::I()["developer.loginToken"].AsString();
        if (!token.empty() && !Preferences::I().Has(key))
            Preferences::I().SetString(key, token);
        Log::Info(key, " holds a value: ", !Preferences::I().GetString(key).empty());
    }

    static void Test() {
        const DateTime now = TimeUtility::Now();
        Log::Info("now", PersistentDate::DateTimeToString(now));
        Log::Info(PersistentDate::DateTimeToString(now));
        Log::Info("last:", PersistentDate::DateTimeToString(now.AddHours(10)));
    }

    static void Test1() {
        Log::Info(1);
        Log::Info(2);
    }
};

} // namespace

void RegisterServiceTests() {
    Templates::I().Register<NativeADTest>("Trials.NativeADTest");
    Templates::I().Register<TestForTest>("Trials.TestForTest");
    Templates::I().Register<Test_Account>("Trials.Test_Account");
}

} // namespace vistrel::trials
