#include "effects/circuit/CircuitStage.h"

#include <algorithm>
#include <optional>

#include "dsp/AudioNonLinearCurve.h"
#include "dsp/AudioUpDn.h"
#include "dsp/CabSim.h"
#include "dsp/FiltAliasing.h"
#include "dsp/FiltBiquad.h"
#include "dsp/FiltOnePole.h"
#include "dsp/KnobTaper.h"
#include "dsp/PowerSupply.h"
#include "dsp/sampleRate.h"
#include "dsp/tubes.h"

namespace {

using Kind = Stage::Kind;

template <class Block>
void processInPlace(Block& block, std::span<float> sound) noexcept {
    block.process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
}

class Filter : public CircuitStage {
public:
    using Design = BiquadCoefficients (*)(float gainDb, float freqHz, float shape);
    explicit Filter(Design design) : m_design(design) {}
    void set(const StageNumbers& n) noexcept override {
        m_filter.setCoefficients(m_design(n[0], n[1], n[2]));
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_filter, signal.now); }

private:
    Design m_design;
    FiltBiquad m_filter;
};

class Band : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        m_gainDb = n[0];
        m_filter.preparePeaking(n[1], n[2]);
    }
    void run(CircuitSignal& signal) noexcept override {
        m_filter.setPeakingGainSmoothed(m_gainDb);
        processInPlace(m_filter, signal.now);
    }

private:
    float m_gainDb = 0.0f;
    FiltBiquad m_filter;
};

class OnePole : public CircuitStage {
public:
    using Design = void (FiltOnePole::*)(float) noexcept;
    using Process = void (FiltOnePole::*)(const float*, float*, int32_t) noexcept;
    OnePole(Design design, Process process) : m_design(design), m_process(process) {}
    void set(const StageNumbers& n) noexcept override { (m_filter.*m_design)(n[0]); }
    void run(CircuitSignal& signal) noexcept override {
        float* sound = signal.now.data();
        (m_filter.*m_process)(sound, sound, static_cast<int32_t>(signal.now.size()));
    }

private:
    Design m_design;
    Process m_process;
    FiltOnePole m_filter;
};

class Knob : public CircuitStage {
public:
    explicit Knob(const KnobTables& tables) : m_tables(tables) {}
    void set(const StageNumbers& n) noexcept override {
        const float rate = g_sampleRate;
        m_table = tableFor(rate)[static_cast<int>(n[1])];
        if (m_tables.slides) {
            for (BandPoint& point : m_table) {
                point.lowerHz *= rate / 44100.0f;
                point.upperHz *= rate / 44100.0f;
            }
        }
        m_knob.setKnobData(m_table);
        m_knob.setKnobPosition(n[0]);
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_knob, signal.now); }

private:
    const GainKnobTable* tableFor(float rate) const noexcept {
        if (rate == 32000.0f && m_tables.at32000) return m_tables.at32000;
        if (rate == 22050.0f && m_tables.at22050) return m_tables.at22050;
        return m_tables.usual;
    }

    KnobTables m_tables;
    GainKnobTable m_table;
    GainKnob m_knob;
};

class Taper : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        m_taper.setTaperType(static_cast<int32_t>(n[0]));
        m_taper.setValue(n[1]);
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_taper, signal.now); }

private:
    KnobTaper m_taper;
};

class Tone : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        m_tone.setType(static_cast<int>(n[0]));
        m_tone.setControls(n[1], n[2], n[3]);
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_tone, signal.now); }

private:
    Tonestack m_tone;
};

class Sag : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        m_supply.setParameters(n[0], n[1], n[2], n[3]);
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_supply, signal.now); }

private:
    PowerSupply m_supply;
};

class Cabinet : public CircuitStage {
public:
    void prepare(const StageNumbers& n) override {
        m_cabinet.setCabinet(static_cast<int>(n[0]));
        m_cabinet.setLength(static_cast<int>(n[1]));
    }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_cabinet, signal.now); }

private:
    CabSim m_cabinet;
};

class Gain : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override { m_gain = n[0]; }
    void run(CircuitSignal& signal) noexcept override {
        for (float& sample : signal.now) sample *= m_gain;
    }

private:
    float m_gain = 1.0f;
};

class Up : public CircuitStage {
    void run(CircuitSignal& signal) noexcept override {
        const auto frames = static_cast<int32_t>(signal.block.size());
        signal.oversampled.resize(2 * frames);
        AudioUpDn::upSample(signal.block.data(), signal.oversampled.buffer(), 2, frames);
        signal.now = signal.oversampled.span();
    }
};

class Down : public CircuitStage {
    void run(CircuitSignal& signal) noexcept override {
        const auto frames = static_cast<int32_t>(signal.block.size());
        AudioUpDn::downSample(signal.now.data(), signal.block.data(), 2, frames);
        signal.now = signal.block;
    }
};

class AntiAlias : public CircuitStage {
public:
    void prepare(const StageNumbers&) override { m_filter.setOversampling(2); }
    void run(CircuitSignal& signal) noexcept override { processInPlace(m_filter, signal.now); }

private:
    FiltAliasing m_filter;
};

