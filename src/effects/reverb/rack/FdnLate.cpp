/*
 * Rings a sound through a dozen delay lines of unlike lengths: frame by frame, what leaves the
 * lines is rotated into one another, summed for the output, joined by the input, filtered and
 * written back. tune derives the lengths from the sample rate, and setDecay derives from those
 * lengths how much one pass through a line must take away, so it has to follow tune. Its results
 * are targets, which process approaches chunk by chunk while m_toGlide frames remain.
 */
#include "effects/reverb/rack/FdnLate.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"
#include "dsp/sampleRate.h"

namespace {

constexpr std::size_t kLines = FdnLate::kLines;
constexpr int32_t kGlide = 1024;  // frames: 23 ms

// At 44.1 kHz.
constexpr int kLengths[kLines] = {1531, 1579, 1583, 1621, 1637, 1697,
                                  1759, 1993, 2063, 2089, 2593, 2791};

// clang-format off
// A rotation in twelve dimensions: it neither adds nor takes away energy.
constexpr float kRotation[kLines][kLines] = {
    { 0.39105f,  0.19408f,  0.75526f,  0.22117f,  0.14305f, -0.09921f, -0.23557f, -0.14514f,  0.20990f, -0.08663f, -0.08983f,  0.15359f},
    {-0.35029f,  0.45350f,  0.31538f,  0.04589f, -0.59780f, -0.17525f,  0.13334f, -0.03104f, -0.33780f, -0.03967f,  0.16316f, -0.14468f},
    {-0.24689f, -0.42354f,  0.31640f, -0.30485f, -0.29052f,  0.12590f,  0.36162f, -0.08020f,  0.27837f, -0.15785f, -0.45438f,  0.14245f},
    {-0.54132f, -0.05732f,  0.03346f,  0.46473f,  0.44818f, -0.11997f,  0.01722f, -0.13525f, -0.10359f, -0.40709f, -0.20369f, -0.18658f},
    { 0.07121f, -0.28958f,  0.20474f, -0.47441f,  0.16673f, -0.40355f, -0.07937f,  0.30528f, -0.20741f, -0.42376f,  0.32941f, -0.15109f},
    {-0.19273f,  0.39390f,  0.06586f, -0.48663f,  0.37156f,  0.41879f,  0.04751f, -0.28685f, -0.17241f, -0.13231f,  0.11971f,  0.32713f},
    { 0.14106f,  0.10295f,  0.07528f,  0.07106f,  0.32063f, -0.33898f,  0.76439f,  0.12451f, -0.14801f,  0.30035f, -0.02237f,  0.16931f},
    { 0.27373f, -0.17479f,  0.10163f,  0.31857f, -0.09823f,  0.57417f,  0.18936f,  0.33265f, -0.44074f, -0.30247f,  0.04939f,  0.09319f},
    {-0.42792f, -0.05120f,  0.32300f, -0.01651f,  0.19051f,  0.20404f, -0.20709f,  0.58598f,  0.06391f,  0.48860f,  0.05169f, -0.00137f},
    {-0.04019f, -0.48098f,  0.14605f,  0.02484f, -0.00031f, -0.08495f, -0.20186f, -0.45835f, -0.55774f,  0.38932f,  0.02357f,  0.15441f},
    {-0.22041f, -0.15717f, -0.07476f,  0.25843f, -0.13138f, -0.13418f,  0.00943f,  0.01223f,  0.26184f, -0.14170f,  0.51613f,  0.68103f},
    { 0.00720f,  0.18753f, -0.18814f, -0.06308f, -0.07096f, -0.28201f, -0.28851f,  0.31306f, -0.28459f, -0.10546f, -0.56741f,  0.49551f},
};
// clang-format on

/// Turns the sounds of the lines into each other, and adds all of them up. `Sound` is Lanes or a
/// single sample.
template <class Sound>
LANES_INLINE void playAt(int i, float* const* lines, FirstOrderLanes* filters, const float* in,
                         float* out) noexcept {
    Sound x, heard, mixed[kLines], sum = {};
    // Loaded before anything is stored, as out may be the same memory as in.
    loadLanes(in + i, x);
    for (Sound& sound : mixed) sound = Sound{};
    // All lines are read before one is written, because the results go back to the very places
    // they came from.
    for (std::size_t j = 0; j < kLines; ++j) {
        loadLanes(lines[j] + i, heard);
        for (std::size_t k = 0; k < kLines; ++k) mixed[k] += kRotation[k][j] * heard;
    }
    for (std::size_t k = 0; k < kLines; ++k) {
        // Summed before x joins, so the output holds no direct sound: an input is first heard when
        // it leaves the shortest line.
        sum += mixed[k];
        mixed[k] += x;
        filters[k].step(mixed[k]);
        storeLanes(mixed[k], lines[k] + i);
    }
    storeLanes(sum, out + i);
}

HOT_LOOP void play(float* const* lines, FirstOrderLanes* filters, const float* in, float* out,
                   int frames) noexcept {
    int i = 0;
    // Whole groups of kLanes come first, then the rest one by one through the same filters, whose
    // state carries over.
    for (; i + kLanes <= frames; i += kLanes) playAt<Lanes>(i, lines, filters, in, out);
    for (; i < frames; ++i) playAt<float>(i, lines, filters, in, out);
}

/// What is left after this time.
double fall(double seconds, double decaySeconds) noexcept {
    // 60 dB are a factor of 0.001, hence the -3. A line of 1531 frames at 44.1 kHz lasts 34.7 ms;
    // with a decay of 2 s it keeps 10^-0.052, about 0.887, at each pass.
    return std::pow(10.0, -3.0 * seconds / decaySeconds);
}

}  // namespace

