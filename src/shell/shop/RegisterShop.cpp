#include "shell/shop/RegisterShop.h"

#include "engine/scene/Templates.h"
#include "shell/shop/SalePackage.h"
#include "shell/shop/ShopRows.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_AcquireItem, "AcquireItem", ClassOf<class UIAcquireItemWindow>},
    {WindowID_Shop2Window, "Shop2Window", ClassOf<class UIShop2Window>},
};

void RegisterShop() {
    WindowTable::I().Add(windows);

    Templates& templates = Templates::I();
    templates.Register<DailyBonus>("DailyBonus");
    templates.Register<InfiniteGlassLuxuryPackage>("InfiniteGlassLuxuryPackage");
    templates.Register<InfiniteGlassPackage>("InfiniteGlassPackage");
    templates.Register<IPAItem>("IPAItem");
    templates.Register<ItemTip>("ItemTip");
    templates.Register<NewWelfarePackage>("NewWelfarePackage");
    templates.Register<SalePackage>("SalePackage");
    templates.Register<SalePackage_Shop>("SalePackage_Shop");
    templates.Register<TakeoutADLuxuryPackage>("TakeoutADLuxuryPackage");
    templates.Register<TakeoutADPackage>("TakeoutADPackage");
    templates.Register<VIPPackage>("VIPPackage");
}

} // namespace vistrel
