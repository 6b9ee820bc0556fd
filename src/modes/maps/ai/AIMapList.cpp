#include "modes/maps/ai/AIMapList.h"

#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "modes/maps/ai/AIMapModule.h"
#include "modes/maps/shell/LoopScroll.h"

namespace vistrel::maps {

void AIMapList::Init() {
    SearchList::Init();
    LoopScroll& list = Require<LoopScroll>("Scroll_loop");
    list.Init([](Node& cell, int index) { cell.Get<AIMapListCell>()->SetData(index - 1); });
    list.ShowList(static_cast<int>(AIMapModule::I().List_Maps.size()));
}

void AIMapList::Refresh_MapList() {
    constexpr float fullWidth = 524; // the bar's frame clips what is beyond it
    const AIMapModule& mode = AIMapModule::I();
    const int spendable = (*mode.MapSave)->CurStarCount;
    Require("progress_img").SetWidth(ShareOf(spendable, mode.GetGiftRequireStar()) * fullWidth);
    SetText("txt_starCount", Format("{0}/{1}", spendable, mode.GetGiftRequireStar()));
    StartRoutine(ShowAtIndex());
}

Routine AIMapList::ShowAtIndex() {
    co_await NextFrame{};
    LoopScroll& list = Require<LoopScroll>("Scroll_loop");
    ScrollView& view = Require<ScrollView>("Scroll_loop");
    view.StopMovement();
    view.Content().SetY(view.Clamped({0, list.LineOf(AIMapModule::I().GetUnlockAndNotFinishLevelIndex())}).y);
    list.UpdateSize();
    list.UpdateList();
}

void AIMapListCell::SetData(int index) {
    Init();
    Index = index;
    AIMapModule& mode = AIMapModule::I();
    const AI_MapConfig& map = mode.List_Maps.at(index);
    const auto hasStars = [&](int at) { return mode.GetLevelRecordStar(mode.List_Maps[at].BGResName) > 0; };
    const bool isUnlock =
        index == 0 || hasStars(index - 1) || hasStars(index) || BigMapMiddlewareUtil::IsUnlockAllLevel();
    SetState(isUnlock ? MapState::Unlock : MapState::NeedLastMapUnlock);
    SetText("lb_levelName", Concat(index + 1));
    if (const std::vector<std::string> parts = Split(map.name, '_'); parts.size() > 1)
        SetIcon("ai_fm_" + parts[1]);
    SetStarCount(map.BGResName);
}

// Those that the list has not shown before come in with a swell.
void AIMapListCell::SetStarCount(const std::string& mapID) {
    AIMapModule& mode = AIMapModule::I();
    const int best = mode.GetLevelRecordStar(mapID);
    const int shown = std::exchange(mode.Dic_RecordStar[mapID], best);
    for (int i = 1; i <= AIMapJson::mostStars; ++i) {
        Image& star = Require<Image>(Concat("img_star", i));
        Node& node = star.GetNode();
        star.SetSprite(i <= best ? "ui/star_big" : "ui/star_big_grey");
        if (i <= shown || i > best)
            continue;
        star.SetAlpha(0);
        tween::Sequence(node)
            .Append(tween::Fade(star, 1, 0.3f))
            .Join(tween::Scale(node, 1.5f, 0.3f))
            .Append(tween::Scale(node, 1, 0.2f));
    }
}

void AIMapListCell::OnClick() {
    AIMapModule::I().EnterMap(Index);
}

} // namespace vistrel::maps
