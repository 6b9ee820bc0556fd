#pragma once

#include "modes/maps/ai/AIMapModule.h"
#include "modes/maps/search/SearchUI.h"

namespace vistrel::maps {

// The icon of one target in the strip.
class AIMapTarCell : public UIBase1 {
public:
    static constexpr float Length = 140;

    bool IsFind = false;

    void Refresh(SpritePtr icon);
    // Bounces, and is then ticked off.
    void FindTarScaleAni(Action onTicked);

private:
    void SetFound(bool found);
};

// The screen over an AI map: hearts, the strip of targets, the panels that interrupt play, and the result.
class AIMapUI : public SearchUI {
public:
    const Node* Room = nullptr; // its insets are what the bars cover

    void Init() override;
    void OnMMEvent(const PurchaseEvent& event) override;
    void LateUpdate() override;
    void ShowGameLayer() override;
    void ShowAdsLayer(int leftToFind) override;
    // Nothing takes a tap until the result is there.
    void ShowAlphaBlock();
    // With none left it opens the panel of the lost play, and otherwise closes every panel.
    void RefreshLife(int hearts);
    void ShowLifeLose();

    // The strip

    void RefreshUI(const AIMapObj& map, const MapPackage& package);
    // By the target's place in the map's list.
    AIMapTarCell& CellOf(size_t target) const { return *List_tarCells.at(target); }
    // Answers how many seconds it takes.
    float IconGridScrollTo(const AIMapTarCell& cell);
    // Later it also moves the cell behind those that are still to be found, and counts it.
    void OnFindTarAnimate(AIMapTarCell& cell);

    // The result

    void ShowBeforeLevelFinish() { StartRoutine(Celebrate()); }
    void ShowLevelFinish(const AIMapWin& win);

private:
    // In the order of their nodes' names in AIMapUI.cpp.
    enum class Layer {
        Game,
        LevelFinish,
        InterAds,
        Lose,
        Confirm,
        GetLife,
        GetReward,
        Guide,
        Mask,
        BeforeFinish,
        AlphaBlock
    };

    AIMapModule& Mode() const { return static_cast<AIMapModule&>(*module); }
    // These and the game layer, and no others.
    void ShowLayer_(std::initializer_list<Layer> layers);
    void AdBtn_Refresh();
    void OpenPauseWindow();
    void OnAdGetLife();
    void RefreshOrder();

    Routine Celebrate();
    Routine OnNextShow(AIMapWin win);
    Routine LandStars(int stars, int gain);
    Routine BankStars(AIMapWin win);
    Routine OpenGift(AIGiftRewardData gift);
    void OnShowReward(const AIGiftRewardData& gift);
    void OnClaim();
    void ShowStarProgress(int spendable, int cost, float fillSeconds);
    // Shows the node, from nothing.
    void FadeIn(std::string_view childName, float seconds);
    void PopIn(std::string_view childName);
    // A heart swells in the middle of the screen and flies to that node.
    Tween FlyHeart(std::string_view heartName, std::string_view goalName, float growSeconds, float flightSeconds);

    std::vector<AIMapTarCell*> List_tarCells;
    Tween scrolling;
};

} // namespace vistrel::maps
