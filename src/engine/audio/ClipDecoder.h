#pragma once

#include "engine/audio/AudioClip.h"

#include <cstdint>
#include <sndfile.h>
#include <span>

namespace vistrel {

// Reads the samples of a clip, piece by piece. The clip must outlive it. Its file may be cut short or change meanwhile.
class ClipDecoder {
public:
    explicit ClipDecoder(const AudioClip& clip);
    ClipDecoder(const ClipDecoder&) = delete;
    ~ClipDecoder();

    bool IsOpen() const { return file != nullptr; }
    int Channels() const { return channels; }
    int SampleRate() const { return sampleRate; }
    double Seconds() const { return static_cast<double>(frames) / sampleRate; }

    void Seek(double seconds);
    // Fills `samples`, channels interleaved, and gives their number: fewer only at the end of what does not loop.
    size_t Read(std::span<int16_t> samples, bool loop);

private:
    struct Memory {
        std::string_view bytes;
        int64_t position = 0;
    };

    SNDFILE* OpenMemory(SF_INFO& info);

    Memory memory;
    SNDFILE* file = nullptr;
    int channels = 0;
    int sampleRate = 0;
    int64_t frames = 0;
};

} // namespace vistrel
