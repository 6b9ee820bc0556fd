#pragma once

// Tables of what pays, and of what may interrupt it. Each case expects exactly one payment.

#include "engine/ui/Button.h"
#include "shell/shop/RewardsTest.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

#include <filesystem>

namespace vistrel {

struct Payer {
    const char* name;
    // Makes the reward due and opens its window.
    std::function<void(RewardsTest&)> open;
    const char* button; // none: showing the window is what pays
    bool needsVideo;
    // What it pays, as one number.
    std::function<int()> balance;
    int amount;
    // The window in which the same reward could be asked for again, if there is one.
    WindowID again = WindowID_Invaild;
    // For a reward that is owed first, and fetched later.
    std::function<void(RewardsTest&)> collect;
};

enum class Interruption { WindowClosed, PressedTwice, VideoRefused, VideoAnsweredTwice, GameKilled, ClockSetBack };
constexpr const char* interruptionNames[] = {"WindowClosed",       "PressedTwice", "VideoRefused",
                                             "VideoAnsweredTwice", "GameKilled",   "ClockSetBack"};

struct InterruptionCase {
    Payer payer;
    Interruption interruption;
};

// Each payer with each of those interruptions that can befall it.
inline std::vector<InterruptionCase> Cases(const std::vector<Payer>& payers,
                                           const std::vector<Interruption>& interruptions = {
                                               Interruption::WindowClosed, Interruption::PressedTwice,
                                               Interruption::VideoRefused, Interruption::VideoAnsweredTwice,
                                               Interruption::GameKilled, Interruption::ClockSetBack}) {
    using enum Interruption;
    std::vector<InterruptionCase> cases;
    for (const Payer& payer : payers)
        for (const Interruption each : interruptions) {
            const bool isOfVideo = each == VideoRefused || each == VideoAnsweredTwice;
            if ((payer.needsVideo || !isOfVideo) && (payer.button || each != PressedTwice))
                cases.push_back({payer, each});
        }
    return cases;
}

inline std::string NameOfCase(const testing::TestParamInfo<InterruptionCase>& info) {
    return Concat(info.param.payer.name, "_", interruptionNames[static_cast<int>(info.param.interruption)]);
}

class InterruptionsTest : public RewardsTest, public testing::WithParamInterface<InterruptionCase> {
protected:
    void ExpectOnePayment();

    void Press() {
        if (const Node* button = payer.button ? Find(payer.button) : nullptr)
            button->Get<Button>()->Click();
    }

    // Only what is on the disk now is left to the next start.
    void Kill() {
        namespace fs = std::filesystem;
        const std::string copy = dataFolder + ".killed";
        fs::copy(dataFolder, copy, fs::copy_options::recursive);
        app.reset();
        clock = nullptr;
        fs::remove_all(dataFolder);
        fs::rename(copy, dataFolder);
        StartAgain();
        Wait(1.5);
    }

    const Payer& payer = GetParam().payer;
};

inline void InterruptionsTest::ExpectOnePayment() {
    int before = payer.balance();
    payer.open(*this);
    if (payer.button) {
        before = payer.balance();
        ASSERT_TRUE(Find(payer.button));
    }

    switch (GetParam().interruption) {
    case Interruption::WindowClosed:
        host.On(SystemDefine::IncentiveVideo, R"({"usual": true, "after": 1})");
        Press();
        CloseAll();
        break;
    case Interruption::PressedTwice:
        Press();
        Press();
        break;
    case Interruption::VideoRefused:
        host.Script(R"({"notices": "refuse"})");
        Press();
        Wait(1);
        EXPECT_EQ(payer.balance(), before);
        host.Script(R"({"notices": "accept"})");
        Press();
        break;
    case Interruption::VideoAnsweredTwice:
        host.On(SystemDefine::IncentiveVideo, R"({"usual": true, "times": 2})");
        Press();
        break;
    case Interruption::GameKilled:
        Press();
        Frames(3);
        Kill();
        break;
    case Interruption::ClockSetBack:
        Press();
        Frames(3);
        clock->SetUtcMillis(clock->UtcMillis() - int64_t{3000} * secondsPerDay);
        StartAgain();
        break;
    }
    Wait(1.5);
    if (payer.collect)
        payer.collect(*this);
    EXPECT_EQ(payer.balance(), before + payer.amount);

    if (payer.again != WindowID_Invaild) {
        CloseAll();
        Open(payer.again, ADShortTermGoalWindowContextData{});
        Press();
        Wait(0.5);
        EXPECT_EQ(payer.balance(), before + payer.amount);
    }
}

} // namespace vistrel
