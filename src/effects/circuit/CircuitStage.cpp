/*
 * Wraps DSP blocks as circuit stages, which mostly work in place on signal.now. make() picks the
 * class from the kind in the description. Most stages take their numbers in set(), a few in
 * prepare(), and clear() drops what they remember. They share one CircuitSignal: Up and Down move
 * `now` between the block and the oversampled buffer, and KeepDry fills `dry` for stages further
 * on that mix it back in. So the order of stages in a design matters.
 */
#include "effects/circuit/CircuitStage.h"

#include <algorithm>
#include <cmath>

#include "dsp/amp/PowerSupply.h"
#include "dsp/cabinets/CabSim.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/math/multiply.h"
#include "dsp/pitch/PitchEngine.h"
#include "dsp/resampling/AudioUpDn.h"
#include "dsp/resampling/FiltAliasing.h"
#include "dsp/sampleRate.h"
#include "effects/circuit/curveStages.h"

namespace {

using Kind = Stage::Kind;

// Source and target are the same memory, so this suits only blocks that can overwrite their input
// as they go.
template <class Block>
void processInPlace(Block& block, std::span<float> sound) noexcept {
    block.process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
}

// A biquad whose coefficients are replaced at once, without a glide, while its memory of the sound
// stays until clear().
class Filter : public CircuitStage {
public:
    using Design = BiquadCoefficients (*)(float gainDb, float freqHz, float shape);
    Filter(Design design, float oversampling) : CircuitStage(oversampling), m_design(design) {}
    void set(const StageNumbers& n) noexcept override {
        const auto [gainDb, hz, shape, _] = n;
        // The filter takes the chain's rate for its own: at twofold oversampling, 5000 Hz must be
        // designed as 2500 to be heard at 5000.
        m_filter.setCoefficients(m_design(gainDb, hz / m_oversampling, shape));
    }
    void clear() noexcept override { m_filter.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_filter, signal.now); }

private:
    Design m_design;
    FiltBiquad m_filter;
};

// One class for four kinds: the two member pointers say how the filter is designed and how it
// runs. The number glides, so the design is redone during run() and not in set().
class OnePole : public CircuitStage {
public:
    using Design = void (FiltOnePole::*)(float) noexcept;
    using Process = void (FiltOnePole::*)(const float*, float*, int32_t) noexcept;
    OnePole(Design design, Process process, float oversampling = 1.0f)
        : CircuitStage(oversampling), m_design(design), m_process(process) {}
    // NAN equals nothing, not even itself, so the next run() designs the filter again although the
    // number may be the same as before.
    void prepare(const StageNumbers&) override { m_designed = NAN; }  // for the new rate
    void set(const StageNumbers& n) noexcept override { m_number.set(n[0] / m_oversampling); }
    void clear() noexcept override {
        m_number.arrive();
        m_filter.clear();
    }
    void run(CircuitSignal& signal) noexcept override {
        m_number.inSteps(signal.now, [this](std::span<float> part) {
            // Skips the design work for as long as the glide rests at its target.
            if (m_designed != m_number.value()) {
                m_designed = m_number.value();
                (m_filter.*m_design)(m_designed);
            }
            (m_filter.*m_process)(part.data(), part.data(), static_cast<int32_t>(part.size()));
        });
    }

private:
    Glide m_number;  // of the design: a frequency or a pole
    float m_designed = NAN;
    Design m_design;
    Process m_process;
    FiltOnePole m_filter;
};

// A gain knob with a table of bands: n[0] is its position and n[1] the index of the table, which
// must exist in the set chosen for the rate.
class Knob : public CircuitStage {
public:
    explicit Knob(const KnobTables& tables) : m_tables(tables) {}
    void set(const StageNumbers& n) noexcept override {
        const float rate = g_sampleRate;
        // Copies the table afresh on each call. The scaling below works on the copy, so it doesn't
        // pile up from one turn to the next.
        m_table = tableFor(rate)[static_cast<int>(n[1])];
        // Such bands move with the rate: an edge at 100 Hz lies at 200 Hz when the rate is 88200.
        if (m_tables.slides) {
            for (BandPoint& point : m_table) {
                point.lowerHz *= rate / 44100.0f;
                point.upperHz *= rate / 44100.0f;
            }
        }
        m_knob.setKnobData(m_table);
        m_knob.setKnobPosition(n[0]);
    }
    void clear() noexcept override { m_knob.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_knob, signal.now); }

protected:
    GainKnob m_knob;

private:
    // The special tables need an exact match of the rate; a set without one falls back to the
    // usual table.
    const GainKnobTable* tableFor(float rate) const noexcept {
        if (rate == 32000.0f && m_tables.at32000) return m_tables.at32000;
        if (rate == 22050.0f && m_tables.at22050) return m_tables.at22050;
        return m_tables.usual;
    }

    KnobTables m_tables;
    GainKnobTable m_table;
};

