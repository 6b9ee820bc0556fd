#include "engine/video/VideoPlayer.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/base/Workers.h"
#include "engine/video/VideoDecoder.h"

namespace vistrel {

// A worker has it while a picture is being decoded.
struct VideoPlayer::Playback {
    std::string path;
    std::optional<VideoDecoder> decoder;
    std::string failure;

    Pixels NextFrame() {
        try {
            if (!decoder)
                decoder.emplace(path);
            return decoder->NextFrame();
        } catch (const std::runtime_error& error) {
            failure = error.what();
            return {};
        }
    }
};

void VideoPlayer::Play(std::string path) {
    Stop();
    playback = std::make_shared<Playback>();
    playback->path = std::move(path);
    Decode();
}

void VideoPlayer::Stop() {
    playback.reset();
    nextPicture.reset();
    texture.reset();
    sprite.reset();
    secondsToNext = 0;
}

void VideoPlayer::Decode() {
    Workers::I().Run(
        this, [asked = playback] { return asked->NextFrame(); },
        [this, asked = playback](Pixels picture) {
            if (asked != playback)
                return;
            if (picture.rgba.empty())
                Log::Warning(asked->path, " cannot be played: ", asked->failure);
            else
                nextPicture = std::move(picture);
        });
}

void VideoPlayer::Update() {
    secondsToNext -= Time::UnscaledDelta();
    if (!nextPicture || secondsToNext > 0)
        return;
    // A late picture slows the video down, since none is skipped.
    secondsToNext = std::max(0.0, secondsToNext + playback->decoder->FrameSeconds());
    Pixels picture = *std::exchange(nextPicture, std::nullopt);
    Decode();
    Present(std::move(picture));
}

void VideoPlayer::Present(Pixels picture) {
    if (texture)
        return texture->Update(0, 0, picture);
    texture = std::make_shared<Texture>(std::move(picture), playback->path);
    sprite = Sprite::Whole(texture);
    onStarted.Emit();
}

void VideoPlayer::Draw(DrawList& list) {
    if (texture)
        Image::Draw(list);
}

} // namespace vistrel
