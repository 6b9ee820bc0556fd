#pragma once

#include "core/config/ResidentRecords.h"
#include "engine/draw/Sprite.h"

#include <array>

namespace vistrel {
class Node;
}

namespace vistrel::museum {

// How one skill slot of a level reads.
struct SkillSlot {
    std::string iconName;
    std::string effect;
    std::string outlook; // what a later level makes of it, if anything
    bool isLocked = false;
};

// What the staff's windows ask of the tables and the save. What the skills add to a floor is worked out in MuseumStore.
struct AvatarResources {
    static constexpr std::array bestFirst{MuseumAvatarQuality::epic, MuseumAvatarQuality::superior,
                                          MuseumAvatarQuality::normal};

    static SpritePtr GetSpriteWithName(std::string_view name);
    // The key of its name, after a prefix such as "Avatar_list_".
    static std::string QualityKey(std::string_view prefix, MuseumAvatarQuality quality);

    // In the table's order.
    static std::vector<AvatarConfig> OfQuality(MuseumAvatarQuality quality);
    // 0 for one who has not been recruited.
    static int LevelOf(int staffID);

    // These three give null when there is none.
    static const AvatarConfig* FindMember(int staffID);
    static const AvatarDataConfigs* FindLevels(int staffID);
    static const AvatarSkillDataConfig* FindSkill(int skillID);

    // The plate over the members of one quality in a list, and its two texts.
    static Node& AddHeader(Node& list, MuseumAvatarQuality quality);
    static void ShowHeader(const Node& header, MuseumAvatarQuality quality, std::string count);

    // A level above the last reads as the last.
    static std::vector<SkillSlot> DescribeSlots(int staffID, int level);
    // Replaces the children of a column with a row for each, and lines between them.
    static void ShowSlots(Node& column, const std::vector<SkillSlot>& slots);
};

} // namespace vistrel::museum
