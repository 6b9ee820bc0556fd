#pragma once

#include <string_view>

namespace vistrel {

// A card that pays magnifiers once on each of seven calendar days. One is bought, and one is earned with a video.
class WeekCard {
public:
    static constexpr int days = 7;
    static const WeekCard bought;
    static const WeekCard free;

    // A bought card is held until the host confirms its end, so also for a while after it has run out.
    bool IsHeld() const;
    bool IsValid() const;
    bool IsClaimDue() const;

    // Today is the first day.
    void Start() const;
    // Grants and shows today's magnifiers, if they are due.
    void Claim() const;
    // Forgets the card and its claims.
    void End() const;

    // Tells the host when the bought card has run out, and drops a free card that has.
    static void CheckWeekCardOverDue();
    static void CheckFreeCardOverDue();
    // The host allows the offer, and the player has had fewer than two.
    static bool IsFreeCardOffered();

    std::string_view heldKey;
    std::string_view overDueKey;
    std::string_view dayKey;
    std::string_view timeKey;
    int magnifiers;
    // Where reports say that the magnifiers came from.
    std::string_view reportKey;
    std::string_view reportSubKey;
};

} // namespace vistrel
