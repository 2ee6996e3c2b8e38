#pragma once

#include <optional>

/// A second voice that stays in a key: a diatonic interval above or below the note played.
struct Harmony {
    enum Scale { Major, Minor };

    int root = 0;  // a pitch class: 0 is C
    Scale scale = Major;
    int interval = 0;  // 2 a second up to 8 an octave, negative below; any other: unison
    int octave = 0;    // added to the interval, from -2 to 2

    /// Semitones from a note of this pitch class to its harmony. None outside the scale.
    std::optional<int> shiftFor(int pitchClass) const noexcept;
    /// Semitones until a note of the scale has been heard.
    int initialShift() const noexcept;

    bool operator==(const Harmony&) const = default;
};
