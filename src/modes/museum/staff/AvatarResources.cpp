#include "modes/museum/staff/AvatarResources.h"

#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "modes/museum/MuseumResources.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {

SpritePtr AvatarResources::GetSpriteWithName(std::string_view name) {
    return Sprite::Load(Concat("MuseumAvatar/AvatarAtlas/", name));
}

std::string AvatarResources::QualityKey(std::string_view prefix, MuseumAvatarQuality quality) {
    constexpr std::array names{"normal", "superior", "epic"};
    return Concat(prefix, names.at(static_cast<size_t>(quality)));
}

std::vector<AvatarConfig> AvatarResources::OfQuality(MuseumAvatarQuality quality) {
    std::vector<AvatarConfig> members = MuseumStore::I().museumAvatarConfig;
    std::erase_if(members, [&](const AvatarConfig& member) { return member.quality != quality; });
    return members;
}

int AvatarResources::LevelOf(int staffID) {
    const auto& levels = MuseumStore::I().museumAvatarSaveData.avatarPairs;
    return levels.contains(staffID) ? levels.at(staffID) : 0;
}

const AvatarConfig* AvatarResources::FindMember(int staffID) {
    return FindRow(MuseumStore::I().museumAvatarConfig, &AvatarConfig::ID, staffID);
}

const AvatarDataConfigs* AvatarResources::FindLevels(int staffID) {
    const AvatarDataConfigs* levels =
        FindRow(MuseumStore::I().museumAvatarDataConfigs, &AvatarDataConfigs::id, staffID);
    return levels && !levels->infos.empty() ? levels : nullptr;
}

const AvatarSkillDataConfig* AvatarResources::FindSkill(int skillID) {
    return FindRow(MuseumStore::I().museumAvatarSkillDataConfigs, &AvatarSkillDataConfig::skill_ID, skillID);
}

Node& AvatarResources::AddHeader(Node& list, MuseumAvatarQuality quality) {
    Node& header = MuseumResources::Instantiate("staff/QualityItem", list);
    header.Get<Image>()->sprite =
        SpriteManager::I().GetAvatar2_QualityIcon(Concat("bg_name_", static_cast<int>(quality)));
    return header;
}

void AvatarResources::ShowHeader(const Node& header, MuseumAvatarQuality quality, std::string count) {
    header.Child<Label>("Name")->SetText(GameUtility::GetText(QualityKey("Avatar_list_", quality)));
    header.Child<Label>("Count")->SetText(std::move(count));
}

std::vector<SkillSlot> AvatarResources::DescribeSlots(int staffID, int level) {
    const AvatarDataConfigs* levels = FindLevels(staffID);
    if (!levels)
        return {};
    const AvatarDataConfig& row = levels->infos[std::min<size_t>(level, levels->infos.size() - 1)];
    std::vector<SkillSlot> slots;
    for (size_t i = 0; i < row.skills.size(); ++i) {
        const bool isLocked = row.skills[i] < 0;
        const AvatarSkillDataConfig* target = FindSkill(row.targetSkills.at(i));
        const AvatarSkillDataConfig* skill = isLocked ? target : FindSkill(row.skills[i]);
        const AvatarSkillTypeConfig* type = skill ? MuseumStore::I().GetSkillConfgByTypeID(skill->skillType) : nullptr;
        if (!type)
            continue;
        slots.push_back({.iconName = type->iconName,
                         .effect = isLocked ? GameUtility::GetText("Locked")
                                            : GameUtility::GetFormattedText(type->detail_1_key, skill->value * 100),
                         .isLocked = isLocked});
        if (row.limit.at(i) >= 0 && target)
            slots.back().outlook = GameUtility::GetFormattedText(type->detail_2_key, row.limit[i], target->value * 100);
    }
    return slots;
}

void AvatarResources::ShowSlots(Node& column, const std::vector<SkillSlot>& slots) {
    while (column.ChildCount() > 0)
        column.ChildAt(0).DestroyNow();
    for (const SkillSlot& slot : slots) {
        const Node& row = MuseumResources::Instantiate("staff/Avatar_buffer", column);
        Image& icon = *row.Child<Image>("iconImg");
        icon.sprite = GetSpriteWithName(slot.iconName);
        icon.grey = slot.isLocked;
        row.Child<Label>("Texts/guideText_1")->SetText(slot.effect);
        row.Child<Label>("Texts/guideText_2")->SetText(slot.outlook);
        row.Child("Texts/guideText_2")->SetActive(!slot.outlook.empty());
        row.Child("line")->SetActive(&slot != &slots.back());
    }
    Layouts::RebuildNow(column);
}

} // namespace vistrel::museum
