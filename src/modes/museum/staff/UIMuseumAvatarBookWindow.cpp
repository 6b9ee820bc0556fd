#include "modes/museum/staff/UIMuseumAvatarBookWindow.h"

#include "core/config/MuseumStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/staff/AvatarResources.h"
#include "modes/museum/staff/Recruitment.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr const char* formatStr = "{0}\n({1})";

} // namespace

WindowContext UIMuseumAvatarBookWindow::SampleContext() {
    MuseumCommon::ReadTablesIfMissing();
    return {};
}

void UIMuseumAvatarBookWindow::InitWindowOnAwake() {
    list = Field("list");
    freeGetBtn = OnClick("Container/freeGetBtn", [this] { FreeBtnClick(); });
    adBtn = OnClick("Container/adBtn", [this] { AdGetBtnClick(); });
    freeText = Child<Label>("Container/freeGetBtn/Text");
    adText = Child<Label>("Container/adBtn/Row/Text");
    for (const MuseumAvatarQuality quality : AvatarResources::bestFirst)
        AddGroup(quality);
}

void UIMuseumAvatarBookWindow::AddGroup(MuseumAvatarQuality quality) {
    const std::vector<AvatarConfig> members = AvatarResources::OfQuality(quality);
    if (members.empty())
        return;
    avatarTitlePair[quality] = &AvatarResources::AddHeader(*list, quality);
    Node& grid = MuseumResources::Instantiate("staff/HeadGrid", *list);
    for (const AvatarConfig& member : members) {
        Node& head = MuseumResources::Instantiate("staff/AvatarHead", grid);
        head.name = Concat("Head_", member.ID);
        head.Child<Image>("headImg")->sprite = AvatarResources::GetSpriteWithName(member.iconName);
        head.Get<Button>()->onClick.Add(this, [this, index = avatarConfigs.size()] { ShowAvatarInfo(index); });
        headPairs[member.ID] = &head;
        avatarConfigs.push_back(member);
    }
}

void UIMuseumAvatarBookWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    for (const AvatarConfig& member : avatarConfigs)
        MuseumStore::I().museumAvatarSaveData.avatarPairs.emplace(member.ID, 0);
    Recruitment::CheckAllowances();
    RefreshText();
    Video(0).ReportShown();
}

void UIMuseumAvatarBookWindow::RefreshText() {
    UpdateLevels();
    UpdateFreeBtn();
    UpdateAdBtn();
}

void UIMuseumAvatarBookWindow::Update() {
    if (beginFreeTiming)
        UpdateFreeBtn();
}

Action UIMuseumAvatarBookWindow::DefaultChoice() {
    return [] { MuseumEventManager::I().ContinueStaffTutorial(); };
}

void UIMuseumAvatarBookWindow::UpdateLevels() {
    for (const auto& [id, head] : headPairs) {
        const int level = AvatarResources::LevelOf(id);
        head->Child<Image>("headImg")->grey = level == 0;
        head->Child("Level")->SetActive(level > 0);
        head->Child<Label>("Level/Text")->SetText(Format("+{0}", level));
    }
    for (const auto& [quality, title] : avatarTitlePair) {
        const std::vector<AvatarConfig> members = AvatarResources::OfQuality(quality);
        const auto isRecruited = [](const AvatarConfig& member) { return AvatarResources::LevelOf(member.ID) > 0; };
        AvatarResources::ShowHeader(*title, quality,
                                    Format("({0}/{1})", std::ranges::count_if(members, isRecruited), members.size()));
    }
}

void UIMuseumAvatarBookWindow::UpdateFreeBtn() {
    const int64_t wait = Recruitment::SecondsUntilFree();
    const std::string text = GameUtility::GetText("Avatar_freeget");
    beginFreeTiming = wait > 0;
    freeGetBtn->GetNode().Get<Image>()->SetSprite(beginFreeTiming ? "ui/button_grey" : "ui/button_green");
    freeText->SetText(beginFreeTiming ? Format(formatStr, text, MuseumCommon::SetTimeText(wait)) : text);
}

void UIMuseumAvatarBookWindow::UpdateAdBtn() {
    const int left = Recruitment::VideosLeft();
    adBtn->GetNode().Get<Image>()->SetSprite(left > 0 ? "ui/button_blue" : "ui/button_grey");
    adText->SetText(Format(formatStr, GameUtility::GetText("Avatar_adget"), left));
}

void UIMuseumAvatarBookWindow::FreeBtnClick() {
    const AvatarConfig* member = beginFreeTiming ? nullptr : Recruitment::Extract();
    if (!member)
        return;
    AdjustHelper::SendMuseumBtnDepthReport("managerfree");
    ShowResult(Recruitment::Enlist(*member, false), true);
}

VideoOffer UIMuseumAvatarBookWindow::Video(int staffID) {
    return MuseumVideo(AdDefine::AD_MuseumAvatarBook, "manager_draw",
                       {.reward_num = 6, .reward_num_sub = Concat(staffID)});
}

// The member is drawn before the video, whose reports name it.
void UIMuseumAvatarBookWindow::AdGetBtnClick() {
    const AvatarConfig* drawn = Recruitment::VideosLeft() > 0 ? Recruitment::Extract() : nullptr;
    if (!drawn)
        return;
    const auto enlist = [book = Ref(this), member = *drawn] {
        AvatarEnlistContextData result = Recruitment::Enlist(member, true);
        if (book)
            book->ShowResult(std::move(result), false);
    };
    WatchAD = true;
    AdjustHelper::SendMuseumBtnDepthReport("managerad");
    Video(drawn->ID).Ask({.pay = enlist});
}

// The heads keep their old looks until the flash has covered them.
void UIMuseumAvatarBookWindow::ShowResult(AvatarEnlistContextData result, bool coversBook) {
    UpdateFreeBtn();
    UpdateAdBtn();
    result.callBack = WhileAlive(this, [this] { UpdateLevels(); });
    if (coversBook)
        result.bookPanelCloseCall = WhileAlive(this, [this](bool shown) { m_ContainerRect->SetActive(shown); });
    UICenterMasterManager::I().ShowWindow(WindowID_MuseumAvatarEnlist, std::move(result));
}

void UIMuseumAvatarBookWindow::ShowAvatarInfo(int index) {
    m_ContainerRect->SetActive(false);
    UICenterMasterManager::I().ShowWindow(
        WindowID_MuseumAvatarInfo,
        AvatarInfoContextData{.avatars = avatarConfigs, .curAvatarIndex = index, .closeCall = WhileAlive(this, [this] {
                                                                                     m_ContainerRect->SetActive(true);
                                                                                 })});
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIMuseumAvatarBookWindow>();
