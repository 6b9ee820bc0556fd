#include "engine/base/MainThread.h"
#include "engine/data/Files.h"
#include "engine/input/Device.h"
#include "engine/motion/Tween.h"
#include "host/DeskLink.h"
#include "host/EventCenter.h"
#include "host/GameEntrance.h"
#include "host/HostDoor.h"
#include "host/InternalVexelContext.h"
#include "host/NativeBridge.h"
#include "host/NativeRecords.h"
#include "host/PathUtils.h"
#include "host/VexelAgent.h"
#include "support/GameTest.h"
#include "support/Inbox.h"
#include "support/Wire.h"

#include <thread>

namespace vistrel {
namespace {

class ChannelTest : public GameTest {
public:
    std::vector<size_t> ArrivalsPerFrame(Inbox& inbox, int frames) {
        std::vector<size_t> counts;
        for (int i = 0; i < frames; ++i) {
            const size_t before = inbox.messages.size();
            Frames();
            counts.push_back(inbox.messages.size() - before);
        }
        return counts;
    }

    Object owner;
};

TEST_F(ChannelTest, TenMessagesArriveThreeAFrameInOrder) {
    Inbox inbox({7});
    inbox.onMessage = [] { EXPECT_TRUE(MainThread::IsCurrent()); };
    for (int i = 0; i < 10; ++i)
        host.Send(7, i);
    EXPECT_TRUE(inbox.messages.empty());
    EXPECT_EQ(ArrivalsPerFrame(inbox, 5), (std::vector<size_t>{3, 3, 3, 1, 0}));
    EXPECT_EQ(inbox.Take(), "7:0 7:1 7:2 7:3 7:4 7:5 7:6 7:7 7:8 7:9");
}

TEST_F(ChannelTest, WhatAMessageSetsInMotionMovesWhileTheGameStandsStill) {
    Inbox inbox({7});
    bool hasMoved = false;
    inbox.onMessage = [&] { tween::Delay(&owner, 0.1f, [&] { hasMoved = true; }); };
    Frames();
    Time::BeginEra();
    Time::StandStill(true);
    host.Send(7);
    Wait(0.5);
    EXPECT_TRUE(hasMoved);
    Time::StandStill(false);
}

TEST_F(ChannelTest, MessagesForAReceiverThatHasGoneStillTakeTheirPlaces) {
    Inbox stays({8});
    {
        Inbox goes({7});
        for (const int key : {7, 7, 8, 8})
            host.Send(key);
    }
    EXPECT_EQ(ArrivalsPerFrame(stays, 2), (std::vector<size_t>{1, 1}));
}

TEST_F(ChannelTest, TheFirstRegistrationHoldsAndUnregisteringIsExact) {
    Inbox first({7, 8}, Schedulers::MainNet());
    Inbox second({7, 8, 9}, Schedulers::MainNet());
    MessageFlow::Register(7, &first, Schedulers::MainFramelet());
    host.Script(R"({"send": {"key": 7, "times": 5}})");
    DeskLink::I().Step(0);
    EXPECT_EQ(ArrivalsPerFrame(first, 2), (std::vector<size_t>{5, 0}));
    first.messages.clear();
    second.messages.clear();

    MessageFlow::UnRegister(9, &first);
    MessageFlow::UnRegister(7, &second);
    MessageFlow::UnRegister(&first);
    for (const int key : {7, 8, 9})
        MessageFlow::SendMessage(key, 1);
    MessageFlow::UnRegister(9);
    MessageFlow::SendMessage(9, 2);
    EXPECT_EQ(first.Take(), "");
    EXPECT_EQ(second.Take(), "8:1 9:1");
    EXPECT_EQ(ErrorOf([] { MessageFlow::Register(7, static_cast<Inbox*>(nullptr)); }), "CallBack is null. key: 7");
}

TEST_F(ChannelTest, LoopBackIsImmediateAndNeverReachesTheHost) {
    Inbox first({7});
    Inbox second({7});
    first.onMessage = [&] { MessageFlow::UnRegister(&first); };
    MessageFlow::SendMessage(7, 1, "hello");
    EXPECT_EQ(first.Take() + " " + second.Take(), "7:1:hello 7:1:hello");

    MessageFlow::SendNativeMessage(7, 0, IntNativeData(5));
    EXPECT_EQ(second.messages.at(0).CovertNativeData<IntNativeData>()->Data, 5);
    EXPECT_TRUE(first.messages.empty());
    EXPECT_TRUE(host.Traffic().empty());
}

TEST_F(ChannelTest, AnErrorGoesBackToTheGameButNeverIntoTheHost) {
    Inbox faulty({7}, nullptr);
    Inbox later({7});
    faulty.onMessage = [] { throw std::runtime_error("oops"); };
    EXPECT_THROW(MessageFlow::SendMessage(7, 0), std::runtime_error);

    ExpectError("oops");
    host.Send(7);
    Frames();
    EXPECT_EQ(later.Take(), "");
}

TEST_F(ChannelTest, MessagesConvertOnlyToTheirOwnKind) {
    const Bytes data = {0x41, 0xFE};
    EXPECT_EQ(Message(1, 0, 1, "ab", 0).RawData, Bytes());
    EXPECT_FALSE(Message(1, 0, 1, "ab", -1).RawData);
    EXPECT_FALSE(Message(1, 0, 1, nullptr, 2).CovertData<std::string>());
    EXPECT_FALSE(Message(1, 0, 3, data).CovertData<Bytes>());
    EXPECT_EQ(Message(1, 0, 2, data).CovertData<Bytes>(), data);
    for (const auto& [type, error] : {std::pair{2, "Input Type is error.type code: 2"},
                                      {4, "please call CovertNativeData"},
                                      {9, "type error.type code: 9"}}) {
        const Message message(1, 0, type, data);
        EXPECT_EQ(ErrorOf([&] { message.CovertData<std::string>(); }), error);
    }
    EXPECT_EQ(ErrorOf([&] { Message(1, 0, 1, data).CovertNativeData<IntNativeData>(); }), "type is not NativeData");
    EXPECT_EQ(Message(1, -2, 2, data).ToString(), R"({ "Key": 1, "State": -2, "Type": 2, "RawData": "41-FE"})");
    EXPECT_EQ(Message(1, 0, 1, "ab", 2).ToString(), R"({ "Key": 1, "State": 0, "Type": 1, "RawData": "ab"})");
    EXPECT_EQ(Message(1, 0).ToString(), R"({ "Key": 1, "State": 0, "Type": 3, "RawData": null})");
}

TEST_F(ChannelTest, PostsKeepTheirTypeAndTellEmptyFromAbsent) {
    VexelAgent::SendMessage(7, 1);
    VexelAgent::SendMessage(7, 2, OptionalTextView());
    VexelAgent::SendMessage(7, 3, "");
    VexelAgent::SendMessage(7, 4, Bytes{1, 2});
    VexelAgent::SendMessage(7, 5, IntNativeData(9));
    VexelAgent::SendMessage(7, 6, static_cast<const INativeDataWriter*>(nullptr));
    std::string seen;
    for (const HostTraffic& post : host.Received(7))
        seen += Concat(post.state, '/', post.type, '/', post.hasPayload, '/', post.bytes.size(), ' ');
    EXPECT_EQ(seen, "1/3/false/0 2/1/false/0 3/1/true/0 4/2/true/2 5/4/true/4 6/4/false/0 ");
}

TEST_F(ChannelTest, ReservedKeysAreRefusedBeforeAnythingIsSent) {
    for (const int key : {0x0F000000, 0x0F000013, -1}) {
        EXPECT_EQ(ErrorOf([&] { VexelAgent::CallNative(key); }),
                  Concat("Key is bad. Do not use system reserved key. Key is: ", key));
        EXPECT_THROW(VexelAgent::CallNativeReturn<BoolNativeData>(key), std::invalid_argument);
        EXPECT_THROW(VexelAgent::CallNativeCallback(key, owner, [] {}), std::invalid_argument);
    }
    VexelAgent::CallNative(0x0E000005);
    EXPECT_EQ(host.ReceivedKeys(), std::vector{0x0E000005});
}

TEST_F(ChannelTest, ImmediateRepliesMayBeMissingOrEmpty) {
    host.Script(R"({"on": {"7": {"return": 42}, "8": {"return": []}, "0x0F000004": {"return": null},
                           "0x0F000006": {"return": 0.25}}})");
    EXPECT_EQ(VexelAgent::CallNativeReturn<IntNativeData>(7, StringNativeData("why"))->Data, 42);
    EXPECT_EQ(host.Received(7).at(0).text, "why");
    EXPECT_EQ(VexelAgent::CallNativeReturn<IntNativeData>(8)->Data, 0);
    EXPECT_FALSE(VexelAgent::CallNativeReturn<IntNativeData>(9));
    EXPECT_THROW(VexelAgent::CallNativeReturn<DoubleNativeData>(7), std::out_of_range);
    EXPECT_FALSE(VexelAgent::HasIncentiveVideo());
    EXPECT_EQ(VexelAgent::GetBannerHeight(true), 0.25f);
}

