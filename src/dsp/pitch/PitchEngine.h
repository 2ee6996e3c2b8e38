#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

#include "dsp/fft/FftHelper.h"
#include "dsp/pitch/Harmony.h"
#include "dsp/pitch/PeriodFinder.h"

/// Shifts the pitch of one channel and keeps its time: a phase vocoder stretches the sound, and
/// linear interpolation plays it at another pace. Works at any rate, made for those around
/// 44.1 kHz. The sound comes about 25 ms late, and later the further it is shifted; a shifted note
/// has a quarter of its amplitude. How the sound is cut into blocks makes no difference.
class PitchEngine {
public:
    enum Form {
        Upward,    // by up to two octaves
        OctaveUp,  // by up to one octave, at half the cost
        Spectral,  // stays where it is, but rises and fades at a pace of its own
        Downward,  // by up to two octaves, at a quarter of the cost
        Harmonic,  // two octaves either way, by a fixed shift or following the notes in a key
    };
    /// Where the harmony learns which note is played.
    enum DetectionMode { OwnInput, ExternalFrequency };

    /// Whether a partial keeps its shape, and so its level. A fuzz hears no difference: its octave
    /// is as it was in old presets.
    enum Phases { Locked, Free };

    /// Main thread.
    explicit PitchEngine(Form form, Phases phases = Locked);
    /// Silence, and the shift is where it is meant to be.
    void reset() noexcept;

    /// In semitones, within the form's range; it glides there. Ends a harmony.
    void setPitchShift(float semitones) noexcept;

    // Spectral only: how far a frequency follows its level upwards with each hop of 64 samples,
    // and how far it fades.
    void setMagnitudeAttack(float share) noexcept { m_attack = share; }
    void setMagnitudeRelease(float share) noexcept { m_release = share; }

    // Harmonic only. Notes outside the key keep the shift of the note before.
    void setHarmony(const Harmony& harmony, float sensitivity = 0.0f) noexcept;
    void setDetectionMode(DetectionMode mode) noexcept { m_detection = mode; }
    void setExternalFrequency(float hz) noexcept { m_externalHz = hz; }
    /// Of the last clear note; 0 before the first.
    float getDetectedFrequency() const noexcept { return m_detectedHz; }

    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;

private:
    static constexpr int32_t kFrame = 1024;
    static constexpr int32_t kBins = kFrame / 2;
    static constexpr int32_t kLongestHop = 256;
    static constexpr int32_t kPart = 64;         // the most that is taken in at a time
    static constexpr std::size_t kReady = 1024;  // room for what is ready

    using Frame = std::array<float, kFrame>;
    using Bins = std::array<float, kBins>;
    static constexpr std::size_t kEdge = 2;  // silent bins on either side
    using EdgedBins = std::array<float, kEdge + kBins + kEdge>;

    struct Traits {
        bool isFastFirst;       // played at its new pace before it is stretched, not after
        int32_t hop;            // from one analysis frame to the next
        int32_t bins;           // that are shifted; those above stay as they are
        float lowest, highest;  // semitones
        int32_t reserve;        // samples that wait, so that every block finds enough
        int32_t skipped;        // the faint start of each frame, left out to answer sooner
        float gain;             // of locked phases
    };
    static const Traits kTraits[];

    void glide() noexcept;
    /// Where in the stretched sound this hop ends.
    double reach() const noexcept { return m_remainder + m_ratio * m_traits.hop; }
    int32_t samplesNeeded() const noexcept;
    void hop() noexcept;
    void listen(int32_t stride) noexcept;
    void resynthesise() noexcept;
    void fadeOver() noexcept;
    void emit(int32_t stride) noexcept;
    void detectNote() noexcept;
    void updateHarmonyShift() noexcept;

    Form m_form;
    const Traits& m_traits;
    bool m_isLocked;
    FftHelper m_fft;
    float m_target = 0.0f;  // semitones
    float m_shift = 0.0f;
    double m_ratio = 1.0;
    /// Frames lie whole samples apart. The fraction is carried on, or the shift were out of tune.
    double m_remainder = 0.0;
    int32_t m_stride = 0;  // from the last frame of the stretched sound to the next
    float m_attack = 1.0f;
    float m_release = 0.1f;

    std::optional<Harmony> m_harmony;
    std::unique_ptr<PeriodFinder> m_finder;
    DetectionMode m_detection = OwnInput;
    float m_threshold = 0.5f;  // of the highest bin
    float m_externalHz = 0.0f;
    float m_detectedHz = 0.0f;
    uint32_t m_hops = 0;

    std::array<float, kLongestHop + kPart + 2> m_waiting;
    int32_t m_waitingCount = 0;
    Frame m_heard;
    Frame m_made;  // the blend of all frames so far
    Frame m_rise;  // the crossfade from one frame to the next
    int32_t m_riseLength = 0;
    Bins m_smoothed, m_before;
    EdgedBins m_magnitudes, m_pace, m_free, m_rotations;
    std::array<float, kReady> m_ready;
    std::size_t m_written = 0, m_read = 0;
};
