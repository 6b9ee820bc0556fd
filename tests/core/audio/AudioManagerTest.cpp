#include "core/audio/AudioManager.h"
#include "base/Zip.h"
#include "core/config/ConfigurationManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/io/Bundle.h"
#include "engine/io/Resources.h"
#include "host/MessageFlow.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using Names = std::vector<std::string>;

class AudioManagerTest : public GameTest {
public:
    AudioManagerTest() { Begin(); }

    void Begin() {
        ConfigurationManager::I().ReadConfig();
        Audio().Initialize();
    }

    static AudioManager& Audio() { return AudioManager::I(); }
    static SilentSoundDevice& Device() { return SilentSoundDevice::Current(); }
    static Names Heard() { return Device().Audible(); }
    static std::vector<AudioSource*> Sources() { return Audio().GetNode().GetAll<AudioSource>(); }
    static void HostAllowsSound(bool allowed) { MessageFlow::SendMessage(1041, allowed); }
};

TEST_F(AudioManagerTest, MusicStartsAfterASecondAndOnlyTheLastWishCounts) {
    Wait(0.9);
    Audio().PlayMusic(AudioName::BGM);
    EXPECT_EQ(Heard(), Names{});
    Wait(0.2);
    EXPECT_EQ(Heard(), Names{"bgm"});

    Audio().PlayMusic(AudioName::BGM_Christmas);
    Wait(0.6);
    Audio().PlayMusic(AudioName::BGM_Detective);
    Wait(0.9);
    EXPECT_EQ(Heard(), Names{});
    Wait(Sources()[0]->Clip()->length + 1);
    EXPECT_EQ(Heard(), Names{"bgm_detective"});
    EXPECT_EQ(Device().started, (Names{"bgm", "bgm_detective"}));

    Audio().StopMusic();
    const double pausedAt = Sources()[0]->Position();
    Wait(1);
    EXPECT_EQ(Heard(), Names{});
    Audio().StartMusic();
    EXPECT_EQ(Sources()[0]->Position(), pausedAt);

    Audio().PlaySound(AudioName::GlassTool, true);
    Device().onConfigurationChanged.Emit();
    EXPECT_EQ(Sources()[0]->Position(), 0) << "the music starts over";
    EXPECT_GT(Device().StartCount("bgm_detective"), 1);
    EXPECT_EQ(Device().StartCount(std::string(AudioName::GlassTool)), 2) << "a loop goes on";
}

TEST_F(AudioManagerTest, APendingStartNeitherOverridesAStopNorRestartsTheMusic) {
    Audio().StopMusic();
    Wait(2);
    EXPECT_EQ(Heard(), Names{});

    Audio().PlayMusic(AudioName::BGM_Detective);
    Audio().StartMusic();
    Wait(2);
    EXPECT_EQ(Device().started, Names{"bgm_detective"});
}

TEST_F(AudioManagerTest, ThePoolGrowsOnDemandAndALoopNeverRunsTwice) {
    Audio().PlaySound("no such clip");
    Audio().PlaySound("");
    EXPECT_EQ(Sources().size(), 1u);

    Audio().PlaySound(AudioName::GlassTool, true);
    Audio().PlaySound("GLASSTOOL", true);
    EXPECT_EQ(Heard(), Names{"glassTool"});
    for (int i = 0; i < 4; ++i)
        Audio().PlaySound("GlassTool");
    EXPECT_EQ(Device().StartCount("glassTool"), 1 + 4);
    Audio().SwitchSoundState(true);
    Audio().PlaySound(AudioName::Click);
    EXPECT_EQ(Sources().size(), 1u + 6);
    EXPECT_EQ(Heard(), Names{});

    Wait(5);
    Audio().SwitchSoundState(false);
    Audio().PlaySound(AudioName::Click);
    EXPECT_EQ(Sources().size(), 1u + 6);
    EXPECT_EQ(Heard(), (Names{"bgm", "click", "glassTool"}));

    Audio().PauseSound("glasstool");
    Wait(2);
    EXPECT_EQ(Heard(), Names{"bgm"});
    Audio().ResumeSound("glasstool");
    EXPECT_EQ(Heard(), (Names{"bgm", "glassTool"}));
    Audio().StopSound("glasstool");
    EXPECT_EQ(Heard(), Names{"bgm"});
}

