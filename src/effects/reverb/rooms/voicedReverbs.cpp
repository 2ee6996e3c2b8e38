/*
 * Offers two reverbs of one class, which differ in their rows, in the voices their Type knob can
 * choose and in whether the walls follow the sample rate. Level, tone and size go straight to
 * EarlyReverb, while the type becomes a slot in the unit's list, and a filled slot becomes the
 * current voice. That voice is remembered, because a new rate tunes the reverb afresh and the
 * voice must then be set again.
 */
#include "dsp/math/toInt.h"
#include "effects/families.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/rooms/EarlyReverb.h"

namespace {

enum Param { Level, Tone, Size, Voicing };

// clang-format off
//                               size          damping       early   reverb  wet    early shelf           reverb shelf
constexpr ReverbVoice kPlate =   {0.82f, 0.96f, 0.07f, 0.07f, 0.499f, 0.999f, 0.7f,  {-12.5f, 1424, 2},  {-1.5f, 6000, 2}};
// In each of the four voices both ends of the damping are equal: no knob here moves it, so the
// voice alone decides.
constexpr ReverbVoice kHall =    {0.82f, 0.96f, 0.08f, 0.08f, 0.699f, 0.999f, 0.32f, {-12.5f, 1424, 1}, {-12.0f, 1800, 1}};
constexpr ReverbVoice kChamber = {0.75f, 0.85f, 0.5f,  0.5f,  0.899f, 0.899f, 0.7f,   {-6.0f, 1750, 2},  {-6.0f, 3000, 2}};
constexpr ReverbVoice kRoom =    {0.4f,  0.8f,  0.8f,  0.8f,  0.999f, 0.7f,   0.7f,  {-12.5f, 1500, 2},  {-6.0f, 4500, 2}};
// clang-format on

/// What the voicing knob chooses, by its tenths.
struct VoicedUnit {
    std::span<const ParamRow> rows;
    // The slot is the type value times ten. A list may be shorter than eight: the digital one
    // names seven, and its last slot is null by initialisation.
    std::array<const ReverbVoice*, 8> voices;  // none: the last one stays
    bool scalesWalls;
};

class VoicedReverb final : public EarlyReverb {
public:
    explicit VoicedReverb(const VoicedUnit& unit) : EarlyReverb(unit.rows, 2), m_unit(unit) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        tune(m_unit.scalesWalls ? EarlyReflections::atCurrentRate() : EarlyReflections::kUsual);
        // There is no voice yet when the constructor makes the first call.
        if (m_voice) setVoice(*m_voice);
        applyAll();
    }

private:
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Level: return setLevel(value);
            case Tone: return setTreble(value);
            case Size: return setSize(value);
            // Takes the value as given, not as turned, because its tenths are codes and not a
            // position to be shaped.
            case Voicing: return choose(codeIndex(given, 10.0f));
        }
    }
    void choose(int32_t code) {
        // An empty slot or a code outside the list changes nothing, so the sound keeps its last
        // voice. The digital unit's initial 0.41 lies in slot 4, the chamber, and its text says
        // the same.
        if (code < 0 || code >= std::ssize(m_unit.voices) || !m_unit.voices[code]) return;
        m_voice = m_unit.voices[code];
        setVoice(*m_voice);
    }

    const VoicedUnit& m_unit;
    const ReverbVoice* m_voice = nullptr;
};

std::wstring freeverbText(float value) {
    // The limits lie a hundredth above the stops, so that a float a little over its decimal value
    // still gets the right name: 0.3f is slightly more than 0.3 and must remain PLATE.
    return value < 0.31 ? L"PLATE" : value < 0.41 ? L"HALL" : value < 0.61 ? L"CHAM" : L"ROOM";
}
std::wstring digitalText(float value) {
    return value < 0.4 ? L"ROOM" : value < 0.5 ? L"CHAMBER" : value < 0.6 ? L"HALL" : L"PLATE";
}

// clang-format off
// The text and the sound agree at these values only.
constexpr float kFreeverbStops[] = {0.3f, 0.4f, 0.6f, 0.7f};
constexpr ParamRow kFreeverbRows[] = {
    knobRow("Level", 0.5f), knobRow("Tone", 0.5f), knobRow("Size", 0.5f),
    {.label = "Type", .initial = 0.6f, .control = Control::List, .text = freeverbText, .stops = kFreeverbStops},
};
// The filled slots 3, 4, 6 and 7 belong to the stops 0.3, 0.4, 0.6 and 0.7; a new stop needs a
// voice in its slot.
constexpr VoicedUnit FxFreeverb = {
    kFreeverbRows, {nullptr, nullptr, nullptr, &kPlate, &kHall, nullptr, &kChamber, &kRoom}, false,
};

// Each stop keeps 0.05 from the nearest limit in digitalText, so rounding cannot give it another
// name: 0.45 lies between 0.4 and 0.5 and is CHAMBER.
constexpr float kDigitalTypes[] = {0.35f, 0.45f, 0.55f, 0.65f};
constexpr ParamRow kDigitalRows[] = {
    knobRow("Level", 0.3f), knobRow("Tone", 0.6f), knobRow("Size", 0.3f),
    choiceRow("Type", 0.41f, digitalText, kDigitalTypes),
};
constexpr VoicedUnit FxDigitalReverb = {
    kDigitalRows, {nullptr, nullptr, nullptr, &kRoom, &kChamber, &kHall, &kPlate}, true,
};

constexpr EffectEntry
    kFourDoors = {"Ulvo2.DigitalReverb", make<VoicedReverb, FxDigitalReverb>, Category::RVB, "Four Doors", "Reverb, digital, four rooms", Figure::Reverb};

constexpr EffectEntry kEffects[] = {
    {"FreeVerb", make<VoicedReverb, FxFreeverb>, Category::RVB, "Open Door", "Reverb, four rooms", Figure::Reverb, false},
    kFourDoors, alsoAs("VANTLE.DigitalReverb", kFourDoors),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> voicedReverbEffects() { return kEffects; }
