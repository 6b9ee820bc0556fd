#include "modes/museum/pets/PetTouchArea.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/scenes/watchers/Strokes.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr double moodForASecondOfIncome = 50;
constexpr float hopSeconds = 0.5f;
constexpr float heartInterval = 0.14f;
constexpr float heartSeconds = 0.9f;

} // namespace

void PetTouchArea::Wake() {
    m_CoinSample = Child("Coin");
    heart = Child("Heart");
    coins = Child("Coins");
}

void PetTouchArea::SetPetInfo(Pet newPet) {
    Interrupt();
    pet = std::move(newPet);
    count = 0;
    showedCoin = false;
}

bool PetTouchArea::IsPetContent() const {
    return pet.Mood() >= PetMoodHelper::MaxMood;
}

void PetTouchArea::OnPress(const PointerEvent& event) {
    if (IsPressed())
        return;
    finger = event.finger;
    checkDrag = event.screenPixel;
    eratimmer = heartTimer = 0;
}

void PetTouchArea::OnRelease(const PointerEvent& event) {
    if (finger == event.finger)
        EndPress(true);
}

void PetTouchArea::Update() {
    const Touch* touch = finger ? FindRow(Input::I().Touches(), &Touch::finger, *finger) : nullptr;
    if (!touch)
        return;
    if ((heartTimer -= Time::Delta()) <= 0) {
        heartTimer = heartInterval;
        RaiseHeart(touch->screenPixel);
    }
    CheckTouch(touch->screenPixel);
}

void PetTouchArea::CheckTouch(Vec2 screenPixel) {
    if ((eratimmer += Time::Delta()) <= erasure.offTime)
        return;
    eratimmer = 0;
    const Vec2 wayInUnits = (screenPixel - std::exchange(checkDrag, screenPixel)) / Screen::I().PixelsPerUnit();
    const int stroke = scenes::watch::StrokeOf(wayInUnits, erasure);
    if (stroke != 0 && std::exchange(direction, stroke) != stroke)
        OnTouch();
}

void PetTouchArea::OnTouch() {
    onStroke.Emit();
    const int gain = std::min(TouchAddMood, PetMoodHelper::MaxMood - pet.Mood());
    if (++count < TouchInterval || gain < 1)
        return;
    count = 0;
    totalRecoverMood += gain;
    PetMoodHelper::AddMood(pet.moodKey, gain);
    onMoodRaised.Emit();
    DropCoin();
    if (ABTest_022::ContainNewMuseumTask() && MuseumTaskHelper::CompleteNewTask(MuseumTaskConfig::strokeCat))
        MuseumTaskHelper::CheckMuseumTask();
}

void PetTouchArea::DropCoin() {
    showedCoin = true;
    const int x = std::exchange(left, !left) ? Random::Range(-220, -85) : Random::Range(85, 220);
    Node& coin = m_CoinSample->Clone(*coins);
    coin.SetActive(true);
    tween::Sequence(coin)
        .Append(tween::Move(coin, {x / 2.f, 120}, hopSeconds).SetEase(Ease::OutQuad))
        .Append(tween::Move(coin, {static_cast<float>(x), pet.isSecond ? -120.f : -80.f}, hopSeconds)
                    .SetEase(Ease::OutBounce));
    AudioManager::I().PlaySound(AudioName::museum_coin_sel);
}

void PetTouchArea::RaiseHeart(Vec2 screenPixel) {
    Node& rising = heart->Clone(GetNode());
    rising.SetActive(true);
    rising.SetWorldPosition(Screen::I().ToWorld(screenPixel));
    rising.SetScale(0.3f);
    tween::Scale(rising, Random::Range(0.7f, 1.2f), heartSeconds);
    tween::Move(rising, rising.Position() + Vec2{Random::Range(-70.f, 70.f), 200}, heartSeconds);
    tween::Fade(*rising.Get<Image>(), 0, heartSeconds).SetEase(Ease::InCubic).OnComplete([&rising] {
        rising.Destroy();
    });
}

void PetTouchArea::EndPress(bool announce) {
    finger.reset();
    direction = 0;
    if (totalRecoverMood == 0)
        return;
    coins->DestroyChildren();
    Invoke(std::exchange(touchedAction, {}));

    BigNum gold =
        ProfitManager::AllFloorsProfitWithTime(1) * (std::exchange(totalRecoverMood, 0) / moodForASecondOfIncome);
    if (const auto* level = pet.isSecond ? MuseumStore::I().GetPet2_PetLevelInfo(pet.id) : nullptr)
        gold *= std::max(level->coinMultiple, 1.0);
    PropsHelper::AcquirePropByID(PropID::MuseumCoin, gold, "museum_pet_mood");
    ProfitManager::I().RefreshCounter();
    if (announce)
        UICenterMasterManager::I().ShowWindow(WindowID_PetMoodGetGoldWindow,
                                              MuseumPetMoodGetGoldWindowContextData{.petid = pet.id, .gold = gold});
}

} // namespace vistrel::museum
