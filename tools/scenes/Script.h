#pragma once

#include "languages/Translations.h"
#include "scenes/Results.h"

#include <span>

namespace vistrel::tools {

// Turns the sentences of a scene (see content/levels/decode/README.md) into the triggers of its clips.
//
// A trigger knows neither "if" nor "wait" among its results, so both are made of unseen helper clips. A helper that is
// shown and hidden by one result runs its Show event in between, with conditions: that is a call. A helper that is
// shown, waits, and hides itself is a pause, and it is saved with the scene like any clip.
class SceneScript {
public:
    SceneScript(Scene& scene, const Translations& translations) : scene(scene), translations(translations) {}

    void Read(std::span<const Sentence> sentences);

    // The text below a goal or a "text".
    static LevelText ReadText(const std::string& name, const Sentence& sentence, const std::string& keyHead);

private:
    // All of it must hold.
    struct Condition {
        Json::Array values;
        Json::Array others;
        Json::Array ofTheEvent; // these measure the trigger that tests them, so no helper can

        bool IsEmpty() const { return values.empty() && others.empty(); }
        Json::Array Records() const;
    };
    struct Branch {
        Condition condition;
        Results results;
    };
    struct Rule {
        Sentence source;
        Json event;
        Branch branch;
        Json underFinger; // see Cause
        int step = -1;    // -1: in every step
    };
    // All that a clip answers to.
    struct Behaviour {
        std::vector<Rule> rules;
        int steps = 0;                                  // its "first" and "then" rules
        std::map<scenes::ActionType, Results> always;   // by the kind of event, before any rule
        std::map<scenes::ActionType, Results> unheeded; // when no rule applies
        std::map<scenes::ActionType, Results> atLast;   // after all else
        Json carrying;                                  // how it is picked up
        bool staysWhereDropped = false;
        bool failureMovesOn = false;
        SceneClip* changeFlag = nullptr; // 1 while it is not shown or hidden as at the start
        SceneClip* foundFlag = nullptr;
        SceneClip* fingertip = nullptr;    // where the finger is while the clip is dragged
        std::ptrdiff_t additions = 0;      // rules from below "added", which go first
        std::optional<size_t> writtenSize; // when the trigger was written last

        // It grows with whatever the clip has to answer.
        size_t Size() const;
    };
    // What sets a rule off.
    struct Cause {
        SceneClip* subject = nullptr;
        std::vector<SceneClip*> alike; // the rule is for these as well
        Json event;
        Condition condition;
        int times = 1;
        SceneClip* wornAway = nullptr; // fades with each of those times
        bool happensOnce = false;
        Json underFinger; // for a drop: the test of the finger's place that may stand in for the first of `others`
    };
    struct Context {
        int room = 0;
        int depth = 0; // of routines within routines
    };

    // Script.cpp
    bool Declare(const Sentence& sentence);
    void DeclareGoal(Words& words);
    void DeclareTexts(const std::string& name, const Sentence& sentence);
    void DeclareScroll(Words& words);
    void SetNumber(SceneClip& clip, Words& words);
    void GiveNumbers();
    void ReadRule(const Sentence& sentence);
    void AddRule(const Sentence& sentence, const Cause& cause, bool isFirst, bool isStep);
    Results Counted(const Cause& cause, Results results);
    void WriteTrigger(SceneClip& clip);
    Json::Array WriteEvents(SceneClip& clip, int step);
    Json WriteEvent(SceneClip& clip, int step, Json event, const std::vector<const Rule*>& rules);

    // Script.Logic.cpp
    SceneClip& AddHelper(const std::string& purpose, bool hidden = true, int room = 0);
    Json Call(const Branch& branch);
    Results Choose(std::vector<Branch> branches);
    void JoinContacts(std::vector<Branch>& branches);
    Json Later(double seconds, Results results);
    Results GoToStep(const SceneClip& clip, int step);
    Condition ReadCondition(Words& words);
    void ReadTest(Words& words, Condition& condition);
    Json ReadPlacementTest(Words& words, SceneClip& clip);
    Json Contact(SceneClip& clip, const std::vector<SceneClip*>& others);
    SceneClip& ChangeFlag(SceneClip& clip);
    SceneClip& FoundFlag(SceneClip& clip);

    // Script.Events.cpp
    Cause ReadCause(Words& words);
    Cause ReadDrag(Words& words);
    Cause ReadRub(Words& words);
    Json ReadCarrying(Words& words, SceneClip& clip);
    void MakeDraggable(SceneClip& clip);
    SceneClip& Fingertip(SceneClip& dragged);
    Json ReadFollowing(Words& words);

    // Script.Results.cpp
    Results ReadBlock(std::span<const Sentence> block, const Context& context);
    Results ReadAction(Words& words, const Context& context);
    std::optional<Results> ReadShowing(Words& words);
    Json ReadSound(Words& words, scenes::AnimationOperationType playback, bool loops);
    Json ReadRoomChange(Words& words, int from);
    Json ReadHookCall(Words& words);

    // Script.Motions.cpp
    std::optional<Results> ReadMotion(Words& words);
    std::optional<Results> ReadPlayback(Words& words);
    Results ReadMove(Words& words, SceneClip& clip);
    Results ReadFrames(Words& words, SceneClip& clip);
    Results ReadSkeletonPlay(Words& words);
    Results Paint(SceneClip& clip, const std::string& colour, const Json& timing = {});
    Results FadeIn(SceneClip& clip, double seconds);
    Results FadeOut(SceneClip& clip, double seconds);
    Results Pop(SceneClip& clip);
    Json Bounce(SceneClip& clip);
    Json GoHome(SceneClip& clip, scenes::AnimationOperationType playback = script::Play);

    // Script.Solution.cpp
    void ReadSolution(const Sentence& sentence);
    Json ReadGesture(Words& words);

    Scene& scene;
    const Translations& translations;
    std::map<const SceneClip*, Behaviour> behaviours;
    std::map<std::string, std::vector<Sentence>> routines;
    std::map<std::string, Results> motions;
    std::vector<SceneClip*> pauses;
    int lastHelperID = 2000;
    bool isAddition = false; // the rules that are being read stand below "added"
};

} // namespace vistrel::tools
