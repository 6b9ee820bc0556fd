#include "engine/ui/Image.h"
#include "shell/menu/MenuTest.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

using ResultOffersTest = MenuTest;

TEST_F(ResultOffersTest, ThreeStarsBringThePackageOrOnceADayTheSaleBeforeTheStarsFly) {
    const struct {
        int passed;
        int stars;
        const char* packageStr;
        WindowID offer;
        bool saleRuns;
        bool nextDay;
    } steps[] = {
        {1, 3, "a", WindowID_Invaild, false}, {4, 2, "a", WindowID_Invaild, false},
        {4, 3, "", WindowID_Invaild, false},  {3, 3, "a", WindowID_Package, true},
        {4, 3, "a", WindowID_Package, true},  {4, 3, "a", WindowID_SalePackage, true, true},
    };
    AddWindow(WindowID_Package);
    AddWindow(WindowID_SalePackage);
    Start();
    for (int number = 0; const auto& step : steps) {
        SCOPED_TRACE(number++);
        if (step.nextDay)
            clock->Skip(24 * 3600);
        PassDecodeLevels(step.passed);
        // Quietly, since the announcement of a mode would take the place of the offer.
        UnlockModeUtils::CheckAllGameModeUnlockState({}, false, {});
        Windows().ShowWindow(WindowID_GameSuccessB,
                             GameSuccessContextData{.starCount = step.stars, .packageStr = step.packageStr});
        WaitUntilGone("UIGameSuccessBWindow/maskImg");
        const auto flying = [] { return std::ssize(Find("stars_drop")->GetAll<Image>(false)); };
        EXPECT_EQ(SalePackageHelper::HasSale(), step.saleRuns);
        EXPECT_EQ(flying() > 0, step.offer == WindowID_Invaild);

        if (step.offer == WindowID_Package) {
            const auto package = ContextOf<PackageContextData>(step.offer);
            package.closeCallback(false);
            package.closeCallback(true); // a late video
        }
        if (step.offer == WindowID_SalePackage) {
            const auto sale = ContextOf<SalePackageContextData>(step.offer);
            EXPECT_EQ(sale.channel, 2);
            sale.closeCallback(false);
        }
        EXPECT_EQ(flying(), step.stars);
        ShowMenuAgain();
    }
}

} // namespace
} // namespace vistrel
