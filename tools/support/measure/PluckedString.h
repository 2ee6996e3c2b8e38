#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

/// One note of an electric guitar, as the pickup at the bridge hears it: a short pulse from the
/// pick runs round the string and loses its highs first.
class PluckedString {
public:
    PluckedString(float openHz, int fret, float strength, bool muted, float sampleRate);

    /// Adds the note; after `seconds` a finger stops it.
    void addTo(std::span<float> out, float seconds);

private:
    /// The string's two directions of swing lie a little apart and beat slowly.
    struct Swing {
        std::vector<float> delay;
        std::size_t at = 0;
        float fraction = 0.0f;  // of an all-pass, which tunes between two samples
        float allpassIn = 0.0f, allpassOut = 0.0f;
        float loss = 0.0f;  // of a low-pass
        float gain = 0.0f;  // once round
        float last = 0.0f;

        void init(float hz, float seconds, float brightSeconds, float sampleRate);
        float next(float pulse) noexcept;
    };

    float pulse(int frame) noexcept;

    float m_openHz;
    float m_rate;
    float m_strength;
    float m_hz;
    std::array<Swing, 2> m_swings;
    uint32_t m_noise = 1;
};
