#include "host/VexelAgent.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/input/Device.h"
#include "host/EventCenter.h"
#include "host/NativeBridge.h"
#include "host/NativeRecords.h"
#include "host/NetTimestampUtils.h"

namespace vistrel {
namespace {

constexpr int reservedKeyMask = 0x0F000000;

void Call(int key, const INativeDataWriter* argument) {
    const NativeBridge::Argument passed(argument);
    NativeBridge::I().CallNative(key, passed.Data(), passed.Size());
}

void Call(int key, const INativeDataWriter& argument) {
    Call(key, &argument);
}

void CallWithText(int key, OptionalTextView message) {
    const StringNativeData argument{OptionalText(message)};
    Call(key, message ? &argument : nullptr);
}

template <class Dict, class Map>
void CallWithEvent(int key, EventPlatform platform, OptionalTextView name, std::optional<Map> events) {
    if (platform != EventPlatform::Adjust && name && events)
        Call(key, EventWithData<Dict>(platform, OptionalText(name), Dict(std::move(events))));
}

} // namespace

void VexelAgent::SendMessage(int key, int state) {
    SendMessage(key, state, std::nullopt, Message::TypeNothing);
}

void VexelAgent::SendMessage(int key, int state, OptionalTextView message) {
    SendMessage(key, state, message ? std::optional(AsBytes(*message)) : std::nullopt, Message::TypeString);
}

void VexelAgent::SendMessage(int key, int state, ByteSpan bytes) {
    SendMessage(key, state, bytes, Message::TypeBytes);
}

void VexelAgent::SendMessage(int key, int state, std::optional<ByteSpan> bytes, uint8_t type) {
    if (!bytes)
        return NativeBridge::I().VexelPostMessage(key, state, nullptr, 0, type);
    // An empty payload still has an address, which tells it from none.
    const void* data = bytes->empty() ? static_cast<const void*>("") : bytes->data();
    NativeBridge::I().VexelPostMessage(key, state, data, static_cast<int32_t>(bytes->size()), type);
}

void VexelAgent::SendMessage(int key, int state, const INativeDataWriter* record) {
    const Bytes payload = record ? ToPayload(*record) : Bytes();
    SendMessage(key, state, record ? std::optional(ByteSpan(payload)) : std::nullopt, Message::TypeNativeData);
}

void VexelAgent::CheckKey(int key) {
    if ((key & reservedKeyMask) == reservedKeyMask)
        throw std::invalid_argument(Format("Key is bad. Do not use system reserved key. Key is: {0}", key));
}

void VexelAgent::CallNative(int key) {
    CheckKey(key);
    Call(key, nullptr);
}

void VexelAgent::CallNative(int key, const INativeDataWriter& argument) {
    CheckKey(key);
    Call(key, argument);
}

std::optional<Bytes> VexelAgent::Ask(int key, const INativeDataWriter* argument) {
    const NativeBridge::Argument passed(argument);
    int32_t size = 0;
    auto* reply = static_cast<uint8_t*>(NativeBridge::I().CallNativeReturn(key, passed.Data(), passed.Size(), &size));
    if (!reply)
        return std::nullopt;
    if (size <= 0)
        return Bytes(); // the host expects no empty reply back
    Bytes copy(reply, reply + size);
    NativeBridge::I().DestroyByteArray(reply);
    return copy;
}

template <class T> T VexelAgent::AskValue(int key, const INativeDataWriter* argument) {
    const auto reply = Decode<SingleNativeData<T>>(Ask(key, argument));
    return reply ? reply->Data : T();
}

bool VexelAgent::HasInterstitial() {
    return AskValue<bool>(ConnectionRetain::HasInterstitial);
}

void VexelAgent::ShowInterstitial(OptionalTextView message) {
    CallWithText(ConnectionRetain::ShowInterstitial, message);
}

bool VexelAgent::HasIncentiveVideo() {
    return AskValue<bool>(ConnectionRetain::HasIncentiveVideo);
}

float VexelAgent::GetBannerHeight(bool ratio) {
    const BoolNativeData argument(ratio);
    return AskValue<float>(ConnectionRetain::GetBannerHeight, &argument);
}

bool VexelAgent::HasBanner() {
    return AskValue<bool>(ConnectionRetain::HasBanner);
}

void VexelAgent::ShowBanner(OptionalTextView message) {
    CallWithText(ConnectionRetain::ShowBanner, message);
}

void VexelAgent::Return(ReturnState state, int64_t code) {
    NativeBridge::I().Return(static_cast<int32_t>(state), code);
}

void VexelAgent::OpenURL(std::string_view url) {
    if (!url.empty())
        Device::I().OpenLink(std::string(url));
}

std::string VexelAgent::DefaultNtpServer() {
    return Settings::I()["host.ntpServer"].AsString();
}

int64_t VexelAgent::RequestTimestampFromNtpThrow(const std::string& server, int sendTimeout, int receiveTimeout) {
    return NetTimestampUtils::RequestTimestampFromNtpThrowException(server, sendTimeout, receiveTimeout);
}

// Spares: nothing in the game calls these.
ReplyHandle VexelAgent::CallNativeCallback(int key, Owner owner, Action task, IScheduler* scheduler) {
    CheckKey(key);
    if (!task)
        throw std::invalid_argument("task");
    return PendingReplies::Call(
        key, nullptr, std::move(owner), [task](std::optional<ByteSpan>) { return task; }, scheduler);
}

ReplyHandle VexelAgent::ShowIncentiveVideo(Owner owner,
                                           std::function<void(std::optional<VexelAgentAdsReturn>)> callback,
                                           OptionalTextView message) {
    const StringNativeData argument{OptionalText(message)};
    return PendingReplies::Call(ConnectionRetain::ShowIncentiveVideo, message ? &argument : nullptr, std::move(owner),
                                DecoderFor<VexelAgentAdsReturn>(std::move(callback)), Schedulers::MainNet(),
                                PinToken::IncentiveVideoCallback);
}

void VexelAgent::HideBanner(OptionalTextView message) {
    CallWithText(ConnectionRetain::HideBanner, message);
}

void VexelAgent::OnEvent(EventPlatform platform, OptionalTextView name) {
    if (name)
        Call(ConnectionRetain::OnEvent, OnEventNativeData(platform, OptionalText(name)));
}

void VexelAgent::OnEvent(EventPlatform platform, OptionalTextView name, std::optional<TextMap> events) {
    CallWithEvent<StringDictNativeData>(ConnectionRetain::OnEventWithTexts, platform, name, std::move(events));
}

void VexelAgent::OnEventPlus(EventPlatform platform, OptionalTextView name, std::optional<NativeValueMap> events) {
    CallWithEvent<NativeDictNativeData>(ConnectionRetain::OnEventPlus, platform, name, std::move(events));
}

void VexelAgent::Feedback(OptionalTextView message) {
    CallWithText(ConnectionRetain::Feedback, message);
}

void VexelAgent::Rate(OptionalTextView message) {
    CallWithText(ConnectionRetain::Rate, message);
}

OptionalText VexelAgent::GetOnlineParam(std::string_view key) {
    const StringNativeData argument{OptionalText(key)};
    return AskValue<OptionalText>(ConnectionRetain::GetOnlineParam, &argument);
}

void VexelAgent::Agreement(int type, OptionalTextView message) {
    Call(ConnectionRetain::Agreement, WriterOnlyAgreementData(type, OptionalText(message)));
}

void VexelAgent::Share(const std::string& filePath, VexelAgentMediaType media, VexelAgentMediaPlatform platform,
                       bool showMark) {
    NativeBridge::I().Share(filePath.c_str(), static_cast<int32_t>(media), static_cast<int32_t>(platform), showMark);
}

void VexelAgent::Save(const std::string& filePath, VexelAgentMediaType media, bool showMark) {
    NativeBridge::I().Save(filePath.c_str(), static_cast<int32_t>(media), showMark);
}

EventCenter& VexelAgent::Events() {
    return Single<EventCenter>::I();
}

int64_t VexelAgent::TickCount() {
    return NativeBridge::I().TickCount();
}

int64_t VexelAgent::Timestamp() {
    return Clock::I().UtcMillis();
}

Rect VexelAgent::GetNotchScreenOffset() {
    return Rect{{}, Screen::I().pixelSize}.Shrunk(Screen::I().notchPixels);
}

int64_t VexelAgent::RequestTimestampFromNtp(const std::string& server, int sendTimeout, int receiveTimeout) {
    try {
        return RequestTimestampFromNtpThrow(server, sendTimeout, receiveTimeout);
    } catch (const std::exception&) {
        Log::CaughtException("the network's time");
        return 0;
    }
}

} // namespace vistrel
