// The two octave pedals that divide the frequency of a single note.

#include "dsp/filters/FilterChain.h"
#include "dsp/math/inParts.h"
#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/pitch/octaves/OctaveDivider.h"
#include "effects/pitch/pitchRows.h"

namespace {

constexpr FilterRow kVoiceFilters[] = {{biquad::lowPass, 0, 328, 0.7f},
                                       {biquad::lowPass, 0, 328, 0.7f},
                                       {biquad::highPass, 0, 55, 0.7f},
                                       {biquad::highPass, 0, 55, 0.7f}};
constexpr FilterRow kBassFilters[] = {{biquad::lowPass, 0, 110, 0.7f},
                                      {biquad::lowPass, 0, 110, 0.7f}};

/// The divider's voices and the direct sound, each at its level. The bass of the input is always
/// there as well.
class DividerPedal : public TableFx {
public:
    void onSampleRateChanged() final {
        m_divider = {};
        m_voiceFilters.set(kVoiceFilters);
        m_bassFilters.set(kBassFilters);
        applyAll();
    }

protected:
    using TableFx::TableFx;
    /// What happens to all but the direct sound.
    virtual void colour(std::span<float>) noexcept {}

    KnobTaper m_direct, m_oneDown, m_twoDown;

private:
    void run(std::span<float> block) noexcept final {
        inParts<OctaveDivider::kMostFrames>(block, [this](std::span<float> part) { play(part); });
    }

    void play(std::span<float> sound) noexcept {
        const auto frames = static_cast<int32_t>(sound.size());
        OctaveDivider::Part voices, twoDown, bass;
        m_divider.process(sound, voices, twoDown);
        m_oneDown.process(voices.data(), voices.data(), frames);
        m_twoDown.process(twoDown.data(), twoDown.data(), frames);
        for (int32_t i = 0; i < frames; ++i) voices[i] += twoDown[i];
        m_voiceFilters.process({voices.data(), sound.size()});
        std::ranges::copy(sound, bass.begin());
        m_bassFilters.process({bass.data(), sound.size()});
        for (int32_t i = 0; i < frames; ++i) voices[i] += bass[i];
        colour({voices.data(), sound.size()});
        m_direct.process(sound.data(), sound.data(), frames);
        for (int32_t i = 0; i < frames; ++i) sound[i] = voices[i] + 0.707f * sound[i];
    }

    OctaveDivider m_divider;
    FilterChain<4> m_voiceFilters;
    FilterChain<2> m_bassFilters;
};

constexpr ParamRow kOctaveRows[] = {knobRow("2 Oct Down", 0.6f).startingAt(0.7f),
                                    knobRow("Direct", 0.6f).startingAt(1.0f),
                                    knobRow("1 Oct Down", 0.6f).startingAt(0.7f)};

class FxOctave final : public DividerPedal {
public:
    FxOctave() : DividerPedal(kOctaveRows) {
        setDefaults();
        onSampleRateChanged();
    }

private:
    void apply(int param, float value) override {
        KnobTaper* const levels[] = {&m_twoDown, &m_direct, &m_oneDown};
        levels[param]->set(turned(value));
    }
};

int toneOf(float value) { return value <= 0.0f ? 0 : value < 0.51f ? 1 : 2; }
std::wstring toneText(float value) { return std::array{L"LOW", L"MID", L"HIGH"}[toneOf(value)]; }

constexpr ParamRow kBassRows[] = {knobRow("Direct", 0.5f).startingAt(1.0f),
                                  knobRow("Octave", 0.5f).startingAt(0.75f),
                                  stopsRow("Tone", 1.0f, toneText, kThreeStops)};

class FxBassOctave final : public DividerPedal {
public:
    FxBassOctave() : DividerPedal(kBassRows) {
        setDefaults();
        onSampleRateChanged();
    }

private:
    void apply(int param, float value) override {
        constexpr FilterRow kTones[] = {{biquad::lowShelf, 12, 150, 1},
                                        {biquad::lowShelf, 0, 150, 1},
                                        {biquad::peaking, 12, 3500, 1}};
        // Only the very middle is flat, although the text reads "MID" further around it.
        const int tone = value < 0.5f ? 0 : value > 0.5f ? 2 : 1;
        if (param == 2) return m_tone.set({&kTones[tone], 1});
        (param == 0 ? m_direct : m_oneDown).set(turned(value));
    }
    void colour(std::span<float> sound) noexcept override { m_tone.process(sound); }

    FilterChain<1> m_tone;
};

// High notes are heard from Direct alone, and that never plays at more than 0.7.

// clang-format off
constexpr EffectEntry kEffects[] = {
    startingLouder(1.5f, {"Octave", make<FxOctave>, Category::MOD, "Cellar", "Octave divider, growls two below", Figure::Divider}),
    startingLouder(1.5f, {"BassOctaveEBS", make<FxBassOctave>, Category::MOD, "Sub Floor", "Octave divider for bass, round", Figure::DividerRound}),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> dividerEffects() { return kEffects; }
