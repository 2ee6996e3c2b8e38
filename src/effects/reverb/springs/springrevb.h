#pragma once

#include "dsp/fades/StepSound.h"
#include "effects/frame/SteppedFx.h"
#include "effects/reverb/springs/SpringLine.h"
#include "effects/reverb/tanks/revmodel.h"

/// A spring and a reverberator side by side, added to the player's own sound. It has no key: an
/// effect holds it, gives it a voice, and calls `plan` and `play` from its own.
class springrevb final : public SteppedFx {
public:
    // clang-format off
    enum Param {
        SpringLevel, ReverbLevel, Feedback, Delay, Model, WetMix,
        ShelfALow, ShelfAHigh, ShelfAHz, ShelfBLow, ShelfBHigh, ShelfBHz,
        ReverbShelfLow, ReverbShelfHigh, ReverbShelfHz,
        Tone, RoomSize, Damping, Width, ReverbWet, ReverbDry, Count,
    };
    // clang-format on
    using Voice = std::array<float, Count>;

    springrevb();
    void setAll(const Voice& voice);
    /// Main thread: the reverberator takes the delays of the right channel. Clears it.
    void swapReverbChannels() { m_reverb.setSwapStereo(true); }
    void onSampleRateChanged() override;
    void clear() noexcept;

    void plan() noexcept override;
    /// Hears the middle of both channels, and adds the same to each.
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;

private:
    void apply(int param, float value) override;
    void designShelf(FiltBiquad& shelf, Param first) noexcept;
    void designTone() noexcept;
    void springAtHalfRate(std::span<float> sound, int at) noexcept;

    SpringLine m_spring;
    revmodel m_reverb;
    FiltBiquad m_shelfA, m_shelfB, m_reverbShelf, m_tone;
    Glide m_springLevel, m_reverbLevel, m_wetMix;
    float m_held = 0.0f;  // the last sample of the spring at half the rate
};
