#pragma once

#include "engine/graph/AudioProcessor.h"
#include "practice/Tuner.h"

/// The tuner in the tree of processors: silent, and deaf unless it is switched on.
class TunerModel : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "TunerModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    /// What was heard last. Main thread.
    const TunerReading& reading() noexcept { return m_news.get(); }

    Tuner tuner;

private:
    int32_t m_rateHz = 0;
    LatestValue<TunerReading> m_news;
};
