#pragma once

#include "modes/maps/data/MapPackage.h"
#include "modes/maps/shell/MapModuleBase.h"

namespace vistrel::maps {

class MapLoading;
class SearchUI;

// What the AI and the black-and-white modes share: a list and a screen, a loading panel, marks for taps, flights of
// stars, the magnifier, and a guide of two steps.
class SearchModule : public MapModuleBase {
public:
    // The templates are under "maps/".
    struct Look {
        const char* listTemplate;
        const char* screenTemplate;
        const char* loadingTipKey;
        std::vector<GuideConfig> guides;
    };

    SearchModule(SubGameType gameType, Look look);

    void LoadListUI(AppStart::ListAction completeAction) override;
    bool ShowAdsLayer() override;
    void RefreshBottom() override;
    void GetSpAni() override;

    virtual void BackToList();
    // The magnifier. With none left, it opens the shop. When all targets are marked, it does nothing.
    void Sp_FindOne(bool isFree);

    // The map is there and the loading panel has gone.
    bool IsReady() const;
    virtual int FindCount() const = 0;
    virtual int TotalCount() const = 0;
    bool IsAllFound() const { return FindCount() >= TotalCount(); }
    // Of those that can be tapped now, in the world.
    virtual std::vector<Vec2> OpenTargets() const = 0;

protected:
    // Makes it when there is none.
    SearchUI& LoadMapUI();
    // Covers the screen, takes the last map away and fetches the package, which goes to OnEnterMap.
    void BeginEntry(const std::string& packageName);
    virtual void OnEnterMap() = 0;
    virtual void DespawnAll();

    // Starts its bar afresh.
    void ShowLoading(bool withBackButton);
    void HideLoading();

    // The next one to be found that no magnifier has marked. Null when there is none.
    virtual Node* NextTarget() = 0;
    // Marks it, and flies the camera there.
    virtual void PointAt(Node& target) = 0;
    // The ring that the magnifier leaves round a target.
    static Node& AddHint(Node& target);
    // `world` is as the camera of that layer sees it.
    void PlayStarAni(Vec2 world, bool isCorrect, int layer, std::string_view wrongAnimation);
    // From a pixel of the screen to a node of the interface.
    void ShowStarMove(Vec2 screenPixel, const Node& goal, int starCount, Action onArrival = {});
    // If the current step is of that type.
    void FinishGuide(GuideType type);

    void RealLoadAction(const std::string& packageName) override;
    void OnSPItemChange() override;
    void RefreshText() override;

    MapPackagePtr package;
    Ref<Node> scene;

private:
    void ShowGuide();
    void OpenShop();

    const Look look;
    Ref<MapLoading> Loading;
};

} // namespace vistrel::maps
