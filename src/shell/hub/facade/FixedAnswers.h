#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace vistrel {

enum class EventEndPoint { FIREBASE, ADJUST, PL, UMENG };

// Spares: the maps can also run in an application of their own, which has age checks, legal pages and a store to offer
// them. In this game the host and the settings window see to all that, so the maps get the same answer every time, and
// none of their callbacks is ever called.
struct FixedAnswers {
    using AdAction = std::function<void(const std::string&)>;
    struct AdListener {
        AdAction OnAdShow, OnAdClicked, OnAdClosed, OnAdRewarded, OnAdRevenue;
    };
    struct RealNameResult {
        bool success = false;
        bool isAdultOrSkip = false;
    };
    struct Purchase {
        std::string SkuId;
        std::string CurrencyCode;
    };

    static bool IsGameTime() { return true; }
    static bool CheckGameTime(const Action& /*onExit*/) { return true; }
    static bool CheckNetworkAvailable() { return true; }
    static bool HasAdCard() { return false; }
    static std::string GetChannel() { return {}; }
    static std::string GetOnlineParam(std::string_view /*key*/) { return {}; }

    static void SetAdListener(const AdListener&) {}
    static void SetUserProperty(EventEndPoint, std::string_view /*key*/, std::string_view /*value*/) {}
    static void ShowRealNameAuthDialog(const std::function<void(RealNameResult)>&) {}
    static void ShowSchoolAgeDialog(int /*age*/, const Action& /*onDismiss*/) {}
    static void ShowPrivatePolicy() {}
    static void ShowTerms() {}
    static void ShowAdCard(std::string_view /*sceneId*/, int /*areaId*/) {}
    static void ShowFeedback() {}
    static void ShowFeedbackTips() {}
    static void VerifyPurchase(const Purchase&) {}
    static void Rate() {}
    static void SetAutoCollectException(bool) {}
    static void ReportException(std::string_view) {}
};

} // namespace vistrel
