#include "engine/audio/SoundDevice.h"

#include "engine/Engine.h"
#include "engine/audio/SilentSoundDevice.h"

namespace vistrel {

std::unique_ptr<SoundDevice> SoundDevice::MakeDefault() {
    return Engine::I().IsHeadless() ? std::make_unique<SilentSoundDevice>() : MakeReal();
}

} // namespace vistrel
