// What the page brings up as the museum grows: exhibits, sets, buttons and lessons.

#include "modes/museum/page/MuseumRect.h"

#include "core/base/ABTests.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/reports/AdjustHelper.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/pets/MuseumPets.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using enum MuseumTutorials::Lesson;

bool IsDone(int lesson) {
    return SystemDefine::CompletedMuseumTutorial(lesson);
}

} // namespace

void MuseumRect::UnlockWonExhibits() {
    constexpr int allStars = 3;
    std::set<std::string> won;
    for (const auto& level : LevelStore::I().levelInfos_decode.infos) {
        const std::string head = StringExtension::Head(level->levelName);
        for (const std::vector<int>* clips : {&level->foundClips, &level->foundClipsCache})
            for (const int clip : *clips)
                won.insert(Concat(head, "_", clip));
        if (level->starCount >= allStars)
            won.insert(head + "_painting");
    }
    for (MuseumThingsInfo& thing : MuseumStore::I().webMuseumThingsInfos.infos) {
        const WebMuseumThingsConfig* row = MuseumStore::I().GetWebMuseumThingsConfig(thing.id);
        if (!row)
            continue;
        // A goal may have been given another number since the entry was made.
        thing.name = row->name;
        thing.name_id = row->name_id;
        if (won.contains(thing.name_id) && !std::exchange(thing.unlock, true))
            AdjustHelper::SendMuseumDepthReport("unlockAlbum", "", Concat(thing.id));
    }
    MuseumStore::I().WriteMuseumThingsInfos();
}

void MuseumRect::ShowInTurn(std::function<bool()> show) {
    UnaskedQueue::I().Add(this, [this, show] { return isOpened && show(); });
}

void MuseumRect::CheckShowUIMuseumGroupTipWindow() {
    ShowInTurn([this] {
        if (!IsDone(Opening))
            return false;
        if (MuseumEvents::I().CheckEventTutorail())
            return true;
        CheckDecoration();
        return CheckPet() || ShowUIMuseumGroupTipWindow();
    });
}

bool MuseumRect::ShowUIMuseumGroupTipWindow() {
    if (ABTest_022::ContainNewAvatar())
        return false;
    const auto isOwned = [](int id) {
        const MuseumThingsInfo* thing = MuseumStore::I().GetMuseumThingsInfo(id);
        return thing && thing->unlock;
    };
    MuseumTipGroupContextData tip;
    for (const WebMuseumThingsGroupConfig& book : MuseumStore::I().webMuseumThingsGroupConfig)
        for (const GroupInfo& set : book.infos)
            if (!MuseumStore::I().HasMuseumGroupInfo(set.group_id) && std::ranges::all_of(set.item, isOwned)) {
                tip.newInfos.push_back({book.id, set});
                MuseumStore::I().webGroupInfos.infos.push_back(set);
            }
    if (tip.newInfos.empty())
        return false;
    MuseumStore::I().WriteMuseumGroupInfos();
    ChangeAllFloorSpeed();
    UICenterMasterManager::I().ShowWindow(WindowID_MuseumGroupTipWindow, std::move(tip));
    return true;
}

// Buttons

WindowID MuseumRect::StaffWindow() {
    return ABTest_022::ContainNewAvatar() ? WindowID_Avatar2Window : WindowID_MuseumAvatarBook;
}

WindowID MuseumRect::PetWindow() {
    return ABTest_022::ContainNewPet() ? WindowID_Pet2Window : WindowID_PetWindow;
}

void MuseumRect::SetDecorationBtns() {
    decorationBtn->SetNodeActive(IsDone(Decoration));
}

void MuseumRect::SetPetBtns() {
    const bool isSecond = ABTest_022::ContainNewPet();
    const bool isOpen = isSecond ? Pet2Helper::CheckPet2Unlock() : IsDone(Pets);
    PetBtn->SetNodeActive(isOpen);
    PetBtn->GetNode().Child("RedDot")->SetActive(MuseumPets::I().isCalling);
    m_GashaponBtn->SetNodeActive(isOpen && isSecond);
    petTaskBtn->SetNodeActive(isOpen);
}

void MuseumRect::SetAdminAndGroupBtns(bool forceShow) {
    const bool isSecond = ABTest_022::ContainNewAvatar();
    const bool isOpen = isSecond ? Avatar2Helper::CheckAvatar2Unlock() : forceShow || IsDone(Staff);
    groupBtn->SetNodeActive(isOpen && !isSecond);
    SupervisorBtn->SetNodeActive(isOpen);
    if (isSecond)
        Avatar2Helper::CheckHaveCanHireNormalAvatar();
}

// Lessons

void MuseumRect::StartTutorial(int lesson, bool chained) {
    const Action next = WhileAlive(this, [this] { CheckTutorials(true); });
    MuseumTutorials::I().Start({.index = lesson, .onComplete = chained ? next : Action()});
}

