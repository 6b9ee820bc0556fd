#include "modes/scenes/goals/GoalSceneWindow.h"

#include "core/audio/AudioManager.h"
#include "core/base/Debuger.h"
#include "core/base/Lists.h"
#include "core/base/StringExtension.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Screen.h"
#include "modes/level/DecodeSequence.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "modes/scenes/goals/SceneProgress.h"
#include "shell/guides/EndGuide.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::scenes {
namespace {

constexpr int sceneLoadTip = 4;

// Of a scene, this much below and above the middle of the screen always shows between the bars.
constexpr float sceneBelow = 524;
constexpr float sceneAbove = 756;
constexpr float barHeight = 220;
constexpr float topHeight = 162;
// Beside a column all of it can be touched, so that it may show this much.
constexpr Vec2 sceneBesideColumn{1080, 1370};

bool HasGoal(const SceneLevel& level) {
    const auto isGoal = [](const ClipInfo& clip) { return clip.triggerInfo && clip.triggerInfo->goalItem; };
    return std::ranges::any_of(level.pages,
                               [&](const auto& page) { return std::ranges::any_of(page.clipInfos, isGoal); });
}

// Empty, with an error in the log, for a description that is broken or has no goal.
std::optional<SceneLevel> ReadPlayableLevel(const Json& description, const Dialect& dialect, std::string_view name) {
    try {
        SceneLevel level = ReadLevel(description, dialect);
        if (!HasGoal(level))
            throw FormatError("it has no goal");
        return level;
    } catch (const FormatError& error) {
        Debuger::LogError("The level ", name, " cannot be played: ", error.what());
        return {};
    }
}

} // namespace

GoalSceneWindow::GoalSceneWindow(const LevelMode& mode, const Dialect& dialect, ModeNumber starTable)
    : StarLevelWindow(mode, starTable, sceneLoadTip, LimitTimeAD::Magnifiers), dialect(dialect) {}

void GoalSceneWindow::InitWindowOnAwake() {
    StarLevelWindow::InitWindowOnAwake();
    scene = &Field("scene")->Add<ClipScene>(dialect, *this);
}

ZuTrigger* GoalSceneWindow::GetTriggerScriptByID(int id) const {
    return scene->GetTriggerScriptByID(id);
}

// Opening

void GoalSceneWindow::Initialize() {
    scene->GetNode().SetPosition({});
    StarLevelWindow::Initialize();
    const std::vector<NormalLevelConfig> levels = mode.levels();
    isFirstLevel = !IsFestival(*m_LevelData) && !levels.empty() &&
                   StringExtension::EqualsFirst(levels.front().assetName, AssetName());
}

void GoalSceneWindow::Adapt() {
    const Node& room = *Field("borders");
    const float half = Screen::I().CanvasSize().y / 2;
    const float formerScale = layersOriginScale;
    layersOriginScale =
        Screen::I().IsWide()
            ? std::min(room.Size().x / sceneBesideColumn.x, room.Size().y / sceneBesideColumn.y)
            : std::min({(half - frame->BannerHeight() - barHeight) / sceneBelow, 1.f, (half - topHeight) / sceneAbove});
    Node& layers = scene->GetNode();
    layers.SetPosition(layers.Position() * (layersOriginScale / formerScale));
    ScaleScene(layersOriginScale);
    scene->contentRect = room.WorldBounds();
}

void GoalSceneWindow::ScaleScene(float scale) {
    scene->GetNode().SetScale(scale);
}

void GoalSceneWindow::ExpectGuide(bool isDue) {
    hastutorial = isDue;
    if (isDue)
        GameCenterController::I().CanPopWindowTwo.Hold(play.get());
}

void GoalSceneWindow::Deliver(const std::vector<SpritePtr>& sprites, std::shared_ptr<const Json> description) {
    loader.Deliver([=, this] {
        return description && !sprites.empty() && Build(*description, SceneArt(sprites, loader.LoadedBundle()));
    });
}

bool GoalSceneWindow::Build(const Json& description, SceneArt art) {
    // All of it is read before anything is made or forgotten, so a broken level leaves the saves alone.
    const std::optional<SceneLevel> level = ReadPlayableLevel(description, dialect, AssetName());
    if (!level || !ReadExtras(description, art))
        return false;
    const std::string path = Progress().ScenePath();
    if (std::exchange(m_LevelData->restart, false)) {
        if (!path.empty())
            SaveStore::I().Erase(path);
        Progress().Restart();
    }
    AudioManager::I().LoadMusicFile(art.bundle);
    FitScene(*level);
    Adapt();
    scene->BuildFromSave(*level, std::move(art), path);
    scene->ShowSurroundings(*surroundings);
    SceneBuilt(*level);
    return true;
}

Routine GoalSceneWindow::EnterAnimation() {
    co_await ZoomIn();
    SetPhase(Phase::Playing);
    Entered();
    GameCenterController::I().CanPopWindowTwo.Release(play.get());
}

Tween GoalSceneWindow::ZoomIn() {
    // The window may be resized meanwhile.
    const auto step = [this](float left) { ScaleScene(Lerp(layersOriginScale, enterZoom, left)); };
    step(1);
    return tween::Value(play.get(), 1, 0, enterSeconds, step);
}

void GoalSceneWindow::ShowGuide(int index) {
    GameCenterController::I().GetTutorialWindow().ShowWindow({.index = index});
}

// Playing

void GoalSceneWindow::ShowPassedTipWhenDue() {
    if (ShownCount() >= starRule.GetClipCountByStar(1) && Progress().TakePass() && IsInGame() &&
        Progress().FoundCount() < starRule.maxClipCount)
        ShowPassedTip();
}

void GoalSceneWindow::GoOnOrSkip(Action pass) {
    if (!Progress().Info().passLevel)
        return ShowSkipLevelWindow(std::move(pass));
    // With the last star still on its way, the outcome is about to open by itself.
    if (Progress().FoundCount() < starRule.maxClipCount || ShownCount() == starRule.maxClipCount)
        ShowCompleteWindow(true);
}

void GoalSceneWindow::PlaySound(const std::string& name, bool loop) {
    if (loop)
        AddOnce(loopSoundList, ToLower(name));
    AudioManager::I().PlaySound(name, loop);
}

void GoalSceneWindow::OperateSound(const std::string& name, AnimationOperationType operation) {
    if (name != "music")
        return SceneHost::OperateSound(name, operation);
    if (operation != AnimationOperationType::Pause)
        ResumeMusic();
    else if (!std::exchange(pausesMusic, true))
        AudioManager::I().StopMusic();
}

void GoalSceneWindow::ResumeMusic() {
    if (std::exchange(pausesMusic, false))
        AudioManager::I().StartMusic();
}

// Leaving

// When the game is quit, the window goes without being hidden.
void GoalSceneWindow::OnDisable() {
    if (scene)
        scene->SaveAndClear();
    StarLevelWindow::OnDisable();
}

void GoalSceneWindow::EndPlay() {
    scene->SaveAndClear();
    if (play) {
        AudioManager::I().StopLoopSound(std::exchange(loopSoundList, {}));
        AudioManager::I().StopAllSound();
        ResumeMusic();
        EndGuide();
    }
    StarLevelWindow::EndPlay();
}

} // namespace vistrel::scenes
