#include "core/base/SystemDefine.h"
#include "host/VexelAgent.h"
#include "shell/shop/FreeBoosters.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// A compact shop that has only the boosters for videos.
class UIShopWindow_headline : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1001}; }
    void OnDismissed() override { Invoke(std::exchange(opening.CloseCallback, {})); }

    ShopContextData opening;
};

void UIShopWindow_headline::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    if (const auto given = context.As<ShopContextData>())
        opening = *given;
    if (opening.ADEvent.ToText() == AdjustHelper::ADEvent_Old().ToText())
        opening.ADEvent = {.type = 1, .type_sub = 1, .channel = 3};
    VexelAgent::SendMessage(SystemDefine::GetPriceCode, 0);

    FreeBoosters& boosters = GetNode().GetOrAdd<FreeBoosters>();
    boosters.pollSeconds = SystemDefine::CheckIncentiveVideoInterval;
    boosters.Show(static_cast<PlAreaID>(opening.area_id), opening.ADEvent);
}

template WindowClass ClassOf<UIShopWindow_headline>();

} // namespace vistrel
