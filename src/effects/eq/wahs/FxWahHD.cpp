/*
 * Plays a wah whose pedal is moved by the foot, by a wave or by the playing. For each part of a
 * block, m_pedal turns the dry sound into pedal positions; a copy then passes the tube, two tone
 * bells and the swept filter, and is mixed with the dry sound. toPath translates positions into
 * frequency, Q and amplitude for the chosen type and voice. Type and voice travel together as one
 * choice, so the crossfade can tell sweep which sound it is to play.
 */
#include "effects/eq/wahs/FxWahHD.h"

#include <algorithm>

#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/powers.h"
#include "dsp/math/toInt.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"

namespace {

// Indexes kTypes and is compared with the codes of the Type row, so the order of all three must
// agree.
enum Type { LowPass, BandPass, Peak };

/// Resonance and gain of a type, and how they change as the pedal goes down: with the way itself,
/// with one that is fast at the start, and with one in between.
struct TypeSound {
    // The low-pass goes from a Q of 8.5 at the heel to about 3.5 at the toe, since `fast` ends
    // close to 1. The resonance knob multiplies this later.
    float q, qByWay, qByFast, qByMiddle;
    // Height of the peak. The band-pass starts at 40 dB and ends near 32 dB.
    float db, dbByFast;
    // Gain behind the filter. 0.1 takes 20 dB off the band-pass, which leaves 20 dB at the heel
    // and about 12 dB at the toe.
    float level;
};

struct Voice {
    float lowestHz;
    float highestHz;
    float peakDb;  // of the low-pass alone, at the highest frequency
};

// clang-format off
constexpr TypeSound kTypes[] = {
    // q    way    fast   middle  dB  fast  level
    {8.5f,  0.0f, -5.0f,  0.0f,   0,   0,   1.0f},
    {0.4f, -0.1f,  0.0f,  0.0f,  40,  -8,   0.1f},
    {2.0f,  0.0f,  0.0f, -1.5f,  20,  -8,   1.0f},
};
constexpr Voice kVoices[] = {
    {200, 1000, 12}, {320, 1280, 10}, {450, 1620, 9}, {600, 1860, 8}, {400, 2400, 2}, {200, 2600, 2},
};

// In the order of the rows of kControls; apply receives these as indexes.
enum Param {
    TypeOf, VoiceOf, Resonance, Low, High, BoostGain, BoostOn, Source, Foot, Speed, Touch, Mix,
};

// Clamped because the result indexes kTypes. A code above 2 plays as the peak.
int typeOf(float value) noexcept { return std::clamp(codeIndex(value), 0, 2); }
// 6 is the number of entries in kVoices, which the result indexes.
int voiceOf(float value) noexcept { return nearestCode(value, 6); }
WahPedal::Source sourceOf(float value) noexcept {
    // Three zones for the stops of a list: 1.0 is Touch, 0.5 is Wave and 0 is Foot.
    return value > 0.8f ? WahPedal::Touch : value > 0.4f ? WahPedal::Wave : WahPedal::Foot;
}
float speedOf(float value) noexcept { return 1.8f * tapered(value) + 0.2f; }

std::wstring typeText(float value) {
    const int32_t code = codeIndex(value);
    return code == LowPass ? L"LPF" : code == BandPass ? L"BPF" : code == Peak ? L"PKF" : L"error";
}
std::wstring voiceText(float value) { return formatWide(L"%d", voiceOf(value) + 1); }
std::wstring percentText(float value) { return formatWide(L"%1.0f", 100.0f * value); }
std::wstring toneText(float value) { return formatWide(L"%1.1f dB", 30.0f * value - 15.0f); }
std::wstring boostText(float value) { return value > 0.5f ? L"Boost ON" : L"Boost OFF"; }
std::wstring sourceText(float value) {
    constexpr const wchar_t* kNames[] = {L"MANUAL", L"LFO", L"ENVELOPE"};
    // The names have to stand in the numeric order of WahPedal::Source.
    return kNames[sourceOf(value)];
}
std::wstring speedText(float value) { return formatWide(L"%1.2f Hz", speedOf(value)); }
std::wstring mixText(float value) {
    return formatWide(L"Dry %1.0f%%  Wet %1.0f%%", 100.0f * dryAt(value), 100.0f * wetAt(value));
}

constexpr auto kTypeCodes = makeCodes<3>();
constexpr auto kVoiceCodes = makeCodes<6>();

constexpr ParamRow kControls[] = {
    {"Type",      0.001f, Control::List,        typeText,    typeText,    1, kTypeCodes},
    {"Voice",     0.002f, Control::SteppedKnob, voiceText,   voiceText,   1, kVoiceCodes},
    {"Resonance", 0.5f,   Control::Knob,        percentText, percentText},
    {"Low",       0.5f,   Control::CentredKnob, toneText,    toneText},
    {"High",      0.5f,   Control::CentredKnob, toneText,    toneText},
    ParamRow{"Boost", 0.3f}.startingAt(0.1f),
    {"Boost On",  1.0f,   Control::Switch,      boostText,   boostText,   1},
    {"Moved By",  1.0f,   Control::List,        sourceText,  sourceText,  1, kThreeStops},
    ParamRow{"Pedal", 0.0f}.movedBy(kWah),
    {"Speed",     0.5f,   Control::Knob,        speedText,   speedText},
    {"Touch",     0.6f},
    {"Mix",       1.0f,   Control::Knob,        mixText,     mixText},
};
constexpr MeterRow kMeters[] = {{.label = "Sweep", .dataId = 0, .empty = 0.0f, .full = 1.0f, .text = nullptr}};
// clang-format on

/// Where the filter stands when the pedal is at `positions`.
HOT_LOOP void toPath(const float* __restrict positions, int frames, const TypeSound type,
                     const Voice voice, SweptFilter::Path& __restrict path) noexcept {
    // log2(10) / 40. Two to the power of this times the decibels is the root of the gain: 40 dB
    // gives 2^3.32 = 10, where the gain itself is 100.
    constexpr float kOctavesPerDb = 0.083048202f;  // of the root of the gain
    for (int i = 0; i < frames; ++i) {
        // Keeps the logarithm below away from zero when the pedal is fully up.
        const float p = positions[i] + 1e-9f;
        const float t = p * (0.37623838f + p * (0.31467932f + p * (0.16335705f + p * 0.1445363f)));
        // Raises t to the power of 1.3. The way lags behind the pedal: at p = 0.5, t is about
        // 0.296 and the way about 0.206, so the first voice stands near 365 Hz and not at 600 Hz.
        const float way = fastExp2(1.3f * fastLog2(t));
        // At a way of 0.206 this is already about 0.6, and `middle` below about 0.37. Both start
        // at 0 and end close to 1.
        const float fast =
            way * (4.2198055f + way * (-7.5541689f + way * (6.5048833f + way * -2.1706966f)));
        const float middle =
            way * (2.1152706f + way * (-1.8343599f + way * (0.94106282f + way * -0.22107451f)));
        path.hz[i] = voice.lowestHz + way * (voice.highestHz - voice.lowestHz);
        path.q[i] = type.q + type.qByWay * way + type.qByFast * fast + type.qByMiddle * middle;
        path.amplitude[i] = fastExp2(kOctavesPerDb * (type.db + type.dbByFast * fast));
    }
}

}  // namespace

