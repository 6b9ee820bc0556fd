#include "modes/maps/cats/BWMapUI.h"

#include "engine/ui/Image.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/SPLimitAD.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

// On these maps the counter's cat turns into an orange.
constexpr std::string_view List_spCat[] = {"bw3", "bw4", "bw7"};

} // namespace

void BWMapUI::Init() {
    SearchUI::Init();
    Offer().InitAD(SubGameType::BlackWhite);
    RegButtonEvent("btn_home", [this] {
        if (const auto level = Mode().GetReportedLevel())
            EventTrackDef::TrackMapExit(level->mapid, level->level, SubGameType::BlackWhite);
        Mode().BackToList();
    });
    RegLeavingButton("btn_continue", [this] { Mode().EnterNextMap(); });
}

SPLimitAD& BWMapUI::Offer() const {
    return Require<SPLimitAD>("freeSp");
}

void BWMapUI::ShowLayer(Layer layer) {
    SetChildActive("Layer_Main", layer == Layer::Game);
    SetChildActive("Layer_Ads", layer == Layer::InterAds);
    SetChildActive("Layer_NextLevel", layer == Layer::LevelFinish);
    SetChildActive("img_gray", layer != Layer::Game);
    SetChildActive("Layer_Guide", false);
    RefreshBottom();
}

void BWMapUI::ShowAdsLayer(int leftToFind) {
    SetAdsText("FindCat_Guide_8", leftToFind);
    ShowLayer(Layer::InterAds);
}

void BWMapUI::Refresh(bool checkFinish) {
    SetText("lb_levelProgress",
            Format("<color=#FF9600>{0}</color><color=#000000>/{1}</color>", Mode().FindCount(), Mode().TotalCount()));
    SPItemsRefresh();
    // The stars of the last two cats may both arrive after the last tap.
    if (checkFinish && Mode().IsAllFound() && !Require("Layer_NextLevel").IsActive())
        StartRoutine(OnNextLevelShow());
}

void BWMapUI::ScaleAni() {
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_BWBounce);
    Image& icon = Require<Image>("pr_icon");
    const bool isOrange = std::ranges::count(List_spCat, Mode().MapID()) > 0;
    icon.SetSprite(isOrange ? "maps/search/ic_orange" : "maps/search/ic_cat_pressed");
    BounceIcon(icon.GetNode()).OnComplete([&icon] { icon.SetSprite("maps/search/ic_cat_normal"); });
}

Routine BWMapUI::OnNextLevelShow() {
    const auto showButtons = [this](bool show) {
        SetChildActive("btn_continue", show);
        SetChildActive("btn_nextClose", show);
    };
    ShowLayer(Layer::LevelFinish);
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_LevelFinish);
    SetTextKey("txt_nextLevel", Mode().HasNextLevel() ? "Bm_nextlevel" : "Bm_pass");
    for (const char* name : {"ani_claw", "ani"}) {
        Require<Skeleton>(name).Reset();
        Require<Skeleton>(name).Play("chuxian", 1);
    }
    showButtons(false);
    co_await Seconds{0.55};
    Require<Skeleton>("ani_claw").Play("idle", Skeleton::forEver);
    showButtons(true);
}

} // namespace vistrel::maps
