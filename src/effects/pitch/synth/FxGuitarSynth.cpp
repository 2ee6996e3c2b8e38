/*
 * Plays three oscillators from a single note: the left input gives an envelope and a tracked
 * frequency, and each voice follows one of them or both. Parameters reach a voice as one block of
 * values through apply. The plan method then hands the tracked frequency to the voices, so they
 * play the note found in the sound heard before it. In play, listen comes first, the voices are
 * summed from the envelope it wrote, and the sum is mixed with the dry sound in both channels.
 */
#include "dsp/filters/FilterChain.h"
#include "dsp/math/shareOfStep.h"
#include "dsp/pitch/PitchTracker.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/pitch/PitchVoice.h"
#include "effects/pitch/synth/synthRows.h"

namespace {

using namespace synth;

constexpr float kGate = 0.05f;  // of the envelope

/// An oscillator with its resonant low-pass, and its place between the channels.
class SynthVoice {
public:
    explicit SynthVoice(unsigned seed) : m_oscillator(seed) {}
    void setSampleRate(float rate) noexcept { m_oscillator.setSampleRate(rate); }

    /// All its parameters, in their order.
    void set(std::span<const float> values) noexcept {
        m_oscillator.setWaveType(waveOf(values[Wave]));
        m_oscillator.setDuty(turned(values[Duty]));
        m_filter.designLowPass(0.0f, cutoffHz(values[Cutoff]), qOf(values[Q]));
        m_follows = modeOf(values[Mode]);
        m_fixedHz = fixedHz(values[Frequency]);
        // Semitones and cents add up as parts of an octave: a shift of -12 with no detune gives
        // 0.5, so a note tracked at 110 Hz plays at 55 Hz.
        m_ratio = std::exp2(shiftSemitones(values[Shift]) / 12.0f +
                            detuneCents(values[Detune]) / 1200.0f);
        m_gain.set(turned(values[Level]) * 0.70710677f);
        m_toRight.set(turned(values[Pan]));
        m_shaped.set(m_follows != Pitch);
    }

    void plan(float trackedHz) noexcept {
        // Only the Envelope mode uses the fixed frequency. The other two stay silent while the
        // tracker reports 0.
        const float hz = m_follows == Envelope ? m_fixedHz : trackedHz;
        m_oscillator.setFrequency(m_ratio * hz);
        m_oscillator.setAmplitude(hz > 0.0f ? 1.0f : 0.0f);  // silent until the first note
        for (Glide* glide : {&m_gain, &m_toRight, &m_shaped}) glide->plan();
    }

    /// Adds the voice to `all`, and its share of the right channel to `right`.
    void addTo(StepBuffer& all, StepBuffer& right, std::span<const float> envelope,
               int at) noexcept {
        // Spares the work of a voice that is turned down. Its phase and its filter stand still
        // meanwhile.
        if (m_gain.isSilent()) return;
        const auto frames = static_cast<int>(envelope.size());
        StepBuffer sound;
        m_oscillator.process({sound.data(), envelope.size()});
        m_filter.process(sound.data(), sound.data(), frames);
        for (int i = 0; i < frames; ++i) {
            // Above the gate this shape is flat, and below it fades out: an envelope of 0.5 gives
            // 1, one of 0.025 gives 0.5. Where m_shaped is 1 the envelope itself takes over, and
            // 0.5 stays 0.5.
            const float even = std::min(envelope[i] / kGate, 1.0f);
            const float shape = even + m_shaped.at(at + i) * (envelope[i] - even);
            const float sample = sound[i] * shape * m_gain.at(at + i);
            all[i] += sample;
            right[i] += sample * m_toRight.at(at + i);
        }
    }

private:
    SynthOscillator m_oscillator;
    FiltBiquad m_filter;
    Follows m_follows = EnvelopeAndPitch;
    float m_fixedHz = 0.0f, m_ratio = 1.0f;
    Glide m_gain, m_toRight, m_shaped;
};

/// Three oscillators that follow the note played and its envelope.
class FxGuitarSynth final : public SteppedFx {
public:
    FxGuitarSynth() : SteppedFx(rows(), 2) {
        m_tracker.setSensitivity(0.5f);
        setDefaults();
        onSampleRateChanged();
    }

