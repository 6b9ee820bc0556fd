#pragma once

#include "modes/level/lists/LevelCard.h"

#include <string>
#include <string_view>

namespace vistrel {

class Image;
class Label;

// The card of a level whose picture may come free with time. While it is locked it shows the countdown, with a button
// that ends the wait for a video, and then a button that takes the picture. Its template uses "Parts/TimedLevelCard".
class TimedLevelCard : public LevelCard {
public:
    // The queue of free pictures of the card's mode.
    struct Queue {
        int (*remainTime)();
        bool (*calculate)();
        int earlyVideo;
        const char* earlyAdId;
        int stageType;
    };

    explicit TimedLevelCard(const Queue& queue) : queue(queue) {}

    void Wake() override;
    void Update() override;

protected:
    void RefreshDisplay() override;
    // The button has been tapped for a picture whose time has come. The level is unlocked and saved already.
    virtual void Acquire(const std::string& assetName) = 0;
    // The button has been tapped while the timer runs.
    virtual void AcquireEarly() = 0;
    // Asks for the video that ends the wait, with the level's id as its subject.
    void AskForEarlyVideo(int chapterID) const;
    // Whether the wait for its picture is over, also when the card has gone. None for a picture without a timer.
    std::function<bool()> EndOfWait() const;

    Node* acquireRoot = nullptr;

private:
    bool IsReady() const;
    void OnAcquireButtonClick();
    void Tick();

    const Queue& queue;
    Label* countDown = nullptr;
    Image* acquireButton = nullptr;
    Label* acquireButtonText = nullptr;
    Node* acquireVideoIcon = nullptr;
    Node* acquireRedDot = nullptr;
    double nextTickTime = 0;
};

} // namespace vistrel
