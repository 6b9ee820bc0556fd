#include "sound/SoundBuilder.h"

#include "sound/Mixer.h"
#include "sound/Score.h"
#include "sound/SoundFile.h"

namespace vistrel {

void BuildSound(const fs::path& source, fs::path name, Outputs& outputs) {
    const Score score = ReadScore(source);
    const StereoSignal signal = MixScore(score);
    ReplaceWith(outputs.Claim(name.replace_extension(score.isMusic ? ".ogg" : ".wav")),
                [&](const fs::path& aside) { (score.isMusic ? WriteOgg : WriteWav)(aside, signal); });
}

} // namespace vistrel
