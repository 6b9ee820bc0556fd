#include "engine/audio/ClipDecoder.h"
#include "engine/audio/SoundDevice.h"
#include "engine/base/MainThread.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace vistrel {
namespace {

// A voice is decoded about 0.4 s ahead, so a busy machine does not make it stutter.
constexpr int buffersPerVoice = 4;
constexpr size_t framesPerBuffer = 4096;
constexpr std::chrono::milliseconds refillInterval(30);
constexpr std::chrono::milliseconds idleInterval(1000);
constexpr std::chrono::seconds firstRetryInterval(5);
constexpr std::chrono::seconds longestRetryInterval(320);
// OpenAL mixes about 1000 frames at once, and fades over the first that it begins after an order.
constexpr int framesToHush = 2048;

using Clock = std::chrono::steady_clock;

// One voice: a source that is fed from its clip as it plays. To be cut off would make a click, so it is hushed first,
// which OpenAL does smoothly, and paused or ended at a later feed.
class Stream {
public:
    Stream(AudioClipPtr playedClip, double fromSeconds, const VoiceSettings& startSettings)
        : clip(std::move(playedClip)), decoder(*clip), idleBuffers(buffersPerVoice) {
        alGenSources(1, &source);
        alGenBuffers(buffersPerVoice, idleBuffers.data());
        allBuffers = idleBuffers;
        alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE); // mixed already: no virtual speakers
        if (fromSeconds > 0)
            decoder.Seek(fromSeconds);
        Adjust(startSettings);
    }
    Stream(const Stream&) = delete;

    ~Stream() {
        alSourceStop(source);
        alDeleteSources(1, &source);
        alDeleteBuffers(buffersPerVoice, allBuffers.data());
    }

    void Adjust(const VoiceSettings& newSettings) {
        if (newSettings.paused && !settings.paused)
            hushedAt = Get(AL_SAMPLE_OFFSET);
        settings = newSettings;
        alSourcef(source, AL_GAIN, settings.paused ? 0 : settings.gain);
        alSourcef(source, AL_PITCH, settings.pitch);
    }

    void End() {
        ends = true;
        VoiceSettings silence = settings;
        silence.paused = true;
        Adjust(silence);
    }

    // False when all has been heard.
    bool Feed() {
        if (!decoder.IsOpen() || !alIsSource(source))
            return false;
        // Asked first: a source that runs dry after this must not start over with buffers that it has played.
        const bool wasPlaying = Get(AL_SOURCE_STATE) == AL_PLAYING;
        if (settings.paused) {
            const bool isHeard = wasPlaying && Get(AL_SAMPLE_OFFSET) < hushedAt + framesToHush;
            if (wasPlaying && !isHeard)
                alSourcePause(source);
            return isHeard || !ends;
        }
        for (int played = Get(AL_BUFFERS_PROCESSED); played > 0; --played)
            alSourceUnqueueBuffers(source, 1, &idleBuffers.emplace_back());
        while (!idleBuffers.empty() && Queue(idleBuffers.back()))
            idleBuffers.pop_back();

        if (idleBuffers.size() == allBuffers.size())
            return false;
        if (!wasPlaying)
            alSourcePlay(source);
        return true;
    }

private:
    ALint Get(ALenum property) const {
        ALint value = 0;
        alGetSourcei(source, property, &value);
        return value;
    }

    bool Queue(ALuint buffer) {
        std::array<int16_t, framesPerBuffer * 2> samples;
        const size_t count = decoder.Read({samples.data(), framesPerBuffer * decoder.Channels()}, settings.loop);
        if (count == 0)
            return false;
        alBufferData(buffer, decoder.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(count * sizeof(int16_t)), decoder.SampleRate());
        alSourceQueueBuffers(source, 1, &buffer);
        return true;
    }

    AudioClipPtr clip;
    ClipDecoder decoder;
    VoiceSettings settings;
    int hushedAt = 0; // the frame, among those that are queued
    bool ends = false;
    ALuint source = 0;
    std::vector<ALuint> idleBuffers;
    std::vector<ALuint> allBuffers;
};

// The open output and its voices. Only the sound thread touches it.
class Output {
public:
    ~Output() { Close(); }

    void Open(const AudioConfiguration& wanted) {
        Close();
        configuration = wanted;
        const ALCint attributes[] = {ALC_FREQUENCY, wanted.sampleRate, ALC_STEREO_SOURCES, wanted.voices, 0};
        device = alcOpenDevice(nullptr);
        context = device ? alcCreateContext(device, attributes) : nullptr;
        if (!context) {
            if (!std::exchange(toldOfSilence, true))
                Log::Info("There is no sound device, so the game is silent.");
            return;
        }
        alcMakeContextCurrent(context);
        SetVolume(volume);
    }

