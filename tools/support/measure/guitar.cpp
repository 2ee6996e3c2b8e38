/*
 * Renders a guitar from tables of notes. Each string is added to one shared buffer, so notes
 * overlap; then the whole goes through the pickup's filter and is scaled to its peak, in this
 * order, as the filter changes the level. playedGuitar() scales that result again, to a loudness,
 * and waysToPlay() cuts it at times that have to fit the table of strokes. sixStringsAt() sends a
 * pattern of its own down the same path.
 */
#include "measure/guitar.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <span>

#include "measure/PluckedString.h"
#include "measure/loudness.h"

namespace {

constexpr float kSeconds = 24.0f;
constexpr float kPeak = 0.316f;  // -10 dBFS

// `at` is the start of the first string that sounds. `lasts` counts from each string's own start,
// so the strings of a chord stop one after the other, as they began.
struct Stroke {
    float at;           // s
    float lasts;        // s
    const char* frets;  // from the low E up; x is a string left alone, a to h are frets 10 to 17
    float strength;
    bool muted = false;  // by the palm
};

// clang-format off
constexpr Stroke kPiece[] = {
    // Open strings, then up the neck.
    {0.2f, 1.3f, "0xxxxx", 0.9f}, {1.5f, 0.6f, "x0xxxx", 0.6f}, {2.1f, 0.6f, "xx0xxx", 0.7f},
    {2.7f, 0.6f, "xxx0xx", 0.8f}, {3.3f, 0.6f, "xxxx0x", 0.7f}, {3.9f, 0.7f, "xxxxx0", 0.6f},
    {4.6f, 0.2f, "xx7xxx", 0.8f}, {4.8f, 0.2f, "xxx5xx", 0.7f}, {5.0f, 0.2f, "xxx7xx", 0.9f},
    {5.2f, 0.2f, "xxxx5x", 0.7f}, {5.4f, 0.2f, "xxxx8x", 0.9f}, {5.6f, 0.2f, "xxxxx5", 0.8f},
    {5.8f, 0.2f, "xxxxx8", 0.9f}, {6.0f, 0.4f, "xxxxxc", 0.8f}, {6.4f, 1.6f, "xxxxxh", 1.0f},
    // Open chords, loud and soft.
    {8.2f, 1.6f, "022100", 1.0f}, {9.8f, 1.2f, "x02210", 0.7f}, {11.0f, 1.2f, "x32010", 0.4f},
    {12.2f, 1.6f, "320003", 0.9f},
    // Palm mutes between power chords.
    {14.0f, 0.2f, "0xxxxx", 0.9f, true}, {14.2f, 0.2f, "0xxxxx", 0.7f, true},
    {14.4f, 0.2f, "0xxxxx", 0.8f, true}, {14.6f, 0.4f, "x355xx", 1.0f},
    {15.0f, 0.2f, "0xxxxx", 0.9f, true}, {15.2f, 0.2f, "0xxxxx", 0.7f, true},
    {15.4f, 0.2f, "0xxxxx", 0.8f, true}, {15.6f, 0.4f, "x577xx", 1.0f},
    {16.0f, 0.1f, "0xxxxx", 0.9f, true}, {16.1f, 0.1f, "0xxxxx", 0.7f, true},
    {16.2f, 0.1f, "0xxxxx", 0.8f, true}, {16.3f, 0.1f, "0xxxxx", 0.7f, true},
    {16.4f, 0.2f, "022xxx", 0.9f, true}, {16.6f, 0.2f, "022xxx", 0.9f, true},
    {16.8f, 2.7f, "022xxx", 1.0f},
    // A soft arpeggio; after it, silence.
    {19.8f, 2.0f, "x3xxxx", 0.5f}, {20.0f, 1.8f, "xx2xxx", 0.4f}, {20.2f, 1.6f, "xxx0xx", 0.4f},
    {20.4f, 1.4f, "xxxx1x", 0.5f}, {20.6f, 1.2f, "xxxxx0", 0.4f},
};
// In the order of the marks in Stroke::frets, as play() uses one index for both.
constexpr float kOpenHz[] = {82.41f, 110.0f, 146.83f, 196.0f, 246.94f, 329.63f};
// clang-format on

/// The fret, or -1 for a string left alone.
int fretOf(char mark) {
    // Digits come before letters in the character set, so one comparison tells them apart: 7 is
    // fret 7, and c is 12 - the distance from a, plus 10.
    if (mark == 'x') return -1;
    return mark <= '9' ? mark - '0' : mark - 'a' + 10;
}

void play(const Stroke& stroke, std::span<float> out, float rate) {
    float at = stroke.at;
    for (int string = 0; string < 6; ++string) {
        const int fret = fretOf(stroke.frets[string]);
        if (fret < 0) continue;
        // Must lie within the buffer, since the note gets all that is left from here on. A stroke
        // added to the piece has to start before kSeconds.
        const auto start = static_cast<std::size_t>(at * rate);
        PluckedString plucked(kOpenHz[string], fret, stroke.strength, stroke.muted, rate);
        plucked.addTo(out.subspan(start), stroke.lasts);
        // Only strings that sound move the time on: the five of "x32010" start 0, 7, 14, 21 and 28
        // ms after the stroke.
        at += 0.007f;  // the pick crosses one string after the other
    }
}

/// The coil and its cable: a low-pass with a peak of 4 dB at 2.8 kHz.
void throughPickup(std::span<float> sound, float rate) {
    // The tangent makes up for the way the digital filter squeezes frequencies, so the corner
    // stays at 2.8 kHz at any rate.
    const float g = std::tan(std::numbers::pi_v<float> * 2800.0f / rate);
    // One over the resonance: at the corner this low-pass has a gain of 1.6, which is the 4 dB.
    const float damping = 1.0f / 1.6f;
    float state1 = 0.0f, state2 = 0.0f;
    for (float& sample : sound) {
        // Solves the filter's feedback loop for this sample at once, from the states the last one
        // left. So both states may change only after high, band and low are known.
        const float high = (sample - (g + damping) * state1 - state2) / (1.0f + g * (g + damping));
        const float band = g * high + state1;
        const float low = g * band + state2;
        state1 = g * high + band;
        state2 = g * band + low;
        sample = low;
    }
}

void scaleToLoudness(std::vector<float>& sound, float rate, double lufs) {
    // Measured as if both speakers played it, which reads 3 dB more than one channel alone. The
    // sound must not be silent, as no gain lifts minus infinity to a level.
    const double now = loudness(std::vector(2, sound), rate);
    // Divided by 20 because the gain is for amplitudes: from -30 to -24 LUFS it is 10^0.3, about
    // 2.
    const auto gain = static_cast<float>(std::pow(10.0, (lufs - now) / 20.0));
    for (float& sample : sound) sample *= gain;
}

void scaleToPeak(std::span<float> sound) {
    float peak = 0.0f;
    for (const float sample : sound) peak = std::max(peak, std::abs(sample));
    // Needs at least one sample other than zero.
    for (float& sample : sound) sample *= kPeak / peak;
}

}  // namespace

