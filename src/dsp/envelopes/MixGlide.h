#pragma once

#include <algorithm>

#include "dsp/envelopes/Glide.h"

/// Dry and wet: the gains of the sound that came in and of what an effect made of it.
struct MixGlide {
    Glide dry, wet;

    void set(float dryGain, float wetGain) noexcept {
        dry.set(dryGain);
        wet.set(wetGain);
    }
    /// For a knob in whose middle both are whole; at its ends one is alone.
    void set(float knob) noexcept {
        set(std::min(1.0f, 2.0f - 2.0f * knob), std::min(1.0f, 2.0f * knob));
    }
    void arrive() noexcept {
        dry.arrive();
        wet.arrive();
    }

    /// For effects that work by blocks: `sound` is theirs, `before` came in.
    void process(std::span<float> sound, const float* before) noexcept {
        wet.scale(sound);
        dry.addTo(sound, before);
    }

    // For effects that step.

    void plan() noexcept {
        dry.plan();
        wet.plan();
    }
    /// `sound` came in, and the effect's own is added to it.
    void add(std::span<float> sound, const float* effect, int at) const noexcept {
        scale(sound, dry, at);
        addScaled(sound, effect, wet, at);
    }
};
