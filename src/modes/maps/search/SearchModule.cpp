#include "modes/maps/search/SearchModule.h"

#include "engine/draw/Screen.h"
#include "modes/maps/search/MapLoading.h"
#include "modes/maps/search/SearchUI.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/Effects.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {

using Facade = BigMapMiddlewareUtil;

SearchModule::SearchModule(SubGameType gameType, Look look) : MapModuleBase(gameType), look(std::move(look)) {}

// The panels

void SearchModule::LoadListUI(AppStart::ListAction completeAction) {
    if (!GetUI(UIType::List)) {
        UIBase1& list = *CommonUtils::Instantiate(look.listTemplate, *AppStart::I().LevelListRoot).Get<UIBase1>();
        list.Init();
        RegUI(UIType::List, list);
    }
    GetUI(UIType::List)->Show(true);
    Invoke(completeAction, GetUI(UIType::List)->GetNode());
}

SearchUI& SearchModule::LoadMapUI() {
    if (!GetUI(UIType::Game)) {
        SearchUI& screen = *CommonUtils::Instantiate(look.screenTemplate, *AppStart::I().RealUIRoot).Get<SearchUI>();
        screen.module = this;
        screen.Init();
        screen.Show(false);
        RegUI(UIType::Game, screen);
    }
    return static_cast<SearchUI&>(*GetUI(UIType::Game));
}

bool SearchModule::ShowAdsLayer() {
    if (!IsReady() || IsAllFound())
        return false;
    LoadMapUI().ShowAdsLayer(TotalCount() - FindCount());
    return true;
}

void SearchModule::RefreshBottom() {
    LoadMapUI().RefreshBottom();
}

void SearchModule::GetSpAni() {
    LoadMapUI().GetSpAni();
}

void SearchModule::OnSPItemChange() {
    LoadMapUI().SPItemsRefresh();
}

void SearchModule::RefreshText() {
    if (UIBase1* list = GetUI(UIType::List); list && list->IsRunning())
        list->Show(true);
}

// Into a map and out

void SearchModule::BeginEntry(const std::string& packageName) {
    LoadMapUI();
    BeginPlay();
    DespawnAll();
    package = nullptr;
    AppStart::I().PlayBgmAudio(SoundEffectDef::Music_BGM);
    ShowUI(UIType::Game);
    ShowLoading(true);
    LoadMapRes(packageName, packageName);
}

void SearchModule::RealLoadAction(const std::string& packageName) {
    MapPackage::Load(Entry(), packageName, [this](MapPackagePtr loaded) {
        if (!loaded)
            return; // the loading panel stays, with the way back
        package = std::move(loaded);
        AppStart::I().Resume();
        OnEnterMap();
        Loading->BarToMax([this] {
            HideLoading();
            AdsManager::I().ShowBanner();
            GuideManager::I().InitGuideList(look.guides);
            ShowGuide();
        });
    });
}

void SearchModule::BackToList() {
    HideLoading();
    DespawnAll();
    package = nullptr;
    ShowUI(UIType::List);
    EndPlay();
}

void SearchModule::DespawnAll() {
    StopCamera();
    if (scene)
        scene->DestroyNow();
    LoadMapUI().Require("Flights").DestroyChildren();
}

void SearchModule::ShowLoading(bool withBackButton) {
    if (!Loading) {
        Loading = CommonUtils::Instantiate("search/Loading", *UIRoot).Get<MapLoading>();
        Loading->Init();
    }
    Loading->ResetBar(look.loadingTipKey);
    LoadMapUI().ShowBackBtn(withBackButton);
}

void SearchModule::HideLoading() {
    if (Loading)
        Loading->Hide();
    LoadMapUI().ShowBackBtn(false);
}

bool SearchModule::IsReady() const {
    return scene && Loading && !Loading->IsRunning();
}

// The magnifier

void SearchModule::Sp_FindOne(bool isFree) {
    if (m_isCameraAnimation || !scene)
        return;
    const bool costs = !isFree && !Facade::HasInfiniteGlass();
    if (costs && Facade::GetGlassNum() <= 0)
        return OpenShop();
    Node* target = NextTarget();
    if (!target)
        return;
    PointAt(*target);
    if (isFree)
        return;
    const ReportedLevel level = GetReportedLevel().value();
    EventTrackDef::TrackUseSp(level.mapid, level.level, 0, gameType);
    if (costs)
        Facade::ChangeGlassNum(-1);
    OnSPItemChange();
}

void SearchModule::OpenShop() {
    const Action onClosed = [this] {
        OnSPItemChange();
        AppStart::I().Resume();
    };
    if (Facade::ShopBtnOnClick(EventTrackDef::GetAreaID(gameType), Entry(), onClosed))
        AppStart::I().Pause();
}

// It hangs beside the target, so that it has one size whatever the target's.
Node& SearchModule::AddHint(Node& target) {
    Node& hint = CommonUtils::Instantiate("search/Hint", *target.Parent());
    hint.SetPosition(target.Position());
    return hint;
}

// Effects

void SearchModule::PlayStarAni(Vec2 world, bool isCorrect, int layer, std::string_view wrongAnimation) {
    Node& mark = CommonUtils::Instantiate("search/TapMark", *scene);
    mark.SetLayers(layer);
    mark.SetWorldPosition(world);
    // As large on the screen at every zoom.
    constexpr float sizeAtFullScale = 9.6f;
    mark.SetScale(MainCamera->halfHeight / sizeAtFullScale);
    Skeleton& figure = *mark.Child<Skeleton>(isCorrect ? "Correct" : "Wrong");
    figure.SetNodeActive(true);
    figure.Play(isCorrect ? "animation" : wrongAnimation, 1);
    figure.onComplete.Add(mark, [&mark](const std::string&) { mark.Destroy(); });
}

void SearchModule::ShowStarMove(Vec2 screenPixel, const Node& goal, int starCount, Action onArrival) {
    Node& node = CommonUtils::Instantiate("StarMove", LoadMapUI().Require("Flights"));
    StarMoveAnim& flight = *node.Get<StarMoveAnim>();
    flight.Init(1, starCount);
    flight.Show(Screen::I().ToWorld(screenPixel), goal.WorldPosition(),
                WhileAlive(*scene, [onArrival] { Invoke(onArrival); }), [&node] { node.Destroy(); });
}

// Guides

void SearchModule::ShowGuide() {
    CurGuide = GuideManager::I().GetCurGuide();
    AdsManager::I().Pause = CurGuide.has_value();
    if (!CurGuide)
        return;
    CurGuide->IsShow = true;
    SearchUI& screen = LoadMapUI();
    GuideUI& overlay = screen.Require<GuideUI>("Layer_Guide");
    if (CurGuide->GType == GuideType::Pinch)
        return overlay.ShowPinchTip(*CurGuide);

    const auto onPressed = [this](const std::string& callFuncName, const std::string&) {
        if (callFuncName == "PressSp_FindOne")
            Sp_FindOne(true);
        FinishGuide(GuideType::Touch);
    };
    overlay.ShowTouch(*CurGuide, onPressed, screen.GetChild(CurGuide->HandPosChildName));
}

void SearchModule::FinishGuide(GuideType type) {
    if (!CurGuide || CurGuide->GType != type)
        return;
    CurGuide->FinishGuide();
    LoadMapUI().Require<GuideUI>("Layer_Guide").Show(false);
    ShowGuide();
}

} // namespace vistrel::maps
