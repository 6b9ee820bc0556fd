#include "modes/museum/staff/UIAvatar2WIndow.h"

#include "core/base/ClockText.h"
#include "core/config/MuseumStore.h"
#include "core/config/ReadTable.h"
#include "core/time/TimeUtility.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/staff/AvatarResources.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {

using enum Avatar2Helper::State;

void AvatarItem::Wake() {
    m_NameText = Child<Label>("m_NameText");
    m_FreeBtn = Child<Button>("m_FreeBtn");
    m_ADBtn = Child<Button>("m_ADBtn");
    m_WorkState = Child("m_WorkState");
    m_Working = Child("m_WorkState/m_Working");
    m_Relax = Child("m_WorkState/m_Relax");
    m_UnlimitText = Child("m_WorkState/m_UnlimitText");
    m_CountDownText = Child<Label>("m_WorkState/m_CountDownText");
    m_UnlockTipText = Child<Label>("m_UnlockTipText");
    m_UnlockSlider = Child<Image>("m_UnlockSlider/Fill");
    m_UnlockText = Child<Label>("m_UnlockSlider/m_UnlockText");
}

void AvatarItem::Init(const AvatarConfig& member, const Avatar2Config& shift) {
    animConfig = member;
    config = shift;
    GetNode().name = Concat("Staff_", member.ID);
    Child<Image>("Head/m_HeadIcon")->sprite = AvatarResources::GetSpriteWithName(member.iconName);
}

bool AvatarItem::CanBeHiredFree() const {
    return animConfig.quality == MuseumAvatarQuality::normal && Avatar2Helper::GetAvatarState(config.id) == Idle;
}

void AvatarItem::RefreshState() {
    constexpr float heightWithButton = 470;
    constexpr float heightWithout = 350;
    const Avatar2Helper::State state = Avatar2Helper::GetAvatarState(config.id);
    const int hires = Avatar2Helper::GetAvatarADCount(config.id);
    const int64_t lastSeconds = std::max<int64_t>(
        Avatar2Helper::GetLastSeconds(config.id, state == Resting ? config.restTime : config.workTime), 0);

    GetNode().SetHeight(state == Idle ? heightWithButton : heightWithout);
    m_NameText->SetText(GameUtility::GetText(animConfig.nameKey));
    m_FreeBtn->SetNodeActive(CanBeHiredFree());
    m_ADBtn->SetNodeActive(state == Idle && !CanBeHiredFree());

    m_WorkState->SetActive(state != Idle);
    m_Working->SetActive(state != Resting);
    m_Relax->SetActive(state == Resting);
    m_UnlimitText->SetActive(state == Permanent);
    m_CountDownText->SetNodeActive(state != Permanent);
    m_CountDownText->SetText(MinutesText(lastSeconds));

    m_UnlockTipText->SetText(state == Permanent
                                 ? GameUtility::GetText("Avatar_Des_Have")
                                 : GameUtility::GetFormattedText("Avatar_Des_Get", config.adMax - hires));
    m_UnlockSlider->fillAmount = state == Permanent ? 1 : 1.f * hires / std::max(config.adMax, 1);
    m_UnlockText->SetText(Format("{0}/{1}", hires, config.adMax));
}

// The table of shifts is otherwise read only where this system is in force.
WindowContext UIAvatar2WIndow::SampleContext() {
    MuseumCommon::ReadTablesIfMissing();
    RereadTable(MuseumTables::Path_Avatar2Config, MuseumStore::I().avatar2Configs);
    return {};
}

void UIAvatar2WIndow::InitWindowOnAwake() {
    list = Field("list");
    m_SkillTip = Field("m_SkillTip");
    for (const MuseumAvatarQuality quality :
         {MuseumAvatarQuality::normal, MuseumAvatarQuality::superior, MuseumAvatarQuality::epic})
        CreateItemByQuality(quality);
    EventRegister::MMEventStartListening<Avatar2StateChangeEvent>(this);
}

void UIAvatar2WIndow::CreateItemByQuality(MuseumAvatarQuality quality) {
    for (const AvatarConfig& member : AvatarResources::OfQuality(quality)) {
        const Avatar2Config* shift = MuseumStore::I().GetAvatar2ConfigByID(member.ID);
        if (!shift)
            continue;
        if (Node*& header = m_QualityDic[quality]; !header)
            header = &AvatarResources::AddHeader(*list, quality);
        Node& node = MuseumResources::Instantiate("staff/AvatarItem", *list);
        AvatarItem* card = cards.emplace_back(&node.Add<AvatarItem>());
        card->Init(member, *shift);
        card->GetFreeBtn()->onClick.Add(this, [card] { Avatar2Helper::Hire(card->config); });
        card->GetADBtn()->onClick.Add(this, [this, card] { AvatarItemADBtnOnClick(card->config); });
        for (const int skill : shift->skills)
            AddSkillChip(*node.Child("m_SkillItemList"), skill);
    }
}

