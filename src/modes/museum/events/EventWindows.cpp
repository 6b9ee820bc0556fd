// The offers and the rewards of the events.

#include "modes/museum/events/EventWindow.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/PropConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/income/ProfitManager.h"
#include "shell/ads/AdDefine.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

using Events = MuseumEventManager;

// These ids serve only the SampleContext methods; a real show brings its own config in the
// context.
constexpr int sampleRichMan = 120001;
constexpr int sampleThief = 120003;

// The last argument names the coin as what was given. It stays empty for events that reward in
// another way, such as a bonus or the dog's levels.
void ReportEvent(int id, bool gaveCoins) {
    AdjustHelper::SendMuseumDepthReport("event", "", Concat(id), {}, 0, 0, {},
                                        gaveCoins ? Concat(PropID::MuseumCoin) : "");
}

// The text wants a factor, not a percentage: 200 percent is shown as 2. The offer and the
// countdown after it share this wording.
std::string StarOffer(const MuseumEventConfig& star) {
    return GameUtility::GetFormattedText("IncreaseRevenueInTime", star.Minutes(), star.Percent() / 100);
}

} // namespace

// The bonus for a video

class UIMuseumPermanentEventWindow : public EventOfferWindow {
public:
    UIMuseumPermanentEventWindow() : EventOfferWindow(AdDefine::AD_MuseumPermanent) {}
    static WindowContext SampleContext() {
        return MuseumPermanentConfigContextData{.config = SampleEvent(Events::PermanentID)};
    }

    void ShowWindow(const WindowContext& context) override {
        Offer(context, context.Get<MuseumPermanentConfigContextData>().config);
    }

    void RefreshText() override {
        const std::string minutes = Format("<color=#4A90E2>{0}</color>", config.Minutes());
        SetText("Context", GameUtility::GetFormattedText("WatchVideoRevenue", minutes, config.IncomeFactor()));
    }

    void Update() override {
        // The record is looked up again on each update, because the event can end while the window
        // is open. The clock then shows zero, and the window stays until it is closed.
        MuseumEventData* record = Events::PermanentEventExist() ? Events::FindRecord(Events::PermanentID) : nullptr;
        ShowTimeLeft(record ? Events::SecondsLeft(*record, record->nextTimeCold) : 0);
    }

private:
    void InitWindowOnAwake() override {
        OnClick("Container/freeBtn", [this] {
            // The reward captures nothing of the window, so it can still run when the window has
            // gone before the video ends.
            AskForVideo([] {
                Events::I().PermanentEvent();
                ReportEvent(Events::PermanentID, false);
            });
        });
    }
};

// The balloon

class UIMuseumGiftWindow : public EventOfferWindow {
public:
    UIMuseumGiftWindow() : EventOfferWindow(AdDefine::AD_MuseumGift) {}
    static WindowContext SampleContext() { return MuseumEventConfigContextData{.config = SampleEvent(Events::GiftID)}; }

    void ShowWindow(const WindowContext& context) override {
        Offer(context, context.Get<MuseumEventConfigContextData>().config);
        // Coins() is read from config, which Offer has just filled, so the amount cannot be worked
        // out before that call.
        amount = ProfitManager::AllFloorsProfitWithTime(config.Coins());
        SetText("gold/goldText", amount.ToString());
    }

private:
    void InitWindowOnAwake() override {
        // The outer lambda holds only `this`, so the amount is read at the click and belongs to
        // the current show. Take pays it, and the same figure is passed on for the coins that fly
        // once the window has gone.
        OnClick("Container/adBtn", [this] { AskForVideo([amount = amount] { Take(amount); }, amount); });
        // Without a video, only this button resets the balloon; there is no Settle here that would
        // do so for other ways of closing.
        OnClick("Container/refuseBtn", [this] {
            Events::I().ResetGiftEvent();
            CloseWindow();
        });
    }

