#include "modes/museum/floors/Walkers.h"

#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

void Walker::SetTarget(Node& line, int side, float stopX, float speed, float restSeconds) {
    if (!rootRect)
        rootRect = line.AddChild("AvatarRect");
    rootRect->SetParent(line);
    rootRect->SetLocalPosition({side * offstageX, 0});
    rootRect->SetScale({-1.f * side, 1});
    curSide = side;
    stop = stopX;
    moveSpeed = speed;
    restLeft = restSeconds;
    state = WalkingIn;
}

bool Walker::TimeGo(float seconds) {
    if (state == Off)
        return false;
    if (state == Stopped) {
        rootRect->SetX(rootRect->Position().x - curSide * restDrift * seconds);
        if ((restLeft -= seconds) > 0)
            return false;
        state = WalkingOut;
        return true;
    }
    const float x = rootRect->Position().x - curSide * moveSpeed * seconds;
    rootRect->SetX(x);
    if ((x - (state == WalkingIn ? stop : -curSide * offstageX)) * curSide >= 0)
        return false;
    state = state == WalkingIn ? Stopped : Off;
    return true;
}

AvatarDisplay::AvatarDisplay(Node& root, std::vector<Node*> lines, std::vector<Vec2> path, Action onStateChanged)
    : rootRect(root), lines(std::move(lines)), curPathArray(std::move(path)),
      ChangeStateCall(std::move(onStateChanged)) {}

void AvatarDisplay::Refresh(const AvatarConfig* member) {
    if (member && curAvaConfig && member->ID == curAvaConfig->ID)
        return;
    curAvaConfig = member ? std::optional(*member) : std::nullopt;
    rootRect.SetActive(member != nullptr);
    skin.Shed();
    GoHome();
}

void AvatarDisplay::GoHome() {
    tweener.Kill();
    rootRect.SetLocalPosition(curPathArray.front());
    StepCall(0);
    moveTimmer = 0;
    ChangeState(Idle);
}

void AvatarDisplay::ChangeState(State next) {
    state = next;
    aniTimmer = 0;
    ChangeStateCall();
}

void AvatarDisplay::TimeGo(float seconds) {
    constexpr double AVATAR_TUT_MOVETIMECOLD = 2;
    if (!curAvaConfig || state == Walking)
        return;
    aniTimmer += seconds;
    moveTimmer += seconds;
    bool& inLesson = ProfitManager::I().AvatarTutorial;
    if (moveTimmer >= (inLesson ? AVATAR_TUT_MOVETIMECOLD : curAvaConfig->moveTimeCold)) {
        inLesson = false;
        BeginMove();
    } else if (aniTimmer >= (state == Idle ? curAvaConfig->actionTimeCold : curAvaConfig->actionDur)) {
        ChangeState(state == Idle ? Acting : Idle);
    }
}

void AvatarDisplay::BeginMove() {
    ChangeState(Walking);
    tweener = tween::FollowPath(rootRect, curPathArray, curAvaConfig->moveDur, PathType::Linear, false,
                                [this](int waypoint) { StepCall(waypoint); })
                  .SetEase(Ease::Linear)
                  .EndsWith(this)
                  .OnComplete([this] { GoHome(); });
}

void AvatarDisplay::StepCall(int waypoint) {
    constexpr int same = -1;
    constexpr struct {
        float facing;
        int layer;
    } steps[] = {{1, 0}, {-1, 1}, {1, same}, {1, same}, {1, 2}, {1, 1}, {1, same}, {-1, same}, {-1, same}, {1, 0}};
    if (waypoint >= std::ssize(steps))
        return;
    rootRect.SetScale({steps[waypoint].facing, 1});
    if (steps[waypoint].layer != same)
        rootRect.SetParent(*lines[steps[waypoint].layer]);
}

Rect AvatarDisplay::Contact() const {
    return rootRect.World().Bounds(Rect::Around({0, 100}, {10, 10}));
}

} // namespace vistrel::museum
