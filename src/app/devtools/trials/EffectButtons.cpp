// A button for each of the effects.

#include "app/devtools/trials/TestScenes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Templates.h"
#include "modes/museum/floors/Effects.h"
#include "shell/windows/effects/EffectAnim.h"
#include "shell/windows/effects/EffectPool.h"

namespace vistrel::trials {
namespace {

class EffectButtons : public Trial {
public:
    void Wake() override {
        pList = Field("pList");
        top = Field("top");
        snow = Field<SnowAnim>("snow");
        rect = Field<museum::EventRect>("rect");
        OnClick("BoomAnimTestBtn", [this] {
            boomAnimList.TakeFree(*top, 1, 7, 100.f).Show(RandomPoint(), [] { Log::Info("完成了爆炸"); });
        });
        OnClick("MoveAnimTestBtn", [this, button = Field("MoveAnimTestBtn")] {
            moveAnimList.TakeFree(*top, 1, 20).Show(button->WorldPosition(), RandomPoint());
        });
        OnClick("TwinkleAnimTestBtn", [this] { ToggleTwinkle(); });
        OnClick("SnowAnimTestBtn", [this] { snow->CanShow() ? snow->Show() : snow->Hide(); });
        OnClick("FountainAnimTestBtn", [this] { ToggleFountain(); });
    }

private:
    Vec2 RandomPoint() const { return pList->ChildAt(Random::Range(0, pList->ChildCount())).WorldPosition(); }

    void ToggleTwinkle() {
        if (twinkle)
            return std::exchange(twinkle, nullptr)->Hide();
        twinkle = &twinkleAnimList.TakeFree(*top, 1, 12, 200.f);
        twinkle->Show(RandomPoint());
    }

    void ToggleFountain() {
        const bool show = !rect->GetNode().IsActiveSelf();
        rect->SetNodeActive(show);
        if (show) {
            rect->PlayParticle(1);
            rect->ShowAnim();
        }
    }

    Node* pList = nullptr;
    Node* top = nullptr;
    SnowAnim* snow = nullptr;
    museum::EventRect* rect = nullptr;
    TwinkleAnim* twinkle = nullptr;
    EffectPool<BoomAnim> boomAnimList;
    EffectPool<MoveAnim> moveAnimList;
    EffectPool<TwinkleAnim> twinkleAnimList;
};

} // namespace

void RegisterEffectButtons() {
    Templates::I().Register<EffectButtons>("Trials.EffectButtons");
}

} // namespace vistrel::trials
