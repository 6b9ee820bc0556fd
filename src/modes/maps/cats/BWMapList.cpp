#include "modes/maps/cats/BWMapList.h"

#include "engine/ui/Image.h"
#include "modes/maps/cats/MapModule.h"

namespace vistrel::maps {
namespace {

std::string_view TitleKey(std::string_view mapid) {
    constexpr std::pair<std::string_view, std::string_view> Dic_MapName[] = {
        {"bw1", "FindCat_Guide_2"},     {"bw2", "FindCat_Guide_3"},     {"bw3", "FindCat_Guide_4"},
        {"bw4", "Black_find_manor"},    {"bw5", "Black_find_Jurassic"}, {"bw6", "Black_find_Park"},
        {"bw7", "Black_find_Riverside"}};
    for (const auto& [id, key] : Dic_MapName)
        if (id == mapid)
            return key;
    return {};
}

} // namespace

void BWMapListCell::SetData(std::string mapid, std::string lastLevelKey) {
    id = std::move(mapid);
    LastLevelKey = std::move(lastLevelKey);
    SetIcon("pic_cat_fm_" + id);
}

bool BWMapListCell::IsUnlock() const {
    return LastLevelKey.empty() || MapModule::I().GetSaveData(LastLevelKey).IsComplete() ||
           BigMapMiddlewareUtil::IsUnlockAllLevel();
}

void BWMapListCell::Refresh() {
    const BWMapJson& saved = MapModule::I().GetSaveData(id);
    SetTextKey("lb_levelName", TitleKey(id));
    SetText("lb_levelProgress", Concat(saved.FindCount, "/", saved.TotalCount));
    Require<Image>("progress_img_mapcell").fillAmount = ShareOf(saved.FindCount, saved.TotalCount);
    Require<Image>("img_cat").SetSprite(saved.IsComplete() ? "maps/search/ic_cat_complete_home"
                                                           : "maps/search/ic_cat_home");
    SetState(IsUnlock() ? MapState::Unlock : MapState::NeedLastMapUnlock);
}

void BWMapListCell::OnClick() {
    MapModule::I().BW_LoadMap(id);
}

void BWMapList::Init() {
    SearchList::Init();
    std::string lastID;
    for (const MapConfig& map : MapModule::I().Dic_BWConfigs) {
        CellInsList.push_back(&AddCell(map.ID));
        CellInsList.back()->SetData(map.ID, std::exchange(lastID, map.ID));
    }
    AddCell("ToCome").ShowTBD();
}

BWMapListCell& BWMapList::AddCell(std::string name) {
    Node& node = Require("Cell").Clone(Require("Grid_AllMap"));
    node.name = std::move(name);
    node.SetActive(true);
    BWMapListCell& cell = node.Add<BWMapListCell>();
    cell.Init();
    return cell;
}

void BWMapList::Refresh_MapList() {
    for (BWMapListCell* cell : CellInsList)
        cell->Refresh();
}

// Spares: nothing in the game calls these.
Routine BWMapListCell::UnlockAnimate() {
    if (!Require("mapicon").IsActive())
        co_return;
    Skeleton& opening = Require<Skeleton>("lock_on");
    SetChildActive("lock_off", false);
    opening.SetNodeActive(true);
    opening.Play("newAnimation", 1);
    co_await Seconds{0.333};
    opening.SetNodeActive(false);
    co_await Seconds{0.1};

    SetState(MapState::Unlock);
    Require("img_start").SetScale(0);
    tween::Scale(Require("img_start"), 1, 0.4f);
    Image& grey = Require<Image>("mapicon_gray");
    grey.SetNodeActive(true);
    co_await tween::Fade(grey, 0, 0.5f);
    grey.SetAlpha(1);
    SetChildActive("lock_off", true);
    GetNode().GetAbove<BWMapList>()->Refresh_MapList();
}

} // namespace vistrel::maps
