/*
 * Mixes its input to one channel, feeds that to a reverberator and a SpringLine side by side, and
 * adds their filtered sum to both channels on top of the dry sound. Parameters run from 0 to 1,
 * and apply() turns them into gains, delays and filter designs. plan() moves the line and the
 * gliding levels on before play() uses them. At high sample rates the line runs at half the rate,
 * as it counts in samples and its filters are designed for 44.1 kHz.
 */
#include "effects/reverb/springs/springrevb.h"

#include "dsp/math/gain.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"

namespace {

// Just under 88.2 kHz, so that this rate is already halved, to 44.1 kHz; 96 kHz becomes 48 kHz.
constexpr float kHalfRateFromHz = 88199.0f;

// From -15 dB at 0 to 15 dB at 1, with 0 dB in the middle.
float levelDb(float knob) noexcept { return 30.0f * knob - 15.0f; }
float feedbackOf(float knob) noexcept { return 0.35f * knob + 0.6f; }
// A knob of 0 gives 0, which SpringLine::setDelay() raises to 1.
int32_t delayOf(float knob) noexcept { return toInt(SpringLine::kLongest * knob); }

std::wstring wholeText(float number) { return formatWide(L"%1.0f", number); }
std::wstring wholeDbText(float db) { return formatWide(L"%1.0fdB", db); }
std::wstring levelText(float knob) { return wholeDbText(levelDb(knob)); }
std::wstring hundredthsText(float knob) { return wholeText(100.0f * knob); }

constexpr ParamRow row(const char* label, ParamText text, float initial = 0.5f) {
    return {.label = label, .initial = initial, .text = text};
}
// clang-format off
constexpr ParamRow kRows[springrevb::Count] = {
    row("Spring", levelText),
    row("Reverb", levelText),
    row("Feedback", [](float knob) { return wholeText(feedbackOf(knob)); }),
    row("Delay", [](float knob) { return std::to_wstring(delayOf(knob)); }),
    row("Model", [](float value) -> std::wstring { return value >= 0.5f ? L"Fender Reverb" : L"Reverb Twin"; }, 0.0f),
    row("Mix", text::percent),
    row("A Low", levelText),      row("A High", levelText),      row("A Frequency", text::wholeHertz<100, 1000>),
    row("B Low", levelText),      row("B High", levelText),      row("B Frequency", text::wholeHertz<3000, 8000>),
    row("Reverb Low", levelText), row("Reverb High", levelText), row("Reverb Frequency", text::wholeHertz<3000, 8000>),
    row("Tone", text::wholeHertz<1000, 11000>, 0.1f),
    row("Size", [](float knob) { return wholeText(0.28f * knob + 0.7f); }),
    row("Damping", hundredthsText),
    row("Width", hundredthsText),
    row("Wet", [](float knob) { return wholeDbText(gainToDb(3.0f * knob)); }),
    row("Dry", [](float knob) { return wholeDbText(gainToDb(2.0f * knob)); }),
};
// clang-format on

}  // namespace

springrevb::springrevb() : SteppedFx(kRows, 2) { setDefaults(); }

void springrevb::setAll(const Voice& voice) {
    // The values of a voice must stand in the order of Param, which kRows shares.
    for (int i = 0; i < Count; ++i) setParameter(i, voice[i]);
}

void springrevb::onSampleRateChanged() {
    m_reverb.setRate(static_cast<int32_t>(g_sampleRate));
    clear();
    // The shelves and the tone are designed in Hz, so they have to be designed again once the rate
    // has changed.
    applyAll();
}

void springrevb::clear() noexcept {
    m_spring.clear();
    m_reverb.clear();
    m_held = 0.0f;
}

// `first` is the low gain of a shelf; its high gain and its frequency must follow directly. A
// frequency knob of 0.5 means 550 Hz for shelf A and 5500 Hz for the other two.
void springrevb::designShelf(FiltBiquad& shelf, Param first) noexcept {
    const float knob = value(first + 2);
    const float hz = first == ShelfALow ? 900.0f * knob + 100.0f : 5000.0f * knob + 3000.0f;
    shelf.designFirstOrderShelf(dbToGain(levelDb(value(first))),
                                dbToGain(levelDb(value(first + 1))), hz);
}

