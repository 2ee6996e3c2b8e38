#include "media/AudioFileDecoder.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string_view>

#include "media/mp3Frame.h"

namespace {

constexpr int kPreroll = 12;  // packets that a decoder needs to hear before it sounds right

/// A program that writes a WAV file into a pipe can't go back to its header, and leaves 0 or a huge
/// number for the size of the samples. They come next in an input that was just opened.
bool isWavWithoutLength(AVFormatContext& input) {
    if (input.iformat != av_find_input_format("wav")) return false;
    if (avio_seek(input.pb, -4, SEEK_CUR) < 0) return false;
    const uint32_t size = avio_rl32(input.pb);
    return size == 0 || size >= 0x7FFF0000;
}

/// An Ogg file doesn't tell its length, but a download that broke off ends in the midst of a page.
bool endsWithinOggPage(AVFormatContext& input) {
    constexpr std::size_t kHeadBytes = 27, kMostBytes = 65307;
    if (input.iformat != av_find_input_format("ogg")) return false;
    std::vector<uint8_t> end(kMostBytes);
    avio_seek(input.pb, std::max<int64_t>(avio_size(input.pb) - std::ssize(end), 0), SEEK_SET);
    end.resize(std::max(avio_read(input.pb, end.data(), static_cast<int>(end.size())), 0));
    const auto mark = std::ranges::find_end(end, std::string_view("OggS"));
    if (mark.empty()) return false;
    const std::span<const uint8_t> page(mark.begin(), end.end());
    if (page.size() < kHeadBytes) return true;
    const std::size_t segments = page[kHeadBytes - 1];  // their sizes follow
    std::size_t bytes = kHeadBytes + segments;
    for (const uint8_t size :
         page.subspan(kHeadBytes).first(std::min(segments, page.size() - kHeadBytes)))
        bytes += size;
    return page.size() < bytes;
}

/// An MP3 file that ends with one may have fewer frames than it promises: it is damaged elsewhere.
bool isWholeMp3Frame(const AVPacket& packet) {
    const auto size = static_cast<std::size_t>(packet.size);
    const std::size_t frameBytes = mp3FrameBytes({packet.data, size});
    return frameBytes > 0 && size >= frameBytes;
}

}  // namespace

Result<std::unique_ptr<AudioFileDecoder>> AudioFileDecoder::open(
    const std::filesystem::path& file) {
    std::unique_ptr<AudioFileDecoder> decoder(new AudioFileDecoder(file));
    for (const auto step :
         {&AudioFileDecoder::openInput, &AudioFileDecoder::openCodec, &AudioFileDecoder::measure}) {
        if (const auto done = (decoder.get()->*step)(); !done) {
            return Failure{'"' + file.filename().string() + "\" " + done.error() + '.'};
        }
    }
    return decoder;
}

Result<void> AudioFileDecoder::openInput() {
    auto opened = openAudioFile(m_file);
    if (!opened) return Failure{opened.error()};
    m_input = std::move(*opened);
    AVFormatContext* const input = m_input.get();
    m_isOpenEnded = isWavWithoutLength(*input);
    m_isCounted = input->iformat == av_find_input_format("ogg") ||
                  input->iformat == av_find_input_format("asf");
    m_readPackets = 0;
    avformat_find_stream_info(input, nullptr);
    const int track = av_find_best_stream(input, AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0);
    if (track < 0) return Failure{"holds no sound"};
    for (unsigned i = 0; i < input->nb_streams; ++i) input->streams[i]->discard = AVDISCARD_ALL;
    m_track = input->streams[track];
    m_track->discard = AVDISCARD_DEFAULT;
    m_rateHz = m_track->codecpar->sample_rate;
    m_channels = m_track->codecpar->ch_layout.nb_channels;
    const bool sane = m_rateHz > 0 && m_rateHz <= 1'000'000 && m_channels > 0 && m_channels <= 64;
    return sane ? Result<void>() : Failure{"doesn't say what its sound is like"};
}

Result<void> AudioFileDecoder::openCodec() {
    const AVCodec* const codec = avcodec_find_decoder(m_track->codecpar->codec_id);
    m_codec.reset(avcodec_alloc_context3(codec));
    avcodec_parameters_to_context(m_codec.get(), m_track->codecpar);
    m_codec->flags2 |= AV_CODEC_FLAG2_SKIP_MANUAL;
    const int error =
        codec ? avcodec_open2(m_codec.get(), codec, nullptr) : AVERROR_DECODER_NOT_FOUND;
    return error >= 0 ? Result<void>() : Failure{"can't be decoded: " + ffmpegError(error)};
}

/// Headers may promise more than there is, and how long compressed sound is only its packets tell.
Result<void> AudioFileDecoder::measure() {
    // An estimate comes from the size of the file, which makes it exact for samples without a
    // length.
    const bool isEstimate = m_input->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE;
    const bool isPromised = m_track->duration > 0 && (!isEstimate || (m_isOpenEnded && isPcm()));
    const int64_t promised = isPromised ? toFrames(m_track->duration) : 0;
    m_isCut = !(isPcm() ? measurePcm(promised) : measurePackets(promised));
    if (m_length <= 0) return Failure{"is empty"};
    seek(0);
    return {};
}

bool AudioFileDecoder::measurePcm(int64_t promised) {
    m_length = promised;
    seek(promised - 1);
    if (promised > 0 && readPacket()) return true;
    seek(0);
    measurePackets(promised);
    return false;
}

