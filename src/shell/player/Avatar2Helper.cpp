#include "shell/player/Avatar2Helper.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/MuseumStore.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "shell/player/MuseumTaskHelper.h"

#include <algorithm>

namespace vistrel {
namespace {

using State = Avatar2Helper::State;

std::string StateKey(int id) {
    return Concat("Avatar2StateSaveKey_", id);
}

std::string SinceKey(int id) {
    return Concat("Avatar2StateTimeSaveKey_", id);
}

std::string HiresKey(int id) {
    return Concat("AvatarADCountSaveKey_", id);
}

int64_t GetOverSeconds(int id) {
    return TimeUtility::TickCount() - PersistentDate::LoadPastTimestamp(SinceKey(id));
}

void AnnounceChange() {
    Avatar2StateChangeEvent::Trigger(Avatar2Helper::AvatarStateChangedEvent, false);
    Avatar2Helper::CheckHaveCanHireNormalAvatar();
}

State StateThatIsDue(const Avatar2Config& member) {
    const State state = Avatar2Helper::GetAvatarState(member.id);
    const int64_t seconds = GetOverSeconds(member.id);
    if (state == State::Working && seconds >= member.workTime)
        return seconds < member.workTime + member.restTime ? State::Resting : State::Idle;
    return state == State::Resting && seconds >= member.restTime ? State::Idle : state;
}

} // namespace

bool Avatar2Helper::CheckAvatar2Unlock() {
    return MuseumStore::I().GetMaxUnlockFloorID() > 1;
}

State Avatar2Helper::GetAvatarState(int id) {
    return static_cast<State>(KeyValueUtils::GetInt(StateKey(id)));
}

void Avatar2Helper::SetAvatarState(int id, State state) {
    KeyValueUtils::SetInt(StateKey(id), static_cast<int>(state));
    if (state != State::Idle)
        PersistentDate::SaveDatetime(SinceKey(id));
}

bool Avatar2Helper::IsAtWork(int id) {
    const State state = GetAvatarState(id);
    return state == State::Working || state == State::Permanent;
}

int64_t Avatar2Helper::GetLastSeconds(int id, int seconds) {
    return seconds - GetOverSeconds(id);
}

int Avatar2Helper::GetAvatarADCount(int id) {
    return KeyValueUtils::GetInt(HiresKey(id));
}

void Avatar2Helper::Hire(const Avatar2Config& member) {
    if (GetAvatarState(member.id) != State::Idle)
        return;
    const int hires = std::clamp(GetAvatarADCount(member.id), 0, member.adMax) + 1;
    KeyValueUtils::SetInt(HiresKey(member.id), hires);
    SetAvatarState(member.id, hires < member.adMax ? State::Working : State::Permanent);
    AnnounceChange();
    if (MuseumTaskHelper::CompleteNewTask(MuseumTaskConfig::avatarRecruit))
        MuseumTaskHelper::CheckMuseumTask();
}

bool Avatar2Helper::IsAllAvatarUnlocked() {
    return std::ranges::all_of(MuseumStore::I().avatar2Configs, [](const Avatar2Config& member) {
        return GetAvatarState(member.id) == State::Permanent;
    });
}

void Avatar2Helper::CheckAllAvatarState() {
    bool anyChanged = false;
    for (const Avatar2Config& member : MuseumStore::I().avatar2Configs) {
        if (const State due = StateThatIsDue(member); due != GetAvatarState(member.id)) {
            SetAvatarState(member.id, due);
            anyChanged = true;
        }
    }
    if (anyChanged)
        AnnounceChange();
}

void Avatar2Helper::CheckHaveCanHireNormalAvatar() {
    const MuseumStore& store = MuseumStore::I();
    const auto isFreeToHire = [&](const AvatarConfig& member) {
        return member.quality == MuseumAvatarQuality::normal && store.GetAvatar2ConfigByID(member.ID) &&
               GetAvatarState(member.ID) == State::Idle;
    };
    Avatar2StateChangeEvent::Trigger(HasCanHireNormalAvatar,
                                     std::ranges::any_of(store.museumAvatarConfig, isFreeToHire));
}

} // namespace vistrel
