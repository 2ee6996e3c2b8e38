/*
 * Adds a mono reverb that runs at half the sample rate, or at the full rate where that is below
 * 44.1 kHz. playChunk filters the left channel, picks the samples to keep, reverberates them,
 * spreads them out to the full rate and filters again before adding them to the dry sound.
 * m_factor decides how far apart the picked samples lie, and m_phase carries their position from
 * chunk to chunk. A change of rate has to settle m_factor first, since the taps, the model's rate
 * and the filters depend on it.
 */
#include "effects/reverb/rooms/FxFreeverbDnSample.h"

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/gain.h"
#include "effects/frame/knobLaws.h"
#include "effects/reverb/rooms/dnSampleRooms.h"

namespace {

// from may be the greater end, as in setDamping, where turning the knob up lowers the frequency.
float through(float from, float to, RoomTaper taper, float knob) noexcept {
    return from + turned(KnobTaper::gainAt(taper, knob)) * (to - from);
}

}  // namespace

FxFreeverbDnSample::FxFreeverbDnSample() : StereoFx(kDnSampleRows) {
    m_model.setWet(1.0f);  // each room's own glides behind the model
    m_dcBlock.setDcBlockPole(0.997f);
    onSampleRateChanged();
    setDefaults();
}

void FxFreeverbDnSample::onSampleRateChanged() {
    // Half of a low rate would take away too much treble.
    m_factor = g_sampleRate < 44100.0f ? 1 : 2;
    m_phase = 0;
    m_last = 0.0f;
    EarlyReflections::Taps taps = EarlyReflections::atCurrentRate(EarlyReflections::kAtHalfRate);
    // The taps are meant for half the rate. At the full rate they are doubled to last as long: 100
    // becomes 200.
    for (int32_t& tap : taps) tap *= 2 / m_factor;
    m_reflections.setTaps(taps);
    const auto rateHz = static_cast<int32_t>(g_sampleRate) / m_factor;
    m_model.setRate(std::min(rateHz, RevmodelDnSample::kHighestRate));
    // Just below half of the reduced rate, above which picked samples would fold back: 11000 of
    // 11025 Hz at 44.1 kHz, and about 23946 of 24000 Hz at 96 kHz.
    const float highestHz = 11000.0f * std::max(1.0f, g_sampleRate / 44100.0f);
    m_antiAlias.designLowPass(0.0f, highestHz, 0.7f);
    m_antiImage.designLowPass(0.0f, highestHz, 0.7f);
    // Last, because the room's filters are designed for the reduced rate.
    applyAll();
}

void FxFreeverbDnSample::reset() {
    m_reflections.clear();
    m_model.clear();
}

void FxFreeverbDnSample::apply(int param, float given) {
    const float value = turned(given);
    switch (param) {
        case Level: return m_level.set(value);
        case Damping: return setDamping(value);
        case Mix: return setMix(value);
        case Size: return setSize(value);
        case LowCut: return m_lowCut.designHighPass(0.0f, reduced(dnSampleLowCutHz(value)), 0.7f);
        case HighCut: return m_highCut.designLowPass(0.0f, reduced(dnSampleHighCutHz(value)), 0.7f);
        case Type: return loadRoom(dnSampleTypeOf(given));
    }
}

void FxFreeverbDnSample::loadRoom(int32_t type) {
    // A negative type leaves the present room as it is.
    if (type < 0) return;
    // Stored first, since setSize and setDamping look up their ranges by m_type.
    m_type = type;
    const DnSampleRoom& room = kDnSampleRooms[type];
    setSize(value(Size));
    setDamping(value(Damping));
    m_reflectionGain.set(room.reflections);
    m_reverbGain.set(room.reverb * room.wet);
    design(m_reflectionShelf, room.reflectionShelf);
    design(m_reverbShelf, room.reverbShelf);
}

void FxFreeverbDnSample::design(FiltBiquad& filter, const FilterRow& row) const noexcept {
    filter.setCoefficients(row.design(row.gainDb, reduced(row.freqHz), row.shape));
}

