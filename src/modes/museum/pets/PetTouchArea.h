#pragma once

#include "core/config/Pets.h"
#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"
#include "modes/scenes/format/Erasure.h"

namespace vistrel::museum {

// Lies over a pet, and turns rubbing into strokes: each change of direction is one. Every few strokes raise the pet's
// mood and drop a coin, and what a press has gained is paid when it ends.
class PetTouchArea : public Component, public PressHandler {
public:
    static constexpr int TouchInterval = 4;
    static constexpr int TouchAddMood = 20;

    scenes::Erasure erasure; // in design units
    Signal<> onStroke;
    Signal<> onMoodRaised;
    bool showedCoin = false; // this pet has dropped one

    void SetPetInfo(Pet newPet);
    // Runs once, at the next payout.
    void AddTouchAction(Action action) { touchedAction = std::move(action); }
    bool IsPressed() const { return finger.has_value(); }
    // No stroke can raise its mood.
    bool IsPetContent() const;
    // For a press that is cut short: pays what it has gained, without a window.
    void Interrupt() { EndPress(false); }

    void Wake() override;
    void Update() override;
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;

    template <class F> friend void Describe(F& f, PetTouchArea& r) {
        f("dir", r.erasure.dir);
        f("disLimit", r.erasure.disLimit);
        f("offTime", r.erasure.offTime);
    }

private:
    void CheckTouch(Vec2 screenPixel);
    void OnTouch();
    void DropCoin();
    void RaiseHeart(Vec2 screenPixel);
    void EndPress(bool announce);

    Node* m_CoinSample = nullptr;
    Node* heart = nullptr;
    Node* coins = nullptr;

    Pet pet;
    std::optional<int> finger;
    Vec2 checkDrag; // in screen pixels, at the last sample
    float eratimmer = 0;
    float heartTimer = 0;
    int direction = 0;
    int count = 0;
    int totalRecoverMood = 0;
    bool left = false;
    Action touchedAction;
};

} // namespace vistrel::museum
