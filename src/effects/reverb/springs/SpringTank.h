#pragma once

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/reverb/springs/AllPassRow.h"
#include "effects/reverb/springs/ReducedRate.h"
#include "effects/reverb/springs/TankKick.h"
#include "effects/reverb/tanks/EarlyReflections.h"
#include "effects/reverb/tanks/RevmodelDnSample.h"

/// A spring that drips, and the room of its tank behind it, at the rate of ReducedRate. It gives
/// the wet sound only.
class SpringTank {
public:
    struct Build {
        float roomSend;    // how much of the spring the room hears
        float roomLowsDb;  // a peak at 100 Hz on the room
    };

    explicit SpringTank(const Build& build);

    /// Main thread; the equaliser must be set again.
    void onSampleRateChanged();
    void clear() noexcept;

    /// Samples from one end of the spring to the other and back; more than a block holds.
    void setLength(float samples) noexcept { m_length.set(samples); }
    void setFeedback(float gain) noexcept { m_feedback.set(gain); }
    /// `size` runs from 0 to 1.
    void setRoom(float size, float dampingHz) noexcept;
    void setLevels(float spring, float room) noexcept;
    void setEqualiser(float lowsDb, float highsDb) noexcept;
    void kick() noexcept;

    void process(std::span<float> sound) noexcept;

private:
    using Block = std::array<float, ReducedRate::kMostReduced>;

    void readSpring(std::span<float> out) noexcept;
    void ring(std::span<float> sound) noexcept;
    void compress(std::span<float> sound) noexcept;
    void reverberate(std::span<float> sound) noexcept;

    Build m_build;
    FilterChain<2> m_input, m_body, m_equaliser;
    DelayLine m_line;
    AllPassRow m_dispersion;
    FiltOnePole m_feedbackHighPass;
    FilterChain<1> m_feedbackCut;
    Convolver m_bodyFir;
    FiltOnePole m_below4k, m_below2k;
    PeakRider m_compressor;
    TankKick m_kick;
    EarlyReflections m_reflections;
    RevmodelDnSample m_room;
    FilterChain<1> m_reflectionShelf, m_roomShelf;
    FilterChain<4> m_roomFilters;
    FiltOnePole m_dcBlock;
    Glide m_length, m_feedback, m_springLevel, m_roomLevel;
};
