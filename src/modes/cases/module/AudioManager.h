#pragma once

namespace vistrel::cases {

// The module's sounds. While the player has sounds switched off none starts, and switching them off ends all.
class AudioManager {
public:
    static void FixPlaySoundState(bool canPlay);
    static void PlaySound(const char* clip);
    static void StopSound();
};

} // namespace vistrel::cases
