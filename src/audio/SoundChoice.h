#pragma once

#include <string>

inline constexpr char kHighSoundQuality[] = "Main.HighSoundQuality";
inline constexpr char kUltraLowLatency[] = "Main.UltraLowLatency";
inline constexpr char kAudioDevice[] = "Main.AudioDevice";

/// What the player has set for the sound as a whole.
struct SoundChoice {
    std::string device;  // "" is the best there is
    bool highQuality = true;
    bool ultraLowLatency = false;

    bool operator==(const SoundChoice&) const = default;

    static SoundChoice inSettings();
    /// Announces what has changed.
    void putIntoSettings() const;
};

/// A choice counts once sound has run with it. One that silences the program, or takes it down, is
/// not there again at the next start.
class SoundTrial {
public:
    /// Before a choice is used.
    static void begin(const SoundChoice& choice);
    /// Whether a trial began, but no sound came.
    static bool hasFailed(const SoundChoice& choice);
    static void passed(const SoundChoice& choice);
    /// The program ends too early to tell.
    static void breakOff();
    static SoundChoice lastGood();
};