std::vector<float> testGuitar(float sampleRate) {
    std::vector<float> sound(static_cast<std::size_t>(kSeconds * sampleRate));
    for (const Stroke& stroke : kPiece) play(stroke, sound, sampleRate);
    throughPickup(sound, sampleRate);
    scaleToPeak(sound);
    return sound;
}

std::vector<float> playedGuitar(float sampleRate, double lufs) {
    std::vector<float> sound = testGuitar(sampleRate);
    scaleToLoudness(sound, sampleRate, lufs);
    return sound;
}

std::vector<std::vector<float>> waysToPlay(float sampleRate) {
    // Each cut lies 50 ms before the first stroke of its part: 4.55 s for the one at 4.6 s, 8.15 s
    // for the one at 8.2 s. Change them along with kPiece. The open strings before the first cut
    // are heard only in the whole.
    constexpr float kFrom[] = {4.55f, 8.15f, 13.95f, 19.75f, kSeconds};  // s
    const std::vector<float> whole = playedGuitar(sampleRate);
    const auto at = [&](float seconds) {
        return whole.begin() + static_cast<std::ptrdiff_t>(seconds * sampleRate);
    };
    std::vector<std::vector<float>> ways{whole};
    for (std::size_t i = 0; i + 1 < std::size(kFrom); ++i) {
        // The reference from emplace_back is used up before the next turn, which may move the
        // vectors.
        scaleToLoudness(ways.emplace_back(at(kFrom[i]), at(kFrom[i + 1])), sampleRate, kPlayedLufs);
    }
    return ways;
}

std::vector<float> sixStringsAt(int fret, float sampleRate) {
    constexpr float kDampedAt = 4.9f;
    std::vector<float> sound(static_cast<std::size_t>(5.5f * sampleRate));
    float at = 0.3f;
    for (const float openHz : kOpenHz) {
        PluckedString plucked(openHz, fret, 0.8f, false, sampleRate);
        // What is left until the common end: the first string rings for 4.6 s, the last, struck at
        // 2.55 s, for 2.35 s, and all stop at 4.9 s.
        plucked.addTo(std::span(sound).subspan(static_cast<std::size_t>(at * sampleRate)),
                      kDampedAt - at);
        at += 0.45f;
    }
    throughPickup(sound, sampleRate);
    scaleToPeak(sound);
    return sound;
}
