#pragma once

#include "measure/FxPlayer.h"

/// What turning a control does to a steady tone. The loudness is that of the sound between the
/// harmonics, in dB above what the ear can make out.
struct Crackle {
    float db = 0.0f;        // when turned as a finger does, in steps of a hundredth
    float evenDb = 0.0f;    // if so: when turned without any steps, as the effect's own motion
    float position = 0.0f;  // of the control, from 0 to 1, where it is loudest

    /// The steps can be heard.
    bool isAudible() const noexcept { return db > 0.0f && db > evenDb + 6.0f; }
};

/// Turns one control from end to end while a sine of 441 Hz plays.
Crackle crackleOf(std::string_view key, int control);

/// Whether the control has no stops of its own.
bool isContinuous(const ParamRow& row) noexcept;
