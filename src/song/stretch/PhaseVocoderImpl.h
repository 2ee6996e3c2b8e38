#pragma once

#include "song/stretch/HopResampler.h"
#include "song/stretch/PeakLockedFrames.h"
#include "song/stretch/PhaseVocoder.h"

/// The engine for all other rates, and a light one: a phase vocoder stretches the sound by pitch
/// over speed, and a resampler shortens it again by the pitch. The pitch snaps down to a semitone,
/// and speeds within 2 % of 1 count as 1.
class PhaseVocoderImpl : public PhaseVocoder {
public:
    using PhaseVocoder::PhaseVocoder;

private:
    static constexpr int kSize = PeakLockedFrames::kSize;
    static constexpr int kHop = PeakLockedFrames::kHop;

    struct Channel {
        std::array<float, kSize> input;
        PeakLockedFrames frames;
        std::array<float, kHop> stretched;
        HopResampler resampler;
        std::span<const float> output;  // what is left of the last hop
    };

    void start() override;
    double stretch(float** channels, int frames) override;
    void makeHop();
    void takeFrame(int newFrames);
    int analysisHop() const;

    std::array<Channel, kChannels> m_channels;
    int m_lastHop = 0;  // of the analysis
    double m_inputPerFrame = 1.0;
    bool m_isFirstHop = true;
};
