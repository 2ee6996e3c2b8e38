/*
 * Adds a reverb to the dry sound, in five types that differ in gains, filters and extra stages.
 * For each step plan moves the fade, the level and two slow oscillations; play then makes early
 * reflections shared by the channels and a tail for each, fed by the shimmer where the room has
 * one. While sound runs, choose only notes a new type, and plan loads it once the fade has reached
 * zero.
 */
#include "dsp/envelopes/Glide.h"
#include "dsp/fades/Fade.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/math/sine.h"
#include "dsp/math/toInt.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/ambient/Shimmer.h"
#include "effects/reverb/ambient/tailMotion.h"
#include "effects/reverb/tanks/EarlyReflections.h"
#include "effects/reverb/tanks/revmodel.h"

namespace {

enum Param { Level, Tone, Decay, Type };

struct Room {
    const wchar_t* name;
    float reflections, reverb, damp, wet;
    float slope;  // of both shelves
    float shelfDb, shelfHz;
    bool shimmers, sways, phases;
};
// clang-format off
constexpr Room kRooms[] = {
    {L"Plate",    0.499f, 0.999f, 0.07f, 0.7f,  2.0f,   3.0f, 2500.0f, false, false, false},
    {L"PlateMod", 0.499f, 0.999f, 0.07f, 0.7f,  2.0f,   3.0f, 2500.0f, false, true,  false},
    {L"Shimmer",  0.699f, 0.999f, 0.06f, 0.5f,  1.0f,  -6.0f, 2000.0f, true,  false, false},
    {L"Shine",    0.699f, 0.999f, 0.06f, 0.5f,  1.0f,  -6.0f, 2000.0f, true,  true,  false},
    {L"Pherb",    0.699f, 0.999f, 0.08f, 0.32f, 1.0f, -12.0f, 1800.0f, false, false, true},
};
// clang-format on

std::wstring typeText(float value) {
    // Everything from 0.4 up is the last room, so the index stays inside the table; 0.25 gives
    // Shimmer.
    const int type = value < 0.1 ? 0 : value < 0.2 ? 1 : value < 0.3 ? 2 : value < 0.4 ? 3 : 4;
    return kRooms[type].name;
}
constexpr float kTypes[] = {0.0f, 0.15f, 0.25f, 0.35f, 0.45f};
constexpr ParamRow kRows[] = {
    knobRow("Level", 0.6f),
    knobRow("Tone", 0.6f),
    knobRow("Decay", 0.6f),
    choiceRow("Type", 0.2f, typeText, kTypes),
};

using Sound = std::array<float, kStepFrames>;

/// Plates for pads and endings: still, swaying, or with a shimmer of octaves that climbs out of the
/// tail.
class fxAmbientReverb final : public SteppedFx {
public:
    fxAmbientReverb() : SteppedFx(kRows, 2) {
        onSampleRateChanged();
        setDefaults();
    }

    void onSampleRateChanged() override {
        // Lets applyAll load the chosen room at once instead of waiting for a fade, so its filters
        // are designed for the new rate.
        m_isPlaying = false;
        m_reflections.setTaps(EarlyReflections::kUsual);
        m_model.setRate(static_cast<int32_t>(g_sampleRate));
        m_shimmer.onSampleRateChanged();
        for (Side& side : m_sides) side.sway.resize();
        applyAll();
        reset();
    }

