#include "media/ffmpeg.h"

extern "C" {
#include <libavutil/opt.h>
}

std::string ffmpegError(int code) {
    char text[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(code, text, sizeof text);
    return text;
}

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
        const std::vector<double> shares(from.channels * to.channels, 1.0 / from.channels);
        swr_set_matrix(converter, shares.data(), from.channels);
    }
    av_opt_set_int(converter, "exact_rational", 1, 0);
    av_opt_set_int(converter, "linear_interp", 1, 0);
    if (swr_init(converter) < 0) return nullptr;
    return owned;
}
