/*
 * Lists effects against steady noise: comb filters that take out mains hum, and one-pole
 * low-passes that dull hiss. HumComb is one class for two designs, which differ in their controls
 * and in how two knobs become a frequency and a depth. The hiss filters are only tables for
 * CircuitFx.
 */
#include "dsp/delay/SwitchedDelay.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/math/inParts.h"
#include "effects/circuit/CircuitFx.h"
#include "effects/families.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

// The frequency divides the sample rate, so it must be above 0.
struct HumSettings {
    float mainsHz;
    float depth;  // 1 cancels
};

struct HumDesign {
    std::span<const ParamRow> controls;
    HumSettings (*settings)(float first, float second);
};

/// A feed-forward comb filter: subtracts the sound of one mains period ago, which lowers the hum
/// with all its harmonics and raises what lies between them.
class HumComb final : public TableFx {
public:
    explicit HumComb(const HumDesign& design) : TableFx(design.controls), m_design(design) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        // One period at 50 Hz, the lowest mains frequency of the designs; 60 Hz needs less. The
        // room must be there before applyAll sets the delay.
        m_delay.resize(1.0f / 50.0f);
        applyAll();
    }

private:
    void apply(int, float) override {
        // Reads two knobs whatever the design, so a table of controls needs at least two rows.
        const auto [mainsHz, depth] = m_design.settings(turned(value(0)), turned(value(1)));
        // In whole samples: at 48000 Hz, 960 for 50 Hz and 800 for 60 Hz.
        m_delay.setDelay(toInt(g_sampleRate / mainsHz));
        // Negative, since addTo adds the delayed sound. A depth of 0.6 leaves 0.4 of the hum and
        // raises what lies midway between the harmonics to 1.6.
        m_delayed.set(-depth);
    }
    void run(std::span<float> block) noexcept override {
        inParts<SwitchedDelay::kLongest>(block, [this](std::span<float> part) {
            std::array<float, SwitchedDelay::kLongest> before;
            // The delay works in place on this copy, so that the part still holds the direct sound
            // when the delayed one is added.
            std::ranges::copy(part, before.begin());
            m_delay.process({before.data(), part.size()});
            m_delayed.addTo(part, before.data());
        });
    }

    const HumDesign& m_design;
    SwitchedDelay m_delay;
    Glide m_delayed;
};

// clang-format off

std::wstring mainsText(float value) { return value < 0.5f ? L"50Hz" : L"60Hz"; }
constexpr ParamRow kHumControls[] = {switchRow("Mains", 1.0f, mainsText).withNames(), {"Amount", 1.0f}};
HumSettings gentleComb(float mains, float amount) { return {mains < 0.5f ? 50.0f : 60.0f, 0.6f * amount}; }
constexpr HumDesign fxHumReduct = {kHumControls, gentleComb};

// The hidden row has no effect on the sound, but it gives apply its second value.
constexpr ParamRow kDeepHumControls[] = {{"Depth", 1.0f}, {"Spare", 0.0f, Control::Hidden}};
// Fixed to 60 Hz. Full depth cancels the harmonics and doubles what lies midway between them.
HumSettings deepComb(float depth, float) { return {60.0f, depth}; }
constexpr HumDesign fxHumReduction = {kDeepHumControls, deepComb};

constexpr ParamRow kHissControls[] = {{"Amount", 0.6f}};
// The range runs downwards: more of the knob means a lower cutoff and a duller sound.
constexpr Stage kDeepHiss[] =  {stage::onePoleLowPass(stage::range("Amount", 5000, 700))};
constexpr Stage kLightHiss[] = {stage::onePoleLowPass(stage::range("Amount", 5000, 1500))};
constexpr CircuitDesign FxNoiseFilter =      {kHissControls, kDeepHiss};
constexpr CircuitDesign FxNoiseFilterBasic = {kHissControls, kLightHiss};

// Named apart from the list, so that the same entry can be listed again under a second key.
constexpr EffectEntry
    kHum =  {"Ulvo2.HumReduct",   make<HumComb, fxHumReduct>,          Category::NG, "Less Hum",  "Hum filter, 50 or 60 Hz", Figure::Gate},
    kHiss = {"Ulvo2.NoiseFilter", make<CircuitFx, FxNoiseFilterBasic>, Category::NG, "Less Hiss", "Hiss filter, gentle",        Figure::Gate};
constexpr EffectEntry kEffects[] = {
    kHum,  alsoAs("VANTLE.HumReduct", kHum),
    kHiss, alsoAs("VANTLE.NoiseFilter", kHiss),
    {"NoiseFilter",        make<CircuitFx, FxNoiseFilter>, Category::NG, "No Hiss", "Hiss filter, reaches far down", Figure::Gate},
    {"olvex.humReduction", make<HumComb, fxHumReduction>,  Category::NG, "No Hum",  "Hum filter for amplifiers that players build", Figure::Gate, false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> humAndHissEffects() { return kEffects; }
