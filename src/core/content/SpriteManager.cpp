/*
 * Finds shared pictures in sprite atlases. Each getter that uses an atlas picks one constant
 * Family and asks it by name, by the number in the sprite's name, or by an index from 0. The index
 * way checks the range against the atlas's count and adds the family's first number. A Family
 * holds only text and a number, and it asks Atlas::Load again for each lookup. A missing atlas is
 * logged and then acts as an empty one.
 */
#include "core/content/SpriteManager.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/draw/Atlas.h"

namespace vistrel {

// Matches the extern template in the header, so the singleton's members are instantiated here and
// not in each file that includes it.
template class ZuSingleton<SpriteManager>;
namespace {

// An atlas whose sprites may be numbered: a prefix, then a number from `first` on.
struct Family {
    // At comes here through Count and again through Named. When the atlas is missing, Count gives
    // 0, so At stops after one error line.
    AtlasPtr Load() const {
        AtlasPtr atlas = Atlas::Load(path);
        if (!atlas)
            Log::Error("There is no sprite atlas \"", path, "\"");
        return atlas;
    }

    SpritePtr Named(std::string_view name) const {
        const AtlasPtr atlas = Load();
        return atlas ? atlas->Find(name) : nullptr;
    }

    int Count() const {
        const AtlasPtr atlas = Load();
        return atlas ? atlas->Count() : 0;
    }

    // There is no range check here; a number whose name the atlas lacks gives null.
    SpritePtr Numbered(int64_t number) const { return Named(Concat(prefix, number)); }
    // With first at 1, index 0 of the heads is "ic_avatar_1"; with first at 0, index 0 of the rank
    // badges ends in 0. The numbers must run without gaps for the count to serve as the limit.
    SpritePtr At(int64_t index) const { return index >= 0 && index < Count() ? Numbered(first + index) : nullptr; }

    std::string_view path;
    std::string_view prefix = {};
    int first = 1;
};

constexpr Family heads{"Sprites/Atlas/HeadsAtlas", "ic_avatar_"};
// The same prefix as the coloured heads, so one index or name serves both atlases.
constexpr Family grayHeads{"Sprites/Atlas/GrayHeadsAtlas", "ic_avatar_"};
constexpr Family decodeItemBG{"Sprites/Atlas/DecodeItemAtlas", "play_ring_", 0};
constexpr Family rankBG{"Sprites/Atlas/RankItemBackgroundAtlas", "ic_leaderboard_badge_", 0};
constexpr Family levelHeads{"Sprites/Atlas/LevelHeadAtlas", "pic_lv"};
constexpr Family petTitleBG{"Sprites/Atlas/PetTitleAtlas", "pop_pet_title_"};
constexpr Family petBalls{"Sprites/Atlas/PetBallAtlas", "ic_ball_"};
// From here on there is no prefix: these families are asked by full name only.
constexpr Family petAvatars{"Sprites/Atlas/PetAvatarAtlas_2"};
constexpr Family petHeads{"Sprites/Atlas/PetHeadAtlas"};
constexpr Family rankGifts{"Sprites/Atlas/RankGiftAtlas"};
constexpr Family propIcons{"Sprites/Atlas/PropIconAtlas"};
constexpr Family propDisplays{"Sprites/Atlas/PropDisplayAtlas"};
constexpr Family levelSlices{"Sprites/Atlas/LevelSliceAtlas"};
constexpr Family pet2Icons{"Atlas/Pet2_PetIconAtlas"};
constexpr Family pet2Qualities{"Atlas/Pet2_PetQualityBGAtlas"};
constexpr Family pet2Food{"Atlas/Pet2_FoodAtlas"};
constexpr Family avatar2Qualities{"Atlas/Avatar2_QualityAtlas"};

} // namespace

SpritePtr SpriteManager::GetHead(int index, bool gray) const {
    return (gray ? grayHeads : heads).At(index);
}

SpritePtr SpriteManager::GetHead(std::string_view name, bool gray) const {
    return (gray ? grayHeads : heads).Named(name);
}

int SpriteManager::HeadCount() const {
    return heads.Count();
}

SpritePtr SpriteManager::GetLevelHead(int index) const {
    return levelHeads.At(index);
}

SpritePtr SpriteManager::GetRankBG(int index) const {
    return rankBG.At(index);
}

SpritePtr SpriteManager::GetDecodeItemBG(int index) const {
    // Number 0 is kept out because it is the picture for an uncompleted item. The upper end is
    // left to the atlas, which gives null for a number it lacks.
    return index >= 1 ? decodeItemBG.Numbered(index) : nullptr;
}

SpritePtr SpriteManager::GetAcquirePetTitleBG(int quality) const {
    // Quality 1 becomes index 0 and so "pop_pet_title_1"; quality 0 becomes -1 and gives null. The
    // value is widened first so that the lowest int can be lowered by one without overflow.
    return petTitleBG.At(int64_t{quality} - 1);
}

SpritePtr SpriteManager::GetAcquirePetBall(int quality) const {
    return petBalls.At(int64_t{quality} - 1);
}

SpritePtr SpriteManager::GetDecodeItemUnCompleteBG(bool normal) const {
    // Gives "play_ring_4" or "play_ring_0".
    return decodeItemBG.Numbered(normal ? 4 : 0);
}

SpritePtr SpriteManager::DecodeUnkownBg() const {
    return decodeItemBG.Named("unknown");
}

SpritePtr SpriteManager::GetPropIcon(std::string_view name) const {
    return propIcons.Named(name);
}

SpritePtr SpriteManager::GetPropDisplay(std::string_view name) const {
    return propDisplays.Named(name);
}

SpritePtr SpriteManager::GetRankGiftSprite(std::string_view name) const {
    return rankGifts.Named(name);
}

SpritePtr SpriteManager::GetPetAvatar(std::string_view name) const {
    return petAvatars.Named(name);
}

SpritePtr SpriteManager::GetPetHead(std::string_view name) const {
    return petHeads.Named(name);
}

SpritePtr SpriteManager::GetPet2_PetIcon(std::string_view name) const {
    return pet2Icons.Named(name);
}

SpritePtr SpriteManager::GetPet2_PetQualityIcon(std::string_view name) const {
    return pet2Qualities.Named(name);
}

SpritePtr SpriteManager::GetPet2_FoodIcon(std::string_view name) const {
    return pet2Food.Named(name);
}

SpritePtr SpriteManager::GetAvatar2_QualityIcon(std::string_view name) const {
    return avatar2Qualities.Named(name);
}

// Spares: nothing in the game calls these.
int SpriteManager::LevelHeadCount() const {
    return levelHeads.Count();
}

SpritePtr SpriteManager::GetStar_1(bool active) const {
    return Sprite::Load(active ? "ui/star" : "ui/star_grey");
}

std::vector<SpritePtr> SpriteManager::GetLevelSlice(std::string_view levelNameHead) const {
    std::vector<SpritePtr> slices;
    // "06" asks for "Decodelevel06_LB" and its three companions. A missing quarter stays in the
    // list as null, so the size is 4 or 0 and the order holds.
    if (levelNameHead == "06" || levelNameHead == "13")
        for (const char* corner : {"_LB", "_LT", "_RB", "_RT"})
            slices.push_back(levelSlices.Named(Concat("Decodelevel", levelNameHead, corner)));
    return slices;
}

} // namespace vistrel