    void reset() override {
        SteppedFx::reset();
        m_reflections.clear();
        m_model.clear();
        for (Side& side : m_sides) {
            side.sway.clear();
            side.phaser.clear();
        }
        m_shimmer.clear();
    }

private:
    struct Side {
        FiltBiquad shelf, tone;
        Sway sway;
        Phaser phaser;
        Sound wet;
    };

    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Level: return m_level.set(value);
            case Tone:
                for (Side& side : m_sides) {
                    // From 500 Hz to 10 kHz; a value of 0.6 gives 6200 Hz.
                    side.tone.designLowPass(0.0f, 9500.0f * value + 500.0f, 0.7f);
                }
                return;
            case Decay:
                m_model.setRoomSize(0.82f + 0.14f * value);
                return m_shimmer.setDecay(value);
            case Type: return choose(codeIndex(given, 10.0f));
        }
    }
    void choose(int32_t type) noexcept {
        if (type >= 0 && type < std::ssize(kRooms)) m_chosen = &kRooms[type];
        // While playing, another room starts a fade out, and going back to the current one before
        // its end fades in again without a load. Before the first step nothing sounds, so the room
        // is loaded directly.
        m_isPlaying ? m_heard.setOn(m_chosen == m_room) : load();
    }
    /// While nothing of the room is heard.
    void load() noexcept {
        // What they heard last is old.
        if (!m_room->shimmers && m_chosen->shimmers) m_shimmer.clear();
        for (Side& side : m_sides) {
            side.sway.clear();
            side.phaser.clear();
        }
        // Comes after the shimmer test above, which has to compare the old room with the new one.
        m_room = m_chosen;
        m_heard.setOn(true);
        m_model.setDamp(m_room->damp);
        m_model.setWet(m_room->wet);
        m_walls.designHighShelf(-12.5f, 1424.0f, m_room->slope);
        for (Side& side : m_sides) {
            side.shelf.designHighShelf(m_room->shelfDb, m_room->shelfHz, m_room->slope);
        }
    }

    void plan() noexcept override {
        m_isPlaying = true;
        // Before m_heard.plan, so that the fade turned on by load already counts for this step.
        if (m_heard.hasArrivedAt(0.0f)) load();
        m_heard.plan();
        m_level.plan();
        const float seconds = kStepFrames / g_sampleRate;
        m_swayTurns = moved(m_swayTurns, 1.2f * seconds);
        m_phaserTurns = moved(m_phaserTurns, 2.0f * seconds);
        // Swings between 1.5 and 2.7 ms, inside the 10 ms that Sway reserves; at 48 kHz that is 72
        // to 129.6 frames.
        const float ms = 2.1f + 0.6f * cosineOfTurns(m_swayTurns);
        m_delay.reach(0.001f * ms * g_sampleRate);
        // Runs between -0.75 and -0.6. Its size has to stay below 1 for the all-passes of Phaser
        // to be stable.
        m_coefficient.reach(-0.6f - 0.15f * (0.5f + 0.5f * sineOfTurns(m_phaserTurns)));
    }
    static float moved(float turns, float by) noexcept {
        // One subtraction is enough as long as a step moves by less than a whole turn.
        const float now = turns + by;
        return now < 1.0f ? now : now - 1.0f;
    }

    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        const std::size_t frames = left.size();
        const std::array<std::span<float>, 2> sounds{left, right};
        const std::size_t channels = right.empty() ? 1 : 2;
        Sound middle, walls;
        for (std::size_t i = 0; i < frames; ++i) {
            // In mono the last channel is also the first, which makes this 0.5 * (left + left) =
            // left.
            middle[i] = 0.5f * (left[i] + sounds[channels - 1][i]);
        }
        m_reflections.process({middle.data(), frames}, {walls.data(), frames});
        m_walls.process(walls.data(), walls.data(), static_cast<int32_t>(frames));

        for (std::size_t c = 0; c < channels; ++c) {
            // The tail is made from copies, because finish adds it to the dry sound still lying in
            // place.
            std::ranges::copy(sounds[c], m_sides[c].wet.begin());
        }
        if (m_room->shimmers) {
            reverberateWithShimmer(middle, channels, frames, at);
        } else {
            reverberate(channels, frames, at);
        }
        for (std::size_t c = 0; c < channels; ++c) finish(m_sides[c], walls, sounds[c], at);
    }

    void reverberate(std::size_t channels, std::size_t frames, int at) noexcept {
        for (std::size_t c = 0; c < channels; ++c) {
            float* wet = m_sides[c].wet.data();
            m_model.processChannel(c, wet, wet, static_cast<int32_t>(frames));
            // The tail passes the fade here and again in finish, the reflections only there: at a
            // fade gain of 0.5 the tail is down to 0.25 and the reflections to 0.5.
            scale({wet, frames}, m_heard, at);
        }
    }
    void reverberateWithShimmer(Sound& pad, std::size_t channels, std::size_t frames,
                                int at) noexcept {
        // Faded on the way in, so the echoes kept by the shimmer are fed less and less, and once
        // more on the way out, since those echoes go on sounding.
        scale({pad.data(), frames}, m_heard, at);
        m_shimmer.process({pad.data(), frames}, at);
        scale({pad.data(), frames}, m_heard, at);
        for (std::size_t c = 0; c < channels; ++c) {
            for (std::size_t i = 0; i < frames; ++i) m_sides[c].wet[i] += pad[i];
        }
        reverberate(channels, frames, at);
        Sound tail;
        const Sound& other = m_sides[channels - 1].wet;
        // Needs the finished tail, so it follows reverberate. The shimmer plays this average of
        // the channels in the next step.
        for (std::size_t i = 0; i < frames; ++i) tail[i] = 0.5f * (m_sides[0].wet[i] + other[i]);
        m_shimmer.listen({tail.data(), frames}, at);
    }
    void finish(Side& side, const Sound& walls, std::span<float> out, int at) noexcept {
        const std::span wet{side.wet.data(), out.size()};
        const auto frames = static_cast<int32_t>(out.size());
        side.shelf.process(wet.data(), wet.data(), frames);
        if (m_room->sways) side.sway.process(wet, m_delay, at);
        if (m_room->phases) side.phaser.process(wet, m_coefficient, at);
        for (std::size_t i = 0; i < out.size(); ++i) {
            // Level scales the reflections and the tail but not the dry sound, which is already in
            // out.
            wet[i] = m_level.at(at + static_cast<int>(i)) *
                     (m_room->reflections * walls[i] + m_room->reverb * wet[i]);
        }
        scale(wet, m_heard, at);
        side.tone.process(wet.data(), wet.data(), frames);
        for (std::size_t i = 0; i < out.size(); ++i) out[i] += wet[i];
    }

    const Room* m_room = &kRooms[0];
    // Declared after m_room, from which it is initialised. Both always point into kRooms, as
    // choose ignores an index outside it.
    const Room* m_chosen = m_room;
    bool m_isPlaying = false;
    Fade m_heard;  // another type is loaded in a dip of all that it changes
    Glide m_level;
    EarlyReflections m_reflections;
    FiltBiquad m_walls;
    revmodel m_model;
    std::array<Side, 2> m_sides;

    float m_swayTurns = 0.0f, m_phaserTurns = 0.0f;
    Ramp m_delay, m_coefficient;

    Shimmer m_shimmer;
};

// clang-format off
constexpr EffectEntry
    kFarChoir = {"Ulvo2.AmbientReverb", make<fxAmbientReverb>, Category::RVB, "Far Choir", "Reverb, shimmering", Figure::Plate};

constexpr EffectEntry kEffects[] = {
    kFarChoir, alsoAs("VANTLE.AmbientReverb", kFarChoir),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> ambientReverbEffects() { return kEffects; }
