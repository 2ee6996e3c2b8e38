/*
 * Convolves the sound with one of several body responses and shapes it with tone bands and a
 * level. BodyFx does the shared part: prepare computes and scales the response, apply puts it to
 * use, and throughBody returns a convolved copy, which leaves the block dry. BodyImager filters
 * that copy before it is mixed in, while BodySimulator mixes first and filters the sum. A
 * BodyVoice tells them which controls there are, which of them picks the body and how loud each
 * body is.
 */
#include "effects/amps/BodyFx.h"

#include <algorithm>

#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "dsp/math/toInt.h"
#include "effects/circuit/Stage.h"

using stage::dial;

namespace {

// Bodies lie 0.001 apart, with limits halfway between: 0.0024 passes 0.0005 and 0.0015 but not
// 0.0025, so it is body 2. Larger values such as 1.0 end at the last body, negative ones at 0.
int bodyAt(float value) {
    int body = 0;
    while (body < kBodies - 1 && value >= 0.001f * static_cast<float>(body) + 0.0005f) ++body;
    return body;
}
std::wstring bodyText(float value) { return kBodyNames[bodyAt(value)]; }

/// 12 dB down to 12 dB up.
constexpr float decibels(float value) { return 24.0f * value - 12.0f; }
std::wstring decibelText(float value) { return formatWide(L"%1.1fdB", decibels(value)); }

constexpr auto kBodyCodes = makeCodes<kBodies>();

constexpr ParamRow level(const char* name, const char* label, float initial) {
    return {.label = label,
            .initial = initial,
            .control = Control::CentredKnob,
            .text = decibelText,
            .given = decibelText,
            .name = name};
}
constexpr ParamRow bodyList(const char* name, const char* label, ParamText text) {
    return {.label = label,
            .initial = 1.0f,
            .control = Control::List,
            .text = text,
            .given = bodyText,
            .stops = kBodyCodes,
            .name = name};
}

// clang-format off
enum Imager { Volume, OldBody, Blend, Low, Middle, High };
constexpr ParamRow kImagerControls[] = {
    level("Knob",    "Volume", 0.7f).startingAt(0.56f),
    bodyList("Knob", "Body",   bodyText),
    dial("Knob",     "Blend",  0.7f),
    level("Knob",    "Low",    0.6f),
    level("Knob",    "Middle", 0.4f),
    level("Knob",    "High",   0.6f),
};
// The first one has its body twice: the old place passes its value on.
constexpr ParamRow kFirstImagerControls[] = {
    kImagerControls[Volume],
    {.label = "", .initial = 0.0f, .control = Control::Hidden, .text = bodyText, .given = bodyText,
     .name = "Knob"},
    kImagerControls[Blend],
    kImagerControls[Low],
    kImagerControls[Middle],
    kImagerControls[High],
    kImagerControls[OldBody],
};
constexpr auto kSoftAuraControls = startingAt(kImagerControls, "Volume", 0.54f);

enum Simulator { Body, Mid, Top, Presence, StringEnhance, GuitarType };
constexpr ParamRow kSimulatorControls[] = {
    dial("Body",           "Body",     0.6f),
    level("Mid",           "Middle",   0.4f),
    level("Top",           "Top",      0.6f),
    level("Presence",      "Volume",   0.6f).startingAt(0.08f),
    dial("StringEnhance",  "Strings",  0.7f),
    bodyList("GuitarType", "Guitar",   text::tenths),
};
// Found by its label: in this table "Volume" is the Presence row.
constexpr auto kSoftStringsControls = startingAt(kSimulatorControls, "Volume", 0.415f);
// clang-format on

}  // namespace

// clang-format off
constexpr BodyVoice ampAcousticImg =       {kFirstImagerControls, 6, {1.0f, 0.8f, 0.8f, 0.4f, 0.8f, 0.8f}};
// The number after the controls is the place of the body list: 1 here, 5 for the simulators and 6
// in the first imager's table, where the list comes last.
constexpr BodyVoice ampAcousticImgAura =   {kImagerControls,      1, {1.0f, 0.8f, 0.8f, 0.4f, 0.8f, 0.8f}};
constexpr BodyVoice ampAcousticImgUlvo2 =  {kSoftAuraControls,    1, {0.2f, 0.225f, 0.375f, 0.29f, 0.34f, 0.2f}, 448, true, 1.0f, 12.5f};
constexpr BodyVoice ampAcousticPro =       {kSimulatorControls,   5, {1.0f, 0.8f, 0.8f, 0.4f, 0.8f, 0.8f}, 453, false, 2.0f};
constexpr BodyVoice ampAcousticSimVantle = {kSimulatorControls,   5, {1.0f, 0.8f, 0.8f, 0.4f, 0.8f, 0.8f}, 453, false, 2.0f};
constexpr BodyVoice ampAcousticSimUlvo2 =  {kSoftStringsControls, 5,
    {0.17782794f, 0.17782794f, 0.12589255f, 0.063095726f, 0.044668358f, 0.063095726f}, 448, true, 1.0f, 20.0f};
// clang-format on

BodyFx::BodyFx(const BodyVoice& voice, BodySet set)
    : AmpFx(voice.controls), m_voice(voice), m_set(set) {
    m_answer.reserve(1024);
}

