#pragma once

#include "engine/base/Signal.h"
#include "engine/ui/Image.h"

namespace vistrel {

class VideoDecoder;

// An image that shows a looping video without sound. Workers decode it, a picture ahead. It draws nothing until the
// first picture is there, so whatever lies behind it stays when the file is missing or broken.
class VideoPlayer : public Image {
public:
    // The first picture shows.
    Signal<> onStarted;

    // From the start of that file. A failure is logged as a warning.
    void Play(std::string path);
    void Stop();
    bool IsPlaying() const { return texture != nullptr; }

    void Update() override;
    void Draw(DrawList& list) override;

private:
    struct Playback;

    void Decode();
    void Present(Pixels picture);

    std::shared_ptr<Playback> playback;
    TexturePtr texture;
    std::optional<Pixels> nextPicture;
    double secondsToNext = 0;
};

} // namespace vistrel