FxWahHD::FxWahHD() : MeteredFx(kControls) {
    constexpr int32_t k12AX7 = 0;
    m_tube.setPreampTube(k12AX7);
    m_tube.setOutputGain(0.5f);
    onSampleRateChanged();
    setDefaults();
}

void FxWahHD::onSampleRateChanged() {
    m_pedal.onSampleRateChanged();
    for (FiltOnePole* filter : {&m_beforeTube, &m_behindTube}) filter->setHighPassCutoff(20.0f);
    // One bell for each voice, at the top of its range. sweep uses them for the low-pass only.
    for (std::size_t i = 0; i < m_peaks.size(); ++i) {
        m_peaks[i].designPeaking(kVoices[i].peakDb, kVoices[i].highestHz, 1.0f);
    }
    // The tone bells are designed in apply, so they need this to fit the new rate.
    applyAll();
}

void FxWahHD::reset() {
    m_pedal.reset();
    m_filter.clear();
}

std::span<const MeterRow> FxWahHD::meterRows() const { return kMeters; }

void FxWahHD::apply(int param, float value) {
    // The stepped parameters below use the raw value, because their own functions sort it into
    // codes or zones.
    const float knob = std::clamp(value, 0.0f, 1.0f);
    switch (param) {
        case TypeOf:
            m_chosen.type = typeOf(value);
            m_filter.choose(m_chosen);
            // Range and level of the resonance depend on the type, so the knob is worked out
            // again. This has to follow the new m_chosen.type, which setResonance reads.
            setResonance(std::clamp(this->value(Resonance), 0.0f, 1.0f));
            break;
        case VoiceOf:
            m_chosen.voice = voiceOf(value);
            m_filter.choose(m_chosen);
            break;
        case Resonance: setResonance(knob); break;
        case Low: m_low.designPeaking(30.0f * knob - 15.0f, 100.0f, 1.0f); break;
        case High: m_high.designPeaking(30.0f * knob - 15.0f, 3000.0f, 1.0f); break;
        // From -3 to +9 dB, with 0 dB at a quarter of the knob.
        case BoostGain: m_boostGain.set(dbToGain(12.0f * knob - 3.0f)); break;
        case BoostOn: m_boost.setShare(value > 0.5f ? 1.0f : 0.0f); break;
        case Source: m_pedal.setSource(sourceOf(value)); break;
        case Foot: m_pedal.setFoot(knob); break;
        case Speed: m_pedal.setWaveHz(speedOf(knob)); break;
        // From 8 to 17 dB.
        case Touch: m_pedal.setSensitivity(dbToGain(9.0f * knob + 8.0f)); break;
        case Mix: m_mix.set(knob); break;
    }
}

