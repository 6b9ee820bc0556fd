#include "modes/challenge/race/RaceWidgets.h"

#include "core/base/Debuger.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vistrel::challenge {
namespace {

constexpr Color playerColor{1, 0.85882354f, 0.4862745f, 1};
constexpr int FollowInterval = 2;
constexpr float FollowTimeMin = 1, FollowTimeMax = 3;
constexpr int WaitIntervalMin = 1, WaitIntervalMax = 4;
constexpr float WaitTimeMin = 100, WaitTimeMax = 140;

} // namespace

void ShowHead(const Node& holder, SpritePtr head) {
    Image& image = *holder.Child<Image>("Portrait/Head");
    image.SetNodeActive(head != nullptr);
    image.sprite = std::move(head);
}

// A card

void PVPDifferentPersonItem::Init(const AIPerson& person) {
    aiID = person.id;
    m_Score = Child<Label>("ScoreBG/Text");
    ShowHead(GetNode(), person.Head());
    Child<Image>("ScoreBG")->color = person.IsPlayer() ? playerColor : Color::White();
    BeginRound();
}

void PVPDifferentPersonItem::NextRound() {
    ++round;
    BeginRound();
}

void PVPDifferentPersonItem::BeginRound() {
    active = followLogic = waitLogic = true;
    currentClipIndex = 0;
    timer = 0;
    waitInterval = Random::Range(WaitIntervalMin, WaitIntervalMax);
    SetScore(0);
}

void PVPDifferentPersonItem::Stop() {
    active = false;
    tweener.Kill();
    GetNode().SetScale(1);
}

void PVPDifferentPersonItem::SetNeedFindItemCount(int count) {
    needFindItemCount = count;
    SetScore(PVPAIHelper::I().GetFoundItemCount(aiID));
}

void PVPDifferentPersonItem::ShowFinds() {
    const int count = PVPAIHelper::I().GetFoundItemCount(aiID);
    SetScore(count);
    Shake(needFindItemCount - count);
}

std::span<DifferentAIClip> PVPDifferentPersonItem::Clips() const {
    AIPerson* person = PVPAIHelper::I().GetAIPerson(aiID);
    return person && round < person->aiCore.clips.size() ? person->aiCore.clips[round] : std::span<DifferentAIClip>();
}

int PVPDifferentPersonItem::LeadOverPlayer() const {
    return PVPAIHelper::I().GetFoundItemCount(aiID) - PVPAIHelper::I().GetFoundItemCount(AIPerson::playerId);
}

void PVPDifferentPersonItem::Update() {
    if (!active || isHeld)
        return;
    timer += Time::Delta();
    stepTimer += Time::Delta();
    if (stepTimer < 1)
        return;
    stepTimer = 0;
    CheckSchedule();
}

void PVPDifferentPersonItem::CheckSchedule() {
    const std::span<DifferentAIClip> clips = Clips();
    if (currentClipIndex >= clips.size() || timer < clips[currentClipIndex].time)
        return;
    timer = 0;
    const int count = clips[currentClipIndex++].count;
    PVPAIHelper::I().SetFoundItemCount(aiID, count);
    ShowFinds();
    CheckWaitLogic();
    if (count >= needFindItemCount)
        onRoundFinished.Emit();
}

void PVPDifferentPersonItem::CheckFollowLogic() {
    if (!followLogic || LeadOverPlayer() > -FollowInterval)
        return;
    followLogic = false;
    const std::span<DifferentAIClip> clips = Clips();
    const size_t end = std::min(clips.size(), currentClipIndex + Random::Range(1, FollowInterval + 1));
    for (size_t step = currentClipIndex; step < end; ++step)
        clips[step].time = Random::Range(FollowTimeMin, FollowTimeMax);
}

void PVPDifferentPersonItem::CheckWaitLogic() {
    if (!waitLogic || LeadOverPlayer() < waitInterval)
        return;
    waitLogic = false;
    if (const std::span<DifferentAIClip> clips = Clips(); currentClipIndex < clips.size())
        clips[currentClipIndex].time = Random::Range(WaitTimeMin, WaitTimeMax);
}

