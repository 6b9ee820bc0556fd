/*
 * Encodes a stereo signal with libsndfile, as WAV or as Ogg Vorbis. Both writers open a handle,
 * pass it to WriteAndClose and turn the library's errors into exceptions that name the file. An
 * Ogg file is then patched on disk, so that equal signals give equal bytes.
 */
#include "sound/SoundFile.h"

#include <ogg/ogg.h>
#include <sndfile.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <mutex>
#include <stdexcept>

namespace vistrel::tools {
namespace {

constexpr double VorbisQuality = 0.6;
constexpr std::size_t FramesPerWrite = 4096; // The Vorbis encoder keeps a whole write on its stack.

using SoundFileHandle = std::unique_ptr<SNDFILE, int (*)(SNDFILE*)>;

SoundFileHandle OpenForWriting(const std::filesystem::path& path, int format) {
    // The library keeps the reason for a failed opening in a global.
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    SF_INFO info{};
    info.samplerate = SoundSampleRate;
    info.channels = 2;
    info.format = format;
    SoundFileHandle file(sf_open(path.c_str(), SFM_WRITE, &info), sf_close);
    if (!file)
        throw std::runtime_error(path.string() + ": " + sf_strerror(nullptr));
    return file;
}

void WriteAndClose(SoundFileHandle file, const std::filesystem::path& path, const StereoSignal& signal) {
    // The library reads the frames as interleaved floats, so padding in StereoFrame would shift
    // the channels.
    static_assert(sizeof(StereoFrame) == 2 * sizeof(float));
    // With 10000 frames the writes take 4096, 4096 and 1808. An empty signal writes none, but the
    // file is still closed and checked.
    for (std::size_t start = 0; start < signal.size(); start += FramesPerWrite) {
        const auto count = static_cast<sf_count_t>(std::min(FramesPerWrite, signal.size() - start));
        if (sf_writef_float(file.get(), &signal[start].left, count) != count)
            throw std::runtime_error(path.string() + ": " + sf_strerror(file.get()));
    }
    // Closing writes what is still buffered and can fail, which the handle's deleter would ignore.
    // The release keeps the deleter from closing a second time.
    if (const int error = sf_close(file.release()))
        throw std::runtime_error(path.string() + ": " + sf_error_number(error));
}

// The library draws the stream's serial number from the clock, which would make every build differ.
void PinOggSerial(const std::filesystem::path& path) {
    constexpr std::size_t serialOffset = 14;
    constexpr unsigned char serial[4] = {1};
    const auto size = static_cast<long>(std::filesystem::file_size(path));
    ogg_sync_state pages;
    ogg_sync_init(&pages);
    const std::unique_ptr<ogg_sync_state, int (*)(ogg_sync_state*)> cleanUp(&pages, ogg_sync_clear);
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    file.read(ogg_sync_buffer(&pages, size), size);
    ogg_sync_wrote(&pages, size);
    // A stream that has been read needs a seek before it may write. The pages go back over
    // themselves, as their sizes don't change.
    file.seekp(0);
    for (ogg_page page; ogg_sync_pageout(&pages, &page) == 1;) {
        std::ranges::copy(serial, page.header + serialOffset);
        // The checksum covers the serial number, so it has to be computed after the change.
        ogg_page_checksum_set(&page);
        file.write(reinterpret_cast<const char*>(page.header), page.header_len);
        file.write(reinterpret_cast<const char*>(page.body), page.body_len);
    }
    // The loop also ends at data that is no whole page. The position then falls short of the size;
    // after a failed read or write it is -1.
    if (file.tellp() != size || !file.flush())
        throw std::runtime_error(path.string() + ": cannot be written whole");
}

} // namespace

void WriteWav(const std::filesystem::path& path, const StereoSignal& signal) {
    WriteAndClose(OpenForWriting(path, SF_FORMAT_WAV | SF_FORMAT_PCM_16), path, signal);
}

void WriteOgg(const std::filesystem::path& path, const StereoSignal& signal) {
    SoundFileHandle file = OpenForWriting(path, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    double quality = VorbisQuality;
    // The encoder takes the quality only before the first frames are written.
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    WriteAndClose(std::move(file), path, signal);
    // Needs the closed file, since it opens the path anew and must find every page there.
    PinOggSerial(path);
}

} // namespace vistrel::tools
