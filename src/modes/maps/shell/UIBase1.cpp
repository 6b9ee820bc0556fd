#include "modes/maps/shell/UIBase1.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/DropDown.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {

void UIBase1::LoadAllChildren() {
    Remember(GetNode());
}

void UIBase1::Remember(Node& node) {
    Dic_Children.try_emplace(node.name, node);
    for (const auto& child : node.Children())
        Remember(*child);
}

Node* UIBase1::GetChild(std::string_view childName) const {
    const auto found = Dic_Children.find(childName);
    return found == Dic_Children.end() ? nullptr : found->second.Get();
}

Node& UIBase1::RequireChild(std::string_view childName) const {
    Node* child = GetChild(childName);
    return child ? *child : *Child(childName);
}

void UIBase1::RegButtonEvent(std::string_view childName, Action onClick, bool needScale) {
    if (!GetChild(childName))
        return;
    Button& button = Require<Button>(childName);
    // Its sound and its bounce are the application's own.
    button.silent = true;
    button.pressedScale = 1;
    button.onClick.Add(this, [&node = button.GetNode(), needScale, onClick = std::move(onClick)] {
        if (needScale)
            CommonUtils::ShowButtonScaleAni(node);
        AppStart* app = AppStart::Instance();
        if (app)
            app->PlayEffectAudio(SoundEffectDef::Eff_Button);
        if (!app || !app->AreButtonsLocked())
            Invoke(onClick);
    });
}

void UIBase1::SetText(std::string_view childName, std::string content) {
    if (GetChild(childName))
        Require<Label>(childName).SetText(std::move(content));
}

void UIBase1::SetTextKey(std::string_view childName, std::string_view key) {
    SetText(childName, AppStart::GetI18nContent(key));
}

void UIBase1::SetSprite(std::string_view childName, SpritePtr sprite, bool setNativeSize) {
    Image* image = GetChild<Image>(childName);
    if (!image)
        return;
    image->sprite = std::move(sprite);
    if (setNativeSize)
        image->SetNativeSize();
}

void UIBase1::SetChildActive(std::string_view childName, bool active) {
    if (Node* child = GetChild(childName))
        child->SetActive(active);
}

void UIBase1::RegDropDown(std::string_view childName, std::function<void(int)> onDropDown, int defaultValue) {
    if (DropDown* dropDown = GetChild<DropDown>(childName)) {
        dropDown->onValueChanged.Add(this, std::move(onDropDown));
        dropDown->SetValue(defaultValue);
    }
}

void UIBase1::AddDropDown(std::string_view childName, std::string option) {
    if (DropDown* dropDown = GetChild<DropDown>(childName)) {
        dropDown->options.push_back(std::move(option));
        dropDown->SetValue(dropDown->Value());
    }
}

void UIBase1::ClearDropDown(std::string_view childName) {
    if (DropDown* dropDown = GetChild<DropDown>(childName)) {
        dropDown->options.clear();
        dropDown->SetValue(0);
    }
}

} // namespace vistrel::maps