void PVPDifferentPersonItem::SetScore(int count) {
    m_Score->SetText(Format("<size=40>{0}</size>/{1}", count, needFindItemCount));
}

// An opponent that is about to win throbs.
void PVPDifferentPersonItem::Shake(int missing) {
    constexpr float swingSeconds = 0.2f;
    tweener.Kill();
    GetNode().SetScale(1);
    if (aiID == AIPerson::playerId || missing > 1)
        tweener = tween::Scale(GetNode(), 1.2f, swingSeconds).SetLoops(2, LoopType::Yoyo);
    else
        tweener =
            tween::Scale(GetNode(), 1.1f, swingSeconds).SetEase(Ease::InOutFlash).SetLoops(Forever, LoopType::Yoyo);
}

// The row

void PersonItems::Init() {
    Clear();
    for (const AIPerson& person : PVPAIHelper::I().activedAIPersons) {
        Node& node = Templates::I().Instantiate("UIPrefab/challenge/PersonItem", GetNode());
        node.name = Concat("Person_", person.id);
        PVPDifferentPersonItem& card = *items.emplace_back(&node.Add<PVPDifferentPersonItem>());
        card.Init(person);
        card.onRoundFinished.Add(this, [this] { onOpponentFinished.Emit(); });
    }
    ResetPosition();
}

void PersonItems::Clear() {
    Stop();
    items.clear();
    GetNode().DestroyChildren();
}

void PersonItems::ResetPosition() {
    constexpr float width = 250;
    for (size_t i = 0; i < items.size(); ++i)
        items[i]->GetNode().SetX((i - (items.size() - 1) / 2.f) * width);
}

void PersonItems::ShowPlayerFinds() {
    items.at(0)->ShowFinds();
    std::ranges::for_each(items, &PVPDifferentPersonItem::CheckFollowLogic);
}

void PersonItems::SetNeedFindItemCount(int count) {
    for (PVPDifferentPersonItem* card : items)
        card->SetNeedFindItemCount(count);
}

void PersonItems::RefreshItems() {
    if (const std::optional<AIPerson> out = std::exchange(PVPAIHelper::I().eliminatedAIPerson, {}))
        if (const auto card = std::ranges::find(items, out->id, &PVPDifferentPersonItem::Id); card != items.end()) {
            (*card)->GetNode().Destroy();
            items.erase(card);
        }
    ResetPosition();
    PVPAIHelper::I().ClearAllFoundItemCount();
    std::ranges::for_each(items, &PVPDifferentPersonItem::NextRound);
}

void PersonItems::Stop() {
    std::ranges::for_each(items, &PVPDifferentPersonItem::Stop);
}

void PersonItems::Hold(bool hold) {
    for (PVPDifferentPersonItem* card : items)
        card->Hold(hold);
}

// The slots

void PVPDifferentFoundItemsBar::SetActiveItemCount(int activeCount) {
    constexpr float ItemSize = 84;
    constexpr float Spacing = 20;
    Node& bar = GetNode();
    if (activeCount > bar.ChildCount())
        Debuger::Log("founditem超出最大数量: ", activeCount, " slots of ", bar.ChildCount());
    slotCount = std::min(activeCount, bar.ChildCount());
    for (int i = 0; i < bar.ChildCount(); ++i) {
        bar.ChildAt(i).SetActive(i < slotCount);
        bar.ChildAt(i).SetX(i * (ItemSize + Spacing));
    }
    bar.SetSize({slotCount * (ItemSize + Spacing) - Spacing, ItemSize});
}

void PVPDifferentFoundItemsBar::Show(int count) {
    foundItemCount = count;
    for (int i = 0; i < slotCount; ++i)
        GetNode().ChildAt(i).Child("Found")->SetActive(i < count);
}

Vec2 PVPDifferentFoundItemsBar::GetNextItemPos() const {
    return GetNode().ChildAt(std::max(0, std::min(foundItemCount, slotCount - 1))).WorldBounds().Center();
}

} // namespace vistrel::challenge
