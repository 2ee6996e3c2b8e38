// Writes the presets that the program ships with, all equally loud: presets resources
//
// What they are stands in presetBook.cpp. All reach kLoudness, however a guitar is played: then
// even the hardest stroke on a clean amp stays below full scale at the volume that the program
// starts with.
#include <cmath>
#include <cstdio>
#include <cstring>
#include <stdexcept>

#include "app/chain/SoundFlowController.h"
#include "chainsound/ChainSound.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "presetBook.h"

namespace {

constexpr double kLoudness = -13.0;  // LUFS

int parameter(CFx& fx, const char* label) {
    int index = 0;
    for (const ParamRow& row : fx.GetEffect()->parameterRows()) {
        if (std::strcmp(row.label, label) == 0) return index;
        ++index;
    }
    throw std::runtime_error(fx.GetName() + " has no " + label);
}

void build(SoundFlowModel& model, const PresetSheet& sheet) {
    for (int place = 0; place < kPlaces; ++place) {
        const auto used = std::ranges::find(sheet.used, place, &Used::place);
        const bool isOn = used != sheet.used.end();
        const char* const effect = isOn ? used->effect : kSpare[place];
        IFxDescriptor* const descriptor = model.Manager().FindDescriptor(effect);
        if (!descriptor) throw std::runtime_error(std::string("No effect ") + effect);
        CFx* const fx = SoundFlowController::createFx(*descriptor);
        model.Fxs().Insert(place, fx);
        if (!isOn) continue;
        for (const Knob& knob : used->knobs)
            fx->SetParameter(parameter(*fx, knob.label), knob.value);
        fx->ActivateFx();
    }
    model.SelectDefaultFx();
}

/// The preset with its level at `position`, always from the same start.
struct Trial {
    Trial(const PresetSheet& sheet, float position) {
        build(model, sheet);
        CFx& amp = *model.Fxs().At(Amp);
        amp.SetParameter(parameter(amp, sheet.level), position);
    }
    SoundFlowModel model;
};

/// Halves the way to the right position of the level; louder is further up.
float findLevel(const PresetSheet& sheet) {
    float low = 0.0f, high = 1.0f;
    for (int step = 0; step < 10; ++step) {
        const float middle = (low + high) / 2.0f;
        Trial trial(sheet, middle);
        const double lufs = typicalLoudness(trial.model);
        if (std::abs(lufs - kLoudness) < 0.05) return middle;
        (lufs < kLoudness ? low : high) = middle;
    }
    return (low + high) / 2.0f;
}

void write(const PresetSheet& sheet, const std::filesystem::path& file) {
    const float level = findLevel(sheet);
    static const std::vector<float> guitar = playedGuitar(44100.0f);
    Trial trial(sheet, level);
    const ChainSound sound = ChainSound::of(trial.model, guitar);
    std::printf("%6.1f LUFS, peak %5.1f dB, %s %.3f  %s\n", sound.lufs(), sound.peakDb(),
                sheet.level, level, sheet.name);
    Trial chosen(sheet, level);
    // A new player sees the chain's tiles: on a small screen the amp's panel would fold them away.
    if (&sheet == &factorySheets().front()) {
        chosen.model.SetSelectedFx(chosen.model.Fxs().At(kPlaces - 1), kSelectedByEngine);
    }
    const auto saved = SoundFlowController(chosen.model)
                           .savePreset(file, sheet.name, sheet.description, sheet.category);
    if (!saved) throw std::runtime_error(saved.error());
}

}  // namespace

int main(int count, char** texts) try {
    Arguments arguments(count, texts, "presets RESOURCES");
    const std::filesystem::path resources = arguments.next("the folder of the resources");
    arguments.end();
    write(factorySheets().front(), resources / "appDefault.Preset");
    const std::filesystem::path bank = resources / "Factory Default Presets";
    std::filesystem::create_directory(bank);
    int slot = 0;
    for (const PresetSheet& sheet : factorySheets()) {
        write(sheet, bank / ("Preset." + std::to_string(slot++) + ".VoxariPreset"));
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
