/*
 * Holds the factory presets as plain data, which the generator beside it reads through
 * factorySheets(). For each place in the chain the generator looks for an entry in the sheet: if
 * there is one, it creates that effect, sets the listed knobs and switches it on; if not, it puts
 * in the effect that kSpare has for this place and leaves it off. Knobs that a sheet does not list
 * stay as the effect starts. The final loudness is not written here, since the generator searches
 * for it with the knob that each sheet names.
 */
#include "presetBook.h"

// clang-format off
const char* const kSpare[kPlaces] = {
    "olvex.noisegate", "Ulvo2.BlueComp", "Ulvo2.CryWah", "Ulvo2.TS9", "Ulvo2.TwinYsk", "olvex.cab2",
    "Ulvo2.ChorusStereo", "Ulvo2.MemoryMan", "Ulvo2.DigitalReverb",
};

namespace {

// Places in lists, as presets store them.
constexpr float kRoom = 0.35f, kChamber = 0.45f, kHall = 0.55f, kPlate = 0.65f;
// Entries of the "Cabinet" list of olvex.cab2, counted from 0 in steps of a thousandth: entry 13
// is 13 * 0.001, so kTreadplate is 0.013. This differs from the reverb types above, which lie a
// tenth apart. The numbers have gaps because only cabinets that a preset below uses have a name
// here. They are positions, not names, so they hold only as long as the list keeps its order; a
// new cabinet in the middle of it would quietly give later presets another speaker.
constexpr float kBlackLux = 0.001f, kTweedLux = 0.002f, kJazzClean = 0.004f, kBlackDuo = 0.005f,
                kAlnico = 0.007f, kTweedBass = 0.008f, kVintage = 0.010f, kTreadplate = 0.013f,
                kGreen = 0.014f, kBigBass = 0.020f;
// Entries in thousandths again, so kJumbo is entry 3. They go to "Guitar" of AcousticPro, and
// kDreadnought also goes to "Body" of AcousticImg in "Acoustic Pickup". These are two effects with
// a list each: if the order changes in one of them, the shared constant has to be split instead of
// changed, or the other preset moves with it.
constexpr float kDreadnought = 0.0f, kOrchestra = 0.001f, kJumbo = 0.003f;
// For "Back" of olvex.cab2. A sheet that leaves "Back" out does not thereby ask for an open
// cabinet: only listed knobs are set, so it gets whatever the effect starts with. Where the back
// matters to the sound, the sheet has to say so.
constexpr float kClosed = 1.0f;
// Goes to "Mode" of the filter in "Touch Funk". It picks a kind of filter and is no frequency, so
// it is not a value to fine-tune by ear.
constexpr float kBandPass = 0.4f;  // of the envelope filter; its low-pass would swallow high notes
// Positions of "Wave" and "Shift" in "Synth Bass". The fraction comes to about 0.417, and both of
// its numbers have to stay floats: 5 / 12 in whole numbers would be 0 and pick another wave.
// kOctaveDown is a position of the knob too, not a ratio of frequencies, although an octave down
// halves the frequency.
constexpr float kSquare = 5.0f / 12.0f, kOctaveDown = 0.25f;  // of the synth
// The microphone before the middle of the speaker, where it is brightest, or beside it.
constexpr float kCap = 0.5f, kNearCap = 0.35f, kRibbon = 0.003f;

// All are silent over the hum of a single coil at -65 dBFS. "Noisegate" closes as fast as it opens:
// its gain ripples with the wave, and an amp makes tones of that.
//
// Before gain, a threshold as high as it goes: any lower, the beats of a fading chord would open the
// gate again and again. It opens as fast as it can, so that soft notes keep their start.
const Used kFadingGate = {Gate, "olvex.noisegate", {{"Threshold", 1.0f}, {"Speed", 1.0f}}};
/// Before much gain the hum after a palm mute would be heard while that one closes. A fast gate just
/// above the hum stands in front. Both hear the clean guitar and open at the same time.
const Used kFastGate = {Gate, "Ulvo2.NoiseGate", {{"Threshold", 0.64f}, {"Attack", 1.0f}, {"Release", 0.0f}}};
// The same gate as kFadingGate, but in the compressor's place, because a place holds only one
// effect and kFastGate already takes Gate. A preset with both gates therefore has no room for a
// compressor: the generator takes the first entry it finds for a place, and a second one for
// Squeeze would be passed over without a word. Effect and knobs come from kFadingGate, so a new
// threshold there reaches both. It also has to stand below kFadingGate, since objects in a file
// are initialised from top to bottom.
const Used kSecondGate = {Squeeze, kFadingGate.effect, kFadingGate.knobs};
/// Lets notes ring out, and soft ones through.
const Used kGentleGate = {Gate, "olvex.noisegate", {{"Threshold", 0.85f}, {"Speed", 1.0f}}};

// A sheet gives name, category, description, the knob that sets the loudness, and the effects in
// use. That knob is looked up on the effect at Amp and must match its label exactly, or the
// generator stops with an error. It is set after the listed knobs, so a value for it in the list
// would be overwritten. "Edge Of Clean", for example, is levelled by "Master", which leaves
// "Volume" at 0.85 to shape the drive. The first sheet is also saved as the program's default
// preset, so whatever stands at the top is what a new player hears.
const PresetSheet kFactory[] = {
    {"First Light", "Clean", "Clean and open, with everything at hand", "Master", {
        kGentleGate,
        {Amp,     "Ulvo2.TwinYsk"},
        {Cabinet, "olvex.cab2"},
        {Room,    "Ulvo2.DigitalReverb"}}},
    {"Warm Jazz", "Clean", "Round and dark, for the neck pickup", "Volume", {
        {Amp,     "Ulvo2.JC120Brannt", {{"Treble", 0.1f}, {"Middle", 0.7f}, {"Bass", 0.55f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kTweedLux}, {"Mic 1", kRibbon}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.25f}, {"Type", kRoom}}}}},
    {"Touch Funk", "Clean", "The filter follows the pick", "Master", {
        {Squeeze, "Ulvo2.RedComp", {{"Compress", 0.55f}}},
        {Wah,     "Ulvo2.MuTronIII", {{"Mode", kBandPass}}},
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.4f}, {"Bass", 0.4f}, {"Treble", 0.65f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kBlackLux}, {"Mic 1 Across", kCap}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.15f}, {"Type", kRoom}}}}},
    {"Chorus Clean", "Clean", "Glassy, with a wide chorus", "Volume", {
        {Squeeze, "Ulvo2.BlueComp", {{"Threshold", 0.7f}, {"Level", 0.3f}}},
        {Amp,     "Ulvo2.JC120Brannt", {{"Treble", 0.4f}, {"Middle", 0.6f}, {"Bass", 0.5f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kJazzClean}, {"Mic 1 Across", kNearCap}}},
        {Motion,  "Ulvo2.ChorusStereo", {{"Rate", 0.3f}, {"Depth", 0.5f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.35f}, {"Type", kHall}}}}},

    {"Country Twang", "Clean", "Snappy, with a short echo", "Master", {
        {Squeeze, "Ulvo2.RedComp", {{"Compress", 0.5f}}},
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.5f}, {"Bass", 0.4f}, {"Middle", 0.45f}, {"Treble", 0.7f}, {"Bright", 1.0f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kAlnico}, {"Mic 1 Across", kNearCap}}},
        {Echo,    "Ulvo2.Delay", {{"Time", 0.11f}, {"Feedback", 0.15f}, {"Level", 0.55f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.2f}, {"Type", kRoom}}}}},
    {"Surf Tremolo", "Clean", "Pulsing, with a dripping spring", "Master", {
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.5f}, {"Bass", 0.45f}, {"Middle", 0.5f}, {"Treble", 0.6f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kBlackLux}, {"Mic 1 Across", kNearCap}}},
        {Motion,  "Ulvo2.TremoloStereo", {{"Depth", 0.5f}, {"Speed", 0.55f}, {"Phase", 0.0f}}},
        {Room,    "Ulvo2.63Spring", {{"Dwell", 0.6f}, {"Mix", 0.3f}, {"Tone", 0.6f}}}}},
    {"Edge Of Clean", "Crunch", "Clean when played softly, rough when not", "Master", {
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.85f}, {"Bass", 0.4f}, {"Treble", 0.75f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kBlackLux}, {"Mic 1 Across", kNearCap}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.3f}, {"Type", kChamber}}}}},
    {"Slow Blues", "Crunch", "Warm drive that sings on single notes", "Master", {
        {Drive,   "VANTLE.VoodooBlues", {{"Drive", 0.5f}, {"Tone", 0.5f}, {"Level", 0.5f}}},
        {Amp,     "SexyChannel", {{"Gain", 0.5f}, {"Middle", 0.6f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.35f}, {"Type", kChamber}}}}},

    {"Chime Crunch", "Crunch", "Ringing chords with a bite", "Master", {
        {Amp,     "AC Boost", {{"Gain", 0.6f}, {"Bass", 0.3f}, {"Treble", 0.8f}, {"Presence", 0.5f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.25f}, {"Type", kPlate}}}}},
    {"Classic Crunch", "Crunch", "Open power chords", "Master", {
        {Amp,     "Plexi", {{"Gain", 0.65f}, {"Bass", 0.5f}, {"Middle", 0.55f}, {"Treble", 0.6f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.2f}, {"Type", kRoom}}}}},
    {"Hard Rock", "Crunch", "Tight rhythm with a hot front end", "Master", {
        kFadingGate,
        {Amp,     "JCM800", {{"Gain", 0.7f}, {"Bass", 0.55f}, {"Middle", 0.5f}, {"Treble", 0.6f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.15f}, {"Type", kRoom}}}}},
    {"Fast Punk", "Crunch", "Dry, loud and straight ahead", "Master", {
        kFadingGate,
        {Amp,     "JCM900", {{"Gain", 0.65f}, {"Bass", 0.5f}, {"Middle", 0.6f}, {"Treble", 0.6f}}}}},

    {"Fuzz Riff", "Lead", "A wall of fuzz before a clean amp", "Master", {
        kFadingGate,
        {Drive,   "VANTLE.HarmonixBigMuff", {{"Sustain", 0.6f}, {"Tone", 0.75f}, {"Level", 0.4f}}},
        {Amp,     "Plexi", {{"Gain", 0.2f}, {"Bass", 0.7f}, {"Middle", 0.6f}, {"Treble", 0.6f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.2f}, {"Type", kRoom}}}}},
    {"Octave Fuzz", "Lead", "Low riffs, doubled an octave below", "Master", {
        kFastGate, kSecondGate,
        {Drive,   "VANTLE.Spitfire", {{"Level", 0.42f}}},
        {Amp,     "OrangeAD30", {{"Gain", 0.55f}, {"Bass", 0.55f}, {"Middle", 0.6f}, {"Treble", 0.55f}}},
        {Motion,  "Ulvo2.Octaver", {{"Dry", 0.8f}, {"Oct Down", 0.8f}, {"Oct Up", 0.15f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.15f}, {"Type", kRoom}}}}},
    {"Tight Metal", "Metal", "Palm mutes that stop at once", "Master", {
        kFastGate, kSecondGate,
        {Drive,   "Ulvo2.TS9", {{"Drive", 0.1f}, {"Tone", 0.55f}, {"Level", 0.45f}}},
        {Amp,     "Ulvo2.ENGLOrrel", {{"Gain", 0.7f}, {"Bass", 0.4f}, {"Middle", 0.5f}, {"Treble", 0.55f}, {"Presence", 0.7f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kVintage}, {"Mic 1 Across", kNearCap}, {"Back", kClosed}}}}},
    {"Heavy Wall", "Metal", "Massive chords, low tunings welcome", "Master", {
        kFastGate, kSecondGate,
        {Amp,     "Ulvo2.ENGLBrannt", {{"Gain", 0.6f}, {"Bass", 0.65f}, {"Middle", 0.3f}, {"Treble", 0.55f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kTreadplate}, {"Back", kClosed}, {"Mic 1 Across", kNearCap}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.1f}, {"Type", kRoom}}}}},

    {"Singing Lead", "Lead", "Long notes with an echo behind", "Master", {
        kGentleGate,
        {Amp,     "LeadChannel", {{"Gain", 0.7f}, {"Middle", 0.6f}, {"Treble", 0.45f}, {"Lead", 1.0f}}},
        {Echo,    "Ulvo2.MemoryMan", {{"Level", 0.35f}, {"Repeats", 0.4f}, {"Time", 0.42f}, {"Depth", 0.2f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.3f}, {"Type", kHall}}}}},
    {"Stadium Lead", "Lead", "Big, bright and far away", "Master", {
        kGentleGate,
        {Amp,     "Ulvo2.EvhOrrel", {{"Gain", 0.6f}, {"Bass", 0.5f}, {"Middle", 0.55f}, {"Treble", 0.6f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kGreen}, {"Mic 1 Across", kNearCap}, {"Back", kClosed}}},
        {Echo,    "Ulvo2.PingPongDelay", {{"Left", 0.9f}, {"Right", 1.0f}, {"Feedback", 0.35f}, {"Mix", 0.35f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.4f}, {"Type", kHall}}}}},
    {"Twin Lead", "Lead", "A second guitar in thirds: choose the key", "Master", {
        kGentleGate,
        {Squeeze, "Ulvo2.RedComp", {{"Compress", 0.5f}}},
        {Amp,     "Bogner", {{"Gain", 0.6f}, {"Treble", 0.45f}, {"Middle", 0.65f}, {"Bass", 0.5f}, {"Presence", 0.3f}}},
        {Motion,  "Ulvo2.DelayHarmonizer", {{"Mix", 0.4f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.3f}, {"Type", kPlate}}}}},
    {"Wah Solo", "Lead", "The pedal is on: move it", "Master", {
        kGentleGate,
        {Wah,     "Ulvo2.CryWah", {{"Pedal", 0.6f}}},
        {Amp,     "LaneyGH50", {{"Gain", 0.6f}, {"Middle", 0.55f}, {"Treble", 0.6f}}},
        {Echo,    "Ulvo2.Delay", {{"Time", 0.35f}, {"Feedback", 0.35f}, {"Level", 0.5f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.2f}, {"Type", kHall}}}}},

    {"Shimmer Pad", "Ambient", "Notes swell into a choir of octaves", "Master", {
        {Squeeze, "Ulvo2.BlueComp", {{"Level", 0.5f}}},
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.45f}, {"Treble", 0.6f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kBlackDuo}, {"Mic 1 Across", kNearCap}}},
        {Motion,  "OlvexMod2.AutoSwell", {{"Attack", 0.35f}}},
        {Echo,    "Ulvo2.MemoryMan", {{"Level", 0.5f}, {"Repeats", 0.5f}, {"Time", 0.5f}}},
        {Room,    "Ulvo2.AmbientReverb", {{"Level", 0.8f}, {"Decay", 0.7f}, {"Type", 0.25f}}}}},
    {"Slow Waves", "Ambient", "A slow phaser, and echoes that run backwards", "Volume", {
        {Amp,     "Ulvo2.JC120Brannt", {{"Treble", 0.2f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kJazzClean}}},
        {Motion,  "Ulvo2.PhaserPro", {{"Rate", 0.12f}, {"Depth", 0.8f}}},
        {Echo,    "DelayReverse", {{"Feedback", 0.4f}, {"Mix", 0.3f}}},
        {Room,    "Ulvo2.AmbientReverb", {{"Level", 0.45f}, {"Decay", 0.6f}, {"Type", 0.15f}}}}},
    {"Tape Dreams", "Ambient", "Echoes that grow darker and stay", "Volume", {
        {Amp,     "Deluxe65", {{"Treble", 0.45f}, {"Bass", 0.4f}}},
        {Echo,    "OlvexDelay.TapeDelay", {{"Time", 0.45f}, {"Feedback", 0.65f}, {"Mix", 0.35f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.5f}, {"Type", kPlate}}}}},
    {"Pipe Organ", "Ambient", "Five octaves at once, like an organ's stops", "Master", {
        {Squeeze, "Ulvo2.RedComp", {{"Compress", 0.5f}}},
        {Amp,     "Ulvo2.TwinYsk", {{"Volume", 0.45f}, {"Treble", 0.7f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kTweedBass}, {"Mic 1 Across", kCap}, {"Back", kClosed}}},
        {Motion,  "Ulvo2.POG2PolyOctaver", {{"Dry", 0.4f}, {"-2 Oct", 0.15f}, {"-1 Oct", 0.45f}, {"+1 Oct", 0.45f}, {"+2 Oct", 0.3f}, {"Detune", 0.3f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.35f}, {"Type", kChamber}}}}},

    {"Round Bass", "Bass", "Soft and deep, for fingers", "Volume", {
        {Squeeze, "Ulvo2.BassComp"},
        {Amp,     "B15", {{"Treble", 0.25f}, {"Bass", 0.6f}}},
        {Cabinet, "olvex.cab2", {{"Cabinet", kBigBass}, {"Back", kClosed}}}}},
    {"Punch Bass", "Bass", "Fast and clear, for pick and slap", "Master", {
        {Squeeze, "Ulvo2.BassComp"},
        {Amp,     "OrangeAD200", {{"Gain", 0.5f}, {"Treble", 0.65f}, {"Middle", 0.45f}}}}},
    {"Gritty Bass", "Bass", "Drive above, clean lows below", "Volume", {
        kGentleGate,
        {Drive,   "Ulvo2.BassDeluxe", {{"Drive", 0.6f}, {"Blend", 0.6f}, {"Level", 0.2f}, {"Gate", 0.05f}}},
        {Amp,     "Acoustic360", {{"Drive", 0.7f}, {"Blend", 0.6f}}}}},
    {"Synth Bass", "Bass", "A square wave an octave below the guitar", "Volume", {
        {Squeeze, "Ulvo2.BassComp"},
        {Amp,     "RedHead", {{"Treble", 0.55f}, {"Bass", 0.8f}}},
        {Motion,  "Ulvo2.GuitarSynth", {{"Attack", 0.0f}, {"Dry", 0.1f}, {"Wet", 1.0f}, {"Level", 0.8f}, {"Wave", kSquare}, {"Shift", kOctaveDown}, {"Filter", 0.12f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.15f}, {"Type", kRoom}}}}},

    {"Acoustic Strum", "Acoustic", "An electric guitar becomes a steel-string", "Volume", {
        {Squeeze, "Ulvo2.BlueComp", {{"Threshold", 0.7f}, {"Level", 0.3f}}},
        {Amp,     "AcousticPro", {{"Guitar", kDreadnought}, {"Middle", 0.75f}, {"Top", 0.2f}, {"Strings", 0.2f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.25f}, {"Type", kRoom}}}}},
    {"Acoustic Picking", "Acoustic", "Even and clear, for single strings", "Volume", {
        {Squeeze, "Ulvo2.BBEOpticalComp", {{"Compress", 0.5f}}},
        {Amp,     "AcousticPro", {{"Guitar", kOrchestra}, {"Middle", 0.75f}, {"Top", 0.2f}, {"Strings", 0.2f}}},
        {Motion,  "Ulvo2.AcousticChorus", {{"Mix", 0.25f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.35f}, {"Type", kHall}}}}},
    {"Acoustic Stage", "Acoustic", "A large guitar in a large room", "Volume", {
        {Amp,     "AcousticPro", {{"Guitar", kJumbo}, {"Top", 0.2f}, {"Strings", 0.2f}}},
        {Echo,    "Ulvo2.Delay", {{"Time", 0.38f}, {"Feedback", 0.3f}, {"Level", 0.4f}}},
        {Room,    "Ulvo2.AcousticReverb", {{"Type", 0.5f}}}}},
    {"Acoustic Pickup", "Acoustic", "Gives an acoustic guitar its wood back", "Volume", {
        {Squeeze, "Ulvo2.BBEOpticalComp", {{"Compress", 0.4f}}},
        {Amp,     "AcousticImg", {{"Body", kDreadnought}, {"High", 0.75f}}},
        {Room,    "Ulvo2.DigitalReverb", {{"Level", 0.2f}, {"Type", kChamber}}}}},
};
// The generator numbers its files by the order of the table, from Preset.0 for "First Light" to
// Preset.31 for "Acoustic Pickup". The build stops here when a sheet is added or lost, so that the
// size of the bank changes only on purpose. The order is not checked: a sheet that is moved or put
// in the middle shifts the file numbers of those after it.
static_assert(std::size(kFactory) == 32);

}  // namespace

// clang-format on

std::span<const PresetSheet> factorySheets() { return kFactory; }
