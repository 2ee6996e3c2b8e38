/*
 * Runs a mono delay whose character comes from an EchoUnit table. Knob changes arrive in apply,
 * which sets glides or works out the delay time and the loop's sound again; plan then moves the
 * glides and the line's modulation on by a step, and play renders the sound. There the echoes are
 * read, recorded again together with the input, and afterwards coloured and added to the dry
 * sound, so the colour stays out of the feedback. The unit is held by reference and must outlive
 * the effect.
 */
#include "effects/delay/pedals/MonoEcho.h"

#include "dsp/math/gain.h"
#include "dsp/math/sine.h"
#include "dsp/math/toInt.h"

namespace {

constexpr float kLongestSwaySeconds = 0.002f;

}  // namespace

MonoEcho::MonoEcho(const EchoUnit& unit) : SteppedFx(unit.rows, 1), m_unit(unit) {
    // A unit without an Input or Character knob never sets these in apply, so they start at unity
    // gain and full colour.
    m_input.set(1.0f);
    m_coloured.set(1.0f);
    m_wobble.setRange(unit.leastWobble, unit.mostWobble);
    onSampleRateChanged();
    setDefaults();
}

void MonoEcho::onSampleRateChanged() {
    // At 44.1 kHz, 9.01 s comes to 397341 samples, which is also the default least length, so a
    // lower rate doesn't shorten the line.
    m_line.resize(std::max(m_unit.leastLine, toInt(m_unit.lineSeconds * g_sampleRate)));
    m_line.setGlide(m_unit.glide);
    m_loopHighCut.setLowPassCutoff(m_unit.loopHighCutHz);
    // This has to come before applyAll, where a Tone knob replaces the chain with its own version
    // of the first filter.
    m_colour.set(m_unit.colour);
    applyAll();
}

void MonoEcho::onTempoChanged() {
    m_unit.tempoClears ? m_line.fadeOut() : m_line.leap();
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
    const float value = turned(given);
    switch (m_unit.knobs[param]) {
        case EchoKnob::Time: m_time = value; return setTime();
        case EchoKnob::Sync:
            m_sync = value;
            m_line.leap();
            return setTime();
        case EchoKnob::Level: m_level.set(m_unit.tapersLevel ? tapered(value) : value); break;
        case EchoKnob::Input: m_input.set(dbToGain(30.0f * value - 15.0f)); break;
        case EchoKnob::Repeats: m_repeats.set(m_unit.mostRepeats * value); break;
        case EchoKnob::Tone: {
            // Halfway up the knob, a gain of -18 dB becomes -9 dB; at 1 the filter is flat. A unit
            // with this knob needs at least one colour filter.
            FilterRow filter = m_unit.colour[0];
            filter.gainDb *= 1.0f - value;
            m_colour.set({&filter, 1});
            break;
        }
        case EchoKnob::Rate: m_rateHz = 9.9f * tapered(value) + 0.1f; break;
        case EchoKnob::Depth: m_depth.set(kLongestSwaySeconds * g_sampleRate * value); break;
        case EchoKnob::Character: m_coloured.set(value > 0.5f); break;
        case EchoKnob::Frequency: m_loopKnobs.frequency = value; return setLoop();
        case EchoKnob::Resonance: m_loopKnobs.resonance = value; return setLoop();
        case EchoKnob::Drive: m_loopKnobs.drive = value; return setLoop();
        case EchoKnob::Age: m_loopKnobs.age = value; return setLoop();
    }
}

void MonoEcho::setTime() noexcept {
    const double seconds =
        followsTempo() ? m_bpm.getDelayTime(m_time, getTempo()) : m_unit.seconds(m_time);
    if (m_unit.fadesTime) m_line.leap();
    m_line.setTarget(seconds * g_sampleRate);
    // The loop's filters may depend on the delay time, so a new time has to reach setLoop too.
    m_loopKnobs.seconds = static_cast<float>(seconds);
    setLoop();
}

void MonoEcho::setLoop() noexcept {
    if (!m_unit.loop) return;
    m_voice = m_unit.loop(m_loopKnobs);
    const auto& filters = m_voice.filters;
    m_loopFilters.set({filters.begin(), std::ranges::find(filters, nullptr, &FilterRow::design)});
    m_clipper.set(m_voice.ceiling, m_voice.bias);
    m_warble.set(m_voice.wowMs, m_voice.flutterMs);
}

void MonoEcho::plan() noexcept {
    // A clipper has a DC blocker of its own.
    if (m_voice.ceiling <= 0.0f) m_line.expectFeedback(m_repeats.target());
    m_line.plan(m_coloured.target() * m_wobble.next(), sway() + m_warble.next());
    for (Glide* knob : {&m_level, &m_input, &m_repeats, &m_coloured}) knob->plan();
    m_clipper.plan();
}

double MonoEcho::sway() noexcept {
    m_depth.plan();
    if (m_depth.isSilent()) return 0.0;
    m_turns += m_rateHz * kStepFrames / g_sampleRate;
    // Dropping whole turns, so that 1.25 becomes 0.25, keeps the float precise and leaves the
    // cosine without a jump.
    m_turns -= static_cast<float>(static_cast<int>(m_turns));
    return m_depth.value() * cosineOfTurns(m_turns);
}

void MonoEcho::play(std::span<float> block, std::span<float>, int at) noexcept {
    while (!block.empty()) {
        // The line may serve fewer frames than asked for, so the block goes in parts, and the
        // glides are read at each part's own position.
        const auto part = block.first(static_cast<std::size_t>(m_line.ready(at, block.size())));
        StepSound echoes(part.size()), written(part);
        m_line.read(echoes, at);
        record(written, echoes, at);
        colour(echoes, at);
        addScaled(part, echoes.data(), m_level, at);
        block = block.subspan(part.size());
        at += echoes.frames();
    }
}

void MonoEcho::record(std::span<float> sound, const StepSound& echoes, int at) noexcept {
    StepSound dark(echoes.size());
    const bool darkens = m_unit.loopHighCutHz > 0.0f;
    if (darkens) m_loopHighCut.process(echoes.data(), dark.data(), dark.frames());
    scale(sound, m_input, at);
    m_line.addFeedback(sound, darkens ? dark.data() : echoes.data(), m_repeats, at);
    // Clipping follows the feedback, so it also limits repeats that grow with a gain above 1.
    if (m_voice.ceiling > 0.0f) m_clipper.process(sound, at);
    m_loopFilters.process(sound);
    m_line.write(sound, at);
}

void MonoEcho::colour(StepSound& echoes, int at) noexcept {
    // The filters run even while Character is off, so their state is current when the crossfade
    // brings them back.
    const StepSound plain = echoes;
    m_colour.process(echoes);
    crossfade(echoes, plain.data(), m_coloured, at);
}
