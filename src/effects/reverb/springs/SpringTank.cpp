/*
 * Turns one block at the reduced rate into the wet sound of a spring and its tank, in place.
 * process() filters the input, lets a ringing kick join in, runs the feedback loop in ring(),
 * holds down one band in compress() and sends a share of the result to reverberate(). Spring and
 * room then meet at their own levels, ahead of the equaliser. The scratch arrays limit a block to
 * ReducedRate::kMostReduced samples.
 */
#include "effects/reverb/springs/SpringTank.h"

#include "dsp/sampleRate.h"
#include "effects/reverb/springs/springTables.h"

namespace {

// `rows` must hold exactly Count entries: more would run past the end of `reduced`, and fewer
// would leave part of it unset.
template <std::size_t Count>
void design(FilterChain<Count>& chain, std::initializer_list<FilterRow> rows) noexcept {
    std::array<FilterRow, Count> reduced;
    std::ranges::transform(rows, reduced.begin(), [](FilterRow row) {
        row.freqHz = ReducedRate::designHz(row.freqHz);
        return row;
    });
    chain.set(reduced);
}

int32_t framesOf(std::span<const float> sound) noexcept {
    return static_cast<int32_t>(sound.size());
}

}  // namespace

SpringTank::SpringTank(const Build& build)
    : m_build(build), m_dispersion(kHighDispersion), m_bodyFir(kTankBody) {
    m_line.resize(2000);
    m_reflections.setTaps(EarlyReflections::kAtHalfRate);
    m_room.setWet(0.75f);
    m_dcBlock.setDcBlockPole(0.997f);
    m_length.set(970.2f);
}

void SpringTank::onSampleRateChanged() {
    using namespace biquad;
    design(m_input, {{lowShelf, -12.0f, 2600.0f, 4.0f}, {highPass, 0.0f, 40.0f, 0.7f}});
    design(m_feedbackCut, {{peaking, -9.0f, 3600.0f, 1.0f}});
    design(m_body, {{lowShelf, -12.0f, 1400.0f, 4.0f}, {peaking, -9.0f, 4000.0f, 3.0f}});
    design(m_reflectionShelf, {{highShelf, -6.2f, 1750.0f, 2.0f}});
    design(m_roomShelf, {{highShelf, -6.5f, 3000.0f, 2.0f}});
    design(m_roomFilters, {{lowPass, 0.0f, 8000.0f, 0.7f},
                           {highPass, 0.0f, 20.0f, 0.7f},
                           {peaking, -9.0f, 3200.0f, 0.7f},
                           {peaking, m_build.roomLowsDb, 100.0f, 1.0f}});
    m_feedbackHighPass.setHighPassCutoff(ReducedRate::designHz(200.0f));
    m_below4k.setLowPassCutoff(ReducedRate::designHz(4000.0f));
    m_below2k.setLowPassCutoff(ReducedRate::designHz(2000.0f));
    // At 44.1 kHz this is 0.5: the attack of 5 ms is given as 2.5 ms, about 110 samples at the
    // full rate, and those last 5 ms at 22,050 Hz.
    const float slower = ReducedRate::kRateHz / g_sampleRate;  // it counts at the full rate
    m_compressor.set({.thresholdDb = -70.0f,
                      .ratio = 3.700439f,
                      .attackSeconds = 0.005f * slower,
                      .releaseSeconds = 0.03f * slower,
                      .curve = PeakRider::Curve::Knee,
                      .kneeDb = 35.0f});
    m_kick.onSampleRateChanged();
    clear();
}

void SpringTank::clear() noexcept {
    m_line.clear();
    m_dispersion.clear();
    m_bodyFir.clear();
    m_kick.clear();
    m_reflections.clear();
    m_room.clear();
}

void SpringTank::setRoom(float size, float dampingHz) noexcept {
    m_room.setRoomSize(0.8f + 0.15f * size);
    m_room.setDamp(dampingHz);
}

void SpringTank::setLevels(float spring, float room) noexcept {
    m_springLevel.set(spring);
    m_roomLevel.set(room);
}