    // Static, so that it cannot touch the window, which may be gone by now. All it needs is the
    // amount copied at the click.
    static void Take(BigNum amount) {
        ReportEvent(Events::GiftID, true);
        PayReward(amount, "event", Events::GiftID);
        Events::I().ResetGiftEvent();
    }

    BigNum amount;
};

// Help

class UIMuseumHoboEventWindow : public EventOfferWindow {
public:
    UIMuseumHoboEventWindow() : EventOfferWindow(AdDefine::AD_MuseumHelp) {}
    static WindowContext SampleContext() {
        return MuseumEventConfigContextData{.config = SampleEvent(Events::tutEvent3ID)};
    }

    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventConfigContextData>();
        // Kept for the buttons, which outlive this call; the context is only borrowed here.
        callBack = data.callBack;
        Offer(context, data.config);
    }

    void RefreshText() override {
        const bool isDog = config.event_type == Events::dog;
        Child("Container/tipImgDog")->SetActive(isDog);
        Child("Container/tipImgMan")->SetActive(!isDog);
        SetText("Context", GameUtility::GetText(isDog ? "DogNeedHelp" : "OfferHelpToGetPaid"));
        SetText("adBtn/Row/Text", GameUtility::GetText(isDog ? "GiveFood" : "GoodHospitality"));
    }

private:
    // The answer comes from the two buttons alone, as this class has no Settle. A window closed in
    // another way would leave callBack without an answer.
    WindowTraits InitWindowCoreData() const override { return {.windowData = {.navigationMode = IgnoreNavigation}}; }

    void InitWindowOnAwake() override {
        // The callback is copied into the reward, because the member is lost with the window,
        // while the answer must still be given after the video.
        OnClick("Container/adBtn", [this] { AskForVideo([callBack = callBack] { Invoke(callBack, true); }); });
        OnClick("Container/refuseBtn", [this] {
            CloseWindow();
            Invoke(callBack, false);
        });
    }

    FlagAction callBack;
};

// The reward has been given when this opens.
class UIMuseumRequiteWindow : public EventWindow {
public:
    static WindowContext SampleContext() { return UIMuseumHoboEventWindow::SampleContext(); }

    // For a man, the coins named here are already in the balance: ShowerAfterwards only holds them
    // back from the counter until the window has gone. A dog gives levels instead, so his branch
    // ends before any coins are worked out.
    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventConfigContextData>();
        floorID = data.floorID;
        Open(context, data.config);
        Child("Container/tipImgDog")->SetActive(IsDog());
        Child("Container/tipImgMan")->SetActive(!IsDog());
        Child("Container/gold")->SetActive(!IsDog());
        ReportEvent(config.id, !IsDog());
        if (IsDog())
            return;
        const BigNum num = ProfitManager::AllFloorsProfitWithTime(config.Coins());
        SetText("gold/goldText", Format("x{0}", num.ToString()));
        ShowerAfterwards(num);
    }

    // The position is always set from contextY and not from where the text is now, so repeated
    // refreshes do not add up. For a dog it is contextY - 110 / 2, which is 55 less than for a
    // man.
    void RefreshText() override {
        SetText("Context", IsDog() ? GameUtility::GetFormattedText("GetPaidFromDog", config.Levels())
                                   : GameUtility::GetText("GetPaidFromHobo"));
        // The dog's words take the place of the coins too.
        Child("Container/Context")->SetY(IsDog() ? contextY - goldHeight / 2 : contextY);
    }

private:
    static constexpr float goldHeight = 110;

    bool IsDog() const { return config.event_type == Events::dog; }
    bool KeepWhenHidden() const override { return true; }
    WindowTraits InitWindowCoreData() const override { return {.windowData = {.navigationMode = IgnoreNavigation}}; }
    // Because this hangs on Settle and not on the button, the levels are raised however the window
    // goes, and only after it has gone.
    void Settle() override { Events::I().DogOrPoorManLevelUp(config, floorID); }

    void InitWindowOnAwake() override {
        // Read once, before RefreshText moves the text for the first time; later the node may hold
        // the dog's position.
        contextY = Child("Container/Context")->Position().y;
        OnClick("Container/confirmBtn", [this] { CloseWindow(); });
    }

    int floorID = 0;
    float contextY = 0;
};

