#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <vector>

namespace vistrel::maps {

// Spares: the records in which a tool for authoring guides keeps its work. The game itself reads none of them.

struct GuideData;

struct StaticData {
    struct Option {
        std::string value;
        std::string label;
    };

    static inline const std::vector<Option> GuideEvents{{"EnterMap", "A map is entered"},
                                                        {"FindTarget", "A target is found"}};
    static inline const std::vector<Option> LuaFunctions{{"PressSp_FindOne", "Use a free magnifier"}};
};

struct GuideCondition {
    int guideConditionType = 0;
    int value = 0;
};

struct GuideAction {
    std::string actionDescription;
    int guideActionType = 0;
    bool isDelay = false;
    float delayTime = 0;
    std::vector<int> npcTalkIds;
    std::string clickParam;
    bool isFingerOffset = false;
    int fingerOffsetx = 0, fingerOffsety = 0;
    bool isClickAreaOffset = false;
    int areaOffsetx = 0, areaOffsety = 0;
    std::string luaFunction, luaFunctionParam, guideEvent, guideEventParam, waitResponseParam;

    static const auto& luaFunctions() { return StaticData::LuaFunctions; }
    static const auto& guideEvents() { return StaticData::GuideEvents; }
};

// What an editor of guides implements, to hear of changes to a record.
class IGuideDataImp : public Object {
public:
    virtual void OnNameChange(GuideData& data) = 0;
    virtual void OnIDChange(GuideData& data) = 0;
    virtual void OnGroupChange(GuideData& data) = 0;
    virtual void SetMenuItem(Object& item) = 0;
    virtual void SetRebuildCall(Action call) = 0;
};

struct GuideData {
    std::string filePath;
    unsigned id = 0;
    std::string description, groupName, guideEvent, guideEventParam;
    std::vector<GuideCondition> guideConditions;
    std::vector<GuideAction> guideActions;
    Ref<IGuideDataImp> imp;

    void NameChange() { Tell(&IGuideDataImp::OnNameChange); }
    void IDChange() { Tell(&IGuideDataImp::OnIDChange); }
    void GroupChange() { Tell(&IGuideDataImp::OnGroupChange); }
    static const auto& guideEvents() { return StaticData::GuideEvents; }

private:
    void Tell(void (IGuideDataImp::*change)(GuideData&)) {
        if (imp)
            (*imp.*change)(*this);
    }
};

} // namespace vistrel::maps
