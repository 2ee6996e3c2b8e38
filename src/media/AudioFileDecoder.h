#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

#include "core/Result.h"
#include "media/ffmpeg.h"

/// Decodes the best audio track of a file. Positions count what should be heard: the frames that
/// encoders add before and after the sound are left out.
class AudioFileDecoder {
public:
    using Block = std::vector<std::vector<float>>;  // for each channel

    static Result<std::unique_ptr<AudioFileDecoder>> open(const std::filesystem::path& file);

    int rateHz() const noexcept { return m_rateHz; }
    int channels() const noexcept { return m_channels; }
    int64_t length() const noexcept { return m_length; }
    /// It ends before its header says so.
    bool isCut() const noexcept { return m_isCut; }

    /// The next frames to come lie at this position or before it.
    void seek(int64_t position);
    /// Decodes some more into a block with any number of channels; false at the end. What is
    /// damaged is left out.
    bool next(Block& block);
    /// Where the block begins.
    int64_t position() const noexcept { return m_frameStart - m_silenceBefore; }

private:
    explicit AudioFileDecoder(const std::filesystem::path& file) : m_file(file) {}
    Result<void> openInput();
    Result<void> openCodec();
    Result<void> measure();
    bool measurePcm(int64_t promised);
    bool measurePackets(int64_t promised);
    bool isPcm() const noexcept {
        return !m_isCounted && av_get_exact_bits_per_sample(m_codec->codec_id) > 0;
    }
    bool readPacket();
    bool decodeFrame();
    int64_t countFrames(const AVPacket* packet);
    void leaveOut(const uint8_t* data, std::size_t size);
    void convertFrame(Block& block);
    int64_t packetFrames();
    int64_t toFrames(int64_t trackTime) const noexcept;

    const std::filesystem::path m_file;
    FfmpegInput m_input;
    AVStream* m_track = nullptr;  // belongs to the input
    FfmpegOwned<AVCodecContext> m_codec;
    const FfmpegOwned<AVPacket> m_packet{av_packet_alloc()};
    const FfmpegOwned<AVFrame> m_frame{av_frame_alloc()};

    FfmpegOwned<SwrContext> m_converter;
    SoundFormat m_converterTakes = {};

    bool m_isOpenEnded = false;  // its header gives no length
    bool m_isCounted = false;    // its packets don't tell exactly how much they hold
    bool m_isCut = false;
    int m_rateHz = 0;
    int m_channels = 0;
    int64_t m_length = 0;
    int64_t m_silenceBefore = 0;
    int64_t m_silenceAfter = 0;
    int64_t m_longestPacket = 0;
    std::vector<int64_t> m_counts;  // the frames that each packet gives, where they are counted
    std::size_t m_readPackets = 0;

    // From the file's first frame on, silence included:
    int64_t m_readTo = 0;  // packets
    int64_t m_skipTo = 0;  // packets that end before here aren't decoded
    int64_t m_decodedTo = 0;
    int64_t m_frameStart = 0;
};
