#include "modes/maps/findlarge/MapList.h"

#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/draw/Atlas.h"
#include "engine/ui/Image.h"
#include "modes/maps/findlarge/Decorations.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::maps {

// A cell

int MapCell::GetNeedKeyNum(std::string_view mapID) {
    constexpr std::pair<std::string_view, int> prices[] = {{"2", 2}, {"3", 5}, {"4", 5}, {"5", 6}};
    for (const auto& [id, price] : prices)
        if (id == mapID)
            return price;
    return 0;
}

void MapCell::SetData(MapList& owner, MapData& map, std::string lastMapID) {
    Init();
    list = &owner;
    Data = &map;
    LastMapID = std::move(lastMapID);
    RegButtonEvent("img_start", [this] { OnClick(); });
    SetState(CurState);
}

void MapCell::HoldPicture(bool hold) {
    Image& image = Require<Image>("mapicon");
    if (hold != (image.sprite != nullptr))
        image.sprite = hold ? Atlas::ReadPicture(Concat(MapConst::CoverRoot, "pic_", Map().ID)) : nullptr;
    Require<Image>("mapicon_gray").sprite = image.sprite;
}

const MapConfig& MapCell::Map() const {
    return Data->Data;
}

bool MapCell::IsUnlock() const {
    MapJson* saved = MapSaveManager::I().GetMap(Data->Data.ID);
    if (saved && saved->ID == "1")
        saved->IsUnlock = true;
    return BigMapMiddlewareUtil::IsUnlockAllLevel() || (saved && saved->IsUnlock);
}

void MapCell::Refresh() {
    using enum MapState;
    const MapLevelData* next = Data->GetCurLevelConfig();
    SetText("MapName", Data->Data.MapName());
    SetText("txt_levelname", next ? next->Data->LevelName() : Concat(Data->LevelCount()));
    SetText("lb_levelProgress", Concat(Data->LevelsDone(), "/", Data->LevelCount()));
    Require<Image>("progress_img_mapcell").fillAmount =
        next ? static_cast<float>(Data->LevelsDone()) / Data->LevelCount() : 1;
    if (IsPlayUnlockAnimate)
        return;

    const MapJson* before = MapSaveManager::I().GetMap(LastMapID);
    if (IsUnlock() || !next)
        SetState(next ? Unlock : AllFinish);
    else if (before && !before->IsUnlock)
        SetState(NeedLastMapUnlock);
    else if (before)
        SetState(MapSaveManager::I().KeyNum() >= GetNeedKeyNum(Data->Data.ID) ? Lock : NotEnoughKey);
}

void MapCell::SetState(MapState state) {
    using enum MapState;
    CurState = state;
    const bool isOpen = state == Unlock || state == AllFinish;
    const bool isOutOfReach = state == NeedLastMapUnlock || state == NotEnoughKey;
    const int price = GetNeedKeyNum(Data->Data.ID);
    SetChildActive("lock", !isOpen);
    SetChildActive("lock_off", state != Unlocking);
    SetChildActive("lock_on", state == Unlocking);
    SetChildActive("mapicon_gray", !isOpen);
    SetChildActive("img_condition", isOutOfReach);
    SetChildActive("progress_di", isOpen);
    SetChildActive("img_start", !isOutOfReach);
    SetChildActive("toUnlock", !isOpen);
    SetChildActive("unlocked", state == Unlock);
    SetChildActive("Finished", state == AllFinish);
    SetChildActive("img_allFinish", state == AllFinish);
    Require<Image>("mapicon_gray").SetAlpha(1);
    SetText("txt_needcount", Concat(price));
    SetText("txt_condition", GameUtility::GetFormattedText(state == NotEnoughKey ? "Bm_notino1" : "Bm_notino2", price));

    if (state == Lock && m_scaleTween.IsActive())
        return;
    Node& button = Require("img_start");
    tween::KillAll(button);
    button.SetScale(1);
    if (state == Lock)
        m_scaleTween = tween::Scale(button, 1.2f, 0.8f).SetLoops(Forever, LoopType::Yoyo);
}

