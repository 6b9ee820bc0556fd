#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "modes/scenes/engine/SceneHost.h"
#include "modes/stories/DialogManager.h"
#include "modes/stories/StoryProgress.h"

namespace vistrel {
class ABAsset;
class BoosterCount;
class GuideBubble;
class OpenAnimation;
class Surroundings;
struct TipClause;
} // namespace vistrel

namespace vistrel::scenes {
class ClipScene;
class SceneArt;
} // namespace vistrel::scenes

namespace vistrel::stories {

class GameOverWindow;
class GiftWindow;

// A story being played. Loading and leaving are in DetectiveGameWindow.cpp; questions, hints and the end are in
// DetectiveGameWindow.Questions.cpp.
class DetectiveGameWindow : public Component, public scenes::SceneHost {
public:
    enum class Phase { Loading, Asking, Answered, Over };

    // Leaves the story that it had.
    void Show(Story newStory, bool restart = false);
    // Saves, and goes back to the list.
    void Hide();
    // Each of these two offers an interstitial first.
    void RestartGame();
    void ReturnMenu();

    void SkipCurQuestion();
    // As SkipLevelContextData names the ways to pay.
    void SkipCurLevel(int paidBy);

    const Story& GetStory() const { return story; }
    Phase GetPhase() const { return phase; }
    scenes::ClipScene& Scene() const { return *scene; }

    // For the tutorial
    DialogManager& Dialog() const { return *m_Dialog; }
    Node& GlassButton() const { return *m_GlassBtn; }
    scenes::ZuTrigger& GetCurTarget() const { return *questions.at(curIndex).goals.front(); }
    void SetFreeuseGlass() { freeUseGlass = true; }
    bool IsAskedFor(const scenes::ZuTrigger& goal) const;
    // On a wide screen all of the picture may be in view.
    bool CanScroll() const;
    // As far as the picture goes.
    void ScrollTo(float x);

    void Wake() override;
    void Update() override;
    void OnDisable() override;

    // Spares: nothing in the game calls these.

    // Whole seconds of play, as the preferences keep them: of the story, and at the end of a numbered part of it.
    int GetGameDuration() const;
    int GetPhaseDuration(int number) const;
    void SetPhaseDuration(int number) const;

private:
    // Loading and leaving
    void BindButtons();
    void Adapt();
    Routine Load(bool restart);
    bool Build(const Json& description, scenes::SceneArt art, const std::vector<int>& order, bool restart);
    void TearDown();
    void RefreshPropNum();
    NormalLevelInfo& Info() const;
    std::string DurationKey() const;
    // Empty when the story has none.
    std::string GetTextStr(std::string_view key) const;

    // The scene's host
    void ClipLoaded(scenes::ZuTrigger& clip) override;
    bool CanClickGoalItem(scenes::ZuTrigger& goal) override;
    void ClickGoalItemHandle(scenes::ZuTrigger& goal) override;
    void ContactMissed() override;
    void PlaySound(const std::string& name, bool loop) override;
    void ScriptOverran() override;
    void OperateSound(const std::string& name, scenes::AnimationOperationType operation) override;
    void SetImmovableItem(scenes::ZuTrigger& clip) override;

    // Questions
    void ShowQuestion();
    void RefreshProgress();
    void ClickWrongItem(scenes::ZuTrigger& goal);
    Answer AnswerTo(const Question& question) const;
    void CompleteQuestion(const Question& question);
    Routine ShowEnd(float delay);
    Routine EndLevel();
    void CheckUseGlass();
    void CheckToturial();

    scenes::ClipScene* scene = nullptr;
    Node* m_TopRt = nullptr;
    Node* m_BottomRt = nullptr;
    Node* m_AboveBanner = nullptr;
    Node* m_View = nullptr;
    Node* m_ImmovableRoot = nullptr;
    Node* m_Progress = nullptr;
    Node* m_Cover = nullptr;
    Node* m_SettingBtn = nullptr;
    Node* m_BackBtn = nullptr;
    Node* m_ReturnBtn = nullptr;
    Node* m_GlassBtn = nullptr;
    Node* m_EndDialog = nullptr;
    Label* m_EndDesText = nullptr;
    BoosterCount* m_GlassNum = nullptr;
    GuideBubble* m_WrongItemTip = nullptr;
    Surroundings* m_Surroundings = nullptr;
    DialogManager* m_Dialog = nullptr;
    OpenAnimation* m_LoadAnim = nullptr;
    GameOverWindow* m_GameOverWindow = nullptr;
    GiftWindow* m_GiftWindow = nullptr;

    Vec2 fitted; // the size of the view at the last Adapt()

    Story story;
    std::unique_ptr<Object> play; // owns what waits on behalf of this story
    RoutineHandle ending;
    std::shared_ptr<ABAsset> asset;
    std::shared_ptr<const TipClause> texts;
    std::vector<Question> questions; // in the order of asking
    int curIndex = 0;
    Phase phase = Phase::Loading;
    bool isPaused = false;
    bool freeUseGlass = false;
    int skipKind = 0;
    double playedSeconds = 0;
    int wrongGoalID = 0; // while its bubble shows
    Tween wrongTipTimer;
};

} // namespace vistrel::stories
