#include "app/devtools/LabelledButton.h"
#include "app/devtools/trials/TestScenes.h"
#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "core/time/TimeUtility.h"
#include "engine/data/Preferences.h"
#include "engine/dev/Machine.h"
#include "engine/scene/Templates.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "modes/stories/DetectiveManager.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/bars/MenuTopContent.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

// Each of these changes or reads something, and gives the tip that says so.

std::string EnableDebuger() {
    bool& enabled = Debuger::I().EnableLog;
    enabled = !enabled;
    return enabled ? "开启了Vexel开发日志" : "关闭了Vexel开发日志";
}

std::string SetUserOld() {
    constexpr const char* key = "Player_Type";
    Preferences::I().SetInt(key, Preferences::I().GetInt(key, 1) == 1 ? 2 : 1);
    return SystemDefine::IsOldPlayer() ? "设置为了老玩家" : "设置成了新玩家";
}

std::string CHeckNextwork() {
    constexpr const char* texts[] = {"用户网络无法连接", "网络可通过运营商数据网络连接 ", "网络可通过WiFi连接"};
    return Concat("Vexel判定:", texts[static_cast<int>(machine::NetworkReachability())]);
}

std::string ChangeTimeSys() {
    TimeSystem::ForbidCheck(!TimeSystem::IsForbidCheck());
    return TimeSystem::IsForbidCheck() ? "关闭了时间防作弊" : "开启了时间防作弊";
}

std::string ResetAllDel2Tul() {
    stories::DetectiveManager::ClearTul();
    return "已重置侦探2所有教程";
}

std::string UnlockAllMaps() {
    const bool unlock = !BigMapMiddlewareUtil::IsUnlockAllLevel();
    BigMapMiddlewareUtil::SetUnlockAllLevel(unlock);
    return unlock ? "已解锁全部地图" : "已恢复地图解锁条件";
}

void AddMenuTestButton() {
    static constexpr int stars = 880;
    const UIMenuWindow* menu = UIMenuWindow::Find();
    if (!menu || menu->GetNode().Find("MenuTestBtn"))
        return;
    Node& button = Templates::I().Instantiate("UIPrefab/Developer/MenuTestBtn", menu->GetNode());
    button.Get<Button>()->onClick.Add(button, [menu] {
        PlayerStore::I().SetPVPModeStarCount(stars);
        menu->GetNode().GetAll<MenuTopContent>().at(0)->FreshLevelState();
        UICenterMasterManager::I().ShowWindow(
            WindowID_CommonTip, CommonTipWindowContextData{.titleStr = "测试",
                                                           .desStr = Format("已将pvp找茬通关星星数设置为{0}", stars),
                                                           .btnStr = "确定"});
    });
}

} // namespace

// The developers' panel: switches, and the way to every window, guide and test scene. Its texts are not translated.
class UIDebugWindow : public UIPopupWindow {
private:
    void InitWindowOnAwake() override {
        m_Item = Field("m_Item");
        m_Root = Field("m_Root");
        m_Tip = Field("m_Tip");
        m_TipText = Field<Label>("m_TipText");
        m_TipCloseBtn = OnClick("m_TipCloseBtn", [this] { m_Tip->SetActive(false); });

        MakeSwitch("开启日志", EnableDebuger);
        MakeSwitch("设置新/老用户", SetUserOld);
        MakeSwitch("Vexel查看网络连接", CHeckNextwork);
        MakeSwitch("开启/关闭时间防作弊", ChangeTimeSys);
        MakeSwitch("重置侦探2所有教程", ResetAllDel2Tul);
        MakeSwitch("解锁全部地图", UnlockAllMaps);
        MakeBtn("清除免广告", PurchaseManager::ClearTakeOutAd);
        MakeBtn("Windows", [this] { ListWindows(); });
        MakeBtn("Guides", [this] { ListGuides(); });
        MakeBtn("Test scenes", [this] { ListTestScenes(); });
        MakeOpener("Menu test button", AddMenuTestButton);
    }

    void MakeBtn(const std::string& label, Action action) {
        AddLabelledButton(*m_Item, *m_Root, label, std::move(action));
    }

    void MakeSwitch(const std::string& label, std::string (*press)()) {
        MakeBtn(label, [this, press] {
            if (GameCenterController::I().CanClickBtn())
                ShowTipWindow(press());
        });
    }

    void MakeOpener(const std::string& label, Action open) {
        MakeBtn(label, [this, open = std::move(open)] { CloseWith(open); });
    }

    void ListWindows() {
        m_Root->DestroyChildren();
        std::map<WindowID, std::string_view> names;
        for (const WindowRow& row : WindowTable::I().Rows())
            names[row.id] = row.name;
        for (const auto& [id, name] : names)
            MakeOpener(Concat(id, " ", name), [id] { OpenSampleWindow(id); });
    }

    void ListGuides() {
        m_Root->DestroyChildren();
        for (const auto& [id, guide] : GuideTable::I().All())
            MakeOpener(Concat("Guide ", id),
                       [id] { GameCenterController::I().GetTutorialWindow().ShowWindow({.index = id}); });
        // These need the museum's page to be open.
        using museum::MuseumTutorials;
        for (int id = MuseumTutorials::Opening; id <= MuseumTutorials::FirstHire; ++id)
            MakeOpener(Concat("Museum lesson ", id), [id] { MuseumTutorials::I().Start({.index = id}); });
    }

    void ListTestScenes() {
        m_Root->DestroyChildren();
        for (const char* name : trials::testScenes)
            MakeOpener(name, [name] { trials::OpenTestScene(name); });
    }

    void ShowTipWindow(std::string text) {
        constexpr float readSeconds = 1;
        constexpr float staySeconds = 3;
        m_Tip->SetActive(true);
        m_TipText->SetText(std::move(text));
        m_TipCloseBtn->SetEnabled(false);
        tween::Sequence(this)
            .Wait(readSeconds)
            .Call([this] { m_TipCloseBtn->SetEnabled(true); })
            .Wait(staySeconds)
            .Call([this] { m_Tip->SetActive(false); });
    }

    Node* m_Item = nullptr;
    Node* m_Root = nullptr;
    Node* m_Tip = nullptr;
    Label* m_TipText = nullptr;
    Button* m_TipCloseBtn = nullptr;
};

template WindowClass ClassOf<UIDebugWindow>();

} // namespace vistrel
