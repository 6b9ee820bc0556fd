#include "modes/scenes/goals/ShowingItem_Decode.h"

#include "core/content/SpriteManager.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Script.h"

namespace vistrel::scenes {

void ShowingItem_Decode::Wake() {
    ShowingItem::Wake();
    errorImg = Child("error");
}

void ShowingItem_Decode::LoadGoal(const ZuTrigger& goal, SpritePtr displaySprite) {
    level = goal.Script().goalItemLevel;
    unkownItem = goal.Script().unkownGoalItem;
    originSprite = goal.Img().sprite;
    id = goal.Id();
    GetNode().name = assetName = goal.clipName;
    ShowIcon(displaySprite ? displaySprite : originSprite);
    ShowCompleted(false);
}

void ShowingItem_Decode::Forbid(bool value) {
    forbid = value;
    errorImg->SetActive(value);
}

void ShowingItem_Decode::ShowCompleted(bool value) {
    ShowingItem::ShowCompleted(value);
    if (value && unkownItem && originSprite)
        ShowIcon(originSprite);

    const SpriteManager& sprites = SpriteManager::I();
    Image& frame = GetNode().GetOrAdd<Image>();
    frame.color = value && level <= 0 ? completeColor : Color::White();
    frame.sprite = sprites.GetDecodeItemUnCompleteBG(level <= 0);
    if (const SpritePtr graded = value ? sprites.GetDecodeItemBG(level) : nullptr)
        frame.sprite = graded;
    else if (!value && level <= 0 && unkownItem)
        frame.sprite = sprites.DecodeUnkownBg();
}

} // namespace vistrel::scenes
