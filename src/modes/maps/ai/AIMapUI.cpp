#include "modes/maps/ai/AIMapUI.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "modes/maps/search/SearchList.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/SoundEffectDef.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr const char* layerNames[] = {"Layer_Main",    "Layer_NextLevel",    "Layer_Ads",       "Layer_Lose",
                                      "Layer_Confirm", "Layer_GetLife",      "Layer_GetReward", "Layer_Guide",
                                      "img_gray",      "Layer_BeforeFinish", "img_block"};

constexpr float scrollSeconds = 0.3f;
constexpr float reorderDelay = 0.35f;
constexpr float stripMargin = 32;

} // namespace

void AIMapTarCell::Refresh(SpritePtr icon) {
    const Vec2 size = icon ? icon->Size() : Vec2{};
    SetSprite("img_icon", std::move(icon));
    Require("img_icon").SetSize(size * (Length / std::max({size.x, size.y, Length})));
    SetFound(false);
}

void AIMapTarCell::SetFound(bool found) {
    IsFind = found;
    SetChildActive("img_done", found);
    SetChildActive("img_bgdone", found);
    SetChildActive("img_bg", !found);
}

void AIMapTarCell::FindTarScaleAni(Action onTicked) {
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Tar);
    BounceIcon(Require("img_icon")).OnComplete([this, onTicked] {
        SetFound(true);
        Invoke(onTicked);
    });
}

void AIMapUI::Init() {
    SearchUI::Init();
    Room = &Require("Room");
    RegButtonEvent("btn_home", [this] { OpenPauseWindow(); });
    RegButtonEvent("btn_noads", [this] { Facade::FreeADBtnOnClick(this, [this] { AdBtn_Refresh(); }); });
    RegLeavingButton("btn_ok", [this] { Mode().BackToList(); });
    RegButtonEvent("btn_cancel", [this] {
        RefreshLife(Mode().LifeCount);
        if (Mode().LifeCount > 0)
            AppStart::I().Resume();
    });
    RegButtonEvent("btn_continue_lose", [this] {
        // A replay has them as well.
        AdsManager::I().ShowRewardAds(WhileAlive(Mode().Entry(), [this] { OnAdGetLife(); }),
                                      AdsManager::RewardADID_AI_GetLife);
    });
    RegButtonEvent("btn_replay", [this] { Mode().StartNewGame(); });
    RegLeavingButton("btn_continue", [this] { Mode().EnterNextMap(); });
    RegButtonEvent("btn_claim", [this] { OnClaim(); });
}

void AIMapUI::OnMMEvent(const PurchaseEvent& event) {
    SearchUI::OnMMEvent(event);
    AdBtn_Refresh();
}

// Layers

void AIMapUI::ShowLayer_(std::initializer_list<Layer> layers) {
    for (size_t i = 0; i < std::size(layerNames); ++i)
        Require(layerNames[i]).SetActive(Layer(i) == Layer::Game || std::ranges::count(layers, Layer(i)) > 0);
    AdBtn_Refresh();
    RefreshBottom();
}

void AIMapUI::ShowGameLayer() {
    ShowLayer_({});
    SPItemsRefresh();
}

void AIMapUI::ShowAdsLayer(int leftToFind) {
    SetAdsText("Bm_chaping", leftToFind);
    ShowLayer_({Layer::InterAds, Layer::Mask});
}

void AIMapUI::ShowAlphaBlock() {
    ShowLayer_({Layer::AlphaBlock});
}

void AIMapUI::AdBtn_Refresh() {
    SetChildActive("btn_noads", !Facade::HasFreeAD());
}

void AIMapUI::OpenPauseWindow() {
    AppStart::I().Pause();
    Facade::PauseBtnOnClick(
        Mode().Entry(), [this] { Mode().StartNewGame(); }, [this] { ShowLayer_({Layer::Confirm, Layer::Mask}); },
        [] { AppStart::I().Resume(); });
}

// Hearts

