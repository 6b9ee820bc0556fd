#pragma once

#include "core/base/Events.h"
#include "modes/maps/findlarge/Decorations.h"
#include "modes/maps/findlarge/MapIconCell.h"

namespace vistrel::maps {

class SPLimitAD;
struct TargetData;
struct TarType;

// What lies over a find-large map: its name, the bar of targets, the frame of the mini-map, and the panels for a
// finished level and before an ad.
class MapUI : public UIBase1, public MMEventListener<PurchaseEvent> {
public:
    enum class Layer { List, Game, MiniGame, LevelFinish, InterAds };

    void Init() override;
    // Ads can also be removed in the shop, alone or in a pack. Their banner goes at once.
    void OnMMEvent(const PurchaseEvent& event) override;
    void Show(bool flag) override { ShowLayer(flag ? Layer::Game : Layer::List); }
    // For a level that has just been built.
    void ShowGameLayer();
    // Lets go of that level and of its pictures.
    void Clear();
    bool IsShowSubUI() const { return layer != Layer::Game; }
    void ShowBackBtn(bool flag) { SetChildActive("btn_back", flag); }

    // The bar

    // With `reorderGrid` for a new level; otherwise the icon of that kind bounces, and finished kinds soon go first.
    void Game_Refresh(bool reorderGrid, int localID);
    // Brings a kind's icon into view, and answers how many seconds that takes.
    float IconGridScrollTo(int localID);
    // Null when there is none.
    Node* FindCell(int localID) const;
    void SPItemsRefresh() { magnifier->Refresh(); }
    // A magnifier flies from the timed offer to its button.
    void GetSpAni();
    void SetBtmPos();
    // Of the bar and the banner, in design units.
    float BottomHeight() const;
    // Lifts the bar over a guide's dimmer.
    void OverrideSortingrBtmCanvas(bool flag);

    // The mini-map

    void ShowMiniMapUI(bool flag);
    void InitMiniTar(const std::vector<TargetData>& records);
    void RefreshMiniTar(const std::vector<TargetData>& records);
    void MiniMapUIAllFind();
    void ShowMiniMapTipText(std::string_view key, bool hide);

    // The panels

    void ShowAdsLayer();
    void ShowNextLevelLayer();

    void LateUpdate() override;

    TargetTip* tip = nullptr;
    Yun* yun = nullptr;
    SPLimitAD* sPLimitAD = nullptr;

private:
    void BindButtons();
    void ShowLayer(Layer newLayer);
    void FitMiniMap();
    void Fold();
    float GetPosY() const;
    void RefreshIcons(bool needSort);
    void CentreIcons();
    void AdBtn_Refresh();
    void CloseNextLevelLayer();

    Layer layer = Layer::List;
    bool IsFold = false;
    std::vector<const TarType*> SortedList;
    std::vector<MapIconCell*> IconCellInsList;
    std::vector<MapIconCell*> MiniTarCellInsList;
    MapIconCell* magnifier = nullptr;
    Node* grid = nullptr;
    Tween finishing;
};

} // namespace vistrel::maps
