#pragma once

#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/delay/FixedDelays.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/frame/FxCommon.h"
#include "effects/reverb/rack/FdnLate.h"

/// A studio reverb for one channel: early echoes and a late part, each with an equaliser, and a
/// delay behind both. All values run from 0 to 1.
class FDNReverb : public FxCommon {
public:
    enum Param : int32_t {
        DryGain,
        EarlyGain,
        LateGain,
        EarlyEqualiser,  // low shelf: frequency, slope, gain; peak: frequency, gain, Q; high shelf
        LateEqualiser = EarlyEqualiser + 9,  // the same
        LowDecay = LateEqualiser + 9,
        HighDecay,
        Crossover,
        Mix,
        WetDelay,
        Presence,
        ParamCount,
    };
    using Values = std::array<float, ParamCount>;

    FDNReverb();

    /// All at once.
    void load(const Values& values) noexcept;
    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override;
    int32_t getParameterCount() override { return ParamCount; }
    /// Main thread: adopts the current rate.
    void onSampleRateChanged() override;
    void reset() override;

    /// The first channel; `in` and `out` may be the same memory.
    void processBlock(const float* const* in, float* const* out, int32_t frames) noexcept;

private:
    static constexpr int32_t kChunk = 64;

    /// Two shelves and a peak.
    struct Equaliser {
        FiltBiquad lowShelf, peak, highShelf;

        void design(std::span<const float> values) noexcept;
        void process(float* sound, int32_t frames) noexcept;
    };

    /// Whatever a preset holds, within 0 and 1.
    float knob(int32_t index) const noexcept;
    void apply(int32_t index) noexcept;
    void playChunk(const float* in, float* out, int32_t frames) noexcept;
    void hearCombs(const float* in, float* early, int32_t frames) noexcept;

    Values m_values;
    FixedDelays<6> m_combs;
    FdnLate m_late;
    Equaliser m_earlyEqualiser, m_lateEqualiser;
    FiltBiquad m_presence;
    DelayLine m_wetDelay;
    Crossfade<int32_t> m_wetFrames;  // its length
    Glide m_earlyGain, m_lateGain;
    MixGlide m_mix;
};