TEST_F(AudioManagerTest, SwitchesAreToldBothWaysAndSaved) {
    Audio().PlayVibrate();
    EXPECT_EQ(Device().vibrations, 0);

    std::string told;
    Audio().AddSwitchListener(Audio(), [&](bool a, bool b, bool c) { told += Concat("muted ", +a, +b, +c); });
    Audio().AddSwitchListenerNormal(Audio(), [&](bool a, bool b, bool c) { told += Concat(" on ", +a, +b, +c); });
    Audio().SwitchMusicState();
    EXPECT_EQ(told, "muted 101 on 010");
    Audio().SwitchShakeState();
    Audio().SwitchSoundState(true);

    Restart();
    Begin();
    Wait(2);
    Audio().PlaySound(AudioName::Click);
    Audio().PlayVibrate();
    EXPECT_EQ(Heard(), Names{"click"});
    EXPECT_EQ(Device().vibrations, 1);
}

TEST_F(AudioManagerTest, EitherTheHostOrThePlayerSilences) {
    Wait(2);
    HostAllowsSound(false);
    Audio().PlaySound(AudioName::Scan, true);
    EXPECT_EQ(Heard(), Names{});
    HostAllowsSound(true);
    EXPECT_EQ(Heard(), (Names{"bgm", "scan"}));

    Audio().SwitchSoundState(true);
    HostAllowsSound(true);
    EXPECT_EQ(Heard(), Names{"bgm"});

    Audio().SwitchSoundState(false);
    HostAllowsSound(false);
    Audio().SwitchMusicState(true);
    HostAllowsSound(true);
    EXPECT_EQ(Heard(), Names{"scan"});
    HostAllowsSound(false);
    EXPECT_EQ(Heard(), Names{"scan"}) << "with the music off, the host's silence is ignored";
}

TEST_F(AudioManagerTest, EverySourceGoesOnAfterAnAdThatClosesTwice) {
    AudioSource& stranger = Scene::Root().AddChild("Map").Add<AudioSource>();
    stranger.SetClip(AudioClip::Load("AudioClip/museum_bgm2"));
    stranger.Play();
    Audio().PlaySound(AudioName::Scan, true);
    Wait(3);
    Audio().OnPauseBtnClick();
    EXPECT_EQ(Heard(), Names{});

    Audio().OnResumeBtnClick();
    Wait(0.1);
    Audio().OnResumeBtnClick();
    Audio().PlaySound(AudioName::EndLevel);
    EXPECT_EQ(Heard(), Names{"endlevel"});
    Wait(0.2);
    EXPECT_EQ(Heard(), (Names{"bgm", "endlevel", "museum_bgm2", "scan"}));
    EXPECT_NEAR(stranger.Position(), 3.1, 0.05);
    EXPECT_EQ(Device().resets, 1);
}

TEST_F(AudioManagerTest, WhatIsOrderedDuringAResetHolds) {
    Audio().PlaySound(AudioName::Scan, true);
    Audio().PlaySound(AudioName::RedTime, true);
    Audio().PlaySound(AudioName::Countdown, true);
    Wait(2);
    Audio().NeedRecheck = true;
    Audio().OnResumeBtnClick();
    Wait(1);
    EXPECT_EQ(Heard(), Names{});

    Audio().PlayMusic(AudioName::BGM_Detective);
    Audio().StopSound(AudioName::RedTime);
    Audio().StopLoopSound({"scan"});
    Wait(2);
    EXPECT_EQ(Heard(), (Names{"bgm_detective", "countdown"}));
}

TEST_F(AudioManagerTest, PausingAndResumingWorkDuringAReset) {
    Audio().PlaySound(AudioName::Scan, true);
    Audio().PlaySound(AudioName::RedTime, true);
    Wait(3);
    Audio().PauseSound(AudioName::Scan);
    Audio().StopMusic();
    const double pausedAt = Sources()[0]->Position();

    Audio().OnResumeBtnClick();
    Audio().ResumeSound(AudioName::Scan);
    Audio().PauseSound(AudioName::RedTime);
    Audio().StartMusic();
    Wait(0.5);
    EXPECT_EQ(Heard(), (Names{"bgm", "scan"}));
    EXPECT_NEAR(Sources()[0]->Position(), pausedAt + 0.3, 0.05);
}

TEST_F(AudioManagerTest, ALevelsOwnSoundsPlayUntilTheyAreUnloaded) {
    const std::string wav = Resources::I().Read("AudioClip/scan").value();
    Audio().LoadMusicFile(Bundle::FromZip(tools::PackZip({{"Click.wav", wav}, {"broken.ogg", "OggS..."}})));
    Audio().PlaySound("click", true);
    Audio().PlaySound("broken");
    EXPECT_EQ(Heard(), Names{"Click"});
    Audio().UnloadABAudioClip();
    Audio().PlaySound("click");
    EXPECT_EQ(Heard(), Names{"click"});
}

} // namespace
} // namespace vistrel
