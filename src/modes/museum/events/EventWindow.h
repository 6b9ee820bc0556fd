#pragma once

#include "engine/ui/Button.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumReports.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
class Label;
}

namespace vistrel::museum {

// A popup of an event. However it goes, by a button, the back key or at once, it settles exactly once.
class EventWindow : public UIPopupWindow {
public:
    void Wake() override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;
    void DestroyWindow() override;

protected:
    // The row of that event, for a SampleContext.
    static MuseumEventConfig SampleEvent(int id);

    // Every show begins with this.
    void Open(const WindowContext& context, const MuseumEventConfig& event);
    // Runs once, after the window has gone.
    virtual void Settle() {}
    // For coins that have been paid: the counter waits for them, and they fly there when the window has gone.
    void ShowerAfterwards(BigNum amount);
    void SetText(std::string_view path, std::string text) const;
    // For those that have a clock, "bg/time".
    void ShowTimeLeft(int64_t seconds);

    MuseumEventConfig config;

private:
    void SettleOnce();

    Label* timeText = nullptr;
    std::optional<BigNum> coins;
    bool isOpen = false;
};

// One that offers a video.
class EventOfferWindow : public EventWindow {
protected:
    explicit EventOfferWindow(int videoName) : videoName(videoName) {}

    // Shows the window with its offer.
    void Offer(const WindowContext& context, const MuseumEventConfig& event);
    // `reward` runs when the video has been watched, even if the window has gone by then. Otherwise the window closes,
    // and `coins` fly afterwards.
    void AskForVideo(Action reward = {}, std::optional<BigNum> coins = {});

    bool isAccepted = false;

private:
    const int videoName;
    VideoOffer video;
};

// The two that lessons point into.

// Says that a star is about, and for how long.
class UIMuseumFoundStarWindow : public EventWindow {
public:
    static WindowContext SampleContext();
    void ShowWindow(const WindowContext& context) override;
    void Update() override;

    Button* GetfreeGetBtn() const { return Child<Button>("Container/confirm"); }

private:
    void InitWindowOnAwake() override;

    MuseumEventData record;
};

// Says where exhibits are won, and leads there.
class UIMuseumGotoDecodeWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return PaintingTransferContextData{}; }
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

    Button* confirmBtn = nullptr;

private:
    void InitWindowOnAwake() override;
    void GoToDecode();

    bool isCurio = false;
};

} // namespace vistrel::museum
