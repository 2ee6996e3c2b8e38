/*
 * Strings a file reader, a loop stage and a time-stretching engine together, and fades the sound
 * out before a loop jumps back. The object is itself the stream that the engine reads: each pull
 * of the engine ends in getSamples(), which asks the loop stage, which stands on the reader. The
 * finished sound is taken from engine().
 */
#include "song/SongChain.h"

#include <algorithm>

#include "song/stretch/DiracVocoder.h"
#include "song/stretch/PhaseVocoderImpl.h"

namespace {

constexpr int kFadeFrames = 256;

std::unique_ptr<PhaseVocoder> engineFor(IAudioReadableStream& stream) {
    const int rateHz = stream.getSampleRate();
    if (rateHz == 44100 || rateHz == 48000) return std::make_unique<DiracVocoder>(stream);
    return std::make_unique<PhaseVocoderImpl>(stream);
}

}  // namespace

Result<std::unique_ptr<SongChain>> SongChain::open(const std::filesystem::path& file, int rateHz) {
    auto reader = AudioFileReader::open(file, PhaseVocoder::kChannels, rateHz, CutFile::IsPlayed);
    if (!reader) return Failure{reader.error()};
    return std::unique_ptr<SongChain>(new SongChain(std::move(*reader)));
}

SongChain::SongChain(AudioFileReader::Owned reader)
    : m_songReader(std::move(reader)), m_loopStream(m_songReader.get()) {
    // engineFor() already asks this object for its sample rate, so the loop stage has to be in
    // place before the engine is made.
    setInnerStream(&m_loopStream);
    m_engine = engineFor(*this);
}

void SongChain::seek(int frame, bool fadesIn) {
    m_engine->setPosition(frame);
    // This has to come before prime(), which already reads the first frames.
    if (!fadesIn) m_songReader->skipFade();
    m_engine->prime();  // a compressed file is only now run through up to there
}

int SongChain::getSamples(float** channels, int frames) {
    bool isOn = false;
    int first = 0;
    int last = 0;
    m_loopStream.getLoop(&isOn, &first, &last);
    if (!isOn) return m_loopStream.getSamples(channels, frames);
    const bool isPast = getPosition() > last;  // the stage jumps after this read
    const int left = isPast ? frames : last + 1 - getPosition();
    const int fadeFrames = isPast ? frames : kFadeFrames;
    const int count = m_loopStream.getSamples(channels, std::min(frames, left));
    // The fade may span several reads: with 100 frames left it goes on at 100/256, and ends at
    // 1/256 on the loop's last frame.
    for (int i = std::max(left - fadeFrames, 0); i < count; ++i) {
        const float gain = static_cast<float>(left - i) / static_cast<float>(fadeFrames);
        for (int c = 0; c < PhaseVocoder::kChannels; ++c) channels[c][i] *= gain;
    }
    return count;
}