void UIAvatar2WIndow::AddSkillChip(Node& row, int skillID) {
    const AvatarSkillDataConfig* skill = AvatarResources::FindSkill(skillID);
    const AvatarSkillTypeConfig* type = skill ? MuseumStore::I().GetSkillConfgByTypeID(skill->skillType) : nullptr;
    if (!type)
        return;
    const int percent = MuseumCommon::Percent(skill->value);
    Node& chip = MuseumResources::Instantiate("staff/AvatarSkillItem", row);
    chip.Child<Image>("Icon")->sprite = AvatarResources::GetSpriteWithName(type->iconName);
    chip.Child<Label>("Text")->SetText(Concat("+", percent, skill->skillType == AvatarSkillType::visitor ? "" : "%"));
    chip.Get<Button>()->onClick.Add(this, [this, &chip, key = type->detail_1_key, percent] {
        ShowSKillTip(chip, GameUtility::GetFormattedText(key, percent));
    });
}

void UIAvatar2WIndow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    Avatar2Helper::CheckAllAvatarState();
    RefreshText();
}

void UIAvatar2WIndow::OnEntered() {
    MuseumTutorials::I().StartOnce(MuseumTutorials::FirstHire);
}

void UIAvatar2WIndow::RefreshText() {
    lastTick = TimeUtility::TickCount();
    for (AvatarItem* card : cards)
        card->RefreshState();
    for (const auto& [quality, header] : m_QualityDic) {
        int size = 0;
        int permanent = 0;
        for (const AvatarItem* card : cards)
            if (card->animConfig.quality == quality) {
                ++size;
                permanent += Avatar2Helper::GetAvatarState(card->config.id) == Permanent;
            }
        AvatarResources::ShowHeader(*header, quality, Format("{0}/{1}", permanent, size));
    }
}

void UIAvatar2WIndow::Update() {
    // A press and its click may fall into one frame.
    if (Input::I().WasPointerPressed() && m_SkillTip->Scale().x > 0)
        m_SkillTip->SetActive(false);
    if (TimeUtility::TickCount() == lastTick)
        return;
    Avatar2Helper::CheckAllAvatarState();
    RefreshText();
}

void UIAvatar2WIndow::OnMMEvent(const Avatar2StateChangeEvent& event) {
    if (event.EventType == Avatar2Helper::AvatarStateChangedEvent)
        RefreshText();
}

AvatarItem* UIAvatar2WIndow::GetAvatarItem() const {
    const auto found = std::ranges::find_if(cards, &AvatarItem::CanBeHiredFree);
    return found == cards.end() ? nullptr : *found;
}

void UIAvatar2WIndow::AvatarItemADBtnOnClick(const Avatar2Config& shift) {
    WatchAD = true;
    VideoOffer{.video = AdDefine::AD_Avatar2Hire, .adId = "avatar2_Hire"}.Ask(
        {.pay = [shift] { Avatar2Helper::Hire(shift); }});
}

void UIAvatar2WIndow::ShowSKillTip(const Node& chip, std::string text) {
    constexpr float above = 120;
    constexpr float popSeconds = 0.7f;
    constexpr float staySeconds = 2;
    const Vec2 place = m_ContainerRect->ToLocal(chip.WorldPosition());
    const float room = (m_ContainerRect->Size().x - m_SkillTip->Size().x) / 2;
    const float x = std::clamp(place.x, -room, room);
    m_SkillTip->SetLocalPosition({x, place.y + above});
    m_SkillTip->Child("PointerDown")->SetX(place.x - x);
    m_SkillTip->Child<Label>("Text")->SetText(std::move(text));
    m_SkillTip->SetScale(0);
    m_SkillTip->SetActive(true);
    tw.Kill();
    tw = tween::Sequence(this)
             .Append(tween::Scale(*m_SkillTip, 1, popSeconds).SetEase(Curves::I().ElasticityCurve))
             .Wait(staySeconds)
             .OnComplete([this] { m_SkillTip->SetActive(false); });
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIAvatar2WIndow>();
