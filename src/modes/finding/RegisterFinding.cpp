#include "modes/finding/RegisterFinding.h"

#include "engine/scene/Templates.h"
#include "modes/finding/FindingCommands.h"
#include "modes/finding/Guides.h"
#include "modes/finding/objects/FindObjItem.h"
#include "modes/finding/objects/FindObjRect.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_SixthMode, "SixthMode", ClassOf<class FindObjGameWindow>},
};

void RegisterFinding() {
    WindowTable::I().Add(windows);
    RegisterFindingGuides();
    RegisterFindingCommands();

    Templates& templates = Templates::I();
    templates.Register<FindObjItem>("FindObjItem");
    templates.Register<FindObjRect>("FindObjRect");
}

} // namespace vistrel