TEST_F(ChannelTest, LaterRepliesRunOnceOnTheirScheduler) {
    host.Script(R"({"on": {"7": {"reply": 5, "times": 2}, "8": {"reply": []}, "9": {"reply": null}}})");
    std::string seen;
    for (const int key : {7, 8, 9})
        VexelAgent::CallNativeCallback<IntNativeData>(
            key, BoolNativeData(), owner,
            [&](const auto& reply) { seen += Concat(reply ? reply->Data : -1, MainThread::IsCurrent() ? "m " : "h "); },
            key == 9 ? nullptr : Schedulers::MainNet());
    Frames(3);
    EXPECT_EQ(seen, "-1h 5m 0m ");
    EXPECT_EQ(host.Received(7).at(0).token, 2);
    EXPECT_EQ(host.Received(8).at(0).token, 3);
}

TEST_F(ChannelTest, RepliesEndWithTheirHandleOrTheirOwner) {
    host.On(7, R"({"reply": null})");
    int runs = 0;
    const auto call = [&](Owner by) {
        return VexelAgent::CallNativeCallback(7, by, [&] { ++runs; }, Schedulers::MainNet());
    };
    call(owner)->Dispose();
    call(Object());
    const ReplyHandle managed = call(owner);
    const ReplyHandle kept = call(owner);
    DisposableManager manager;
    manager.Add(managed);
    manager.Add(kept);
    manager.Remove(kept);
    manager.Clear();
    EXPECT_TRUE(managed->Disposed());
    EXPECT_FALSE(kept->Disposed());
    Frames(2);
    EXPECT_EQ(runs, 1);
    EXPECT_TRUE(kept->Disposed());
}