// The rich man

class UIMuseumManEventWindow : public EventOfferWindow {
public:
    UIMuseumManEventWindow() : EventOfferWindow(AdDefine::AD_MuseumRichMan) {}
    static WindowContext SampleContext() { return MuseumEventRichContextData{.config = SampleEvent(sampleRichMan)}; }

    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventRichContextData>();
        call = data.call;
        Offer(context, data.config);
    }

    void RefreshText() override {
        SetText("redText", GameUtility::GetFormattedText("CanGetSomeGold", Events::I().curEventProfit.ToString()));
    }

private:
    void InitWindowOnAwake() override {
        OnClick("Container/getBtn", [this] { AskForVideo([call = call] { Invoke(call, true); }); });
        // Closing is enough for a refusal, since Settle gives the answer.
        OnClick("Container/noWant", [this] { CloseWindow(); });
    }

    void Settle() override {
        // After a watched video the reward has already answered with true, so a refusal must not
        // follow. In the other cases this answer lifts the pause that GreetRichMan put on the
        // figure.
        if (!isAccepted)
            Invoke(call, false);
    }

    FlagAction call;
};

// His coins lie on the floor already.
class UIMuseumManRequiteWindow : public EventWindow {
public:
    static WindowContext SampleContext() { return MuseumEventConfigContextData{.config = SampleEvent(sampleRichMan)}; }

    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventConfigContextData>();
        callBack = data.callBack;
        Open(context, data.config);
        // The sum is only shown. There is no ShowerAfterwards here, so the counter is not held
        // back for it.
        SetText("gold/goldText", Format("x{0}", Events::I().curEventProfit.ToString()));
        ReportEvent(config.id, true);
    }

private:
    void InitWindowOnAwake() override {
        OnClick("Container/confirmBtn", [this] { CloseWindow(); });
    }

    // The flag is false on each closing and carries no choice; the call only tells that the window
    // has gone.
    void Settle() override { Invoke(callBack, false); }

    FlagAction callBack;
};

// The thief: he has got away with coins unless the police are called, or he is caught and a video brings a reward.

class UIMuseumThiefEventWindow : public EventOfferWindow {
public:
    UIMuseumThiefEventWindow() : EventOfferWindow(AdDefine::AD_MuseumThief) {}
    static WindowContext SampleContext() { return MuseumEventRichContextData{.config = SampleEvent(sampleThief)}; }

    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventRichContextData>();
        call = data.call;
        // A positive `state` means that the thief was caught, and the window opens with the reward
        // instead of the loss. This must be set before Offer, whose RefreshText reads it.
        police = data.state > 0;
        // Both sums are copied from the manager at the start, so what is shown, paid and deducted
        // stays the same even if the manager's values change while the window is open.
        profit = Events::I().curEventProfit;
        deficit = Events::I().curEventDeficit;
        Offer(context, data.config);
    }

    void RefreshText() override {
        for (const char* part : {"getBtn", "tipImgCatch"})
            m_ContainerRect->Child(part)->SetActive(police);
        for (const char* part : {"noCareBtn", "policeBtn", "tipImgCome"})
            m_ContainerRect->Child(part)->SetActive(!police);
        SetText("Context", GameUtility::GetText(police ? "CatchTheThief" : "ThiefStoleGold"));
        SetText("gold/goldText",
                police ? "x" + profit.ToString() : Format("<color=#15B071>{0}</color>", "-" + deficit.ToString()));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1500}; }

    void InitWindowOnAwake() override {
        OnClick("Container/noCareBtn", [this] { CloseWindow(); });
        // Calling the police turns the same window from the loss to the reward. From here on
        // Settle no longer takes the deficit, even if the video is not watched.
        OnClick("Container/policeBtn", [this] {
            police = true;
            RefreshText();
        });
        OnClick("Container/getBtn", [this] {
            // Id and profit are copied for the case that the window has gone before the video
            // ends. Passing profit again to AskForVideo only makes the coins fly; PayReward is
            // what pays them.
            const auto reward = [id = config.id, profit = profit] {
                ReportEvent(id, true);
                PayReward(profit, "event", id);
            };
            AskForVideo(reward, profit);
        });
    }

    void Settle() override {
        // With a deficit of 50 and a profit of 80, closing at once costs 50, calling the police
        // and then closing costs nothing, and watching the video brings 80. The loss is taken here
        // so that each way of closing without the police counts as not caring.
        if (!police) {
            ProfitManager::I().ReduceCoin(deficit);
            ReportCoins(PropsHelper::Used, deficit, "event", config.id);
        }
        // The event hears the outcome last, after any loss has been booked.
        Invoke(call, isAccepted);
    }

    FlagAction call;
    bool police = false;
    BigNum profit;
    BigNum deficit;
};

