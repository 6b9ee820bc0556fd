#include "engine/audio/ClipDecoder.h"
#include "engine/audio/SoundDevice.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "support/GameTest.h"

#include <thread>

namespace vistrel {
namespace {

using SoundTest = GameTest;

std::vector<int16_t> Samples(std::string_view file, size_t count, bool loop) {
    std::vector<int16_t> samples(count);
    samples.resize(ClipDecoder(file).Read(samples, loop));
    return samples;
}

TEST_F(SoundTest, EveryShippedSoundOpensAndALoopHasNoGap) {
    const std::vector<std::string> paths = Resources::I().List("AudioClip/");
    EXPECT_GE(paths.size(), 30u);
    for (const std::string& path : paths)
        EXPECT_TRUE(AudioClip::Load(path)) << path;

    const std::string file = AudioClip::Load("AudioClip/click")->bytes;
    const std::vector<int16_t> once = Samples(file, file.size(), false);
    std::vector<int16_t> twice = once;
    twice.insert(twice.end(), once.begin(), once.end());
    EXPECT_EQ(Samples(file, twice.size(), true), twice);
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
        const std::vector<int16_t> pass = Samples(clip->bytes, clip->bytes.size(), false);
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

TEST_F(RealSoundDeathTest, NoDeviceIsSilenceAndNoError) {
    EXPECT_EXIT(PlayWithoutADevice(), testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace vistrel
