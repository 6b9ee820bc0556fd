#pragma once

#include "core/base/BigNum.h"
#include "core/reports/AdjustHelper.h"
#include "shell/windows/WindowData.h"

#include <deque>

namespace vistrel {

struct SkipLevelContextData : BaseWindowContextData {
    static constexpr int paidByVideo = 1;
    static constexpr int paidByBooster = 2;

    int remainCount = 0;
    AdjustHelper::ADEvent_Old ADEvent;
    Action passCallback;                              // saves the pass, as soon as it is paid for
    std::function<void(int paidBy)> completeCallback; // shows it, once the window has slid away
    Action closeCallback;
    int area_id = 0;
};

struct ShopContextData : BaseWindowContextData {
    Action CloseCallback;
    int GameType = 0;
    std::string AdjustLevelContext = "nil"; // not read
    AdjustHelper::ADEvent_Old ADEvent;
    int area_id = 0;
    std::function<bool()> returnLogic; // replaces the back key
};

struct PackageContextData : BaseWindowContextData {
    std::string levelStr;
    std::string AdjustStr; // names the level to its mode when the video is granted
    std::function<void(bool videoWatched)> closeCallback;
    std::string titleText;
    int GameType = 0;
    int area_id = 0;
};

struct SalePackageContextData : BaseWindowContextData {
    int stage_type = 0;
    int stage = 0;
    int stage_sub = 0;
    int channel = 0; // 1: the shop; 2: a level's result; 3: the sale button
    std::function<void(bool)> closeCallback;
};

struct TakeoutADWContextData : BaseWindowContextData {
    Action closeAction;
    Action purchaseAction;
};

// Props and their amounts, in the order in which they are shown.
struct GiftWindowContextData : BaseWindowContextData {
    void AddItems(int propID, int quantity) { Items.emplace_back(propID, quantity); }
    void AddItems(int propID, BigNum quantity) { BigNumItems.emplace_back(propID, std::move(quantity)); }

    std::deque<std::pair<int, int>> Items;
    std::deque<std::pair<int, BigNum>> BigNumItems;
};

struct AcquireContextData : GiftWindowContextData {
    Action CloseCallback;
    std::string titleStr; // empty: the usual title
};

struct PurchaseWindowContextData : BaseWindowContextData {
    enum Type { AdRemoval = 1, InfiniteGlass = 2, Both = 3 };

    int type = AdRemoval;
    Action OnCloseCallback;
};

struct ADShortTermGoalWindowContextData : BaseWindowContextData {
    int type = 1; // 1: after an interstitial; 2: after a video
};

} // namespace vistrel
