/*
 * Bends the sound sample by sample, as tubes, diodes and clippers do. makeCurve() picks a stage by
 * its kind; set() then turns the stage's numbers into a curve, and run() rewrites signal.now in
 * place. The tubes, the diodes and the curves of one number pass new settings through a Crossfade,
 * while RoundClipper takes its ceilings at once. Where a curve is averaged between neighbouring
 * samples, the last sample of one block is carried into the next as a SampleBefore, which clear()
 * has to reset along with the fade.
 */
#include "effects/circuit/curveStages.h"

#include <array>
#include <cmath>

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/amp/clippers.h"
#include "dsp/amp/tubes.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/math/hotLoop.h"
#include "effects/circuit/PedalClipper.h"
#include "effects/circuit/envelopeCurves.h"

namespace {

using Kind = Stage::Kind;

using Plain = void (AudioNonLinearCurve::*)(const float*, float*, int32_t) const noexcept;
using Mean = void (AudioNonLinearCurve::*)(const float*, const float*, float*,
                                           int32_t) const noexcept;

/// A curve that fades to a new setting.
template <Plain plain, Mean mean>
class FadingCurve : public CurveStage {
public:
    void clear() noexcept override { m_curve.clear(); }
    void run(CircuitSignal& signal) noexcept override {
        // The crossfade hands over each curve together with the SampleBefore that belongs to it,
        // so a curve must not be bent with a sample kept elsewhere.
        m_curve.process(signal.now, [this](const AudioNonLinearCurve& curve, SampleBefore& before,
                                           std::span<float> sound) noexcept {
            // The averaging functions need the samples before and after each step, which bend()
            // supplies in blocks. The plain ones look at one sample at a time and can work
            // straight on the sound.
            if (m_averages) {
                bend(before, sound, [&](auto... block) noexcept { (curve.*mean)(block...); });
            } else {
                (curve.*plain)(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
            }
        });
    }

protected:
    Crossfade<AudioNonLinearCurve, SampleBefore> m_curve;
};
using PolynomialStage =
    FadingCurve<&AudioNonLinearCurve::processPolynomial, &AudioNonLinearCurve::averagePolynomial>;
using RationalStage =
    FadingCurve<&AudioNonLinearCurve::processRational, &AudioNonLinearCurve::averageRational>;
using SymmetricStage = FadingCurve<&AudioNonLinearCurve::processSymmetricRational,
                                   &AudioNonLinearCurve::averageSymmetricRational>;

/// Tells which of several tubes changes over last. When a channel or another number of tubes
/// changes a lot at once, the ones that get quieter begin: a high drive is deafening at the level,
/// and behind the gain, of a low one.
class ChangeOrder {
public:
    /// How long this one waits: until what the others did to their DC has gone.
    float secondsToWait(float drive, float level) noexcept {
        // Compared with the last drive and level asked for, not with what is sounding. From drive
        // 50 and level 0.1 to drive 1 and level 0.5, the level more than doubles, so this tube
        // waits 0.12 s. The way back makes the drive much higher but the level lower, so it begins
        // at once.
        constexpr float kALot = 2.0f, kSeconds = 0.12f;  // half of it between up() and down()
        const bool isMuchLouder = drive > kALot * m_drive || level > kALot * m_level;
        const bool isLate = isMuchLouder && level >= m_level;
        // Stored on every call, so call this just once for each new setting: a second call with
        // the same positive numbers finds nothing louder and returns 0.
        m_drive = drive;
        m_level = level;
        return isLate ? kSeconds : 0.0f;
    }

private:
    float m_drive = 0.0f;
    float m_level = 0.0f;
};

// A tube whose shape is fixed when it is made; only drive, bias and level change.
class Triode : public PolynomialStage {
public:
    explicit Triode(const TubeShape& shape) : m_shape(shape) {}
    void set(const StageNumbers& n) noexcept override {
        // The fourth number is not used. The curve takes the level before the bias, the other way
        // round from the stage's numbers.
        const auto [drive, bias, level, _] = n;
        const auto& [low, high, c0, c1, c2, c3, c4] = m_shape;
        AudioNonLinearCurve curve;
        curve.setPolynomialCurve(drive, level, bias, low, high, c0, c1, c2, c3, c4);
        m_curve.choose(curve, m_order.secondsToWait(drive, level));
    }

private:
    TubeShape m_shape;
    ChangeOrder m_order;
};

// A tube whose type is itself a setting: changing it goes through the same crossfade and the same
// waiting as a change of drive.
class ChosenTriode : public PolynomialStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, bias, level, type] = n;
        AudioNonLinearCurve curve;
        // The type arrives as a float and the cast drops its fraction, so 2.9 still means tube 2.
        curve.setPreampTubeAt(static_cast<int32_t>(type), bias);
        curve.setInputGain(drive);
        curve.setOutputGain(level);
        m_curve.choose(curve, m_order.secondsToWait(drive, level));
    }

