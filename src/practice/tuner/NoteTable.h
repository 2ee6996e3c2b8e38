#pragma once

#include <array>
#include <cstdint>

/// How an octave is divided. Settings store these numbers.
enum class Temperament : int32_t { Equal, Pythagorean, Meantone, Just };

inline constexpr std::array<const char*, 12> kNoteNames = {"C",  "C#", "D",  "D#", "E",  "F",
                                                           "F#", "G",  "G#", "A",  "A#", "B"};

/// The notes that a tuner knows, from C0 to B6.
class NoteTable {
public:
    static constexpr int kNotes = 84;

    struct Reading {
        int name;  // into kNoteNames
        int octave;
        float cents;  // from the note
    };

    explicit NoteTable(float a4Hz = 440.0f, Temperament temperament = Temperament::Equal,
                       int transposition = 0);

    /// The note next to a frequency, as an instrument in another key calls it: with a transposition
    /// of -2, a sounding C is a D.
    Reading noteAt(float hz) const noexcept;
    float frequency(int note) const { return m_hz[static_cast<std::size_t>(note)]; }

private:
    std::array<float, kNotes> m_hz;
    int m_transposition;
};
