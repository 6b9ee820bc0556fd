#include "shell/shop/ShopComponents.h"

#include "engine/scene/Templates.h"
#include "shell/shop/SalePackage.h"
#include "shell/shop/ShopRows.h"

namespace vistrel {

void RegisterShopComponents() {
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
