#include "modes/challenge/ranking/RankGifts.h"

#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/reports/AdjustHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel::challenge {
namespace {

std::vector<int>& Claimed() {
    return PlayerStore::I().props.rankGiftCache;
}

int PropOf(const Gift& gift) {
    return gift.type == 1 ? PropID::Glass : gift.type == 2 ? PropID::Timer : 0;
}

} // namespace

bool RankGifts::CanClaim(const RankGiftCfg& gifts) {
    return std::ranges::count(Claimed(), gifts.id) == 0 &&
           RankHelper::I().currentRankIndex_different <= gifts.maxRankIndex;
}

bool RankGifts::IsOwnedAppearance(const Gift& gift) {
    return gift.once && MuseumStore::I().IsAcquiredRankBonusItem(gift.type);
}

Action RankGifts::Claim(const RankGiftCfg& gifts) {
    Claimed().push_back(gifts.id);
    std::vector<Gift> appearances;
    std::vector<AcquirePropInfo> boosters;
    for (const Gift& gift : gifts.gifts) {
        if (!gift.once && PropOf(gift) != 0) {
            PropsHelper::AddTo(boosters, {.id = PropOf(gift), .num = gift.count});
        } else if (gift.once && !IsOwnedAppearance(gift)) {
            MuseumStore::I().WriteMuseumAppearanceByID(gift.type, true);
            AdjustHelper::SendMuseumDepthReport("unlockItem", {}, Concat(gift.type));
            appearances.push_back(gift);
        }
    }
    PlayerStore::I().WriteProps();
    boosters = PropsHelper::Grant(std::move(boosters));

    const Action showBoosters = [boosters] { PropsHelper::ShowAcquirePropWindow(boosters); };
    if (appearances.empty())
        return showBoosters;
    return [appearances, showBoosters] {
        UICenterMasterManager::I().ShowWindow(
            WindowID_AcquireTable, AcquireAppearanceContextData{.gifts = appearances, .closeCallback = showBoosters});
    };
}

} // namespace vistrel::challenge
