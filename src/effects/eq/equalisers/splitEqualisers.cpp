// Equalisers that split the sound into bands, weigh them and add them up.

#include "core/text/formatWide.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"

namespace {

// Bounds the buffers on the stack; inParts cuts longer blocks into pieces that fit.
constexpr std::size_t kLongest = 256;
using Part = std::array<float, kLongest>;

float bandDb(float value) { return 30.0f * value - 15.0f; }
std::wstring bandText(float value) { return formatWide(L"%1.1f", bandDb(value)); }
constexpr ParamRow fader(const char* label) { return {label, 0.5f, Control::Fader, bandText}; }

// The bands stand in rising order of frequency, because apply subtracts neighbours, and the level
// comes last, at kLevel.
constexpr ParamRow kCrossoverControls[] = {fader("Low"), fader("Low Mid"), fader("High Mid"),
                                           fader("High"), fader("Level")};

/// Four bands between one-pole crossovers. At equal gains they add up to the input.
class fxGraphicalEQ7 final : public TableFx {
public:
    fxGraphicalEQ7() : TableFx(kCrossoverControls) {
        onSampleRateChanged();
        setDefaults();
    }
    // The gains don't depend on the sample rate, so the cutoffs are all that is set again.
    void onSampleRateChanged() override {
        for (std::size_t i = 0; i < kCrossovers; ++i) m_lowPasses[i].setLowPassCutoff(kHz[i]);
    }

private:
    static constexpr std::size_t kCrossovers = 3;
    static constexpr float kHz[kCrossovers] = {400.0f, 1000.0f, 2500.0f};
    static constexpr int kLevel = 4;

    // A band is the difference of two low-passes, so a low-pass is weighed by that of two gains.
    void apply(int, float) override {
        // Adding the decibels multiplies the gains: a band at +15 dB with the level at -15 dB
        // comes out at gain 1.
        const auto gain = [this](int band) {
            return dbToGain(bandDb(turned(value(band))) + bandDb(turned(value(kLevel))));
        };
        // With low-passes L0 to L2, input x and gains g0 to g3, the sum g0*L0 + g1*(L1-L0) +
        // g2*(L2-L1) + g3*(x-L2) regroups to these weights plus g3*x. Gains 2, 1, 1, 1 give
        // weights 1, 0, 0 and a direct gain of 1. A fader reaches up to two weights and the level
        // reaches them all, so each change sets everything.
        for (int i = 0; i < int{kCrossovers}; ++i) m_weights[i].set(gain(i) - gain(i + 1));
        m_direct.set(gain(kCrossovers));
    }
    void run(std::span<float> block) noexcept override {
        inParts<kLongest>(block, [this](std::span<float> sound) {
            std::array<Part, kCrossovers> lows;
            const auto frames = static_cast<int32_t>(sound.size());
            for (std::size_t i = 0; i < kCrossovers; ++i) {
                m_lowPasses[i].process(sound.data(), lows[i].data(), frames);
            }
            // Scales in place, so it has to wait until the low-passes have read the unscaled
            // sound.
            m_direct.scale(sound);
            for (std::size_t i = 0; i < kCrossovers; ++i) m_weights[i].addTo(sound, lows[i].data());
        });
    }

    std::array<FiltOnePole, kCrossovers> m_lowPasses;
    std::array<Glide, kCrossovers> m_weights;
    Glide m_direct;
};

constexpr ParamRow kAttackControls[] = {
    {"Low", 0.5f}, {"High", 0.5f}, ParamRow{"Direct", 0.5f}.startingAt(0.9f)};

/// Adds the lows and the highs, each cut off by a filter of the sixth order, to the direct sound.
class fxEQAttack final : public TableFx {
public:
    fxEQAttack() : TableFx(kAttackControls) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        // Three equal filters of the second order in a row make up the sixth order.
        constexpr FilterRow kLow = {biquad::lowPass, 0.0f, 150.0f, 0.7f};
        constexpr FilterRow kHigh = {biquad::highPass, 0.0f, 3500.0f, 0.7f};
        m_filters[Low].set(std::array{kLow, kLow, kLow});
        m_filters[High].set(std::array{kHigh, kHigh, kHigh});
    }

private:
    // Follows the order of the rows. Low and High also index m_filters, while m_gains has a place
    // for all three.
    enum Param { Low, High, Direct };

    void apply(int param, float value) override {
        // The bands rise in a straight line to a gain of 6, about 15.6 dB, and add nothing at 0.
        // The direct sound follows a taper with 1.5 as its factor.
        m_gains[param].set(param == Direct ? 1.5f * KnobTaper::gainAt(1, turned(value))
                                           : 6.0f * turned(value));
    }
    void run(std::span<float> block) noexcept override {
        inParts<kLongest>(block, [this](std::span<float> sound) {
            std::array<Part, 2> bands;
            for (const Param band : {Low, High}) {
                // Each band filters its own copy, taken before the direct gain changes the input
                // below.
                std::ranges::copy(sound, bands[band].begin());
                m_filters[band].process({bands[band].data(), sound.size()});
            }
            m_gains[Direct].scale(sound);
            for (const Param band : {Low, High}) m_gains[band].addTo(sound, bands[band].data());
        });
    }

    std::array<FilterChain<3>, 2> m_filters;
    std::array<Glide, 3> m_gains;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"GraphicalEQ7", make<fxGraphicalEQ7>, Category::FILT, "Soft Bands",    "Equaliser, four gentle bands",        Figure::Equaliser},
    {"AttackEQ", make<fxEQAttack>, Category::FILT, "Thump & Click", "Equaliser, adds deep lows and attack", Figure::Equaliser},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> splitEqualiserEffects() { return kEffects; }
