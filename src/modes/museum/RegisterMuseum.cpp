#include "modes/museum/RegisterMuseum.h"

#include "core/base/StartUp.h"
#include "core/content/CheckedTable.h"
#include "modes/museum/CheckMuseumTables.h"
#include "modes/museum/MuseumResidents.h"
#include "modes/museum/MuseumUpkeep.h"

namespace vistrel {

void RegisterMuseum() {
    ContentChecks::I().Add(CheckMuseumTables);
    StartUp::I().Add([] {
        MuseumUpkeep::I();
        MuseumResidents::I();
    });
}

} // namespace vistrel
