#pragma once

#include <cstdint>
#include <sndfile.h>
#include <span>
#include <string_view>

namespace vistrel {

// Reads the samples of a sound file that lies in memory, piece by piece. The bytes must outlive it.
class ClipDecoder {
public:
    explicit ClipDecoder(std::string_view bytes);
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

    Memory memory;
    SNDFILE* file = nullptr;
    int channels = 0;
    int sampleRate = 0;
    int64_t frames = 0;
};

} // namespace vistrel
