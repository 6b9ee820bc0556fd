/*
 * Encodes drawn images as an MPEG-4 video in an MP4 file with FFmpeg. WriteMp4 sets up the
 * encoder, then the file and its header, and then converts each picture to YUV and sends it
 * through Encode, which writes whatever packets are ready. A last call without a frame empties the
 * encoder before the trailer is written. Owning pointers release everything when a step throws.
 */
#include "video/Mp4Writer.h"

#include <memory>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace vistrel::tools {
namespace {

constexpr int quantiser = 4; // from 2, the finest, to 31

// FFmpeg's free functions take the address of the pointer, so the deleter passes that of its own
// copy.
template <class T, void (*Free)(T**)> using Owned = std::unique_ptr<T, decltype([](T* object) { Free(&object); })>;

void CloseFile(AVFormatContext** file) {
    // Has to come first, as the context holds the pointer to the open file. That is still null if
    // a step before avio_open failed.
    avio_closep(&(*file)->pb);
    avformat_free_context(*file);
}

void Check(int result) {
    char reason[AV_ERROR_MAX_STRING_SIZE] = {};
    if (result < 0)
        throw std::runtime_error(av_make_error_string(reason, sizeof reason, result));
}

// A null frame asks for what the encoder still holds.
void Encode(AVCodecContext& codec, const AVFrame* frame, AVFormatContext& file) {
    Check(avcodec_send_frame(&codec, frame));
    const Owned<AVPacket, av_packet_free> packet(av_packet_alloc());
    // Ends when the encoder wants another frame or, after the null frame, has no more packets.
    while (avcodec_receive_packet(&codec, packet.get()) == 0) {
        packet->duration = 1;
        // The encoder counts in frames, the stream in its own unit. At 25 frames a second and a
        // unit of 1/12800 s, a duration of 1 becomes 512.
        av_packet_rescale_ts(packet.get(), codec.time_base, file.streams[0]->time_base);
        Check(av_interleaved_write_frame(&file, packet.get()));
    }
}

} // namespace

void WriteMp4(const std::filesystem::path& path, int framesPerSecond, int frameCount,
              const std::function<Image(int frame)>& draw) {
    av_log_set_level(AV_LOG_ERROR);
    // Frame 0 is drawn here for its size and again in the loop, so `draw` must be able to repeat
    // it. All frames need this size.
    const Box size = draw(0).Bounds();
    const Owned<AVCodecContext, avcodec_free_context> codec(
        avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_MPEG4)));
    codec->width = size.Width();
    codec->height = size.Height();
    codec->pix_fmt = AV_PIX_FMT_YUV420P;
    codec->time_base = {1, framesPerSecond};
    // Asks for no further key frame after the first.
    codec->gop_size = frameCount;
    // MP4 keeps the codec's header in the file's header, not in the packets. QSCALE makes the
    // encoder follow the frame's quality instead of a bit rate, and BITEXACT leaves out what
    // varies with the library's version.
    codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_BITEXACT;
    Check(avcodec_open2(codec.get(), nullptr, nullptr));

    AVFormatContext* opened = nullptr;
    Check(avformat_alloc_output_context2(&opened, nullptr, "mp4", nullptr));
    const Owned<AVFormatContext, CloseFile> file(opened);
    AVStream* stream = avformat_new_stream(opened, nullptr);
    // Only a wish: writing the header may change it, which is why Encode reads the stream's value
    // each time.
    stream->time_base = codec->time_base;
    Check(avcodec_parameters_from_context(stream->codecpar, codec.get()));
    std::filesystem::create_directories(path.parent_path());
    // The prefix keeps a colon in the path from being read as the end of a protocol's name.
    Check(avio_open(&file->pb, ("file:" + path.string()).c_str(), AVIO_FLAG_WRITE));
    Check(avformat_write_header(opened, nullptr));

    const Owned<AVFrame, av_frame_free> frame(av_frame_alloc());
    frame->format = codec->pix_fmt;
    frame->width = codec->width;
    frame->height = codec->height;
    frame->quality = FF_QP2LAMBDA * quantiser;
    Check(av_frame_get_buffer(frame.get(), 0));
    const std::unique_ptr<SwsContext, decltype(&sws_freeContext)> converter(
        sws_getContext(codec->width, codec->height, AV_PIX_FMT_BGRA, codec->width, codec->height, codec->pix_fmt,
                       SWS_BILINEAR, nullptr, nullptr, nullptr),
        sws_freeContext);

    for (int number = 0; number < frameCount; ++number) {
        const Image picture = draw(number);
        // BGRA is packed into a single plane, so the other pointers stay null.
        const uint8_t* const planes[4] = {reinterpret_cast<const uint8_t*>(picture.Data())};
        const int rowSizes[4] = {picture.Width() * static_cast<int>(sizeof(Pixel))};
        // The encoder may still hold the last frame's buffer; this gives the frame a new one in
        // that case.
        Check(av_frame_make_writable(frame.get()));
        sws_scale(converter.get(), planes, rowSizes, 0, picture.Height(), frame->data, frame->linesize);
        // Counts in units of the codec's time base, which is one frame.
        frame->pts = number;
        Encode(*codec, frame.get(), *file);
    }
    Encode(*codec, nullptr, *file);
    Check(av_write_trailer(opened));
}

} // namespace vistrel::tools
