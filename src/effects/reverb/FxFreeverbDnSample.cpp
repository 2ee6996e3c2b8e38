/*
 * Adds a mono reverb to the left channel and copies the result to the right. From 44.1 kHz upwards
 * the reverb runs on every second sample: the sound is low-passed, thinned out, sent through early
 * reflections and the reverb model, then interpolated back to the full rate and added to the dry
 * sound. The chosen room gives the knobs for size and damping their ranges, and sets the balance
 * and tone of both parts. The position within a pair of samples carries over from chunk to chunk,
 * so chunks of odd length join without a gap.
 */
#include "effects/reverb/FxFreeverbDnSample.h"

#include "core/formatWide.h"
#include "dsp/KnobTaper.h"
#include "dsp/gain.h"
#include "dsp/toInt.h"
#include "effects/FilterRow.h"
#include "effects/rows.h"

namespace {

// In the order of kRows, since apply() and value() go by the index of the row.
enum Param { Level, Damping, Mix, Size, LowCut, HighCut, Type };

/// How a knob goes through its range; numbers of KnobTaper.
enum Taper { Straight = 6, Fast = 4, Faster = 5 };

struct Room {
    const wchar_t* name;
    // The ends of the Size knob.
    float leastSize, mostSize;
    Taper sizeTaper;
    // The Damping knob runs through these backwards: at 0 it gives mostHz, at 1 leastHz.
    float leastHz, mostHz;  // of the treble that comes back
    Taper dampTaper;
    // The first two weigh the parts against each other in reverberate(); the third goes to the
    // model.
    float reflections, reverb, wet;
    FilterRow reflectionShelf, reverbShelf;
};

constexpr auto kHigh = &FiltBiquad::designHighShelf;
constexpr auto kLow = &FiltBiquad::designLowShelf;

// clang-format off
constexpr Room kRooms[] = {
    {L"Room Studio A", 0.35f, 0.65f,  Straight, 2400,  5000, Straight, 0.999f, 0.5f,   0.7f,  {kHigh, -12.95f, 2600, 2}, {kHigh,  -8.8f, 6000, 1.8f}},
    {L"Room Studio B", 0.4f,  0.7f,   Straight, 1600,  7000, Straight, 0.9f,   0.75f,  0.75f, {kHigh, -10.95f, 2600, 2}, {kHigh,  -8.8f, 6000, 1.8f}},
    {L"Chamber",       0.75f, 0.85f,  Straight, 2000, 20000, Straight, 0.899f, 0.899f, 0.7f,  {kHigh,  -6.2f,  1750, 2}, {kHigh,  -6.5f, 3000, 2}},
    {L"Hall Natural",  0.82f, 0.96f,  Straight, 4000, 24000, Faster,   0.699f, 0.999f, 0.75f, {kHigh, -13.2f,  2600, 1}, {kHigh, -17.3f, 2600, 1}},
    {L"Hall Medium",   0.75f, 0.9f,   Straight, 4000, 24000, Faster,   0.699f, 0.999f, 0.7f,  {kHigh, -13.2f,  2600, 1}, {kHigh, -12.8f, 2600, 1}},
    {L"Hall Ambient",  0.88f, 0.999f, Faster,   6000, 24000, Straight, 0.499f, 0.999f, 0.75f, {kHigh, -13.2f,  1424, 1}, {kHigh, -15.3f, 2600, 1}},
    {L"Plate Short",   0.6f,  0.8f,   Straight, 3000, 12000, Faster,   0.499f, 0.999f, 0.75f, {kLow,  -14.9f,  1424, 2}, {kLow,  -16.9f, 1424, 2}},
    {L"Plate Rich",    0.7f,  0.9f,   Straight, 4000, 24000, Fast,     0.499f, 1.25f,  0.85f, {kLow,  -14.9f,  1424, 2}, {kLow,  -14.9f, 1424, 2}},
    {L"Plate Long",    0.75f, 0.95f,  Straight, 8000, 24000, Fast,     0.499f, 0.999f, 0.75f, {kLow,  -14.9f,  1424, 2}, {kLow,  -14.9f, 1424, 2}},
};
// clang-format on

int32_t typeOf(float value) noexcept {
    // Only the top is capped: an index of 9 becomes 8, the last room. A negative one passes
    // through, and callers have to check for it before they index kRooms.
    return std::min<int32_t>(codeIndex(value, 10.0f), std::ssize(kRooms) - 1);
}
std::wstring typeText(float value) {
    const int32_t type = typeOf(value);
    return type < 0 ? L"Error" : kRooms[type].name;
}
// From 20 to 400 Hz.
float lowCutHz(float value) noexcept { return 380.0f * value + 20.0f; }
// From 8000 down to 1000 Hz, so turning the knob up takes away more treble.
float highCutHz(float value) noexcept { return (1.0f - value) * 7000.0f + 1000.0f; }

// One stop for each entry of kRooms, in the same order.
constexpr float kTypes[] = {0.0f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f};
constexpr ParamRow kRows[] = {
    knobRow("Level", 0.8f),
    knobRow("Damping", 0.3f),
    knobRow("Mix", 0.5f),
    knobRow("Size", 0.5f),
    {.label = "Low Cut",
     .initial = 0.0f,
     .text = [](float value) { return formatWide(L"%1.1fHz", lowCutHz(value)); }},
    {.label = "High Cut",
     .initial = 0.0f,
     .text = [](float value) { return formatWide(L"%1.1fHz", highCutHz(value)); }},
    {.label = "Type", .initial = 0.2f, .control = Control::List, .text = typeText, .stops = kTypes},
};

// Counted in frames of the halved rate.
constexpr EarlyReflections::Taps kReducedTaps = {74, 258, 235, 71, 21, 52};

// The clamp keeps the result between both ends whatever the taper gives. "from" may be the larger
// one: from 5000 to 2400, a gain of 0.5 yields 3700.
float through(float from, float to, Taper taper, float knob) noexcept {
    return from + std::clamp(KnobTaper::gainAt(taper, knob), 0.0f, 1.0f) * (to - from);
}

}  // namespace

