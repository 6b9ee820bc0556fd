#include "shell/shop/OfferRow.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

void OfferRow::Wake() {
    m_PurchaseBtn = Child<Button>("purchase");
    m_PurchaseText = Child<Label>("purchase/Text");
    m_PurchaseBtn->onClick.Add(this, [this] { onBuy.Emit(GetOffer()); });
}

void OfferRow::OnEnable() {
    Redraw();
    if (!IsOwned() && !std::exchange(reported, true))
        AdjustHelper::SendPurchaseMsg(GetOffer().sku);
}

void OfferRow::RefreshShow() {
    SetNodeActive(IsOffered());
    if (IsRunning())
        Redraw();
}

void OfferRow::Redraw() {
    const bool owned = IsOwned();
    m_PurchaseBtn->interactable = !owned;
    m_PurchaseBtn->GetNode().Get<Image>()->grey = owned;
    m_PurchaseText->SetText(owned ? GameUtility::GetText("Purchased") : GetOffer().PriceText());
}

} // namespace vistrel