TEST_F(ChannelTest, ASecondVideoDropsTheFirstCallback) {
    std::string seen;
    const ReplyHandle first = VexelAgent::ShowIncentiveVideo(owner, [&](auto) { seen += "first"; });
    VexelAgent::ShowIncentiveVideo(owner, [&](auto result) { seen += Concat("second", result->Status); });
    EXPECT_TRUE(first->Disposed());
    Frames(3);
    EXPECT_EQ(seen, "second0");
    EXPECT_EQ(ErrorOf([&] { VexelAgent::ShowIncentiveVideo(owner, {}); }), "callback");
    EXPECT_EQ(ErrorOf([] { Schedulers::MainFramelet()->IntoQueue([] {}); }),
              "UnSupported, Please use Schedulers.MainNet.");
}

TEST_F(ChannelTest, FixedOperationsUseTheirKeys) {
    VexelAgent::ShowBanner();
    VexelAgent::HideBanner("top");
    VexelAgent::Feedback();
    VexelAgent::Rate();
    VexelAgent::Agreement(1, "terms");
    VexelAgent::OnEvent(EventPlatform::Adjust, "plain");
    VexelAgent::OnEvent(EventPlatform::UMeng, "texts", TextMap{{"a", "b"}});
    VexelAgent::OnEventPlus(EventPlatform::Adjust | EventPlatform::Firebase, "typed", NativeValueMap{{"n", 5}});
    // These three send nothing.
    VexelAgent::OnEvent(EventPlatform::UMeng, std::nullopt);
    VexelAgent::OnEventPlus(EventPlatform::Adjust, "typed", NativeValueMap());
    VexelAgent::OnEventPlus(EventPlatform::Firebase, "typed", std::nullopt);

    EXPECT_EQ(host.ReceivedKeys(), (std::vector{0x0F000008, 0x0F000011, 0x0F00000B, 0x0F00000C, 0x0F000012, 0x0F000009,
                                                0x0F00000A, 0x0F000013}));
    const std::vector<HostTraffic> calls = host.Traffic();
    EXPECT_FALSE(calls.at(0).hasPayload);
    EXPECT_EQ(calls.at(1).text, "top");
    EXPECT_EQ(calls.at(6).text + calls.at(6).data.Dump(), R"(texts{"a":"b"})");
    EXPECT_EQ(calls.at(7).text + calls.at(7).data.Dump(), R"(typed{"n":5})");
}

TEST_F(ChannelTest, OnlyWebLinksAreOpened) {
    for (const char* link : {"", "file:///etc/passwd", "https://example.org/"})
        VexelAgent::OpenURL(link);
    EXPECT_EQ(Device::I().OpenedLinks(), std::vector<std::string>{"https://example.org/"});
}