    void Reopen() { Open(configuration); }

    bool IsOpen() const { return context; }
    bool IsUnplugged() const {
        ALCint connected = ALC_TRUE;
        if (context)
            alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
        return !connected;
    }

    void SetVolume(float value) {
        volume = value;
        if (context)
            alListenerf(AL_GAIN, volume);
    }

    void Start(SoundDevice::Voice voice, AudioClipPtr clip, double fromSeconds, const VoiceSettings& settings) {
        if (context && std::ssize(streams) < configuration.voices)
            streams.try_emplace(voice, std::move(clip), fromSeconds, settings);
    }

    void Adjust(SoundDevice::Voice voice, const VoiceSettings& settings) {
        if (const auto found = streams.find(voice); found != streams.end())
            found->second.Adjust(settings);
    }

    void Stop(SoundDevice::Voice voice) {
        if (const auto found = streams.find(voice); found != streams.end())
            found->second.End();
    }
    bool IsIdle() const { return streams.empty(); }

    void Feed() {
        for (auto stream = streams.begin(); stream != streams.end();)
            stream = stream->second.Feed() ? std::next(stream) : streams.erase(stream);
    }

private:
    void Close() {
        streams.clear();
        if (context) {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(std::exchange(context, nullptr));
        }
        if (device)
            alcCloseDevice(std::exchange(device, nullptr));
    }

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    AudioConfiguration configuration;
    float volume = 1;
    bool toldOfSilence = false;
    std::map<SoundDevice::Voice, Stream> streams;
};

// Passes every order to a thread of its own, which opens the device, decodes and feeds it.
class OpenAlSoundDevice : public SoundDevice {
public:
    OpenAlSoundDevice() {
        Reset(configuration);
        thread = std::jthread([this, owner = Owner(life)](std::stop_token stop) { Serve(stop, owner); });
    }

    Voice Start(AudioClipPtr clip, double fromSeconds, const VoiceSettings& settings) override {
        const Voice voice = ++lastVoice;
        Order([=](Output& output) { output.Start(voice, clip, fromSeconds, settings); });
        return voice;
    }

    void Adjust(Voice voice, const VoiceSettings& settings) override {
        Order([=](Output& output) { output.Adjust(voice, settings); });
    }

    void Stop(Voice voice) override {
        Order([=](Output& output) { output.Stop(voice); });
    }

    AudioConfiguration Configuration() const override { return configuration; }

    void Reset(const AudioConfiguration& wanted) override {
        configuration = wanted;
        Order([=](Output& output) { output.Open(wanted); });
    }

    // A desktop has nothing to shake.
    void Vibrate() override {}

private:
    using Command = std::function<void(Output&)>;

    void ApplyVolume(float volume) override {
        Order([=](Output& output) { output.SetVolume(volume); });
    }

    void Order(Command command) {
        const std::scoped_lock lock(mutex);
        commands.push_back(std::move(command));
        ordered.notify_one();
    }

    std::vector<Command> AwaitCommands(std::stop_token stop, std::chrono::milliseconds patience) {
        std::unique_lock lock(mutex);
        ordered.wait_for(lock, stop, patience, [this] { return !commands.empty(); });
        return std::exchange(commands, {});
    }

    void Serve(std::stop_token stop, const Owner& owner) {
        Output output;
        // The sound library prints its complaints on every try, so they become rare.
        std::chrono::seconds retryInterval = firstRetryInterval;
        Clock::time_point nextTry = Clock::now() + retryInterval;
        while (!stop.stop_requested()) {
            for (const Command& command : AwaitCommands(stop, output.IsIdle() ? idleInterval : refillInterval))
                command(output);
            // An output may also be plugged in later.
            if (output.IsUnplugged() || (!output.IsOpen() && Clock::now() >= nextTry)) {
                output.Reopen();
                retryInterval =
                    output.IsOpen() ? firstRetryInterval : std::min(2 * retryInterval, longestRetryInterval);
                nextTry = Clock::now() + retryInterval;
                if (output.IsOpen())
                    MainThread::Post(WhileAlive(owner, [this] { onConfigurationChanged.Emit(); }));
            }
            output.Feed();
        }
    }

    Object life;
    AudioConfiguration configuration;
    Voice lastVoice = 0;
    std::mutex mutex;
    std::condition_variable_any ordered;
    std::vector<Command> commands;
    std::jthread thread; // last, so that it ends first
};

} // namespace

std::unique_ptr<SoundDevice> SoundDevice::MakeReal() {
    return std::make_unique<OpenAlSoundDevice>();
}

} // namespace vistrel