private:
    ChangeOrder m_order;
};

// Returned by value, so that PushPull can build two that differ in drive alone.
AudioNonLinearCurve powerTube(float drive, float bias, float level) noexcept {
    constexpr int32_t k6G6GB = 1;
    AudioNonLinearCurve curve;
    curve.setPowerTube(k6G6GB);
    curve.setInputGain(drive);
    curve.setOperatingPoint(bias);
    curve.setOutputGain(level);
    return curve;
}

// A single power tube. It fades to a new setting without the wait that the triodes have.
class PowerTubeStage : public RationalStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, bias, level, _] = n;
        m_curve.choose(powerTube(drive, bias, level));
    }
};

/// Two tubes, of which the second is taken from the first.
struct TubePair {
    AudioNonLinearCurve push, pull;
    // Compares both tubes, so a change to either one makes the pair a different setting.
    bool operator==(const TubePair&) const = default;
};

// What the two kinds of pair share: one crossfade for both tubes, so that they change over
// together, and the subtraction in play().
class TubePairStage : public CurveStage {
public:
    using CurveStage::CurveStage;
    void clear() noexcept override { m_tubes.clear(); }

protected:
    void play(const TubePair& tubes, SampleBefore& before, std::span<float> sound) const noexcept {
        bend(before, sound, [&](const float* from, const float* to, float* out, int32_t frames) {
            // Left unfilled, since both branches below write the first `frames` of it. It bounds
            // the block: `frames` must not exceed kChunk.
            std::array<float, SampleBefore::kChunk> pulled;
            if (m_averages) {
                // The second tube goes first and into its own buffer. The sound is bent in place,
                // so the first tube may write over the input that the second still has to read.
                tubes.pull.averageRational(from, to, pulled.data(), frames);
                tubes.push.averageRational(from, to, out, frames);
            } else {
                tubes.pull.processRational(to, pulled.data(), frames);
                tubes.push.processRational(to, out, frames);
            }
            // With equal and opposite drives, whatever both tubes make alike cancels, such as even
            // harmonics and the DC at rest. For a curve x + x * x and a sample of 0.5, the tubes
            // give 0.75 and -0.25, and the difference is 1: twice the straight part, with the
            // square gone.
            for (int32_t i = 0; i < frames; ++i) out[i] -= pulled[i];
        });
    }

    Crossfade<TubePair, SampleBefore> m_tubes;
};

/// The second tube hears the sound upside down.
class PushPull : public TubePairStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, bias, level, otherDrive] = n;
        // The minus sign turns the sound over for the second tube. Bias and level are shared, so
        // the even harmonics that remain come from a difference between the two drives.
        m_tubes.choose({powerTube(drive, bias, level), powerTube(-otherDrive, bias, level)});
    }
    void run(CircuitSignal& signal) noexcept override {
        m_tubes.process(signal.now,
                        [this](const TubePair& tubes, SampleBefore& before,
                               std::span<float> sound) noexcept { play(tubes, before, sound); });
    }
};

