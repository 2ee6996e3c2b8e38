/*
 * Plays up to eight equaliser bands as a single FIR filter. When a knob moves, prepare redesigns
 * its band, sends an impulse through the bands that are on and hands the taps to m_fir; apply then
 * puts them to use, together with the recent input they need. run records the input in m_heard
 * before filtering it, so that this past is at hand. The slow work and the allocations are in
 * prepare, which leaves apply little to do.
 */
#include <cmath>
#include <numbers>

#include "core/text/formatWide.h"
#include "core/threads/FlushDenormals.h"
#include "dsp/delay/DelayLine.h"
#include "dsp/fir/LiveFir.h"
#include "dsp/math/inParts.h"
#include "effects/eq/equalisers/EqBandResponse.h"
#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/frame/textlessRows.h"

namespace {

// The order of the rows within a band. A parameter's index is band * KnobsOfBand + knob, so Gain
// of the third band is 2 * 5 + 3 = 13.
enum Knob { On, Type, Frequency, Gain, Q, KnobsOfBand };
constexpr int kBands = 8;
// Must agree with the names in typeText and with EqBandResponse::Type, to which a code is cast.
constexpr int kTypes = 5;
constexpr const char* kCards[kBands] = {"Band 1", "Band 2", "Band 3", "Band 4",
                                        "Band 5", "Band 6", "Band 7", "Band 8"};

std::wstring typeText(float value) {
    constexpr const wchar_t* kNames[] = {L"Peak", L"Low Shelf", L"High Shelf", L"Low Pass",
                                         L"High Pass"};
    return kNames[nearestCode(value, kTypes)];
}
std::wstring hertzText(float hz) { return formatWide(L"%1.2fHz", hz); }
std::wstring decibelText(float db) { return formatWide(L"%1.2fdB", db); }

// clang-format off
constexpr ParamRow kBandControls[] = {
    textlessSwitch("On"),
    textlessList("Type", kCodes[1], typeText, std::span(kCodes).first(kTypes)),
    ParamRow{"Freq", 0.0f,   Control::Knob,        hertzText}.logSpan(20.0f, 15000.0f).shownAs(text::plainHertz),
    ParamRow{"Gain", 0.0f,   Control::CentredKnob, decibelText}.linearSpan(-15.0f, 15.0f).shownAs(text::plainDecibels),
    ParamRow{"Q",    0.707f, Control::Knob,        text::plainNumber}.logSpan(0.1f, 10.0f),
};
// clang-format on
/// They start as peaks, about an octave apart. The first is on: its knobs would seem dead.
constexpr auto kControls = [] {
    constexpr float kHz[kBands] = {100, 200, 400, 800, 1600, 3200, 6400, 12000};
    std::array<ParamRow, kBands * KnobsOfBand> rows{};
    for (int i = 0; i < std::ssize(rows); ++i) {
        const ParamRow& row = kBandControls[i % KnobsOfBand];
        const char* const card = kCards[i / KnobsOfBand];
        rows[i] = i % KnobsOfBand == On ? row.headOfCard(card) : row.inCard(card);
    }
    // Overrides what the shared rows say, since these starts differ from band to band or from the
    // table.
    for (int band = 0; band < kBands; ++band) {
        rows[band * KnobsOfBand + Type].start = kCodes[0];
        rows[band * KnobsOfBand + Frequency].start = kHz[band];
    }
    // Index On without a band is the switch of the first band.
    rows[On].start = 1.0f;
    return rows;
}();

/// The equaliser for masters: eight FIR bands, whose values are stored in their units. The bands
/// that are on play as one impulse response.
class fxLinearPhaseEQ final : public TextlessBeyond<TableFx> {
public:
    fxLinearPhaseEQ() : TextlessBeyond(kControls) {
        // Needs its room before setDefaults, which may already lead to apply reading from it.
        m_heard.resize(kMostTaps + 2);
        setDefaults();
    }
    void onSampleRateChanged() override {
        // Sound heard at the old rate is of no use to the new filters, and the biquads have to be
        // designed anew.
        reset();
        applyAll();
    }
    void reset() override {
        m_fir.clear();
        m_heard.clear();
    }

private:
    // Samples of delay that each band adds when it is on. One band makes 127 + 1921 = 2048 taps;
    // all eight make 1016 + 1921 = 2937, a delay of about 21 ms at 48000 Hz.
    static constexpr std::size_t kDelayOfBand = 127;
    static constexpr std::size_t kRinging = 2048 - kDelayOfBand;  // taps: enough for 50 Hz
    static constexpr std::size_t kMostTaps = kBands * kDelayOfBand + kRinging;

