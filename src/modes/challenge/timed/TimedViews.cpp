#include "modes/challenge/timed/TimedViews.h"

#include "engine/base/Time.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel::challenge {

void TimedBar::Show(const std::vector<std::pair<int, SpritePtr>>& targets) {
    Rewind();
    while (showingItems.size() < targets.size())
        showingItems.push_back(Templates::I().Instantiate("UIPrefab/challenge/TimedEntry", Row()).Get<ShowingItem>());
    for (size_t i = 0; i < targets.size(); ++i)
        showingItems[i]->LoadSprite(targets[i].first, targets[i].second);
    LayOut(showingItems);
}

ShowingItem* TimedBar::GetShowingItemForID(int id) const {
    const auto found = std::ranges::find(showingItems, id, &ShowingItem::id);
    return found == showingItems.end() ? nullptr : *found;
}

// The belt

void PipeliningClip::Wake() {
    SpriteClip::Wake();
    originPos = GetNode().Position();
}

void PipeliningClip::SetWayPoints(std::vector<Vec2> points, float newSpeed) {
    wayPoints = std::move(points);
    speed = newSpeed;
}

void PipeliningClip::Init() {
    GetNode().SetPosition(originPos);
    runing = startRun;
    wayIndex = startWayIndex;
}

void PipeliningClip::StartRun() {
    runing = true;
    wayIndex = 0;
}

void PipeliningClip::Recycle() {
    runing = false;
    wayIndex = 0;
    GetNode().SetPosition(wayPoints.front());
}

void PipeliningClip::Update() {
    constexpr float arrivalUnits = 5;
    constexpr float stepsPerSecond = 60;
    if (!runing || pause || wayIndex >= wayPoints.size())
        return;
    Node& node = GetNode();
    const Vec2 way = wayPoints[wayIndex] - node.Position();
    if (const float distance = way.Length(); distance >= arrivalUnits)
        return node.SetPosition(node.Position() +
                                way * std::min(1.f, speed * stepsPerSecond * Time::Delta() / distance));
    node.SetPosition(wayPoints[wayIndex]);
    if (++wayIndex == wayPoints.size())
        Recycle();
}

// The shells

void SpriteClipAnmaiton::Wake() {
    SpriteClip::Wake();
    openSprite = GetSprite();
}

void SpriteClipAnmaiton::Show() {
    StopRoutines();
    StartRoutine(Cycle());
}

Routine SpriteClipAnmaiton::Cycle() {
    constexpr double openTime = 6;
    constexpr double closeTime = 2;
    const double waitTime = groupID >= 2 && groupID <= 4 ? 2 * groupID : 0;
    SetOpen(groupID != 1);
    if (waitTime > 0)
        co_await Seconds{waitTime};
    while (true) {
        co_await Seconds{isOpen ? openTime : closeTime};
        SetOpen(!isOpen);
    }
}

void SpriteClipAnmaiton::SetOpen(bool open) {
    isOpen = open;
    GetNode().Get<Image>()->sprite = open ? openSprite : closeSprite;
}

} // namespace vistrel::challenge
