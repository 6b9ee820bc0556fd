#pragma once

#include "core/reports/AdjustHelper.h"

namespace vistrel {

// A product of the store, as a purchase request describes it. Asking grants nothing: PurchaseManager does, when the
// host answers.
struct Offer {
    // How requests name the rights, beside the ids of the boosters.
    enum Right { Vip = 100000, AdRemoval = 100001, InfiniteGlass = 100002, BoughtWeekCard = 200001 };
    // Where the offer was shown.
    enum Channel { ShopChannel = 1, ResultChannel = 2, SaleButtonChannel = 3, AdRemovalChannel = 4 };

    struct Good {
        int id = 0;
        int amount = 1;
    };

    static Offer OfAdRemoval();
    static Offer OfInfiniteGlass();
    static Offer OfInfiniteGlassAndAdRemoval();
    static Offer OfTimedSale();
    // How many the player has; 1 or 0 for a right.
    static int Owned(int goodID);

    // As the store words it; "Buy" while that is not known.
    std::string PriceText() const;
    // `origin` gives the stage fields and the channel.
    void Request(AdjustHelper::PurchaseEvent origin) const;

    std::string sku;
    std::vector<Good> goods;
};

} // namespace vistrel