// The star

WindowContext UIMuseumFoundStarWindow::SampleContext() {
    return MuseumFoundStarWindowContextData{.config = SampleEvent(Events::tutEvent1ID)};
}

void UIMuseumFoundStarWindow::InitWindowOnAwake() {
    OnClick("Container/confirm", [this] { CloseWindow(); });
}

void UIMuseumFoundStarWindow::ShowWindow(const WindowContext& context) {
    const auto& data = context.Get<MuseumFoundStarWindowContextData>();
    // The window keeps its own copy of the record, and Update counts the time left from that copy.
    record = data.data;
    Open(context, data.config);
}

void UIMuseumFoundStarWindow::Update() {
    // Reaching zero does not close this window; ShowTimeLeft just stops at zero until the player
    // confirms.
    ShowTimeLeft(Events::SecondsLeft(record, config.time));
}

class UIMuseumStarEventWindow : public EventOfferWindow {
public:
    UIMuseumStarEventWindow() : EventOfferWindow(AdDefine::AD_MuseumStar) {}
    static WindowContext SampleContext() {
        return MuseumEventConfigContextData{.config = SampleEvent(Events::tutEvent1ID), .data = MuseumEventData{}};
    }

    void ShowWindow(const WindowContext& context) override {
        const auto& data = context.Get<MuseumEventConfigContextData>();
        callBack = data.callBack;
        // In the tutorial the star's offer costs no video: the video icon is hidden and a hand
        // points the way. A context without a record counts as an ordinary offer.
        isFree = data.data && data.data->isTutorial;
        Child("Container/getBtn/Row/Icon")->SetActive(!isFree);
        Child("Container/tutHand")->SetActive(isFree);
        Offer(context, data.config);
    }

    void RefreshText() override { SetText("redText", StarOffer(config)); }

private:
    void InitWindowOnAwake() override {
        OnClick("Container/getBtn", [this] {
            if (!isFree)
                return AskForVideo([callBack = callBack, id = config.id] {
                    ReportEvent(id, false);
                    Invoke(callBack, true);
                });
            // The exchange lets only the first click through, so a quick second one cannot accept
            // twice while the window closes. It also sets isAccepted before the close, which keeps
            // Settle from sending a refusal after the acceptance.
            if (std::exchange(isAccepted, true))
                return;
            Invoke(callBack, true);
            CloseWindow();
            AdjustHelper::SendMuseumDepthReport("noobguide", "", "5-4");
        });
    }

    void Settle() override {
        // The free path and the video path both set isAccepted and answer with true themselves, so
        // only a window closed without either reports a refusal.
        if (!isAccepted)
            Invoke(callBack, false);
    }

