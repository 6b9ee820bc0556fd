#include "modes/maps/findlarge/MapUI.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/SPLimitAD.h"
#include "modes/maps/shell/SoundEffectDef.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;
using CellType = MapIconCell::CellType;

constexpr float foldDepth = 227;
constexpr float cornerRow = 146; // how far the offers rise over a mini-map, clear of its close button

MapLevelData& Level() {
    return *MapManager::I().CurLevelData;
}

// Cells are reused, and those beyond the count are hidden.
void FillRow(std::vector<MapIconCell*>& cells, size_t count, CellType type, Node& row) {
    while (cells.size() < count)
        cells.push_back(&MapIconCell::Create(type, row));
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->SetNodeActive(i < count);
        cells[i]->SetIcon(nullptr, 0);
    }
}

} // namespace

void MapUI::Init() {
    UIBase1::Init();
    EventRegister::MMEventStartListening<PurchaseEvent>(this);
    tip = &Require<TargetTip>("TargetTip");
    tip->Init();
    yun = &Require<Yun>("Yun");
    sPLimitAD = &Require<SPLimitAD>("freeSp");
    sPLimitAD->InitAD(SubGameType::FindLarge);
    grid = &Require("Grid_TarIcon");
    magnifier = &MapIconCell::Create(CellType::SpItem, Require("Content_spItem"));
    magnifier->GetNode().name = "MapIconCell_1";
    magnifier->GetNode().SetScale(1.1f);
    BindButtons();
}

void MapUI::OnMMEvent(const PurchaseEvent&) {
    AdBtn_Refresh();
    AdsManager::I().MeasureBanner();
}

void MapUI::BindButtons() {
    MapManager* const manager = &MapManager::I();
    const auto reportExit = [](SubGameType place) {
        EventTrackDef::TrackMapExit(Level().MapID, Level().Data->Level, place);
    };
    const auto leaveWithAd = [this, manager] {
        AdsManager::I().ShowInterstitalAds_Common();
        CloseNextLevelLayer();
        manager->ShowMapListLayer();
    };

    RegButtonEvent("btn_foldin", [this] { Fold(); });
    RegButtonEvent("btn_foldout", [this] { Fold(); });
    RegButtonEvent("btn_home", [manager, reportExit] {
        reportExit(SubGameType::FindLarge);
        manager->ShowMapListLayer();
    });
    RegButtonEvent("btn_back", [manager] { manager->ShowMapListLayer(); });
    RegButtonEvent("btn_setting", [this] {
        AppStart::I().Pause();
        Facade::PauseBtnOnClick(this, {}, {}, [] { AppStart::I().Resume(); });
    });
    RegButtonEvent("btn_noads", [this] { Facade::FreeADBtnOnClick(this, [this] { AdBtn_Refresh(); }); });
    RegButtonEvent("btn_miniClose", [manager, reportExit] {
        reportExit(SubGameType::MiniMap);
        manager->ShowMiniMap(false);
    });
    RegButtonEvent("btn_ads", [this, manager] {
        ShowLayer(manager->IsMiniMapShow() ? Layer::MiniGame : Layer::Game);
        AppStart::I().Resume();
        AdsManager::I().ShowInterstitalAds_InGame();
    });
    RegButtonEvent("btn_nextClose", leaveWithAd);
    RegButtonEvent("btn_continue", [this, manager, leaveWithAd] {
        if (manager->LoadNextLevel())
            CloseNextLevelLayer();
        else
            leaveWithAd();
    });
}

// The layers

void MapUI::ShowLayer(Layer newLayer) {
    layer = newLayer;
    const bool isPanel = layer == Layer::LevelFinish || layer == Layer::InterAds;
    const bool isClouded = yun->GetNode().IsActiveSelf();
    SetNodeActive(layer != Layer::List || isClouded);
    SetChildActive("Layer_Main", layer != Layer::List);
    SetChildActive("Layer_Mini", MapManager::I().IsMiniMapShow());
    SetChildActive("Layer_Finish", layer == Layer::LevelFinish);
    SetChildActive("Layer_Key", layer == Layer::LevelFinish);
    SetChildActive("Layer_InterAds", layer == Layer::InterAds);
    SetChildActive("img_gray", isPanel);
    if (layer != Layer::List)
        return MapManager::I().ResetCamera(true, isPanel);
    ShowBackBtn(false);
    if (isClouded)
        yun->Hide([this] { SetNodeActive(false); });
}

void MapUI::ShowGameLayer() {
    MapManager& manager = MapManager::I();
    AppStart::I().Resume();
    manager.ShowUI(MapManager::UIType::Game);
    ShowBackBtn(false);
    SetText("Game_MapName", Concat(manager.CurMapData->Data.MapName(), " ", Level().Data->LevelName()));
    SetBtmPos();
    Game_Refresh(true, -1);
    sPLimitAD->CheckInterval(true);
}

