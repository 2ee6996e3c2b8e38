/*
 * Wraps the parts of FFmpeg that the readers and writers share: its log level, its error texts,
 * opening input files and building sample converters. What FFmpeg allocates is put under an owner
 * that frees it, and failures come back as a text or a null pointer.
 */
#include "media/ffmpeg.h"

extern "C" {
#include <libavutil/opt.h>
}

#include <mutex>

void silenceFfmpeg() {
    static std::once_flag once;
    std::call_once(once, av_log_set_level, AV_LOG_QUIET);
}

std::string ffmpegError(int code) {
    char text[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(code, text, sizeof text);
    return text;
}

Result<FfmpegInput> openAudioFile(const std::filesystem::path& file) {
    silenceFfmpeg();
    std::error_code ignored;  // FFmpeg names the reason
    // Pipes, sockets and devices, where opening or reading could wait forever.
    if (std::filesystem::is_other(file, ignored)) return Failure{"is not a plain file"};
    AVDictionary* options = nullptr;  // no playlists: they lead to other files
    av_dict_set(&options, "format_whitelist", "wav,aiff,caf,mp3,aac,mov,flac,ogg,asf", 0);
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    const std::string url = "file:" + file.string();  // so that no name can ask for a protocol
    AVFormatContext* input = nullptr;
    const int error = avformat_open_input(&input, url.c_str(), nullptr, &options);
    // FFmpeg leaves the options it didn't use in the dictionary, so it must be freed after success
    // and failure alike.
    av_dict_free(&options);
    // A format outside the whitelist also ends in EINVAL.
    if (error == AVERROR(EINVAL) || error == AVERROR_INVALIDDATA) {
        return Failure{"is damaged, or holds no sound"};
    }
    if (error < 0) return Failure{"can't be read: " + ffmpegError(error)};
    return FfmpegInput(input);
}

// The pointers hold until a channel is resized or destroyed.
std::vector<uint8_t*> channelBytes(std::vector<std::vector<float>>& channels) {
    std::vector<uint8_t*> bytes;
    for (auto& channel : channels) bytes.push_back(reinterpret_cast<uint8_t*>(channel.data()));
    return bytes;
}

FfmpegOwned<SwrContext> makeConverter(const SoundFormat& from, const SoundFormat& to) {
    AVChannelLayout in, out;
    av_channel_layout_default(&in, from.channels);
    av_channel_layout_default(&out, to.channels);
    SwrContext* converter = nullptr;
    swr_alloc_set_opts2(&converter, &out, to.samples, to.rateHz, &in, from.samples, from.rateHz, 0,
                        nullptr);
    FfmpegOwned<SwrContext> owned(converter);
    if (from.channels != to.channels && (from.channels == 1 || to.channels == 1)) {
        // One row of shares for each output channel. From 1 to 2 channels both shares are 1.0;
        // from 2 to 1 they are 0.5 each. Other layouts get FFmpeg's own matrix.
        const std::vector<double> shares(from.channels * to.channels, 1.0 / from.channels);
        swr_set_matrix(converter, shares.data(), from.channels);
    }
    // Float output isn't scaled down by default, so FFmpeg's own matrix could add channels up
    // beyond full scale. This and the options below must be set before `swr_init`, which reads
    // them.
    av_opt_set_double(converter, "rematrix_maxval", 1.0, 0);
    av_opt_set_int(converter, "exact_rational", 1, 0);
    av_opt_set_int(converter, "linear_interp", 1, 0);
    if (swr_init(converter) < 0) return nullptr;
    return owned;
}