void BodyFx::onSampleRateChanged() {
    for (int i = 0; i < getParameterCount(); ++i) {
        // The hidden row would pass its own stored value on and so replace the body that was
        // chosen.
        if (parameterRows()[i].control != Control::Hidden) setParameter(i, value(i));
    }
}

float BodyFx::levelOf(float body) const noexcept {
    return m_voice.levels[bodyAt(body)] * dbToGain(m_voice.makeUpDb);
}

void BodyFx::prepare(int param, float value) {
    if (param != m_voice.bodyParam) return;
    std::vector<float> response = bodyResponse(m_set, bodyAt(value), m_voice.samples);
    // With the level inside the response, a new body and its level take effect together, in
    // m_body.apply.
    for (float& sample : response) sample *= levelOf(value);
    m_body.prepare(response);
}

void BodyFx::apply(int param, float) {
    if (param == m_voice.bodyParam) m_body.apply();
}

std::span<float> BodyFx::throughBody(std::span<const float> block) noexcept {
    m_answer.resize(static_cast<int32_t>(block.size()));
    std::ranges::copy(block, m_answer.buffer());
    m_body.process(m_answer.span());
    return m_answer.span();
}

BodyImager::BodyImager(const BodyVoice& voice) : BodyFx(voice, BodySet::Imager) { setDefaults(); }

/// The old place prepares the response for the new one, to which it passes its value under the
/// lock.
void BodyImager::prepare(int param, float value) {
    // For the first imager, a value for 1 prepares the response of 6. When apply then sets 6, the
    // flag keeps it from being computed again.
    if (!m_isPassingOn) BodyFx::prepare(param == OldBody ? voice().bodyParam : param, value);
}

void BodyImager::apply(int param, float given) {
    BodyFx::apply(param, given);
    const float value = std::clamp(given, 0.0f, 1.0f);
    switch (param) {
        case Volume: return m_volume.set(dbToGain(decibels(value)));
        case OldBody:
            m_isPassingOn = true;
            // Where the body list itself stands at 1, nothing is passed on: BodyFx::apply has done
            // the work, and the call would repeat itself without end.
            if (voice().bodyParam != OldBody) setParameter(voice().bodyParam, given);
            m_isPassingOn = false;
            return;
        case Blend: return m_mix.setShare(value);
        case Low: return m_low.designPeaking(decibels(value), 82.0f, 1.0f);
        case Middle: return m_middle.designPeaking(decibels(value), 700.0f, 1.0f);
        case High: return m_high.designPeaking(decibels(value), 4500.0f, 1.0f);
    }
}

void BodyImager::run(std::span<float> block) noexcept {
    const std::span<float> wet = throughBody(block);
    const auto frames = static_cast<int32_t>(wet.size());
    // Only the body's part goes through the bands; the dry block joins after them, and the volume
    // scales both.
    for (FiltBiquad* band : {&m_low, &m_middle, &m_high}) {
        band->process(wet.data(), wet.data(), frames);
    }
    m_mix.add(block, wet.data());
    m_volume.scale(block);
}

BodySimulator::BodySimulator(const BodyVoice& voice) : BodyFx(voice, BodySet::Simulator) {
    // The fixed filters have no control, so setDefaults alone wouldn't design them.
    onSampleRateChanged();
    setDefaults();
}

void BodySimulator::onSampleRateChanged() {
    m_air.designPeaking(30.0f, 10500.0f, 0.3f);
    m_warmth.designLowShelf(10.0f, 135.0f, 4.0f);
    m_chest.designLowShelf(4.0f, 350.0f, 4.0f);
    BodyFx::onSampleRateChanged();
}

void BodySimulator::apply(int param, float given) {
    BodyFx::apply(param, given);
    const float value = std::clamp(given, 0.0f, 1.0f);
    switch (param) {
        case Body:
        case GuitarType: {
            // Both controls lead here and given belongs to just one of them, so both are read
            // back; they must be stored before apply runs.
            const float blend = std::clamp(this->value(Body), 0.0f, 1.0f);
            const float direct = voice().isGentle ? levelOf(this->value(GuitarType)) : 1.0f;
            // A blend of 0.6 gives 0.7 and 0.6. A gentle voice scales the direct sound by the
            // body's own level, as prepare did with the response.
            return m_mix.set(direct * (1.0f - 0.5f * blend), blend);
        }
        case Mid: return m_middle.designPeaking(decibels(value), 700.0f, 1.0f);
        case Top: return m_top.designPeaking(decibels(value), 10500.0f, 0.7f);
        case Presence: return m_presence.set(voice().gain * dbToGain(decibels(value)));
        // Half the range of the other knobs: 6 dB down to 6 dB up.
        case StringEnhance: return m_strings.designPeaking(0.5f * decibels(value), 6000.0f, 2.0f);
    }
}

void BodySimulator::run(std::span<float> block) noexcept {
    // The argument is evaluated before add runs, so the body still gets the dry block.
    m_mix.add(block, throughBody(block).data());
    const auto frames = static_cast<int32_t>(block.size());
    for (FiltBiquad* filter : {&m_top, &m_air, &m_warmth, &m_chest, &m_middle, &m_strings}) {
        filter->process(block.data(), block.data(), frames);
    }
    m_presence.scale(block);
}
