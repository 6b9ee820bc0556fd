#pragma once

#include "modes/maps/cats/BWMapSave.h"

#include "engine/scene/Node.h"

namespace vistrel::maps {

// One cat.
struct BWTar {
    std::string ID;
    Node* TarObj = nullptr;  // its outline, which takes the tap
    Node* ShowObj = nullptr; // its coloured picture
    Ref<Node> Hint;
    bool isFound = false;
    bool IsShowHint = false; // a magnifier has pointed at it during this visit

    void SetFound(bool found);
    void SetSeen(bool seen) const;
};

// The cats and clouds in the scene of a black-and-white map.
class BWMap : public Component {
public:
    // Pairs the layers. Cats that lack one, or an entry in the save, are taken away.
    void LoadMap(const MapConfig& config, BWMapJson& saved);
    // The topmost that is still to be found there, or null.
    BWTar* TarAt(Vec2 world);
    // The preference that says that a magnifier has pointed at a cat, and brought it out if it was hidden.
    static std::string RevealedKey(const std::string& mapid, const BWTar& tar) { return mapid + "_" + tar.ID; }

    // Its length does not change after LoadMap.
    std::vector<BWTar> Dic_Tars;
};

// Drifts across the map, and comes back on the other side.
class BWCloudMove : public Component {
public:
    explicit BWCloudMove(bool toLeft);

    void Update() override;

private:
    float speed;
};

// Spares: nothing in the game uses these.

// A mark that the scene of a map may carry.
class BWMapData : public Component {};

// The maps and their folders as an authoring tool keeps them. The game reads AllMapConfig instead.
struct BWAllMapConfig_SP {
    std::vector<MapConfig> AllMaps;
    std::string Path = "Assets/BWConfig/Common/Config_SP/";
    std::string ResPath = "Assets/BWConfig/Res/sp/LocalLevels/{0}/Sprite/"; // by the map's id
};

} // namespace vistrel::maps
