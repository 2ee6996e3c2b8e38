/*
 * Runs each step through four fixed filters, adds dispersed feedback from a delay line, writes the
 * sum to the line and hands back only what the line gives out, so nothing of the input passes
 * straight through. plan() starts and advances the crossfade that read() uses while the delay
 * changes.
 */
#include "effects/reverb/springs/SpringLine.h"

#include "dsp/fades/StepSound.h"
#include "effects/reverb/springs/springTables.h"

namespace {

constexpr int32_t kReturnDelay = 128;  // from the line's output back to its input

// clang-format off
/// At 44.1 kHz: a low-pass, notches at 4.3 and 5.15 kHz, and a peak at 6.3 kHz.
constexpr BiquadCoefficients kTransducer[] = {
    {0.03733818, 0.07467636, 0.03733818, -1.60109, 0.66837},
    {0.9752682, -1.5889428,  0.9668988,  -1.59053, 0.9441},
    {0.9394374, -1.390719,   0.9331548,  -1.39211, 0.87447},
    {1.0247076, -1.2297024,  0.947607,   -1.23094, 0.97427},
};
// clang-format on

}  // namespace

SpringLine::SpringLine() : m_dispersion(kLowDispersion) {
    m_line.resize(kLongest + kReturnDelay + kStepFrames);
    m_arrival.setOn(true);
    for (std::size_t i = 0; i < m_transducer.size(); ++i) {
        m_transducer[i].setCoefficients(kTransducer[i]);
    }
}

void SpringLine::clear() noexcept {
    m_line.clear();
    m_dispersion.clear();
}

void SpringLine::setDelay(int32_t samples) noexcept { m_target = std::clamp(samples, 1, kLongest); }

void SpringLine::plan() noexcept {
    // A new target waits until the running fade is over, since read() can blend no more than two
    // delays. Of several set meanwhile, only the last is taken up.
    if (m_target != m_delay && m_arrival.hasArrived()) {
        m_delayBefore = std::exchange(m_delay, m_target);
        m_arrival.startFrom(0.0f);
    }
    m_arrival.plan();
    m_feedback.plan();
}

void SpringLine::read(int32_t late, std::span<float> out, int at) const noexcept {
    StepSound spare(out.size());
    std::copy_n(m_line.past(m_delay - 1 + late, spare), out.size(), out.begin());
    if (m_arrival.restsAt(1.0f)) return;
    crossfade(out, m_line.past(m_delayBefore - 1 + late, spare), m_arrival, at);
}

void SpringLine::process(std::span<float> sound, int at) noexcept {
    StepSound again(sound.size());
    for (FiltBiquad& filter : m_transducer)
        filter.process(sound.data(), sound.data(), again.frames());
    // The line does not hold this step yet, so a read here comes out a step late, and the
    // dispersion adds its own latency. Taking both off keeps the return at kReturnDelay for any
    // step size.
    read(kReturnDelay - m_dispersion.latency() - again.frames(), again, at);
    m_dispersion.process(again);
    addScaled(sound, again.data(), m_feedback, at);
    m_line.write(sound);
    read(0, sound, at);
}