TEST_F(ChannelTest, LifeEventsFollowTheState) {
    std::string seen;
    VexelAgent::Events().ApplicationBecomeActive.Add(owner, [&] { seen += "front "; });
    VexelAgent::Events().ApplicationEnterBackground.Add(owner, [&] { seen += "back "; });
    for (const int state : {2, 3, 1})
        host.Send(MessageRetain::AppLifeCallback, state);
    VexelAgent::Events().ApplicationBecomeActive.Remove(owner);
    host.Send(MessageRetain::AppLifeCallback, 1);
    VexelAgent::Events().OnApplicationFocus(false);
    EXPECT_EQ(seen, "back front back ");
}

TEST_F(ChannelTest, AHostThreadMaySendWhileTheGameRegistersAndCalls) {
    constexpr size_t count = 2000;
    Inbox inbox({7}, Schedulers::MainNet());
    host.On(8, R"({"reply": null})");
    const std::jthread sender([] {
        for (size_t i = 0; i < count; ++i)
            MessageFlow::SendMessage(7, static_cast<int>(i), "payload");
    });
    while (inbox.messages.size() < count) {
        Inbox passing({7});
        VexelAgent::CallNativeCallback(8, passing, [] {}, Schedulers::MainNet());
        Frames();
        MessageFlow::UnRegister(&passing);
    }
    EXPECT_TRUE(std::ranges::is_sorted(inbox.messages, {}, &Message::State));
}

TEST(HostDoorTest, NobodyIsInsideOnceItHasBeenClosed) {
    HostDoor<std::atomic<int>> door;
    std::atomic<bool> ends = false;
    const auto call = [&] {
        while (!ends)
            door.Enter([](std::atomic<int>& callers) {
                ++callers;
                std::this_thread::yield();
                --callers;
            });
    };
    std::jthread first(call);
    std::jthread second(call);
    for (int game = 0; game < 200; ++game) {
        const auto target = std::make_unique<std::atomic<int>>(0);
        door.Open(*target);
        std::this_thread::sleep_for(std::chrono::microseconds(50));
        door.Close();
        ASSERT_EQ(*target, 0);
    }
    ends = true;
}

TEST_F(ChannelTest, StartTexts) {
    const std::pair<const char*, const char*> cases[] = {{"12#34", "12 34 none"},
                                                         {"12#34#abc", "12 34 abc"},
                                                         {"12#34#", "12 34 "},
                                                         {"12#34#a#b", "12 34 a"},
                                                         {"-5# 7 #x", "-5 7 x"},
                                                         {"12", ""},
                                                         {"12#", ""},
                                                         {"#34", ""},
                                                         {"a#34", ""},
                                                         {"", ""},
                                                         {"9223372036854775808#1", ""}};
    ExpectError("Analyzed Game Info Error:");
    for (const auto& [text, expected] : cases) {
        const std::optional<GameInfo> info = GameInfo::Create(text);
        EXPECT_EQ(info ? Concat(info->Map, ' ', info->Archive, ' ', info->Param.value_or("none")) : "", expected);
    }
}

TEST_F(ChannelTest, FoldersAreAskedForOnceAndCutToTheBuffer) {
    EXPECT_EQ(PathUtils::CacheDir(), Folders::I().cache);
    host.Script(R"({"filesFolder": ""})");
    EXPECT_EQ(PathUtils::FilesDir(), "");
    host.Script(R"({"filesFolder": "later"})");
    EXPECT_EQ(PathUtils::FilesDir(), "");

    Restart();
    host.Script(Concat(R"({"filesFolder": ")", std::string(5000, 'x'), "\"}"));
    EXPECT_EQ(PathUtils::FilesDir().size(), 4096u);
}

TEST_F(ChannelTest, WithoutTheLibraryOnlyStartAndFoldersGoOn) {
    NativeBridge::Replace(std::make_unique<NativeBridge>("libno-such-host.so"));
    std::vector<std::string> warnings;
    Log::Listen(owner, [&](const LogEntry& entry) { warnings.push_back(entry.text); });
    InternalVexelContext::Install();
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(PathUtils::FilesDir(), dataFolder);
        EXPECT_THROW(VexelAgent::SendMessage(7, 0), std::runtime_error);
    }
    Log::StopListening(owner);
    ASSERT_EQ(warnings.size(), 2u);
    EXPECT_TRUE(warnings[1].starts_with("PathUtils#FilesDirImpl()=>"));
}

} // namespace
} // namespace vistrel
