#include "shell/player/AcquirePicHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {
namespace {

using enum AcquireState;

// The queue of one mode's free pictures, with its timer.
class PictureQueue {
public:
    AcquireState State(std::string_view assetName) const {
        return static_cast<AcquireState>(KeyValueUtils::GetInt(StateKey(assetName)));
    }

    void SetState(std::string_view assetName, AcquireState state) const {
        if (State(assetName) == state)
            return;
        KeyValueUtils::SetInt(StateKey(assetName), static_cast<int>(state));
        if (state == Acquired)
            OnAcquired(assetName);
    }

    int Count(AcquireState state) const {
        return std::ranges::count_if(pictures, [&](const std::string& name) { return State(name) == state; });
    }

    int RemainTime() const {
        const int64_t remaining = TimerStart() + period - PersistentDate::GetCurrentTimestamp();
        return std::max<int64_t>(remaining, std::numeric_limits<int>::min());
    }

    bool Calculate() const {
        if (!HasBegun())
            return false;
        const std::vector<AcquireState> before = States();

        for (const std::string& name : pictures)
            if (IsLevelOpen(name))
                SetState(name, Acquired);
        // Whole periods of an absence count, until the second picture waits.
        while (Count(InTiming) > 0 && HasRoom() && RemainTime() <= 0) {
            const int64_t nextStart =
                Count(TimeComplete) > 0 ? PersistentDate::GetCurrentTimestamp() : TimerStart() + period;
            MoveFirst(InTiming, TimeComplete);
            StartNext(nextStart);
        }
        if (Count(InTiming) == 0 && HasRoom())
            StartNext(PersistentDate::GetCurrentTimestamp());

        const bool changed = States() != before;
        if (changed)
            OnChanged();
        return changed;
    }

    void Acquire(std::string_view assetName) const {
        SetState(assetName, Acquired);
        if (!Calculate())
            OnChanged();
    }

    void CompleteEarly() const {
        // The timer may have run out since this was asked for. What has been paid then brings the next one.
        if (!MoveFirst(InTiming, TimeComplete) && !MoveFirst(NotStart, TimeComplete))
            return;
        PersistentDate::SaveTimestamp(timerKey);
        if (HasRoom())
            MoveFirst(NotStart, InTiming);
        OnChanged();
    }

protected:
    template <class Chapters>
    PictureQueue(const char* stateKeyHead, const char* timerKey, const Chapters& chapters)
        : stateKeyHead(stateKeyHead), timerKey(timerKey) {
        for (const auto& chapter : chapters)
            if (chapter.free)
                for (const NormalLevelConfig& level : chapter.levels)
                    pictures.push_back(level.assetName);
    }

    virtual bool IsLevelOpen(std::string_view assetName) const = 0;
    virtual bool HasBegun() const { return true; }
    virtual void OnAcquired(std::string_view /*assetName*/) const {}
    virtual void OnChanged() const {}

    std::vector<std::string> pictures;

private:
    static constexpr int period = AcquirePicHelper::secondsPerPicture;
    static constexpr int mostWaiting = 2;

    std::string StateKey(std::string_view assetName) const { return stateKeyHead + StringExtension::Head(assetName); }
    bool HasRoom() const { return Count(TimeComplete) < mostWaiting; }

    std::vector<AcquireState> States() const {
        std::vector<AcquireState> states;
        for (const std::string& name : pictures)
            states.push_back(State(name));
        return states;
    }

    int64_t TimerStart() const {
        if (PersistentDate::LoadTimestamp(timerKey) <= 0)
            PersistentDate::SaveTimestamp(timerKey);
        return PersistentDate::LoadPastTimestamp(timerKey);
    }

    bool MoveFirst(AcquireState from, AcquireState to) const {
        const auto first = std::ranges::find_if(pictures, [&](const std::string& name) { return State(name) == from; });
        if (first != pictures.end())
            SetState(*first, to);
        return first != pictures.end();
    }

    void StartNext(int64_t start) const {
        if (MoveFirst(NotStart, InTiming))
            PersistentDate::SaveTimestamp(timerKey, start);
    }

    const char* stateKeyHead;
    const char* timerKey;
};

// Keeps the reminder of the next picture, and the player's list of those taken.
class FindHideQueue final : public PictureQueue {
public:
    FindHideQueue()
        : PictureQueue("FindHideLevelAcquireStateHeadFlag_", "lastAcquireTime", LevelStore::I().findHideConfig) {}

private:
    bool IsLevelOpen(std::string_view assetName) const override {
        const auto info = LevelStore::I().GetWebLevelInfo_FindHideForName(assetName);
        return info && info->unlockLevel;
    }

