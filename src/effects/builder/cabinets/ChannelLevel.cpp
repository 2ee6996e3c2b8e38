/*
 * Turns the position of a fader into a gain and into the decibels shown for it.
 */
#include "effects/builder/cabinets/ChannelLevel.h"

#include "core/text/formatWide.h"
#include "dsp/math/gain.h"

namespace {

constexpr float kEndOfLine = 0.25f;  // below, the gain itself is proportional to the knob

// The three pieces meet without a jump: at 0.25 the gain is 0.25 * 0.004 = 0.001, which is -60 dB,
// 0.5 gives -15 dB and 1 gives +15.
float decibelsAt(float knob) noexcept {
    if (knob > 0.5f) return (knob - 0.5f) * 60.0f - 15.0f;
    if (knob > kEndOfLine) return (knob - kEndOfLine) * 180.0f - 60.0f;
    return std::max(-120.0f, gainToDb(knob * 0.004f));
}

}  // namespace

float ChannelLevel::gainAt(float knob) noexcept {
    const float held = std::clamp(knob, 0.0f, 1.0f);
    return held > kEndOfLine ? dbToGain(decibelsAt(held)) : held * 0.004f;
}

std::wstring ChannelLevel::textAt(float knob) {
    return knob > 0.0f ? formatWide(L"%1.1f dB", decibelsAt(knob)) : L"-Inf dB";
}
