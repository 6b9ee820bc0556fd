#include "modes/maps/ai/AIMapSave.h"

#include "core/base/Debuger.h"
#include "core/base/Search.h"
#include "core/config/SavedCount.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"

namespace vistrel::maps {

AIGiftRewardJson AIGiftRewardJson::Load() {
    return FromJson<AIGiftRewardJson>(Json::ParseOrLog(Resources::I().Read(Path).value_or(""), Path));
}

const AIGiftRewardData* AIGiftRewardJson::GetCurData(int id) const {
    return FindRow(List_Datas, &AIGiftRewardData::ID, id);
}

void KeepInRange(AIJsonData& save) {
    KeepCountInRange(save.TotalStarCount);
    KeepCountInRange(save.CurStarCount);
    for (AIMapJson& map : save.MapList)
        map.RecordStar = std::clamp(map.RecordStar, 0, AIMapJson::mostStars);
}

AIMapSave::AIMapSave(const AI_AllMapConfig& allMaps) : Saved(JsonPath()) {
    if (!IsNew())
        return;
    for (const AI_MapConfig& map : allMaps.AllMaps)
        (*this)->MapList.push_back({map.BGResName});
    Write();
}

std::string AIMapSave::JsonPath() {
    return Folders::I().data + "/AIMapSave.json";
}

AIMapJson& AIMapSave::GetMapJson(const std::string& id) {
    std::vector<AIMapJson>& maps = (*this)->MapList;
    if (AIMapJson* known = FindRow(maps, &AIMapJson::ID, id))
        return *known;
    maps.push_back({id});
    Write();
    return maps.back();
}

int AIMapSave::FinishLevel(const std::string& id, int stars) {
    AIJsonData& save = **this;
    int& record = GetMapJson(id).RecordStar;
    const int gain = std::max(stars - record, 0);
    record += gain;
    save.TotalStarCount += gain;
    save.CurStarCount += gain;
    Write();
    Debuger::Log(Format("总星星:{0} 剩余:{1} ", save.TotalStarCount, save.CurStarCount));
    return gain;
}

} // namespace vistrel::maps
