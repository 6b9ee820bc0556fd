#pragma once

#include "modes/maps/ai/AIMapObj.h"
#include "modes/maps/ai/AIMapSave.h"
#include "modes/maps/search/SearchModule.h"

namespace vistrel::maps {

class AIMapUI;

// What finishing a map has won. All of it is saved at once, and shown step by step.
struct AIMapWin {
    int stars = 0;
    int gain = 0;   // those that are new
    int banked = 0; // before the gift was paid for
    int giftCost = 0;
    std::optional<AIGiftRewardData> gift;
};

// The AI maps: one picture each, with listed targets among decoys. A wrong tap costs a heart, the hearts that are left
// give stars, and stars buy gifts.
class AIMapModule : public SearchModule {
public:
    static constexpr int fullLife = 5;

    AIMapModule();

    // Makes it if need be. Throws while the application does not exist.
    static AIMapModule& I();

    // The lists' and the save's side

    std::vector<AI_MapConfig> List_Maps; // those that have targets
    std::optional<AIMapSave> MapSave;
    AIGiftRewardJson GiftRewardJson;
    std::map<std::string, int> Dic_RecordStar; // what the list has shown so far

    void LoadAllConfig(Action call) override;
    int GetLevelRecordStar(const std::string& mapID) { return MapSave->GetMapJson(mapID).RecordStar; }
    // The first map without stars; 0 when all have some.
    int GetUnlockAndNotFinishLevelIndex();

    // 1 when the chain has broken off.
    int GetGiftRequireStar() const;
    bool CanBuyGift() const;
    // Pays for the current gift and grants it. None when it cannot be bought.
    std::optional<AIGiftRewardData> UseGiftStar();

    // A play

    int LifeCount = fullLife;
    Ref<AIMapObj> MapGo;

    // By its place in List_Maps.
    void EnterMap(size_t index);
    // Or back to the list, when the next map is finished or there is none.
    void EnterNextMap();
    void StartNewGame();
    void BackToList() override;
    void AddLife(int hearts);
    // Run by the screen, a moment after the last target has landed.
    void OnLevelFinish();
    static int GetStarResult(int hearts) { return (std::clamp(hearts, 0, fullLife) + 1) / 2; }
    // Counts from 1; 0 before the first map.
    int MapIndex() const { return Config ? static_cast<int>(Config - List_Maps.data()) + 1 : 0; }

    int FindCount() const override { return MapGo ? MapGo->FindCount() : 0; }
    int TotalCount() const override { return MapGo ? MapGo->TotalCount() : 0; }
    std::vector<Vec2> OpenTargets() const override;
    std::optional<ReportedLevel> GetReportedLevel() const override { return ReportedLevel{ReportID()}; }
    bool AreButtonsLocked() const override { return false; }

    Rect Picture() const override { return Rect::Around({}, {BGSizeX, BGSizeY}); }
    Insets Bars() const override;
    float ZoomMax() const override;
    void SetCameraSize(float size) override;

private:
    using Target = AIMapObj::Target;

    AIMapUI& UI_AIMap();
    std::string ReportID() const { return Concat(MapIndex()); }
    void OnEnterMap() override;
    void PlaceObjects();
    // All of the picture shows, as when it is entered.
    void FitCamera();

    void OnUpdate() override;
    void OnResized() override;
    void OnTouchBegin(const EventArg& arg) override;
    void OnTouchMove(const EventArg& arg) override;
    void OnTouchEnd(const EventArg& arg) override;
    void OnPinchEnd() override { FinishGuide(GuideType::Pinch); }
    void OnFind(Target& target, Vec2 screenPixel);
    void TakeWin();
    Routine FlyToIcon(Target* target, Vec2 screenPixel);
    void OnClickWrong(Vec2 world);
    Node* NextTarget() override;
    void PointAt(Node& node) override;

    float fittedSize = 0;    // the camera's, when all of the picture showed last
    bool hasSlipped = false; // the touch has moved the map: with a mouse most clicks do, so it finds, but is no miss
    const AI_MapConfig* Config = nullptr;
    AIMapWin win;
};

} // namespace vistrel::maps
