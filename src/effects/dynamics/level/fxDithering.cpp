/*
 * Limits the sound to a ceiling, then adds dither noise. run() works in parts of at most 256
 * frames, so that buffers of fixed size on the stack suffice: limit() computes a gain curve,
 * applies it and adds make-up gain, holdBelowCeiling() catches what is still too loud, and the
 * dither goes on top. apply() sets up these stages from all controls, whichever was turned. The
 * meters share the index space of the parameters, and setParameter() ignores writes to them.
 */
#include "core/text/formatWide.h"
#include "dsp/envelopes/PeakMeter.h"
#include "dsp/math/inParts.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/dynamics/level/Ditherer.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/frame/textlessRows.h"

namespace {

// clang-format off
enum Param {
    Threshold, Ceiling, Release, DitherOn, Type, Bits, Amplitude, Shape,
    InputMeter, OutputMeter, ReductionMeter, Spare, WindowMeter,  // meters have indices too
};
// clang-format on

constexpr float kRatio = 1000.0f;

float levelDb(float value) { return 30.0f * turned(value) - 30.0f; }
float releaseMs(float value) { return 999.99f * turned(value) + 0.01f; }
/// The entry whose code is exactly this value.
int entryOf(float value, int entries, int otherwise) {
    const int nearest = nearestCode(value, entries);
    return isCode(value, nearest) ? nearest : otherwise;
}
int typeOf(float value) { return entryOf(value, 3, 0); }
// Codes 0 to 4 give 8, 12, 16, 20 and 24 bits; a value that is no code gives 16.
int bitsOf(float value) { return 8 + 4 * entryOf(value, 5, 2); }
int stepsOf(float value) { return value == 0.0f ? 1 : 2; }
int shapeOf(float value) { return entryOf(value, Ditherer::kShapes, 0); }

std::wstring levelText(float value) { return formatWide(L"%1.1f", levelDb(value)); }
std::wstring releaseText(float value) { return formatWide(L"%1.2fms", releaseMs(value)); }
std::wstring typeText(float value) {
    constexpr const wchar_t* kNames[] = {L"None", L"Rectangular", L"Triangular"};
    return kNames[typeOf(value)];
}
std::wstring bitsText(float value) { return formatWide(L"%d bits", bitsOf(value)); }
std::wstring stepsText(float value) { return formatWide(L"%d LSB", stepsOf(value)); }
std::wstring shapeText(float value) {
    constexpr const wchar_t* kNames[] = {L"Flat", L"Light", L"Medium", L"Strong", L"Steep"};
    return kNames[shapeOf(value)];
}

// clang-format off
constexpr ParamRow kControls[] = {
    {"Threshold", 1.0f, Control::Knob, levelText},
    {"Ceiling",   1.0f, Control::Knob, levelText},
    {"Release",   1.0f, Control::Knob, releaseText},
    textlessSwitch("Dither"),
    textlessList("Type",   kCodes[0], typeText,  std::span(kCodes).first(3)),
    textlessList("Depth",  kCodes[2], bitsText,  std::span(kCodes).first(5)),
    textlessList("Amount", kCodes[0], stepsText, std::span(kCodes).first(2)),
    textlessList("Shape",  kCodes[0], shapeText, std::span(kCodes).first(5)),
    kTextlessSpare, kTextlessSpare, kTextlessSpare, kTextlessSpare, kTextlessSpare,
};
constexpr MeterRow kMeters[] = {
    {"Input",  InputMeter,  -40, 0},
    {"Output", OutputMeter, -40, 0},
    reductionMeter("Reduction", ReductionMeter),
};
// clang-format on

/// The deepest gain reduction of every 50 ms, and a needle that falls to it at once and comes back
/// by a fifth of the way.
class ReductionWindow {
public:
    void process(std::span<const float> gains) noexcept {
        const std::size_t window = PeakMeter::windowFrames();
        ReductionWindow moving = *this;  // in registers
        for (const float gain : gains) {
            moving.m_lowest = std::min(moving.m_lowest, gain);
            if (++moving.m_frames > window) moving.closeWindow();
        }
        *this = moving;
    }
    float windowDb() const noexcept { return gainToDb(m_lowest); }
    float needleDb() const noexcept { return m_needleDb; }

private:
    void closeWindow() noexcept {
        // Reductions are 0 dB or less, so the smaller value is the deeper. From -10 dB with a
        // window at -5 the needle goes to -9; from -5 with a window at -10 it drops to -10.
        m_needleDb = std::min(windowDb(), std::lerp(m_needleDb, windowDb(), 0.2f));
        m_lowest = 1.0f;
        m_frames = 0;
    }

    std::size_t m_frames = 0;
    float m_lowest = 1.0f;
    float m_needleDb = 0.0f;
};

/// The last stage of a master: a brick-wall limiter that brings its threshold up to the ceiling,
/// then dither.
class fxDithering final : public MeteredFx<0> {
public:
    fxDithering() : MeteredFx(kControls) { setDefaults(); }
    void onSampleRateChanged() override { applyAll(); }

