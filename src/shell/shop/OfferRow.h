#pragma once

#include "engine/base/Signal.h"
#include "engine/scene/Component.h"
#include "shell/shop/Offer.h"

namespace vistrel {

class Button;
class Label;

// A card of the shop that sells one product by its child "purchase". It keeps no state but what it reads of the
// player, so a refresh is right whatever has been bought.
class OfferRow : public Component {
public:
    Signal<const Offer&> onBuy;

    // Shows or hides it, and brings its button up to date.
    void RefreshShow();

    void Wake() override;
    void OnEnable() override;

protected:
    virtual Offer GetOffer() const = 0;
    virtual bool IsOffered() const { return true; }
    // An owned one stays in the list, locked.
    virtual bool IsOwned() const { return false; }
    virtual void Redraw();

private:
    Button* m_PurchaseBtn = nullptr;
    Label* m_PurchaseText = nullptr;
    bool reported = false;
};

} // namespace vistrel
