#include "song/stretch/DiracVocoder.h"

#include <rubberband/RubberBandStretcher.h>

#include <algorithm>
#include <cmath>
#include <mutex>
#include <vector>

#include "dsp/fft/fftwPlan.h"

using Stretcher = RubberBand::RubberBandStretcher;

namespace {

constexpr int kOptions = Stretcher::OptionProcessRealTime | Stretcher::OptionEngineFiner |
                         Stretcher::OptionChannelsTogether | Stretcher::OptionPitchHighConsistency |
                         Stretcher::OptionThreadingNever;
constexpr double kAllowedDrift = 512.0;  // frames

}  // namespace

DiracVocoder::DiracVocoder(IAudioReadableStream& inner) : PhaseVocoder(inner) {}

// Rubber Band may use FFTW: it plans until its first sound comes out, and cleans up at the end.

DiracVocoder::~DiracVocoder() {
    const ScopeLock hold(g_fftwPlanner);
    m_stretcher.reset();
}

/// With a new stretcher: the reset of version 3.1 leaves some of the old sound and its timing.
void DiracVocoder::start() {
    {
        const ScopeLock hold(g_fftwPlanner);
        m_stretcher = std::make_unique<Stretcher>(getSampleRate(), kChannels, kOptions,
                                                  1.0 / speed(), pitch());
        std::vector<float> silence(m_stretcher->getPreferredStartPad());
        const float* const pad[] = {silence.data(), silence.data()};
        m_stretcher->process(pad, silence.size(), false);
    }
    m_fed = m_output = 0;
    m_heard = 0.0;
    m_paces = {{0, speed()}};

    std::vector<float> unheard(m_stretcher->getStartDelay());
    retrieve(std::array{unheard.data(), unheard.data()}.data(), static_cast<int>(unheard.size()));
    m_drift = 0.0;
}

double DiracVocoder::stretch(float** channels, int frames) {
    followKnobs();
    while (m_paces.size() > 1 && m_paces[1].output <= m_output) m_paces.pop_front();
    retrieve(channels, frames);
    m_output += frames;
    double input = static_cast<double>(m_paces.front().speed) * frames;
    if (std::abs(m_drift) > kAllowedDrift) input *= 1.0 + std::copysign(0.25, m_drift);
    m_heard += input;
    return input;
}

void DiracVocoder::followKnobs() {
    if (m_stretcher->getPitchScale() != pitch()) m_stretcher->setPitchScale(pitch());
    if (m_paces.back().speed == speed()) return;
    m_stretcher->setTimeRatio(1.0 / speed());
    const auto held = static_cast<int64_t>(m_stretcher->getStartDelay()) + m_stretcher->available();
    m_paces.push_back({m_output + held, speed()});
}

void DiracVocoder::retrieve(float* const* channels, int frames) {
    for (int done = 0; done < frames;) {
        while (m_stretcher->available() <= 0) feed(done);
        float* const rest[] = {channels[0] + done, channels[1] + done};
        const int count = std::min(frames - done, m_stretcher->available());
        done += static_cast<int>(m_stretcher->retrieve(rest, count));
    }
}

/// While it has nothing to give, the stretcher tells where it stands: its next window is centred
/// one pad before the end of what it requires, and that is heard one delay later.
void DiracVocoder::feed(int retrieved) {
    const int required = static_cast<int>(m_stretcher->getSamplesRequired());
    const double centre = double(m_fed + required) - double(m_stretcher->getPreferredStartPad());
    const double ahead = double(m_stretcher->getStartDelay() + retrieved) * speed();
    m_drift = m_paces.size() == 1 ? centre - ahead - m_heard : 0.0;

    float* const input[] = {m_input[0].data(), m_input[1].data()};
    const int count = std::clamp(required, 1, kFeedFrames);
    pull(input, count);
    std::unique_lock planning(g_fftwPlanner, std::defer_lock);
    if (m_output == 0) planning.lock();
    m_stretcher->process(input, count, false);
    m_fed += count;
}
