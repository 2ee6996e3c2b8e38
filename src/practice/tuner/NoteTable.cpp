/*
 * Computes the frequency of each note in a chosen temperament, and finds the note nearest to a
 * frequency. The constructor takes ratios counted from C, relates them to A and spreads them over
 * the octaves; noteAt() then searches that ascending table. Transposition changes the names it
 * returns, not the frequencies.
 */
#include "practice/tuner/NoteTable.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kA = 9;

using Ratios = std::array<double, 12>;

Ratios equalRatios() {
    Ratios ratios;
    for (std::size_t i = 0; i < ratios.size(); ++i) {
        ratios[i] = std::exp2(static_cast<double>(i) / 12.0);
    }
    return ratios;
}

/// Fifths of the fourth root of 5, so that four of them make a pure third.
Ratios meantoneRatios() {
    const double fifth = std::pow(5.0, 0.25);
    Ratios ratios;
    for (int fifths = -5; fifths <= 6; ++fifths) {  // from D flat to F sharp
        const double ratio = std::pow(fifth, fifths);
        // The second modulo makes negative remainders positive: 5 fifths down give -35, then -11,
        // then note 1. Four fifths up have the ratio 5, which the next line brings into the octave
        // as 5/4, for note 4.
        const int note = ((fifths * 7) % 12 + 12) % 12;
        ratios[static_cast<std::size_t>(note)] = ratio / std::exp2(std::floor(std::log2(ratio)));
    }
    return ratios;
}

/// Of the notes from C to B, to C.
Ratios ratiosOf(Temperament temperament) {
    // clang-format off
    switch (temperament) {
        case Temperament::Pythagorean:
            return {1.0, 256.0/243, 9.0/8, 32.0/27, 81.0/64, 4.0/3,
                    729.0/512, 3.0/2, 128.0/81, 27.0/16, 16.0/9, 243.0/128};
        case Temperament::Meantone:
            return meantoneRatios();
        case Temperament::Just:
            return {1.0, 16.0/15, 9.0/8, 6.0/5, 5.0/4, 4.0/3,
                    45.0/32, 3.0/2, 8.0/5, 5.0/3, 9.0/5, 15.0/8};
        // Also catches a stored number that names no temperament.
        default:
            return equalRatios();
    }
    // clang-format on
}

}  // namespace

NoteTable::NoteTable(float a4Hz, Temperament temperament, int transposition)
    : m_transposition(transposition) {
    const Ratios ratios = ratiosOf(temperament);
    for (int i = 0; i < kNotes; ++i) {
        const double toA = ratios[static_cast<std::size_t>(i % 12)] / ratios[kA];
        // Note 57 is A4: its ratio to A is 1 and its octave shift 57 / 12 - 4 = 0, so it gets
        // exactly a4Hz in every temperament.
        m_hz[static_cast<std::size_t>(i)] = static_cast<float>(a4Hz * std::ldexp(toA, i / 12 - 4));
    }
}

NoteTable::Reading NoteTable::noteAt(float hz) const noexcept {
    // Leaving out both ends keeps `note` and `note + 1` inside the table, even for a frequency
    // beyond it.
    const auto above = std::upper_bound(m_hz.begin() + 1, m_hz.end() - 1, hz);
    int note = static_cast<int>(above - m_hz.begin()) - 1;
    float cents = 1200.0f * std::log2(hz / frequency(note));
    const float fromAbove = 1200.0f * std::log2(hz / frequency(note + 1));
    // In equal temperament at 440 Hz, 430 Hz is 60 cents above G# but 40 below A, so it reads as A
    // with -40.
    if (-fromAbove < cents) {
        ++note;
        cents = fromAbove;
    }
    // C4 is note 48; with a transposition of -2 it becomes 62, which is D in octave 4.
    const int written = note - m_transposition + 12;  // from the octave below the first
    return {written % 12, written / 12 - 1, cents};
}
