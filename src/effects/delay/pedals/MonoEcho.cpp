#include "effects/delay/pedals/MonoEcho.h"

#include "dsp/math/gain.h"
#include "dsp/math/sine.h"
#include "dsp/math/toInt.h"

namespace {

constexpr int kStepsPerWobble = 4;
constexpr float kLongestSwaySeconds = 0.002f;

}  // namespace

MonoEcho::MonoEcho(const EchoUnit& unit) : SteppedFx(unit.rows, 1), m_unit(unit) {
    onSampleRateChanged();
    setDefaults();
}

void MonoEcho::onSampleRateChanged() {
    m_line.resize(std::max(m_unit.leastLine, toInt(m_unit.lineSeconds * g_sampleRate)));
    m_line.setGlide(m_unit.glide);
    m_loopHighCut.setLowPassCutoff(m_unit.loopHighCutHz);
    m_colour.set(m_unit.colour);
    applyAll();
}

void MonoEcho::onTempoChanged() {
    if (m_unit.tempoClears) m_line.clear();
    setTime();
}

void MonoEcho::reset() {
    SteppedFx::reset();
    m_line.clear();
}

std::wstring MonoEcho::timeText(float value) const {
    return followsTempo() ? m_bpm.getDivisionText(value)
                          : m_unit.timeText(1000.0 * m_unit.seconds(value));
}
std::wstring MonoEcho::getParameterText(int32_t index) {
    return isTime(index) ? timeText(value(index)) : TableFx::getParameterText(index);
}
std::wstring MonoEcho::getParameterText(int32_t index, float value) {
    return isTime(index) && m_unit.tellsTimes ? timeText(value)
                                              : TableFx::getParameterText(index, value);
}

void MonoEcho::apply(int param, float given) {
    const float value = std::clamp(given, 0.0f, 1.0f);  // presets may hold anything
    switch (m_unit.knobs[param]) {
        case EchoKnob::Time: m_time = value; return setTime();
        case EchoKnob::Sync: m_sync = value; return setTime();
        case EchoKnob::Level: m_levelTarget = m_unit.tapersLevel ? audioTaper(value) : value; break;
        case EchoKnob::Input: m_inputTarget = dbToGain(30.0f * value - 15.0f); break;
        case EchoKnob::Repeats: m_repeatsTarget = m_unit.mostRepeats * value; break;
        case EchoKnob::Tone: {
            FilterRow filter = m_unit.colour[0];
            filter.gainDb *= 1.0f - value;
            m_colour.set({&filter, 1});
            break;
        }
        case EchoKnob::Rate: m_rateTarget = 9.9f * audioTaper(value) + 0.1f; break;
        case EchoKnob::Depth: m_depthTarget = kLongestSwaySeconds * g_sampleRate * value; break;
        case EchoKnob::Character: m_coloured = value > 0.5f; break;
    }
}

void MonoEcho::setTime() noexcept {
    const double seconds =
        followsTempo() ? m_bpm.getDelayTime(m_time, getTempo()) : m_unit.seconds(m_time);
    m_line.setTarget(seconds * g_sampleRate);
}

void MonoEcho::plan() noexcept {
    m_line.plan(m_coloured ? wobble() : 0.0, sway());
    m_level.follow(m_levelTarget);
    m_input.follow(m_inputTarget);
    m_repeats.follow(m_repeatsTarget);
}

double MonoEcho::wobble() noexcept {
    if (m_unit.mostWobble > 0.0f && m_steps++ % kStepsPerWobble == 0) {
        m_wobble = std::uniform_real_distribution(m_unit.leastWobble, m_unit.mostWobble)(m_random);
    }
    return m_wobble;
}

double MonoEcho::sway() noexcept {
    if (m_depthTarget <= 0.0f && m_depth < 0.001f) return 0.0;
    constexpr float kDepthShare = 0.016f;  // a time constant of 2000 samples
    m_rateHz += 0.27f * (m_rateTarget - m_rateHz);
    m_depth += kDepthShare * (m_depthTarget - m_depth);
    m_turns += m_rateHz * kStepFrames / g_sampleRate;
    m_turns -= static_cast<float>(static_cast<int>(m_turns));
    return m_depth * cosineOfTurns(m_turns);
}

void MonoEcho::play(std::span<float> block, std::span<float>, int at) noexcept {
    std::array<float, kStepFrames> echoes, written;
    while (!block.empty()) {
        const int frames = m_line.ready(at, block.size());
        const std::span wet{echoes.data(), static_cast<std::size_t>(frames)};
        m_line.read(wet, at);

        const float* again = echoes.data();
        if (m_unit.loopHighCutHz > 0.0f) {
            m_loopHighCut.process(echoes.data(), written.data(), frames);
            again = written.data();
        }
        for (int i = 0; i < frames; ++i) {
            written[i] = m_input.at(at + i) * block[i] + m_repeats.at(at + i) * again[i];
        }
        m_line.write({written.data(), wet.size()});

        if (m_coloured) m_colour.process(wet);
        for (int i = 0; i < frames; ++i) block[i] += m_level.at(at + i) * echoes[i];
        block = block.subspan(wet.size());
        at += frames;
    }
}
