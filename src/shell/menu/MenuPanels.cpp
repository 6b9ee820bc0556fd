#include "shell/menu/MenuPanels.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"

namespace vistrel {

template class Single<MenuPanels>;
namespace {

using enum ModeFamily;

int DetectiveCondition() {
    constexpr int usual = 5;
    const int saved = SystemDefine::IsOldPlayer() ? ABTest_030::GetDelUnlockCondition() : usual;
    return saved < 0 ? usual : saved;
}

bool DoorsAreOpen() {
    return Settings::I()["modes.openDoors"].AsBool();
}

bool HasBothDetectives() {
    return SystemDefine::IsOldPlayer() || DoorsAreOpen();
}

constexpr PanelCondition detective{&DetectiveCondition, "UnlockMuseumTip"};
constexpr PanelCondition museum{&ABTest_021::GetUnlockMuseumCondition, "UnlockMuseumTip"};
constexpr PanelCondition findHide{&ABTest_007::GetFindHideUnlockCondition, {}, "ABTestUnlock_3"};
constexpr PanelCondition findObj{&ABTest_007::GetFindObjUnlockCondition, {}, "ABTestUnlock_4"};
constexpr PanelCondition different{&ABTest_007::GetDifferentUnlockCondition, {}, "ABTestUnlock_5"};
constexpr PanelCondition challenge{&ABTest_007::GetPvPUnlockCondition, {}, "ABTestUnlock_6"};

constexpr PanelRow panelRows[] = {
    {PanelID::Decode, Decode, "DecodeRect", "Mode3", &Props::unlockDecode, {}, "Menu_Decode", "FirstIntoDecodeMode"},
    {PanelID::Detective, Detective, "DetectiveRect", "Mode_Detective", &Props::unlockDetective, detective,
     "Menu_Detective"},
    {.id = PanelID::Detective2,
     .family = Detective,
     .name = "Detective2Rect",
     .titleKey = "Mode_Detective2",
     .unlockFlag = &Props::unlockDetective,
     .opensAfter = detective,
     .pageEvent = "Menu_Detective",
     .isOffered = &HasBothDetectives},
    {PanelID::Museum, Museum, "MuseumRect", "ABTestUnlock_18", &Props::unlockMuseum, museum, "Menu_Museum"},
    {PanelID::FindHide, Find, "FindHideRect", "Mode1", &Props::unlockFindHide, findHide, "Menu_FindHide",
     "FirstIntoFindHideMode"},
    {PanelID::FindObj, Find, "FindObjRect", "Mode4", &Props::unlockFindObj, findObj, "Menu_FindObject",
     "FirstIntoFindObjMode", SystemDefine::Tutur_FindObj},
    {PanelID::Different, Find, "DifferentRect", "Mode2", &Props::unlockDifferent, different, "Menu_FindDifferent",
     "FirstIntoDifferentMode", SystemDefine::Tutur_Different},
    {.id = PanelID::BigMap,
     .family = Find,
     .name = "BigMapRect",
     .titleKey = "Mode_BigMap",
     .isOffered = &DoorsAreOpen},
    {.id = PanelID::FindCat,
     .family = Find,
     .name = "FindCatRect",
     .titleKey = "Mode_FindCat",
     .isOffered = &DoorsAreOpen},
    {PanelID::Challenge, Challenge, "ChallengeRect", "Battle_Name", &Props::unlockPvP, challenge, "Menu_PVP",
     "FirstIntoPVPMode"},
    {.id = PanelID::AIFind,
     .family = Challenge,
     .name = "AIFindRect",
     .titleKey = "CleanRoom_Name",
     .unlockFlag = &Props::unlockPvP,
     .opensAfter = challenge,
     .isOffered = &DoorsAreOpen},
};

} // namespace

MenuPanels::MenuPanels() : rows(std::begin(panelRows), std::end(panelRows)) {}

void MenuPanels::Add(const PanelRow& row) {
    rows.push_back(row);
}

std::span<const PanelRow> MenuPanels::Rows() {
    return I().rows;
}

const PanelRow* MenuPanels::Find(int id) {
    return FindRow(I().rows, &PanelRow::id, id);
}

std::vector<int> MenuPanels::InFamily(ModeFamily family) {
    std::vector<int> ids;
    for (const PanelRow& row : Rows())
        if (row.family == family && (!row.isOffered || row.isOffered()))
            ids.push_back(row.id);
    if constexpr (!ABTest_030::IsOldDelFirst())
        if (family == Detective)
            std::ranges::reverse(ids);
    return ids;
}

bool MenuPanels::IsOpen(int id) {
    const PanelRow* row = Find(id);
    return row && (!row->unlockFlag || PlayerStore::I().props.*row->unlockFlag);
}

// The panels that are always open stand behind those that are not.
bool MenuPanels::IsOpen(ModeFamily family) {
    return std::ranges::any_of(InFamily(family), [](int id) { return Find(id)->unlockFlag && IsOpen(id); });
}

const Node* MenuPanels::Original(int id) const {
    if (const auto found = substitutes.find(id); found != substitutes.end())
        return found->second.get();
    const PanelRow* row = Find(id);
    return row ? Templates::I().Find(Concat("UIPrefab/Rect/", row->name)) : nullptr;
}

void MenuPanels::Substitute(int id, std::unique_ptr<Node> original) {
    substitutes[id] = std::move(original);
}

} // namespace vistrel
