#pragma once

#include <array>
#include <memory>

#include "song/stretch/PhaseVocoder.h"

namespace RubberBand {
class RubberBandStretcher;
}

/// The engine for 44,100 and 48,000 Hz: Rubber Band's R3. Its R2 would put a low E a semitone out
/// of tune.
class DiracVocoder : public PhaseVocoder {
public:
    explicit DiracVocoder(IAudioReadableStream& inner);
    ~DiracVocoder() override;

private:
    static constexpr int kFeedFrames = 1024;

    /// From this frame of the output on, that speed is heard.
    struct Pace {
        int64_t output;
        float speed;
    };

    void start() override;
    double stretch(float** channels, int frames) override;
    void followKnobs();
    void retrieve(float* const* channels, int frames);

    std::unique_ptr<RubberBand::RubberBandStretcher> m_stretcher;
    std::array<std::array<float, kFeedFrames>, kChannels> m_input;
    int64_t m_output = 0;  // frames since the start
    std::deque<Pace> m_paces;
};
