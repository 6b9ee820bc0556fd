#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/draw/Sprite.h"

namespace vistrel {

// The small pictures that many windows share, by name or by number. Each family is an atlas that is loaded on first
// use. What an atlas lacks is null, and a missing atlas is empty.
class SpriteManager : public ZuSingleton<SpriteManager> {
public:
    // Numbers from 0.
    SpritePtr GetHead(int index, bool gray = false) const;
    SpritePtr GetHead(std::string_view name, bool gray = false) const;
    int HeadCount() const;
    SpritePtr GetLevelHead(int index) const;
    SpritePtr GetRankBG(int index) const;

    // Numbers from 1.
    SpritePtr GetDecodeItemBG(int index) const;
    SpritePtr GetAcquirePetTitleBG(int quality) const;
    SpritePtr GetAcquirePetBall(int quality) const;

    SpritePtr GetDecodeItemUnCompleteBG(bool normal) const;
    SpritePtr DecodeUnkownBg() const;

    SpritePtr GetPropIcon(std::string_view name) const;
    SpritePtr GetPropDisplay(std::string_view name) const;
    SpritePtr GetRankGiftSprite(std::string_view name) const;
    SpritePtr GetPetAvatar(std::string_view name) const;
    SpritePtr GetPetHead(std::string_view name) const;
    SpritePtr GetPet2_PetIcon(std::string_view name) const;
    SpritePtr GetPet2_PetQualityIcon(std::string_view name) const;
    SpritePtr GetPet2_FoodIcon(std::string_view name) const;
    SpritePtr GetAvatar2_QualityIcon(std::string_view name) const;

    // Spares: nothing in the game calls these.
    int LevelHeadCount() const;
    SpritePtr GetStar_1(bool active) const;
    // The four quarters of decode level "06" or "13", left bottom, left top, right bottom, right top; else none.
    std::vector<SpritePtr> GetLevelSlice(std::string_view levelNameHead) const;
};
extern template class ZuSingleton<SpriteManager>;

} // namespace vistrel
