#pragma once

#include <array>
#include <random>

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/delay/DelayBPM.h"
#include "effects/delay/echoColour.h"
#include "effects/delay/lines/EchoPair.h"
#include "effects/frame/SteppedFx.h"

/// What sets the modules of the delay builder apart.
struct EchoModuleKind {
    bool crosses;  // the right side is heard at half the time, and echoes change sides
    bool isTape;   // the heads flutter, and colour what they play
};

/// A module of the delay builder: two lines whose repeats grow darker, with a tube for the player's
/// sound and for the echoes, and shelves on the echoes alone.
class EchoModule final : public SteppedFx {
public:
    explicit EchoModule(const EchoModuleKind& kind);

    std::wstring getParameterText(int32_t index) override;
    void onSampleRateChanged() override;
    void onTempoChanged() override;
    void reset() override;
    using SteppedFx::process;
    /// With separated outputs, the buffers are the left dry and wet sound, then the right ones.
    void process(const ProcessParam& param) override;

private:
    using Sound = std::array<float, kStepFrames>;
    /// One way through the tube.
    struct Drive {
        FiltOnePole dcBlock;
        AudioNonLinearCurve curve;

        void process(Sound& sound, int frames, float level, float gain) noexcept;
    };
    struct Side {
        Drive dryDrive, wetDrive;
        FiltBiquad treble, bass;
        FilterChain<4> head;
    };

    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;

    void designShelves() noexcept;
    void setTime() noexcept;
    void setMix(float knob) noexcept;
    void setRepeats() noexcept;
    double flutter() noexcept;
    void colour(Side& side, Sound& wet, int frames) noexcept;
    void mix(const Sound& dry, const Sound& wet, std::span<float> out, std::size_t side,
             int at) noexcept;

    const EchoModuleKind& m_kind;
    EchoPair m_echoes;
    OlvexDelayDelayBPM m_bpm;
    std::array<Side, 2> m_sides;
    float m_dryTarget = 0.0f, m_wetTarget = 0.0f;
    Ramp m_dry, m_wet;
    float m_driveTarget = 1.0f, m_drive = 1.0f;
    float m_dryDriveLevel = 1.0f, m_wetDriveLevel = 1.0f;
    std::minstd_rand m_random;
    int m_steps = 0;
    std::array<double, 2> m_flutter = {};
    float** m_outputs = nullptr;  // of the running block
};