void springrevb::designTone() noexcept {
    // The model decides only the kind of this filter, which is why apply() comes here for Model as
    // well as for Tone.
    const auto design = value(Model) > 0.5f ? biquad::highPass : biquad::lowPass;
    m_tone.setCoefficients(design(0.0f, 10000.0f * value(Tone) + 1000.0f, 1.0f));
}

void springrevb::apply(int param, float value) {
    switch (param) {
        case SpringLevel: return m_springLevel.set(dbToGain(levelDb(value)));
        case ReverbLevel: return m_reverbLevel.set(dbToGain(levelDb(value)));
        case Feedback: return m_spring.setFeedback(feedbackOf(value));
        case Delay: return m_spring.setDelay(delayOf(value));
        case Model:
        case Tone: return designTone();
        case WetMix: return m_wetMix.set(value);
        case RoomSize: return m_reverb.setRoomSize(value);
        case Damping: return m_reverb.setDamp(value);
        case Width: return m_reverb.setWidth(value);
        case ReverbWet: return m_reverb.setWet(value);
        case ReverbDry: return m_reverb.setDry(value);
    }
    // What is left are the nine shelf knobs, three to a shelf, sorted by range. This relies on the
    // order A, B, reverberator in Param. One knob redesigns its whole shelf from the stored
    // values, so the new one must be stored before this runs.
    if (param < ShelfBLow) return designShelf(m_shelfA, ShelfALow);
    if (param < ReverbShelfLow) return designShelf(m_shelfB, ShelfBLow);
    designShelf(m_reverbShelf, ReverbShelfLow);
}

void springrevb::plan() noexcept {
    m_spring.plan();
    for (Glide* level : {&m_springLevel, &m_reverbLevel, &m_wetMix}) level->plan();
}

/// The spring hears the odd frames of the step, and each of its samples is held for two.
void springrevb::springAtHalfRate(std::span<float> sound, int at) noexcept {
    // Oddness counts from the start of the block, not of the step. With `at` 0 and four frames,
    // frames 1 and 3 are taken; with `at` 1 and three frames, it is 0 and 2. A single frame at an
    // even `at` leaves `reduced` empty.
    const std::size_t firstOdd = at % 2 == 0;
    StepSound reduced((sound.size() + 1 - firstOdd) / 2);
    for (std::size_t i = 0; i < reduced.size(); ++i) reduced[i] = sound[firstOdd + 2 * i];
    m_spring.process(reduced, at / 2);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // An even first frame still needs the last sample of the step before, so m_held outlives
        // the call.
        if (i % 2 == firstOdd) m_held = reduced[i / 2];
        sound[i] = m_held;
    }
}

void springrevb::play(std::span<float> left, std::span<float> right, int at) noexcept {
    StepSound wet = StepSound::middleOf(left, right);
    StepSound tail(left.size());
    // The reverberator must read the mix before the spring overwrites it in place; it never hears
    // the spring.
    m_reverb.processChannel(0, wet.data(), tail.data(), tail.frames());
    m_reverbShelf.process(tail.data(), tail.data(), tail.frames());
    g_sampleRate >= kHalfRateFromHz ? springAtHalfRate(wet, at) : m_spring.process(wet, at);
    scale(wet, m_springLevel, at);
    addScaled(wet, tail.data(), m_reverbLevel, at);
    // These colour spring and reverberator together, whereas m_reverbShelf has shaped the tail
    // alone.
    for (FiltBiquad* filter : {&m_shelfA, &m_shelfB, &m_tone}) {
        filter->process(wet.data(), wet.data(), wet.frames());
    }
    addScaled(left, wet.data(), m_wetMix, at);
    addScaled(right, wet.data(), m_wetMix, at);
}
