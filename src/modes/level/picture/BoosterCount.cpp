#include "modes/level/picture/BoosterCount.h"

#include "engine/base/Strings.h"
#include "engine/ui/Label.h"

namespace vistrel {

// It may be told before it has woken.
void BoosterCount::Show(int count, bool unlimited) {
    Child<Label>("Text")->SetText(Concat(times, count));
    Child("Text")->SetActive(!unlimited && count > 0);
    Child("Plus")->SetActive(!unlimited && count <= 0);
    Child("Infinite")->SetActive(unlimited);
}

} // namespace vistrel
