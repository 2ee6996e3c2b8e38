/*
 * Offers four reverbs, three of them RoomReverb with different presets and one FxFreeverbDnSample.
 * A preset fixes the voice, the channel count and how the wall distances are counted; the knobs
 * then move size, damping, tone and level. A new rate sets the walls first, then the voice and the
 * extra early shelf, and applies the knobs last. The constructor takes the same path before it
 * sets the defaults.
 */
#include "effects/families.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/rooms/EarlyReverb.h"
#include "effects/reverb/rooms/FxFreeverbDnSample.h"

namespace {

// Each number is a place in kRows. Unused is the hidden fifth row, which apply passes over.
enum Param { Size, Brightness, Tone, Level, Unused };

constexpr ParamRow kRows[] = {
    knobRow("Size", 0.5f),
    knobRow("Bright", 0.6f),
    centredRow("Tone"),
    knobRow("Level", 0.5f),
    {.label = "", .initial = 0.0f, .control = Control::Hidden},
};

/// A dull room takes the treble off all that it gives back, and once more off its walls.
constexpr Shelf kRoomShelf = {-9.5f, 2300.0f, 4.0f};
constexpr Shelf kWallShelf = {-12.5f, 1500.0f, 2.0f};

struct Room {
    ReverbVoice voice;
    int channels;
    bool scalesWalls;  // their distances are in seconds, not in samples
};

// clang-format off
//                          room           damping       early   reverb wet
constexpr Room FxRevbRoom =      {{0.6f, 0.92f, 0.9f, 0.1f, 0.999f, 0.7f, 0.7f, kWallShelf, kRoomShelf}, 1, false};
constexpr Room FxRevbRoomSmall = {{0.2f, 0.6f,  0.8f, 0.7f, 0.999f, 0.7f, 0.7f, kWallShelf, kRoomShelf}, 1, true};
// The same voice and walls as FxRevbRoomSmall; only the channel count differs.
constexpr Room FxRevbOLVEX =     {{0.2f, 0.6f,  0.8f, 0.7f, 0.999f, 0.7f, 0.7f, kWallShelf, kRoomShelf}, 2, true};
// clang-format on

EarlyReflections::Taps wallsInSeconds() {
    // Given as times, so the echoes stay where they are in time when the rate changes. The result
    // holds for the rate at the call, which is why onSampleRateChanged asks again.
    constexpr float kSeconds[] = {0.003379f, 0.011723f, 0.01068f, 0.00322f, 0.000975f, 0.002358f};
    EarlyReflections::Taps taps;
    std::ranges::transform(kSeconds, taps.begin(), [](float seconds) {
        // The cast drops the fraction: at 44.1 kHz, 0.003379 s is 149.01 and becomes 149, while
        // 0.000975 s is 42.998 and becomes 42.
        return static_cast<int32_t>(g_sampleRate * seconds);
    });
    return taps;
}

class RoomReverb final : public EarlyReverb {
public:
    explicit RoomReverb(const Room& room) : EarlyReverb(kRows, room.channels), m_room(room) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        // With the usual taps the distances are fixed counts of samples, so at a higher rate these
        // echoes come sooner.
        tune(m_room.scalesWalls ? wallsInSeconds() : EarlyReflections::kUsual);
        setVoice(m_room.voice);
        // This comes on top of the kWallShelf that the voice holds for the early sound. The tail
        // has kRoomShelf from the voice already.
        m_secondEarlyShelf.designHighShelf(kRoomShelf.gainDb, kRoomShelf.freqHz, kRoomShelf.slope);
        applyAll();
    }

private:
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Size: return setSize(value);
            case Brightness: return setDamping(value);
            case Tone:
                for (FiltBiquad& filter : m_tone) {
                    // From -15 dB at 0 to +15 dB at 1; the middle gives 0 dB, so the shelf is flat
                    // there.
                    filter.designHighShelf(30.0f * value - 15.0f, 1170.0f, 4.0f);
                }
                return;
            case Level: return setLevel(value);
        }
    }

    // Only referred to, so the preset must outlive the effect. The presets here are namespace
    // constants and last as long as the program.
    const Room& m_room;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"RevbRoom",                 make<RoomReverb, FxRevbRoom>,      Category::RVB, "Back Room",      "Reverb, room",            Figure::Room},
    {"olvex.reverb",             make<FxFreeverbDnSample>,          Category::RVB, "Nine Rooms",     "Reverb, rooms to plates", Figure::Reverb, false},
    {"olvex.roomControl",        make<RoomReverb, FxRevbRoomSmall>, Category::RVB, "Control Room",   "Reverb, small room",      Figure::Room, false},
    {"olvex.roomControlDesktop", make<RoomReverb, FxRevbOLVEX>,     Category::RVB, "Control Room 2", "Reverb, small room",      Figure::Room, false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> roomReverbEffects() { return kEffects; }