void MapUI::Clear() {
    finishing.Kill();
    SortedList.clear();
    FillRow(IconCellInsList, 0, CellType::Icon, *grid);
    InitMiniTar({});
    tip->Hide();
    Require<LevelFinishAni>("LevelFinishAni").Show(false);
}

// The bar

float MapUI::GetPosY() const {
    return AdsManager::I().BannerSize - (IsFold ? foldDepth : 0);
}

float MapUI::BottomHeight() const {
    return GetPosY() + Require("bg_btm").Size().y;
}

void MapUI::SetBtmPos() {
    tween::KillAll(Require("bg_btm"));
    Require("bg_btm").SetY(GetPosY());
    Require("img_bannerTop").SetY(AdsManager::I().BannerSize);
}

void MapUI::Fold() {
    IsFold = !IsFold;
    MapManager::I().OnUIFold();
    SetChildActive("btn_foldin", !IsFold);
    SetChildActive("btn_foldout", IsFold);
    tween::KillAll(Require("bg_btm"));
    tween::MoveY(Require("bg_btm"), GetPosY(), 0.5f);
}

// A wide window has more room than icons: they stand in its middle.
void MapUI::CentreIcons() {
    constexpr float margin = 32;
    Node& icons = Require("Icons");
    const float spare = icons.Parent()->Size().x - 2 * margin - grid->Size().x * grid->Scale().x;
    Insets insets = icons.GetInsets();
    insets.left = insets.right = margin + (Screen::I().IsWide() ? std::max(spare, 0.f) / 2 : 0);
    icons.SetInsets(insets);
}

void MapUI::OverrideSortingrBtmCanvas(bool flag) {
    Require<Canvas>("Canvas_btm").SetEnabled(flag);
}

void MapUI::Game_Refresh(bool reorderGrid, int localID) {
    RefreshIcons(reorderGrid);
    if (const Node* cell = FindCell(localID))
        cell->Get<MapIconCell>()->ScaleAni();
    if (reorderGrid) {
        const GridLayout& cells = *grid->Get<GridLayout>();
        grid->SetWidth((cells.cellSize.x + cells.spacing.x) * SortedList.size());
        tween::KillAll(*grid);
        grid->SetX(0);
    } else {
        tween::Delay(*MapManager::I().MapGo, 0.6f, [this] { RefreshIcons(true); });
    }
    const auto [total, found] = Level().GetProgress();
    SetText("Game_Progress", Concat(found, "/", total));
    Require<Image>("bg_progressfilled").fillAmount = total > 0 ? static_cast<float>(found) / total : 1;
    SPItemsRefresh();
    AdBtn_Refresh();
}

void MapUI::RefreshIcons(bool needSort) {
    if (SortedList.empty())
        for (const auto& [id, kind] : Level().Dic_TarType)
            SortedList.push_back(&kind);
    if (needSort)
        std::ranges::stable_partition(SortedList, &TarType::IsAllFound);
    FillRow(IconCellInsList, SortedList.size(), CellType::Icon, *grid);
    for (size_t i = 0; const TarType* kind : SortedList) {
        MapIconCell& cell = *IconCellInsList[i++];
        cell.SetIcon(MapManager::I().Package().FindIcon(kind->IconName.empty() ? kind->ResName : kind->IconName),
                     kind->LocalID);
        cell.Refresh(kind->NeedCount(), kind->FoundCount());
    }
}

Node* MapUI::FindCell(int localID) const {
    const auto found = std::ranges::find(IconCellInsList, localID, &MapIconCell::LocalID);
    return found == IconCellInsList.end() ? nullptr : &(*found)->GetNode();
}

float MapUI::IconGridScrollTo(int localID) {
    const Node* cell = FindCell(localID);
    if (!cell)
        return 0;
    ScrollView& view = Require<ScrollView>("Icons");
    view.StopMovement();
    tween::KillAll(*grid);
    tween::MoveX(*grid, CommonUtils::IconGridX(view, *cell), Tar_ScrollDuration + Tar_PauseDuration);
    return Tar_ScrollDuration + Tar_PauseDuration;
}

void MapUI::AdBtn_Refresh() {
    SetChildActive("btn_noads", !Facade::HasFreeAD());
}

void MapUI::GetSpAni() {
    FlyBetween(Require("img_flysp"), Require("img_flysp1"), magnifier->GetNode(), 0.5f).OnComplete([this] {
        SPItemsRefresh();
    });
}

// The mini-map

void MapUI::ShowMiniMapUI(bool flag) {
    SetChildActive("btn_home", !flag);
    SetChildActive("btn_setting", !flag);
    Require("Offers").SetY(flag ? cornerRow : 0); // into the corners that have come free
    SetChildActive("sp_donebg", false);
    ShowLayer(flag ? Layer::MiniGame : Layer::Game);
    if (flag)
        FitMiniMap();
    else
        Require<LevelFinishAni>("LevelFinishAni").ShowMiniFinsh(false);
    if (flag && Level().IsMiniAllFound())
        ShowMiniMapTipText("Bm_minimap1", false);
}

