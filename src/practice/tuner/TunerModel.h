#pragma once

#include "engine/graph/AudioProcessor.h"
#include "practice/tuner/StringWatch.h"
#include "practice/tuner/Tuner.h"

/// The tuner in the tree of processors: silent, and deaf unless it is switched on.
class TunerModel : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "TunerModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    // Main thread.

    /// What a player is shown: only what was found while a string sounded, since listenAnew.
    TunerReading stringReading() noexcept;
    void listenAnew() noexcept { ++m_round; }

    // Sliders, from 0 to 1, and where they stand at first.
    static constexpr float kDetectionThreshold = 0.024f;
    static constexpr float kNoHarmonicThreshold = 0.1f;
    static constexpr float kResetNoHarmonicThreshold = 0.2f;
    /// How faint a partial may be.
    void SetDetectionThreshold(float value);
    /// Below which level the sound isn't amplified any further.
    void SetNoHarmonicThreshold(float value);
    /// Below which level a string counts as silent. The detector itself doesn't read it.
    void SetResetNoHarmonicThreshold(float value) { m_silence = kLoudestSilence * value; }

    Tuner tuner;

private:
    static constexpr float kLoudestSilence = 0.0025f;  // RMS, -52 dB

    struct News {
        TunerReading reading;
        unsigned round = 0;
    };
    void listen(std::span<const float> samples) noexcept;

    int32_t m_rateHz = 0;
    PitchSpectrum::Thresholds m_thresholds;
    std::atomic<float> m_silence = kLoudestSilence * kResetNoHarmonicThreshold;
    std::atomic<unsigned> m_round = 0;
    LatestValue<News> m_news;

    // The audio thread's.
    unsigned m_heardRound = 0;
    StringWatch m_string;
};
