#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/audio_fifo.h>
#include <libswresample/swresample.h>
}

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "core/Result.h"

struct FfmpegFree {
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(SwrContext* converter) const { swr_free(&converter); }
    void operator()(AVAudioFifo* queue) const { av_audio_fifo_free(queue); }
};

template <class T>
using FfmpegOwned = std::unique_ptr<T, FfmpegFree>;

/// Keeps it from printing. Any thread.
void silenceFfmpeg();
std::string ffmpegError(int code);

struct FfmpegCloseInput {
    void operator()(AVFormatContext* input) const { avformat_close_input(&input); }
};
using FfmpegInput = std::unique_ptr<AVFormatContext, FfmpegCloseInput>;

/// Reads the headers of a plain file of sound. The reason goes on from the file's name: "can't be
/// read: ...".
Result<FfmpegInput> openAudioFile(const std::filesystem::path& file);

/// One side of a conversion.
struct SoundFormat {
    int rateHz;
    int channels;
    AVSampleFormat samples = AV_SAMPLE_FMT_FLTP;

    bool operator==(const SoundFormat&) const = default;
};

/// The samples of each channel, as FFmpeg takes them.
std::vector<uint8_t*> channelBytes(std::vector<std::vector<float>>& channels);

/// Converts rate, channels and samples. A single channel goes to all others unchanged, and several
/// go to a single one as their mean. No mix is louder than its sources. Null if FFmpeg can't.
FfmpegOwned<SwrContext> makeConverter(const SoundFormat& from, const SoundFormat& to);
