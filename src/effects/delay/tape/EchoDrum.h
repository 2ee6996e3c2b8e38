#pragma once

#include <array>

#include "effects/delay/lines/Jitter.h"
#include "effects/delay/tape/TapeHead.h"

/// One channel of a magnetic drum: a tube, and four heads at the quarters of one turn. The knobs
/// run from 0 to 1.
class EchoDrum {
public:
    /// Each channel has a seed of its own, and so its own wow.
    explicit EchoDrum(unsigned seed);

    /// Main thread. Clears; everything must be set again.
    void onSampleRateChanged();
    void clear() noexcept;
    void fadeOut() noexcept;
    void leap() noexcept;

    void setDrive(float knob) noexcept;
    void setRepeat(float knob) noexcept;
    void setTone(float knob) noexcept;
    void setLevel(float knob) noexcept { m_level.set(0.4f * knob); }
    void setWow(float knob) noexcept;
    void setTurn(double seconds) noexcept;
    /// The first head is the lowest bit.
    void setHeads(unsigned heard) noexcept;

    /// Before each step of kStepFrames.
    void plan() noexcept;
    /// Adds the echoes.
    void process(std::span<float> sound, int at) noexcept;

private:
    static constexpr std::size_t kHeads = 4;

    TubeStage m_tube{0, 0.5f, 1.0f};
    FiltBiquad m_presence;
    FilterChain<2> m_tone;
    std::array<TapeHead, kHeads> m_heads;
    std::array<Glide, kHeads> m_heard;
    Jitter m_wow;
    Glide m_drive, m_level;
};
