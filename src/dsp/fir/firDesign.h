#pragma once

#include <span>

/// Designs FIRs of linear phase from a few points of their magnitude response.
struct FirFromMagnitude {
    /// Frequencies ascend from 0 to 1, which is half the rate; the first and the last point always
    /// stand there. Two equal frequencies mark a step.
    void design(std::span<const float> frequencies, std::span<const float> magnitudes,
                std::span<float> taps) const;
};

/// Converts an FIR to minimum phase: the one of the same magnitude response that answers soonest. A
/// larger padding factor makes it more exact. The values at 0 Hz and half the rate keep their
/// signs. Without `normalise` the taps come out too large by half the transform's size: the next
/// power of two from taps.size() * padFactor on. `groupDelay` receives the delay at 0 Hz in
/// samples.
void MinimumPhase(std::span<double> taps, int padFactor = 2, bool normalise = true,
                  double* groupDelay = nullptr);

/// Makes a response minimum phase when most of it comes late, as that of a linear-phase FIR does.
/// True when it did.
bool lateEnergyToMinimumPhase(std::span<float> taps);
