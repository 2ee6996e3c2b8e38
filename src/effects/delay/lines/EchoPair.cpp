#include "effects/delay/lines/EchoPair.h"

#include "dsp/math/toInt.h"

void EchoPair::resize(float leastSamples, float seconds) {
    for (EchoLine& line : m_lines) {
        line.resize(toInt(std::max(leastSamples, seconds * g_sampleRate)));
    }
}

void EchoPair::clear() noexcept {
    for (EchoLine& line : m_lines) line.clear();
}

void EchoPair::setGlide(double share) noexcept {
    for (EchoLine& line : m_lines) line.setGlide(share);
}

void EchoPair::setTone(float highCutHz) noexcept {
    m_dark = true;
    for (FiltOnePole& filter : m_tone) filter.setLowPassCutoff(highCutHz);
}

void EchoPair::plan(double leftWobble, double rightWobble) noexcept {
    m_lines[0].plan(leftWobble);
    m_lines[1].plan(rightWobble);
    m_repeats.follow(m_repeatsTarget);
}

void EchoPair::hear(std::size_t side, std::span<float> echoes, int at) noexcept {
    m_lines[side].read(echoes, at);
    if (!m_dark) return;
    m_tone[side].process(echoes.data(), echoes.data(), static_cast<int32_t>(echoes.size()));
}

void EchoPair::process(Sides& sound, int frames, int at) noexcept {
    Sides echoes;
    std::array<float, kStepFrames> written;
    for (int done = 0; done < frames;) {
        const auto rest = static_cast<std::size_t>(frames - done);
        const int from = at + done;
        const int ready = std::min(m_lines[0].ready(from, rest), m_lines[1].ready(from, rest));
        const auto size = static_cast<std::size_t>(ready);
        for (std::size_t side = 0; side < 2; ++side) hear(side, {echoes[side].data(), size}, from);
        for (std::size_t side = 0; side < 2; ++side) {
            const float* again = echoes[m_crosses ? 1 - side : side].data();
            float* in = sound[side].data() + done;
            for (int i = 0; i < ready; ++i) written[i] = in[i] + m_repeats.at(from + i) * again[i];
            m_lines[side].write({written.data(), size});
            std::copy_n(echoes[side].data(), ready, in);
        }
        done += ready;
    }
}
