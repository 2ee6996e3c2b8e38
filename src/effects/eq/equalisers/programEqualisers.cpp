/*
 * Boosts and cuts each channel of a stereo sound with its own chain of four filters: two low
 * shelves, a bell and a high shelf. The knobs lie in one flat list, the left side first, then the
 * link, then the right side, and the index arithmetic of the class rests on that layout.
 * setParameter copies moves across while the link is on, apply works out the four filters of one
 * side from its eight knobs, and run sends each channel through its chain. Two designs share the
 * class and differ in gain range, bell width and slope.
 */
#include "core/text/formatWide.h"
#include "dsp/filters/FilterChain.h"
#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

// The order is that of the rows in kSideControls, since these values index both the rows and the
// knobs of a side.
enum Knob { LowBoost, LowHz, LowCut, Bandwidth, HighBoost, BoostHz, HighCut, CutHz, KnobsOfSide };
constexpr int kLink = KnobsOfSide;
// Left is 0 to 7, the link 8 and right 9 to 16, so a knob and its twin lie 9 apart.
constexpr int kRight = kLink + 1;  // the first index of the second channel

// clang-format off
constexpr std::array<float, 5> kLowHz = {20, 30, 60, 90, 120};
// The longest of the three lists. kSelectorCodes takes its size from it, and the shorter selectors
// use the first codes of that table.
constexpr std::array<float, 11> kBoostHz = {1000, 1500, 2000, 3000, 4000, 5000, 8000, 10000, 12000, 14000, 16000};
constexpr std::array<float, 5> kCutHz = {4000, 8000, 12000, 16000, 20000};
// clang-format on
constexpr auto kSelectorCodes = makeCodes<kBoostHz.size()>();

// `frequencies` must not be empty. The texts and the filters both look up their frequency here,
// which keeps the display true to the sound.
float selected(std::span<const float> frequencies, float value) {
    return frequencies[nearestCode(value, static_cast<int>(frequencies.size()))];
}

std::wstring lowText(float value) { return formatWide(L"%1.0fHz", selected(kLowHz, value)); }
std::wstring boostText(float value) {
    return formatWide(L"%1.1fkHz", selected(kBoostHz, value) / 1000.0f);
}
std::wstring cutText(float value) {
    return formatWide(L"%1.0fkHz", selected(kCutHz, value) / 1000.0f);
}
std::wstring linkText(float value) { return value < 0.5f ? L"OFF" : L"ON"; }

/// It starts at 0.5, which is its last entry.
constexpr ParamRow selector(const char* label, ParamText text, std::size_t entries) {
    return choiceRow(label, 0.5f, text, std::span(kSelectorCodes).first(entries))
        .as(Control::SteppedKnob);
}

// clang-format off
constexpr ParamRow kSideControls[] = {
    {"Low Boost", 0.5f},  selector("Low Freq", lowText, kLowHz.size()), {"Low Cut", 0.5f},
    {"Sharpness", 0.5f},  {"High Boost", 0.5f}, selector("Boost Freq", boostText, kBoostHz.size()),
    {"High Cut", 0.5f},   selector("Cut Freq", cutText, kCutHz.size()),
};
// clang-format on
constexpr auto kControls = [] {
    std::array<ParamRow, kRight + KnobsOfSide> rows{};
    for (int i = 0; i < KnobsOfSide; ++i) {
        rows[i] = kSideControls[i].inCard("Left");
        rows[kRight + i] = kSideControls[i].inCard("Right");
    }
    rows[kLink] = switchRow("Link", 0.0f, linkText).inCard("Left");
    // The left bell starts at half sharpness, the right one close to its widest. The link starts
    // off, so the difference stays until the link is switched on.
    rows[kRight + Bandwidth].initial = 0.01f;
    return rows;
}();

struct ProgramDesign {
    float widestBoostDb;  // of the bell at its widest; at its narrowest it is 20 dB
    float widestQ, narrowestQ;
    float slope;  // of the low boost and the high cut
};

/// The passive equaliser of the studio, for two channels: boost and cut of the lows at once, a bell
/// and a shelf in the highs.
class ProgramEqualiser final : public StereoFx {
public:
    // The design is kept by reference and has to outlive the effect.
    explicit ProgramEqualiser(const ProgramDesign& design) : StereoFx(kControls), m_design(design) {
        setDefaults();
    }
    void onSampleRateChanged() override { applyAll(); }

    /// While the channels are linked, what is set for one is set for both.
    void setParameter(int32_t index, float to) override {
        // Stored first, so that the test of the link below already sees a new value when the link
        // itself is what changed.
        StereoFx::setParameter(index, to);
        if (!has(index) || value(kLink) <= 0.5f) return;
        if (index != kLink) {
            // Calls the base class, because calling this override again would send the change back
            // and forth without end. Knob 3 goes to 12, and 12 to 3.
            return StereoFx::setParameter(index < kLink ? index + kRight : index - kRight, to);
        }
        // Switching the link on overwrites the right side with the left one.
        for (int i = 0; i < KnobsOfSide; ++i) StereoFx::setParameter(kRight + i, value(i));
    }

private:
    void apply(int param, float) override {
        if (param == kLink) return;
        const int side = param / kRight;
        // The whole side is read again, as one knob can reach several filters: the low frequency
        // moves both low shelves, and the sharpness sets gain and Q of the bell.
        const auto knob = [&](Knob one) { return turned(value(side * kRight + one)); };
        const float lowHz = selected(kLowHz, knob(LowHz)), narrow = knob(Bandwidth);
        // Full boost and full cut of the lows, +16 and -20 dB, leave -4 dB at the very bottom. In
        // the design whose widest bell has 10 dB, full high boost at half sharpness gives 15 dB
        // and a Q of 0.65.
        const FilterRow filters[] = {
            {biquad::lowShelf, 16.0f * knob(LowBoost), lowHz, m_design.slope},
            {biquad::lowShelf, -20.0f * knob(LowCut), lowHz, 0.7f},
            {biquad::peaking, knob(HighBoost) * std::lerp(m_design.widestBoostDb, 20.0f, narrow),
             selected(kBoostHz, knob(BoostHz)),
             std::lerp(m_design.widestQ, m_design.narrowestQ, narrow)},
            {biquad::highShelf, -21.0f * knob(HighCut), selected(kCutHz, knob(CutHz)),
             m_design.slope},
        };
        m_sides[side].set(filters);
    }
    void run(std::span<float> left, std::span<float> right) noexcept override {
        m_sides[0].process(left);
        m_sides[1].process(right);
    }

    const ProgramDesign& m_design;
    std::array<FilterChain<4>, 2> m_sides;
};

// clang-format off
constexpr ProgramDesign fxManleyPultecEQ =        {20.0f, 0.7f, 2.0f, 0.7f};
constexpr ProgramDesign fxManleyPultecEQVantle2 = {10.0f, 0.3f, 1.0f, 1.0f};

constexpr EffectEntry kEffects[] = {
    {"VANTLE.ManleyEQ", make<ProgramEqualiser, fxManleyPultecEQ>,        Category::FILT, "Program Focus", "Equaliser, stereo, with a narrow bell", Figure::Equaliser},
    {"Ulvo2.ManleyEQ",  make<ProgramEqualiser, fxManleyPultecEQVantle2>, Category::FILT, "Program Silk",  "Equaliser, stereo, with a broad bell",  Figure::Equaliser},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> programEqualiserEffects() { return kEffects; }