void MapCell::OnClick() {
    AppStart::SkipMapListHandTip();
    if (IsPlayUnlockAnimate || !Data->GetCurLevelConfig())
        return;
    EventTrackDef::TrackEnterBtnClick(!IsUnlock());
    if (IsUnlock())
        MapManager::I().LoadMap(Data->Data.ID);
    else
        UnlockMap();
}

// The keys go and the map opens in one write, before anything moves.
void MapCell::UnlockMap() {
    MapSaveManager& save = MapSaveManager::I();
    const int price = GetNeedKeyNum(Data->Data.ID);
    if (save.KeyNum() < price)
        return;
    save.UseKey(price);
    save.UnlockMap(Data->Data.ID);
    IsPlayUnlockAnimate = true;
    m_scaleTween.Kill();
    list->ShowUnlockAnimate(Require("lock_off"), [this] { UnlockAnimate(); });
}

void MapCell::UnlockAnimate() {
    SetState(MapState::Unlocking);
    CommonUtils::HideTipAni(Require("img_start"));
    Require<Skeleton>("lock_on").Play("newAnimation", 1);
    tween::Delay(this, 0.433f, [this] {
        SetState(MapState::Unlock);
        CommonUtils::ShowTipAni(Require("img_start"));
        SetChildActive("mapicon_gray", true);
        tween::Fade(Require<Image>("mapicon_gray"), 0, 0.5f).OnComplete([this] { list->Refresh_MapList(); });
        IsPlayUnlockAnimate = false;
    });
}

// The list

void MapList::Init() {
    UIBase1::Init();
    std::string lastMapID;
    for (MapData& map : MapManager::I().Dic_AllMapConfig) {
        Node& node = CommonUtils::Instantiate("MapCell", Require("Grid_AllMap"));
        node.name = "Map_" + map.Data.ID;
        CellInsList.push_back(node.Get<MapCell>());
        CellInsList.back()->SetData(*this, map, std::exchange(lastMapID, map.Data.ID));
    }
    if (Settings::I()["developer.tools"].AsBool() && !CellInsList.empty())
        AddDeveloperControls();
}

void MapList::AddDeveloperControls() {
    constexpr int keysPerTap = 5;
    CommonUtils::Instantiate("MapListTools", GetNode());
    LoadAllChildren();
    for (const MapCell* cell : CellInsList)
        AddDropDown("Dropdown_map", "地图:" + cell->Map().ID);
    RegDropDown("Dropdown_map", [this](int index) { ChooseTestMap(CellInsList[index]->Map()); });
    RegDropDown("Dropdown_level", [this](int index) { m_testLevelID = testMap->MapLevels.at(index).Level; });
    ChooseTestMap(CellInsList[0]->Map());

    RegButtonEvent("btn_test", [this] { MapManager::I().LoadMap(testMap->ID, m_testLevelID); });
    RegButtonEvent("btn_addkey", [this] {
        MapSaveManager::I().AddKey(keysPerTap);
        Refresh_MapList();
    });
}

void MapList::ChooseTestMap(const MapConfig& map) {
    testMap = &map;
    m_testLevelID = 1;
    ClearDropDown("Dropdown_level");
    for (const MapConfig::MapLevel& level : map.MapLevels)
        AddDropDown("Dropdown_level", Concat("关卡:", level.Level));
}

void MapList::Show(bool flag) {
    SetNodeActive(flag);
    for (MapCell* cell : CellInsList)
        cell->HoldPicture(flag);
    if (flag)
        Refresh_MapList();
    if (!CellInsList.empty())
        CellInsList[0]->ShowHandTip(flag && Preferences::I().GetInt(AppStart::KEY_LISTSHOWHANDTIP) != 1);
}

void MapList::Refresh_MapList() {
    for (MapCell* cell : CellInsList)
        cell->Refresh();
    ShowKeyNumLayer();
}

void MapList::HideGray() {
    for (MapCell* cell : CellInsList)
        cell->SetChildActive("mapicon_gray", false);
}

void MapList::ShowKeyNumLayer() {
    SetText("lb_keyCount", Concat(MapSaveManager::I().KeyNum()));
}

void MapList::ShowUnlockAnimate(const Node& lock, Action onArrival) {
    ShowKeyNumLayer();
    FlyBetween(Require("img_flyKey"), Require("img_c2"), lock, 0.6f).OnComplete(std::move(onArrival));
}

} // namespace vistrel::maps
