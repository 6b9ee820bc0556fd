#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"

#include <map>

namespace vistrel::maps {

// The base of the application's panels and cells, which reach their nodes by bare name: the first of a name, depth
// first. A name that the panel lacks is no error: nothing is found, and nothing is set.
class UIBase1 : public Component {
public:
    // Its owner calls it once, after making the panel.
    virtual void Init() { LoadAllChildren(); }
    virtual void Show(bool /*flag*/) {}

    // Adds the names that are new.
    void LoadAllChildren();
    Node* GetChild(std::string_view childName) const;
    template <class T> T* GetChild(std::string_view childName) const {
        const Node* child = GetChild(childName);
        return child ? child->Get<T>() : nullptr;
    }
    // For a node, or its component, that the panel cannot do without: throws when it is missing.
    template <class T = Node> T& Require(std::string_view childName) const {
        Node& child = RequireChild(childName);
        if constexpr (std::same_as<T, Node>)
            return child;
        else
            return *Ref<T>(child.Get<T>());
    }

    // Adds a listener to the child's Button. A click sounds and bounces, and acts unless a guide step locks it.
    void RegButtonEvent(std::string_view childName, Action onClick, bool needScale = true);
    void SetText(std::string_view childName, std::string content);
    // The text of that key, in the present language.
    void SetTextKey(std::string_view childName, std::string_view key);
    void SetSprite(std::string_view childName, SpritePtr sprite, bool setNativeSize = false);
    void SetChildActive(std::string_view childName, bool active);

    // For a child with a DropDown.
    void RegDropDown(std::string_view childName, std::function<void(int)> onDropDown, int defaultValue = -1);
    void AddDropDown(std::string_view childName, std::string option);
    void ClearDropDown(std::string_view childName);

private:
    Node& RequireChild(std::string_view childName) const;
    void Remember(Node& node);

    std::map<std::string, Ref<Node>, std::less<>> Dic_Children;
};

} // namespace vistrel::maps
