#pragma once

#include "core/base/BigNum.h"
#include "core/config/MuseumSaveRecords.h"
#include "engine/motion/Routine.h"

namespace vistrel {

// The one document that the cloud keeps of a player's progress, and the two directions in which it is merged.
namespace cloud {

struct LevelSaveInfo {
    std::string levelName;
    bool unlockLevel = false;
    bool passLevel = false;
    int starCount = 0;
    bool packageAcquired = false;
    std::vector<std::string> unlockTips;
};
template <class F> void Describe(F& f, LevelSaveInfo& r) {
    f("levelName", r.levelName);
    f("unlockLevel", r.unlockLevel);
    f("passLevel", r.passLevel);
    f("starCount", r.starCount);
    f("packageAcquired", r.packageAcquired);
    f("unlockTips", r.unlockTips);
}

template <class T> using Lists = InsertionMap<std::string, std::vector<T>>;

struct PropsInfo {
    InsertionMap<int, int> normalProps;
    InsertionMap<int, BigNum> bigNumProps;
    InsertionMap<int, int> pets; // the kind of pet in each slot
    Lists<int> intDic;
    Lists<std::string> stringDic;
    Lists<double> doubleDic;
};
template <class F> void Describe(F& f, PropsInfo& r) {
    f("normalProps", r.normalProps);
    f("bigNumProps", r.bigNumProps);
    f("pets", r.pets);
    f("intDic", r.intDic);
    f("stringDic", r.stringDic);
    f("doubleDic", r.doubleDic);
}

struct MuseumInfo {
    InsertionMap<std::string, std::string> keyToJsonDic; // each value is a JSON text
    Lists<int> intDic;
    Lists<std::string> stringDic;
    Lists<double> doubleDic;
};
template <class F> void Describe(F& f, MuseumInfo& r) {
    f("keyToJsonDic", r.keyToJsonDic);
    f("intDic", r.intDic);
    f("stringDic", r.stringDic);
    f("doubleDic", r.doubleDic);
}

struct TableSaveData {
    int id = 0;
    int stage = 0;
    int level = 0;
    bool unlock = false;

    // Keeps the further of the two in each respect.
    void Merge(const TableInfo& info);
};
template <class F> void Describe(F& f, TableSaveData& r) {
    f("id", r.id);
    f("stage", r.stage);
    f("level", r.level);
    f("unlock", r.unlock);
}

struct FloorSaveData {
    int id = 0;
    bool unlock = false;
    std::vector<TableSaveData> frameInfos;
    std::vector<TableSaveData> tableInfos;
};
template <class F> void Describe(F& f, FloorSaveData& r) {
    f("id", r.id);
    f("unlock", r.unlock);
    f("frameInfos", r.frameInfos);
    f("tableInfos", r.tableInfos);
}

struct SaveFile {
    // With every section, each empty.
    SaveFile();

    Lists<LevelSaveInfo> levelSaveInfos;
    PropsInfo propsInfo;
    MuseumInfo museumInfo;
    Lists<int> intDic;
    Lists<std::string> stringDic;
    Lists<double> doubleDic;
};
template <class F> void Describe(F& f, SaveFile& r) {
    f("levelSaveInfos", r.levelSaveInfos);
    f("propsInfo", r.propsInfo);
    f("museumInfo", r.museumInfo);
    f("intDic", r.intDic);
    f("stringDic", r.stringDic);
    f("doubleDic", r.doubleDic);
}

// None, with the reason, unless the whole text is a save file.
std::optional<SaveFile> ParseSaveFile(std::string_view text, std::string& error);

// Writes the local progress over the cloud's, a section in each frame, and hands over what is to be uploaded. The modes
// that the cloud has unlocked open here too.
Routine UpLoadFile(SaveFile onlineSave, std::function<void(SaveFile)> upLoad);
// Merges the cloud's progress into the local saves, all within one frame: they reach the disk together or not at all.
void DownLoadSaveFile(SaveFile onlineSave);

enum class Direction { CloudIntoLocal = 1, LocalIntoCloud = 2 };
void ChangeTableDataList(std::vector<TableInfo>& localInfo, std::vector<TableSaveData>& saveInfo, Direction type);

// Spares: nothing in the game calls these.

// Afterwards both sides hold the further of the two.
void MergeTableDataList(std::vector<TableInfo>& localInfo, std::vector<TableSaveData>& saveInfo);

} // namespace cloud

} // namespace vistrel
