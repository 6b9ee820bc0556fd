#include "engine/audio/AudioClip.h"

#include "engine/audio/ClipDecoder.h"
#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

AudioClipPtr Open(std::string name, std::string_view bytes, std::shared_ptr<const void> owner) {
    // The decoder knows many more formats, and bundles come from outside.
    if (!bytes.starts_with("RIFF") && !bytes.starts_with("OggS"))
        return nullptr;
    const ClipDecoder decoder(bytes);
    if (!decoder.IsOpen())
        return nullptr;
    return std::make_shared<AudioClip>(std::move(name), bytes, std::move(owner), decoder.Seconds());
}

} // namespace

AudioClipPtr AudioClip::FromBytes(std::string name, std::string bytes) {
    const auto held = std::make_shared<const std::string>(std::move(bytes));
    return Open(std::move(name), *held, held);
}

// Music has some megabytes, which a frame should not have to read.
AudioClipPtr AudioClip::Load(std::string_view path) {
    const auto bytes = files::Map(Resources::I().FilePath(path).value_or(""));
    return bytes ? Open(std::string(paths::LastName(path)), *bytes, bytes) : nullptr;
}

} // namespace vistrel
