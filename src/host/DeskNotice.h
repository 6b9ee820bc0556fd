#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace vistrel {

// What the desk host shows in place of a phone's rewarded video, store dialog or legal page. It covers the game, whose
// time stands still meanwhile, answers once and goes.
class DeskNotice : public Component {
public:
    struct Offer {
        std::string nameKey;
        std::string picture; // a sprite
        int amount = 0;      // 0: it is not counted
        std::string price;
    };
    using Answer = std::function<void(bool accepted)>;

    static void ShowVideo(float seconds, Answer answer);
    static void ShowPurchase(const Offer& offer, Answer answer);
    // Something to read, by the keys of its texts.
    static void ShowText(std::string titleKey, std::string textKey, std::string_view picture, Answer answer);

    // The back key then cancels the notice, and is not the game's.
    static bool IsShown();

    void Wake() override;
    void Update() override;
    void OnDestroy() override;

private:
    static DeskNotice& Open(std::string_view page, Answer answer);
    Routine CountDown(float seconds);
    void Finish(bool accepted);

    Answer answer;
    float gameSpeed = 1;
};

} // namespace vistrel