void FdnLate::tune() {
    std::ranges::transform(kLengths, m_delays.begin(), [](int length) {
        // The fraction is dropped: 1531 becomes 1666 at 48 kHz.
        const float scaled = static_cast<float>(length) * g_sampleRate;
        return std::max(1, static_cast<int32_t>(scaled / 44100.0));
    });
    m_lines.resize(m_delays);
    clear();
}

void FdnLate::clear() noexcept {
    m_lines.clear();
    for (FirstOrderLanes& filter : m_filters) filter.clear();
    // A glide under way shrinks to one frame, so the next chunk lands on the targets at once; with
    // the lines empty there is nothing to smooth.
    m_toGlide = std::min(m_toGlide, 1);
    m_isRinging = false;
}

void FdnLate::setDecay(const Decay& decay) noexcept {
    const double rate = g_sampleRate;
    // At half the rate the tangent would run off to infinity, so the crossover stops at 0.49 of
    // it.
    const double crossover = std::tan(std::numbers::pi * std::min(0.49, decay.crossoverHz / rate));
    for (std::size_t i = 0; i < kLines; ++i) {
        const double seconds = m_delays[i] / rate;
        const double low = fall(seconds, decay.lowSeconds);
        const double high = fall(seconds, decay.highSeconds);
        // Puts the gain at the crossover at sqrt(low * high), half-way between the two in dB.
        const double k = 1.0 / (crossover * std::sqrt(high / low));
        // At 0 Hz the gain (b0 + b1) / (1 - pole) comes to low, at half the rate (b0 - b1) / (1 +
        // pole) comes to high. As k is above 0, the pole stays between -1 and 1.
        m_targets[i] = {static_cast<float>((low + high * k) / (1.0 + k)),
                        static_cast<float>((low - high * k) / (1.0 + k)),
                        static_cast<float>((k - 1.0) / (1.0 + k))};
    }
    m_toGlide = m_isRinging ? kGlide : 1;
}

void FdnLate::glide(int32_t frames) noexcept {
    // A share of what remains, which makes the steps equal: with chunks of 64, first 64/1024 of
    // the way, then 64/960 of the rest. The limit of 1 ends the glide exactly on the target.
    const float share = std::min(1.0f, static_cast<float>(frames) / static_cast<float>(m_toGlide));
    for (std::size_t i = 0; i < kLines; ++i) {
        auto& [b0, b1, pole] = m_now[i];
        b0 = std::lerp(b0, m_targets[i].b0, share);
        b1 = std::lerp(b1, m_targets[i].b1, share);
        pole = std::lerp(pole, m_targets[i].pole, share);
        m_filters[i].set(b0, b1, pole);
    }
    m_toGlide = std::max(0, m_toGlide - frames);
}

void FdnLate::process(const float* in, float* out, int32_t frames) noexcept {
    m_isRinging = true;
    for (int32_t done = 0, size; done < frames; done += size) {
        // The lines set how many frames can be played before they must advance.
        size = std::min(m_lines.mostFrames(), frames - done);
        if (m_toGlide > 0) glide(size);
        play(m_lines.next(size).data(), m_filters.data(), in + done, out + done, size);
        m_lines.advance(size);
    }
}