/// Their bias drifts to where it was set.
class ChosenPowerTubes : public TubePairStage {
public:
    using TubePairStage::TubePairStage;
    // The bias is kept out of the pair: it goes to its own glide, so that turning it alone does
    // not start a crossfade.
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, bias, type, isPair] = n;
        TubePair tubes;
        for (AudioNonLinearCurve* curve : {&tubes.push, &tubes.pull}) {
            curve->setPowerTube(static_cast<int32_t>(type));
        }
        // isPair is a factor: with a drive of 3, 1 gives the second tube -3, and 0 leaves it with
        // no input. It then still puts out its resting value.
        tubes.push.setInputGain(drive);
        // A tube alone only loses what it makes of silence.
        tubes.pull.setInputGain(-drive * isPair);
        m_tubes.choose(tubes);
        m_bias.set(bias);
    }
    void clear() noexcept override {
        TubePairStage::clear();
        // Without this, a bias set while the stage was at rest would still be heard drifting after
        // the restart.
        m_bias.arrive();
    }
    void run(CircuitSignal& signal) noexcept override {
        // The bias stands still within a part, since the curves take one operating point for a
        // whole call.
        m_bias.inSteps(signal.now, [this](std::span<float> part) { runPart(part); });
    }

private:
    void runPart(std::span<float> part) noexcept {
        // The pair is taken by value on purpose: the bias of this part goes into the copy, and the
        // setting held by the crossfade stays free of it.
        m_tubes.process(
            part, [this](TubePair tubes, SampleBefore& before, std::span<float> sound) noexcept {
                for (AudioNonLinearCurve* curve : {&tubes.push, &tubes.pull}) {
                    curve->setOperatingPoint(m_bias.value());
                }
                play(tubes, before, sound);
            });
    }

    // Scaled because an oversampled stage sees that many more samples in the same time: at 4
    // times, 0.35 becomes 1.4.
    Glide m_bias{m_oversampling * 0.35f};
};

// Clips both halves of the wave alike. The shape is fixed when the stage is made, and the first
// two numbers set the curve's gains.
class Diodes : public SymmetricStage {
public:
    explicit Diodes(const DiodeShape& shape) : m_shape(shape) {}
    void set(const StageNumbers& n) noexcept override {
        const auto& [n0, n1, n2, d0, d1, d2] = m_shape;
        AudioNonLinearCurve curve;
        curve.setSymmetricRationalCurve(n[0], n[1], n0, n1, n2, d0, d1, d2);
        m_curve.choose(curve);
    }

private:
    DiodeShape m_shape;
};

/// The hard clipper of fuzzes and distortions: inverting and asymmetric, so that even harmonics
/// come in. Whatever is louder than 0.002 meets one of its ends.
class SteepClipper : public PolynomialStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const float gain = n[0];
        const auto& [c0, c1, c2, c3] = kCubic;
        AudioNonLinearCurve curve;
        // The ends are looked up at heights divided by the gain, so after the gain they always lie
        // at about 0.96 and -1.51. At a gain of 1 that puts them at inputs of about -0.0018 and
        // 0.0007. The curve falls, so the higher end belongs to the lower input.
        curve.setPolynomialCurve(1.0f, gain, 0.0f, whereItIs(0.9614693f / gain),
                                 whereItIs(-1.5114557f / gain), c0, c1, c2, c3, 0.0f);
        m_curve.choose(curve);
    }

private:
    static constexpr float kCubic[] = {-0.827138196f, -943.558499f, 16362.3912f, -152759.955f};
    /// It falls everywhere.
    static float whereItIs(float height) noexcept {
        // Halves the range 40 times. Where the curve is still above the height, the place looked
        // for lies further right, so x becomes the new low. Heights that the curve does not reach
        // between -1 and 1 end up at one of those borders; that takes a gain below about 0.00001.
        float low = -1.0f, high = 1.0f;
        for (int i = 0; i < 40; ++i) {
            const float x = 0.5f * (low + high);
            const auto& [c0, c1, c2, c3] = kCubic;
            (c0 + x * (c1 + x * (c2 + x * c3)) > height ? low : high) = x;
        }
        return low;
    }
};

// The peak must not be negative, or the two bounds would change places.
HOT_LOOP void hold(float* sound, std::size_t frames, float peak) noexcept {
    for (std::size_t i = 0; i < frames; ++i) sound[i] = heldWithin(sound[i], -peak, peak);
}

HOT_LOOP void addOffset(float* sound, std::size_t frames, float offset) noexcept {
    for (std::size_t i = 0; i < frames; ++i) sound[i] += offset;
}