void FxFreeverbDnSample::setSize(float knob) noexcept {
    const DnSampleRoom& room = kDnSampleRooms[m_type];
    // Held at 0.999 even if the room's range goes higher.
    m_model.setRoomSize(
        std::min(0.999f, through(room.leastSize, room.mostSize, room.sizeTaper, knob)));
}

void FxFreeverbDnSample::setDamping(float knob) noexcept {
    const DnSampleRoom& room = kDnSampleRooms[m_type];
    const float hz = through(room.mostHz, room.leastHz, room.dampTaper, knob);
    // Above 48 kHz, 5000 Hz becomes 6000.
    m_model.setDamp(g_sampleRate > 48000.0f ? 1.2f * hz : hz);
}

void FxFreeverbDnSample::setMix(float knob) noexcept {
    // The overall gain also scales the wet part. At 0 the dry sound is at +3 dB and the wet at -6
    // + 3 = -3; at 0.5 both are at 0; at 1 they are at -3 and +3.
    m_overall.set(dbToGain(6.0f * (1.0f - knob) - 3.0f));
    m_wet.set(dbToGain(12.0f * knob - 6.0f));
}

void FxFreeverbDnSample::run(std::span<float> left, std::span<float> right) noexcept {
    for (std::size_t done = 0; done < left.size(); done += kChunk) {
        playChunk(left.subspan(done, std::min(kChunk, left.size() - done)));
    }
    // The right input is not heard; it is replaced by the finished left.
    if (!right.empty()) std::ranges::copy(left, right.begin());
}

void FxFreeverbDnSample::playChunk(std::span<float> block) noexcept {
    const auto frames = static_cast<int32_t>(block.size());
    Chunk wet, reducedWet;
    m_antiAlias.process(block.data(), wet.data(), frames);
    // pick runs first and leaves its result in reducedWet, which reverberate then changes in
    // place.
    reverberate(reducedWet, pick({wet.data(), block.size()}, reducedWet));
    spread(reducedWet, {wet.data(), block.size()});
    m_antiImage.process(wet.data(), wet.data(), frames);

    m_wet.addTo(block, wet.data());
    m_overall.scale(block);
}

int32_t FxFreeverbDnSample::pick(std::span<const float> block, Chunk& reduced) const noexcept {
    int32_t frames = 0;
    // Starts where the last chunk left off but does not move m_phase; spread does that and must
    // run over the same number of frames. With a factor of 2 and a phase of 0, five frames give
    // samples 0, 2 and 4, and the next chunk starts at 1.
    for (std::size_t i = m_phase; i < block.size(); i += m_factor) reduced[frames++] = block[i];
    return frames;
}

void FxFreeverbDnSample::reverberate(Chunk& sound, int32_t frames) noexcept {
    Chunk reflections;
    const std::span in{sound.data(), static_cast<std::size_t>(frames)};
    // Into a buffer of their own, because the model still needs the input that it then overwrites.
    m_reflections.process(in, {reflections.data(), in.size()});
    m_reflectionShelf.process(reflections.data(), reflections.data(), frames);

    float* const both[] = {sound.data(), sound.data()};
    m_model.processBlock(both, both, 1, frames);
    m_reverbShelf.process(sound.data(), sound.data(), frames);
    const std::span wet{sound.data(), in.size()};
    m_reverbGain.scale(wet);
    m_reflectionGain.addTo(wet, reflections.data());
    // From here on, reverb and reflections are treated as one sound.
    m_level.scale(wet);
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
            // The frame in between is the mean of its neighbours: after p, the reduced samples a
            // and b become (p + a) / 2, a, (a + b) / 2, b. With a factor of 1 the phase stays 0
            // and samples pass unchanged.
            sample = m_factor == 1 ? *next : 0.5f * (m_last + *next);
            // Kept across chunks, so the next mean joins on without a step.
            m_last = *next++;
        }
    }
}
