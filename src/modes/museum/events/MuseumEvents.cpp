#include "modes/museum/events/MuseumEvents.h"

#include "core/config/MuseumStore.h"
#include "modes/museum/events/MuseumEventManager.h"

namespace vistrel::museum {

std::unique_ptr<MuseumEvents> MuseumEvents::MakeDefault() {
    return std::make_unique<MuseumEventManager>();
}

double MuseumEvents::GetEventRate() {
    const MuseumEventSaveData& saved = MuseumStore::I().museumEventSaveData;
    return 1 + (saved.EventRate2 + saved.EventRate5) / 100;
}

} // namespace vistrel::museum
