#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace vistrel {

// Adds a copy of a hidden button to a list. The copy is named after its label, so that scripts find it.
inline void AddLabelledButton(const Node& original, Node& list, const std::string& label, Action action) {
    Node& button = original.Clone(list);
    button.name = label;
    button.SetActive(true);
    button.Child<Label>("Text")->SetText(label);
    button.Get<Button>()->onClick.Add(button, std::move(action));
}

} // namespace vistrel
