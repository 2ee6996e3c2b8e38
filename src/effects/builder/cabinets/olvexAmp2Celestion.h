#pragma once

#include "effects/builder/cabinets/MicCabinet.h"
#include "effects/builder/cabinets/olvexAmp2CabCelestion.h"

/// A speaker by name in one of three cabinets, open or closed, captured with real microphones.
class olvexAmp2Celestion final : public MicCabinet {
public:
    olvexAmp2Celestion();
    /// There is always a speaker: the place of none stands for the usual one.
    void setParameter(int32_t index, float value) override;
    std::wstring getParameterText(int32_t index) override;

private:
    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void playSpeakers(std::span<float> first, std::span<float> second) noexcept override;

    /// What the two responses are chosen by.
    struct Choice {
        int speaker = 10;
        bool closedBack = false;
        std::array<int, 2> capture = {0, 0};  // the microphone, one for each path
        olvexAmp2CabCelestion::Capture heardBy(std::size_t path) const noexcept {
            return {speaker, closedBack, capture[path]};
        }
    };
    Choice chosenWith(int param, float value) const noexcept;

    Choice m_choice;
    std::array<olvexAmp2CabCelestion, 2> m_speakers;
    bool m_playsSecond = false;
};