void FxWahHD::setResonance(float knob) noexcept {
    const float way = tapered(knob);
    // A factor for the Q from toPath: 0.5 to 3 for the low-pass, 0.7 to 4 for the others, as the
    // way goes from 0 to 1. Those others also get -1 to +6 dB of level.
    m_resonance.set(m_chosen.type == LowPass ? 2.5f * way + 0.5f : 3.3f * way + 0.7f);
    m_level.set(m_chosen.type == LowPass ? 1.0f : dbToGain(7.0f * way - 1.0f));
}

void FxWahHD::run(std::span<float> block) noexcept {
    inParts<SweptFilter::kLongest>(block, [this](std::span<float> part) { runPart(part); });
}

void FxWahHD::runPart(std::span<float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    SweptFilter::Curve positions, resonances, wet;
    // Reads the dry sound, so tube and tone bells don't influence how far the playing moves the
    // pedal.
    m_pedal.follow(sound, positions.data());

    std::ranges::copy(sound, wet.begin());
    boost({wet.data(), sound.size()});
    m_low.process(wet.data(), wet.data(), frames);
    m_high.process(wet.data(), wet.data(), frames);

    // Filled once for each part, ahead of the callback, so that the glide doesn't move on again if
    // sweep is called more than once.
    m_resonance.fill({resonances.data(), sound.size()});
    m_filter.process({wet.data(), sound.size()},
                     [&](Choice chosen, SweptFilter& filter, auto swept) {
                         sweep(chosen, filter, swept, positions.data(), resonances.data());
                     });

    m_level.scale({wet.data(), sound.size()});
    m_mix.add(sound, wet.data());
}

void FxWahHD::sweep(Choice chosen, SweptFilter& filter, std::span<float> sound,
                    const float* positions, const float* resonances) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    SweptFilter::Path path;
    toPath(positions, frames, kTypes[chosen.type], kVoices[chosen.voice], path);
    // Multiplied, so the resonance knob keeps the shape that the type gives Q over the way of the
    // pedal.
    for (int32_t i = 0; i < frames; ++i) path.q[i] *= resonances[i];
    if (chosen.type == LowPass) {
        // Each voice has its own bell, so a fade between two voices doesn't mix up the states of
        // their bells.
        m_peaks[chosen.voice].process(sound.data(), sound.data(), frames);
        filter.processLowPass(sound.data(), frames, path);
    } else {
        filter.processPeaking(sound.data(), frames, path);
    }
    const float level = kTypes[chosen.type].level;
    for (float& sample : sound) sample *= level;
}

/// A tube in front of the filter. It turns the sound upside down.
void FxWahHD::boost(std::span<float> sound) noexcept {
    // With the boost fully off the sound stays as it is, and the tube and its two filters stand
    // still.
    if (m_boost.isDry()) return;
    const auto frames = static_cast<int32_t>(sound.size());
    SweptFilter::Curve driven;
    std::ranges::copy(sound, driven.begin());
    m_boostGain.scale({driven.data(), sound.size()});
    m_beforeTube.processHighPass(driven.data(), driven.data(), frames);
    m_tube.processPolynomial(driven.data(), driven.data(), frames);
    // Takes out the constant offset that a lopsided curve adds to the sound.
    m_behindTube.processHighPass(driven.data(), driven.data(), frames);
    m_boost.add(sound, driven.data());
}
