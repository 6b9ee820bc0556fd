/*
 * Turns a score into a finished sound: the score is read, mixed to a stereo signal and encoded as
 * Ogg Vorbis for music or WAV for effects. EncodeSound takes the same path through a temporary
 * folder and reads the result back into memory.
 */
#include "sound/SoundBuilder.h"

#include "sound/Mixer.h"
#include "sound/Score.h"
#include "sound/SoundFile.h"

#include <cstdlib>
#include <memory>

namespace vistrel::tools {

void BuildSound(const fs::path& source, fs::path name, Outputs& outputs) {
    const Score score = ReadScore(source);
    const StereoSignal signal = MixScore(score);
    ReplaceWith(outputs.Claim(name.replace_extension(score.isMusic ? ".ogg" : ".wav")),
                [&](const fs::path& aside) { (score.isMusic ? WriteOgg : WriteWav)(aside, signal); });
}

// The sound library writes only files.
ZipEntry EncodeSound(const fs::path& source) {
    std::string folder = fs::temp_directory_path() / "vistrel-sound-XXXXXX";
    // mkdtemp replaces the X's in place, so from here on `folder` holds the real path.
    if (!mkdtemp(folder.data()))
        throw std::runtime_error("cannot make a folder like " + folder);
    // Declared before `outputs`, so the folder goes last, and also when building throws.
    const std::unique_ptr<std::string, void (*)(std::string*)> removal(&folder, [](auto* f) { fs::remove_all(*f); });
    Outputs outputs(folder);
    BuildSound(source, source.filename(), outputs);
    const std::string name = outputs.Files().at(0);
    return {name, ReadFile(fs::path(folder) / name)};
}

} // namespace vistrel::tools
