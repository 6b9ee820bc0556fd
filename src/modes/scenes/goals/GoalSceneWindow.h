#pragma once

#include "modes/level/StarLevelWindow.h"
#include "modes/scenes/engine/SceneHost.h"

namespace vistrel::scenes {

class ClipScene;
class SceneArt;
class SceneProgress;
struct Dialect;
struct SceneLevel;

// A level that is a clip scene, played for its goals: decode, the repairs and the classic big maps. The steps below run
// in their order. A mode fills in how its scene fits the screen, what a find does, and what a hint is.
class GoalSceneWindow : public StarLevelWindow, public SceneHost {
public:
    ClipScene& Scene() const { return *scene; }
    const std::string& AssetName() const { return m_LevelData->assetName; }
    // Null when there is none.
    ZuTrigger* GetTriggerScriptByID(int id) const;

    void OnDisable() override;

protected:
    GoalSceneWindow(const LevelMode& mode, const Dialect& dialect, ModeNumber starTable = {});

    // Adds the scene to the template's field "scene".
    void InitWindowOnAwake() override;
    void Initialize() override;
    // The part of the scene that every screen must show fits between the bars, or fills the room beside a column. Sets
    // the scene's contentRect.
    void Adapt() override;
    virtual void ScaleScene(float scale);

    // For RequestLevel, with the play's owner in place: no window opens by itself until a guide that is due has begun.
    void ExpectGuide(bool isDue);
    // For RequestLevel's callback, with what has been read of the bundle.
    void Deliver(const std::vector<SpritePtr>& sprites, std::shared_ptr<const Json> description);
    virtual SceneProgress& Progress() = 0;
    // Reads what else the mode keeps in a level's description. False, with an error in the log, when it is broken.
    virtual bool ReadExtras(const Json& /*description*/, const SceneArt& /*art*/) { return true; }
    // For what depends on the scene's extent. Adapt follows, and then the clips are made.
    virtual void FitScene(const SceneLevel& /*level*/) {}
    // Sets the star rule, and calls BeginProgress.
    virtual void SceneBuilt(const SceneLevel& level) = 0;

    Routine EnterAnimation() override;
    // From twice its size to its own. It ends with the play.
    virtual Tween ZoomIn();
    // The level is in play. Its guide starts here.
    virtual void Entered() = 0;
    static void ShowGuide(int index);

    // The tip of the find that has passed the level, once its star has landed.
    void ShowPassedTipWhenDue();
    // For the button Next: the outcome, or the offer to pass the level. `pass` is that of ShowSkipLevelWindow.
    void GoOnOrSkip(Action pass);
    void PlaySound(const std::string& name, bool loop) override;
    // The name "music" is that of the game's own music, which pauses while a scene plays a tune.
    void OperateSound(const std::string& name, AnimationOperationType operation) override;
    void ScriptOverran() override { loader.DeleteSavedCopy(); }
    void EndPlay() override;

    ClipScene* scene = nullptr;
    float layersOriginScale = 1;

private:
    bool Build(const Json& description, SceneArt art);
    void ResumeMusic();

    const Dialect& dialect;
    std::vector<std::string> loopSoundList;
    bool pausesMusic = false;
};

} // namespace vistrel::scenes
