#include "core/text/formatWide.h"
#include "dsp/delay/SwitchedDelay.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/math/gain.h"
#include "effects/families.h"
#include "effects/frame/BranchFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

constexpr float kLongestDelayMs = 3.0f;

struct MixerDesign {
    std::span<const ParamRow> controls;
    float (*gain)(float level);  // of the sum of a branch's channels
    bool isAlwaysStereo;         // also pans a block of one channel
};

/// Joins two branches: each is summed to mono, delayed and panned linearly.
class BranchMixer final : public BranchFx {
public:
    explicit BranchMixer(const MixerDesign& design)
        : BranchFx(design.controls, Port::TwoBranches,
                   design.isAlwaysStereo ? Port::AlwaysStereo : Port::OneBranch),
          m_design(design) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        for (Branch& branch : m_branches) branch.delay.resize(0.001f * kLongestDelayMs);
        applyAll();
    }
    void reset() override {
        for (Branch& branch : m_branches) branch.delay.clear();
    }

private:
    enum Knob { Level, Pan, Delay, KnobsOfBranch };

    struct Branch {
        SwitchedDelay delay;
        Glide toLeft, toRight;
    };

    void apply(int param, float) override {
        const int which = param / KnobsOfBranch;
        const auto knob = [&](Knob one) { return turned(value(which * KnobsOfBranch + one)); };
        Branch& branch = m_branches[which];
        const float gain = m_design.gain(knob(Level));
        branch.toLeft.set(gain * (1.0f - knob(Pan)));
        branch.toRight.set(gain * knob(Pan));
        branch.delay.setDelay(toInt(kLongestDelayMs * knob(Delay) * g_sampleRate / 1000.0));
    }

    void route(const Buffers& sound, bool isStereo) noexcept override {
        const std::span<float> left = sound[0], right = sound[1];
        const std::span<float> sums[] = {sound[3], sound[2]};  // where branch B came in
        sum(sound[2], sound[3], isStereo, sums[1]);
        sum(sound[0], sound[1], isStereo, sums[0]);
        std::ranges::fill(left, 0.0f);
        std::ranges::fill(right, 0.0f);
        const bool pans = isStereo || m_design.isAlwaysStereo;
        for (std::size_t b = 0; b < m_branches.size(); ++b) {
            m_branches[b].delay.process(sums[b]);
            m_branches[b].toLeft.addTo(left, sums[b].data());
            m_branches[b].toRight.addTo(pans ? right : left, sums[b].data());
        }
    }

    void sum(std::span<const float> left, std::span<const float> right, bool isStereo,
             std::span<float> out) const noexcept {
        const float* const other = isStereo ? right.data() : left.data();
        const float share = isStereo || m_design.isAlwaysStereo ? 1.0f : 0.5f;
        for (std::size_t i = 0; i < out.size(); ++i) out[i] = share * (left[i] + other[i]);
    }

    const MixerDesign& m_design;
    std::array<Branch, 2> m_branches;
};

/// From -100.1 dB to 6 dB. In double precision: the texts tell 0 dB from a millionth more.
double faderDb(double x) {
    const double taper =
        x * (2.11527060954362 +
             x * (-1.83435992861297 + x * (0.941062816522106 + x * -0.221074510317038)));
    return 106.0 * taper - 100.1;
}
/// The same with 0 dB at 0.76.
double raisedFaderDb(double x) { return faderDb(x) + 6.03265; }

float mixerGain(float level) { return dbToGain(static_cast<float>(faderDb(level))); }
float stereoOutGain(float level) {
    return level > 0.0f ? 0.5f * dbToGain(static_cast<float>(raisedFaderDb(level))) : 0.0f;
}

std::wstring levelText(float value) {
    const double db = faderDb(value);
    if (db <= -99.9) return L"-inf";
    return formatWide(db > 0.0 ? L"+%.1fdB" : db > -10.0 ? L"%.1fdB" : L"%.0fdB", db);
}
std::wstring raisedLevelText(float value) {
    const double db = raisedFaderDb(value);
    if (db <= -94.0) return L"-inf";
    if (db > 0.0) return formatWide(db > 10.0 ? L"+%.0f dB" : L"+%.1f dB", db);
    return formatWide(db > -10.0 ? L"%.1f dB" : L"%.0f dB", db);
}
std::wstring panText(float value) {
    const int32_t right = toInt((value - 0.5f) * 100.0f);
    if (right == 0) return L"0";
    return right < 0 ? formatWide(L"%dL", toInt((0.5f - value) * 100.0f))
                     : formatWide(L"%dR", right);
}
std::wstring delayText(float value) { return formatWide(L"%.1fms", kLongestDelayMs * value); }

// clang-format off
template <ParamText level>
constexpr ParamRow kControls[] = {
    knobRow("A Level", 0.76f, level).inCard("A"),
    knobRow("A Pan",   0.5f,  panText).as(Control::CentredKnob).inCard("A"),
    knobRow("A Delay", 0.0f,  delayText).inCard("A"),
    knobRow("B Level", 0.76f, level).inCard("B"),
    knobRow("B Pan",   0.5f,  panText).as(Control::CentredKnob).inCard("B"),
    knobRow("B Delay", 0.0f,  delayText).inCard("B"),
};

constexpr MixerDesign fxMixer =          {kControls<levelText>,       mixerGain,     false};
constexpr MixerDesign fxMixerStereoOut = {kControls<raisedLevelText>, stereoOutGain, true};

constexpr EffectEntry kMixer = {"Ulvo2.Mixer", make<BranchMixer, fxMixer>, Category::FILT, "Mixer", "Mixer of two branches", Figure::Other, false};
constexpr EffectEntry kEffects[] = {
    kMixer, alsoAs("VANTLE.Mixer", kMixer),
    {"Ulvo2.MixerStereoOut", make<BranchMixer, fxMixerStereoOut>, Category::FILT, "Stereo Mixer", "Mixer of two branches, always to stereo", Figure::Other, false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> mixerEffects() { return kEffects; }
