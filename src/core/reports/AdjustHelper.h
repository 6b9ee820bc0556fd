#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// A booster and an amount of it, in a stage report.
struct PropClip {
    int PropID = 0;
    int PropQuantity = 0;
};

// One find, in a stage report.
struct Step {
    int Index = 0;
    int Time = 0;
};

// Attribution events, depth reports and the events of the older format, on their way to the host.
class AdjustHelper {
public:
    using Text = std::optional<std::string>; // none is written as null

    // What happened to a video button.
    enum AdState { OfferedReady = 1, Pressed = 2, NoAd = 3, OfferedNotReady = 4 };

    struct ADEvent_Old {
        int stage_type = 0;
        int stage = 0;
        int stage_sub = 0;
        int type = 0;
        int type_sub = 0;
        int channel = 0;
        int channel_sub = 0;
        int reward_type = 0;
        int reward_num = 0;
        Text reward_num_sub;
        Text result; // "buttonShow", "onButtonClick" or "noads"

        std::string ToText() const;
        std::string WithResult(std::string_view newResult) const;
    };

    // The payload of a purchase request.
    struct PurchaseEvent {
        Text order_id; // holds the product id
        int stage_type = 0;
        int stage = 0;
        int stage_sub = 0;
        int channel = 0;
        Text currency_ype;
        Text pay_amount;
        Text price;
        Text product_id;
        Text product_num;
        Text num_before;

        std::string ToText() const;
    };

    struct StageEvent_Old {
        int stage_type = 0;
        int stage = 0;
        int stage_sub = 0;
        int play_time = 0;
        int energy_num = 0;
        Text keep_tool;
        Text use_tool;
        int steps_design = 0;
        Text steps_time;
        int score = 0;
        int result = 0; // -3 loaded, -4 restarted, -2 left, else the stars
    };

    struct GalleryControlEvent {
        int control = 0;
        int layer = 0;
        int control_sub = 0;
        int control_type = 0;
        int change_before = 0;
        int change_after = 0;
        int cost_type = 0;
        Text cost_num;
    };

    // An empty token sends nothing.
    static void SendMessage(std::string_view token);
    static bool HasAdjustReportKey(std::string_view token);
    static void WriteAdjustReport(std::string_view token);
    // Sends the token that the settings hold under "attribution.OCCASION", such as "rating" or "findObj.5", if any.
    static void SendOccasion(std::string_view occasion);
    // The same, once in the life of an install.
    static void SendOccasionOnce(std::string_view occasion);
    static void SendStarReport();
    static void SendFinishDecodeLevelReport(int level);

    // The first context of a video request.
    static std::string GetADEventMsg(std::string_view id, std::string_view layer = "0");
    static void SendADEventNew(std::string_view id, int state, std::string_view layer = "0");
    // The text of an ADEvent_Old; an empty one sends nothing.
    static void SendADEvent(std::string_view text);

    static void SendStageEvent(const StageEvent_Old& event);
    static void SendGalleryControlEvent(const GalleryControlEvent& event);
    static void SendPageOpenEvent(std::string_view name, int state);
    static void SendPageClosedEvent(std::string_view name, int state);
    // The defaults report an offer as shown.
    static void SendPurchaseMsg(std::string_view productId, double price = 0, Text priceCode = {}, Text orderId = {},
                                int result = 1);
    // Type 1 is a gain, 2 a use.
    static void SendPropsDepthReport(int type, std::string_view resId, std::string_view resValue,
                                     std::string_view resValueKeep, std::string_view key, std::string_view keySub,
                                     int64_t position);
    static void SendMuseumDepthReport(std::string_view key, std::string_view layer, std::string_view targetId,
                                      std::string_view targetSubId = {}, int valueBefore = 0, int valueAfter = 0,
                                      std::string_view useTools = {}, std::string_view gainTools = {});
    static void SendMuseumBtnDepthReport(std::string_view key);

    // Joined by commas.
    static std::string ToCustomString(const std::vector<int>& list);
    static std::string ToCustomString(const std::vector<PropClip>& list);
    static std::string ToCustomString(const std::vector<Step>& list);
};

} // namespace vistrel
