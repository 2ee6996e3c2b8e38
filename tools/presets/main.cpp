// Writes the preset that a new player hears first: presets write resources/appDefault.Preset
// Tells how loud a guitar sounds through a preset: presets play FILE [SOUND.wav]
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <map>
#include <stdexcept>

#include "measure/guitar.h"
#include "media/wav.h"
#include "screens/chain/SoundFlowController.h"

namespace {

struct Place {
    const char* effect;
    bool on;
    // Keyed by the pointer, so in order of address and not of text; add only walks through it and
    // never looks a label up.
    std::map<const char*, float> values;  // by the labels on its panel; the others keep their own
};

// clang-format off
/// A player can't add a place: whatever a sound may need stands here, and what it doesn't is off.
const Place kDefault[] = {
    {"Noisegate",            true,  {}},
    {"Ulvo2.BlueComp",       false, {}},
    {"CryWah",               false, {}},
    {"Ulvo2.TS9",            false, {}},
    {"Ulvo2.TwinYsk",        true,  {{"Master", 0.3f}}},
    {"olvex.cab2",           true,  {{"Level", 0.65f}}},
    {"Ulvo2.ChorusStereo",   false, {}},
    {"Ulvo2.MemoryMan",      false, {}},
    {"Ulvo2.DigitalReverb",  true,  {}},
};
// clang-format on

void setValue(CFx& fx, const char* label, float value) {
    int parameter = 0;
    // A parameter's number is the place of its row: the third label sets parameter 2. Labels are
    // compared as text, since the effect's string and the one in kDefault may lie at different
    // addresses.
    for (const ParamRow& row : fx.GetEffect()->parameterRows()) {
        if (std::strcmp(row.label, label) == 0) return fx.SetParameter(parameter, value);
        ++parameter;
    }
    // Reached only when no row matched, so a wrong label in kDefault can't go unnoticed.
    throw std::runtime_error(fx.GetName() + " has no " + label);
}

void add(SoundFlowModel& model, const Place& place) {
    IFxDescriptor* descriptor = model.Manager().FindDescriptor(place.effect);
    if (!descriptor) throw std::runtime_error(std::string("No effect ") + place.effect);
    CFx* const fx = descriptor->CreateFx();
    // Each effect goes in at the end, so the order of the calls becomes the order of the chain.
    model.Fxs().Insert(model.Fxs().Count(), fx);
    for (const auto& [label, value] : place.values) setValue(*fx, label, value);
    if (place.on) fx->ActivateFx();
}

/// The test guitar through the chain, on two channels.
Sound play(SoundFlowModel& model) {
    constexpr int kRateHz = 44100, kFrames = 64;
    model.PushFormat({.sampleRate = kRateHz, .channels = 2, .routeType = 2}, kAllChanged);
    const std::vector<float> guitar = testGuitar(kRateHz);
    Sound sound{kRateHz, {{}, {}}};
    BufferBank in, out;
    // Whole blocks only: 44,100 frames make 689 blocks, and the last 4 frames are left out.
    for (std::size_t at = 0; at + kFrames <= guitar.size(); at += kFrames) {
        // resize hands back where to write; both inputs get the same guitar.
        std::copy_n(&guitar[at], kFrames, in[0].resize(kFrames));
        std::copy_n(&guitar[at], kFrames, in[1].resize(kFrames));
        model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
        for (int c = 0; c < 2; ++c) {
            const auto block = out[c].span();
            sound.channels[static_cast<std::size_t>(c)].insert(
                sound.channels[static_cast<std::size_t>(c)].end(), block.begin(), block.end());
        }
    }
    return sound;
}

void report(const Sound& sound) {
    for (const auto& channel : sound.channels) {
        float peak = 0.0f;
        double power = 0.0;
        for (const float sample : channel) {
            peak = std::max(peak, std::abs(sample));
            // Dividing each term builds up the mean square on the way. A sine at full scale comes
            // out with a peak of 0.0 dB and a mean of -3.0 dB.
            power += static_cast<double>(sample) * sample / static_cast<double>(channel.size());
        }
        std::printf("peak %.1f dB, mean %.1f dB\n", 20 * std::log10(peak), 10 * std::log10(power));
    }
}

}  // namespace

int main(int argc, char** argv) {
    // With fewer than two arguments this is empty and neither branch runs, so done keeps the usage
    // text it starts with.
    const std::string_view what = argc > 2 ? argv[1] : "";
    SoundFlowModel model;
    SoundFlowController chain(model);
    Result<void> done = Failure{"presets write FILE | presets play FILE [SOUND.wav]"};
    if (what == "write") {
        for (const Place& place : kDefault) add(model, place);
        model.SelectDefaultFx();
        done = chain.savePreset(argv[2], "First Light", "", "");
    } else if (what == "play") {
        done = chain.loadPreset(argv[2]);
        const Sound sound = play(model);
        report(sound);
        // After a failed load, done keeps that error for the lines below, and no sound file is
        // written.
        if (done && argc > 3) done = writeWav(argv[3], sound);
    }
    if (!done) std::fprintf(stderr, "%s\n", done.error().c_str());
    return done ? 0 : 1;
}
