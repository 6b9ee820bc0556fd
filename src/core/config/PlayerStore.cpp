#include "core/config/PlayerStore.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/StringExtension.h"
#include "core/config/PetMoodHelper.h"
#include "engine/base/Random.h"
#include "engine/data/Record.h"

namespace vistrel {
namespace {

constexpr const char* guestNameGivenKey = "generateguestname";

std::string GuestName() {
    return Concat("guest", Random::Range(100'000, 999'999));
}

} // namespace

void PlayerStore::ReadOrCreateInfo_Props() {
    if (!player.Read()) {
        props.currentName = GuestName();
        WriteProps();
    } else if (!KeyValueUtils::HasKey(guestNameGivenKey)) {
        KeyValueUtils::SetFlag(guestNameGivenKey);
        if (props.currentName.empty()) {
            props.currentName = GuestName();
            WriteProps(); // it is given only once, so it must not wait for the next change
        }
    }
}

const std::string& PlayerStore::ShownName() const {
    const bool isSignedIn = KeyValueUtils::HasKey(AccountInfo_SaveKey);
    return isSignedIn && !props.accountName.empty() ? props.accountName : props.currentName;
}

void PlayerStore::AddLevelBonus(int headIndex) {
    props.unlcokHeads.push_back(headIndex);
    WriteProps();
}

void PlayerStore::AddFreeLevel(std::string_view levelName) {
    props.acquiredFreeLevel.push_back(StringExtension::Head(levelName));
    WriteProps();
}

bool PlayerStore::ChangeHead(int index) {
    if (index == props.currentHeadIndex)
        return false;
    props.currentHeadIndex = index;
    WriteProps();
    return true;
}

void PlayerStore::SetPVPModeStarCount(int count) {
    props.pvpStarCount = count;
    WriteProps();
}

void PlayerStore::AcquirePet(int targetID) {
    const PetItemModel pet{.index = props.petItems.empty() ? 1 : props.petItems.back().index + 1, .petID = targetID};
    props.petItems.push_back(pet);
    WriteProps();
    PetMoodHelper::SavePetMood(pet, 0);
}

void PlayerStore::ReleasePet(int index) {
    for (const PetItemModel& pet : props.petItems)
        if (pet.index == index)
            KeyValueUtils::DeleteKey(PetMoodHelper::KeyOf(pet));
    std::erase_if(props.petItems, [&](const PetItemModel& pet) { return pet.index == index; });
    WriteProps();
}

int PlayerStore::GetCurrentPetCountByID(int petid) const {
    return std::ranges::count(props.petItems, petid, &PetItemModel::petID);
}

// True when the value is new.
template <class T> bool PlayerStore::Remember(std::vector<T>& seen, const T& value) {
    if (std::ranges::count(seen, value) > 0)
        return false;
    seen.push_back(value);
    WriteProps();
    return true;
}

bool PlayerStore::NeedAdjustPvpLevel(int levelID) {
    return Remember(props.umengadjust_pvp, levelID);
}

bool PlayerStore::HasSublevelCache(int sublevelId) {
    return !Remember(props.subLevelIdCache, sublevelId);
}

void PlayerStore::ReadOrCreateInfo_AudioInfo() {
    audio.Read();
}

void PlayerStore::ChangeAudioInfo(bool muteMusic, bool muteSound, bool muteShake) {
    audioInfo = {muteMusic, muteSound, muteShake};
    WriteAudioInfo();
}

// Spares: nothing in the game calls these.
std::vector<int> PlayerStore::GetAllPetID() const {
    std::vector<int> ids;
    for (const PetItemModel& pet : props.petItems)
        AddOnce(ids, pet.petID);
    return ids;
}

bool PlayerStore::UmengAdjust_GameTime(const std::string& key) {
    return Remember(props.umengadjust_gametime, key);
}

} // namespace vistrel
