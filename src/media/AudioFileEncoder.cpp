/*
 * Turns planar float blocks into an encoded file through a chain of FFmpeg stages. Samples pass
 * from the converter into a queue, from there in codec-sized frames to the codec, and as packets
 * into the container. `create` sets up the stages, `write` pushes a block through them, and
 * `finish` empties them in the same order. FFmpeg's negative codes travel up unchanged until
 * `resultOf` turns them into a Failure.
 */
#include "media/AudioFileEncoder.h"

#include <algorithm>

namespace {

struct KindOfFile {
    const char* container;
    AVCodecID codec;
    AVSampleFormat samples;
};
// Indexed by the value of `Kind`, so the rows must stand in the order of that enum.
constexpr KindOfFile kKinds[] = {
    {"wav", AV_CODEC_ID_PCM_S16LE, AV_SAMPLE_FMT_S16},
    {"ipod", AV_CODEC_ID_AAC, AV_SAMPLE_FMT_FLTP},
};
constexpr int kPcmFrames = 4096;  // the codec takes any number

// Positive codes count as success too: `avformat_write_header` may return 1.
Result<void> resultOf(int code) {
    return code >= 0 ? Result<void>() : Failure{"The sound can't be written: " + ffmpegError(code)};
}

}  // namespace

Result<std::unique_ptr<AudioFileEncoder>> AudioFileEncoder::create(
    const std::filesystem::path& file, Kind kind, const SoundFormat& from, int rateHz,
    int channels) {
    silenceFfmpeg();
    std::unique_ptr<AudioFileEncoder> encoder(new AudioFileEncoder);
    const int code = encoder->open("file:" + file.string(), kind, rateHz, channels);
    if (const auto opened = resultOf(code); !opened) return Failure{opened.error()};
    // The converter, the queue and the frames of `makeFrame` must agree on the sample format and
    // the channels, because samples are handed between them as raw bytes.
    const AVSampleFormat samples = encoder->m_codec->sample_fmt;
    encoder->m_converter = makeConverter(from, {rateHz, channels, samples});
    // 4096 frames is just the initial room; the queue grows when more is written.
    encoder->m_queue.reset(av_audio_fifo_alloc(samples, channels, kPcmFrames));
    if (!encoder->m_converter) return Failure{"The sound can't be converted"};
    return encoder;
}

int AudioFileEncoder::open(const std::string& url, Kind kind, int rateHz, int channels) {
    const KindOfFile& file = kKinds[static_cast<int>(kind)];
    AVFormatContext* output = nullptr;
    avformat_alloc_output_context2(&output, nullptr, file.container, nullptr);
    // Owned from here on, so that the early returns below free it.
    m_output.reset(output);
    const AVCodec* const codec = avcodec_find_encoder(file.codec);
    m_codec.reset(avcodec_alloc_context3(codec));
    if (!output || !codec) return AVERROR_ENCODER_NOT_FOUND;
    m_codec->sample_fmt = file.samples;
    m_codec->sample_rate = rateHz;
    // One tick is one frame, which lets `encodeQueued` use its frame count as the timestamp.
    m_codec->time_base = {1, rateHz};
    m_codec->bit_rate = 160'000;
    av_channel_layout_default(&m_codec->ch_layout, channels);
    // Such containers keep the codec's setup in their own header. The codec must know this before
    // it is opened.
    if (output->oformat->flags & AVFMT_GLOBALHEADER) m_codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    if (const int code = avcodec_open2(m_codec.get(), codec, nullptr); code < 0) return code;

    AVStream* const track = avformat_new_stream(output, nullptr);
    track->time_base = m_codec->time_base;
    // Copied after the codec was opened, since opening fills in what the header needs, such as the
    // setup data.
    avcodec_parameters_from_context(track->codecpar, m_codec.get());
    if (const int code = avio_open(&output->pb, url.c_str(), AVIO_FLAG_WRITE); code < 0)
        return code;
    return avformat_write_header(output, nullptr);
}

