#pragma once

#include "modes/maps/data/TargetData.h"

// Spares: for a tool that sorts the pictures of targets by tags. The game itself reads none of this.

namespace vistrel::maps {

struct AI_Const {
    static constexpr const char* AI_TagJson = "AI_ResTxt.json";
    static constexpr const char* AI_TagConfig = "Config/AITargetTag";
    static constexpr const char* AI_AllTargetConfig = "Config/AITargetData";
    static constexpr const char* AI_MapConfigRoot = "Config/Map/";
    static constexpr const char* AI_MapBGPath = "AIConfig/";
    static constexpr const char* AI_MapSplitGroup = "AISplitRes_{0}";
    static constexpr const char* ResPath = "Assets/AIConfig/MapRes/other/";
    static constexpr const char* AI_MapBGPath_Edit = "Assets/AIConfig/MapRes/background/";
    static constexpr const char* AI_ResRootPath_Edit = "Assets/AIConfig/Common/";
    static constexpr const char* AI_TagPath_Edit = "Assets/AIConfig/Common/AI_Tag";
    static constexpr const char* ResConfigPath_Edit = "Assets/AIConfig/Common/Config/AITargetData";
    static constexpr const char* AI_MapConfigRoot_Edit = "Assets/AIConfig/Common/Config/Map/";
    static constexpr const char* TagAllStr = "全部"; // stands for every tag, and has no folder
};

struct AITargetTagDef {
    std::string TagName;
    std::vector<std::string> SideTagNames;
    int Priority = 0;
};

struct AITargetTag {
    std::vector<AITargetTagDef> aITargetTagDefs;

    // Spares: nothing in the game calls these.
    void AddData(std::string tagName, std::vector<std::string> sideTagNames, int priority) {
        aITargetTagDefs.push_back({std::move(tagName), std::move(sideTagNames), priority});
    }
};

struct AITargetData {
    std::vector<AITargetTagDef> TarTags;
    TargetData TarData;
    int64_t CreationTime = 0; // milliseconds since 1970
};

struct AI_AllTarConfig {
    std::vector<AITargetData> List_TarDatas;
};

// The pictures that carry one sub-tag.
struct AI_TagJsonData {
    std::vector<std::string> ResList;
    std::string Tag;
    std::string sTag;
};

template <class F> void Describe(F& f, AI_TagJsonData& r) {
    f("ResList", r.ResList);
    f("Tag", r.Tag);
    f("sTag", r.sTag);
}

// Keeps them in the data folder, in a folder for each tag and sub-tag. Throws for a name that would leave it.
struct AI_TagSave {
    static void AddTag(const std::string& tag, const std::string& sTag);

    // Spares: nothing in the game calls these.
    static void CreateNewSave(const std::string& tag, const std::string& sTag) { SaveTagResData({}, tag, sTag); }
    static void SaveTagResData(const AI_TagJsonData& data, const std::string& tag, const std::string& sTag);
    static std::optional<AI_TagJsonData> GetJsonData(const std::string& tag, const std::string& sTag);
};

} // namespace vistrel::maps
