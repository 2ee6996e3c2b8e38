#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "core/Result.h"
#include "media/ffmpeg.h"

/// Encodes blocks of sound into a file. The file is worth something only once finish has succeeded.
class AudioFileEncoder {
public:
    enum class Kind { Wav16, Aac160 };

    static Result<std::unique_ptr<AudioFileEncoder>> create(const std::filesystem::path& file,
                                                            Kind kind, const SoundFormat& from,
                                                            int rateHz, int channels);

    Result<void> write(std::vector<std::vector<float>>& block, int frames);
    Result<void> finish();

private:
    struct CloseOutput {
        void operator()(AVFormatContext* output) const {
            avio_closep(&output->pb);
            avformat_free_context(output);
        }
    };

    AudioFileEncoder() = default;
    int open(const std::string& url, Kind kind, int rateHz, int channels);
    FfmpegOwned<AVFrame> makeFrame(int frames) const;
    int convert(const uint8_t** in, int frames);
    int encodeQueued(bool all);
    int encode(const AVFrame* frame);

    std::unique_ptr<AVFormatContext, CloseOutput> m_output;
    FfmpegOwned<AVCodecContext> m_codec;
    FfmpegOwned<SwrContext> m_converter;
    FfmpegOwned<AVAudioFifo> m_queue;  // converted, until there is enough for the codec
    int64_t m_encoded = 0;             // frames
};
