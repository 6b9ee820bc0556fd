#pragma once

// The widgets of the page that show the running events and open their windows. The engine calls them in every frame.

#include "core/config/MuseumRecords.h"
#include "engine/motion/Tween.h"
#include "modes/museum/income/Armatures.h"

namespace vistrel {
class Button;
class CanvasGroup;
class Image;
class Label;
} // namespace vistrel

namespace vistrel::museum {

// A round picture with a speech bubble, which pulses until it is tapped.
class CallingEventItem : public Component {
public:
    void Hide();
    void Wake() override;

    Button* avatarBtn = nullptr;
    Button* tipImageBtn = nullptr;

protected:
    // Only the first call after a Hide does anything.
    void Appear(bool calls);
    void SetLook(const MuseumEventConfig& config, const std::string& picture, const char* tipKey);
    virtual void ButtonOnClick() = 0;

    int eventID = 0;

private:
    Image* face = nullptr;
    Label* tipText = nullptr;
    Tween tweenSeq;
    bool isFirstShow = false;
};

// The visitor of the moment, or the star's bonus.
class ManEventItem : public CallingEventItem {
public:
    void SetInfo(const MuseumEventConfig& config, int64_t secondsLeft);
    void Show(bool showTip) { Appear(showTip); }
    void Wake() override;

private:
    void ButtonOnClick() override;

    Label* timeText = nullptr;
    Node* ic_go = nullptr;
};

class AdHoboEventItem : public CallingEventItem {
public:
    void Show(const MuseumEventConfig& config);

private:
    void ButtonOnClick() override;
    static void HoboResult(const MuseumEventConfig& config, bool isHelp);
};

// Always on offer; only its countdown comes and goes.
class AdPermanentEventItem : public Component {
public:
    void HideTime();
    void UpdateTimeSpan(int64_t secondsLeft);
    void Wake() override;

private:
    Node* timeGo = nullptr;
    Label* timeText = nullptr;
};

// The balloon. Its way leads through the children of "udAnchors", beside it.
class GiftEventItem : public Component {
public:
    float duration = 30; // of the flight

    // Flies from the start and then runs the action, or waits at the end.
    void SetInfo(bool playFloat, Action call);
    void HideGift() { SetNodeActive(false); }
    void Wake() override;
    void Update() override;

    template <class F> friend void Describe(F& f, GiftEventItem& r) { f("duration", r.duration); }

private:
    void SetFlying(bool flying);

    CanvasGroup* group = nullptr;
    Node* QBtn = nullptr;
    Skin balloon;
    Tween seq;
};

} // namespace vistrel::museum
