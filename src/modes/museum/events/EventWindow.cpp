/*
 * Gives the event popups a common life: Open shows the window and stores its event, and each way
 * of closing it leads to SettleOnce, which lets held coins fly and then calls Settle. For windows
 * with a video, Offer prepares and reports it, and AskForVideo requests it and ties the reward to
 * its end.
 */
#include "modes/museum/events/EventWindow.h"

#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

MuseumEventConfig EventWindow::SampleEvent(int id) {
    MuseumCommon::ReadTablesIfMissing();
    const MuseumEventConfig* row = MuseumEventManager::FindConfig(id);
    return row ? *row : MuseumEventConfig{};
}

void EventWindow::Wake() {
    if (const Node* clock = GetNode().Find("Container/bg/time"))
        timeText = clock->Get<Label>();
    UIPopupWindow::Wake();
}

void EventWindow::Open(const WindowContext& context, const MuseumEventConfig& event) {
    UIPopupWindow::ShowWindow(context);
    config = event;
    isOpen = true;
    // RefreshText reads config and the fields of the subclass, so a subclass has to fill those
    // before it calls Open.
    RefreshText();
}

void EventWindow::HideWindow(Action onComplete) {
    UIPopupWindow::HideWindow([this, onComplete] {
        Invoke(onComplete);
        SettleOnce();
    });
}

void EventWindow::HideWindowDirectly() {
    UIPopupWindow::HideWindowDirectly();
    SettleOnce();
}

void EventWindow::DestroyWindow() {
    UIPopupWindow::DestroyWindow();
    SettleOnce();
}

void EventWindow::SettleOnce() {
    // The flag is cleared first, so a window that is hidden and then destroyed settles once, and
    // one that was never opened settles nothing.
    if (!std::exchange(isOpen, false))
        return;
    if (const std::optional<BigNum> amount = std::exchange(coins, {})) {
        ProfitManager::I().HoldBack(this, 0);
        ProfitManager::I().ShowerCoins(*amount);
    }
    Settle();
}

void EventWindow::ShowerAfterwards(BigNum amount) {
    coins = amount;
    ProfitManager::I().HoldBack(this, amount);
}

void EventWindow::SetText(std::string_view path, std::string text) const {
    m_ContainerRect->Child<Label>(path)->SetText(std::move(text));
}

void EventWindow::ShowTimeLeft(int64_t seconds) {
    timeText->SetText(MuseumCommon::SetTimeText(std::max<int64_t>(seconds, 0)));
}

void EventOfferWindow::Offer(const WindowContext& context, const MuseumEventConfig& event) {
    Open(context, event);
    video = event.trigger_type == MuseumTriggerType::live
                ? MuseumVideo(videoName, "event", {.reward_num = 2})
                : MuseumVideo(videoName, "event", {.reward_num = 3, .reward_num_sub = Concat(event.id)}, event.id);
    video.ReportShown();
}

void EventOfferWindow::AskForVideo(Action reward, std::optional<BigNum> coins) {
    const auto pay = [window = Ref(this), reward, coins] {
        // isAccepted has to be set before CloseWindow, since Settle overrides read it to tell an
        // accepted offer from a refused one.
        if (window) {
            window->isAccepted = true;
            window->CloseWindow();
        }
        Invoke(reward);
        if (window && coins)
            window->ShowerAfterwards(*coins);
    };
    WatchAD = true;
    video.Ask({.pay = pay});
}

} // namespace vistrel::museum
