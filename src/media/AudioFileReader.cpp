/*
 * Serves a file's sound at a wanted rate, on top of a reader that keeps the file's own rate. If
 * the rates differ, `getSamples` pulls through a converter, otherwise straight from the inner
 * reader. Positions and lengths count frames at the outgoing rate, and `setPosition` translates
 * them for the inner reader. A jump also resets the converter and starts a fade, which later reads
 * carry on.
 */
#include "media/AudioFileReader.h"

#include <algorithm>
#include <limits>

#include "media/ffmpeg.h"

namespace {

constexpr int kInputFrames = 1024;
constexpr int kFadeFrames = 256;  // keeps the first note of a loop

}  // namespace

Result<AudioFileReader::Owned> AudioFileReader::open(const std::filesystem::path& file,
                                                     int channels, int rateHz, CutFile cut) {
    auto opened = AudioFileReaderWithoutChangingSampleRate::open(file, channels, cut);
    if (!opened) return Failure{opened.error()};
    if (rateHz <= 0) rateHz = (*opened)->getSampleRate();
    Owned reader(new AudioFileReader(std::move(*opened), rateHz));
    if (rateHz == reader->m_file->getSampleRate()) return reader;

    const int count = reader->getChannelCount();
    // Both sides have the same channel count, because the inner reader already delivers the wanted
    // channels. Just the rate changes here.
    reader->m_converter = makeConverter({reader->m_file->getSampleRate(), count}, {rateHz, count});
    if (!reader->m_converter) return Failure{"Its sample rate can't be converted"};
    return reader;
}

// The initializers use `m_file`, as `file` has been moved from, and rely on the order of the
// members. From 22,050 to 44,100 Hz the ratio is 2, so 1000 frames of the file become 2000. The
// cap keeps the length within an int.
AudioFileReader::AudioFileReader(AudioFileReaderWithoutChangingSampleRate::Owned file, int rateHz)
    : m_file(std::move(file)),
      m_rateHz(rateHz),
      m_rateRatio(double(rateHz) / m_file->getSampleRate()),
      m_length(static_cast<int>(
          std::min<double>(m_file->getLength() * m_rateRatio, std::numeric_limits<int>::max()))),
      m_input(m_file->getChannelCount(), std::vector<float>(kInputFrames)) {}

int AudioFileReader::getPosition() {
    const ScopeLock hold(m_lock);
    return m_position;
}

void AudioFileReader::setPosition(int frame) {
    const ScopeLock hold(m_lock);
    m_position = std::clamp(frame, 0, m_length);
    // Back to the file's rate: with a ratio of 2, frame 2000 here is frame 1000 there.
    m_file->setPosition(static_cast<int>(m_position / m_rateRatio));
    if (m_converter) swr_init(m_converter.get());  // forgets what it still held
    m_framesToFade = kFadeFrames;
}

// Call it after `setPosition`, which starts a new fade each time.
void AudioFileReader::skipFade() {
    const ScopeLock hold(m_lock);
    m_framesToFade = 0;
}

int AudioFileReader::getSamples(float** channels, int frames) {
    const ScopeLock hold(m_lock);
    frames = std::min(frames, m_length - m_position);
    if (frames <= 0) return 0;
    const int count =
        m_converter ? convert(channels, frames) : m_file->getSamples(channels, frames);
    fadeIn(channels, count);
    // Advances by what was really delivered, which can be less than was asked for when the
    // converter runs dry.
    m_position += count;
    return count;
}

/// Feeds the converter until it has given that many frames, or the file ends.
int AudioFileReader::convert(float** channels, int frames) {
    std::vector<float*> input;
    for (auto& channel : m_input) input.push_back(channel.data());
    auto inputBytes = channelBytes(m_input);
    auto** const in = const_cast<const uint8_t**>(inputBytes.data());
    std::vector<uint8_t*> out(input.size());
    int done = 0;
    int fed = 0;
    // The first round feeds nothing and collects what the converter kept from the previous call.
    // Later rounds feed up to 1024 frames. Once the file gives 0, the input becomes null, and the
    // rounds go on until the converter is empty too.
    for (bool isAtEnd = false;; isAtEnd = fed == 0) {
        for (std::size_t c = 0; c < out.size(); ++c) {
            // Continues behind the frames that earlier rounds have written.
            out[c] = reinterpret_cast<uint8_t*>(channels[c] + done);
        }
        // Without an input, the converter gives what it has kept back.
        const int count =
            swr_convert(m_converter.get(), out.data(), frames - done, isAtEnd ? nullptr : in, fed);
        done += std::max(count, 0);
        if (done == frames || (isAtEnd && count <= 0)) return done;
        fed = m_file->getSamples(input.data(), kInputFrames);
    }
}

void AudioFileReader::fadeIn(float** channels, int frames) {
    for (int i = 0; i < frames && m_framesToFade > 0; ++i, --m_framesToFade) {
        // Rises from 0 with 256 frames to go, over 0.5 with 128, to 255/256 with 1. The counter is
        // a member, so a fade can span several short reads.
        const float gain = 1.0f - static_cast<float>(m_framesToFade) / kFadeFrames;
        for (std::size_t c = 0; c < m_input.size(); ++c) channels[c][i] *= gain;
    }
}
