/*
 * Makes four octaves of the input, two below and two above, and mixes them with a dry voice.
 * Control takes three steps: apply turns parameters into targets, plan readies the voices and
 * glides, and play reads the glides at positions counted from `at`. In play the input, plain or
 * swelled, feeds the octaves in pairs, and the dry voice passes as many stages as its path
 * parameter asks for. The upper octaves, and the dry voice at its last stage, also feed the
 * detune; the lower octaves bypass it. The finished sound is copied to the right channel if there
 * is one.
 */
#include "core/text/formatWide.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/fir/Convolver.h"
#include "dsp/math/gain.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/pitch/PitchVoice.h"
#include "effects/pitch/octaves/Detune.h"
#include "effects/pitch/pitchRows.h"

namespace {

// The order is relied on: it is that of kRows, Dry to TwoUp index m_levels, and an octave's number
// less TwoDown indexes m_octaves. A new level placed after TwoUp would miss the test in apply.
enum Param { Dry, TwoDown, OneDown, OneUp, TwoUp, DryPath, Q, Attack, LowPass, DetuneDepth };
/// How many of the stages the dry voice passes.
enum DryStages { None, WithAttack, WithLowPass, WithDetune };

constexpr float kStops[] = {0.0f, 0.3f, 0.6f, 1.0f};
constexpr float kQs[] = {0.7f, 1.0f, 2.0f, 4.0f};
/// Passes nothing at a quarter of the rate and at half: played four times as fast, that would fold
/// back among the notes.
constexpr float kAntiAlias[] = {1 / 16.0f, 2 / 16.0f, 3 / 16.0f, 4 / 16.0f,
                                3 / 16.0f, 2 / 16.0f, 1 / 16.0f};

// The limits lie between the values of kStops, so each stop has a range of its own: 0.3 gives 1,
// 0.6 gives 2 and 1.0 gives 3. The result fits any table of four.
int stopOf(float value) { return value < 0.2f ? 0 : value < 0.5f ? 1 : value < 0.8f ? 2 : 3; }
std::wstring pathText(float value) {
    return std::array{L"BYPASS", L"ATTACK", L"ATTACK+LP", L"ATTACK+LP+DETUNE"}[stopOf(value)];
}
std::wstring plainQ(float value) { return formatWide(L"%1.1f", kQs[stopOf(value)]); }

constexpr ParamRow faderRow(const char* label) { return knobRow(label, 0.5f).as(Control::Fader); }

constexpr ParamRow kRows[] = {
    faderRow("Dry"),
    faderRow("-2 Oct"),
    faderRow("-1 Oct"),
    faderRow("+1 Oct"),
    faderRow("+2 Oct"),
    choiceRow("Dry Path", 0.0f, pathText, kStops),
    choiceRow("Filter Q", 0.0f, plainQ, kStops).shownAs(plainQ),
    knobRow("Attack", 0.0f),
    knobRow("Low Pass", 1.0f),
    knobRow("Detune", 0.0f),
};

/// Four octaves and the dry sound, with a slow attack, a resonant low-pass and a detune.
class fxPOG2PolyOctaver final : public SteppedFx {
public:
    fxPOG2PolyOctaver() : SteppedFx(kRows, 2) {
        setDefaults();
        onSampleRateChanged();
    }

    using SteppedFx::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        return (index == Q ? L"Q:" : L"") + SteppedFx::getParameterText(index);
    }

    void onSampleRateChanged() override {
        m_detune.onSampleRateChanged();
        reset();
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        for (PitchVoice& voice : m_octaves) voice.reset();
        m_swell.reset();
        m_detune.clear();
    }

private:
    void apply(int param, float value) override {
        if (param == Attack) {
            // The coefficient spans four decades: 1 at no turn, 0.01 at half and 0.0001 at full.
            // The gain below climbs with it, from -10 dB to +10 dB around the make-up gain.
            m_swell.engine().setMagnitudeAttack(std::pow(10.0f, -4.0f * turned(value)));
            const float gain = PitchVoice::kMakeUpGain * dbToGain(20.0f * turned(value) - 10.0f);
            // At zero the octaves are made from the plain input, above zero from the swell alone.
            value > 0.0f ? m_swelling.set(0.0f, gain) : m_swelling.set(1.0f, 0.0f);
        }
        if (param <= TwoUp) m_levels[param].set(turned(value));
        if (param == DryPath) {
            // The stages add up: a value of 0.6 is stop 2, so the attack and the low-pass go to 1
            // and the detune to 0.
            for (const int stage : {WithAttack, WithLowPass, WithDetune}) {
                m_dryStages[stage].set(stopOf(value) >= stage);
            }
        }
        // One design needs both cutoff and Q, so a change of either reads both from the stored
        // parameters. The argument hides the method of the same name, hence `this->`.
        if (param != Q && param != LowPass) return;
        const float cutoffHz = 1000.0f + 3000.0f * turned(this->value(LowPass));
        for (FiltBiquad* filter : {&m_dryFilter, &m_downFilter, &m_upFilter}) {
            filter->designLowPass(0.0f, cutoffHz, kQs[stopOf(this->value(Q))]);
        }
    }

