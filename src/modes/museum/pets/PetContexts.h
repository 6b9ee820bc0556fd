#pragma once

// What the pets' windows are shown with.

#include "core/base/BigNum.h"
#include "core/config/PlayerRecords.h"
#include "shell/windows/WindowData.h"

namespace vistrel::museum {

struct PetContextData : BaseWindowContextData {
    int petIndex = 0; // the id of its row
    Action onCloseWindow;
};

struct PetFreeContextData : BaseWindowContextData {
    PetItemModel petItemModel;
    Action onCloseWindow;
};

struct MuseumPetMoodGetGoldWindowContextData : BaseWindowContextData {
    int petid = 0;
    BigNum gold; // it has been paid already
};

struct Pet2DetailContextData : BaseWindowContextData {
    int id = 0;
};

struct Pet2LevelUpContextData : BaseWindowContextData {
    int id = 0;
    int clevel = 0; // the new one
};

struct Pet2AcquireFoodContextData : BaseWindowContextData {
    std::vector<int> foodList;
    Action onCloseWindow;
};

} // namespace vistrel::museum
