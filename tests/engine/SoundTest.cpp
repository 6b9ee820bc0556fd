#include "engine/audio/ClipDecoder.h"
#include "engine/audio/SoundDevice.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "support/GameTest.h"

#include <cstring>
#include <filesystem>
#include <thread>

namespace vistrel {
namespace {

using SoundTest = GameTest;

constexpr size_t moreThanThereAre = 200'000;

std::vector<int16_t> Samples(const AudioClip& clip, size_t most = moreThanThereAre, bool loop = false) {
    std::vector<int16_t> samples(most);
    samples.resize(ClipDecoder(clip).Read(samples, loop));
    return samples;
}

TEST_F(SoundTest, EveryShippedSoundOpensAndALoopHasNoGap) {
    const std::vector<std::string> paths = Resources::I().List("AudioClip/");
    EXPECT_GE(paths.size(), 30u);
    for (const std::string& path : paths)
        EXPECT_TRUE(AudioClip::Load(path)) << path;

    const AudioClipPtr click = AudioClip::Load("AudioClip/click");
    const std::vector<int16_t> once = Samples(*click);
    std::vector<int16_t> twice = once;
    twice.insert(twice.end(), once.begin(), once.end());
    EXPECT_EQ(Samples(*click, twice.size(), true), twice);
}

// As an update does that is copied over a running game.
TEST_F(SoundTest, AFileThatIsCutShortWhileItPlaysEndsThere) {
    const AudioClip clip{.path = dataFolder + "/click.wav"};
    files::Replace(clip.path, Resources::I().Read("AudioClip/click").value());
    ClipDecoder decoder(clip);
    std::vector<int16_t> samples(Samples(clip).size());
    ASSERT_EQ(decoder.Read(std::span(samples).first(100), false), 100u);
    std::filesystem::resize_file(clip.path, 1000);
    EXPECT_LT(decoder.Read(samples, false), 1000u);
}

// OpenAL reads its configuration once, so each of these has a process of its own.
class RealSoundDeathTest : public GameTest {
public:
    RealSoundDeathTest() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }

    void Configure(std::string_view driver) {
        files::Replace(
            dataFolder + "/alsoft.conf",
            Concat("[general]\ndrivers=", driver, "\nsample-type=int16\ndither=false\n[wave]\nfile=", recording));
        setenv("ALSOFT_CONF", (dataFolder + "/alsoft.conf").c_str(), true);
        unsetenv("ALSOFT_DRIVERS");
    }

    [[noreturn]] void End(bool passed) {
        files::Remove(dataFolder);
        std::_Exit(passed ? 0 : 1);
    }

    [[noreturn]] void RecordALoop() {
        Configure("wave");
        const AudioClipPtr clip = AudioClip::Load("AudioClip/finditem");
        const auto device = SoundDevice::MakeReal();
        device->Start(clip, 0, {.loop = true});

        // The second pass comes long after the buffers have been refilled.
        const std::vector<int16_t> pass = Samples(*clip);
        const auto loudest = std::ranges::max_element(pass);
        const std::string_view peak(reinterpret_cast<const char*>(&*loudest), 64);
        for (int tries = 0; tries < 200; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            const std::string heard = files::Read(recording).value_or("");
            if (heard.find(peak) != heard.rfind(peak))
                End(true);
        }
        End(false);
    }

    // A sound that only stands at one height, so that any fall in the recording was made by the device.
    static AudioClipPtr Plateau() {
        const uint32_t rate = 44100, size = 4 * rate;
        std::string file;
        const auto put = [&](auto... values) { (file.append(reinterpret_cast<char*>(&values), sizeof values), ...); };
        file += "RIFF";
        put(36 + size);
        file += "WAVEfmt ";
        put(uint32_t{16}, uint16_t{1}, uint16_t{1}, rate, 2 * rate, uint16_t{2}, uint16_t{16});
        file += "data";
        put(size);
        for (uint32_t i = 0; i < size / 2; ++i)
            put(int16_t{16000});
        return AudioClip::FromBytes("plateau", file);
    }

    // Waits for it, however busy the machine is. The channels take turns.
    std::vector<int16_t> Recorded(const std::function<bool(const std::vector<int16_t>&)>& isEnough) {
        constexpr size_t header = 128;
        std::vector<int16_t> samples;
        for (int tries = 0; tries < 200 && !isEnough(samples); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            const std::string heard = files::Read(recording).value_or("");
            const size_t begin = std::min(heard.size(), header);
            samples.resize((heard.size() - begin) / sizeof(int16_t));
            std::memcpy(samples.data(), heard.data() + begin, samples.size() * sizeof(int16_t));
        }
        return samples;
    }

    [[noreturn]] void RecordAnEnd(bool pauses) {
        Configure("wave");
        const auto device = SoundDevice::MakeReal();
        const SoundDevice::Voice voice = device->Start(Plateau(), 0, {.loop = true});
        const auto hasBegun = [](const std::vector<int16_t>& heard) {
            return !heard.empty() && std::ranges::max(heard) > 5000;
        };
        const auto hasEnded = [&](const std::vector<int16_t>& heard) { return hasBegun(heard) && heard.back() == 0; };
        Recorded(hasBegun);
        if (pauses)
            device->Adjust(voice, {.loop = true, .paused = true});
        else
            device->Stop(voice);
        const std::vector<int16_t> samples = Recorded(hasEnded);
        int steepest = 0;
        for (size_t i = 2; i < samples.size(); ++i)
            steepest = std::max(steepest, samples[i - 2] - samples[i]);
        End(hasEnded(samples) && steepest < 500);
    }

    [[noreturn]] void PlayWithoutADevice() {
        Configure("none");
        auto device = SoundDevice::MakeReal();
        device->Adjust(device->Start(AudioClip::Load("AudioClip/bgm"), 3, {}), {.paused = true});
        device->Reset({});
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        device.reset();
        Frames(1);
        End(!HasFailure());
    }

    const std::string recording = dataFolder + "/heard.wav";
};

TEST_F(RealSoundDeathTest, TheOutputGetsTheSamplesOfTheClip) {
    EXPECT_EXIT(RecordALoop(), testing::ExitedWithCode(0), "");
}

TEST_F(RealSoundDeathTest, WhatIsStoppedOrPausedEndsWithoutAClick) {
    for (const bool pauses : {false, true})
        EXPECT_EXIT(RecordAnEnd(pauses), testing::ExitedWithCode(0), "") << pauses;
}

TEST_F(RealSoundDeathTest, NoDeviceIsSilenceAndNoError) {
    EXPECT_EXIT(PlayWithoutADevice(), testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace vistrel
