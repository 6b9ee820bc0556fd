#include "modes/maps/shell/DropDown.h"

#include "engine/ui/Label.h"

namespace vistrel::maps {

void DropDown::Wake() {
    Button::Wake();
    onClick.Add(this, [this] { SetValue(value + 1 < std::ssize(options) ? value + 1 : 0); });
}

void DropDown::SetValue(int index) {
    index = std::max(std::min<int>(index, std::ssize(options) - 1), 0);
    for (Label* label : GetNode().GetAll<Label>())
        label->SetText(options.empty() ? "" : options[index]);
    if (std::exchange(value, index) != index)
        onValueChanged.Emit(value);
}

} // namespace vistrel::maps
