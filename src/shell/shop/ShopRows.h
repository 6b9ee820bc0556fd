#pragma once

// The cards of the shop's two pages.

#include "shell/shop/OfferRow.h"

namespace vistrel {

// A pack of one booster.
class IPAItem : public OfferRow {
public:
    std::string ipaKey; // the product id

    void Wake() override;

    template <class F> friend void Describe(F& f, IPAItem& r) { f("ipaKey", r.ipaKey); }

private:
    Offer GetOffer() const override;
    void Redraw() override;
};

// The timed sale, which counts down and goes.
class SalePackage_Shop : public OfferRow {
public:
    void Update() override;

private:
    Offer GetOffer() const override { return Offer::OfTimedSale(); }
    bool IsOffered() const override;
    void Redraw() override;

    int64_t shownSeconds = 0;
};

// The newcomer's pack, until it has been bought.
class NewWelfarePackage : public OfferRow {
    Offer GetOffer() const override;
    bool IsOffered() const override;
};

class TakeoutADPackage : public OfferRow {
    Offer GetOffer() const override { return Offer::OfAdRemoval(); }
    bool IsOwned() const override { return Offer::Owned(Offer::AdRemoval); }
};

// Boosters with ad removal.
class TakeoutADLuxuryPackage : public OfferRow {
    Offer GetOffer() const override;
    bool IsOwned() const override;
};

class VIPPackage : public OfferRow {
    Offer GetOffer() const override;
    bool IsOwned() const override { return Offer::Owned(Offer::Vip); }
};

class InfiniteGlassPackage : public OfferRow {
    Offer GetOffer() const override { return Offer::OfInfiniteGlass(); }
    bool IsOffered() const override { return !Offer::Owned(Offer::InfiniteGlass); }
};

// The unlimited magnifier with ad removal, for those who have neither.
class InfiniteGlassLuxuryPackage : public OfferRow {
    Offer GetOffer() const override { return Offer::OfInfiniteGlassAndAdRemoval(); }
    bool IsOffered() const override { return !Offer::Owned(Offer::InfiniteGlass) && !Offer::Owned(Offer::AdRemoval); }
};

// Makes the button on its node explain what it pictures, in a bubble.
class ItemTip : public Component {
public:
    std::string key;
    std::string remarkKey; // follows in brackets

    void Wake() override;

    template <class F> friend void Describe(F& f, ItemTip& r) {
        f("key", r.key);
        f("remarkKey", r.remarkKey);
    }

private:
    void ShowTip() const;
};

// One free magnifier a day.
class DailyBonus : public Component {
public:
    void Wake() override;

private:
    void Redraw() const;
    void DailyBonusBtnOnClick() const;
};

} // namespace vistrel