    void OnAcquired(std::string_view assetName) const override {
        PlayerStore::I().AddFreeLevel(StringExtension::Head(assetName));
    }

    void OnChanged() const override {
        const bool isTiming = Count(InTiming) > 0 && AcquirePicHelper::AreFindHidePicturesShown();
        NotifyHelper::SetNotifyData(SystemDefine::NotifyEventID_3, isTiming, isTiming ? RemainTime() : 0);
    }
};

// Begins only when the player runs out of ordinary levels.
class DecodeQueue final : public PictureQueue {
public:
    DecodeQueue()
        : PictureQueue("DecodeLevelAcquireStateHeadFlag_", "acquiredatetime_decode", LevelStore::I().decodeConfig) {}

private:
    bool IsLevelOpen(std::string_view assetName) const override {
        const auto info = LevelStore::I().GetWebLevelInfo_DecodeForName(assetName);
        return info && info->unlockLevel;
    }

    bool HasBegun() const override {
        const auto isUnderWay = [&](const std::string& name) { return IsLevelOpen(name) || State(name) != NotStart; };
        if (std::ranges::any_of(pictures, isUnderWay))
            return true;
        std::vector<std::string_view> ordinary;
        for (const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig)
            for (const NormalLevelConfig& level : chapter.levels)
                if (!chapter.free && !level.adUnlock)
                    ordinary.push_back(level.assetName);
        // The last one does not count, so that the timer runs while it is played.
        if (!ordinary.empty())
            ordinary.pop_back();
        return std::ranges::all_of(ordinary, [](std::string_view name) {
            const auto info = LevelStore::I().GetWebLevelInfo_DecodeForName(name);
            return info && info->passLevel;
        });
    }
};

} // namespace

AcquireState AcquirePicHelper::GetFindHideAcquireState(std::string_view assetName) {
    return FindHideQueue().State(assetName);
}

AcquireState AcquirePicHelper::GetDecodeAcquireState(std::string_view assetName) {
    return DecodeQueue().State(assetName);
}

void AcquirePicHelper::SetFindHideAcquireState(std::string_view assetName, AcquireState state) {
    FindHideQueue().SetState(assetName, state);
}

void AcquirePicHelper::SetDecodeAcquireState(std::string_view assetName, AcquireState state) {
    DecodeQueue().SetState(assetName, state);
}

bool AcquirePicHelper::HasTargetAcquireStateFindHideLevel(AcquireState state) {
    return FindHideQueue().Count(state) > 0;
}

bool AcquirePicHelper::HasTargetAcquireStateDecodeLevel(AcquireState state) {
    return DecodeQueue().Count(state) > 0;
}

bool AcquirePicHelper::AreFindHidePicturesShown() {
    constexpr int newPlayer = 1;
    if (KeyValueUtils::GetInt(SystemDefine::Player_Type) != newPlayer)
        return true;
    const int64_t firstPlayed = PersistentDate::LoadPastTimestamp(PlayerDataHelper::NEW_START_GAME_TIME);
    return TimeUtility::TickCount() - firstPlayed > DateTime::secondsPerDay;
}

int AcquirePicHelper::GetRemainTime_FindHide() {
    return FindHideQueue().RemainTime();
}

int AcquirePicHelper::GetRemainTime_Decode() {
    return DecodeQueue().RemainTime();
}

bool AcquirePicHelper::CalculateFindHideAcquiredPicture() {
    return FindHideQueue().Calculate();
}

bool AcquirePicHelper::CalculateDecodeAcquiredPicture() {
    return DecodeQueue().Calculate();
}

void AcquirePicHelper::AcquireFindHideLevel(std::string_view assetName) {
    FindHideQueue().Acquire(assetName);
}

void AcquirePicHelper::AcquireDecodeLevel(std::string_view assetName) {
    DecodeQueue().Acquire(assetName);
}

void AcquirePicHelper::EarlyAcquireFindHideLevel() {
    FindHideQueue().CompleteEarly();
}

void AcquirePicHelper::EarlyAcquireDecodeLevel() {
    DecodeQueue().CompleteEarly();
}

} // namespace vistrel
