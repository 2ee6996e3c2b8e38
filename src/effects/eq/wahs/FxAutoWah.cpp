/*
 * Sweeps a band-pass up and down with a slow wave, whatever is played. For each part of a block,
 * advance writes the phases of the wave, toPath turns them into frequencies between two gliding
 * limits, and the filtered copy is mixed with the dry sound. The phase is kept between parts, so
 * the wave runs on without a break.
 */
#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/SweptFilter.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/sine.h"
#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"

namespace {

// Indexes the rows of kControls, so both have the same order.
enum Param { Rate, Depth, Base, Mix };

constexpr ParamRow kControls[] = {{"Rate", 0.4f}, {"Depth", 0.6f}, {"Base", 0.4f}, {"Mix", 0.4f}};

/// A raised cosine from the top frequency, at phase 0, down to the base and back.
HOT_LOOP void toPath(const float* __restrict phases, const float* __restrict baseHz,
                     const float* __restrict topHz, std::size_t frames,
                     SweptFilter::Path& __restrict path) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        // Phase 0 gives height 1, a quarter turn 0.5 and half a turn 0, the base.
        const float height = 0.5f + 0.5f * cosineOfTurns(phases[i]);
        path.hz[i] = baseHz[i] + (topHz[i] - baseHz[i]) * height;
        path.q[i] = 2.0f;
    }
}

/// A band-pass that an LFO sweeps.
class FxAutoWah final : public TableFx {
public:
    FxAutoWah() : TableFx(kControls) { setDefaults(); }

private:
    void apply(int, float) override {
        // One change sets everything, because the base also shifts the top.
        const float baseHz = 300.0f * turned(value(Base)) + 200.0f, mix = turned(value(Mix));
        m_rateHz = 9.92f * tapered(value(Rate)) + 0.08f;
        m_baseHz.set(baseHz);
        // A depth of 0 puts the top on the base, and the sweep stands still. Base 0.4 and depth
        // 0.6 sweep between 320 and 1088 Hz.
        m_topHz.set(std::lerp(baseHz, 1600.0f, turned(value(Depth))));
        // The wet sound gets twice the knob: 0.4 mixes 0.6 dry with 0.8 wet.
        m_mix.set(1.0f - mix, 2.0f * mix);
    }

    void run(std::span<float> block) noexcept override {
        inParts<SweptFilter::kLongest>(block, [this](std::span<float> part) { runPart(part); });
    }

    void runPart(std::span<float> sound) noexcept {
        const std::size_t frames = sound.size();
        SweptFilter::Curve phases, baseHz, topHz, wet;
        advance({phases.data(), frames});
        m_baseHz.fill({baseHz.data(), frames});
        m_topHz.fill({topHz.data(), frames});
        SweptFilter::Path path;
        toPath(phases.data(), baseHz.data(), topHz.data(), frames, path);

        std::ranges::copy(sound, wet.begin());
        m_filter.processBandPass(wet.data(), static_cast<int>(frames), path);
        m_mix.add(sound, wet.data());
    }

    /// Every period lasts a whole number of samples.
    void advance(std::span<float> phases) noexcept {
        // Worked out for each part, so a new sample rate or speed takes effect without further
        // setup.
        const double step = static_cast<double>(m_rateHz) / g_sampleRate;
        double turns = m_turns;
        for (float& phase : phases) {
            phase = static_cast<float>(turns);
            turns += step;
            if (turns >= 1.0) [[unlikely]]
                turns = 0.0;
        }
        m_turns = turns;
    }

    float m_rateHz = 0.0f;
    double m_turns = 0.0;  // the phase of the LFO
    Glide m_baseHz, m_topHz{0.045f};
    MixGlide m_mix;
    SweptFilter m_filter;
};

constexpr EffectEntry kEffects[] = {
    {"AutoWah01", make<FxAutoWah>, Category::FILT, "Rocking Wah", "Auto-wah, moved by a slow wave",
     Figure::Wah},
};

}  // namespace

std::span<const EffectEntry> autoWahEffects() { return kEffects; }
