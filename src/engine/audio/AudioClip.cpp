#include "engine/audio/AudioClip.h"

#include "engine/audio/ClipDecoder.h"
#include "engine/data/Paths.h"
#include "engine/io/Resources.h"

namespace vistrel {

AudioClipPtr AudioClip::FromBytes(std::string name, std::string bytes) {
    // The decoder knows many more formats, and bundles come from outside.
    if (!bytes.starts_with("RIFF") && !bytes.starts_with("OggS"))
        return nullptr;
    const auto clip = std::make_shared<AudioClip>(std::move(name), std::move(bytes));
    const ClipDecoder decoder(clip->bytes);
    if (!decoder.IsOpen())
        return nullptr;
    clip->length = decoder.Seconds();
    return clip;
}

AudioClipPtr AudioClip::Load(std::string_view path) {
    std::optional<std::string> bytes = Resources::I().Read(path);
    return bytes ? FromBytes(std::string(paths::LastName(path)), std::move(*bytes)) : nullptr;
}

} // namespace vistrel
