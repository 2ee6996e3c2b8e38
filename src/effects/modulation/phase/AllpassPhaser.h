#pragma once

#include <array>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "effects/modulation/UnitFx.h"

/// What makes a phaser or a vibe; knobs turn some of it.
struct PhaserSound {
    float rateHz = 0.5f;
    /// Where a stage turns the phase by a quarter, in the middle of the sweep.
    float middleHz = 600.0f;
    float octaves = 1.5f;  // each way
    float feedback = 0.0f;
    float mix = 0.5f;  // 0 dry, 1 wet
    float level = 1.0f;
    float pairs = 2.0f;  // of stages, up to 6: three make a phaser of six stages
    float shape = Lfo::Sine;
    float sync = 0.0f;
    float lamp = 0.0f;  // the LFO feeds a lamp, which needs its time to glow and to fade
    float glowSeconds = 0.012f, fadeSeconds = 0.035f;
    /// The stages, four by four, as multiples of the swept frequency.
    std::array<float, 4> spread = {1.0f, 1.0f, 1.0f, 1.0f};
};
using PhaserUnit = Unit<PhaserSound>;
using PhaserTurn = Turn<PhaserSound>;

/// A row of all-pass filters, swept by an LFO: where they turn the phase by half, the sound
/// and the dry one cancel out.
class AllpassPhaser final : public UnitFx<PhaserSound> {
public:
    explicit AllpassPhaser(const PhaserUnit& unit);
    void reset() override;

private:
    static constexpr std::size_t kMostPairs = 6;
    struct Pair {
        float first = 0.0f, second = 0.0f;
    };
    struct Row {
        std::array<Pair, kMostPairs> states = {};
        float last = 0.0f;
    };

    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> block, std::span<float> right, int at) noexcept override;
    void playRow(int pairs, Row& row, std::span<float> block, int at) noexcept;
    template <std::size_t Pairs>
    void playPairs(Row& row, std::span<float> block, int at) noexcept;
    float sweep() noexcept;

    std::array<Ramp, 4> m_coefficients;
    Crossfade<int, Row> m_rows;  // by their pairs
    float m_lamp = 0.0f;
    Glide m_octaves, m_middleHz, m_feedback;
    MixGlide m_mix;
};
