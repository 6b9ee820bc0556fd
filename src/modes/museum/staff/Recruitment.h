#pragma once

#include "modes/museum/Contexts.h"

namespace vistrel::museum {

// The rules of the first staff system's draws: one free recruit in 24 hours, and five for videos in a calendar day.
struct Recruitment {
    static constexpr int ADGET_LIMIT = 5;

    // Brings both allowances up to date; the book does so when it opens.
    static void CheckAllowances();
    // 0 when the free recruit is ready.
    static int64_t SecondsUntilFree();
    static int VideosLeft();

    // The pool that the player's recruits and floors have led to.
    static const AvatarPool* CurrentPool();
    // Draws a member from it. Null, and logged, when it gives nobody.
    static const AvatarConfig* Extract();
    // Counts the recruit and saves its level, or at the top level pays coins instead. Answers what there is to show.
    static AvatarEnlistContextData Enlist(const AvatarConfig& member, bool byVideo);
};

} // namespace vistrel::museum
