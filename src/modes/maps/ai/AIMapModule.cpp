#include "modes/maps/ai/AIMapModule.h"

#include "core/base/KeyValueUtils.h"
#include "modes/maps/ai/AIMapUI.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;
using enum SubGameType;

constexpr float restartCoverSeconds = 2;

SearchModule::Look AILook() {
    return {"ai/AI_MapList",
            "ai/AI_MapUI",
            "AI_guide_01",
            {{.GuideKey = "AIPinch",
              .GType = GuideType::Pinch,
              .Des = "Bm_guide3",
              .HandRotate = {0, 180, -90},
              .TipsPos = {0, 300}},
             {.GuideKey = "AITouch",
              .GType = GuideType::Touch,
              .Des = "Bm_guide1",
              .TipsPos = {0, -586},
              .HandPosChildName = "btn_sp",
              .CallFuncName = "PressSp_FindOne",
              .BlockClick = true}}};
}

} // namespace

AIMapModule::AIMapModule() : SearchModule(AI, AILook()) {
    BGSizeX = 21.6f;
    pinchRate = 0.018f;
}

AIMapModule& AIMapModule::I() {
    return static_cast<AIMapModule&>(*AppStart::I().GetMapModule(AI));
}

AIMapUI& AIMapModule::UI_AIMap() {
    return static_cast<AIMapUI&>(LoadMapUI());
}

void AIMapModule::LoadAllConfig(Action call) {
    if (!MapSave) {
        AI_AllMapConfig all = AI_AllMapConfig::Load();
        AIJsonData& save = *MapSave.emplace(all);
        for (const AIMapJson& map : save.MapList)
            Dic_RecordStar.emplace(map.ID, map.RecordStar);
        List_Maps = std::move(all.AllMaps);
        std::erase_if(List_Maps, [](const AI_MapConfig& map) { return map.TargetObjList.empty(); });
        GiftRewardJson = AIGiftRewardJson::Load();
        if (!GiftRewardJson.GetCurData(save.GiftRewardID) && !GiftRewardJson.List_Datas.empty())
            save.GiftRewardID = GiftRewardJson.List_Datas.front().ID;
    }
    Invoke(call);
}

int AIMapModule::GetUnlockAndNotFinishLevelIndex() {
    for (int i = 0; i < std::ssize(List_Maps); ++i)
        if (GetLevelRecordStar(List_Maps[i].BGResName) == 0)
            return i;
    return 0;
}

// Gifts

int AIMapModule::GetGiftRequireStar() const {
    const AIGiftRewardData* gift = GiftRewardJson.GetCurData((*MapSave)->GiftRewardID);
    return gift ? gift->StarCount : 1;
}

bool AIMapModule::CanBuyGift() const {
    const AIGiftRewardData* gift = GiftRewardJson.GetCurData((*MapSave)->GiftRewardID);
    return gift && (*MapSave)->CurStarCount >= gift->StarCount;
}

std::optional<AIGiftRewardData> AIMapModule::UseGiftStar() {
    if (!CanBuyGift())
        return {};
    AIJsonData& save = **MapSave;
    const AIGiftRewardData gift = *GiftRewardJson.GetCurData(save.GiftRewardID);
    save.CurStarCount -= gift.StarCount;
    save.GiftRewardID = gift.NextID;
    MapSave->Write();
    if (const std::optional<int> prop = EventTrackDef::PropOfReward(gift.RewardType))
        Facade::ChangePropNum(*prop, gift.RewardCount);
    EventTrackDef::TrackGetFreeSp(gift.RewardCount, "box_ai", gift.RewardType);
    return gift;
}

// A play

void AIMapModule::EnterMap(size_t index) {
    Config = &List_Maps.at(index);
    BeginEntry(Config->AddressGroupName);
}

void AIMapModule::OnEnterMap() {
    const std::string replayKey = Config->BGResName + "_isReplay";
    const bool isReplay = KeyValueUtils::GetInt(replayKey) != 0;
    KeyValueUtils::SetInt(replayKey, 1);
    Facade::EnterLevel(AI, Config->BGResName, MapIndex());
    EventTrackDef::TrackStart(ReportID(), 0, AI);
    if (isReplay)
        EventTrackDef::OnAIReplay(ReportID());
    AdsManager::I().SetCurLevel(Config->BGResName, 0);
    PlaceObjects();
}

void AIMapModule::PlaceObjects() {
    LifeCount = fullLife;
    touchBeginPixel.reset();
    FitCamera();
    scene = CommonUtils::Instantiate("ai/AI_MapObj", *Root);
    MapGo = package->Instantiate(*Config, *scene).Add<AIMapObj>();
    MapGo->Place(*Config, *package);
    UI_AIMap().RefreshLife(LifeCount);
    UI_AIMap().RefreshUI(*MapGo, *package);
}

void AIMapModule::StartNewGame() {
    EventTrackDef::OnAIReplay(ReportID());
    AppStart::I().Resume();
    DespawnAll();
    ShowLoading(false);
    const Vec2 place = CameraPos();
    PlaceObjects();
    CameraPosLimit(place, false);
    tween::Delay(*scene, restartCoverSeconds, [this] { HideLoading(); });
}

void AIMapModule::AddLife(int hearts) {
    AppStart::I().Resume();
    LifeCount += hearts;
    UI_AIMap().RefreshLife(LifeCount);
}

// Whoever quits before the gift has opened has it all the same.
void AIMapModule::TakeWin() {
    win = {.stars = GetStarResult(LifeCount), .giftCost = GetGiftRequireStar()};
    win.gain = MapSave->FinishLevel(Config->BGResName, win.stars);
    win.banked = (*MapSave)->CurStarCount;
    win.gift = UseGiftStar();
}

void AIMapModule::OnLevelFinish() {
    EventTrackDef::TrackMapComplete(ReportID(), 0, AI, win.stars);
    EventTrackDef::TrackReplay(ReportID(), 0, AI_Replay);
    UI_AIMap().ShowLevelFinish(win);
}

void AIMapModule::EnterNextMap() {
    const size_t next = MapIndex();
    if (next < List_Maps.size() && !MapSave->GetMapJson(List_Maps[next].BGResName).IsFinish())
        EnterMap(next);
    else
        BackToList();
}

void AIMapModule::BackToList() {
    EventTrackDef::TrackMapExit(ReportID(), 0, AI);
    SearchModule::BackToList();
}

} // namespace vistrel::maps
