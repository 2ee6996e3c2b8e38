// Writes the preset that a new player hears first: presets resources/appDefault.Preset
#include <cstdio>
#include <cstring>
#include <map>
#include <stdexcept>

#include "screens/chain/SoundFlowController.h"

namespace {

struct Place {
    const char* effect;
    bool on;
    std::map<const char*, float> values;  // by the labels on its panel; the others keep their own
};

// clang-format off
/// A player can't add a place: whatever a sound may need stands here, and what it doesn't is off.
const Place kDefault[] = {
    {"Noisegate",            true,  {}},
    {"Ulvo2.BlueComp",       false, {}},
    {"CryWah",               false, {}},
    {"Ulvo2.TS9",            false, {}},
    {"Ulvo2.TwinYsk",        true,  {}},
    {"olvex.cab2",           true,  {}},
    {"Ulvo2.ChorusStereo",   false, {}},
    {"Ulvo2.MemoryMan",      false, {}},
    {"Ulvo2.DigitalReverb",  true,  {}},
};
// clang-format on

void setValue(CFx& fx, const char* label, float value) {
    int parameter = 0;
    for (const ParamRow& row : fx.GetEffect()->parameterRows()) {
        if (std::strcmp(row.label, label) == 0) return fx.SetParameter(parameter, value);
        ++parameter;
    }
    throw std::runtime_error(fx.GetName() + " has no " + label);
}

void add(SoundFlowModel& model, const Place& place) {
    IFxDescriptor* descriptor = model.Manager().FindDescriptor(place.effect);
    if (!descriptor) throw std::runtime_error(std::string("No effect ") + place.effect);
    CFx* const fx = descriptor->CreateFx();
    model.Fxs().Insert(model.Fxs().Count(), fx);
    for (const auto& [label, value] : place.values) setValue(*fx, label, value);
    if (place.on) fx->ActivateFx();
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 2) return std::fprintf(stderr, "presets FILE\n"), 2;
    SoundFlowModel model;
    SoundFlowController chain(model);
    for (const Place& place : kDefault) add(model, place);
    model.SelectDefaultFx();
    const auto saved = chain.savePreset(argv[1], "First Light", "", "");
    if (!saved) std::fprintf(stderr, "%s\n", saved.error().c_str());
    return saved ? 0 : 1;
}
