#include "effects/delay/modules/EchoModule.h"

#include "effects/delay/modules/modulePanel.h"

namespace {

constexpr int kStepsPerFlutter = 4;
constexpr float kLeastFlutter = 8.82f, kMostFlutter = 22.05f;  // samples, at any rate

}  // namespace

EchoModule::EchoModule(const EchoModuleKind& kind)
    : SteppedFx(kModuleRows, 2), m_kind(kind), m_echoes(kind.crosses) {
    m_echoes.setGlide(0.00005);
    for (Side& side : m_sides) {
        for (Drive* drive : {&side.dryDrive, &side.wetDrive}) drive->curve.setPreampTube(0);
    }
    onSampleRateChanged();
    setDefaults();
}

void EchoModule::onSampleRateChanged() {
    m_echoes.resize(265041, 6.01f);
    for (Side& side : m_sides) {
        side.dryDrive.dcBlock.setHighPassCutoff(20.0f);
        side.wetDrive.dcBlock.setHighPassCutoff(20.0f);
        side.head.set(kEchoColour);
    }
    applyAll();
}

void EchoModule::onTempoChanged() {
    m_echoes.clear();
    setTime();
}

void EchoModule::reset() {
    SteppedFx::reset();
    m_echoes.clear();
}

std::wstring EchoModule::getParameterText(int32_t index) {
    if (index != Time) return TableFx::getParameterText(index);
    const TimeMode mode = moduleModeOf(value(ModeOfTime));
    if (mode == Free) return fineMsText(1000.0 * moduleFreeSeconds(value(Time)));
    return m_bpm.getDivisionText(static_cast<float>(moduleDivisionAt(mode, value(Time))));
}

void EchoModule::apply(int param, float value) {
    switch (param) {
        case Time:
        case ModeOfTime: return setTime();
        case Feedback:
        case Infinite: return setRepeats();
        case Mix: return setMix(moduleWithin(value));
        case Tone: return m_echoes.setTone(moduleToneHz(moduleWithin(value)));
        case DriveAmount: m_driveTarget = dbToGain(9.0f * value); return;
        case Treble:
        case Bass: return designShelves();
        case DryDrive: m_dryDriveLevel = moduleDriveLevel(value); return;
        case WetDrive: m_wetDriveLevel = moduleDriveLevel(value); return;
    }
}

void EchoModule::setTime() noexcept {
    const TimeMode mode = moduleModeOf(value(ModeOfTime));
    const auto division = static_cast<float>(moduleDivisionAt(mode, value(Time)));
    const double seconds =
        mode == Free ? moduleFreeSeconds(value(Time)) : m_bpm.getDelayTime(division, getTempo());
    m_echoes.setTarget(0, seconds * g_sampleRate);
    m_echoes.setTarget(1, seconds * g_sampleRate * (m_kind.crosses ? 0.5 : 1.0));
}

void EchoModule::setRepeats() noexcept {
    m_echoes.setRepeats(value(Infinite) > 0.5f ? 1.0f : audioTaper(moduleWithin(value(Feedback))));
}

void EchoModule::setMix(float knob) noexcept {
    constexpr float kBothWhole = 0.6f;
    m_wetTarget = std::min(1.0f, knob / kBothWhole);
    m_dryTarget = std::min(1.0f, (1.0f - knob) / (1.0f - kBothWhole));
}

void EchoModule::designShelves() noexcept {
    for (Side& side : m_sides) {
        side.treble.designHighShelf(moduleShelfDb(moduleWithin(value(Treble))), 2500.0f, 2.0f);
        side.bass.designLowShelf(moduleShelfDb(moduleWithin(value(Bass))), 200.0f, 2.0f);
    }
}

double EchoModule::flutter() noexcept {
    return std::uniform_real_distribution(kLeastFlutter, kMostFlutter)(m_random);
}

void EchoModule::plan() noexcept {
    if (m_kind.isTape && m_steps++ % kStepsPerFlutter == 0) m_flutter = {flutter(), flutter()};
    m_echoes.plan(m_flutter[0], m_flutter[1]);
    m_dry.follow(m_dryTarget);
    m_wet.follow(m_wetTarget);
    m_drive += 0.2f * (m_driveTarget - m_drive);
}

void EchoModule::process(const ProcessParam& param) {
    m_outputs = param.ppOutputs;
    SteppedFx::process(param);
}

void EchoModule::play(std::span<float> left, std::span<float> right, int at) noexcept {
    const auto frames = static_cast<int>(left.size());
    const bool mono = right.empty();
    const bool driven = value(DriveSwitch) > 0.5f;
    EchoPair::Sides dry, wet;
    std::ranges::copy(left, dry[0].begin());
    std::ranges::copy(mono ? left : right, dry[1].begin());
    wet = dry;
    for (std::size_t c = 0; c < 2 && driven; ++c) {
        m_sides[c].wetDrive.process(wet[c], frames, m_wetDriveLevel, m_drive);
    }
    m_echoes.process(wet, frames, at);
    if (mono && m_kind.crosses) {
        for (int i = 0; i < frames; ++i) wet[0][i] = 0.5f * (wet[0][i] + wet[1][i]);
    }
    for (std::size_t c = 0; c < (mono ? 1 : 2); ++c) {
        colour(m_sides[c], wet[c], frames);
        if (driven) m_sides[c].dryDrive.process(dry[c], frames, m_dryDriveLevel, m_drive);
        mix(dry[c], wet[c], c == 0 ? left : right, c, at);
    }
}

void EchoModule::Drive::process(Sound& sound, int frames, float level, float gain) noexcept {
    for (int i = 0; i < frames; ++i) sound[i] *= level;
    dcBlock.processHighPass(sound.data(), sound.data(), frames);
    curve.setInputGain(gain);
    curve.processPolynomial(sound.data(), sound.data(), frames);
}

void EchoModule::colour(Side& side, Sound& wet, int frames) noexcept {
    side.treble.process(wet.data(), wet.data(), frames);
    side.bass.process(wet.data(), wet.data(), frames);
    if (m_kind.isTape) side.head.process({wet.data(), static_cast<std::size_t>(frames)});
}

void EchoModule::mix(const Sound& dry, const Sound& wet, std::span<float> out, std::size_t side,
                     int at) noexcept {
    if (value(Separated) > 0.5f) {
        // `out` may be the buffer of another sound, but where it is in the block holds for all.
        const auto done = out.data() - m_outputs[side];
        float* dryOut = m_outputs[2 * side] + done;
        float* wetOut = m_outputs[2 * side + 1] + done;
        for (std::size_t i = 0; i < out.size(); ++i) {
            dryOut[i] = dry[i] * m_dry.at(at + static_cast<int>(i));
            wetOut[i] = wet[i] * m_wet.at(at + static_cast<int>(i));
        }
        return;
    }
    for (std::size_t i = 0; i < out.size(); ++i) {
        const int frame = at + static_cast<int>(i);
        out[i] = dry[i] * m_dry.at(frame) + wet[i] * m_wet.at(frame);
    }
}
