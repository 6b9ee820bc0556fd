#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/TextField.h"
#include "shell/account/AccountTest.h"
#include "shell/account/codes/ConversionManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Failure = ConversionManager::Failure;

class GiftCodeTest : public AccountTest {
protected:
    TextField& Open() {
        UICenterMasterManager::I().ShowWindow(WindowID_Conversion);
        Tap("UIConversionWindow/Input");
        return *Find("UIConversionWindow/Input")->Get<TextField>();
    }

    // None for a success.
    std::optional<Failure> Redeem(const char* code) {
        std::optional<Failure> failure;
        bool isOver = false;
        ConversionManager::I().GetReward(
            code, [&](Failure why) { failure = why; }, [&](const auto&) { isOver = true; });
        EXPECT_TRUE(Await([&] { return isOver || failure; }));
        return failure;
    }
};

TEST_F(GiftCodeTest, ACodePressedTwicePaysOnceThoughItsWindowHasGone) {
    const int before = PropsHelper::GetProp_Glass();
    Open();
    Type("WELCOME");
    cloud->SetFault(CloudServer::Fault::Stall);
    Tap("UIConversionWindow/confirm");
    Wait(0.5);
    Tap("UIConversionWindow/confirm");
    Tap("UIConversionWindow/Close");
    WaitUntilGone("UIConversionWindow");

    cloud->SetFault(CloudServer::Fault::None);
    EXPECT_TRUE(Await([&] { return PropsHelper::GetProp_Glass() == before + 5; }));
    Wait(1);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before + 5);
    EXPECT_EQ(Redeem("WELCOME"), Failure::InvalidCode);
}

TEST_F(GiftCodeTest, EachKindOfAnswerEndsTheExchange) {
    EXPECT_EQ(Redeem("UNKNOWN"), Failure::InvalidCode);
    for (const auto& [fault, failure] : {std::pair{CloudServer::Fault::Fail, Failure::Other},
                                         {CloudServer::Fault::CutOff, Failure::Other},
                                         {CloudServer::Fault::Portal, Failure::InvalidCode}}) {
        cloud->SetFault(fault);
        EXPECT_EQ(Redeem("UNKNOWN"), failure);
    }

    // A new server refuses the old token.
    cloud.emplace(served);
    Settings::I().Override("giftCodes.url", cloud->Address());
    EXPECT_EQ(Redeem("WELCOME"), Failure::Other);
    Settings::I().Override("giftCodes.url", "http://plain.test");
    EXPECT_EQ(Redeem("WELCOME"), Failure::Other);
}

TEST_F(GiftCodeTest, HoldingTheFieldOffersToPaste) {
    const TextField& field = Open();
    Type("AB");
    Device::I().SetClipboard("CD");
    const Vec2 pixel = MiddlePixel(field.GetNode());
    Input::I().FeedPress(0, pixel);
    Wait(0.9);
    EXPECT_FALSE(Find("pasteBtn"));
    Wait(0.2);
    Input::I().FeedRelease(0, pixel);
    Tap("pasteBtn");
    EXPECT_EQ(field.Text(), "ABCD");
    EXPECT_FALSE(Find("pasteBtn"));
}

TEST_F(GiftCodeTest, TheFieldSelectsCutsAndComposes) {
    TextField& field = Open();
    const auto press = [&](std::initializer_list<Key> keys) {
        for (const Key key : keys)
            Input::I().FeedKey(key);
        Frames();
    };
    Type("abcd");
    press({Key::Shift, Key::Left});
    press({Key::Shift, Key::Left});
    press({Key::Cut});
    EXPECT_EQ(field.Text() + "|" + Device::I().Clipboard(), "ab|cd");

    press({Key::SelectAll});
    Input::I().FeedComposition("xiao");
    press({Key::Backspace});
    EXPECT_EQ(field.Text(), "");
    Shot(dataFolder + "/composing.png");
    Type("小明明");
    Drag(field.GetNode(), {300, 0});
    EXPECT_TRUE(field.SelectedText().ends_with("明"));
}

} // namespace
} // namespace vistrel