    void prepare(int param, float to) override {
        // The new value is not stored yet, so it has to be put in place of the old one.
        const auto knob = [&](int band, Knob one) {
            const int index = band * KnobsOfBand + one;
            return index == param ? to : value(index);
        };
        const int band = param / KnobsOfBand;
        const int type = nearestCode(knob(band, Type), kTypes);
        if (isCode(knob(band, Type), type)) {  // else the band stays as it was
            m_bands[band].design(static_cast<EqBandResponse::Type>(type), knob(band, Frequency),
                                 knob(band, Gain), knob(band, Q));
        }
        // A band that was off and stays off cannot change the sum of the others. Its design is
        // renewed above all the same, ready for when it is switched on. A band just switched off
        // goes on, as the response must lose it.
        if (knob(band, On) <= 0.5f && value(band * KnobsOfBand + On) <= 0.5f) return;

        const FlushDenormals flush;  // the far end of a response is that small
        std::vector<double> response(kRinging);
        // A single 1 followed by zeros: what comes out of the bands is their common impulse
        // response.
        response[0] = 1.0;
        std::size_t delay = 0;
        for (int each = 0; each < kBands; ++each) {
            if (knob(each, On) <= 0.5f) continue;
            m_bands[each].applyTo(response);
            delay += kDelayOfBand;
        }
        const std::vector<float> taps = delay ? fadedOut(response, delay) : std::vector<float>();
        m_fir.prepare(taps);
        // Sized here, so that apply need not allocate. With no band on, it is empty and nothing
        // has to be read back.
        m_past.resize(taps.size());
    }

    /// The second half fades out.
    static std::vector<float> fadedOut(std::span<const double> response, std::size_t delay) {
        // The first taps stay 0 and make the delay.
        std::vector<float> taps(delay + response.size());
        const std::size_t half = response.size() / 2;
        for (std::size_t i = 0; i < response.size(); ++i) {
            // Of 1921 taps, the first 960 keep their full weight. Tap 1440 is halved and the last,
            // 1920, reaches 0, so the response ends without a step.
            const double way = i < half ? 0.0 : static_cast<double>(i - half) / half;
            const double tap = response[i] * (0.5 + 0.5 * std::cos(std::numbers::pi * way));
            taps[delay + i] = static_cast<float>(tap);
        }
        return taps;
    }

    void apply(int, float) override {
        // The new filter gets the input that came before it, so it starts as if it had been
        // running all along, not from silence.
        if (!m_past.empty()) m_heard.readAhead(static_cast<double>(m_past.size()), 0.0, m_past);
        m_fir.applyAfter(m_past);
        // Keeps its memory, since clearing a vector frees nothing. A later apply without new taps
        // then finds it empty.
        m_past.clear();
    }

    void run(std::span<float> block) noexcept override {
        // Comes before the filter, which overwrites the block. The parts are no longer than the
        // delay line can hold.
        inParts<kMostTaps>(block, [this](std::span<float> part) { m_heard.write(part); });
        m_fir.process(block);
    }

    std::array<EqBandResponse, kBands> m_bands;  // main thread only
    std::vector<float> m_past;                   // the same: room for what a new response must hear
    DelayLine m_heard;
    LiveFir m_fir;
};

constexpr EffectEntry kEffects[] = {
    {"mastering.linearPhaseEQ", make<fxLinearPhaseEQ>, Category::FILT, "Master Bands",
     "Equaliser, eight free bands, adds delay", Figure::Equaliser},
};

}  // namespace

std::span<const EffectEntry> firEqualiserEffects() { return kEffects; }
