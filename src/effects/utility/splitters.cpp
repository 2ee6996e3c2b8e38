#include "core/text/formatWide.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/envelopes/LevelMeter.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/math/gain.h"
#include "effects/families.h"
#include "effects/frame/BranchFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

constexpr ParamRow kRoutingControls[] = {{"Spare", 0.0f, Control::Hidden}};

/// Pairs the left channels of both branches, and the right ones. Done twice, all is as it was.
class MiddleFxRouting final : public BranchFx {
public:
    MiddleFxRouting() : BranchFx(kRoutingControls, Port::TwoBranches, Port::TwoBranches) {}

private:
    void route(const Buffers& sound, bool isStereo) noexcept override {
        if (isStereo) std::ranges::swap_ranges(sound[1], sound[2]);
    }
};
using fxMiddleFxInputRouting = MiddleFxRouting;
using fxMiddleFxOutputRouting = MiddleFxRouting;

enum Param { SplitMode, Route, Crossover, Threshold };
enum Mode { BySignal, ByFrequency, ByLevel };
enum Target { OnlyA, Both, OnlyB };

float crossoverHz(float value) { return 100.0f + 1900.0f * KnobTaper::gainAt(1, turned(value)); }
float thresholdDb(float value) { return 60.0f * value - 60.0f; }

std::wstring modeText(float value) {
    constexpr const wchar_t* kNames[] = {L"Signal", L"Freq", L"Level"};
    return kNames[nearestCode(value, 3)];
}
std::wstring routeText(float value) {
    constexpr const wchar_t* kNames[] = {L"LeftOut", L"LeftRightOut", L"RightOut"};
    return kNames[nearestCode(value, 3)];
}
std::wstring crossoverText(float value) {
    const float hz = crossoverHz(value);
    return hz >= 1000.0f ? formatWide(L"%.2fKHz", hz / 1000.0f) : formatWide(L"%.0fHz", hz);
}
std::wstring thresholdText(float value) { return formatWide(L"%.1fdB", thresholdDb(value)); }

constexpr ParamRow kSplitterControls[] = {
    listRow("Split By", BySignal, modeText, 3),
    choiceRow("Route", 0.5f, routeText, std::span(kCodes).first(3)),
    knobRow("Crossover", 0.0f, crossoverText),
    knobRow("Threshold", 0.0f, thresholdText),
};

/// Divides the sound between two branches: as it is told, highs to A and lows to B, or what is loud
/// to A and what is quiet to B.
class fxSplitter final : public BranchFx {
public:
    fxSplitter() : BranchFx(kSplitterControls, Port::OneBranch, Port::TwoBranches) {
        m_level.setValue(0.5f);
        setDefaults();
        onSampleRateChanged();
    }
    void onSampleRateChanged() override {
        m_level.setTimes(0.02f, 0.2f, g_sampleRate);
        applyAll();
    }
    void reset() override {
        for (Channel& channel : m_channels) {
            channel.highPass.clear();
            channel.lowPass.clear();
        }
    }

private:
    using Part = std::array<float, kLongest>;

    /// Every mode has its gains, so that modes fade into each other.
    struct Channel {
        FiltBiquad highPass, lowPass;
        Glide toA, toB, highsToA, lowsToB, quietFromA, quietToB;
    };

    void apply(int, float) override {
        const int mode = nearestCode(value(SplitMode), 3), target = nearestCode(value(Route), 3);
        m_threshold = dbToGain(thresholdDb(turned(value(Threshold))));
        for (Channel& channel : m_channels) {
            channel.highPass.designHighPass(0.0f, crossoverHz(value(Crossover)), 4.0f);
            channel.lowPass.designLowPass(0.0f, crossoverHz(value(Crossover)), 4.0f);
            channel.toA.set(mode == ByLevel || (mode == BySignal && target != OnlyB));
            channel.toB.set(mode == BySignal && target != OnlyA);
            channel.highsToA.set(mode == ByFrequency);
            channel.lowsToB.set(mode == ByFrequency);
            channel.quietFromA.set(mode == ByLevel ? -1.0f : 0.0f);
            channel.quietToB.set(mode == ByLevel);
        }
    }

    void route(const Buffers& sound, bool isStereo) noexcept override {
        if (!m_channels[0].quietToB.isSilent()) followLevel(sound[0], sound[isStereo ? 1 : 0]);
        split(m_channels[0], sound[0], sound[2]);
        if (isStereo) split(m_channels[1], sound[1], sound[3]);
    }

    /// The detector hears the upper half of the wave only.
    void followLevel(std::span<const float> left, std::span<const float> right) noexcept {
        const float step = 1.0f / (0.5f * g_sampleRate), threshold = m_threshold;
        LevelMeter level = m_level;  // in registers
        float share = m_share;
        for (std::size_t i = 0; i < left.size(); ++i) {
            const float higher = std::max(left[i], right[i]);
            const bool isLoud = level.step(0.5f * (higher + std::abs(higher))) > threshold;
            share = isLoud ? std::max(share - step, 0.0f) : std::min(share + step, 1.0f);
            m_shares[i] = share;
        }
        m_level = level;
        m_share = share;
    }

    void split(Channel& channel, std::span<float> a, std::span<float> b) noexcept {
        const auto frames = static_cast<int32_t>(a.size());
        Part in, part;
        std::ranges::copy(a, in.begin());
        std::ranges::copy(a, b.begin());
        channel.toA.scale(a);
        channel.toB.scale(b);
        if (!channel.highsToA.isSilent()) {
            channel.highPass.process(in.data(), part.data(), frames);
            channel.highsToA.addTo(a, part.data());
        }
        if (!channel.lowsToB.isSilent()) {
            channel.lowPass.process(in.data(), part.data(), frames);
            channel.lowsToB.addTo(b, part.data());
        }
        if (!channel.quietFromA.isSilent() | !channel.quietToB.isSilent()) {
            for (int32_t i = 0; i < frames; ++i) part[i] = m_shares[i] * in[i];
            channel.quietFromA.addTo(a, part.data());
            channel.quietToB.addTo(b, part.data());
        }
    }

    std::array<Channel, 2> m_channels;
    LevelMeter m_level;
    float m_threshold = 0.0f;
    float m_share = 0.5f;  // of branch B, when the level decides
    Part m_shares{};
};

// clang-format off
constexpr EffectEntry kSplitter = {"Ulvo2.Splitter", make<fxSplitter>, Category::FILT, "Splitter", "Splitter into two branches", Figure::Other, false};
constexpr EffectEntry kEffects[] = {
    kSplitter, alsoAs("VANTLE.Splitter", kSplitter),
    {"Ulvo2.MiddleFxInputRouting",  make<fxMiddleFxInputRouting>,  Category::FILT, "Middle In",  "Routing, before a middle effect", Figure::Other, false},
    {"Ulvo2.MiddleFxOutputRouting", make<fxMiddleFxOutputRouting>, Category::FILT, "Middle Out", "Routing, behind a middle effect", Figure::Other, false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> splitterEffects() { return kEffects; }
