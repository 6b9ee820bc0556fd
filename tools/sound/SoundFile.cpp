#include "sound/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <mutex>
#include <span>
#include <stdexcept>

namespace vistrel::tools {
namespace {

constexpr double VorbisQuality = 0.6;
constexpr std::size_t FramesPerWrite = 4096; // The Vorbis encoder keeps a whole write on its stack.

// The header of an Ogg page.
constexpr std::size_t OggSerialOffset = 14;
constexpr std::size_t OggChecksumOffset = 22;
constexpr std::size_t OggSegmentCountOffset = 26;
constexpr std::size_t OggHeaderSize = 27;
constexpr std::uint32_t OggPolynomial = 0x04C11DB7;
constexpr std::uint32_t OggSerial = 1;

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
    static_assert(sizeof(StereoFrame) == 2 * sizeof(float));
    for (std::size_t start = 0; start < signal.size(); start += FramesPerWrite) {
        const auto count = static_cast<sf_count_t>(std::min(FramesPerWrite, signal.size() - start));
        if (sf_writef_float(file.get(), &signal[start].left, count) != count)
            throw std::runtime_error(path.string() + ": " + sf_strerror(file.get()));
    }
    if (const int error = sf_close(file.release()))
        throw std::runtime_error(path.string() + ": " + sf_error_number(error));
}

void PutLittleEndian(std::span<char> page, std::size_t offset, std::uint32_t value) {
    for (std::size_t index = 0; index < sizeof value; ++index)
        page[offset + index] = static_cast<char>(value >> (8 * index));
}

std::uint32_t OggChecksum(std::span<const char> page) {
    std::uint32_t sum = 0;
    for (const char byte : page) {
        sum ^= static_cast<std::uint32_t>(static_cast<unsigned char>(byte)) << 24;
        for (int bit = 0; bit < 8; ++bit)
            sum = (sum << 1) ^ ((sum >> 31) * OggPolynomial);
    }
    return sum;
}

std::size_t OggPageSize(std::span<const char> rest) {
    const std::size_t segments = static_cast<unsigned char>(rest[OggSegmentCountOffset]);
    std::size_t size = OggHeaderSize + segments;
    for (std::size_t index = OggHeaderSize; index < std::min(OggHeaderSize + segments, rest.size()); ++index)
        size += static_cast<unsigned char>(rest[index]);
    return size;
}

// The library draws the stream's serial number from the clock, which would make every build differ.
void PinOggSerial(const std::filesystem::path& path) {
    std::vector<char> bytes(std::filesystem::file_size(path));
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    file.read(bytes.data(), std::ssize(bytes));
    for (std::span<char> rest = bytes; !rest.empty();) {
        if (rest.size() < OggHeaderSize || OggPageSize(rest) > rest.size())
            throw std::runtime_error(path.string() + ": was not written whole");
        const std::span<char> page = rest.first(OggPageSize(rest));
        PutLittleEndian(page, OggSerialOffset, OggSerial);
        PutLittleEndian(page, OggChecksumOffset, 0);
        PutLittleEndian(page, OggChecksumOffset, OggChecksum(page));
        rest = rest.subspan(page.size());
    }
    if (!file.seekp(0).write(bytes.data(), std::ssize(bytes)).flush())
        throw std::runtime_error(path.string() + ": cannot be written");
}

} // namespace

void WriteWav(const std::filesystem::path& path, const StereoSignal& signal) {
    WriteAndClose(OpenForWriting(path, SF_FORMAT_WAV | SF_FORMAT_PCM_16), path, signal);
}

void WriteOgg(const std::filesystem::path& path, const StereoSignal& signal) {
    SoundFileHandle file = OpenForWriting(path, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    double quality = VorbisQuality;
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    WriteAndClose(std::move(file), path, signal);
    PinOggSerial(path);
}

} // namespace vistrel::tools
