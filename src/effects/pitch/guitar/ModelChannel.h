#pragma once

#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/fir/LiveFir.h"
#include "effects/pitch/guitar/guitarModels.h"

/// One channel on its way to another guitar: the FIR of the spectral ratio, the player's five bands
/// and the model's, then mix and level.
struct ModelChannel {
    static constexpr std::size_t kMostFrames = 256;

    static std::array<FilterRow, 5> bandsOf(const GuitarTone& db) noexcept {
        return {{{biquad::peaking, db[0], 1760.0f, 0.7f},
                 {biquad::highShelf, db[1], 4000.0f, 8.0f},
                 {biquad::peaking, db[2], 880.0f, 0.7f},
                 {biquad::peaking, db[3], 440.0f, 0.7f},
                 {biquad::lowShelf, db[4], 220.0f, 4.0f}}};
    }

    void process(std::span<float> sound) noexcept {
        std::array<float, kMostFrames> dry;
        std::ranges::copy(sound, dry.begin());
        fir.process(sound);
        userBands.process(sound);
        modelBands.process(sound);
        mix.process(sound, dry.data());
    }

    LiveFir fir;
    FilterChain<5> userBands, modelBands;
    MixGlide mix;
};
