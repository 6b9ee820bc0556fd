#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

// The switches for music, sound and vibration, as in "Parts/AudioSwitches". They follow the host's changes too.
class AudioSwitches : public Component {
public:
    void Wake() override;

private:
    void SetAudioIcon(bool muteMusic, bool muteSound, bool muteShake);
};

} // namespace vistrel
