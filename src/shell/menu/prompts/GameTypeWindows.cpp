// The choice of the mode with which the game begins: decode or find hidden.

#include "core/base/ABTests.h"
#include "core/base/GameType.h"
#include "core/base/KeyValueUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/prompts/MenuContexts.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {
namespace {

void ApplyChoice(GameType gameType) {
    if (gameType == GameType::Decode || gameType == GameType::FindHide)
        ABTest_007::SetFromDecodeStart(gameType == GameType::Decode);
    KeyValueUtils::SetInt("ABTest_007_ConfirmPlayModeKey", 0); // nothing in the game reads it
    GameCenterController::I().needRecheck = true;
    // Shown anew, so that its bars and locks follow the choice.
    UICenterMasterManager::I().HideWindowDirectly(WindowID_Menu);
    UICenterMasterManager::I().ShowWindow(WindowID_Menu);
}

} // namespace

// Shows both modes. There is no way out but a choice.
class UIGameTypeSelectWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        ResetAnimation();
        RefreshText();
    }

    void RefreshText() override {
        m_DesText->SetText(GameUtility::GetFormattedText("ABTestUnlock_14", "<color=yellow>3</color>"));
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage,
                .sortID = 1999,
                .windowData = {.showMode = UIWindowShowMode::HideOtherWindow, .forceClearNavigation = true}};
    }

    void InitWindowOnAwake() override {
        m_DesText = Field<Label>("DesText");
        OnClick("DecodeBtn", [this] { CloseWith([] { ApplyChoice(GameType::Decode); }); });
        OnClick("FindHideBtn", [this] { CloseWith([] { ApplyChoice(GameType::FindHide); }); });
        returnPreLogic = [] { return true; };
    }

    Label* m_DesText = nullptr;
};

// Proposes one mode. Declining leads to the window with both.
class UIGameTypeConfirmWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        return GameTypeConfirmWindowContextData{.gameType = static_cast<int>(GameType::Decode)};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        gameType = static_cast<GameType>(context.Get<GameTypeConfirmWindowContextData>().gameType);
        m_Icon->SetSprite(gameType == GameType::FindHide ? "menu/find" : "menu/decode");
        RefreshText();
    }

    void RefreshText() override {
        m_Text->SetText(GameUtility::GetText(gameType == GameType::FindHide ? "ABTestUnlock_11" : "ABTestUnlock_10"));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = fullPage, .sortID = 1999}; }

    void InitWindowOnAwake() override {
        m_Icon = Child<Image>("Container/Scene/ModeIcon");
        m_Text = Child<Label>("Container/Text");
        OnClick("Container/Goto", [this] { CloseWith([chosen = gameType] { ApplyChoice(chosen); }); });
        OnClick("Container/Later", [this] { CloseWindow(); });
    }

    Action DefaultChoice() override {
        return [] { UICenterMasterManager::I().ShowWindow(WindowID_GameTypeSelectWindow); };
    }

    Image* m_Icon = nullptr;
    Label* m_Text = nullptr;
    GameType gameType = GameType::None;
};

template WindowClass ClassOf<UIGameTypeSelectWindow>();
template WindowClass ClassOf<UIGameTypeConfirmWindow>();

} // namespace vistrel
