#include "engine/video/VideoDecoder.h"

#include "engine/io/SharedLibrary.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace vistrel {
namespace {

constexpr int longestSide = 2048;
constexpr double usualFramesPerSecond = 24;
constexpr double mostFramesPerSecond = 120;

// Names of libavcodec and libavutil are found through libavformat, which needs both.
const SharedLibrary formats("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR));
const SharedLibrary scaling("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR));

// Each hides the function of the same name, which is not linked.
#define BIND(library, name) SharedFunction<decltype(::name)> name(library, #name)
namespace av {
BIND(formats, av_find_best_stream);
BIND(formats, av_find_input_format);
BIND(formats, av_frame_alloc);
BIND(formats, av_frame_free);
BIND(formats, av_log_set_level);
BIND(formats, av_packet_alloc);
BIND(formats, av_packet_free);
BIND(formats, av_packet_unref);
BIND(formats, av_read_frame);
BIND(formats, av_seek_frame);
BIND(formats, avcodec_alloc_context3);
BIND(formats, avcodec_flush_buffers);
BIND(formats, avcodec_free_context);
BIND(formats, avcodec_open2);
BIND(formats, avcodec_parameters_to_context);
BIND(formats, avcodec_receive_frame);
BIND(formats, avcodec_send_packet);
BIND(formats, avformat_close_input);
BIND(formats, avformat_open_input);
BIND(scaling, sws_freeContext);
BIND(scaling, sws_getCachedContext);
BIND(scaling, sws_scale);
} // namespace av
#undef BIND

void Require(bool holds, const char* problem) {
    if (!holds)
        throw std::runtime_error(problem);
}

} // namespace

struct VideoDecoder::State {
    // Only what was made is freed, since the libraries may be missing.
    ~State() {
        if (converter)
            av::sws_freeContext(converter);
        if (frame)
            av::av_frame_free(&frame);
        if (packet)
            av::av_packet_free(&packet);
        if (codec)
            av::avcodec_free_context(&codec);
        if (file)
            av::avformat_close_input(&file);
    }

    AVFormatContext* file = nullptr;
    AVCodecContext* codec = nullptr;
    AVPacket* packet = nullptr;
    AVFrame* frame = nullptr;
    SwsContext* converter = nullptr;
    int stream = 0;
    // Of the first picture, to which any later one is fitted.
    int width = 0;
    int height = 0;
};

VideoDecoder::VideoDecoder(const std::string& path) : state(std::make_unique<State>()) {
    State& s = *state;
    av::av_log_set_level(AV_LOG_QUIET);
    // With the protocol and the format given, neither the name nor the contents can lead anywhere else.
    Require(av::avformat_open_input(&s.file, ("file:" + path).c_str(), av::av_find_input_format("mp4"), nullptr) == 0,
            "it is missing, or no MP4 file");

    const AVCodec* decoder = nullptr;
    s.stream = av::av_find_best_stream(s.file, AVMEDIA_TYPE_VIDEO, -1, -1, &decoder, 0);
    Require(s.stream >= 0, "it holds no video of a known kind");
    const AVStream& stream = *s.file->streams[s.stream];
    const double rate = av_q2d(stream.avg_frame_rate);
    frameSeconds = 1 / (rate >= 1 && rate <= mostFramesPerSecond ? rate : usualFramesPerSecond);

    s.codec = av::avcodec_alloc_context3(decoder);
    s.packet = av::av_packet_alloc();
    s.frame = av::av_frame_alloc();
    Require(s.codec && s.packet && s.frame, "there is no memory left");
    s.codec->max_pixels = longestSide * longestSide;
    Require(av::avcodec_parameters_to_context(s.codec, stream.codecpar) >= 0 &&
                av::avcodec_open2(s.codec, decoder, nullptr) == 0,
            "its decoder cannot be opened");
}

VideoDecoder::~VideoDecoder() = default;

// False at the end of the file.
bool VideoDecoder::DecodeFrame() {
    State& s = *state;
    int result = 0;
    while ((result = av::avcodec_receive_frame(s.codec, s.frame)) == AVERROR(EAGAIN)) {
        const bool hasPacket = av::av_read_frame(s.file, s.packet) >= 0;
        int sent = 0;
        if (!hasPacket || s.packet->stream_index == s.stream)
            sent = av::avcodec_send_packet(s.codec, hasPacket ? s.packet : nullptr);
        av::av_packet_unref(s.packet);
        Require(sent >= 0, "a picture is damaged");
    }
    Require(result == 0 || result == AVERROR_EOF, "a picture is damaged");
    return result == 0;
}

Pixels VideoDecoder::NextFrame() {
    State& s = *state;
    if (!DecodeFrame()) {
        av::avcodec_flush_buffers(s.codec);
        Require(av::av_seek_frame(s.file, s.stream, 0, AVSEEK_FLAG_BACKWARD) >= 0 && DecodeFrame(),
                "it has no pictures");
    }

    const AVFrame& frame = *s.frame;
    if (s.width == 0) {
        Require(std::max(frame.width, frame.height) <= longestSide, "it is too large");
        s.width = frame.width;
        s.height = frame.height;
    }
    s.converter = av::sws_getCachedContext(s.converter, frame.width, frame.height, AVPixelFormat(frame.format), s.width,
                                           s.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    Require(s.converter, "its colours cannot be converted");

    constexpr size_t overrun = 64; // the converter writes whole vectors
    const size_t size = size_t{4} * s.width * s.height;
    Pixels picture{s.width, s.height, std::vector<uint8_t>(size + overrun)};
    uint8_t* const planes[4] = {picture.rgba.data()};
    const int rowSizes[4] = {4 * s.width};
    av::sws_scale(s.converter, frame.data, frame.linesize, 0, frame.height, planes, rowSizes);
    picture.rgba.resize(size);
    return picture;
}

} // namespace vistrel
