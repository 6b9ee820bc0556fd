#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace vistrel {

struct AudioClip;
using AudioClipPtr = std::shared_ptr<const AudioClip>;

// A sound, ready to play. It stays as it was stored; the sound device decodes it while it plays.
struct AudioClip {
    std::string name;
    std::string path;  // of its file
    std::string bytes; // in place of a path
    double length = 0; // seconds

    // WAV or Ogg Vorbis, mono or stereo; null for anything else. Any thread may call.
    static AudioClipPtr FromBytes(std::string name, std::string bytes);
    // By resource path, such as "AudioClip/click". Null when there is none.
    static AudioClipPtr Load(std::string_view path);
};

} // namespace vistrel