    void plan() noexcept override {
        for (Glide& level : m_levels) level.plan();
        for (int v = TwoDown; v <= TwoUp; ++v) m_octaves[v - TwoDown].plan(value(v) > 0.0f);
        m_swell.plan(value(Attack) > 0.0f);
        m_swelling.plan();
        for (Glide& stage : m_dryStages) stage.plan();
        m_detune.plan(turned(value(DetuneDepth)));
    }

    void play(std::span<float> sound, std::span<float> right, int at) noexcept override {
        const auto frames = static_cast<int>(sound.size());
        StepBuffer source, down, up;
        m_swell.play(sound, source.data(), at);
        for (int i = 0; i < frames; ++i) {
            source[i] =
                m_swelling.wet.at(at + i) * source[i] + m_swelling.dry.at(at + i) * sound[i];
        }
        playPair(TwoDown, {source.data(), sound.size()}, m_downFilter, down, at);
        playPair(OneUp, {source.data(), sound.size()}, m_upFilter, up, at);
        playDry(sound, source, at);
        for (int i = 0; i < frames; ++i) {
            // The swell is no longer needed, so its buffer now collects what the detune hears. The
            // dry voice must be taken here, before the next line adds the octaves to it.
            source[i] = up[i] + m_dryStages[WithDetune].at(at + i) * sound[i];
            sound[i] += down[i] + up[i];
        }
        m_detune.addTo(sound, {source.data(), sound.size()}, at);
        if (!right.empty()) std::ranges::copy(sound, right.begin());
    }

    /// The octave of this level's parameter and of the next, through their common low-pass.
    void playPair(int first, std::span<const float> in, FiltBiquad& filter, StepBuffer& sum,
                  int at) noexcept {
        const auto frames = static_cast<int>(in.size());
        sum = {};
        for (const int v : {first, first + 1}) {
            StepBuffer octave;
            // Each octave gets a fresh copy, because the filter and the voice write over it and
            // the second octave needs the same input.
            std::ranges::copy(in, octave.begin());
            const std::span<float> sound = std::span(octave).first(in.size());
            // At a rate of 48000 Hz, a partial at 11900 Hz would be raised to 47600 Hz and fold
            // back to 400 Hz.
            if (v == TwoUp) m_antiAlias.process(sound);
            m_octaves[v - TwoDown].play(sound, octave.data(), at);
            for (int i = 0; i < frames; ++i) {
                sum[i] += PitchVoice::kMakeUpGain * m_levels[v].at(at + i) * octave[i];
            }
        }
        filter.process(sum.data(), sum.data(), frames);
    }

    void playDry(std::span<float> sound, const StepBuffer& swollen, int at) noexcept {
        const auto frames = static_cast<int>(sound.size());
        for (int i = 0; i < frames; ++i) {
            sound[i] += m_dryStages[WithAttack].at(at + i) * (swollen[i] - sound[i]);
            // The detune's share of the dry voice is taken after this, so the Dry fader scales
            // that too.
            sound[i] *= m_levels[Dry].at(at + i);
        }
        StepBuffer filtered;
        // Runs even while its share is 0, so that its state is up to date when the stage fades in.
        m_dryFilter.process(sound.data(), filtered.data(), frames);
        for (int i = 0; i < frames; ++i) {
            sound[i] += m_dryStages[WithLowPass].at(at + i) * (filtered[i] - sound[i]);
        }
    }

    std::array<PitchVoice, 4> m_octaves{{{PitchEngine::Downward, -24.0f, 32},
                                         {PitchEngine::Downward, -12.0f, 64},
                                         {PitchEngine::OctaveUp, 12.0f, 128},
                                         {PitchEngine::Upward, 24.0f, 192}}};
    // It shifts by no semitones and serves for its slow attack on magnitudes.
    PitchVoice m_swell{PitchEngine::Spectral, 0.0f};
    std::array<Glide, 5> m_levels;
    std::array<Glide, 4> m_dryStages;  // how far the dry voice passes each
    MixGlide m_swelling;               // of the sound that the octaves are made from
    FiltBiquad m_dryFilter, m_downFilter, m_upFilter;
    Convolver m_antiAlias{kAntiAlias};  // before the second octave up
    Detune m_detune;
};

// clang-format off
constexpr EffectEntry kPolyOctaverEntry = {"Ulvo2.POG2PolyOctaver", make<fxPOG2PolyOctaver>, Category::MOD, "Pipe Loft", "Octaver with five voices, an organ", Figure::OctaveStack};
constexpr EffectEntry kEffects[] = {
    kPolyOctaverEntry, alsoAs("VANTLE.POG2PolyOctaver", kPolyOctaverEntry),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> polyOctaverEffects() { return kEffects; }