void AIMapUI::RefreshLife(int hearts) {
    SetText("lb_life", Concat(hearts));
    if (hearts > 0)
        return ShowGameLayer();
    ShowLayer_({Layer::Lose, Layer::Mask});
    // The panel has no button for the way out, and a video can still save what has been found.
    GameCenterController::I().returnLogicAction.Set(*Mode().MapGo, [this] {
        if (Require("Layer_Lose").IsActive() && !AdManager::I().IsShowingAd())
            ShowLayer_({Layer::Confirm, Layer::Mask});
    });
}

void AIMapUI::ShowLifeLose() {
    constexpr float shakeSeconds = 0.4f, strength = 20, swings = 2;
    Node& heart = Require("img_heart");
    tween::Value(heart, 0, 1, shakeSeconds, [&heart](float t) {
        heart.SetX(strength * (1 - t) * std::sin(2 * Pi * swings * t));
    }).SetEase(Ease::Linear);
}

void AIMapUI::OnAdGetLife() {
    if (Mode().IsAllFound())
        return;
    ShowLayer_({Layer::GetLife, Layer::Mask});
    FlyHeart("img_heartadd", "img_heart", 0.3f, 0.4f).Call([this] { Mode().AddLife(AIMapModule::fullLife); });
}

Tween AIMapUI::FlyHeart(std::string_view heartName, std::string_view goalName, float growSeconds, float flightSeconds) {
    Node& heart = Require(heartName);
    heart.SetActive(true);
    heart.SetLocalPosition({});
    heart.SetScale(1);
    tween::KillAll(heart);
    return tween::Sequence(heart)
        .EndsWith(*Mode().MapGo)
        .Append(tween::Scale(heart, 1.5f, growSeconds))
        .Append(tween::MoveWorld(heart, Require(goalName).WorldPosition(), flightSeconds))
        .Join(tween::Scale(heart, 0.5f, flightSeconds))
        .Call([&heart] { heart.SetActive(false); });
}

// The strip

void AIMapUI::RefreshUI(const AIMapObj& map, const MapPackage& package) {
    Node& content = Require("Content");
    for (AIMapTarCell* cell : std::exchange(List_tarCells, {}))
        cell->GetNode().DestroyNow();
    for (const AIMapObj::Target& target : map.targets) {
        Node& node = Require("CellTemplate").Clone(content);
        node.name = target.data.ResName;
        node.SetActive(true);
        AIMapTarCell& cell = node.Add<AIMapTarCell>();
        cell.Init();
        cell.Refresh(package.FindIcon(target.data.ResName));
        List_tarCells.push_back(&cell);
    }
    scrolling.Kill();
    content.SetX(0);
    RefreshOrder();
}

// The strip is as wide as its cells, as far as the window has room for them. In a column the template has its width.
void AIMapUI::LateUpdate() {
    if (Screen::I().IsWide())
        return;
    Node& content = Require("Content");
    Node& strip = Require("Strip");
    const GridLayout& grid = Require<GridLayout>("Content");
    content.SetWidth((grid.cellSize.x + grid.spacing.x) * List_tarCells.size());
    strip.SetWidth(std::min(content.Size().x * content.Scale().x, strip.Parent()->Size().x - 2 * stripMargin));
}

void AIMapUI::RefreshOrder() {
    for (const bool found : {false, true})
        for (AIMapTarCell* cell : List_tarCells)
            if (cell->IsFind == found)
                cell->GetNode().MoveToFront();
    SetText("lb_levelProgress", Format("{0}/{1}", Mode().FindCount(), Mode().TotalCount()));
    Require<Image>("p1").fillAmount = ShareOf(Mode().FindCount(), Mode().TotalCount());
}

float AIMapUI::IconGridScrollTo(const AIMapTarCell& cell) {
    ScrollView& strip = Require<ScrollView>("Strip");
    strip.StopMovement();
    scrolling.Kill();
    scrolling = tween::MoveX(strip.Content(), CommonUtils::IconGridX(strip, cell.GetNode()), scrollSeconds);
    return scrollSeconds;
}

void AIMapUI::OnFindTarAnimate(AIMapTarCell& cell) {
    cell.FindTarScaleAni([this, &cell] { tween::Delay(cell, reorderDelay, [this] { RefreshOrder(); }); });
}

} // namespace vistrel::maps
