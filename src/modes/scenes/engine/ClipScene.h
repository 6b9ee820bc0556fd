#pragma once

#include "engine/draw/Sprite.h"
#include "modes/scenes/engine/SceneHost.h"
#include "modes/scenes/engine/ScriptBudget.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Dialect.h"
#include "modes/scenes/format/SavedScene.h"
#include "modes/scenes/format/TheScrollInfo.h"

#include <unordered_map>

namespace vistrel {
class Bundle;
class ScrollView;
class Surroundings;
} // namespace vistrel

namespace vistrel::scenes {

class DecodePage;
struct ClipInfo;
struct RoomMessage;
struct SceneLevel;
struct ScenePage;

// The pictures and skeletons of a level.
class SceneArt {
public:
    SceneArt() = default;
    explicit SceneArt(std::span<const SpritePtr> list, std::shared_ptr<const Bundle> bundle = {});

    // The first of that name; null when there is none.
    SpritePtr FindSprite(const std::string& name) const;

    std::shared_ptr<const Bundle> bundle;

private:
    std::unordered_map<std::string, SpritePtr> sprites;
};

// A level being played: it builds pages and clips under its node, which it has to itself, and finds clips by their ids.
// A scene can scroll when the same node has a ScrollView that moves itself. The host outlives it, or clears it.
// Its body is in ClipScene.cpp, ClipScene.Saving.cpp and ClipScene.Stage.cpp.
class ClipScene : public Component {
public:
    ClipScene(const Dialect& dialect, SceneHost& host) : dialect(dialect), host(host) {}

    const Dialect dialect;
    SceneHost& host;
    ScriptBudget budget;
    bool mayAskForVideo = true; // once, and once more after each touch
    // The part of the world in which the player sees the scene.
    Rect contentRect;

    // In place of what it had. Create events run, and automatic animations start, as their clips are made.
    void Build(const SceneLevel& level, SceneArt newArt, const DecodePagesData& saved = {});
    void Clear();

    const SceneArt& Art() const { return art; }
    // In the order of the level's description.
    const std::vector<DecodePage*>& Pages() const { return decodePages; }
    const std::vector<ZuTrigger*>& Triggers() const { return triggers; }
    // The first with that id, hidden or not. Null when there is none, as for any id below 1.
    ZuTrigger* GetTriggerScriptByID(int id) const;
    // The front-most clip that takes a tap there.
    static ZuTrigger* UiHitted(Vec2 screenPixel);
    int CountCornersVisibleFrom(const Node& node) const;
    // The way, in the scene's units, that brings the node to the scene's origin.
    Vec2 ScrollRectSnapTo(const Node& node) const { return -GetNode().ToLocal(node.WorldPosition()); }
    // From now on this scene's clips hear of the volume keys and of the videos that they have asked for.
    void ListenToHost();
    // Tell the clips of a volume key ("++" or "--"), of a video watched on a clip's behalf, and of the reset button.
    void NativeKeyDown(const std::string& key) const;
    void IncentiveVideoCall(int triggerId) const;
    void Reset() const;

    // Saving

    // Whether nothing hangs on a finger, and nothing that a script has started is still to end. A save knows nothing of
    // what is under way.
    bool IsAtRest() const;
    // Brings all that to its end at once, with what follows from it.
    void FinishPending();
    DecodePagesData Capture() const;
    // Builds the level as its save file has it, and remembers the file. Without a path nothing is saved.
    void BuildFromSave(const SceneLevel& level, SceneArt newArt, std::string path);
    // For a find: saves once the scripts of this frame have run, and again when the scene has come to rest.
    void SaveSoon() { saveDue = saveWhenAtRest = true; }
    // For leaving: lets go of what is held, finishes what is under way, saves and clears. Without a scene it leaves the
    // file alone.
    void SaveAndClear();

    // The stage

    // Beside the main picture of each page.
    void ShowSurroundings(Surroundings& surroundings) const;
    void ChangeRoom(const RoomMessage& message);
    void ActiveScroll(bool on);
    void FocusWithTrigger(const ZuTrigger& clip, float seconds, Ease ease);
    // Scrolls while the dragged clip reaches over an edge of the content rectangle, or the finger is at the screen's
    // foot.
    void MoveSceneCanvas(const ZuTrigger& dragged);
    // Lifts the clip above a mask that keeps taps from all others.
    void Tutorial(ZuTrigger& clip);
    void RecoverTutorialTrigger();
    // So many times, beside what vibrates already.
    void Vibrate(int count);

    void Update() override;
    void LateUpdate() override;

    // Spares: nothing in the game calls these.
    bool IsVisibleFrom(const Node& node) const { return CountCornersVisibleFrom(node) > 0; }
    bool IsFullyVisibleFrom(const Node& node) const { return CountCornersVisibleFrom(node) == 4; }

private:
    struct TutorialInfo {
        Node* clip;
        Node* parent;
        int sibling;
    };

    void SetUpScrolling(const SceneLevel& level, const DecodePagesData& saved);
    void BuildPage(const ScenePage& record, const DecodePagesData& saved);
    Node* ParentOf(const ClipInfo& record, const DecodePage& page) const;
    void BuildClip(const ClipInfo& record, Node& parent, const DecodeClipData* saved);
    void ForListeners(const std::function<void(ZuTrigger&)>& call) const;
    void Save() const;

    SceneArt art;
    std::vector<DecodePage*> decodePages;
    std::vector<ZuTrigger*> triggers;
    std::unordered_map<int, ZuTrigger*> triggersByID;
    bool multiPage = false;
    bool isListening = false;

    ScrollView* scroll = nullptr;
    std::optional<TheScrollInfo> scrollInfo;
    Tween scrollTween;
    Node* tutorialMask = nullptr;
    std::vector<TutorialInfo> lifted;

    std::string savePath;
    bool saveDue = false;
    bool saveWhenAtRest = false;
    std::vector<RoutineHandle> vibrations;
    bool hasReportedOverrun = false;
};

// Calls every clip below the node that is active at the start.
void ForActiveClips(const Node& root, const std::function<void(ZuTrigger&)>& call);

} // namespace vistrel::scenes
