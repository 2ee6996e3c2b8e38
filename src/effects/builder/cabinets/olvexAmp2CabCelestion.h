#pragma once

#include <span>

#include "dsp/fir/LiveFir.h"

/// A speaker by name in one of three cabinets, as one microphone captured it. It is exchanged while
/// it plays.
class olvexAmp2CabCelestion {
public:
    struct Capture {
        int speaker = 10;
        bool closedBack = false;
        int microphone = 0;  // of speakerResponse; 3 is the first one again
    };
    static constexpr int kSpeakers = 46;  // with 0, which is none
    static const wchar_t* nameOf(int speaker) noexcept;

    /// Main thread, without the effect's lock: may take long.
    void prepare(const Capture& capture);
    /// Under the effect's lock, with the same capture.
    void loadSpeaker(const Capture& capture) noexcept;
    const wchar_t* getName() const noexcept { return nameOf(m_speaker); }
    /// Forgets what was played.
    void clear() noexcept { m_response.clear(); }
    void process(std::span<float> block) noexcept { m_response.process(block); }

private:
    int m_speaker = 0;
    LiveFir m_response;
};
