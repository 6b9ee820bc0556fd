#pragma once

#include "engine/data/Record.h"
#include "modes/maps/data/Kinds.h"

// The records of what is placed on a map. Places are in world units, with y upward.

namespace vistrel::maps {

// One placed sprite: a target, a piece of decor, or an object of a mini-map.
struct TargetData {
    std::string ResRootPath;
    int NeedNum = 0;
    int LocalID = 0; // shared by the targets of one kind
    std::string ResName;
    Vec2 Pos;   // of the sprite's middle; zero leaves the object where it is
    Vec2 Scale; // zero leaves it as it is
    Vec3 Rotation;
    int Layer = 0; // the sorting order, if above 0
    std::string Name;
    int Wave = 0;
    TargetType tType = TargetType::TargetType_Normal;
    TargetObtainType ObtainType = TargetObtainType::TargetGetType_Touch;
    std::string UI_ICON;
    bool IsShow = true;

    // Set during play, and never stored.
    bool IsShowHint = false;
    bool IsIns = false; // an object has been spawned for it
    int Index = 0;
    std::string MapID;
    int LevelID = 0;

    // What a spawned object keeps: the same, but for the icon and the marks of play.
    TargetData Copy() const;
    void Reset();
    // Its key in the save.
    std::string LocalKey() const { return Concat(LocalID, "_", static_cast<int>(ObtainType), "_", Index); }
};
using TargetDataPtr = std::shared_ptr<TargetData>;

template <class F> void Describe(F& f, TargetData& r) {
    f("ResRootPath", r.ResRootPath);
    f("NeedNum", r.NeedNum);
    f("LocalID", r.LocalID);
    f("ResName", r.ResName);
    f("Pos", r.Pos);
    f("Scale", r.Scale);
    f("Rotation", r.Rotation);
    f("Layer", r.Layer);
    f("Name", r.Name);
    f("Wave", r.Wave);
    f("tType", r.tType);
    f("ObtainType", r.ObtainType);
    f("UI_ICON", r.UI_ICON);
    f("IsShow", r.IsShow);
}

// A list that a record shares with its copies: a change to one is a change to all.
template <class T> struct SharedList : std::shared_ptr<std::vector<T>> {
    SharedList(std::initializer_list<T> items = {})
        : std::shared_ptr<std::vector<T>>(std::make_shared<std::vector<T>>(items)) {}
};
template <class T> bool ReadJson(const Json& json, SharedList<T>& list) {
    list = {}; // a copy may still hold the old one
    FromJson(json, *list);
    return json.IsArray();
}
template <class T> Json WriteJson(const SharedList<T>& list) {
    return ToJson(*list);
}

// A group of skeletons that stands, walks, answers a tap or hides a target.
struct SpineData {
    using SpineType = maps::SpineType;
    using SpineLevel = maps::SpineLevel;

    struct AnimationConfig {
        std::string SpinePath; // the skeleton's name in the map's package
        SharedList<std::string> AnimationNames;
        Vec2 Pos;
        int Layer = 0;
        std::string DefaultAnim;
        std::string WalkAnimName;

        bool Has(std::string_view animation) const;
        // Empty when the skeleton has neither the configured animation nor the usual one.
        std::string WalkName() const;

        // Spares: nothing in the game calls these.
        std::string IdleName() const;
    };

    std::string ResName;
    std::vector<AnimationConfig> AnimationConfigs;
    std::string FilePath;
    std::string MapName;
    SpineType SpType = SpineType::Normal;
    SpineLevel SpLevel = SpineLevel::Keep;
    bool IsFound = false;
    bool IsShowHint = false;
    std::string UID;
    Vec2 Pos; // of its foot
    Vec2 Scale;
    Vec3 Rotation;
    SharedList<int> Layer;
    TargetDataPtr TargetData; // what it hides, placed in the group's own space; copies share it
    std::vector<Vec2> MovePoints;
    bool LookRight = false;

    // Without the marks of play.
    SpineData Copy() const;

    // Spares: nothing in the game calls these.
    void Update(const SpineData& other);
};

template <class F> void Describe(F& f, SpineData::AnimationConfig& r) {
    f("SpinePath", r.SpinePath);
    f("AnimationNames", r.AnimationNames);
    f("Pos", r.Pos);
    f("Layer", r.Layer);
    f("DefaultAnim", r.DefaultAnim);
    f("WalkAnimName", r.WalkAnimName);
}

template <class F> void Describe(F& f, SpineData& r) {
    f("ResName", r.ResName);
    f("AnimationConfigs", r.AnimationConfigs);
    f("FilePath", r.FilePath);
    f("MapName", r.MapName);
    f("SpType", r.SpType);
    f("SpLevel", r.SpLevel);
    f("IsFound", r.IsFound);
    f("UID", r.UID);
    f("Pos", r.Pos);
    f("Scale", r.Scale);
    f("Rotation", r.Rotation);
    f("Layer", r.Layer);
    f("TargetData", r.TargetData);
    f("MovePoints", r.MovePoints);
    f("LookRight", r.LookRight);
}

} // namespace vistrel::maps