FxFreeverbDnSample::FxFreeverbDnSample() : StereoFx(kRows) {
    for (Glide* glide : {&m_level, &m_overall, &m_wet}) glide->setShare(0.005f);
    m_dcBlock.setDcBlockPole(0.997f);
    onSampleRateChanged();
    setDefaults();
}

void FxFreeverbDnSample::onSampleRateChanged() {
    // Half of a low rate would take away too much treble.
    m_factor = g_sampleRate < 44100.0f ? 1 : 2;
    m_phase = 0;
    m_last = 0.0f;
    EarlyReflections::Taps taps = EarlyReflections::atCurrentRate(kReducedTaps);
    // With a factor of 1 the reflections run at the full rate, where the same delay takes twice as
    // many frames.
    for (int32_t& tap : taps) tap *= 2 / m_factor;
    m_reflections.setTaps(taps);
    const auto rateHz = static_cast<int32_t>(g_sampleRate) / m_factor;
    m_model.setRate(std::min(rateHz, RevmodelDnSample::kHighestRate));
    // Just below the highest frequency that half the rate can carry: 11000 of 11025 Hz at 44.1
    // kHz, and about 11973 of 12000 Hz at 48 kHz. Both filters run at the full rate, so these
    // frequencies do not go through reduced().
    const float highestHz = 11000.0f * std::max(1.0f, g_sampleRate / 44100.0f);
    m_antiAlias.designLowPass(0.0f, highestHz, 0.7f);
    m_antiImage.designLowPass(0.0f, highestHz, 0.7f);
    applyAll();
}

void FxFreeverbDnSample::reset() {
    m_reflections.clear();
    m_model.clear();
}

void FxFreeverbDnSample::apply(int param, float value) {
    switch (param) {
        case Level: return m_level.setTarget(value);
        case Damping: return setDamping(value);
        case Mix: return setMix(value);
        case Size: return setSize(value);
        // This filter and the next work on the thinned-out sound, hence reduced().
        case LowCut: return m_lowCut.designHighPass(0.0f, reduced(lowCutHz(value)), 0.7f);
        case HighCut: return m_highCut.designLowPass(0.0f, reduced(highCutHz(value)), 0.7f);
        case Type: return loadRoom(typeOf(value));
    }
}

void FxFreeverbDnSample::loadRoom(int32_t type) {
    // A value without a room leaves the current one in place.
    if (type < 0) return;
    m_type = type;
    const Room& room = kRooms[type];
    // The same knob positions mean other values in another room, so both are worked out again
    // after m_type has changed.
    setSize(value(Size));
    setDamping(value(Damping));
    m_model.setWet(room.wet);
    for (auto [row, filter] : {std::pair{room.reflectionShelf, &m_reflectionShelf},
                               std::pair{room.reverbShelf, &m_reverbShelf}}) {
        // "row" is a copy, so the table keeps its plain frequencies and loading a room twice does
        // not shift them twice.
        row.freqHz = reduced(row.freqHz);
        row.applyTo(*filter);
    }
}

