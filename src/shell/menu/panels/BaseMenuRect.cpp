#include "shell/menu/panels/BaseMenuRect.h"

#include "shell/windows/widgets/RiseIn.h"

namespace vistrel {

void BaseMenuRect::Show(Action onComplete) {
    SetNodeActive(true);
    entry.Kill();
    entry = RiseIn(this, GetNode()).OnComplete(std::move(onComplete));
}

void BaseMenuRect::Hide() {
    entry.Kill();
    SetNodeActive(false);
}

} // namespace vistrel
