#include "SoundBuilder.h"

#include "Mixer.h"
#include "Score.h"
#include "SoundFile.h"

namespace vistrel {

namespace {

const char* ExtensionOf(const Score& score) {
    return score.isMusic ? ".ogg" : ".wav";
}

} // namespace

void BuildSound(const std::filesystem::path& source, const std::filesystem::path& outputWithoutExtension) {
    const Score score = ReadScore(source);
    const StereoSignal signal = MixScore(score);

    std::filesystem::path output = outputWithoutExtension;
    output += ExtensionOf(score);
    if (output.has_parent_path())
        std::filesystem::create_directories(output.parent_path());
    if (score.isMusic)
        WriteOgg(output, signal);
    else
        WriteWav(output, signal);
}

std::string SoundExtension(const std::filesystem::path& source) {
    return ExtensionOf(ReadScore(source));
}

} // namespace vistrel
