/*
 * Turns knob values into settings for a pair of delay lines and mixes their echoes with the
 * player's sound. plan() moves the ramps on by a step, and play() then works on parts of that
 * step, with `at` as the place in the ramps. The echoes' tube comes before the lines, so it works
 * once on what goes in; shelves and tape colour come behind them and stay out of the feedback. The
 * player's own tube works on a separate copy.
 */
#include "effects/delay/modules/EchoModule.h"

#include "effects/delay/modules/modulePanel.h"

EchoModule::EchoModule(const EchoModuleKind& kind)
    : SteppedFx(kModuleRows, 2), m_kind(kind), m_echoes(kind.lines) {
    // Another seed than the left side's default of 1, so that the two tape heads don't flutter
    // alike.
    m_sides[1].flutter = Jitter(2);
    onSampleRateChanged();
    setDefaults();
}

void EchoModule::onSampleRateChanged() {
    // At 44100 Hz both arguments mean the same length: 6.01 * 44100 = 265041.
    m_echoes.resize(265041, 6.01f);
    for (Side& side : m_sides) {
        side.dryDrive.onSampleRateChanged();
        side.wetDrive.onSampleRateChanged();
        side.head.set(kEchoColour);
    }
    // Comes last, because setTime() works out its targets in samples from the new rate.
    applyAll();
}

void EchoModule::onTempoChanged() {
    m_echoes.fadeOut();
    setTime();
}

void EchoModule::reset() {
    SteppedFx::reset();
    m_echoes.clear();
    for (Side& side : m_sides) {
        side.dryDrive.clear();
        side.wetDrive.clear();
    }
}

std::wstring EchoModule::getParameterText(int32_t index) {
    if (index != Time) return TableFx::getParameterText(index);
    const TimeMode mode = moduleModeOf(value(ModeOfTime));
    if (mode == Free) return fineMsText(1000.0 * m_kind.freeSeconds(value(Time)));
    return m_bpm.getDivisionText(static_cast<float>(moduleDivisionAt(mode, value(Time))));
}

void EchoModule::apply(int param, float given) {
    switch (param) {
        case Time: return setTime();
        // leap() holds for the next target, so it must come before setTime().
        case ModeOfTime: m_echoes.leap(); return setTime();
        case Feedback:
        case Infinite: return setRepeats();
        case Mix: return setMix(turned(given));
        case Tone: return m_echoes.setTone(moduleToneHz(turned(given)));
        case Treble:
        case Bass:
            // The shelves get the raw values, because design() applies turned() itself.
            for (Side& side : m_sides) side.shelves.design(value(Treble), value(Bass));
            return;
        default: return setDrives();
    }
}

void EchoModule::setTime() noexcept {
    const TimeMode mode = moduleModeOf(value(ModeOfTime));
    // In note mode a knob at 0.6 lies in band 3, from 0.48 to 0.64: a thirty-second doubled three
    // times, which is a quarter note, with the entry 9 / 15 = 0.6.
    const auto division = static_cast<float>(moduleDivisionAt(mode, value(Time)));
    const double seconds =
        mode == Free ? m_kind.freeSeconds(value(Time)) : m_bpm.getDelayTime(division, getTempo());
    m_echoes.setTarget(0, seconds * g_sampleRate);
    m_echoes.setTarget(1, seconds * g_sampleRate * (crosses() ? 0.5 : 1.0));
}

void EchoModule::setRepeats() noexcept {
    m_echoes.setRepeats(value(Infinite) > 0.5f ? 1.0f : tapered(value(Feedback)));
}

void EchoModule::setMix(float knob) noexcept {
    constexpr float kBothWhole = 0.6f;
    // Both sounds are whole at 0.6, and only one gives way on either side of it. At 0.5 the echoes
    // are at 0.83 and the dry sound at 1; at 0.8 the dry sound is at 0.5 and the echoes at 1.
    m_mix.set(std::min(1.0f, (1.0f - knob) / (1.0f - kBothWhole)),
              std::min(1.0f, knob / kBothWhole));
}

void EchoModule::setDrives() noexcept {
    const float amount = moduleDriveAmount(turned(value(DriveAmount)));
    for (Side& side : m_sides) {
        // The two knobs add up in decibels: from 0 - 6 = -6 dB with both at 0 to 9 + 3 = 12 dB
        // with both at 1.
        side.dryDrive.setGain(amount * moduleDriveLevel(turned(value(DryDrive))));
        side.wetDrive.setGain(amount * moduleDriveLevel(turned(value(WetDrive))));
        side.dryDrive.setOn(value(DriveSwitch) > 0.5f);
        side.wetDrive.setOn(value(DriveSwitch) > 0.5f);
    }
}

void EchoModule::plan() noexcept {
    m_kind.isTape ? m_echoes.plan(m_sides[0].flutter.next(), m_sides[1].flutter.next())
                  : m_echoes.plan();
    m_mix.plan();
    for (Side& side : m_sides) {
        side.dryDrive.plan();
        side.wetDrive.plan();
    }
}

void EchoModule::process(const ProcessParam& param) {
    // Must come before any play(), since write() finds its place in the block from these pointers.
    m_separated.beginBlock(param.ppOutputs, value(Separated) > 0.5f);
    SteppedFx::process(param);
}

void EchoModule::play(std::span<float> left, std::span<float> right, int at) noexcept {
    const std::size_t frames = left.size();
    const bool mono = right.empty();
    // Both sides are copied before either is finished: with separated outputs the left echoes go
    // to output 1, where the right sound still lies.
    StepSound dry[] = {StepSound(left), StepSound(mono ? left : right)};
    EchoPair::Sides wet;
    for (std::size_t c = 0; c < 2; ++c) {
        std::ranges::copy(dry[c], wet[c].begin());
        m_sides[c].wetDrive.process({wet[c].data(), frames}, at);
    }
    m_echoes.process(wet, static_cast<int>(frames), at);
    if (mono && crosses()) {
        // One output has to carry both sides here, or the repeats at half the time would be lost.
        for (std::size_t i = 0; i < frames; ++i) wet[0][i] = 0.5f * (wet[0][i] + wet[1][i]);
    }
    finish(0, dry[0], {wet[0].data(), frames}, left, at);
    if (!mono) finish(1, dry[1], {wet[1].data(), frames}, right, at);
}

void EchoModule::finish(std::size_t c, std::span<float> dry, std::span<float> wet,
                        std::span<float> out, int at) noexcept {
    Side& side = m_sides[c];
    side.shelves.process(wet);
    if (m_kind.isTape) side.head.process(wet);
    side.dryDrive.process(dry, at);
    scale(dry, m_mix.dry, at);
    scale(wet, m_mix.wet, at);
    if (m_separated.areOn()) return m_separated.write(c, out, dry.data(), wet.data());
    std::ranges::transform(dry, wet, out.begin(), std::plus());
}
