#pragma once

#include <array>

#include "dsp/filters/FiltBiquad.h"
#include "engine/graph/AudioProcessor.h"

/// Filters in series on the first channel, the last of them not for a headset. They are neutral
/// until somebody designs them.
class OutputStage : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "OutputStage"; }
    void SetFormat(const SystemParam& format, uint32_t) override {
        m_headset = format.routeType == RouteClass::HeadphonesWithMicrophone;
    }

private:
    std::array<FiltBiquad, 3> m_sections;
    std::atomic<bool> m_headset = false;
};