    void setParameter(int32_t index, float value) override {
        if (realtimeDataSize(index) == 0) TableFx::setParameter(index, value);
    }
    int32_t realtimeDataSize(int32_t dataId) override {
        // Takes in WindowMeter, which has no row in kMeters but can be read through the default
        // case of reading().
        return dataId >= InputMeter && dataId <= WindowMeter && dataId != Spare ? sizeof(float) : 0;
    }
    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    static constexpr float kSeconds = 0.008f;  // as the threshold glides
    using Part = std::array<float, Ditherer::kLongest>;

    void apply(int, float) override {
        const float thresholdDb = levelDb(value(Threshold)), ceilingDb = levelDb(value(Ceiling));
        // The attack of 10 microseconds is shorter than a frame at 48 kHz, so the gain falls
        // almost at once.
        m_rider.set({thresholdDb, kRatio, 0.00001f, 0.001f * releaseMs(value(Release))});
        // Lifts a full-scale peak exactly to the ceiling. With a threshold of -12 dB and a ceiling
        // of 0, a peak of 0 dB leaves the limiter at -11.988, as a thousandth of the overshoot
        // remains, and the make-up is 11.988 dB.
        m_makeUp.set(dbToGain(ceilingDb - (thresholdDb - thresholdDb / kRatio)));
        m_ceiling.set(dbToGain(ceilingDb));
        // The switch is a gain of 0 or 1 and so fades the dither in and out.
        m_dither.set(value(DitherOn) > 0.5f);
        m_ditherer.setType(static_cast<Ditherer::Type>(typeOf(value(Type))));
        m_ditherer.setDepth(bitsOf(value(Bits)), stepsOf(value(Amplitude)));
        m_ditherer.setShape(shapeOf(value(Shape)));
    }

    void run(std::span<float> block) noexcept override {
        inParts<Ditherer::kLongest>(block, [this](std::span<float> part) {
            m_input.process(part);
            limit(part);
            holdBelowCeiling(part);
            // Measures before the dither, which comes last because a gain after it would change
            // its size against the target bits.
            m_output.process(part);
            if (m_dither.isSilent()) return;
            Part noise;
            m_ditherer.fill({noise.data(), part.size()});
            m_dither.addTo(part, noise.data());
        });
    }

    void limit(std::span<float> sound) noexcept {
        Part memory;
        const std::span gains(memory.data(), sound.size());
        // The rider works on a run of ones, with the sound only steering it, so the gains
        // themselves remain, for the reduction meter and for the sound.
        std::ranges::fill(gains, 1.0f);
        m_rider.process(gains, sound.data());
        m_reduction.process(gains);
        for (std::size_t i = 0; i < sound.size(); ++i) sound[i] *= gains[i];
        m_makeUp.scale(sound);
    }

    /// What slips past the attack takes the make-up gain down at once; it is back within a second.
    void holdBelowCeiling(std::span<float> sound) noexcept {
        Part ceilings;
        m_ceiling.fill({ceilings.data(), sound.size()});
        // A loss shrinks by this factor with each frame under the ceiling, to about 37 % after a
        // second whatever the sample rate.
        const float kept = 1.0f - 1.0f / g_sampleRate;
        float lost = m_lostMakeUp;
        for (std::size_t i = 0; i < sound.size(); ++i) {
            const float out = sound[i] * (1.0f - lost);
            if (std::abs(out) > ceilings[i]) {
                // The loss is just what brings this sample to the ceiling: 1.25 against a ceiling
                // of 1 gives 0.2, and the next sample is scaled by 0.8. The division never meets
                // 0, as a sample of 0 does not exceed a ceiling.
                lost = 1.0f - ceilings[i] / std::abs(sound[i]);
                sound[i] = std::copysign(ceilings[i], out);
            } else {
                lost *= kept;
                sound[i] = out;
            }
        }
        m_lostMakeUp = lost;
    }

    float reading(int32_t dataId) noexcept override {
        switch (dataId) {
            case InputMeter: return m_input.db();
            case OutputMeter: return m_output.db();
            case ReductionMeter: return m_reduction.needleDb();
            default: return m_reduction.windowDb();
        }
    }

    PeakRider m_rider;
    Glide m_makeUp{kSeconds}, m_ceiling{kSeconds}, m_dither;
    float m_lostMakeUp = 0.0f;  // a share of it
    Ditherer m_ditherer;
    PeakMeter m_input{-20.0f}, m_output;
    ReductionWindow m_reduction;
};

constexpr EffectEntry kEffects[] = {
    {"mastering.Dithering", make<fxDithering>, Category::NG, "Brick Wall", "Limiter with dither",
     Figure::Compressor},
};

}  // namespace

std::span<const EffectEntry> limiterEffects() { return kEffects; }
