#include "modes/level/views/ShowingItem_FindObj.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"

namespace vistrel {

void ShowingItem_FindObj::Wake() {
    ShowingItem::Wake();
    m_Name = Child<Label>("Name");
    m_TipBtn = GetNode().Get<Button>();
    m_TipBtn->onClick.Add(this, [this] { onTap.Emit(); });
}

void ShowingItem_FindObj::LoadSprite(int clipId, SpritePtr sprite) {
    ShowingItem::LoadSprite(clipId, std::move(sprite));
    // An icon is named after its target.
    if (std::string& name = GetNode().name; name.ends_with("-d"))
        name.resize(name.size() - 2);
    RefreshText();
}

// A level from the cloud may hold things that this version has no name for.
void ShowingItem_FindObj::RefreshText() {
    m_Name->SetText(I18n::I().GetTextOrNull("Obj_" + GetNode().name).value_or(""));
}

void ShowingItem_FindObj::ShowCompleted(bool value) {
    ShowingItem::ShowCompleted(value);
    m_TipBtn->interactable = !value;
    m_Name->SetAlpha(value ? completedAlpha : 1);
}

} // namespace vistrel
