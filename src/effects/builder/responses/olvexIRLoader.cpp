/*
 * Plays stereo sound through a loaded impulse response, a delay and two end cuts, then mixes it
 * with the input. The loaded floats stay as they came; each channel gets taps made from them for
 * the Length knob and the current sample rate. These are made in prepare and prepareBinaryData and
 * wait until apply or setBinaryData swaps them in.
 */
#include "effects/builder/responses/olvexIRLoader.h"

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "dsp/math/toInt.h"
#include "effects/builder/responses/responseRate.h"
#include "effects/builder/texts.h"

namespace {

// The order is that of kRows, spare rows included.
enum Param { Mix, LowCut, Spare1, HighCut, Spare2, Gain, Delay, Length, ResponseRate };

constexpr float kLongestDelayMs = 20.0f;

// Uses the formula of the filter itself, so the text and the sound agree.
std::wstring lowCutText(float value) {
    if (value == 0.0f) return L"off";
    return value == 1.0f ? L"700Hz" : formatWide(L"%1.1fHz", EndCuts::lowHz(value));
}
std::wstring highCutText(float value) {
    return value == 1.0f ? L"off" : formatWide(L"%1.1fkHz", 0.001f * EndCuts::highHz(value));
}
std::wstring delayText(float value) { return formatWide(L"%1.1fms", kLongestDelayMs * value); }

constexpr ParamRow kRows[] = {
    stageKnob("Mix", 1.0f, text::percent),
    stageKnob("Low Cut", 0.0f, lowCutText),
    spareRow(0.0f),
    stageKnob("High Cut", 1.0f, highCutText),
    spareRow(0.0f),
    stageKnob("Gain", 0.4f, text::decibels<-24, 6>),
    stageKnob("Delay", 0.0f, delayText),
    stageKnob("Length", 1.0f, text::percent),
    {.label = "Response Rate", .initial = -1.0f, .control = Control::Hidden},  // in Hz
};

}  // namespace

olvexIRLoader::olvexIRLoader() : StereoFx(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexIRLoader::onSampleRateChanged() {
    for (Channel& channel : m_channels) {
        // Holds 21 ms, one more than the longest delay, so that reading between two samples stays
        // inside at the full 20 ms.
        channel.past.resize(0.001f * kLongestDelayMs + 0.001f, g_sampleRate);
    }
    // The delay is set in samples, so it has to be worked out again for the new rate.
    applyAll();
}

void olvexIRLoader::prepareResponse(std::span<const float> loaded, float lengthKnob, float rateHz) {
    // From 64 taps at 0 to 2048 at 1; where turned gives 0.5 it is 1056.
    const auto length = static_cast<std::size_t>(toInt(turned(lengthKnob) * 1984.0 + 64.0));
    const std::vector<float> taps = atCurrentRate(loaded, rateHz, length);
    for (Channel& channel : m_channels) channel.response.prepare(taps);
}

void olvexIRLoader::prepare(int param, float value) {
    // The changing value comes as the argument and the other one from its stored parameter.
    if (param == Length) prepareResponse(m_loaded.floats(), value, this->value(ResponseRate));
    if (param == ResponseRate) prepareResponse(m_loaded.floats(), this->value(Length), value);
}

void olvexIRLoader::prepareBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0 || !m_loaded.prepare(data, size)) return;
    // The new floats are still waiting, so the taps are made from next, not from floats.
    prepareResponse(m_loaded.next(), value(Length), value(ResponseRate));
}

bool olvexIRLoader::setBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0) return false;
    if (!m_loaded.isReady()) prepareBinaryData(dataId, data, size);
    if (!m_loaded.isReady()) return false;
    m_loaded.apply();
    // Swapped along with m_loaded, so a later turn of Length starts from the response that is
    // heard.
    for (Channel& channel : m_channels) channel.response.apply();
    return true;
}

void olvexIRLoader::apply(int param, float value) {
    for (Channel& channel : m_channels) {
        switch (param) {
            case Mix:
            case Gain:
                channel.mix.setShare(turned(this->value(Mix)),
                                     dbToGain(30.0f * turned(this->value(Gain)) - 24.0f));
                break;
            case LowCut: channel.cuts.setLow(value); break;
            case HighCut: channel.cuts.setHigh(value); break;
            case Delay:
                // In samples: the full 20 ms are 960 at 48 kHz.
                channel.delay.set(0.001f * kLongestDelayMs * turned(value) * g_sampleRate);
                break;
            case Length:
            case ResponseRate: channel.response.apply(); break;
        }
    }
}

void olvexIRLoader::run(std::span<float> left, std::span<float> right) noexcept {
    m_channels[0].process(left);
    m_channels[1].process(right);
}

void olvexIRLoader::Channel::process(std::span<float> block) noexcept {
    // The two buffers below hold 256 samples, so the parts may not be longer.
    inParts<256>(block, [this](std::span<float> part) {
        std::array<float, 256> before, delays;
        std::ranges::copy(part, before.begin());
        response.process(part);
        // One delay for each sample, so that it can change within a part.
        delay.fill({delays.data(), part.size()});
        for (std::size_t i = 0; i < part.size(); ++i) {
            // Written before reading, so that the shortest delay can reach the current sample.
            past.write(part[i]);
            part[i] = past.readLinear(delays[i]);
        }
        // The input was copied before this, so the cuts touch only the share that went through the
        // response.
        cuts.process(part);
        mix.process(part, before.data());
    });
}