    FlagAction callBack;
    bool isFree = false;
};

// Counts the bonus down, and closes with it.
class UIMuseumStarRequiteWindow : public EventWindow {
public:
    static WindowContext SampleContext() { return UIMuseumStarEventWindow::SampleContext(); }

    void ShowWindow(const WindowContext& context) override {
        // The whole context is copied, since Update needs the record for as long as the window is
        // open and Settle needs the callback after that.
        data = context.Get<MuseumEventConfigContextData>();
        Open(context, data.config);
    }

    void RefreshText() override { SetText("redText", StarOffer(config)); }

    void Update() override {
        // Without a record there is nothing to count from, and the window waits for its button.
        // The check for closing keeps a run-out bonus from asking for the close again on each
        // update while the window hides.
        if (!data.data || IsClosing())
            return;
        const int64_t left = Events::SecondsLeft(*data.data, config.Duration());
        ShowTimeLeft(left);
        if (left < 1)
            CloseWindow();
    }

private:
    void InitWindowOnAwake() override {
        OnClick("Container/confirmBtn", [this] { CloseWindow(); });
    }

    // Runs for the button and for the end of the countdown alike, with true in both cases.
    void Settle() override { Invoke(data.callBack, true); }

    MuseumEventConfigContextData data;
};

// The way to more exhibits

void UIMuseumGotoDecodeWindow::InitWindowOnAwake() {
    // The button is kept in a public member so that a lesson can point at it.
    confirmBtn = OnClick("Container/confirm", [this] { GoToDecode(); });
    OnClick("Container/neverHint", [this] {
        // The choice is stored as a mark under this key, and the click still leads on like the
        // plain button.
        KeyValueUtils::SetString("MuseumGotoDecode", "MuseumGotoDecode");
        GoToDecode();
    });
}

void UIMuseumGotoDecodeWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    // RefreshText chooses its words by this flag, so it is set first. This window does not derive
    // from EventWindow, whose Open would refresh the text, and so it makes that call itself.
    isCurio = context.Get<PaintingTransferContextData>().type == WebMuseumThingsConfig::curio;
    Child<Image>("Container/boothImg")->SetSprite(Concat("museum/events/img_pop_prompt_", isCurio ? 2 : 1));
    RefreshText();
}

void UIMuseumGotoDecodeWindow::RefreshText() {
    Child<Label>("Container/Context")->SetText(GameUtility::GetText(isCurio ? "TitleGetQiwu" : "TitleGetPainting"));
}

void UIMuseumGotoDecodeWindow::GoToDecode() {
    // Without a menu window there is nowhere to lead, and the popup just closes.
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->MuseumGotoDecode();
    CloseWindow();
}

} // namespace vistrel::museum

namespace vistrel {

// Most of these classes are defined in this source file alone, so their ClassOf can be
// instantiated only here, where they are complete. Each line emits the function for other units to
// link against, and a new window defined here needs a line of its own for that.
template WindowClass ClassOf<museum::UIMuseumFoundStarWindow>();
template WindowClass ClassOf<museum::UIMuseumGiftWindow>();
template WindowClass ClassOf<museum::UIMuseumGotoDecodeWindow>();
template WindowClass ClassOf<museum::UIMuseumHoboEventWindow>();
template WindowClass ClassOf<museum::UIMuseumManEventWindow>();
template WindowClass ClassOf<museum::UIMuseumManRequiteWindow>();
template WindowClass ClassOf<museum::UIMuseumPermanentEventWindow>();
template WindowClass ClassOf<museum::UIMuseumRequiteWindow>();
template WindowClass ClassOf<museum::UIMuseumStarEventWindow>();
template WindowClass ClassOf<museum::UIMuseumStarRequiteWindow>();
template WindowClass ClassOf<museum::UIMuseumThiefEventWindow>();

} // namespace vistrel