Result<void> AudioFileEncoder::write(std::vector<std::vector<float>>& block, int frames) {
    const auto in = channelBytes(block);
    const int code = convert(const_cast<const uint8_t**>(in.data()), frames);
    return resultOf(code < 0 ? code : encodeQueued(false));
}

// The order follows the sound: the converter's rest goes into the queue, the queue's into the
// codec, the codec's into the file, then comes the trailer. A failure skips the remaining steps.
// The explicit close reports errors of the last flush, and leaves a null pointer for
// `CloseOutput`. The codec takes nothing more after this.
Result<void> AudioFileEncoder::finish() {
    int code = convert(nullptr, 0);
    if (code >= 0) code = encodeQueued(true);
    if (code >= 0) code = encode(nullptr);
    if (code >= 0) code = av_write_trailer(m_output.get());
    if (code >= 0) code = m_output->pb->error;
    if (code >= 0) code = avio_closep(&m_output->pb);
    return resultOf(code);
}

FfmpegOwned<AVFrame> AudioFileEncoder::makeFrame(int frames) const {
    FfmpegOwned<AVFrame> frame(av_frame_alloc());
    frame->format = m_codec->sample_fmt;
    frame->sample_rate = m_codec->sample_rate;
    // FFmpeg allocates no buffer for 0 samples, and the converter may have nothing to give.
    frame->nb_samples = std::max(frames, 1);
    av_channel_layout_copy(&frame->ch_layout, &m_codec->ch_layout);
    av_frame_get_buffer(frame.get(), 0);
    return frame;
}

int AudioFileEncoder::convert(const uint8_t** in, int frames) {
    // An upper bound for this input together with what the converter still holds, so the whole
    // output fits into one frame. A null input drains the converter.
    const auto out = makeFrame(swr_get_out_samples(m_converter.get(), frames));
    const int count =
        swr_convert(m_converter.get(), out->extended_data, out->nb_samples, in, frames);
    void** const data = reinterpret_cast<void**>(out->extended_data);
    return count < 0 ? count : av_audio_fifo_write(m_queue.get(), data, count);
}

/// Codecs take frames of one size, only the last may be shorter.
int AudioFileEncoder::encodeQueued(bool all) {
    // PCM codecs report a size of 0. With a size of 1024 and 2500 frames queued, two full frames
    // go out and 452 wait; with `all` they follow as a shorter third one.
    const int usual = m_codec->frame_size > 0 ? m_codec->frame_size : kPcmFrames;
    for (;;) {
        const int frames = std::min(av_audio_fifo_size(m_queue.get()), usual);
        if (frames == 0 || (frames < usual && !all)) return 0;
        const auto frame = makeFrame(frames);
        av_audio_fifo_read(m_queue.get(), reinterpret_cast<void**>(frame->extended_data), frames);
        // The number of frames before this one: 0, 1024, 2048 and so on for a size of 1024.
        frame->pts = m_encoded;
        m_encoded += frames;
        if (const int code = encode(frame.get()); code < 0) return code;
    }
}

/// Null: what the codec has kept back.
int AudioFileEncoder::encode(const AVFrame* frame) {
    int code = avcodec_send_frame(m_codec.get(), frame);
    const FfmpegOwned<AVPacket> packet(av_packet_alloc());
    while (code >= 0) {
        code = avcodec_receive_packet(m_codec.get(), packet.get());
        // The codec wants more input, or has given its last packet after the null frame. Neither
        // is an error.
        if (code == AVERROR(EAGAIN) || code == AVERROR_EOF) return 0;
        if (code < 0) break;
        // Writing the header may have changed the track's time base, so the packet's times are
        // converted to it.
        av_packet_rescale_ts(packet.get(), m_codec->time_base, m_output->streams[0]->time_base);
        // This takes over the packet's data and leaves it blank, ready for the next round.
        code = av_interleaved_write_frame(m_output.get(), packet.get());
    }
    return code;
}
