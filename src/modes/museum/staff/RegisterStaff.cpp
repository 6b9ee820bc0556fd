#include "modes/museum/staff/RegisterStaff.h"

#include "core/config/MuseumStore.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel::museum {

constexpr WindowRow staffWindows[] = {
    {WindowID_MuseumAvatarBook, "MuseumAvatarBook", ClassOf<class UIMuseumAvatarBookWindow>},
    {WindowID_MuseumAvatarInfo, "MuseumAvatarInfo", ClassOf<class UIMuseumAvatarInfoWindow>},
    {WindowID_MuseumAvatarEnlist, "MuseumAvatarEnlist", ClassOf<class UIMuseumAvatarEnlistWindow>},
    {WindowID_MuseumFloorSupervisorWindow, "MuseumFloorSupervisorWindow", ClassOf<class UIFloorSupervisorWindow>},
    {WindowID_Avatar2Window, "Avatar2Window", ClassOf<class UIAvatar2WIndow>},
};

void RegisterStaff() {
    using Text = const std::string&;
    WindowTable::I().Add(staffWindows);

    auto& values = ScriptVocabulary::I().values;
    values["staff.recruits"].get = [](Text) { return Concat(MuseumStore::I().museumAvatarSaveData.allGetCount); };
    values["staff.level"].get = [](Text id) { return Concat(AvatarResources::LevelOf(Script::Integer(id))); };
    values["staff.level"].set = [](Text id, Text level) {
        MuseumStore& store = MuseumStore::I();
        store.museumAvatarSaveData.avatarPairs[Script::Integer(id)] = Script::Integer(level);
        store.WriteMuseumAvatarData();
    };
    values["staff.supervisor"].get = [](Text id) {
        const FloorInfo* floor = MuseumStore::I().GetWebMuseumFloorInfosForID(Script::Integer(id));
        return Concat(floor ? floor->admin_ID : 0);
    };
    values["staff.state"].get = [](Text id) {
        return Concat(static_cast<int>(Avatar2Helper::GetAvatarState(Script::Integer(id))));
    };
}

} // namespace vistrel::museum
