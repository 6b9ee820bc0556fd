// The hooks of the levels that have one.

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/hooks/DecodeLevelBase.h"

namespace vistrel::scenes {
namespace {

// A speech bubble that shows one of the level's two texts "dialog_1" and "dialog_2".
class BubbleLevel : public DecodeLevelBase {
public:
    using DecodeLevelBase::DecodeLevelBase;

    ~BubbleLevel() override {
        if (dialog)
            dialog->Destroy();
    }

    void Init() override {
        DecodeLevelBase::Init();
        if (dialog || !stage.window)
            return;
        dialog = Templates::I().Instantiate("UIPrefab/LvPrefab/OldFilmDialog", *stage.window);
        dialog->SetActive(false);
    }

protected:
    // Any value but 0 and 1 keeps the last text.
    void RepaireDialog(int value) {
        if (!dialog)
            return;
        dialog->SetActive(true);
        Label& diaText = *dialog->Child<Label>("dialogbg/dialogText");
        if (value == 0 || value == 1)
            diaText.SetText(stage.getTipsStrByTag(value == 0 ? "dialog_1" : "dialog_2"));
        dialog->Child("dialogbg")->SetHeight(diaText.PreferredHeight() + diaHeightOff);

        CanvasGroup& group = dialog->GetOrAdd<CanvasGroup>();
        tween::KillAll(*dialog);
        group.alpha = 0;
        tween::Fade(group, 1, fadeDur).SetEase(Ease::Linear);
    }

    Ref<Node> dialog;

private:
    static constexpr float diaHeightOff = 200;
    static constexpr float fadeDur = 0.5f;

    void OnAction(int, const std::vector<std::string>& value) override {
        if (value[0] == "OLDFILM_1")
            RepaireDialog(0);
        else if (value[0] == "OLDFILM_2")
            RepaireDialog(1);
        else if (value[0] == "CLOSE" && dialog)
            dialog->SetActive(false);
    }
};

// The bubble comes back with a saved scene whose film is running.
class Level_32 : public BubbleLevel {
public:
    using BubbleLevel::BubbleLevel;

    void Init() override {
        BubbleLevel::Init();
        if (ZuTrigger* snail = Clip(woniuStateTriggerId); snail && snail->stateValue == interrupted)
            snail->stateValue = 1;
        if (const ZuTrigger* film = Clip(oldFilmId); film && film->IsRunning())
            RepaireDialog(film->stateValue);
    }

private:
    static constexpr int oldFilmId = 1005;
    static constexpr int woniuStateTriggerId = 216;
    static constexpr int interrupted = -10;
};

// The bubble stays behind the eyelids.
class Level_45 : public BubbleLevel {
public:
    using BubbleLevel::BubbleLevel;

    void Init() override {
        BubbleLevel::Init();
        if (dialog && stage.blinkImg)
            dialog->SetSiblingIndex(stage.blinkImg->SiblingIndex());
    }
};

// A slider: the finger's place between two clips sets a third clip's state, from 0 to 4.
class Level_36 : public DecodeLevelBase {
public:
    using DecodeLevelBase::DecodeLevelBase;

private:
    enum Command { StartSliding = -999, StopSliding = -998, Lift = -997, PutBack = -996 };
    static constexpr int lastState = 4;

    // To start: the command, the ids of the two ends, and that of a clip that takes no taps in the last state.
    void OnAction(int triggerId, const std::vector<float>& value) override {
        if (value[0] == float{StartSliding}) {
            mTrigger = Clip(triggerId);
            if (mTrigger && value.size() > 3)
                Start(ClipOf(value[1]), ClipOf(value[2]), ClipOf(value[3]));
        } else if (value[0] == float{StopSliding}) {
            startFlag = false;
            if (mTrigger && mTrigger->stateValue != lastState)
                mTrigger->stateValue = 0;
            if (checkTrigger)
                checkTrigger->ChangeRaycast(true);
        }
    }

