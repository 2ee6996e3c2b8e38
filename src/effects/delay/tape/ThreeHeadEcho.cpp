#include "effects/delay/tape/ThreeHeadEcho.h"

#include "core/text/formatWide.h"
#include "dsp/math/toInt.h"

namespace {

constexpr MeterRow kMeters[] = {vuMeter("Input", 0, "Levels")};

float levelDb(float knob) noexcept { return 30.0f * knob - 15.0f; }
float shelfDb(float knob) noexcept { return 24.0f * knob - 12.0f; }

}  // namespace

double ThreeHeadEcho::freeMs(std::size_t head, float knob) noexcept {
    constexpr double kShortest[] = {69.0, 131.0, 189.0}, kLongest[] = {177.0, 337.0, 489.0};
    return kShortest[head] + (kLongest[head] - kShortest[head]) * knob;
}

std::wstring ThreeHeadEcho::balanceText(float knob) {
    const int32_t away = toInt(std::abs(knob - 0.5) * 100.0);
    return away == 0 ? L"0" : formatWide(knob < 0.5f ? L"%dL" : L"%dR", away);
}

ThreeHeadEcho::ThreeHeadEcho(std::span<const ParamRow> rows, bool spreads)
    : MeteredFx(rows, 2), m_spreads(spreads) {
    for (TapeHead& head : m_heads) head.track().setGlide(0.001);
}

std::span<const MeterRow> ThreeHeadEcho::meterRows() const { return kMeters; }

void ThreeHeadEcho::onSampleRateChanged() {
    for (TapeHead& head : m_heads) head.track().resizeToSeconds(11.8f);  // a bar at 21 BPM
    m_tube.onSampleRateChanged();
    applyAll();
}

void ThreeHeadEcho::reset() {
    SteppedFx::reset();
    for (TapeHead& head : m_heads) head.track().clear();
    m_tube.clear();
    m_flutter.restart();
}

void ThreeHeadEcho::glideToTimes() {
    for (std::size_t i = 0; i < kHeads; ++i)
        m_heads[i].track().setTarget(seconds(i) * g_sampleRate);
}

void ThreeHeadEcho::leapToTimes() {
    for (TapeHead& head : m_heads) head.track().leap();
    glideToTimes();
}

void ThreeHeadEcho::setInput(float knob) noexcept { m_input.set(dbToGain(levelDb(knob))); }
void ThreeHeadEcho::setOutput(float knob) noexcept { m_output.set(dbToGain(levelDb(knob))); }

void ThreeHeadEcho::setEchoLevel(float level, float balance) noexcept {
    m_sides[0].level.set(level * std::min(1.0f, 2.0f - 2.0f * balance));
    m_sides[1].level.set(level * std::min(1.0f, 2.0f * balance));
}

void ThreeHeadEcho::setFeedback(float gain) noexcept {
    for (TapeHead& head : m_heads) {
        head.setFeedback(gain);
        head.track().expectFeedback(gain);
    }
}

void ThreeHeadEcho::setFlutter(float knob) noexcept {
    m_flutter.setRange(4.41f + 8.82f * knob, 13.23f + 17.64f * knob);  // samples, at any rate
}

void ThreeHeadEcho::setBass(float knob) noexcept {
    for (Side& side : m_sides) side.bass.designLowShelf(shelfDb(knob), 125.0f, 4.0f);
}

void ThreeHeadEcho::setTreble(float knob) noexcept {
    for (Side& side : m_sides) side.treble.designHighShelf(shelfDb(knob), 3500.0f, 4.0f);
}

void ThreeHeadEcho::plan() noexcept {
    const double flutter = m_flutter.next();
    for (TapeHead& head : m_heads) head.plan(flutter);
    for (Glide& heard : m_heard) heard.plan();
    for (Side& side : m_sides) side.level.plan();
    for (Glide* knob : {&m_input, &m_output, &m_undelayed}) knob->plan();
}

void ThreeHeadEcho::Side::shape(StepSound& echoes) noexcept {
    bass.process(echoes.data(), echoes.data(), echoes.frames());
    treble.process(echoes.data(), echoes.data(), echoes.frames());
}

void ThreeHeadEcho::play(std::span<float> left, std::span<float> right, int at) noexcept {
    StepSound recorded = StepSound::middleOf(left, right);
    scale(recorded, m_input, at);
    m_meter.process(recorded);
    m_tube.process(recorded);

    const bool apart = m_spreads && !right.empty();
    StepSound sums[] = {StepSound::silence(left.size()), StepSound::silence(left.size())};
    for (std::size_t i = 0; i < kHeads; ++i) {
        StepSound echoes = recorded;
        m_heads[i].process(echoes, at);
        if (!apart || i < 2) addScaled(sums[0], echoes.data(), m_heard[i], at);
        if (apart && i > 0) addScaled(sums[1], echoes.data(), m_heard[i], at);
    }
    for (std::size_t c = 0; c < (apart ? 2 : 1); ++c) {
        addScaled(sums[c], recorded.data(), m_undelayed, at);
        m_sides[c].shape(sums[c]);
    }
    addScaled(left, sums[0].data(), m_sides[0].level, at);
    addScaled(right, sums[apart].data(), m_sides[1].level, at);
    scale(left, m_output, at);
    scale(right, m_output, at);
}
