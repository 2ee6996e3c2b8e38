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
    void feed(int retrieved);

    std::unique_ptr<RubberBand::RubberBandStretcher> m_stretcher;
    std::array<std::array<float, kFeedFrames>, kChannels> m_input;
    // Frames since the start:
    int64_t m_fed = 0;
    int64_t m_output = 0;
    double m_heard = 0.0;  // of the input, which the output stands for
    double m_drift = 0.0;  // what the stretcher is ahead of that; changes of pitch add up to some
    std::deque<Pace> m_paces;
};
