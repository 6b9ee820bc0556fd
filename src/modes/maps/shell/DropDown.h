#pragma once

#include "engine/ui/Button.h"

namespace vistrel::maps {

// A choice for the developers' controls: the label below it shows the option, and a tap goes on to the next.
class DropDown : public Button {
public:
    std::vector<std::string> options;
    Signal<int> onValueChanged;

    int Value() const { return value; }
    // Brought into the options' range.
    void SetValue(int index);

    void Wake() override;

private:
    int value = 0;
};

} // namespace vistrel::maps
