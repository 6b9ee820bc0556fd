#include "engine/audio/ClipDecoder.h"

#include <mutex>
#include <utility>

namespace vistrel {
namespace {

// libsndfile keeps the error of an open in a global.
std::mutex opening;

} // namespace

ClipDecoder::ClipDecoder(const AudioClip& clip) : memory{clip.bytes} {
    SF_INFO info{};
    const std::scoped_lock lock(opening);
    file = clip.path.empty() ? OpenMemory(info) : sf_open(clip.path.c_str(), SFM_READ, &info);
    if (file && (info.channels > 2 || info.frames <= 0 || info.frames == SF_COUNT_MAX))
        sf_close(std::exchange(file, nullptr));
    channels = info.channels;
    sampleRate = info.samplerate;
    frames = info.frames;
}

SNDFILE* ClipDecoder::OpenMemory(SF_INFO& info) {
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* data) -> sf_count_t { return std::ssize(static_cast<Memory*>(data)->bytes); };
    io.tell = [](void* data) -> sf_count_t { return static_cast<Memory*>(data)->position; };
    io.seek = [](sf_count_t offset, int whence, void* data) -> sf_count_t {
        Memory& in = *static_cast<Memory*>(data);
        const int64_t size = std::ssize(in.bytes);
        const int64_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? in.position : size;
        return in.position = base + std::clamp<int64_t>(offset, -base, size - base);
    };
    io.read = [](void* target, sf_count_t count, void* data) -> sf_count_t {
        Memory& in = *static_cast<Memory*>(data);
        const sf_count_t copied = in.bytes.copy(static_cast<char*>(target), count, in.position);
        in.position += copied;
        return copied;
    };
    return sf_open_virtual(&io, SFM_READ, &info, &memory);
}

ClipDecoder::~ClipDecoder() {
    if (file)
        sf_close(file);
}

void ClipDecoder::Seek(double seconds) {
    sf_seek(file, std::clamp<sf_count_t>(seconds * sampleRate, 0, frames), SEEK_SET);
}

size_t ClipDecoder::Read(std::span<int16_t> samples, bool loop) {
    size_t filled = sf_read_short(file, samples.data(), samples.size());
    while (loop && filled < samples.size()) {
        Seek(0);
        const size_t more = sf_read_short(file, samples.data() + filled, samples.size() - filled);
        if (more == 0)
            break;
        filled += more;
    }
    return filled;
}

} // namespace vistrel
