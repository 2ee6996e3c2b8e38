#include "designs.h"

#include "effects/amps/ampGroups.h"

namespace {

/// An entry of a list.
constexpr float code(int index) { return static_cast<float>(index * 0.001); }

/// Behind the built-in amps of its group.
Listing amp(int group, const char* kind) { return {kind, wordOf(ampFigure(group)), group + 90}; }

const DesignedBlock kReverb = {"olvex.reverb", {}, {}, false};  // documents of amps have one

}  // namespace

const std::vector<Design>& designs() {
    // clang-format off
    static const std::vector<Design> all = {

    // Clean, with air above the strings: one microphone on the cone, one a step away.
    {OlvexType::Amp, "3D6A1E52-7C84-4B0F-9A51-2E8F60C1B7D4", "Harbor Light", amp(kCleanAmps, "Studio amp, clean and airy"), {
        {"olvex.glassypreamp",   {{"Gain", 0.45f}, {"Sparkle", 0.4f}, {"Tubes", 0.0f}}, {"Gain", "Sparkle"}},
        {"olvex.tonestack",      {{"Type", code(0)}, {"Bass", 0.5f}, {"Middle", 0.7f}, {"Treble", 0.5f}}, {"Bass", "Middle", "Treble"}},
        {"olvex.glassypoweramp", {{"Power Tube", code(0)}, {"Topology", 0.9f}, {"Master", 0.6f}}, {"Master"}},
        {"olvex.transformer",    {}, {}},
        kReverb,
        {"olvex.cab",            {{"Cabinet", code(5)}, {"Level", 0.7f}, {"Mic 1", code(1)}, {"Mic 2", code(4)}, {"Mic 2 Level", 0.65f}, {"Mic 2 Across", 0.6f}, {"Mic 2 Distance", 0.4f}}, {}},
    }},

    // Breaks up under the right hand, and sinks with its tired rectifier.
    {OlvexType::Amp, "8B0C94F7-15DE-4E63-B2A8-6D7A3F9025E1", "Slow Ember", amp(kCrunchAmps, "Blues amp, soft break-up"), {
        {"olvex.bluespreamp",    {{"Gain", 0.6f}, {"Tubes", 1.0f}, {"Treble", 0.6f}, {"High", 0.7f}, {"Fat", 1.0f}}, {"Gain", "Drive"}},
        {"olvex.tonestack",      {{"Type", code(2)}, {"Bass", 0.3f}, {"Middle", 0.6f}, {"Treble", 0.8f}}, {"Bass", "Middle", "Treble"}},
        {"olvex.bluespoweramp",  {{"Power Tube", code(1)}, {"Master", 0.6f}, {"Tone", 0.6f}, {"Sag", code(1)}, {"Cut", 0.0f}}, {"Master"}},
        {"olvex.transformer",    {{"Solid State", 0.0f}, {"Sag", 0.6f}}, {}},
        kReverb,
        {"olvex.cab",            {{"Cabinet", code(30)}, {"Level", 0.625f}, {"Mic 1", code(1)}, {"Mic 1 Across", 0.45f}}, {}},
    }},

    // Two gain knobs side by side: one growls, one bites.
    {OlvexType::Amp, "C52E7D10-9F3B-4A86-8E1D-B74F02A6935C", "Brass Gate", amp(kCrunchAmps, "British amp, growl and bite"), {
        {"olvex.crunchpreamp",   {{"Bright Gain", 0.6f}, {"Dark Gain", 0.5f}, {"High Pass", 1.0f}, {"Tubes", 0.5f}}, {"Bright Gain", "Dark Gain"}},
        {"olvex.tonestack",      {{"Type", code(4)}, {"Bass", 0.3f}, {"Middle", 0.6f}, {"Treble", 0.9f}}, {"Bass", "Middle", "Treble"}},
        {"olvex.crunchpoweramp", {{"Power Tube", code(2)}, {"Topology", 1.0f}, {"Master", 0.5f}, {"High Resonance", 0.8f}}, {"Master"}},
        {"olvex.transformer",    {{"Transformer", code(1)}}, {}},
        kReverb,
        {"olvex.eq1",            {{"Band 2 Gain", -3.0f}, {"Band 2 Freq", 250.0f}, {"Band 2 On", 1.0f}, {"Band 4 Gain", 6.0f}, {"Band 4 Freq", 2200.0f}, {"Band 4 On", 1.0f}}, {}},
        {"olvex.cab",            {{"Cabinet", code(10)}, {"Level", 0.492f}, {"Mic 1 Across", 0.45f}}, {}},
    }},

    // Tight lows under a wall of gain, and an equaliser that digs out the middle.
    {OlvexType::Amp, "F1947B3A-60C8-4D25-A7E9-05B8D63C1F42", "Night Quarry", amp(kHighGainAmps, "High-gain amp, scooped"), {
        {"olvex.metalpreamp",    {{"Gain", 0.6f}, {"Tubes", 0.5f}}, {"Gain", "Bite", "Presence"}},
        {"olvex.tonestack",      {{"Type", code(7)}, {"Bass", 0.3f}, {"Middle", 0.5f}, {"Treble", 0.7f}}, {"Bass", "Middle", "Treble"}},
        {"olvex.metalpoweramp",  {{"Power Tube", code(0)}, {"Topology", 1.0f}, {"Master", 0.5f}}, {"Master"}},
        {"olvex.transformer",    {}, {}},
        kReverb,
        {"olvex.peaveyeq1",      {{"400", 0.4f}}, {}},
        {"olvex.cab",            {{"Cabinet", code(40)}, {"Level", 0.493f}, {"Mic 1", code(1)}, {"Mic 1 Across", 0.45f}, {"Mic 2", code(2)}, {"Mic 2 Level", 0.65f}, {"Mic 2 Across", 0.5f}}, {}},
    }},

    // For basses: clean lows beside a middle that grinds.
    {OlvexType::Amp, "2A7F58E6-D341-4C9B-86F0-9C15E7B0AD38", "Deep Pier", amp(kBassAmps, "Bass amp, grinding middle"), {
        {"olvex.basspreamp",     {{"Gain", 0.5f}, {"Tubes", code(1)}, {"Clean", 0.4f}, {"Bass", 0.7f}, {"High Mid", 0.4f}}, {"Gain", "Clean", "Bass", "Low Mid", "High Mid", "Treble"}},
        {"olvex.basspoweramp",   {}, {}},
        {"olvex.transformer",    {{"Transformer", code(2)}}, {}},
        kReverb,
        {"olvex.cab",            {{"Cabinet", code(20)}, {"Level", 0.68f}}, {}},
    }},

    // Lifts an amp and leaves its colour to the player.
    {OlvexType::Distortion, "5E8D2C61-B07A-4F94-93C6-A1F4780E2DB5", "Open Hand", {"Boost, with three bands", "boost"}, {
        {"olvex.power",          {}, {}},
        {"olvex.bdeq1",          {}, {"Low", "Mid", "High"}},
        {"olvex.postdistortion", {{"Drive", 0.4f}, {"Level", 1.0f}, {"Mix", 0.3f}}, {"Drive", "Level"}},
    }},

    // Soft clipping with the middle forward.
    {OlvexType::Distortion, "7C31F9A4-2E56-48BD-8D07-E960B5C8F413", "Soft Gravel", {"Overdrive, middle forward", "overdrive"}, {
        {"olvex.power",          {}, {}},
        {"olvex.predistortion",  {{"Low Cut", 0.15f}, {"Gain", 0.5f}, {"Trim", 0.7f}, {"Post High Cut", 0.65f}}, {"Gain"}},
        {"olvex.bdeq1",          {{"Mid", 0.6f}, {"Mid Freq", 0.0f}}, {"High"}},
        {"olvex.eq1",            {{"Level", 0.46f}}, {"Level"}},
    }},

    // Hard edges and a tone stack of its own.
    {OlvexType::Distortion, "B96402DE-84F1-4A3C-9B75-3FD01C7E6A28", "Rust Choir", {"Distortion, hard edges", "distortion"}, {
        {"olvex.power",          {}, {}},
        {"olvex.postdistortion", {{"Low Cut", 0.3f}, {"Drive", 0.8f}, {"Level", 0.47f}}, {"Drive", "Bass", "Middle", "Treble", "Level"}},
    }},

    // One clipper into another: square waves that die slowly.
    {OlvexType::Distortion, "E07A5B93-3CD8-4716-A24E-58B9F6D1C07F", "Moth Wing", {"Fuzz, square and long", "fuzz"}, {
        {"olvex.power",          {{"Voltage", code(0)}}, {}},
        {"olvex.predistortion",  {{"Gain", 0.9f}}, {"Gain"}},
        {"olvex.postdistortion", {{"Drive", 0.8f}, {"Clipper", code(1)}, {"Middle", 0.3f}, {"Level", 0.41f}}, {"Tone", "Level"}},
    }},
    };
    // clang-format on
    return all;
}
