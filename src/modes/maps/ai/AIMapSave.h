#pragma once

#include "core/config/SaveFile.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

// A gift that stars buy. The gifts form a chain, of which one link is current.
struct AIGiftRewardData {
    int ID = 0;
    int StarCount = 0;
    int RewardType = 0; // 0 magnifier, 1 scanner, 2 timer
    int RewardCount = 0;
    int NextID = 0;
};

template <class F> void Describe(F& f, AIGiftRewardData& r) {
    f("ID", r.ID);
    f("StarCount", r.StarCount);
    f("RewardType", r.RewardType);
    f("RewardCount", r.RewardCount);
    f("NextID", r.NextID);
}

struct AIGiftRewardJson {
    static constexpr const char* Path = "AIConfig/Common/Config/GiftReward";

    std::vector<AIGiftRewardData> List_Datas;

    static AIGiftRewardJson Load();
    // The first row of that id, or null.
    const AIGiftRewardData* GetCurData(int id) const;
};

template <class F> void Describe(F& f, AIGiftRewardJson& r) {
    f("List_Datas", r.List_Datas);
}

struct AIMapJson {
    static constexpr int mostStars = 3;

    std::string ID; // the map's BGResName
    int RecordStar = 0;

    bool IsFinish() const { return RecordStar == mostStars; }
};

template <class F> void Describe(F& f, AIMapJson& r) {
    f("ID", r.ID);
    f("RecordStar", r.RecordStar);
}

struct AIJsonData {
    int TotalStarCount = 0; // ever gained
    int CurStarCount = 0;   // not yet spent
    std::vector<AIMapJson> MapList;
    int GiftRewardID = 0;
};

template <class F> void Describe(F& f, AIJsonData& r) {
    f("TotalStarCount", r.TotalStarCount);
    f("CurStarCount", r.CurStarCount);
    f("MapList", r.MapList);
    f("GiftRewardID", r.GiftRewardID);
}

void KeepInRange(AIJsonData& save);

// The player's stars in the AI maps. It is read when it is made; a new one is written at once.
class AIMapSave : public Saved<AIJsonData> {
public:
    explicit AIMapSave(const AI_AllMapConfig& allMaps);

    static std::string JsonPath();

    // The first entry of that id. One that is missing is added and saved.
    AIMapJson& GetMapJson(const std::string& id);
    // Answers by how much the play beats the map's record, which is all that it earns.
    int FinishLevel(const std::string& id, int stars);

    // Spares: nothing in the game calls these.
    static void DeleteSave() { SaveFile(JsonPath(), JsonPath()).Erase(); }
};

} // namespace vistrel::maps