void SpringTank::setEqualiser(float lowsDb, float highsDb) noexcept {
    design(m_equaliser,
           {{biquad::peaking, lowsDb, 120.0f, 0.7f}, {biquad::peaking, highsDb, 2500.0f, 0.6f}});
}

void SpringTank::kick() noexcept { m_kick.strike(static_cast<int32_t>(m_length.target())); }

// Runs before ring() writes the block, and takes the dispersion's latency off the length because
// the echo has yet to pass through it.
void SpringTank::readSpring(std::span<float> out) noexcept {
    const double early = m_dispersion.latency();
    if (m_length.restsAt(m_length.target())) {
        return m_line.readAhead(m_length.target() - early, 0.0, out);
    }
    Block length;
    m_length.fill({length.data(), out.size()});
    // Frame i comes i + 1 samples after the newest one in the line, so the distance back shrinks
    // by as much: at a length of 970.2, frame 0 reads 969.2 samples back, less the latency. A
    // length below the block plus the latency would ask for samples not yet written.
    for (std::size_t i = 0; i < out.size(); ++i) {
        out[i] = m_line.readLinear(length[i] - early - static_cast<double>(i + 1));
    }
}

void SpringTank::ring(std::span<float> sound) noexcept {
    Block memory;
    const auto again = std::span(memory).first(sound.size());
    readSpring(again);
    m_feedback.scale(again);
    m_dispersion.process(again);
    m_feedbackHighPass.processHighPass(again.data(), again.data(), framesOf(again));
    m_feedbackCut.process(again);
    std::ranges::transform(sound, again, sound.begin(), std::plus());
    m_line.write(sound);
    // The line has been written by now, so these filters colour only what is heard and do not
    // build up with each round trip.
    m_bodyFir.process(sound);
    m_body.process(sound);
}

/// Only the band from 2 to 4 kHz, where the drip would bite.
void SpringTank::compress(std::span<float> sound) noexcept {
    Block band, lows;
    m_below4k.process(sound.data(), band.data(), framesOf(sound));
    m_below2k.process(sound.data(), lows.data(), framesOf(sound));
    // Taking the band out and adding it back later restores the sound, but for rounding, wherever
    // the compressor leaves the band as it is.
    for (std::size_t i = 0; i < sound.size(); ++i) {
        band[i] -= lows[i];
        sound[i] -= band[i];
    }
    m_compressor.process({band.data(), sound.size()});
    std::ranges::transform(sound, band, sound.begin(), std::plus());
}

void SpringTank::reverberate(std::span<float> sound) noexcept {
    Block memory;
    const auto walls = std::span(memory).first(sound.size());
    // The reflections have to be taken first, as the room then works in place on `sound`. The two
    // run side by side, and neither hears the other.
    m_reflections.process(sound, walls);
    m_reflectionShelf.process(walls);
    float* channel = sound.data();
    m_room.process(&channel, &channel, framesOf(sound));
    m_roomShelf.process(sound);
    for (std::size_t i = 0; i < sound.size(); ++i) sound[i] = 0.699f * walls[i] + 0.999f * sound[i];
    m_roomFilters.process(sound);
    m_dcBlock.processDcBlock(sound.data(), sound.data(), framesOf(sound));
}

void SpringTank::process(std::span<float> sound) noexcept {
    if (sound.empty()) return;
    Block memory;
    const auto room = std::span(memory).first(sound.size());
    m_input.process(sound);
    // The kick writes its boom over these zeros while it rings and is skipped otherwise; the send
    // below adds to either. Its crash goes into the spring behind the input filters.
    std::ranges::fill(room, 0.0f);
    if (m_kick.isRinging()) m_kick.process(sound, room);
    ring(sound);
    compress(sound);
    for (std::size_t i = 0; i < sound.size(); ++i) room[i] += m_build.roomSend * sound[i];
    reverberate(room);
    m_springLevel.scale(sound);
    m_roomLevel.addTo(sound, room.data());
    m_equaliser.process(sound);
}
