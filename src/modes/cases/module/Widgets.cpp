#include "modes/cases/module/Widgets.h"

#include "engine/ui/Label.h"
#include "modes/cases/module/BuildConfig.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::cases {

void ShowHearts(Node& row, int count) {
    constexpr float emptyAlpha = 0.35f;
    for (int index = 0; index < row.ChildCount(); ++index) {
        Image& heart = *row.ChildAt(index).Get<Image>();
        heart.grey = index >= count;
        heart.SetAlpha(heart.grey ? emptyAlpha : 1);
    }
}

void ShowCropped(Image& image, SpritePtr picture, int alignment) {
    if (!picture)
        return;
    Node& node = image.GetNode();
    const Vec2 room = node.Parent()->Size();
    const float height = room.x * picture->Size().y / picture->Size().x;
    const float spare = (height - room.y) / 2;
    node.SetSize({room.x, height});
    node.SetY(alignment == CaseEntry::Bottom ? spare : alignment == CaseEntry::Top ? -spare : 0);
    node.SetActive(true);
    image.sprite = std::move(picture);
}

void LangLabel::OnLangChange(const std::string&) {
    GetNode().Get<Label>()->SetText(GameUtility::GetText(labelKey));
}

void LangLabel::OnEnable() {
    GlobalManager::I().AddLangCallback(this);
    OnLangChange({});
}

void VideoButton::Wake() {
    GlobalManager::I().AddVideoStateListener(this);
    OnVideoStateChange(GlobalManager::HasVideo());
}

} // namespace vistrel::cases
