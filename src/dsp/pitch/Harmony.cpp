#include "dsp/pitch/Harmony.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace {

/// Semitones above the root, of the major and of the natural minor scale.
constexpr std::array<int, 7> kDegrees[] = {{0, 2, 4, 5, 7, 9, 11}, {0, 2, 3, 5, 7, 8, 10}};

int withOctaves(int semitones, int octaves) noexcept {
    return std::clamp(semitones + 12 * std::clamp(octaves, -2, 2), -24, 24);
}

}  // namespace

std::optional<int> Harmony::shiftFor(int pitchClass) const noexcept {
    const int size = std::abs(interval);
    const int direction = interval < 0 ? -1 : 1;
    if (size < 2 || size > 8) return withOctaves(0, octave);
    if (size == 8) return withOctaves(12 * direction, octave);

    const auto& degrees = kDegrees[scale];
    const auto played = std::ranges::find(degrees, (pitchClass - root + 12) % 12);
    if (played == degrees.end()) return std::nullopt;
    // Counted from the root an octave below, so that no degree is negative.
    const int degree = static_cast<int>(played - degrees.begin()) + 7 + direction * (size - 1);
    return withOctaves(degrees[degree % 7] + 12 * (degree / 7 - 1) - *played, octave);
}

int Harmony::initialShift() const noexcept {
    // A second below is a whole tone on most degrees, though not on the root of a major key.
    return interval == -2 ? withOctaves(-2, octave) : shiftFor(root).value_or(0);
}
