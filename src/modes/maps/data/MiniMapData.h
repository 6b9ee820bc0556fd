#pragma once

#include "modes/maps/data/TargetData.h"

// The records of a mini-map: a small scene whose objects follow chains of steps.

namespace vistrel::maps {

// One step of a chain.
struct TriggerEvent {
    using TriggerOperateType = maps::TriggerOperateType;

    TriggerOperateType OpTyps = TriggerOperateType::Touch;
    float PressTime = 0;
    Vec2 DragPoint_Start;
    Vec2 DragPoint_End;
    float Drage_Range = 0.5f;
    float DelayTime = 0;
    std::string AnimationNameDefault;
    std::string AnimationName;
    std::string ActionName;
    std::string SpriteName;
    std::string GroupName; // of a hold: any name makes an early release restart the chain
    std::string ParentName;
    std::string ChildName; // what the step acts on; empty for the chain's owner
    int Layer = 0;
    vistrel::Vec3 Vec3;
    float Duration = 0;
    bool Show = false;
    float Fade = 0;
    std::string i18nHintText;
    bool IsTarClick = false;
};

template <class F> void Describe(F& f, TriggerEvent& r) {
    f("OpTyps", r.OpTyps);
    f("PressTime", r.PressTime);
    f("DragPoint_Start", r.DragPoint_Start);
    f("DragPoint_End", r.DragPoint_End);
    f("Drage_Range", r.Drage_Range);
    f("DelayTime", r.DelayTime);
    f("AnimationNameDefault", r.AnimationNameDefault);
    f("AnimationName", r.AnimationName);
    f("ActionName", r.ActionName);
    f("SpriteName", r.SpriteName);
    f("GroupName", r.GroupName);
    f("ParentName", r.ParentName);
    f("ChildName", r.ChildName);
    f("Layer", r.Layer);
    f("Vec3", r.Vec3);
    f("Duration", r.Duration);
    f("Show", r.Show);
    f("Fade", r.Fade);
    f("i18nHintText", r.i18nHintText);
    f("IsTarClick", r.IsTarClick);
}

// The chain of one object, its owner.
struct MiniData {
    using TargetStartState = maps::TargetStartState;
    using TargetGet = maps::TargetGet;

    std::vector<TriggerEvent> TriggerEvents;
    std::string ChildName;
    std::string TargetName;
    TargetStartState DefaultState = TargetStartState::Show;
    std::string TargetResName;
    TargetGet GType = TargetGet::Direct;
    int EventStepIndex = 0;
    std::string EventTag;      // raised when the chain ends
    std::string EventTagCheck; // waited for before it responds
    bool IsShowHint = false;

    // Null once the chain has ended.
    const TriggerEvent* CurEvent() const;

    // Spares: nothing in the game calls these.

    // Without the tags and the hint mark.
    MiniData Copy() const;
};

template <class F> void Describe(F& f, MiniData& r) {
    f("TriggerEvents", r.TriggerEvents);
    f("ChildName", r.ChildName);
    f("TargetName", r.TargetName);
    f("DefaultState", r.DefaultState);
    f("TargetResName", r.TargetResName);
    f("GType", r.GType);
    f("EventTag", r.EventTag);
    f("EventTagCheck", r.EventTagCheck);
}

struct MiniMapData {
    std::string EnterChildName; // the object of the map's scene that opens it
    std::vector<MiniData> MiniDatas;
    std::string PrefabPath; // the scene's name in the map's package
    std::string PSDPath;
    std::vector<TargetDataPtr> Children; // back to front
    std::string ResPath;
    std::string BGChildName;
    std::string BGResName;
    Vec3 RootPos;
    std::vector<SpineData> SpineObjList;

    // Spares: nothing in the game calls these.
    MiniMapData Copy() const;
};

template <class F> void Describe(F& f, MiniMapData& r) {
    f("EnterChildName", r.EnterChildName);
    f("MiniDatas", r.MiniDatas);
    f("PrefabPath", r.PrefabPath);
    f("PSDPath", r.PSDPath);
    f("Children", r.Children);
    f("ResPath", r.ResPath);
    f("BGChildName", r.BGChildName);
    f("BGResName", r.BGResName);
    f("RootPos", r.RootPos);
    f("SpineObjList", r.SpineObjList);
}

struct MiniMapDataScriptObj {
    maps::MiniMapData MiniMapData;

    // Spares: nothing in the game calls these.
    void Init(const maps::MiniMapData& data) { MiniMapData = data.Copy(); }
};

template <class F> void Describe(F& f, MiniMapDataScriptObj& r) {
    f("MiniMapData", r.MiniMapData);
}

} // namespace vistrel::maps
