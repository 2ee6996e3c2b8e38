#include "core/text/formatWide.h"
#include "dsp/delay/DelayBPM.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/pitch/harmonizer/HarmonyVoice.h"
#include "effects/pitch/harmonizer/harmonizerRows.h"

namespace {

using namespace harmonizer;

/// Four voices that follow the note played within a key. They sound after a quarter, a half, three
/// quarters and all of the delay time.
class FxDelayHarmonizer final : public SteppedFx {
public:
    FxDelayHarmonizer() : SteppedFx(rows(), 2) {
        setDefaults();
        onSampleRateChanged();
    }

    std::wstring getParameterText(int32_t index) override {
        if (!has(index)) return L"empty";
        const std::wstring own = panelText(index, value(index));
        return own.empty() ? TableFx::getParameterText(index) : own;
    }
    std::wstring getParameterText(int32_t index, float value) override {
        return index == Key ? panelText(index, value) : TableFx::getParameterText(index, value);
    }
    std::wstring panelText(int32_t index, float given) override {
        if (index == Key) return keyOf(given, value(Scale)).name();
        if (index != Time) return {};
        return isSynced() ? m_divisions.getDivisionText(given)
                          : formatWide(L"%1.0f ms", 1000.0f * freeSeconds(given));
    }

    void onSampleRateChanged() override {
        for (HarmonyVoice& voice : m_voices) voice.onSampleRateChanged();
    }
    void onTempoChanged() override { apply(Time, value(Time)); }
    void reset() override {
        SteppedFx::reset();
        for (HarmonyVoice& voice : m_voices) voice.reset();
    }

private:
    bool isSynced() const noexcept { return value(Sync) >= 0.5f; }
    float valueOf(int voice, VoiceParam param) const noexcept {
        return value(FirstVoice + voice * kPerVoice + param);
    }

    void apply(int, float) override {
        m_seconds = isSynced() ? m_divisions.getDelayTime(value(Time), getTempo())
                               : freeSeconds(value(Time));
        m_swing = 0.999f * swingOf(value(Swing));
        m_feedback = tapered(value(Feedback));
        m_mix.set(turned(value(Mix)));
        const KeyOfVoices key = keyOf(value(Key), value(Scale));
        for (int v = 0; v < kVoices; ++v) {
            m_voices[v].engine().setHarmony(
                {key.root, key.isMinor ? Harmony::Minor : Harmony::Major,
                 intervalOf(valueOf(v, Interval)), octaveOf(valueOf(v, Octave))});
        }
    }

    void plan() noexcept override {
        const float quarter = 0.25f * m_seconds * g_sampleRate;
        const float heardHz = m_voices[0].engine().getDetectedFrequency();
        for (int v = 0; v < kVoices; ++v) {
            const float quarters = static_cast<float>(v + 1) + (v % 2 == 0 ? m_swing : 0.0f);
            m_voices[v].plan(turned(valueOf(v, Level)), quarters * quarter, m_feedback);
            m_voices[v].engine().setExternalFrequency(heardHz);
        }
        m_mix.plan();
    }

    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        const auto frames = static_cast<int>(left.size());
        const std::span<const float> other = right.empty() ? left : right;
        StepBuffer mono, sum = {};
        for (int i = 0; i < frames; ++i) mono[i] = 0.5f * (left[i] + other[i]);
        for (HarmonyVoice& voice : m_voices)
            voice.play({mono.data(), left.size()}, {sum.data(), left.size()}, at);
        for (const std::span<float> sound : {left, right}) m_mix.add(sound, sum.data(), at);
    }

    std::array<HarmonyVoice, kVoices> m_voices{HarmonyVoice(0), HarmonyVoice(1), HarmonyVoice(2),
                                               HarmonyVoice(3)};
    DelayBPM m_divisions;
    float m_seconds = 0.0f;
    float m_swing = 0.0f;  // in quarters of the time
    float m_feedback = 0.0f;
    MixGlide m_mix;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    startingSofter(1.5f, {"Ulvo2.DelayHarmonizer", make<FxDelayHarmonizer>, Category::MOD, "Four Voices", "Harmonizer in a key, with echoes", Figure::Harmony}),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> harmonizerEffects() { return kEffects; }