// The unnamed number is there only to fit PlainCurve::Run.
HOT_LOOP void rectify(float* sound, std::size_t frames, float) noexcept {
    for (std::size_t i = 0; i < frames; ++i) sound[i] = std::abs(sound[i]);
}

// Both signs come out alike: with a gain of 2, 0.5 and -0.5 both become 0.5.
HOT_LOOP void square(float* sound, std::size_t frames, float gain) noexcept {
    for (std::size_t i = 0; i < frames; ++i) sound[i] *= gain * sound[i];
}

/// A curve with one number.
class PlainCurve : public CircuitStage {
public:
    using Run = void (*)(float* sound, std::size_t frames, float number) noexcept;
    // The function has to work in place and keep nothing between calls, because during a fade it
    // may run for the old number and for the new one.
    explicit PlainCurve(Run run) : m_run(run) {}
    void set(const StageNumbers& n) noexcept override { m_number.choose(n[0]); }
    void clear() noexcept override { m_number.clear(); }
    void run(CircuitSignal& signal) noexcept override {
        m_number.process(signal.now, [this](float number, std::span<float> sound) {
            m_run(sound.data(), sound.size(), number);
        });
    }

private:
    Run m_run;
    Crossfade<float> m_number;
};

// Always goes through bend(), whether or not the stage is set to average.
class RoundClipper : public CurveStage {
public:
    void set(const StageNumbers& n) noexcept override { m_ceilings = n; }
    void clear() noexcept override { m_before = {}; }
    void run(CircuitSignal& signal) noexcept override {
        // The block stands for the samples before and after, the output and the frame count; the
        // two ceilings follow as the last arguments.
        bend(m_before, signal.now,
             [this](auto... block) noexcept { clipRound(block..., m_ceilings[0], m_ceilings[1]); });
    }

private:
    StageNumbers m_ceilings = {};
    SampleBefore m_before;
};

// The order has to match the one in which Triode::set() unpacks a TubeShape: both ends first, then
// the coefficients from the constant upwards.
constexpr TubeShape shapeOf(const PreampTube& tube) {
    return {tube.clipLow, tube.clipHigh, tube.c[0], tube.c[1], tube.c[2], tube.c[3], tube.c[4]};
}

// Used when a stage brings no diodes of its own: n0 to n2 first, then d0 to d2.
constexpr DiodeShape kOverdrive = {0.0f,          0.5f,       -0.14147711f,
                                   0.0011872788f, 0.2602066f, -0.0825595f};

}  // namespace

std::unique_ptr<CircuitStage> makeCurve(const Stage& stage, float oversampling) {
    // clang-format off
    switch (stage.kind) {
        // The shape is copied into the stage, so the description's tube need not outlive this
        // call.
        case Kind::Triode:       return std::make_unique<Triode>(stage.tube ? *stage.tube : shapeOf(kPreampTubes[0]));
        case Kind::Tube:         return std::make_unique<ChosenTriode>();
        case Kind::PowerTubes:   return std::make_unique<ChosenPowerTubes>(oversampling);
        case Kind::PedalClipper: return std::make_unique<PedalClipper>(oversampling);
        case Kind::PowerTube:    return std::make_unique<PowerTubeStage>();
        case Kind::PushPull:     return std::make_unique<PushPull>();
        case Kind::Diodes:       return std::make_unique<Diodes>(stage.diodes ? *stage.diodes : kOverdrive);
        case Kind::SteepClipper: return std::make_unique<SteepClipper>();
        case Kind::Limit:        return std::make_unique<PlainCurve>(hold);
        case Kind::RoundClipper: return std::make_unique<RoundClipper>();
        case Kind::Offset:       return std::make_unique<PlainCurve>(addOffset);
        case Kind::Rectifier:    return std::make_unique<PlainCurve>(rectify);
        case Kind::Squarer:      return std::make_unique<PlainCurve>(square);
        // Also the way to null: a kind that is unknown there too gives no stage, and the caller
        // has to check for it.
        default:                 return makeEnvelopeCurve(stage, oversampling);
    }
    // clang-format on
}
