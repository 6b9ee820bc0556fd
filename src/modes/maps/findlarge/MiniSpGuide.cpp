#include "modes/maps/findlarge/MiniSpGuide.h"

#include "modes/maps/shell/CommonUtils.h"

namespace vistrel::maps {
namespace {

constexpr Vec2 HandPosDelta{0.4f, -0.3f};
constexpr float handReach = 2; // below what it points at
constexpr const char* tap = "dianji";
constexpr const char* hold = "changan";

void Mark(Node& mark, Vec2 place) {
    mark.SetActive(true);
    mark.SetPosition(place);
}

} // namespace

MiniSpGuide& MiniSpGuide::Create(Node& parent) {
    Node& node = CommonUtils::Instantiate("MiniSpTip", parent);
    node.SetLayers(parent.layer);
    return *node.Get<MiniSpGuide>();
}

void MiniSpGuide::Wake() {
    SpHand = Child<Skeleton>("SpHand");
    Tip_Green = Child("Tip_Green");
    Tip_White1 = Child("Tip_White1");
    Tip_White2 = Child("Tip_White2");
}

void MiniSpGuide::Hide() {
    tween::KillAll(SpHand->GetNode());
    for (Node* part : {&SpHand->GetNode(), Tip_Green, Tip_White1, Tip_White2})
        part->SetActive(false);
}

// The scene's frame would cut off a hand that comes from below to what lies on the floor.
bool MiniSpGuide::ComesFromAbove(Vec2 place) const {
    return GetNode().ToWorld(place).y - handReach < GetNode().Parent()->WorldBounds().min.y;
}

void MiniSpGuide::PlaceHand(Vec2 place, std::string_view movement, int times, bool fromAbove) {
    Hide();
    const Vec2 side{1, fromAbove ? -1.f : 1.f};
    SpHand->GetNode().SetScale(side);
    Mark(SpHand->GetNode(), place + HandPosDelta * side);
    if (!SpHand->IsPlaying() || SpHand->Current() != movement)
        SpHand->Play(movement, times);
}

void MiniSpGuide::ShowTap(Vec2 place, Action call) {
    PlaceHand(place, tap, 1, ComesFromAbove(place));
    Mark(*Tip_White1, place);
    tween::Delay(SpHand->GetNode(), 0.5f, std::move(call));
}

void MiniSpGuide::ShowHold(Vec2 place, Action call) {
    PlaceHand(place, hold, Skeleton::forEver, ComesFromAbove(place));
    Mark(*Tip_White1, place);
    tween::Delay(SpHand->GetNode(), 0.5f, std::move(call));
}

void MiniSpGuide::ShowDrag(Vec2 start, Vec2 end, Action call) {
    const Vec2 way = end - start;
    PlaceHand(start, tap, 1, ComesFromAbove(way.y < 0 ? end : start));
    Mark(*Tip_White1, start);
    Mark(*Tip_White2, end);
    tween::Move(SpHand->GetNode(), SpHand->GetNode().Position() + way, 1.5f).OnComplete(std::move(call));
}

void MiniSpGuide::ShowTarget(Vec2 place) {
    Hide();
    Mark(*Tip_Green, place);
}

void MiniSpGuide::ShowHand() {
    SetNodeActive(true);
    PlaceHand({}, tap, Skeleton::forEver, false);
}

} // namespace vistrel::maps
