// The two small octavers with a pitch engine for each voice: they follow chords.

#include "dsp/filters/FilterChain.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/pitch/PitchVoice.h"
#include "effects/pitch/pitchRows.h"

namespace {

/// An octave with its level knob and its filters.
struct OctaveVoice {
    OctaveVoice(PitchEngine::Form form, float semitones, int leadFrames)
        : voice(form, semitones, leadFrames) {}

    // A knob at zero also tells the voice that it isn't wanted.
    void plan(float knob) noexcept {
        level.set(turned(knob));
        voice.plan(knob > 0.0f);
    }
    // Works in its own buffer and leaves `in` alone, since the next octave reads the same input.
    // `sum` already holds the dry sound and is added to, not replaced.
    void addTo(std::span<float> sum, std::span<const float> in, int at) noexcept {
        const auto frames = static_cast<int32_t>(in.size());
        StepBuffer sound;
        voice.play(in, sound.data(), at);
        level.process(sound.data(), sound.data(), frames);
        filters.process({sound.data(), in.size()});
        for (int32_t i = 0; i < frames; ++i) sum[i] += PitchVoice::kMakeUpGain * sound[i];
    }

    PitchVoice voice;
    KnobTaper level;
    FilterChain<2> filters;
};

/// The dry sound, whose level is parameter 0, and the octaves beside it.
class Octaver : public SteppedFx {
public:
    // The filters have their corners in Hz, so they must be set again through applyAll when the
    // rate changes.
    void onSampleRateChanged() final {
        reset();
        applyAll();
    }
    void reset() final {
        SteppedFx::reset();
        for (OctaveVoice& octave : m_octaves) octave.voice.reset();
    }

protected:
    // The octave below is voice 0 in both octavers, and a derived class appends its own after it.
    // The defaults are left to the derived constructors, because a virtual call made from here
    // can't reach their overrides.
    explicit Octaver(std::span<const ParamRow> rows) : SteppedFx(rows, 1) {
        m_octaves.emplace_back(PitchEngine::Downward, -12.0f, 64);
    }

    std::vector<OctaveVoice> m_octaves;

private:
    void play(std::span<float> sound, std::span<float>, int at) noexcept final {
        // Keeps the input as it came, since the dry level scales `sound` in place before the
        // octaves are made.
        StepBuffer in;
        std::ranges::copy(sound, in.begin());
        // Read on each call, so a derived plan has only its octaves to look after.
        m_dry.set(turned(value(0)));
        m_dry.process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
        for (OctaveVoice& octave : m_octaves) octave.addTo(sound, {in.data(), sound.size()}, at);
    }

    KnobTaper m_dry;
};

/// They start as loud as the guitar, all three together.
constexpr ParamRow kRows[] = {knobRow("Dry", 0.5f).startingAt(0.7f),
                              knobRow("Oct Down", 0.5f).startingAt(0.7f),
                              knobRow("Oct Up", 0.5f).startingAt(0.7f)};

class FxOctaver final : public Octaver {
public:
    FxOctaver() : Octaver(kRows) {
        // Must come before the defaults are set, as apply uses m_octaves[1].
        m_octaves.emplace_back(PitchEngine::OctaveUp, 12.0f, 0);
        setDefaults();
    }

private:
    // The filters are fixed, so neither argument matters. They go to the upper octave alone: a
    // low-pass at 4000 Hz and a low shelf at 500 Hz.
    void apply(int, float) override {
        constexpr FilterRow kWarmth[] = {{biquad::lowPass, 0, 4000, 1},
                                         {biquad::lowShelf, 6, 500, 4}};
        m_octaves[1].filters.set(kWarmth);
    }
    void plan() noexcept override {
        m_octaves[0].plan(value(1));
        m_octaves[1].plan(value(2));
    }
};

// Splits the knob in thirds: 0.4 gives 1, which reads as Mid and puts the peak at 150 Hz, while
// the starting value of 0.0 gives 0, Low and 50 Hz.
int rangeOf(float value) { return value > 0.66f ? 2 : value > 0.33f ? 1 : 0; }
std::wstring rangeText(float value) { return std::array{L"Low", L"Mid", L"High"}[rangeOf(value)]; }

/// It starts where no note is louder than the bass.
constexpr ParamRow kBassRows[] = {knobRow("Dry", 1.0f),
                                  choiceRow("Range", 0.4f, rangeText, kThreeStops).startingAt(0.0f),
                                  knobRow("Octave", 1.0f).startingAt(0.7f)};

class FxBassOctaver final : public Octaver {
public:
    FxBassOctaver() : Octaver(kBassRows) { setDefaults(); }

private:
    // Whichever parameter changed, the peak is built afresh from parameter 1, so the arguments can
    // be ignored.
    void apply(int, float) override {
        constexpr float kPeakHz[] = {50.0f, 150.0f, 400.0f};
        const FilterRow peak{biquad::peaking, 6.0f, kPeakHz[rangeOf(value(1))], 0.7f};
        m_octaves[0].filters.set({&peak, 1});
    }
    void plan() noexcept override { m_octaves[0].plan(value(2)); }
};

// clang-format off
constexpr EffectEntry kOctaverEntry = startingLouder(1, {"Ulvo2.Octaver", make<FxOctaver>, Category::MOD, "Up and Under", "Octaver for chords, up and down", Figure::OctavePair});
constexpr EffectEntry kBassOctaverEntry = {"Ulvo2.BassOctaver", make<FxBassOctaver>, Category::MOD, "Deep Water", "Octaver for bass, clean and deep", Figure::OctaveBelow};
constexpr EffectEntry kEffects[] = {
    kOctaverEntry, alsoAs("VANTLE.Octaver", kOctaverEntry),
    kBassOctaverEntry, alsoAs("VANTLE.BassOctaver", kBassOctaverEntry),
};
// clang-format on

}  // namespace

// The table is static, so the span stays valid as long as the program runs.
std::span<const EffectEntry> octaverEffects() { return kEffects; }
