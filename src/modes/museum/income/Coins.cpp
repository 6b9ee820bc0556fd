#include "modes/museum/income/Coins.h"

#include "engine/base/Random.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"

namespace vistrel::museum {
namespace {

constexpr float COIN_SPAWN_SPEED = 0.5f;
constexpr float COIN_FLOW_SPEED = 0.8f;
constexpr float COIN_FLOW_OFFY = 20;
constexpr float COIN_FLY_DUR = 0.5f;
constexpr float CoinTutorialSpeed = 1;

} // namespace

void CoinButton::Collect(CollectKind kind) {
    SetNodeActive(false);
    Invoke(std::exchange(SelectAction, {}), kind);
}

// A drag that began beside the coins scrolls the list, if that can be scrolled. The first coin of a sweep stops it.
void CoinButton::OnEnter(const PointerEvent& event) {
    const ProfitManager& profit = ProfitManager::I();
    const bool isSweep = !profit.page->CanScroll() || (event.pressed && event.pressed->GetAbove<CoinButton>());
    if (profit.CanSelectCoin && isSweep)
        Collect(CollectKind::Finger);
}

void Visitor_Coin::Stop() {
    tweener.Kill();
    Btn().SetNodeActive(false);
    Child("moveCoin")->SetY(0);
}

void Visitor_Coin::Begin(Vec2 start) {
    Stop();
    GetNode().SetLocalPosition(start);
}

void Visitor_Coin::Rest(float delay) {
    Btn().SetNodeActive(true);
    tweener = tween::MoveY(*Child("moveCoin"), COIN_FLOW_OFFY, COIN_FLOW_SPEED)
                  .SetEase(Ease::InOutSine)
                  .SetDelay(delay)
                  .SetLoops(Forever, LoopType::Yoyo);
}

void Visitor_Coin::Land() {
    if (ProfitManager& profit = ProfitManager::I(); profit.IsTutorial)
        profit.tutSecectCoin = true;
    Rest();
}

void Visitor_Coin::SetPos(Vec2 position) {
    Begin(position);
    Rest(Random::Range(0.f, COIN_FLOW_SPEED));
}

void Visitor_Coin::Show(Vec2 start, Vec2 target) {
    Begin(start);
    tweener = tween::MoveLocal(GetNode(), target, COIN_SPAWN_SPEED).OnComplete([this] { Land(); });
}

void Visitor_Coin::Show(std::vector<Vec2> path, Node& finalContainer) {
    constexpr int summit = 3;
    Begin(path.front());
    tweener = tween::FollowPath(GetNode(), std::move(path), COIN_SPAWN_SPEED, PathType::Linear, false,
                                [this, realTran = Ref<Node>(finalContainer)](int waypoint) {
                                    if (waypoint == summit && realTran)
                                        GetNode().SetParent(*realTran);
                                })
                  .SetEase(Ease::Linear)
                  .OnComplete([this] { Land(); });
}

void Visitor_Coin::CoinTutorial(Vec2 origin, Vec2 target) {
    Begin(origin);
    tweener = tween::MoveLocal(GetNode(), target, CoinTutorialSpeed)
                  .SetEase(Ease::InBounce)
                  .SetDelay(Random::Range(0.f, COIN_FLOW_SPEED))
                  .OnComplete([this] { Rest(); });
}

void Coin_Particle::Play(Vec2 start, Action onLanded) {
    GetNode().SetWorldPosition(start);
    tween::MoveLocal(GetNode(), {}, COIN_FLY_DUR).SetEase(Ease::Flash).OnComplete(std::move(onLanded));
}

} // namespace vistrel::museum