void MapUI::LateUpdate() {
    CentreIcons();
    if (MapManager::Instance() && MapManager::I().IsMiniMapShow())
        FitMiniMap();
}

// The frame takes the room between the bars, and the camera puts the scene exactly behind it.
void MapUI::FitMiniMap() {
    constexpr float rowHeight = 200;
    const Vec2 screen = GetNode().Size();
    const float scale = std::max(screen.y * Screen::designSize.x / (screen.x * Screen::designSize.y), 1.f);
    Node& frameLayer = Require("Layer_Mini");
    frameLayer.SetScale(scale);
    frameLayer.SetSize(screen / scale);

    Node& room = Require("MiniRoom");
    Insets margins = room.GetInsets();
    margins.bottom = (AdsManager::I().BannerSize + Require("bg_btm").Size().y) / scale + rowHeight;
    room.SetInsets(margins);
    constexpr Vec2 sceneSize = MapPackage::miniMapSize;
    const float unitsPerWorld = std::min(room.Size().x / sceneSize.x, room.Size().y / sceneSize.y);
    Node& window = Require("Window");
    window.SetSize(sceneSize * unitsPerWorld);

    const MapManager& manager = MapManager::I();
    const float worldPerUnit = 1 / (unitsPerWorld * scale);
    manager.MiniMapCamera->halfHeight = screen.y / 2 * worldPerUnit;
    manager.MiniMapCamera->GetNode().SetWorldPosition(manager.MiniMapGo->GetNode().WorldPosition() -
                                                      GetNode().ToLocal(window.WorldPosition()) * worldPerUnit);
}

void MapUI::InitMiniTar(const std::vector<TargetData>& records) {
    FillRow(MiniTarCellInsList, records.size(), CellType::MiniIcon, Require("Content_MiniTars"));
    for (size_t i = 0; i < records.size(); ++i)
        MiniTarCellInsList[i]->SetIcon(MapManager::I().Package().FindIcon(records[i].ResName), 0);
    RefreshMiniTar(records);
}

void MapUI::RefreshMiniTar(const std::vector<TargetData>& records) {
    for (size_t i = 0; i < records.size(); ++i)
        MiniTarCellInsList[i]->SetMiniFound(MapSaveManager::I().IsFound(records[i]));
}

void MapUI::MiniMapUIAllFind() {
    ShowMiniMapTipText("Bm_minimap1", false);
    Require<LevelFinishAni>("LevelFinishAni").ShowMiniFinsh(true);
}

void MapUI::ShowMiniMapTipText(std::string_view key, bool hide) {
    CanvasGroup& note = Require<CanvasGroup>("sp_donebg");
    tween::KillAll(note.GetNode());
    note.SetNodeActive(true);
    note.alpha = 1;
    SetTextKey("txt_done", key);
    if (hide)
        tween::Fade(note, 0, 0.5f).SetDelay(2).OnComplete([&note] { note.SetNodeActive(false); });
}

// The panels

void MapUI::ShowAdsLayer() {
    AppStart::I().Pause();
    const auto [total, found] = Level().GetProgress();
    SetText("txt_progress",
            GameUtility::GetFormattedText("Bm_chaping", Concat("<color=#FF8B00>", total - found, "</color>")));
    ShowLayer(Layer::InterAds);
}

void MapUI::ShowNextLevelLayer() {
    MapData& map = *MapManager::I().CurMapData;
    const bool isMapFinished = !map.GetCurLevelConfig();
    const int done = map.LevelsDone();
    const float count = map.LevelCount();
    AppStart::I().Pause();
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_LevelFinish);
    ShowLayer(Layer::LevelFinish);

    SetText("lb_keyCount", Concat(MapSaveManager::I().KeyNum()));
    SetText("txt_level", Concat(done, "/", map.LevelCount()));
    SetTextKey("txt_nextLevel", isMapFinished ? "Bm_pass" : "Bm_nextlevel");
    SetChildActive("bg_done", isMapFinished);
    SetChildActive("bg_pass", !isMapFinished);
    for (const char* name : {"btn_continue", "btn_nextClose", "img_flyKey"})
        SetChildActive(name, false);
    Image& bar = Require<Image>("progress_img");
    bar.fillAmount = std::max(done - 1, 0) / count;

    CommonUtils::ShowWindowAni(Require("Layer_Finish"),
                               [this] { Require<LevelFinishAni>("LevelFinishAni").Show(layer == Layer::LevelFinish); });
    finishing = tween::Sequence(this)
                    .Append(tween::Fill(bar, done / count, 0.8f))
                    .Append(FlyBetween(Require("img_flyKey"), Require("img_c1"), Require("img_c2"), 0.5f))
                    .OnComplete([this] {
                        for (const char* name : {"btn_continue", "btn_nextClose"}) {
                            SetChildActive(name, true);
                            CommonUtils::ShowTipAni(Require(name));
                        }
                    });
}

void MapUI::CloseNextLevelLayer() {
    ShowLayer(Layer::Game);
    Require<LevelFinishAni>("LevelFinishAni").Show(false);
}

} // namespace vistrel::maps
