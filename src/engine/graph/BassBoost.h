#pragma once

#include "dsp/filters/FiltBiquad.h"
#include "engine/graph/AudioProcessor.h"

/// A little more bass and less treble on the first channel.
class BassBoost : public qk::audioprocessor::AudioProcessor {
public:
    BassBoost() { Design(); }

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "BassBoost"; }
    /// The rate changes only while no sound is running.
    void SetFormat(const SystemParam&, uint32_t mask) override {
        if (mask & kRateChanged) Design();
    }

private:
    void Design() noexcept;

    FiltBiquad m_bass;
    FiltBiquad m_treble;
};
