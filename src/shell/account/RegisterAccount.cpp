#include "shell/account/RegisterAccount.h"

#include "core/base/StartUp.h"
#include "engine/scene/Templates.h"
#include "shell/account/AccountManager.h"
#include "shell/account/AccountViews.h"
#include "shell/account/codes/ConversionManager.h"
#include "shell/account/codes/InputFieldCustom.h"
#include "shell/account/profile/ProfileRows.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Settting, "Settting", ClassOf<class UISettingWindow>},
    {WindowID_SelectLang, "SelectLang", ClassOf<class UISelectLangWindow>},
    {WindowID_Share, "Share", ClassOf<class UIShareWindow>},
    {WindowID_Personal, "Personal", ClassOf<class UIPersonalWindow>},
    {WindowID_HeadSetting, "HeadSetting", ClassOf<class UIHeadSettingWindow>},
    {WindowID_Rename, "Rename", ClassOf<class UIRenameWindow>},
    {WindowID_Conversion, "Conversion", ClassOf<class UIConversionWindow>},
    {WindowID_Logout, "Logout", ClassOf<class UILogoutWindow>},
    {WindowID_LogoutIos, "LogoutIos", ClassOf<class UILogoutIosWindow>},
    {WindowID_CommunityWindow, "CommunityWindow", ClassOf<class UICommunityWindow>},
    {WindowID_Personal2, "Personal2", ClassOf<class UIPersonal2Window>},
    {WindowID_AccountSelect, "AccountSelect", ClassOf<class UIAccountSelectWindow>},
    {WindowID_Account, "Account", ClassOf<class UIAccountWindow>},
    {WindowID_AccountConfirmWindow, "AccountConfirmWindow", ClassOf<class UIAccountConfirmWindow>},

    // Spares: nothing in the game opens these.
    {WindowID_Facebook, "Facebook", ClassOf<class UIFacebookWindow>},
};

void RegisterAccount() {
    WindowTable::I().Add(windows);
    StartUp::I().Add([] {
        GameCenterController::I().onStartStep.Add(Owner::None(), [](StartStep step) {
            if (step == StartStep::Conversion)
                ConversionManager::I().Initialize();
            else if (step == StartStep::Account)
                AccountManager::I().Initialize();
        });
    });

    Templates& templates = Templates::I();
    templates.Register<AchievementItem>("AchievementItem");
    templates.Register<InputFieldCustom>("InputFieldCustom");
    templates.Register<MedalItem>("MedalItem");
    templates.Register<NoticePanel>("NoticePanel");
}

} // namespace vistrel
