#include "shell/shop/Payment.h"

#include "core/reports/PlReportHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

bool Payment::SpendMagnifier() {
    if (PropsHelper::GetProp_Glass() < 1)
        return false;
    PropsHelper::Spend(PropID::Glass, {.place = "step_level_prop"});
    return true;
}

} // namespace vistrel