bool AudioFileDecoder::measurePackets(int64_t promised) {
    int64_t padding = 0;  // of the last packet
    int64_t end = 0;      // by the time that the packets name: a hole doesn't bring it closer
    bool endsWhole = false;
    while (readPacket()) {
        endsWhole = m_codec->codec_id == AV_CODEC_ID_MP3 && isWholeMp3Frame(*m_packet);
        if (m_packet->pts != AV_NOPTS_VALUE) end = toFrames(m_packet->pts + m_packet->duration);
        if (m_isCounted) continue;
        std::size_t size = 0;
        const uint8_t* const silence =
            av_packet_get_side_data(m_packet.get(), AV_PKT_DATA_SKIP_SAMPLES, &size);
        leaveOut(silence, size);
        padding = m_readTo - m_decodedTo - toFrames(m_packet->duration);
    }
    if (m_isCounted) m_readTo += countFrames(nullptr);
    m_length = m_readTo - m_silenceBefore - m_silenceAfter - padding;
    if (endsWithinOggPage(*m_input)) return false;
    return std::max(end, m_readTo) + 2 * m_longestPacket >= promised || endsWhole;
}

/// What the decoder gives for a packet, or at the end.
int64_t AudioFileDecoder::countFrames(const AVPacket* packet) {
    int64_t frames = 0;
    avcodec_send_packet(m_codec.get(), packet);
    while (avcodec_receive_frame(m_codec.get(), m_frame.get()) >= 0) {
        frames += m_frame->nb_samples;
        const auto* silence = av_frame_get_side_data(m_frame.get(), AV_FRAME_DATA_SKIP_SAMPLES);
        if (silence) leaveOut(silence->data, silence->size);
    }
    return frames;
}

/// FFmpeg tells how many frames to skip at the start and at the end of a packet's sound.
void AudioFileDecoder::leaveOut(const uint8_t* data, std::size_t size) {
    if (!data || size < 8) return;
    const auto number = [data](int at) {
        return data[at] | data[at + 1] << 8 | data[at + 2] << 16 | int64_t{data[at + 3]} << 24;
    };
    if (m_decodedTo == 0) m_silenceBefore += number(0);
    m_silenceAfter += number(4);
}

void AudioFileDecoder::seek(int64_t position) {
    const int64_t target = std::clamp<int64_t>(position, 0, m_length) + m_silenceBefore;
    if (isPcm()) {
        const AVRational frame = {1, m_rateHz};
        av_seek_frame(m_input.get(), m_track->index,
                      av_rescale_q(target, frame, m_track->time_base), AVSEEK_FLAG_BACKWARD);
        m_readTo = -1;  // the next packet will tell
    } else {
        // Compressed files know only roughly where a moment lies; running through their packets
        // without decoding them is exact, and fast enough.
        m_skipTo = std::max<int64_t>(target - kPreroll * m_longestPacket, 0);
        if (!m_input || m_skipTo < m_readTo) {
            if (!openInput() || !openCodec()) return m_input.reset();
            m_readTo = 0;
        }
    }
    avcodec_flush_buffers(m_codec.get());
}

bool AudioFileDecoder::next(Block& block) {
    if (!m_input || !decodeFrame()) return false;
    m_frameStart = m_decodedTo;
    m_decodedTo += m_frame->nb_samples;
    convertFrame(block);
    return true;
}

bool AudioFileDecoder::decodeFrame() {
    for (bool isAtEnd = false;;) {
        const int error = avcodec_receive_frame(m_codec.get(), m_frame.get());
        if (error >= 0) return true;
        if (isAtEnd || error == AVERROR_EOF) return false;
        isAtEnd = !readPacket();
        avcodec_send_packet(m_codec.get(), isAtEnd ? nullptr : m_packet.get());
    }
}

void AudioFileDecoder::convertFrame(Block& block) {
    const SoundFormat from = {m_rateHz, m_frame->ch_layout.nb_channels,
                              static_cast<AVSampleFormat>(m_frame->format)};
    if (!m_converter || from != m_converterTakes) {  // a file may change its mind
        m_converter = makeConverter(from, {m_rateHz, static_cast<int>(block.size())});
        m_converterTakes = from;
    }
    const int frames = m_frame->nb_samples;
    for (auto& channel : block) channel.assign(static_cast<std::size_t>(frames), 0.0f);
    if (!m_converter) return;
    auto out = channelBytes(block);
    auto** const in = const_cast<const uint8_t**>(m_frame->extended_data);
    swr_convert(m_converter.get(), out.data(), frames, in, frames);
    for (auto& channel : block) {  // a file of floats may hold anything
        std::replace_if(
            channel.begin(), channel.end(), [](float x) { return !std::isfinite(x); }, 0.0f);
    }
}

bool AudioFileDecoder::readPacket() {
    for (;;) {
        av_packet_unref(m_packet.get());
        if (av_read_frame(m_input.get(), m_packet.get()) < 0) return false;
        if (m_packet->stream_index != m_track->index) continue;
        m_decodedTo = m_readTo >= 0 ? m_readTo : toFrames(m_packet->pts);
        m_readTo = m_decodedTo + packetFrames();
        if (m_readTo >= m_skipTo) return true;  // also an empty first one, which decoders need
    }
}

int64_t AudioFileDecoder::packetFrames() {
    if (m_isCounted && m_readPackets == m_counts.size()) {
        m_counts.push_back(countFrames(m_packet.get()));
    }
    const int64_t frames = m_isCounted ? m_counts[m_readPackets++] : toFrames(m_packet->duration);
    m_longestPacket = std::max(m_longestPacket, frames);
    // The last packet of an AAC file says how much of it was sound, yet decodes to a whole one.
    return m_codec->codec_id == AV_CODEC_ID_AAC ? m_longestPacket : frames;
}

int64_t AudioFileDecoder::toFrames(int64_t trackTime) const noexcept {
    return av_rescale_q(trackTime, m_track->time_base, {1, m_rateHz});
}
