#pragma once

#include "core/AutoBuffer.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/fir/LiveFir.h"
#include "effects/amps/AmpFx.h"
#include "effects/amps/bodies.h"

/// What the acoustic imagers and simulators differ in.
struct BodyVoice {
    std::span<const ParamRow> controls;
    int bodyParam;
    float levels[kBodies];
    int samples = 453;
    bool isGentle = false;  // weighs the direct sound with the body's level
    float gain = 1.0f;
    float makeUpDb = 0.0f;  // on the body, to be as loud as the factory presets
};

/// An effect that plays through the body of a guitar.
class BodyFx : public AmpFx {
public:
    void onSampleRateChanged() override;

protected:
    BodyFx(const BodyVoice& voice, BodySet set);

    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    /// The block as the body answers it, at the body's level.
    std::span<float> throughBody(std::span<const float> block) noexcept;
    float levelOf(float body) const noexcept;
    const BodyVoice& voice() const noexcept { return m_voice; }

private:
    const BodyVoice& m_voice;
    BodySet m_set;
    LiveFir m_body;
    AutoBuffer m_answer;
};

/// Gives a pickup under the saddle the body that it doesn't hear.
class BodyImager : public BodyFx {
public:
    explicit BodyImager(const BodyVoice& voice);

private:
    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;

    FiltBiquad m_low, m_middle, m_high;
    MixGlide m_mix;
    Glide m_volume;
    bool m_isPassingOn = false;
};

/// Makes an electric guitar sound like an acoustic one.
class BodySimulator : public BodyFx {
public:
    explicit BodySimulator(const BodyVoice& voice);
    void onSampleRateChanged() override;

private:
    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;

    FiltBiquad m_top, m_air, m_warmth, m_chest, m_middle, m_strings;
    MixGlide m_mix;
    Glide m_presence;
};

extern const BodyVoice ampAcousticImg, ampAcousticImgAura, ampAcousticImgUlvo2;
extern const BodyVoice ampAcousticPro, ampAcousticSimVantle, ampAcousticSimUlvo2;
