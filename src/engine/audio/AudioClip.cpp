#include "engine/audio/AudioClip.h"

#include "engine/audio/ClipDecoder.h"
#include "engine/data/Paths.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

AudioClipPtr Measured(AudioClip clip) {
    const ClipDecoder decoder(clip);
    if (!decoder.IsOpen())
        return nullptr;
    clip.length = decoder.Seconds();
    return std::make_shared<AudioClip>(std::move(clip));
}

} // namespace

AudioClipPtr AudioClip::FromBytes(std::string name, std::string bytes) {
    // The decoder knows many more formats, and bundles come from outside.
    if (!bytes.starts_with("RIFF") && !bytes.starts_with("OggS"))
        return nullptr;
    return Measured({.name = std::move(name), .bytes = std::move(bytes)});
}

// Music has some megabytes, which a frame should not have to read.
AudioClipPtr AudioClip::Load(std::string_view path) {
    const std::optional<std::string> file = Resources::I().FilePath(path);
    return file ? Measured({.name = std::string(paths::LastName(path)), .path = *file}) : nullptr;
}

} // namespace vistrel
