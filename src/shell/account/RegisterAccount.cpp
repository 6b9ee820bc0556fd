#include "shell/account/RegisterAccount.h"

#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Settting, "Settting", ClassOf<class UISettingWindow>},
    {WindowID_SelectLang, "SelectLang", ClassOf<class UISelectLangWindow>},
};

void RegisterAccount() {
    WindowTable::I().Add(windows);
}

} // namespace vistrel
