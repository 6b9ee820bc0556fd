#pragma once

#include "core/base/MMEventManager.h"
#include "core/base/ZuSingleton.h"
#include "host/MessageCallback.h"

#include <map>

namespace vistrel {

// Which ways out of a level show an interstitial first.
struct IncentiveVideoButtons {
    bool NextLevel = true;
    bool ReturnMenu = true;
    bool ReturnMuseum = true;
    bool Restart = true;
    bool Leave = true;
};

// A rewarded flow has finished.
struct MessageFlowEvent {
    static void Trigger(std::string videoName, std::shared_ptr<void> data = {}) {
        MMEventManager::TriggerEvent(MessageFlowEvent{std::move(videoName), std::move(data)});
    }

    std::string VideoName;
    std::shared_ptr<void> Data;
};

// Receives the host's messages that have no manager of their own: switches, texts and gifts. It asks for the first of
// them at the start.
class MessageManager : public ZuSingleton<MessageManager>, public IMessageCallback {
public:
    static constexpr const char* RefreshPackageAcquired = "RefreshPackageAcquired";
    static constexpr const char* NewIncentiveVideoAdjust = "NewIncentiveVideoAdjust";
    static constexpr const char* UnlockPetConditionFlag = "UnlockPetConditionFlag";
    static constexpr const char* IncentiveVideoButtonsFlag = "IncentiveVideoButtonsFlag";
    static constexpr const char* SelfADHeightKey = "SelfADHeightKey";
    static constexpr int SelfAD_Banner = 101;
    static constexpr int SelfAD_TwoStar = 102;
    static constexpr int SelfAD_ThreeStar = 103;

    void Initialize();

    // For a window that waits for the host's CloseCommentVice. Replaces the action before it.
    void RegistMessageAction(int onlyTag, Owner owner, Action action);
    // Hears the names of the device's keys. Replaces the action before it.
    void RegisterNativeKeyAction(Owner owner, std::function<void(const std::string&)> action);

    // These two ignore an empty text, and the first one that is no such record.
    static void SetIncentiveVideoButtons(std::string_view text);
    static void SetUnlockPetCondition(std::string_view value);
    static IncentiveVideoButtons GetIncentiveVideoButtons();

    // Each posts a made-up list of house ads to the game itself.
    static void GetFindHideADTestList();

    void OnMessageReceived(const Message& msg) override;

    // Spares: nothing in the game calls these.
    void DeregisterMessageAction(int onlyTag);
    static void GetDifferentFreeTestList();
    static void GetDifferentADTestList();
    // Of the host's own banner: set in pixels, read in design units.
    static void SetSelfADHeight(int height);
    static float GetSelfADHeight();

private:
    std::map<int, Action> messageActions;
    std::function<void(const std::string&)> nativeKeyCall;
};

} // namespace vistrel
