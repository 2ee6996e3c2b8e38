#pragma once

#include <array>
#include <filesystem>

#include "core/AutoBuffer.h"

/// The clicks of a metronome. Main thread, while none of them plays.
class CBeatSoundPreset {
public:
    enum Sound { Accent, Beat, LastBeat };

    /// Read when the rate is known. A file that can't be read is a silent click.
    void setSound(Sound sound, std::filesystem::path file);
    void setSampleRate(int rateHz);

    /// Without a sound of its own, an accent and a last beat sound like any beat. Null for silence.
    const AutoBuffer* getSoundBuffer(Sound sound) const noexcept;

private:
    struct CBeatSound {
        std::filesystem::path file;
        AutoBuffer buffer;

        void load(int rateHz);
    };

    std::array<CBeatSound, 3> m_sounds;
    int m_rateHz = 0;
};
