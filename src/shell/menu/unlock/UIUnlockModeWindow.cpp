#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/menu/unlock/UnlockPopup.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

struct AreaLook {
    PlAreaID area;
    int panelID;
    std::string_view icon;
    std::string_view text; // a key from Art on; no rule announces the areas before it, whose names are not translated
    std::string_view windowReport;
    std::string_view laterReport;
    std::string_view goReport;
};

using enum PlAreaID;

// The first stands for every area that is not listed.
constexpr AreaLook looks[] = {
    {Decode, PanelID::Decode, "museum", "解密模块"},
    {FindHide, PanelID::FindHide, "find", "找隐藏模块"},
    {FindObject, PanelID::FindObj, "find", "寻物模块"},
    {FindDifferent, PanelID::Different, "find", "找茬模块"},
    {FindCrazy, PanelID::Challenge, "challenge", "无限找找找"},
    {PVP, PanelID::Challenge, "challenge", "对战找茬系列"},
    {LimitTime, PanelID::Decode, "challenge", "限时关卡"},
    {Art, PanelID::Museum, "museum", "ABTestUnlock_2", "artguide_popup", "artguide_later_button", "artguide_go_button"},
    {Detective, PanelID::Detective, "detective", "Unlock_tips_10", "detectiveguide_popup",
     "detectiveguide_later_button", "detectiveguide_go_button"},
    {Hallows_2021, PanelID::Decode, "halloween", "Unlock_tips_13", "festivalguide_popup", "festivalguide_later_button",
     "festivalguide_go_button"},
    {Christmas_2021, PanelID::Decode, "christmas", "Unlock_tips_13", "festivalguide_popup",
     "festivalguide_later_button", "festivalguide_go_button"},
    {FixGame, PanelID::FixGame, "fix_game", "FixGame_tips_2"},
    {FindLarge, PanelID::BigMap, "big_map", "Bm_goguide", "bigmap_popup", "not_findlarge"},
    {BlackWhite, PanelID::FindCat, "find_cat", "FindCat_Guide_6", "", "not_findcat"},
    {AIFind, PanelID::AIFind, "clean_room", "CleanRoom_Guide_1", "", "not_ai"},
    {Del2, PanelID::Detective2, "detective", "Unlock_tips_10", "detectiveguide_popup", "not_detective"},
};

const AreaLook& LookOf(int areaID) {
    const AreaLook* look = std::ranges::find(looks, static_cast<PlAreaID>(areaID), &AreaLook::area);
    return look == std::end(looks) ? looks[0] : *look;
}

void ReportButton(std::string_view name) {
    if (!name.empty())
        PlReportHelper::BtnClickReport(name);
}

} // namespace

// Presents a mode that has just opened.
class UIUnlockModeWindow : public UnlockPopup {
public:
    static WindowContext SampleContext() { return UnlockModeContextData{.area_id = static_cast<int>(Art)}; }

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

private:
    void InitWindowOnAwake() override;
    Action DefaultChoice() override { return prompt.closeCallBack; }
    void OnDismissed() override;
    void GotoBtnOnClick() override;

    Node* m_NormalHeadIcon = nullptr;
    Node* m_FestivalHeadIcon = nullptr;
    UnlockModeContextData prompt;
    const AreaLook* look = looks;
};

void UIUnlockModeWindow::InitWindowOnAwake() {
    UnlockPopup::InitWindowOnAwake();
    m_NormalHeadIcon = Child("Container/NormalHeadIcon");
    m_FestivalHeadIcon = Child("Container/FestivalHeadIcon");
}

void UIUnlockModeWindow::ShowWindow(const WindowContext& context) {
    UnlockPopup::ShowWindow(context);
    GameCenterController::I().CanPopWindowTwo.Hold(this); // the back key is no answer
    prompt = context.Get<UnlockModeContextData>();
    look = &LookOf(prompt.area_id);

    const bool isFestival = look->area == Hallows_2021 || look->area == Christmas_2021;
    m_NormalHeadIcon->SetActive(!isFestival);
    m_FestivalHeadIcon->SetActive(isFestival);
    m_ModeIcon->SetSprite(Concat("menu/", look->icon));
    RefreshText();
    if (!look->windowReport.empty())
        PlReportHelper::WindowShowReport(look->windowReport);
}

void UIUnlockModeWindow::RefreshText() {
    m_Text->SetText(look->area < Art ? std::string(look->text) : GameUtility::GetText(look->text));
}

void UIUnlockModeWindow::OnDismissed() {
    if (look->area == FindLarge)
        UnlockModeUtils::ChangeOtherModeBtnReport(UnlockModeUtils::reportDone, SubGameType::FindLarge);
    if (look->area == Art)
        AdjustHelper::SendMuseumBtnDepthReport("art_guide_later");
    ReportButton(look->laterReport);
}

void UIUnlockModeWindow::GotoBtnOnClick() {
    auto* level = dynamic_cast<ILevelWindow*>(UICenterMasterManager::I().GetGameWindow(WindowID_SeventhMode));
    if (look->area == Del2 || look->area == FindLarge)
        UnlockModeUtils::ChangeOtherModeBtnReport(UnlockModeUtils::reportCounting,
                                                  look->area == Del2 ? SubGameType::Detective : SubGameType::FindLarge);
    if (look->area == Art) {
        AdjustHelper::SendMuseumBtnDepthReport("art_guide_go");
        if (level)
            level->SkipIncentiveADOnce();
    }
    ReportButton(look->goReport);

    if (!level || !prompt.gotoCallBack)
        return CloseWith(prompt.gotoCallBack);
    // The way out of the level hides this window.
    level->returnAddAction = [panelID = look->panelID] { OpenTargetPanel(panelID); };
    Lock();
    Invoke(prompt.gotoCallBack);
}

template WindowClass ClassOf<UIUnlockModeWindow>();

} // namespace vistrel
