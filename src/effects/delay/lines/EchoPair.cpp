/*
 * Runs two echo lines as a stereo pair whose repeats stay on their side or cross over. For each
 * step, plan() comes first, then process() covers the step in one or more calls, replacing the
 * sound by its echoes. Both lines share one gain for the repeats.
 */
#include "effects/delay/lines/EchoPair.h"

#include "dsp/math/toInt.h"
#include "dsp/sampleRate.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/lines/ReverseLine.h"

namespace {

std::unique_ptr<EchoTape> makeLine(EchoPair::Kind kind) {
    if (kind == EchoPair::Reversed) return std::make_unique<ReverseLine>();
    auto line = std::make_unique<EchoLine>(EchoTape::kEndlessBlockHz);
    // Per sample: about half of the way is left after 13,900 samples, unless the line's own speed
    // limit makes it slower.
    line->setGlide(0.00005);
    return line;
}

}  // namespace

EchoPair::EchoPair(Kind kind) : m_kind(kind), m_lines{makeLine(kind), makeLine(kind)} {}

void EchoPair::resize(float leastSamples, float seconds) {
    for (auto& line : m_lines) line->resize(toInt(std::max(leastSamples, seconds * g_sampleRate)));
}

void EchoPair::clear() noexcept {
    for (auto& line : m_lines) line->clear();
}

void EchoPair::fadeOut() noexcept {
    for (auto& line : m_lines) line->fadeOut();
}

void EchoPair::leap() noexcept {
    for (auto& line : m_lines) line->leap();
}

void EchoPair::setRepeats(float gain) noexcept {
    m_repeats.set(gain);
    for (auto& line : m_lines) line->expectFeedback(gain);
}

void EchoPair::setTone(float highCutHz) noexcept {
    // Stays on from here, as nothing in this class turns it off again.
    m_dark = true;
    for (FiltOnePole& filter : m_tone) filter.setLowPassCutoff(highCutHz);
}

void EchoPair::plan(double leftWobble, double rightWobble) noexcept {
    m_lines[0]->plan(leftWobble);
    m_lines[1]->plan(rightWobble);
    m_repeats.plan();
}

void EchoPair::hear(std::size_t side, std::span<float> echoes, int at) noexcept {
    m_lines[side]->read(echoes, at);
    if (!m_dark) return;
    // Filters the echoes before they are fed back, so each further repeat gets darker.
    m_tone[side].process(echoes.data(), echoes.data(), static_cast<int32_t>(echoes.size()));
}

void EchoPair::process(Sides& sound, int frames, int at) noexcept {
    Sides echoes;
    for (int done = 0; done < frames;) {
        const auto rest = static_cast<std::size_t>(frames - done);
        const int from = at + done;
        // Both lines must be able to deliver the same stretch. It has to be at least one sample,
        // or the loop would never end.
        const int ready = std::min(m_lines[0]->ready(from, rest), m_lines[1]->ready(from, rest));
        const auto size = static_cast<std::size_t>(ready);
        // Both sides are read before either is written, because a crossed line needs the echoes of
        // the other.
        for (std::size_t side = 0; side < 2; ++side) hear(side, {echoes[side].data(), size}, from);
        for (std::size_t side = 0; side < 2; ++side) {
            const std::span part{sound[side].data() + done, size};
            const float* again = echoes[m_kind == Crossed ? 1 - side : side].data();
            m_lines[side]->addFeedback(part, again, m_repeats, from);
            m_lines[side]->write(part, from);
            // Last, since until here the part still holds the input that goes onto the line.
            std::copy_n(echoes[side].data(), ready, part.begin());
        }
        done += ready;
    }
}
