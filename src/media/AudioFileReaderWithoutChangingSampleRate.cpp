/*
 * Gives a decoder's blocks out as a gapless stream of frames. `getSamples` alternates between
 * copying from the current block and decoding the next one, until the request is filled or the
 * file's length is reached. `m_position` is the next frame to deliver and `m_blockStart` the place
 * of the block's first frame; a gap between them becomes silence. Both change under the lock,
 * together with the block.
 */
#include "media/AudioFileReaderWithoutChangingSampleRate.h"

#include <algorithm>

#include "core/text/numbers.h"
#include "media/AudioFileDecoder.h"

using Reader = AudioFileReaderWithoutChangingSampleRate;

Result<Reader::Owned> Reader::open(const std::filesystem::path& file, int channels, CutFile cut) {
    auto decoder = AudioFileDecoder::open(file);
    if (decoder && (*decoder)->isCut() && cut == CutFile::IsRefused) {
        return Failure{'"' + file.filename().string() + "\" is cut short."};
    }
    if (!decoder) return Failure{decoder.error()};
    // The block needs at least one channel, since `copyBlock` takes its length from the first.
    if (channels <= 0) channels = (*decoder)->channels();
    return Owned(new Reader(std::move(*decoder), channels));
}

Reader::AudioFileReaderWithoutChangingSampleRate(std::unique_ptr<AudioFileDecoder> decoder,
                                                 int channels)
    : m_decoder(std::move(decoder)), m_block(static_cast<std::size_t>(channels)) {}

// Defined here, where `AudioFileDecoder` is a complete type; the header merely declares it, and
// the `unique_ptr` must be able to delete it.
Reader::~AudioFileReaderWithoutChangingSampleRate() = default;

int Reader::getLength() { return toInt(m_decoder->length()); }
int Reader::getSampleRate() { return m_decoder->rateHz(); }
bool Reader::isCut() const { return m_decoder->isCut(); }

int Reader::getPosition() {
    const ScopeLock hold(m_lock);
    return toInt(m_position);
}

void Reader::setPosition(int frame) {
    const ScopeLock hold(m_lock);
    m_position = std::clamp<int64_t>(frame, 0, m_decoder->length());
    m_decoder->seek(m_position);
    // An empty block at the new position has nothing to copy, so the next read decodes first. Old
    // samples would otherwise be taken for those at the new place.
    m_blockStart = m_position;
    for (auto& channel : m_block) channel.clear();
}

int Reader::getSamples(float** channels, int frames) {
    const ScopeLock hold(m_lock);
    // Negative when nothing is left to read or `frames` is negative; then the loop doesn't run and
    // 0 is returned.
    frames = toInt(std::min<int64_t>(frames, m_decoder->length() - m_position));
    for (int done = 0; done < frames;) {
        const int copied = copyBlock(channels, done, frames - done);
        m_position += copied;
        done += copied;
        // Nothing copied means that the block is used up, or lies wholly before the position.
        if (copied == 0) decodeBlock();
    }
    return std::max(frames, 0);
}

void Reader::decodeBlock() {
    if (m_decoder->next(m_block)) {
        m_blockStart = m_decoder->position();
    } else {
        m_blockStart = m_decoder->length();  // silence up to there, if anything is missing
    }
}

/// Copies what the block holds for the current position, or the silence before it.
int Reader::copyBlock(float** channels, int at, int frames) {
    // With the position at 100 and the block at 150, 50 frames of silence come first. At 180 the
    // value is -30, so copying starts at the block's sample 30, and a block of 1000 has 970 left.
    const int64_t silence = m_blockStart - m_position;
    const int64_t left = m_blockStart + static_cast<int64_t>(m_block[0].size()) - m_position;
    const int count =
        static_cast<int>(std::clamp<int64_t>(silence > 0 ? silence : left, 0, frames));
    for (std::size_t c = 0; c < m_block.size(); ++c) {
        if (silence > 0) {
            std::fill_n(channels[c] + at, count, 0.0f);
        } else {
            std::copy_n(m_block[c].data() - silence, count, channels[c] + at);
        }
    }
    return count;
}
