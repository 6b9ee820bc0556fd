#pragma once

#include "modes/maps/cats/MapModule.h"
#include "modes/maps/search/SearchUI.h"

namespace vistrel::maps {

class SPLimitAD;

// The screen over a black-and-white map: the count of cats, the magnifier, the ad prompt and the finish.
class BWMapUI : public SearchUI {
public:
    void Init() override;
    void ShowGameLayer() override { ShowLayer(Layer::Game); }
    void ShowAdsLayer(int leftToFind) override;
    // With `checkFinish` it opens the finish once all are found.
    void Refresh(bool checkFinish);
    // The counter's cat is pleased.
    void ScaleAni();
    SPLimitAD& Offer() const;

private:
    enum class Layer { Game, LevelFinish, InterAds };

    MapModule& Mode() const { return static_cast<MapModule&>(*module); }
    void ShowLayer(Layer layer);
    Routine OnNextLevelShow();
};

} // namespace vistrel::maps
