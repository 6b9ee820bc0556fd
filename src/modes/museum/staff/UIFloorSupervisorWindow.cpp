#include "modes/museum/staff/UIFloorSupervisorWindow.h"

#include "core/config/MuseumStore.h"
#include "core/reports/AdjustHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

// Of the template "FloorSupervisorItem".
void FillRow(const Node& row, const AvatarConfig& member) {
    const int level = AvatarResources::LevelOf(member.ID);
    row.Child<Label>("nameText")->SetText(GameUtility::GetText(member.nameKey));
    row.Child<Image>("avatar_head")->sprite = AvatarResources::GetSpriteWithName(member.iconName);
    row.Child<Label>("avatar_head/Level/Text")->SetText(Format("+{0}", level));
    std::vector<SkillSlot> skills = AvatarResources::DescribeSlots(member.ID, level);
    std::erase_if(skills, [](const SkillSlot& slot) { return slot.isLocked; });
    for (size_t i = 0; Image * icon : row.Child("skillList")->GetAll<Image>()) {
        icon->SetNodeActive(i < skills.size());
        if (i < skills.size())
            icon->sprite = AvatarResources::GetSpriteWithName(skills[i++].iconName);
    }
}

} // namespace

void UIFloorSupervisorWindow::InitWindowOnAwake() {
    assignedItem = Field("assignedItem");
    list = Field("list");
    assignedItem->Child<Button>("backBtn")->onClick.Add(this, [this] { Recall(); });
    OnClick("Container/gotoBtn", [this] {
        GameCenterController::I().CanPopWindowTwo.Hold(this);
        CloseWith([] { UICenterMasterManager::I().ShowWindow(WindowID_MuseumAvatarBook); });
    });
}

void UIFloorSupervisorWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    currentData = context.Get<MuseumFloorSupervisorContextData>();
    RefreshText();
}

Action UIFloorSupervisorWindow::DefaultChoice() {
    return [] { MuseumEventManager::I().ContinueStaffTutorial(); };
}

void UIFloorSupervisorWindow::RefreshText() {
    const std::vector<int>& assigned = MuseumStore::I().webMuseumFloorInfos.assignedAdmin;
    assignedItem->SetActive(false);
    while (list->ChildCount() > 0)
        list->ChildAt(0).DestroyNow();
    for (const MuseumAvatarQuality quality : AvatarResources::bestFirst)
        for (const AvatarConfig& member : AvatarResources::OfQuality(quality)) {
            if (AvatarResources::LevelOf(member.ID) < 1)
                continue;
            if (std::ranges::find(assigned, member.ID) == assigned.end()) {
                AddFreeRow(member);
            } else if (member.ID == currentData.admin_ID) {
                FillRow(*assignedItem, member);
                assignedItem->SetActive(true);
                lastAssigned = member.ID;
            }
        }
    Layouts::RebuildNow(*list);
    Child("Container/gotoBtn")->SetActive(list->ChildCount() == 0);
}

void UIFloorSupervisorWindow::AddFreeRow(const AvatarConfig& member) {
    Node& row = MuseumResources::Instantiate("FloorSupervisorItem", *list);
    row.name = Concat("Free_", member.ID);
    FillRow(row, member);
    row.Child<Button>("assignBtn")->onClick.Add(this, [this, id = member.ID] { Assign(id); });
}

Button* UIFloorSupervisorWindow::GetFirstAdminAssignBtn() const {
    return list->ChildCount() > 0 ? list->ChildAt(0).Child<Button>("assignBtn") : nullptr;
}

void UIFloorSupervisorWindow::Assign(int staffID) {
    AdjustHelper::SendGalleryControlEvent({.control = 1,
                                           .layer = currentData.floorID,
                                           .control_sub = staffID,
                                           .control_type = 2,
                                           .change_before = lastAssigned,
                                           .change_after = staffID});
    AdjustHelper::SendMuseumDepthReport("managerAssign", Concat(currentData.floorID), Concat(staffID));
    SetMuseumAdmin(staffID, true);
}

void UIFloorSupervisorWindow::Recall() {
    AdjustHelper::SendGalleryControlEvent({.control = 1,
                                           .layer = currentData.floorID,
                                           .control_sub = lastAssigned,
                                           .control_type = 3,
                                           .change_before = lastAssigned});
    SetMuseumAdmin(lastAssigned, false);
}

// The rows are made anew only after the click, so that all who listen to the button still hear it.
void UIFloorSupervisorWindow::SetMuseumAdmin(int staffID, bool assign) {
    if (MuseumRect* page = MuseumRect::I())
        page->SetMuseumAdmin(currentData.floorID, staffID, assign);
    currentData.admin_ID = staffID;
    tween::Delay(this, 0, [this] { RefreshText(); });
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIFloorSupervisorWindow>();
