#include "song/stretch/DiracVocoder.h"

#include <rubberband/RubberBandStretcher.h>

#include <algorithm>
#include <vector>

using Stretcher = RubberBand::RubberBandStretcher;

namespace {

constexpr int kOptions = Stretcher::OptionProcessRealTime | Stretcher::OptionEngineFiner |
                         Stretcher::OptionChannelsTogether | Stretcher::OptionPitchHighConsistency |
                         Stretcher::OptionThreadingNever;

}  // namespace

DiracVocoder::DiracVocoder(IAudioReadableStream& inner) : PhaseVocoder(inner) {}

DiracVocoder::~DiracVocoder() = default;

/// With a new stretcher: the reset of version 3.1 leaves some of the old sound and its timing.
void DiracVocoder::start() {
    m_stretcher =
        std::make_unique<Stretcher>(getSampleRate(), kChannels, kOptions, 1.0 / speed(), pitch());
    m_output = 0;
    m_paces = {{0, speed()}};

    std::vector<float> silence(m_stretcher->getPreferredStartPad());
    const float* const pad[] = {silence.data(), silence.data()};
    m_stretcher->process(pad, silence.size(), false);
    std::vector<float> unheard(m_stretcher->getStartDelay());
    retrieve(std::array{unheard.data(), unheard.data()}.data(), static_cast<int>(unheard.size()));
}

double DiracVocoder::stretch(float** channels, int frames) {
    followKnobs();
    retrieve(channels, frames);
    while (m_paces.size() > 1 && m_paces[1].output <= m_output) m_paces.pop_front();
    m_output += frames;
    return static_cast<double>(m_paces.front().speed) * frames;
}

void DiracVocoder::followKnobs() {
    if (m_stretcher->getPitchScale() != pitch()) m_stretcher->setPitchScale(pitch());
    if (m_paces.back().speed == speed()) return;
    m_stretcher->setTimeRatio(1.0 / speed());
    const auto held = static_cast<int64_t>(m_stretcher->getStartDelay()) + m_stretcher->available();
    m_paces.push_back({m_output + held, speed()});
}

void DiracVocoder::retrieve(float* const* channels, int frames) {
    float* const input[] = {m_input[0].data(), m_input[1].data()};
    for (int done = 0; done < frames;) {
        if (m_stretcher->available() > 0) {
            float* const rest[] = {channels[0] + done, channels[1] + done};
            done += static_cast<int>(m_stretcher->retrieve(rest, frames - done));
            continue;
        }
        const int required = static_cast<int>(m_stretcher->getSamplesRequired());
        const int count = std::clamp(required, 1, kFeedFrames);
        pull(input, count);
        m_stretcher->process(input, count, false);
    }
}
