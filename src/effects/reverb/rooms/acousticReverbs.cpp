/*
 * Offers one reverb whose Type knob sweeps through plate, room and hall and, within each, through
 * that voice's size and damping. A knob reaches apply, which turns it into an output gain, a
 * treble setting or a call of choose. That finds the stretch of the knob, loads its voice and sets
 * size and damping from the way through it. The two parameter tables differ only in the given text
 * of Output.
 */
#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "effects/families.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/rooms/EarlyReverb.h"

namespace {

enum Param { Output, Type, Tone };

/// A stretch of the type knob, which goes through the size and the damping of its voice.
struct Region {
    double start, end;
    ReverbVoice voice;
};

// clang-format off
constexpr Region kRegions[] = {
    //            size          damping       early   reverb  wet    early shelf         reverb shelf
    {0.0,  0.26, {0.82f, 0.96f, 0.2f,  0.14f, 0.499f, 0.999f, 0.7f,  {-12.5f, 1424, 2},  {-1.5f, 6000, 2}}},  // plate
    {0.26, 0.7,  {0.4f,  0.8f,  0.8f,  0.7f,  0.999f, 0.7f,   0.7f,  {-12.5f, 1500, 2},  {-6.0f, 4500, 2}}},  // room
    {0.7,  1.0,  {0.82f, 0.96f, 0.14f, 0.08f, 0.699f, 0.999f, 0.32f, {-12.5f, 1424, 1}, {-12.0f, 1800, 1}}},  // hall
};
// clang-format on

const Region& regionAt(double knob) noexcept {
    // The upper ends are exclusive, and the knob is compared in double precision: a float 0.7f is
    // a little below 0.7, so it is still a room, at almost its full way. Values past the last end
    // stay in the hall, so there is a region for every knob.
    return knob < kRegions[0].end   ? kRegions[0]
           : knob < kRegions[1].end ? kRegions[1]
                                    : kRegions[2];
}

// 0 gives -18 dB, 0.5 gives 0 dB and 1 gives +18 dB.
float outputDb(float value) noexcept { return 36.0f * value - 18.0f; }
std::wstring outputText(float value) { return formatWide(L"%1.1fdB", outputDb(value)); }

constexpr ParamRow outputRow(ParamText given) {
    return {.label = "Output",
            .initial = 0.5f,
            .control = Control::CentredKnob,
            .text = outputText,
            .given = given};
}
constexpr ParamRow kType = knobRow("Type", 0.5f);
constexpr ParamRow kTone = knobRow("Tone", 0.5f);
constexpr ParamRow FxRevbAcoustic[] = {outputRow(text::tenths), kType, kTone};
constexpr ParamRow FxRevbAcousticVantle[] = {outputRow(outputText), kType, kTone};

class AcousticReverb final : public EarlyReverb {
public:
    explicit AcousticReverb(std::span<const ParamRow> rows) : EarlyReverb(rows, 2) {
        // No knob of this effect moves the level; Output acts through its own gain instead.
        setLevel(0.5f);
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        tune(EarlyReflections::kUsual);
        applyAll();
    }

private:
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Output: return setOutputGain(dbToGain(outputDb(value)));
            case Type: return choose(value);
            case Tone: return setTreble(value);
        }
    }
    void choose(double knob) {
        const Region& region = regionAt(knob);
        // Runs from 0 at the start of the region towards 1 at its end. In the room, knob 0.48
        // gives (0.48 - 0.26) / (0.7 - 0.26) = 0.5. The way starts again at 0 in the next region.
        const auto way = static_cast<float>((knob - region.start) / (region.end - region.start));
        setVoice(region.voice);
        setSize(way);
        setDamping(way);
    }
};

// clang-format off
constexpr EffectEntry
    kStoneHall = {"Ulvo2.AcousticReverb", make<AcousticReverb, FxRevbAcousticVantle>, Category::RVB, "Stone Hall", "Reverb, plate to hall", Figure::Hall};

constexpr EffectEntry kEffects[] = {
    {"AcousticReverb", make<AcousticReverb, FxRevbAcoustic>, Category::RVB, "Wooden Hall", "Reverb, for acoustic", Figure::Hall, false},
    kStoneHall, alsoAs("VANTLE.AcousticReverb", kStoneHall),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> acousticReverbEffects() { return kEffects; }
