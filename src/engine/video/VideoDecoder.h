#pragma once

#include "engine/draw/Sprite.h"

namespace vistrel {

// Reads the pictures of an MP4 file through FFmpeg. Its libraries are large, so they are loaded for the first video
// and not at the start. One thread at a time may use a decoder.
class VideoDecoder {
public:
    // Throws std::runtime_error when the file is missing or holds no video that can be played.
    explicit VideoDecoder(const std::string& path);
    ~VideoDecoder();

    double FrameSeconds() const { return frameSeconds; }
    // The first picture follows the last. Throws std::runtime_error when the file is broken.
    Pixels NextFrame();

private:
    struct State;

    bool DecodeFrame();

    std::unique_ptr<State> state;
    double frameSeconds = 0;
};

} // namespace vistrel