    using SteppedFx::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        // The check comes first because namedText indexes its tables with no check of its own.
        return has(index) ? namedText(index, value(index)) : SteppedFx::getParameterText(index);
    }

    std::vector<float> panelStops(int32_t index) override {
        const bool isMode =
            has(index) && index >= FirstVoice && (index - FirstVoice) % kPerVoice == Mode;
        return isMode ? modeStops(value(index)) : std::vector<float>();
    }

    void onSampleRateChanged() override {
        constexpr FilterRow kBand[] = {{biquad::highPass, 0, 40, 0.7f},
                                       {biquad::lowPass, 0, 5000, 0.7f}};
        m_trackerBand.set(kBand);
        m_tracker.reset();
        for (SynthVoice& voice : m_voices) voice.setSampleRate(g_sampleRate);
        // The envelope's coefficients depend on the sample rate, so they have to be worked out
        // again.
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        // With the envelope at zero both shapes in addTo are zero, so the voices are silent until
        // the input rises past the gate.
        m_envelope = 0.0f;
    }

private:
    void apply(int param, float value) override {
        if (param == Attack) m_attack = shareOfStep(attackSeconds(value) * g_sampleRate);
        if (param == Release) m_release = shareOfStep(releaseSeconds(value) * g_sampleRate);
        if (param == Dry || param == Wet) {
            m_mix.set(turned(this->value(Dry)), turned(this->value(Wet)));
        }
        if (param < FirstVoice) return;
        // The rows hold four shared parameters and then ten for each voice: parameter 17 gives (17
        // - 4) / 10 = 1, the second voice, whose block starts at 14.
        const int voice = (param - FirstVoice) / kPerVoice;
        m_voices[voice].set(values().subspan(FirstVoice + voice * kPerVoice, kPerVoice));
    }

    void plan() noexcept override {
        for (SynthVoice& voice : m_voices) voice.plan(m_tracker.getTrackedFrequency());
        m_mix.plan();
    }

    /// Tracks the note, and writes the envelope.
    void listen(std::span<const float> in, StepBuffer& envelope) noexcept {
        constexpr float kGain = 15.008513f * 0.5f;
        float level = m_envelope;
        for (std::size_t i = 0; i < in.size(); ++i) {
            const float heard = std::abs(kGain * in[i]);
            // The level rises only towards a sound above both itself and the gate; otherwise it
            // falls towards 0, not towards the input. From 0.2, with 0.6 heard and an attack of
            // 0.1, it goes to 0.24. As kGain is about 7.5, a sample below about 0.0067 can't lift
            // it.
            const bool rises = heard > std::max(level, kGate);
            level += rises ? (heard - level) * m_attack : -level * m_release;
            envelope[i] = level;
        }
        m_envelope = level;

        // The filters work in place, so the tracker gets a copy. The envelope above hears the full
        // band.
        StepBuffer band;
        std::ranges::copy(in, band.begin());
        m_trackerBand.process({band.data(), in.size()});
        m_tracker.process(band.data(), static_cast<int32_t>(in.size()));
    }

    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        StepBuffer envelope, onLeft = {}, onRight = {};
        // Must come before the mix, which writes over the input in `left`.
        listen(left, envelope);
        for (SynthVoice& voice : m_voices) {
            voice.addTo(onLeft, onRight, {envelope.data(), left.size()}, at);
        }
        // Until here onLeft holds the whole of each voice: a right share of 0.25 leaves it 0.75.
        // Without a right channel the loop doesn't run, and the left keeps everything.
        for (std::size_t i = 0; i < right.size(); ++i) onLeft[i] -= onRight[i];
        m_mix.add(right, onRight.data(), at);
        m_mix.add(left, onLeft.data(), at);
    }

    std::array<SynthVoice, kVoices> m_voices{SynthVoice(101), SynthVoice(20202),
                                             SynthVoice(3030303)};
    FilterChain<2> m_trackerBand;
    PitchTracker m_tracker;
    float m_attack = 0.0f, m_release = 0.0f;  // coefficients of the envelope follower
    float m_envelope = 0.0f;
    MixGlide m_mix;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.GuitarSynth", make<FxGuitarSynth>, Category::MOD, "Three Waves", "Synth that follows single notes", Figure::Synth},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> synthEffects() { return kEffects; }
