#pragma once

#include "engine/base/Math.h"
#include "host/NativeKinds.h"
#include "host/PendingReplies.h"

namespace vistrel {

class EventCenter;
struct VexelAgentAdsReturn;

enum class Platform { Android, IOS, Windows, Other };

// The game's one way to the host application. Without the host's library, whatever needs it throws.
class VexelAgent {
public:
    static constexpr std::string_view Version = "3.4.10";
    static constexpr Platform CurrentPlatform = Platform::Android;

    // Messages: no reply and no acknowledgement

    static void SendMessage(int key, int state);
    static void SendMessage(int key, int state, OptionalTextView message);
    static void SendMessage(int key, int state, ByteSpan bytes);
    static void SendMessage(int key, int state, std::optional<ByteSpan> bytes, uint8_t type);
    static void SendMessage(int key, int state, const INativeDataWriter& record) { SendMessage(key, state, &record); }
    // Null for no record.
    static void SendMessage(int key, int state, const INativeDataWriter* record);

    // Calls. They throw std::invalid_argument for a key of the reserved range.

    static void CheckKey(int key);
    static void CallNative(int key);
    static void CallNative(int key, const INativeDataWriter& argument);

    // None when the host gives no reply: CallNativeReturn<BoolNativeData>(1070).
    template <class R> static std::optional<R> CallNativeReturn(int key) {
        CheckKey(key);
        return Decode<R>(Ask(key, nullptr));
    }
    template <class R> static std::optional<R> CallNativeReturn(int key, const INativeDataWriter& argument) {
        CheckKey(key);
        return Decode<R>(Ask(key, &argument));
    }

    // Ads

    static bool HasInterstitial();
    static void ShowInterstitial(OptionalTextView message = {});
    static bool HasIncentiveVideo();
    static float GetBannerHeight(bool ratio = false);
    static bool HasBanner();
    static void ShowBanner(OptionalTextView message = {});

    // The application

    static void Return(ReturnState state, int64_t code);

    // The device

    // Web, mail and store links only.
    static void OpenURL(std::string_view url);

    // Network time in milliseconds since 1970. It blocks, so call it on a worker, with the server ("host" or
    // "host:port") read from the settings beforehand. A failure throws.
    static int64_t RequestTimestampFromNtpThrow(const std::string& server = DefaultNtpServer(), int sendTimeout = 3000,
                                                int receiveTimeout = 3000);

    // Spares: nothing in the game calls these.
    static void HideBanner(OptionalTextView message = {});
    // Events with parameters are not sent to Adjust alone.
    static void OnEvent(EventPlatform platform, OptionalTextView name);
    static void OnEvent(EventPlatform platform, OptionalTextView name, std::optional<TextMap> events);
    static void OnEventPlus(EventPlatform platform, OptionalTextView name, std::optional<NativeValueMap> events);
    static void Feedback(OptionalTextView message = {});
    static void Rate(OptionalTextView message = {});
    static OptionalText GetOnlineParam(std::string_view key);
    static void Agreement(int type, OptionalTextView message);
    static void Share(const std::string& filePath, VexelAgentMediaType media = VexelAgentMediaType::Image,
                      VexelAgentMediaPlatform platform = VexelAgentMediaPlatform::None, bool showMark = false);
    static void Save(const std::string& filePath, VexelAgentMediaType media = VexelAgentMediaType::Image,
                     bool showMark = false);
    static EventCenter& Events();
    static int64_t TickCount();
    // The reply comes later, once, unless the owner has gone. Pass Schedulers::MainNet() to get it on the main thread.
    static ReplyHandle CallNativeCallback(int key, Owner owner, Action task, IScheduler* scheduler = nullptr);
    template <class R>
    static ReplyHandle CallNativeCallback(int key, const INativeDataWriter& argument, Owner owner,
                                          std::function<void(std::optional<R>)> callback,
                                          IScheduler* scheduler = nullptr) {
        CheckKey(key);
        return PendingReplies::Call(key, &argument, std::move(owner), DecoderFor<R>(std::move(callback)), scheduler);
    }
    // The callback runs on the main thread. A second call drops the callback of the first for good.
    static ReplyHandle ShowIncentiveVideo(Owner owner, std::function<void(std::optional<VexelAgentAdsReturn>)> callback,
                                          OptionalTextView message = {});
    // Milliseconds since 1970, by the device's clock.
    static int64_t Timestamp();
    // The safe area, in pixels.
    static Rect GetNotchScreenOffset();
    // The same, with a failure logged and 0 for an answer.
    static int64_t RequestTimestampFromNtp(const std::string& server = DefaultNtpServer(), int sendTimeout = 3000,
                                           int receiveTimeout = 3000);

private:
    static std::string DefaultNtpServer();
    static std::optional<Bytes> Ask(int key, const INativeDataWriter* argument);
    // No reply reads as false, 0 or none.
    template <class T> static T AskValue(int key, const INativeDataWriter* argument = nullptr);

    // A reply of no bytes is a record with default fields.
    template <class R> static std::optional<R> Decode(std::optional<ByteSpan> reply) {
        if (!reply)
            return std::nullopt;
        return reply->empty() ? R() : FromPayload<R>(*reply);
    }

    template <class R> static PendingReplies::Decoder DecoderFor(std::function<void(std::optional<R>)> callback) {
        if (!callback)
            throw std::invalid_argument("callback");
        return [callback](std::optional<ByteSpan> reply) -> Action {
            return [callback, record = Decode<R>(reply)] { callback(record); };
        };
    }
};

} // namespace vistrel