// Runs the knob on the dry signal and adds the result to the driven one. A KeepDry has to come
// earlier, at the same rate, so that `dry` holds as many samples as `now`.
class KnobBeside : public Knob {
public:
    using Knob::Knob;
    void run(CircuitSignal& signal) noexcept override {
        // Overwrites the dry buffer, so a later stage that reads it gets the filtered sound.
        processInPlace(m_knob, signal.dry.span());
        const float* beside = signal.dry.buffer();
        for (float& sample : signal.now) sample += *beside++;
    }
};

class Taper : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        // The numbers are all floats; the type is a whole number carried in one.
        m_taper.setTaperType(static_cast<int32_t>(n[0]));
        m_taper.set(n[1]);
    }
    // Jumps to the target, so no glide from before a rest is heard after it.
    void clear() noexcept override { m_taper.arrive(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_taper, signal.now); }

private:
    KnobTaper m_taper;
};

class Tone : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const auto [type, bass, middle, treble] = n;
        m_tone.setType(static_cast<int>(type));
        m_tone.setControls(bass, middle, treble);
    }
    void clear() noexcept override { m_tone.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_tone, signal.now); }

private:
    Tonestack m_tone;
};

class Sag : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        const auto [attackSeconds, releaseSeconds, threshold, ratio] = n;
        m_supply.setParameters(attackSeconds, releaseSeconds, threshold, ratio);
    }
    void clear() noexcept override { m_supply.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_supply, signal.now); }

private:
    PowerSupply m_supply;
};

// Takes its numbers in prepare() alone. Turning a control only calls set(), which does nothing
// here, so the cabinet and its length change with onSampleRateChanged().
class Cabinet : public CircuitStage {
public:
    void prepare(const StageNumbers& n) override {
        m_cabinet.setCabinet(static_cast<int>(n[0]));
        m_cabinet.setLength(static_cast<int>(n[1]));
    }
    void clear() noexcept override { m_cabinet.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_cabinet, signal.now); }

private:
    CabSim m_cabinet;
};

class Gain : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override { m_gain.choose(n[0]); }
    void clear() noexcept override { m_gain.clear(); }
    void run(CircuitSignal& signal) noexcept override {
        // The crossfade says which gain applies to which sound; the function it is given only
        // multiplies in place.
        m_gain.process(signal.now,
                       [](float gain, std::span<float> sound) noexcept { multiply(sound, gain); });
    }

private:
    Crossfade<float> m_gain;
};

// Reads from the block and not from `now`, so it belongs where the two are still the same. A block
// of 1024 frames becomes 2048 samples.
class Up : public CircuitStage {
    void run(CircuitSignal& signal) noexcept override {
        const auto frames = static_cast<int32_t>(signal.block.size());
        signal.oversampled.resize(kOversampling * frames);
        AudioUpDn::upSample(signal.block.data(), signal.oversampled.buffer(), kOversampling,
                            frames);
        signal.now = signal.oversampled.span();
    }
};

// Writes the result over the block that the caller passed in and makes it current again, so stages
// behind this one are back at the chain's rate.
class Down : public CircuitStage {
    void run(CircuitSignal& signal) noexcept override {
        const auto frames = static_cast<int32_t>(signal.block.size());
        AudioUpDn::downSample(signal.now.data(), signal.block.data(), kOversampling, frames);
        signal.now = signal.block;
    }
};

class AntiAlias : public CircuitStage {
public:
    void prepare(const StageNumbers& n) override {
        m_filter.setOversampling(kOversampling);
        // Stays 0 unless Circuit::averageBetween() chose this filter to make up for averaged
        // curves.
        if (n[0] > 0.0f) m_filter.makeUpForMean(n[0]);
    }
    void clear() noexcept override { m_filter.clear(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_filter, signal.now); }

private:
    FiltAliasing m_filter;
};

// Copies the signal for a later Blend, Mix or KnobBeside. It counts as a curve so that it can be
// averaged along with the real ones: its copy is then half a sample late as well, and the two
// still line up when they are added.
class KeepDry : public CurveStage {
    void clear() noexcept override { m_before = {}; }
    void run(CircuitSignal& signal) noexcept override {
        signal.dry.resize(static_cast<int32_t>(signal.now.size()));
        std::ranges::copy(signal.now, signal.dry.buffer());
        // Without averaging, the plain copy is already what is wanted.
        if (!m_averages) return;
        bend(m_before, signal.dry.span(),
             [](const float* from, const float* to, float* out, int32_t frames) noexcept {
                 // The mean of each sample and the one before: 0, 1, 0 after silence becomes 0,
                 // 0.5, 0.5.
                 for (int32_t i = 0; i < frames; ++i) out[i] = 0.5f * (from[i] + to[i]);
             });
    }

