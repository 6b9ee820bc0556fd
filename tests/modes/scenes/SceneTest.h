/*
 * Builds a small scene from clips described in code, plays it with fed finger input and records
 * what the scene asks of its host. A test fills the sprites if it needs any, calls Build, acts
 * through Down, MoveTo and Up or their combinations, and then looks at a clip through Get or at
 * the calls it heard. Build writes the level out and reads it back, so the format is exercised
 * along with the scene. The gestures run frames themselves, so the scene has had a turn to react
 * when they return.
 */
#pragma once

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "support/GameTest.h"

namespace vistrel::scenes {

// Puts an empty scene on a canvas of its own, in place of the one before.
inline void ReplaceScene(Ref<ClipScene>& scene, const Dialect& dialect, SceneHost& host) {
    // The scene sits on "layers", whose parent is the canvas, so this takes down the canvas with
    // all that is on it. On the first call there is no scene yet.
    if (scene)
        scene->GetNode().Parent()->DestroyNow();
    Node& layers = Canvas::Create().GetNode().AddChild("layers");
    ScrollView& scroll = layers.Add<ScrollView>();
    scroll.movesItself = scroll.horizontal = true;
    scene = layers.Add<ClipScene>(dialect, host);
    scene->contentRect = layers.Parent()->WorldBounds();
}

// A scene on a bare canvas of 1080 x 1920 pixels, with the test as its host. Points are pixels from the middle.
class ClipSceneTest : public GameTest, public SceneHost {
protected:
    using Clips = std::vector<ClipInfo>;

    // A square of 200 that takes taps.
    static ClipInfo Clip(int id, std::vector<Clause> clauses = {}, Vec2 position = {}) {
        return {.objName = Concat("clip", id),
                .size = {200, 200},
                .position = position,
                .triggerInfo = TriggerInfo{.id = id, .clauses = std::move(clauses)}};
    }
    static ClipInfo Hidden(ClipInfo clip) {
        clip.enable = false;
        return clip;
    }
    // The clip must have its trigger info, as one from Clip does.
    static ClipInfo Looping(ClipInfo clip) {
        clip.triggerInfo->loopLogic = true;
        return clip;
    }
    static Clause On(ActionType kind, Results results = {}, std::vector<ConditionTrigger> conditions = {}) {
        return {.events = {{.actionType = kind, .conditions = std::move(conditions), .results = std::move(results)}}};
    }
    // Adds 1 to a clip's state; to its own without an id.
    static TriggerResult Count(int id = 0) { return {result::ChangeState{id, OperationType::Add, 1}}; }
    // One branch with one comparison. Its results are its own, apart from those of the event that
    // holds the condition.
    static ConditionTrigger StateIs(int id, int value, Results results = {}) {
        return {condition::StateCheck{{{{{id, CompareType::Equals, value}}, std::move(results)}}}};
    }
    static SceneLevel OnePage(Clips clips) { return {.pages = {{.mainSize = {1080, 1920}, .clipInfos = clips}}}; }

    // By way of its file.
    void Build(const SceneLevel& level, const DecodePagesData& saved = {}, const Dialect& dialect = dialects::decode) {
        // This destroys the scene before, so a reference from Get holds only until the next Build.
        ReplaceScene(scene, dialect, *this);
        scene->Build(ReadLevel(WriteLevel(level, dialect), dialect), SceneArt(sprites), saved);
    }
    void Build(Clips clips) { Build(OnePage(std::move(clips))); }

    ZuTrigger& Get(int id) const { return *Ref(scene->GetTriggerScriptByID(id)); }

    // On the canvas of 1080 x 1920, the point 0, 0 becomes the pixel 540, 960.
    static Vec2 Pixel(Vec2 point) { return point + Screen::I().pixelSize / 2; }
    void Down(Vec2 point, int finger = 0) {
        Input::I().FeedPress(finger, Pixel(point));
        Frames();
    }
    // It rests there long enough for a sample of rubbing.
    void MoveTo(Vec2 point, int finger = 0) {
        Input::I().FeedMove(finger, Pixel(point));
        Frames(2);
    }
    void Up(Vec2 point, int finger = 0) {
        Input::I().FeedRelease(finger, Pixel(point));
        Frames(2);
    }
    void Stroke(std::vector<Vec2> points) {
        // Needs at least one point. The first is both pressed and moved to, so the finger rests
        // there as it does at the others.
        Down(points.front());
        for (const Vec2 point : points)
            MoveTo(point);
        Up(points.back());
    }
    void Click(Vec2 point = {}) {
        Down(point);
        Up(point);
    }

    void ClickGoalItemHandle(ZuTrigger& goal) override { heard.push_back(Concat("found ", goal.Id())); }
    void FixgameGoalItemFound(ZuTrigger& goal) override { heard.push_back(Concat("completed ", goal.Id())); }
    void ShowingItemForbid(int id) override { heard.push_back(Concat("forbid ", id)); }
    void ShowingItemFree() override { heard.push_back("free"); }
    // Just the id 2 counts as unlocked, so a test can get either answer by its choice of id.
    bool GoalItemTipsUnlock(int id) const override { return id == 2; }
    void PlaySound(const std::string& name, bool loop) override { heard.push_back((loop ? "loop " : "play ") + name); }
    void OperateSound(const std::string& name, AnimationOperationType) override { heard.push_back("hush " + name); }
    void Blink(Vec3 seconds) override { heard.push_back(Concat("blink ", seconds.z)); }
    void InvokeAction(const result::InvokeAction& call) override {
        heard.push_back(Concat("hook ", call.actionTriggerId));
    }

    Ref<ClipScene> scene;
    std::vector<SpritePtr> sprites;
    // In the order of the calls. Build does not empty it, so it runs on from one scene to the next
    // within a test.
    std::vector<std::string> heard;
};

inline bool IsNear(Vec2 a, Vec2 b) {
    return (a - b).Length() < 0.1f;
}

} // namespace vistrel::scenes
