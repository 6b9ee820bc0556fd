#pragma once

#include "engine/base/Single.h"

namespace vistrel::museum {

struct MuseumPets : Single<MuseumPets> {
    bool isCalling = false; // one has become sad since the player last looked
};

} // namespace vistrel::museum
