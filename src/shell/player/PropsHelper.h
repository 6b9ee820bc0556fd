#pragma once

#include "core/base/MMEventManager.h"
#include "core/base/PropConfig.h"

#include <array>
#include <optional>

namespace vistrel {

// An amount has changed. The three boosters have events of their own, each of which is followed by "Change".
struct PropChangeEvent {
    static constexpr const char* Change = "Change";
    static constexpr const char* ChangeGlass = "ChangeGlass";
    static constexpr const char* ChangeTimer = "ChangeTimer";
    static constexpr const char* ChangeScanner = "ChangeScanner";
    static constexpr const char* ChangePetFood = "ChangePetFood";

    static void Trigger(std::string type) { MMEventManager::TriggerEvent(PropChangeEvent{std::move(type)}); }

    std::string EventType;
};

// What all boosters have in common loops over these, so a new one is saved in the cloud, given by gifts and reported as
// soon as it has a row here.
struct BoosterKind {
    int id;
    const char* changeEvent;
    std::string_view resource; // its number in depth reports, where "4" to "6" are coins and fragments
    std::string_view name;     // its name in the events "res_use" and "res_get"
};
constexpr auto boosterKinds = std::to_array<BoosterKind>({
    {PropID::Glass, PropChangeEvent::ChangeGlass, "1", "放大镜"},
    {PropID::Timer, PropChangeEvent::ChangeTimer, "2", "加时器"},
    {PropID::Scanner, PropChangeEvent::ChangeScanner, "3", "扫描仪"},
});

// How the use of a booster is reported. There are two reports: the event "res_use" names the kind of place, and the
// depth report the very level, target or floor.
struct BoosterUse {
    static constexpr std::string_view inLevel = "in_level_prop";

    std::string_view place = inLevel; // of "res_use", which is left out when this is empty
    std::string_view stepId = {};     // in a mode that is played in steps
    int stepOrder = -1;
    std::string_view depthKey = inLevel;
    std::optional<std::string> subject = {}; // without one there is no depth report
};

// The player's boosters, coins, fragments and badges. No amount ever goes below zero. The changing functions add their
// quantity, or with `force` set it, and answer the new amount.
struct PropsHelper {
    // Null for an unknown id.
    static const PropConfig* GetPropConfig(int id);

    static int GetProp(int id);
    static int GetProp_Glass() { return GetProp(PropID::Glass); }
    static int GetProp_Timer() { return GetProp(PropID::Timer); }
    static int GetProp_Scanner() { return GetProp(PropID::Scanner); }
    // Whether the player has bought magnifiers without end. Not every mode honours that.
    static bool HasInfiniteGlass();

    static void SetProp(int id, int quantity);
    // For a prop whose amount is a BigNum it changes that, and answers 0.
    static int ChangeProp(int id, int quantity, bool force = false);
    // Also counts what is spent as used.
    static int ChangeProp_Glass(int quantity, bool force = false);
    static int ChangeProp_Timer(int quantity, bool force = false) { return ChangeProp(PropID::Timer, quantity, force); }
    static int ChangeProp_Scanner(int quantity, bool force = false) {
        return ChangeProp(PropID::Scanner, quantity, force);
    }
    // Takes one booster that the player has, and sends its reports. Answers how many are left.
    static int Spend(int id, const BoosterUse& use = {});
    // Pays for getting on to another level. False when the player has none.
    static bool SpendMagnifier();
    // Turns full sets of a fragment into the boosters that they make, and answers those. With a key, that is reported.
    static std::optional<AcquirePropInfo> ComposeFragments(const PropConfig& fragment, int mostSets,
                                                           std::string_view key = {}, std::string_view key_sub = {},
                                                           int64_t position = 0);
    // For a gift that comes from outside: refuses, and logs, an unknown id and an amount below 1.
    static bool GrantGift(int id, int quantity);

    static BigNum GetProp_BigNum(int id);
    static BigNum AddProp(int id, BigNum quantity, bool force = false);
    static BigNum GetProp_MuseumCoin() { return GetProp_BigNum(PropID::MuseumCoin); }
    // These two also advance the tasks of earning and spending.
    static BigNum AddProp_MuseumCoin(BigNum amount, bool force = false);
    static BigNum RemoveProp_MuseumCoin(BigNum amount);

    static int GetProp_Pet2Food(int foodId) { return GetProp(foodId); }
    // Raises no event: callers raise "ChangePetFood" once for a batch.
    static int ChangeProp_Pet2Food(int foodId, int change, bool force = false);
    static std::vector<int> GetAllUnlockedPetIDs();

    // A change together with its depth report, which names where it happened.
    static void AcquirePropByID(int id, int num, std::string_view key, std::string_view key_sub = {},
                                int64_t position = 0);
    static void AcquirePropByID(int id, BigNum num, std::string_view key, std::string_view key_sub = {},
                                int64_t position = 0);
    static void ConsumePropByID(int id, int num, std::string_view key, std::string_view key_sub = {},
                                int64_t position = 0);

    // For a change that has been made in another way. Texts, since amounts may be huge, or "∞".
    enum ReportType { Gained = 1, Used = 2 };
    static void SendDepthReport(ReportType type, int id, std::string_view change, std::string_view left,
                                std::string_view key, std::string_view key_sub = {}, int64_t position = 0);
    // What the events "res_use" and "res_get" call a booster; empty for any other prop.
    static std::string_view ReportedName(int id);

    // One entry for each prop.
    static void AddTo(std::vector<AcquirePropInfo>& sums, const AcquirePropInfo& more);
    // Grants what is positive, and answers that. Sends no report.
    static std::vector<AcquirePropInfo> Grant(std::vector<AcquirePropInfo> infos);
    // Grants it and shows it in the reward window.
    static void AcquireProp(std::vector<AcquirePropInfo> infos, Action closeCallback = {});
    // Only shows. The callback runs when the window closes, or at once when there is nothing to show; one that
    // captures `this` is wrapped in WhileAlive by its caller.
    static void ShowAcquirePropWindow(std::vector<AcquirePropInfo> infos, Action closeCallback = {},
                                      std::string_view titleStr = {});
};

} // namespace vistrel
