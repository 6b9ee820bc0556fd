#include "modes/museum/MuseumUpkeep.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/time/TimeUtility.h"
#include "engine/base/Time.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {
namespace {

constexpr float petMoodCheckInterval = 60;
constexpr float avatarCheckInterval = 15;
constexpr int hoursBeforeNaturalFall = 2;

// Advances the timer by this frame, and starts it anew once it has run past the interval.
bool IsDue(float& timer, float interval) {
    timer += Time::Delta();
    if (timer <= interval)
        return false;
    timer = 0;
    return true;
}

} // namespace

void MuseumUpkeep::SetResidents(Owner owner, IMuseumResidents& newResidents) {
    residents = &newResidents;
    residentsOwner = std::move(owner);
}

void MuseumUpkeep::Update() {
    if (!residents || !residentsOwner.IsAlive())
        return;
    if (GameCenterController::I().StartGameOver && residents->HasPets()) {
        // The two systems number their pets differently.
        if (const bool isSecond = residents->HasSecondPets(); std::exchange(isSecondPet, isSecond) != isSecond)
            currentPet.reset();
        LetMoodsFallNaturally();
        if (!rule)
            BeginFastFall();
        LetOneMoodFallFast();
    }
    CheckStaff();
}

void MuseumUpkeep::LetMoodsFallNaturally() {
    if (!IsDue(petMoodCheckTimer, petMoodCheckInterval))
        return;
    Debuger::Log("Vexel:GameCenterController:Update:检查宠物心情是否自然减少");
    const int64_t seconds = TimeUtility::TickCount() - residents->GetLastReduceMoodTime();
    if (const int hours = static_cast<int>(seconds / DateTime::secondsPerHour); hours >= hoursBeforeNaturalFall)
        residents->NaturalReduceMood(hours);
    residents->HaveEmptyMoodPet();
}

void MuseumUpkeep::BeginFastFall() {
    Debuger::Log("Vexel:获取初始宠物心情数据及配置文件");
    rule = residents->GetMoodRule();
    if (rule->onlineReduce.size() < 2)
        return Log::Error("The pets' \"onlineReduce\" needs two numbers");
    currentPet = residents->PickPetToFastReduce({});
    pickTimer = rule->onlineCD;
    reduceTimer = rule->onlineReduce[0];
}

void MuseumUpkeep::LetOneMoodFallFast() {
    if (rule->onlineReduce.size() < 2)
        return;
    if (currentPet && IsDue(reduceTimer, rule->onlineReduce[0])) {
        Debuger::Log("Vexel:减少目标宠物心情");
        residents->MinusPetMood(*currentPet, rule->onlineReduce[1]);
        ReducePetMoodEvent::Trigger(*currentPet);
    }
    if (IsDue(pickTimer, rule->onlineCD)) {
        Debuger::Log("Vexel:随机获取一只在线减少心情的宠物");
        currentPet = residents->PickPetToFastReduce(currentPet);
    }
}

void MuseumUpkeep::CheckStaff() {
    if (IsDue(avatarCheckTimer, avatarCheckInterval) && ABTest_022::ContainNewAvatar())
        residents->CheckAllAvatarState();
}

} // namespace vistrel
