#pragma once

#include "core/base/Events.h"
#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

class SearchModule;

// The screen over an AI or a black-and-white map. Its template builds on "maps/search/Screen".
class SearchUI : public UIBase1, public MMEventListener<PurchaseEvent> {
public:
    SearchModule* module = nullptr; // which made it, and outlives it

    void Init() override;
    // Ads can also be removed in the shop, alone or in a pack. Their banner goes at once.
    void OnMMEvent(const PurchaseEvent& event) override;
    // Either way it is left on the plain game layer.
    void Show(bool flag) override;
    virtual void ShowGameLayer() = 0;
    virtual void ShowAdsLayer(int leftToFind) = 0;

    void RefreshBottom();
    void SPItemsRefresh();
    void ShowBackBtn(bool flag) { SetChildActive("btn_back", flag); }
    // A magnifier flies to its button.
    void GetSpAni();

protected:
    // `key` has a place for the number.
    void SetAdsText(std::string_view key, int leftToFind);
    // For the buttons of the result: an interstitial follows what they do.
    void RegLeavingButton(std::string_view childName, Action leave);

private:
    float PosY = 0;
};

// To one and a half times that scale, and back to it. The node owns the tween.
Tween BounceIcon(Node& icon, Vec2 scale = {1, 1});

} // namespace vistrel::maps
