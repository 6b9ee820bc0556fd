#pragma once

#include <string_view>

namespace vistrel {

enum class AcquireState { NotStart = 0, InTiming = 1, TimeComplete = 2, Acquired = 3 };

// The pictures of the free chapters come one at a time, five hours apart, and two at most wait to be taken. The
// find-hidden and the decode mode each have a timer of their own.
struct AcquirePicHelper {
    static constexpr int secondsPerPicture = 18000;

    static AcquireState GetFindHideAcquireState(std::string_view assetName);
    static AcquireState GetDecodeAcquireState(std::string_view assetName);
    static void SetFindHideAcquireState(std::string_view assetName, AcquireState state);
    static void SetDecodeAcquireState(std::string_view assetName, AcquireState state);
    static bool HasTargetAcquireStateFindHideLevel(AcquireState state);
    static bool HasTargetAcquireStateDecodeLevel(AcquireState state);

    // A new player sees the find-hidden ones from their second day on. Nothing speaks of them before.
    static bool AreFindHidePicturesShown();

    // In seconds; 0 or less once the time is over.
    static int GetRemainTime_FindHide();
    static int GetRemainTime_Decode();

    // Brings the states up to now. False when nothing has changed: a list must not reload then, for the time of a third
    // picture stays over as long as two wait.
    static bool CalculateFindHideAcquiredPicture();
    static bool CalculateDecodeAcquiredPicture();

    // The player takes a picture. The caller opens its level.
    static void AcquireFindHideLevel(std::string_view assetName);
    static void AcquireDecodeLevel(std::string_view assetName);

    // Ends the running wait now.
    static void EarlyAcquireFindHideLevel();
    static void EarlyAcquireDecodeLevel();
};

} // namespace vistrel