class Triode : public CircuitStage {
public:
    explicit Triode(const TubeShape& shape) : m_shape(shape) {}
    void set(const StageNumbers& n) noexcept override {
        const auto& [low, high, c0, c1, c2, c3, c4] = m_shape;
        m_curve.setPolynomialCurve(n[0], n[2], n[1], low, high, c0, c1, c2, c3, c4);
    }
    void run(CircuitSignal& signal) noexcept override {
        float* sound = signal.now.data();
        m_curve.processPolynomial(sound, sound, static_cast<int32_t>(signal.now.size()));
    }

private:
    TubeShape m_shape;
    AudioNonLinearCurve m_curve;
};

void setPowerTube(AudioNonLinearCurve& curve, float drive, float bias, float level) noexcept {
    constexpr int32_t k6G6GB = 1;
    curve.setPowerTube(k6G6GB);
    curve.setInputGain(drive);
    curve.setOperatingPoint(bias);
    curve.setOutputGain(level);
}

class PowerTubeStage : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override { setPowerTube(m_curve, n[0], n[1], n[2]); }
    void run(CircuitSignal& signal) noexcept override {
        float* sound = signal.now.data();
        m_curve.processRational(sound, sound, static_cast<int32_t>(signal.now.size()));
    }

private:
    AudioNonLinearCurve m_curve;
};

/// The second tube hears the sound upside down, and is taken from the first.
class PushPull : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override {
        setPowerTube(m_push, n[0], n[1], n[2]);
        setPowerTube(m_pull, -n[3], n[1], n[2]);
    }
    void run(CircuitSignal& signal) noexcept override {
        constexpr std::size_t kChunk = 128;
        float pulled[kChunk];
        for (std::span<float> rest = signal.now; !rest.empty();) {
            const std::span<float> part = rest.first(std::min(kChunk, rest.size()));
            const auto length = static_cast<int32_t>(part.size());
            m_pull.processRational(part.data(), pulled, length);
            m_push.processRational(part.data(), part.data(), length);
            for (std::size_t i = 0; i < part.size(); ++i) part[i] -= pulled[i];
            rest = rest.subspan(part.size());
        }
    }

private:
    AudioNonLinearCurve m_push;
    AudioNonLinearCurve m_pull;
};

class KeepDry : public CircuitStage {
    void run(CircuitSignal& signal) noexcept override {
        signal.dry.resize(static_cast<int32_t>(signal.now.size()));
        std::ranges::copy(signal.now, signal.dry.buffer());
    }
};

class Blend : public CircuitStage {
public:
    void set(const StageNumbers& n) noexcept override { m_target = n; }
    void run(CircuitSignal& signal) noexcept override {
        m_share += (m_target[0] - m_share) * 0.05f;
        const float driven = m_share * m_target[2];
        const float dry = (1.0f - m_share) * m_target[1];
        const float* kept = signal.dry.buffer();
        for (float& sample : signal.now) sample = driven * sample + dry * *kept++;
    }

private:
    StageNumbers m_target = {};
    float m_share = 0.0f;
};

constexpr TubeShape shapeOf(const PreampTube& tube) {
    return {tube.clipLow, tube.clipHigh, tube.c[0], tube.c[1], tube.c[2], tube.c[3], tube.c[4]};
}

}  // namespace

std::unique_ptr<CircuitStage> CircuitStage::make(const Stage& stage) {
    // clang-format off
    using One = FiltOnePole;
    switch (stage.kind) {
        case Kind::OnePoleHighPass: return std::make_unique<OnePole>(&One::setHighPassCutoff, &One::processHighPass);
        case Kind::OnePoleLowPass:  return std::make_unique<OnePole>(&One::setLowPassCutoff, &One::processLowPass);
        case Kind::DcBlock:         return std::make_unique<OnePole>(&One::setDcBlockCutoff, &One::processDcBlock);
        case Kind::DcPole:          return std::make_unique<OnePole>(&One::setDcBlockPole, &One::processDcBlock);
        case Kind::Peak:            return std::make_unique<Filter>(biquad::peaking);
        case Kind::LowPass:         return std::make_unique<Filter>(biquad::lowPass);
        case Kind::HighPass:        return std::make_unique<Filter>(biquad::highPass);
        case Kind::LowShelf:        return std::make_unique<Filter>(biquad::lowShelf);
        case Kind::HighShelf:       return std::make_unique<Filter>(biquad::highShelf);
        case Kind::Band:            return std::make_unique<Band>();
        case Kind::Knob:            return std::make_unique<Knob>(stage.tables);
        case Kind::Taper:           return std::make_unique<Taper>();
        case Kind::Tone:            return std::make_unique<Tone>();
        case Kind::Sag:             return std::make_unique<Sag>();
        case Kind::Cabinet:         return std::make_unique<Cabinet>();
        case Kind::Gain:            return std::make_unique<Gain>();
        case Kind::Up:              return std::make_unique<Up>();
        case Kind::Down:            return std::make_unique<Down>();
        case Kind::AntiAlias:       return std::make_unique<AntiAlias>();
        case Kind::Triode:          return std::make_unique<Triode>(stage.tube ? *stage.tube : shapeOf(kPreampTubes[0]));
        case Kind::PowerTube:       return std::make_unique<PowerTubeStage>();
        case Kind::PushPull:        return std::make_unique<PushPull>();
        case Kind::KeepDry:         return std::make_unique<KeepDry>();
        case Kind::Blend:           return std::make_unique<Blend>();
        case Kind::None:
        case Kind::Section:
        case Kind::Row:             break;
    }
    // clang-format on
    return nullptr;
}
