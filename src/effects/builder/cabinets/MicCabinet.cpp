/*
 * Mixes one or two microphones before the same speakers. Each block goes from playSpeakers() into
 * the two paths, each with a microphone, a fader and a meter, then into their sum, the master
 * fader and its meter. Control changes arrive through apply(), and useSecond() switches the second
 * path, which keeps playing until its fade is over.
 */
#include "effects/builder/cabinets/MicCabinet.h"

#include <cmath>

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"

namespace {

// The second field is the id that reading() receives: 0 and 1 are the paths, 2 is the master.
constexpr MeterRow kMeters[] = {
    {"Level", 0, -40, 0, "Mic 1"}, {"Level", 1, -40, 0, "Mic 2"}, {"Output", 2, -40, 0}};

}  // namespace

// Estimates the overall gain from the control values alone. The microphones add as powers, not as
// amplitudes: two at gain 1 give about 1.41 before the master, not 2.
float MicCabinet::levelOf(std::span<const float> values) {
    const auto fader = [values](int level, int mute) {
        return values[mute] > 0.5f ? 0.0f : ChannelLevel::gainAt(values[level]);
    };
    const float second = values[Mic2] > 0.0f ? fader(Mic2Level, Mic2Mute) : 0.0f;
    return fader(Master, MasterMute) * std::hypot(fader(Mic1Level, Mic1Mute), second);
}

std::span<const MeterRow> MicCabinet::meterRows() const { return kMeters; }

void MicCabinet::onSampleRateChanged() {
    const float rate = g_sampleRate;
    constexpr float kMeterSeconds = 0.05001f;
    for (Path& path : m_paths) {
        path.meter.setTimes(kMeterSeconds, kMeterSeconds, rate);
    }
    m_masterMeter.setTimes(kMeterSeconds, kMeterSeconds, rate);
    applyAll();
}

void MicCabinet::apply(int param, float value) {
    switch (param) {
        case Master: return m_master.setKnob(value);
        case MasterMute: return m_master.setMuted(value > 0.5f);
        case Mic1Level: return m_paths[0].level.setKnob(value);
        case Mic1Mute: return m_paths[0].level.setMuted(value > 0.5f);
        case Mic2Level: return m_paths[1].level.setKnob(value);
        case Mic2Mute: return muteSecond();
        case Mic1Across:
        case Mic1Up:
        case Mic1Distance: return place(0);
        case Mic2Across:
        case Mic2Up:
        case Mic2Distance: return place(1);
    }
}

void MicCabinet::place(int which) noexcept {
    // Relies on Across, Up and Distance following one another in this order in the parameter list,
    // for both microphones.
    const int first = which == 0 ? Mic1Across : Mic2Across;
    m_paths[which].microphone.setPosition(value(first), value(first + 1), value(first + 2));
}

void MicCabinet::useSecond(bool isUsed) noexcept {
    m_usesSecond = isUsed;
    muteSecond();
}

void MicCabinet::muteSecond() noexcept {
    // Being unused and being muted share one flag on the fader, so both are checked anew whenever
    // either changes; unmuting can't bring back an unused microphone.
    m_paths[1].level.setMuted(!m_usesSecond || value(Mic2Mute) > 0.5f);
}

void MicCabinet::Path::process(std::span<float> block) noexcept {
    microphone.process(block);
    level.process(block);
    meter.process(block);
}

void MicCabinet::run(std::span<float> block) noexcept {
    inParts<256>(block, [this](std::span<float> part) { runPart(part); });
}

void MicCabinet::runPart(std::span<float> block) noexcept {
    std::array<float, 256> memory;
    const bool hasSecond = m_usesSecond || !m_paths[1].level.isSilent();  // or it fades out
    // Without a second microphone this span is empty, so playSpeakers() has nothing to fill and
    // the sum below adds nothing.
    const auto second = std::span(memory).first(hasSecond ? block.size() : 0);
    playSpeakers(block, second);
    m_paths[0].process(block);
    // A path that doesn't run would leave its meter at the last reading, so the meter is set to 0
    // by hand.
    hasSecond ? m_paths[1].process(second) : m_paths[1].meter.setValue(0.0);
    for (std::size_t i = 0; i < second.size(); ++i) block[i] += second[i];
    m_master.process(block);
    m_masterMeter.process(block);
}

float MicCabinet::reading(int32_t dataId) noexcept {
    const float level = (dataId == 2 ? m_masterMeter : m_paths[dataId].meter).value();
    // Stops at -60 dB, the value of 0.001, so that silence never reaches the logarithm.
    return level < 0.001f ? -60.0f : gainToDb(level);
}