// One that runs looks for its own successor.
void MuseumRect::StartInTurn(std::function<bool()> check) {
    if (!MuseumTutorials::I().IsRunning())
        ShowInTurn(std::move(check));
}

void MuseumRect::StartNextLesson() {
    StartInTurn([this] { return CheckTutorials(false); });
}

void MuseumRect::StartLessonOfStand() {
    StartInTurn([this] {
        return CheckPet() || (!ABTest_022::ContainNewAvatar() && MuseumEvents::I().CheckEventTutorail()) ||
               CheckTutorials(false);
    });
}

void MuseumRect::StartLessonOnPets() {
    StartInTurn([this] { return CheckPet(); });
}

bool MuseumRect::CheckTutorials(bool forceCheck) {
    CheckDecoration();
    if (MuseumTutorials::I().IsRunning() && !forceCheck)
        return true;
    for (const int lesson : {Opening, Funds, FirstFrame})
        if (!IsDone(lesson)) {
            StartTutorial(lesson, true);
            return true;
        }
    if (ABTest_022::ContainNewPet() && !IsDone(Pets2)) {
        if (!Pet2Helper::CheckPet2Unlock())
            return false;
        SystemDefine::WriteMuseumTutorial(Pets2);
        StartTutorial(Pets2, true);
        return true;
    }
    if (ABTest_022::ContainNewAvatar()) {
        if (IsDone(Staff2) || !Avatar2Helper::CheckAvatar2Unlock())
            return false;
        SystemDefine::WriteMuseumTutorial(Staff2);
        StartTutorial(Staff2, false);
        return true;
    }
    const TableInfo* secondTable = MuseumStore::I().GetStand(StandID::Key(1, StandID::firstTable + 1));
    if (IsDone(Staff) || !secondTable || !secondTable->unlock)
        return false;
    SetAdminAndGroupBtns(true);
    RefrenshAllFloorAdminBtn(true);
    StartTutorial(Staff, false);
    return true;
}

void MuseumRect::CheckDecoration() {
    const FloorInfo* second = MuseumStore::I().GetWebMuseumFloorInfosForID(2);
    if (IsDone(Decoration) || !second || (!second->showTime && !second->unlock))
        return;
    MoveToTargetSite(1);
    SystemDefine::WriteMuseumTutorial(Decoration);
    SetDecorationBtns();
}

bool MuseumRect::CheckPet() {
    if (ABTest_022::ContainNewPet() || IsDone(Pets) || MuseumStore::I().GetMaxUnlockFloorID() < 2)
        return false;
    const FloorInfo* second = MuseumStore::I().GetWebMuseumFloorInfosForID(2);
    if (!second || std::ranges::none_of(second->tableInfos, &TableInfo::unlock))
        return false;
    JumpToTheFoot();
    SystemDefine::WriteMuseumTutorial(Pets);
    SetPetBtns();
    StartTutorial(Pets, false);
    return true;
}

bool MuseumRect::CheckAvatarTutorail() {
    if (ABTest_022::ContainNewAvatar())
        return CheckTutorials(false);
    if (IsDone(Staff))
        return false;
    paintingListWindow->HideWindow({});
    JumpToTheFoot();
    CheckTutorials(false);
    return true;
}

// At once, since a lesson measures where things are.
void MuseumRect::JumpToTheFoot() {
    scrolling.Kill();
    freeLayout->SetY(0);
}

Button* MuseumRect::GetFirstFloorUnlockBtn() const {
    const FloorItem* row = GetFloorByID(1);
    return row ? row->lockClick : nullptr;
}

Button* MuseumRect::GetFirstFloorTableUnlockBtn() const {
    return GetFirstFloorTable() ? GetFirstFloorTable()->unlockButton : nullptr;
}

Button* MuseumRect::GetFirstFloorTableLevelAndPutBtn() const {
    return GetFirstFloorTable() ? GetFirstFloorTable()->levelAndPutBtn : nullptr;
}

Button* MuseumRect::GetFirstFloorFrameBtn(int index) const {
    const TableItem* frame = GetStand(1, StandID::firstFrame);
    return !frame ? nullptr : index == 0 ? frame->unlockButton : frame->levelAndPutBtn;
}

Button* MuseumRect::GetFirstFloorAdminBtn() const {
    const FloorItem* row = GetFloorByID(1);
    return row ? row->administratorBtn : nullptr;
}

void MuseumRect::BrustTutorialCoin() {
    if (const FloorItem* row = GetFloorByID(1))
        ProfitManager::I().BrustCoin(row->GetCoinTutorial());
}

// Spares: nothing in the game calls these.
void MuseumRect::CheckTutorial2_2() {
    if (IsDone(Funds) && !IsDone(FirstFrame) && MuseumStore::I().GetStand(StandID::Key(1, StandID::firstFrame)))
        StartTutorial(FirstFrame, false);
}

} // namespace vistrel::museum