    // Carries the last sample over to the next block, so the mean has no gap at the seam.
    SampleBefore m_before;
};

/// Two gains that glide.
class Mix : public CircuitStage {
public:
    // The glide takes the dry gain first, while the stage's numbers start with the gain of the
    // driven signal.
    void set(const StageNumbers& n) noexcept override { m_mix.set(n[1], n[0]); }
    void clear() noexcept override { m_mix.arrive(); }
    void run(CircuitSignal& signal) noexcept override {
        m_mix.process(signal.now, signal.dry.buffer());
    }

protected:
    MixGlide m_mix;
};

class Blend : public Mix {
    void set(const StageNumbers& n) noexcept override {
        const auto& [share, dryGain, drivenGain, _] = n;
        m_mix.set((1.0f - share) * dryGain, share * drivenGain);
    }
};

// Judges each sample by itself, without an envelope. Even loud sound dips under the threshold at
// its zero crossings, and the low-pass on the gain is what keeps those dips from cutting it up.
class Gate : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        m_threshold = n[0];
        // Set again with the numbers because these also arrive after a change of rate, which the
        // cutoff depends on.
        m_gain.setLowPassCutoff(30.0f);
    }
    void clear() noexcept override { m_gain.clear(); }
    void run(CircuitSignal& signal) noexcept override {
        for (float& sample : signal.now) {
            // A sample right at the threshold counts as loud, so a threshold of 0 never closes the
            // gate.
            sample *= m_gain.smooth(std::abs(sample) < m_threshold ? 0.0f : 1.0f);
        }
    }

private:
    float m_threshold = 0.0f;
    FiltOnePole m_gain;
};

// A fixed shift of 12 semitones, set in prepare(); no control changes it.
class OctaveUp : public CircuitStage {
public:
    void prepare(const StageNumbers&) override {
        m_engine.setPitchShift(12.0f);
        m_engine.reset();
    }
    void clear() noexcept override { m_engine.reset(); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_engine, signal.now); }

private:
    PitchEngine m_engine{PitchEngine::Upward, PitchEngine::Free};
};

}  // namespace

// Only stages that convert frequencies or times get the oversampling factor; the others keep the
// default of 1.
std::unique_ptr<CircuitStage> CircuitStage::make(const Stage& stage, float oversampling) {
    // clang-format off
    using One = FiltOnePole;
    switch (stage.kind) {
        case Kind::OnePoleHighPass: return std::make_unique<OnePole>(&One::setHighPassCutoff, &One::processHighPass, oversampling);
        case Kind::OnePoleLowPass:  return std::make_unique<OnePole>(&One::setLowPassCutoff, &One::processLowPass, oversampling);
        case Kind::DcBlock:         return std::make_unique<OnePole>(&One::setDcBlockCutoff, &One::processDcBlock, oversampling);
        // No factor here: the number is a pole and not a frequency, so dividing it would give
        // another filter.
        case Kind::DcPole:          return std::make_unique<OnePole>(&One::setDcBlockPole, &One::processDcBlock);
        case Kind::Peak:            return std::make_unique<Filter>(biquad::peaking, oversampling);
        case Kind::LowPass:         return std::make_unique<Filter>(biquad::lowPass, oversampling);
        case Kind::HighPass:        return std::make_unique<Filter>(biquad::highPass, oversampling);
        case Kind::BandPass:        return std::make_unique<Filter>(biquad::bandPass, oversampling);
        case Kind::LowShelf:        return std::make_unique<Filter>(biquad::lowShelf, oversampling);
        case Kind::HighShelf:       return std::make_unique<Filter>(biquad::highShelf, oversampling);
        case Kind::Knob:            return std::make_unique<Knob>(stage.tables);
        case Kind::KnobBeside:      return std::make_unique<KnobBeside>(stage.tables);
        case Kind::Taper:           return std::make_unique<Taper>();
        case Kind::Tone:            return std::make_unique<Tone>();
        case Kind::Sag:             return std::make_unique<Sag>();
        case Kind::Cabinet:         return std::make_unique<Cabinet>();
        case Kind::Gain:            return std::make_unique<Gain>();
        case Kind::Up:              return std::make_unique<Up>();
        case Kind::Down:            return std::make_unique<Down>();
        case Kind::AntiAlias:       return std::make_unique<AntiAlias>();
        case Kind::KeepDry:         return std::make_unique<KeepDry>();
        case Kind::Blend:           return std::make_unique<Blend>();
        case Kind::Mix:             return std::make_unique<Mix>();
        case Kind::Gate:            return std::make_unique<Gate>();
        case Kind::OctaveUp:        return std::make_unique<OctaveUp>();
        // Waveshapers are made elsewhere. The caller has to expect null for a kind that has no
        // running stage, as Circuit::add() does.
        default:                    return makeCurve(stage, oversampling);
    }
    // clang-format on
}
