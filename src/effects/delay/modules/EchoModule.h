#pragma once

#include <array>

#include "dsp/delay/DelayBPM.h"
#include "dsp/envelopes/MixGlide.h"
#include "effects/delay/echoColour.h"
#include "effects/delay/lines/EchoPair.h"
#include "effects/delay/lines/Jitter.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/modules/moduleParts.h"
#include "effects/frame/SecondBranch.h"
#include "effects/frame/SteppedFx.h"

/// What sets the modules of the delay builder apart.
struct EchoModuleKind {
    EchoPair::Kind lines;  // crossed, the right side is heard at half the time
    bool isTape = false;   // the heads flutter, and colour what they play
    double (*freeSeconds)(float time) = moduleFreeSeconds;
};

/// A module of the delay builder: two lines whose repeats grow darker, with a tube for the player's
/// sound and for the echoes, and shelves on the echoes alone.
class EchoModule final : public SteppedFx, public SecondBranch {
public:
    explicit EchoModule(const EchoModuleKind& kind);

    std::wstring getParameterText(int32_t index) override;
    void onSampleRateChanged() override;
    void onTempoChanged() override;
    void reset() override;
    void setHasSecondBranch(bool has) noexcept override { m_separated.setHasSecondBranch(has); }
    using SteppedFx::process;
    void process(const ProcessParam& param) override;

private:
    struct Side {
        ModuleDrive dryDrive, wetDrive;
        ModuleShelves shelves;
        FilterChain<4> head;
        Jitter flutter;
    };

    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;

    bool crosses() const noexcept { return m_kind.lines == EchoPair::Crossed; }
    void setTime() noexcept;
    void setMix(float knob) noexcept;
    void setRepeats() noexcept;
    void setDrives() noexcept;
    void finish(std::size_t c, std::span<float> dry, std::span<float> wet, std::span<float> out,
                int at) noexcept;

    const EchoModuleKind& m_kind;
    EchoPair m_echoes;
    OlvexDelayDelayBPM m_bpm;
    std::array<Side, 2> m_sides;
    MixGlide m_mix;
    SeparatedOutputs m_separated;
};
