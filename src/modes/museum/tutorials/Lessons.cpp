#include "modes/museum/tutorials/Lessons.h"

#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/floors/TableItem.h"

namespace vistrel::museum {

Routine RunLesson(int index, Overlay& overlay) {
    using enum MuseumTutorials::Lesson;
    constexpr Routine (*lessons[])(Overlay&) = {
        Tutorial_First, Tutorial_Second,          Tutorial_Second2, Tutorial_Third, Tutorial_Event, Tutorial_Decoration,
        Tutorial_Pet,   Tutorial_StartFromMuseum, Tutorial_Pet2,    Tutorial_10,    Tutorial_11,    Tutorial_12,
        Tutorial_13};
    if (index < Opening || index > FirstHire)
        co_return;
    // During these three the museum goes on as usual.
    if (index != Event && index != Decoration && index != Pets)
        ProfitManager::I().TutorialBegin();
    co_await lessons[index - Opening](overlay);
}

const FloorInfo& FirstFloor() {
    if (const FloorInfo* floor = MuseumStore::I().GetWebMuseumFloorInfosForID(1))
        return *floor;
    throw Overlay::EarlyEnd();
}

const TableInfo& FirstFloorStand(int id) {
    if (const TableInfo* stand = MuseumStore::I().GetStand(StandID::Key(1, id)))
        return *stand;
    throw Overlay::EarlyEnd();
}

bool HasSecondFloor() {
    return MuseumStore::I().IsFloorUnlocked(2);
}

void ForbidStands(bool forbid) {
    if (const FloorItem* row = Page().GetFloorByID(1))
        for (TableItem* stand : row->GetNode().GetAll<TableItem>())
            stand->ForbidInteract(forbid);
}

} // namespace vistrel::museum
