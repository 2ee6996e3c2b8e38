#pragma once

#include <algorithm>

#include "dsp/envelopes/Glide.h"

// The two sounds on a knob in whose middle both are whole; at its ends one is alone.
constexpr float dryAt(float knob) noexcept { return std::min(1.0f, 2.0f - 2.0f * knob); }
constexpr float wetAt(float knob) noexcept { return std::min(1.0f, 2.0f * knob); }

/// Dry and wet: the gains of the sound that came in and of what an effect made of it.
struct MixGlide {
    Glide dry, wet;

    void set(float dryGain, float wetGain) noexcept {
        dry.set(dryGain);
        wet.set(wetGain);
    }
    void set(float knob) noexcept { set(dryAt(knob), wetAt(knob)); }
    /// Wet by its share, dry by the rest.
    void setShare(float share, float gain = 1.0f) noexcept {
        set((1.0f - share) * gain, share * gain);
    }
    void arrive() noexcept {
        dry.arrive();
        wet.arrive();
    }
    /// The sound stays as it came in: the effect's own needn't be computed.
    bool isDry() noexcept { return dry.restsAt(1.0f) && wet.isSilent(); }
    /// Goes on from the sound as it came in.
    void startDry() noexcept {
        dry.startFrom(1.0f);
        wet.startFrom(0.0f);
    }

    // For effects that work by blocks.

    /// `sound` is the effect's own, `before` came in.
    void process(std::span<float> sound, const float* before) noexcept {
        wet.scale(sound);
        dry.addTo(sound, before);
    }
    /// `sound` came in, and the effect's own is added to it.
    void add(std::span<float> sound, const float* effect) noexcept {
        dry.scale(sound);
        wet.addTo(sound, effect);
    }

    // For effects that step.

    void plan() noexcept {
        dry.plan();
        wet.plan();
    }
    void add(std::span<float> sound, const float* effect, int at) const noexcept {
        scale(sound, dry, at);
        addScaled(sound, effect, wet, at);
    }
};
