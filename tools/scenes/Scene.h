#pragma once

#include "base/Sentences.h"
#include "base/Zip.h"
#include "engine/data/Json.h"
#include "modes/scenes/format/Kinds.h"
#include "picture/Svg.h"

#include <deque>
#include <map>
#include <memory>

namespace vistrel::tools {

// A clip of a scene. Places are those of the drawing, where a unit is a pixel and y grows downward.
struct SceneClip {
    enum class Kind {
        Named,   // an element that the script names, or that moves by itself
        Scenery, // what has to stay in front of a named clip
        Frame,   // only ever shown in place of another clip's picture
        Helper,  // unseen: a counter, a timer or a piece of logic
    };

    Kind kind = Kind::Helper;
    std::string name;
    int id = 0;
    int room = 0;
    SceneClip* parent = nullptr;
    std::vector<SceneClip*> children;
    const XmlNode* element = nullptr;

    Image picture; // without its children
    Image whole;   // with them
    Box box;       // it only ever grows evenly, since children are placed from its middle
    Point pivot;
    Box reach; // wherever it may be seen
    std::vector<SceneClip*> frames;

    bool hidden = false;
    bool hiddenInTheEnd = false;
    bool takesTaps = false;
    bool isNewToScript = false; // named only below "added"
    bool isAddition = false;    // a clip only since then
    double angle = 0;           // clockwise
    double scale = 1;
    double opacity = 1;
    Json::Array animations;
    std::vector<int> endlessAnimations;                               // those that the drawing asks for
    std::map<std::string, std::pair<int, double>> skeletonAnimations; // by name: the id and the seconds

    bool isGoal = false;
    std::string pairName; // in the fix game, the name that the two clips of a repair share
    SceneClip* icon = nullptr;
    Json trigger = Json::Object(); // keys that replace the usual ones
    bool builtLast = false;
};

struct SceneRoom {
    // Scenery as it is drawn, or a clip.
    struct Layer {
        Image scenery;
        SceneClip* clip = nullptr;
    };

    std::string name;
    std::vector<Layer> layers;
    bool isEverywhere = false; // what is drawn outside all rooms, and stays in front of each
};

// What differs between the games that play scenes.
struct SceneDialect {
    // What is always on screen, from the middle of the screen, y downward. Goals must lie inside it.
    Box alwaysSeen;
    scenes::AnimType skeletonType = scenes::AnimType::Armature;
    bool needsHints = true;
    bool enlargesDragged = false; // until a script puts it down
    // Nameless clips get the last numbers, so that more can be set in motion in a published scene.
    bool numbersNamelessLast = false;
    // The first words of the sentences that the game's own builder reads: see Scene::foreign.
    std::vector<std::string> ownWords;
};

// A drawing with its script, on its way into a bundle.
struct Scene {
    SceneDialect dialect;
    std::filesystem::path contentFolder;
    std::filesystem::path soundFolder; // of the level's own sounds
    std::shared_ptr<const Svg> drawing;
    Box bounds; // its middle is the middle of the screen
    std::vector<SceneRoom> rooms;
    std::deque<SceneClip> clips;
    SceneClip* it = nullptr;       // the clip whose rule is being read
    std::vector<SceneClip*> goals; // in the order of the bar
    Json scrollInfo;
    std::map<std::string, Json> texts; // by the name of the language
    std::vector<ZipEntry> files;       // skeletons
    Json solution;
    std::vector<Sentence> foreign;

    SceneClip* Find(const std::string& name);
    // Reads the name of a clip or a counter.
    SceneClip& Clip(Words& words);
    // Reads one or more, with commas between them.
    std::vector<SceneClip*> Clips(Words& words);
    int Room(Words& words) const;

    // A point of the drawing as a position of that clip: from the middle of its parent, y upward.
    Point PositionOf(const SceneClip& clip, Point point) const;
    // The same for a path, which counts from the parent's pivot.
    Json WayPoints(const SceneClip& clip, const std::vector<Point>& places) const;
};

} // namespace vistrel::tools
