#include "core/config/MuseumSaveRecords.h"

namespace vistrel {

void KeepInRange(MuseumAvatarSaveData& r) {
    KeepCountInRange(r.adGetCount);
    KeepCountInRange(r.allGetCount);
    for (auto& [id, level] : r.avatarPairs)
        KeepCountInRange(level);
}

void KeepInRange(FloorInfos& r) {
    for (FloorInfo& floor : r.infos)
        for (auto* stands : {&floor.frameInfos, &floor.tableInfos})
            for (TableInfo& stand : *stands)
                for (int* number : {&stand.id, &stand.stage, &stand.level})
                    KeepCountInRange(*number);
}

void KeepInRange(MuseumTaskSaveInfo& r) {
    KeepCountInRange(r.currentIndex);
}

void KeepInRange(std::vector<Pet2_PetSaveData>& pets) {
    for (Pet2_PetSaveData& pet : pets) {
        KeepCountInRange(pet.cLevel);
        KeepCountInRange(pet.cExp);
    }
}

} // namespace vistrel
