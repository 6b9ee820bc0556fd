#include "modes/level/views/Celebration.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "shell/windows/effects/EffectManager.h"

namespace vistrel {

void Celebration::Found(const std::vector<Vec2>& places) {
    AudioManager::I().PlaySound(AudioName::FindItem);
    for (const Vec2 place : places)
        EffectManager::I().PlayStarBoomParticle(place);
}

void Celebration::Fly(Flight flight) {
    const auto land = [to = flight.to, onLanded = std::move(flight.onLanded)] {
        Land(to);
        Invoke(onLanded);
    };
    EffectManager::I().PlayStarMoveParticle(flight.from, flight.to, std::move(flight.owner), land,
                                            std::move(flight.picture), flight.pictureSize);
}

void Celebration::Land(Vec2 entry) {
    EffectManager::I().PlayStarBoomParticle(entry);
}

} // namespace vistrel