    void OnAction(int triggerId, const std::vector<int>& value) override {
        if (const ZuTrigger* clip = Clip(triggerId); value[0] == Lift && clip) {
            tempTran = clip->GetNode();
            parentTran = tempTran->Parent();
            if (Node* above = parentTran->Parent(); above->IsWithin(SceneNode()))
                tempTran->SetParent(*above, Node::Keep::World);
        } else if (value[0] == PutBack && tempTran && parentTran && !parentTran->IsWithin(*tempTran)) {
            tempTran->SetParent(*parentTran, Node::Keep::World);
        }
    }

    void OnUpdate() override {
        if (!startFlag || !mTrigger || Input::I().Touches().empty())
            return;
        const float way = Screen::I().ToWorld(Input::I().Touches().front().screenPixel).x - minX;
        const double rate = way < 0 ? 0 : dis > 0 ? way / dis : 1;
        mTrigger->stateValue = (rate >= 0.2) + (rate >= 0.4) + (rate >= 0.6) + (rate >= 0.8);
        if (mTrigger->stateValue == lastState && checkTrigger)
            checkTrigger->ChangeRaycast(false);
    }

    void Start(const ZuTrigger* left, const ZuTrigger* right, ZuTrigger* checked) {
        if (!left || !right)
            return;
        minX = left->GetNode().WorldPosition().x;
        dis = std::abs(right->GetNode().WorldPosition().x - minX);
        checkTrigger = checked;
        startFlag = true;
    }

    ZuTrigger* ClipOf(float id) const { return Clip(static_cast<int>(std::clamp(id, 0.f, 1e9f))); }
    const Node& SceneNode() const { return stage.scene->GetNode(); }

    Ref<ZuTrigger> mTrigger;
    Ref<ZuTrigger> checkTrigger;
    Ref<Node> tempTran;
    Ref<Node> parentTran;
    float minX = 0; // in world units
    float dis = 0;
    bool startFlag = false;
};

// A finger on each of two clips closes a circuit, and a star flickers alight.
class Level_47 : public DecodeLevelBase {
public:
    using DecodeLevelBase::DecodeLevelBase;

private:
    static constexpr int lightStarID = 41;
    static constexpr int darkStarID = 42;
    static constexpr int topID = 55;
    static constexpr int bottomID = 56;

    void OnUpdate() override {
        if (lighting.IsRunning() || Input::I().Touches().size() < 2)
            return;
        bool onTop = false;
        bool onBottom = false;
        for (const Touch& finger : Input::I().Touches()) {
            const int id = ContactUnder(finger.screenPixel);
            onTop |= id == topID;
            onBottom |= id == bottomID;
        }
        if (onTop && onBottom && Clip(darkStarID) && Clip(lightStarID))
            lighting = Routines::I().Start(this, ActiveLight(Clip(darkStarID), Clip(lightStarID)));
    }

    // The id of the front one of the two; 0 when neither is there.
    static int ContactUnder(Vec2 screenPixel) {
        for (const Node* hit : Input::I().RayCast(screenPixel))
            if (const ZuTrigger* clip = hit->Get<ZuTrigger>(); clip && (clip->Id() == topID || clip->Id() == bottomID))
                return clip->Id();
        return 0;
    }

    static Routine ActiveLight(Ref<ZuTrigger> darkStar, Ref<ZuTrigger> lightStar) {
        constexpr double phaseSeconds[] = {0.1, 0.1, 0.1, 0.1, 3};
        bool isLit = false;
        for (const double seconds : phaseSeconds) {
            if (!darkStar || !lightStar)
                co_return;
            isLit = !isLit;
            darkStar->SetNodeActive(!isLit);
            lightStar->SetNodeActive(isLit && !lightStar->found);
            co_await Seconds{seconds};
        }
    }

    RoutineHandle lighting;
};

} // namespace

std::unique_ptr<DecodeLevelBase> GetDecodeLevelBaseWithName(std::string_view name, DecodeLevelBase::Stage stage) {
    if (name == "32")
        return std::make_unique<Level_32>(std::move(stage));
    if (name == "36")
        return std::make_unique<Level_36>(std::move(stage));
    if (name == "45")
        return std::make_unique<Level_45>(std::move(stage));
    if (name == "47")
        return std::make_unique<Level_47>(std::move(stage));
    return nullptr;
}

} // namespace vistrel::scenes
