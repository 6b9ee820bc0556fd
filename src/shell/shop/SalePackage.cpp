#include "shell/shop/SalePackage.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "shell/shop/Offer.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

void SalePackage::Wake() {
    Child<Button>("bg")->onClick.Add(this, [] {
        UICenterMasterManager::I().ShowWindow(WindowID_SalePackage,
                                              SalePackageContextData{.channel = Offer::SaleButtonChannel});
    });
}

void SalePackage::Check(bool forceClose) {
    if (forceClose)
        return SetNodeActive(false);
    SalePackageHelper::CloseSaleIfOver();
    SetNodeActive(SalePackageHelper::HasSale());
    Child<Label>("bg/Text")->SetText(SalePackageHelper::RemainTimeText());
}

} // namespace vistrel