void FxFreeverbDnSample::setSize(float knob) noexcept {
    const Room& room = kRooms[m_type];
    m_model.setRoomSize(
        std::min(0.999f, through(room.leastSize, room.mostSize, room.sizeTaper, knob)));
}

void FxFreeverbDnSample::setDamping(float knob) noexcept {
    const Room& room = kRooms[m_type];
    // In "Chamber" a knob gain of 0.5 gives 11000 Hz, halfway from 20000 to 2000. Above 48 kHz the
    // model gets 1.2 times that, 13200.
    const float hz = through(room.mostHz, room.leastHz, room.dampTaper, knob);
    m_model.setDamp(g_sampleRate > 48000.0f ? 1.2f * hz : hz);
}

void FxFreeverbDnSample::setMix(float knob) noexcept {
    // m_overall scales dry and wet together, after m_wet has scaled the wet part alone. At 0 the
    // dry sound is at +3 dB and the wet at -3, at 0.5 both are at 0 dB, and at 1 the dry is at -3
    // and the wet at +3.
    m_overall.setTarget(dbToGain(6.0f * (1.0f - knob) - 3.0f));
    m_wet.setTarget(dbToGain(12.0f * knob - 6.0f));
}

void FxFreeverbDnSample::run(std::span<float> left, std::span<float> right) noexcept {
    // The working buffers hold one Chunk, so longer blocks are played in pieces.
    for (std::size_t done = 0; done < left.size(); done += kChunk) {
        playChunk(left.subspan(done, std::min(kChunk, left.size() - done)));
    }
    if (!right.empty()) std::ranges::copy(left, right.begin());
}

void FxFreeverbDnSample::playChunk(std::span<float> block) noexcept {
    const auto frames = static_cast<int32_t>(block.size());
    Chunk wet, reducedWet;
    m_antiAlias.process(block.data(), wet.data(), frames);
    // pick() has to come before spread(): both start from the same m_phase, but only spread()
    // moves it on. That way spread() uses up exactly as many frames as pick() took.
    reverberate(reducedWet, pick({wet.data(), block.size()}, reducedWet));
    spread(reducedWet, {wet.data(), block.size()});
    m_antiImage.process(wet.data(), wet.data(), frames);

    m_wet.scale(wet.data(), wet.data(), frames);
    // Until here the block has stayed untouched, so this adds to the full-rate dry sound, which
    // never passed the anti-alias filter.
    for (std::size_t i = 0; i < block.size(); ++i) block[i] += wet[i];
    m_overall.scale(block.data(), block.data(), frames);
}

int32_t FxFreeverbDnSample::pick(std::span<const float> block, Chunk& reduced) const noexcept {
    int32_t frames = 0;
    // m_phase is the number of samples to pass over first. With a factor of 2, five samples from
    // phase 0 give frames 0, 2 and 4 and leave a phase of 1, so the next chunk begins with its
    // second sample.
    for (std::size_t i = m_phase; i < block.size(); i += m_factor) reduced[frames++] = block[i];
    return frames;
}

void FxFreeverbDnSample::reverberate(Chunk& sound, int32_t frames) noexcept {
    Chunk reflections;
    const std::span in{sound.data(), static_cast<std::size_t>(frames)};
    // The reflections are taken before the model overwrites "sound" in place; both parts thus hear
    // the same input.
    m_reflections.process(in, {reflections.data(), in.size()});
    m_reflectionShelf.process(reflections.data(), reflections.data(), frames);

    float* const both[] = {sound.data(), sound.data()};
    m_model.processBlock(both, both, 1, frames);
    m_reverbShelf.process(sound.data(), sound.data(), frames);
    const Room& room = kRooms[m_type];
    for (int32_t i = 0; i < frames; ++i) {
        sound[i] = room.reflections * reflections[i] + room.reverb * sound[i];
    }
    m_level.scale(sound.data(), sound.data(), frames);
    m_highCut.process(sound.data(), sound.data(), frames);
    m_lowCut.process(sound.data(), sound.data(), frames);
    m_dcBlock.processDcBlock(sound.data(), sound.data(), frames);
}

void FxFreeverbDnSample::spread(const Chunk& reduced, std::span<float> out) noexcept {
    const float* next = reduced.data();
    for (float& sample : out) {
        if (m_phase > 0) {
            --m_phase;
            sample = m_last;
        } else {
            m_phase = m_factor - 1;
            // With a factor of 2 each new frame is preceded by its mean with the last one: after
            // 1, a 3 comes out as 2, 3. m_last carries this across chunks. With a factor of 1
            // m_phase stays 0 and the frames pass unchanged.
            sample = m_factor == 1 ? *next : 0.5f * (m_last + *next);
            m_last = *next++;
        }
    }
}
