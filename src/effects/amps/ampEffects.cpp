#include "effects/amps/Acoustic.h"
#include "effects/amps/BodyFx.h"
#include "effects/amps/ClassicAmp.h"
#include "effects/amps/ampDesigns.h"
#include "effects/families.h"

namespace {

template <const AmpDesign& design>
constexpr EffectEntry amp(const char* key, const char* name, const char* kind) {
    return {key, make<ClassicAmp, design>, "Amp", name, kind, "other"};
}

template <class Fx, const BodyVoice& voice>
constexpr EffectEntry body(const char* key, const char* name, const char* kind) {
    return {key, make<Fx, voice>, "Amp", name, kind, "other"};
}

// clang-format off
constexpr EffectEntry kAmps[] = {
    amp<ampPlexi>(            "Plexi",                  "Open Crunch",     "British amp, open crunch"),
    amp<ampPlexiNewCtrl>(     "HarvoDesktop.Plexi",     "Plain Crunch",    "British amp, five knobs"),
    amp<ampJCM800>(           "JCM800",                 "Hot Crunch",      "British amp, hard rock"),
    amp<ampJCM900>(           "JCM900",                 "Tight Rock",      "British amp, tight and loud"),
    amp<ampLaneyGH50>(        "LaneyGH50",              "Raw Rock",        "British amp, raw drive"),
    amp<ampAC30TB>(           "AC Boost",               "Chime Boost",     "British amp, chime and bite"),
    amp<ampMatchlessDC30>(    "MatchlessDC30",          "Sweet Chime",     "Boutique amp, chime to crunch"),
    amp<ampHiwatt103>(        "Hiwatt103",              "Loud Clean",      "British amp, clean and hard"),
    amp<ampAD30>(             "OrangeAD30",             "Thick Crunch",    "British amp, thick middle"),
    amp<ampTwin>(             "Twin",                   "Bell Clean",      "American amp, clean and wide"),
    amp<ampTwinNewCtrl>(      "HarvoDesktop.Twin",      "Plain Bell",      "American amp, clean, with a master"),
    amp<ampTwinYsk>(          "TwinYsk",                "Soft Bell",       "American amp, clean and soft"),
    amp<ampTwinYskUlvo2>(     "Ulvo2.TwinYsk",          "Bell Head",       "American clean amp, no cabinet"),
    amp<ampDeluxe57>(         "Deluxe57",               "Tweed Growl",     "Small American amp, early break-up"),
    amp<ampDeluxe65>(         "Deluxe65",               "Black Sparkle",   "Small American amp, clean to edge"),
    amp<ampBassman>(          "Bassman",                "Tweed Punch",     "American amp, warm crunch"),
    amp<ampDrZ>(              "DrZ",                    "Pure Push",       "Boutique amp, power tube drive"),
    amp<ampJC120>(            "RolandJC120",            "Glass Combo",     "Transistor amp, clean"),
    amp<ampJC120Brannt>(      "JC120Brannt",            "Ice Combo",       "Transistor amp, clean and cool"),
    amp<ampJC120BranntUlvo2>( "Ulvo2.JC120Brannt",      "Ice Head",        "Transistor clean amp, no cabinet"),
    amp<ampRectifier>(        "Rectifier",              "Heavy Wall",      "American high gain, massive"),
    amp<ampRectifierNewCtrl>( "HarvoDesktop.Rectifier", "Plain Wall",      "American high gain, five knobs"),
    amp<ampRectifierYsk>(     "RectifierYsk",           "Carved Wall",     "American high gain, shaped drive"),
    amp<ampRectifierYskUlvo2>("Ulvo2.RectifierYsk",     "Wall Head",       "American high gain, no cabinet"),
    amp<ampENGL>(             "ENGL",                   "Cold Steel",      "German high gain, tight and dry"),
    amp<ampENGLOrrel>(        "ENGLOrrel",              "Deep Steel",      "German high gain, full lows"),
    amp<ampENGLOrrelUlvo2>(   "Ulvo2.ENGLOrrel",        "Steel Head",      "German high gain, no cabinet"),
    amp<ampENGLBrannt>(       "ENGLBrannt",             "Fast Steel",      "German high gain, two voices"),
    amp<ampENGLBranntUlvo2>(  "Ulvo2.ENGLBrannt",       "Fast Head",       "Two-voice high gain, no cabinet"),
    amp<ampBogner>(           "Bogner",                 "Velvet Lead",     "Boutique high gain, smooth"),
    amp<ampEVH>(              "EVH",                    "Brown Roar",      "High gain, singing lead"),
    amp<ampEVHOrrel>(         "EvhOrrel",               "Dark Roar",       "High gain, dense and dark"),
    amp<ampEvhOrrelUlvo2>(    "Ulvo2.EvhOrrel",         "Roar Head",       "High gain, no cabinet"),
    amp<ampGurusSexy>(        "SexyChannel",            "Silk Drive",      "Boutique amp, light drive"),
    amp<ampGurusCrunch>(      "CrunchChannel",          "Bite Drive",      "Boutique amp, crunch"),
    amp<ampGurusClean>(       "LeadChannel",            "Singing Lead",    "Boutique amp, clean to lead"),
    amp<ampSVT>(              "SVT",                    "Big Bass",        "Tube bass amp, full"),
    amp<ampAD200>(            "OrangeAD200",            "Plain Bass",      "Tube bass amp, direct"),
    amp<ampB15>(              "B15",                    "Round Bass",      "Small tube bass amp, warm"),
    amp<ampGK800>(            "GK800",                  "Punch Bass",      "Transistor bass amp, punchy"),
    amp<ampGK700>(            "GK700RBII",              "Lean Bass",       "Transistor bass amp, driven"),
    amp<ampRedhead>(          "RedHead",                "Clear Bass",      "Bass amp, studio clean"),
    amp<ampSuperBassman>(     "SuperBassman",           "Blend Bass",      "Bass amp, clean and drive at once"),
    amp<ampAcoustic360>(      "Acoustic360",            "Growl Bass",      "Bass amp, growling middle"),
    amp<ampPoweramp>(         "PowerAmp",               "Open Power",      "Power amp, for a preamp in front"),
    {"Acoustic", make<ampAcoustic>, "Amp", "Warm Wood", "Acoustic guitar amp", "other"},
    body<BodyImager, ampAcousticImg>(        "AcousticImg",          "Wood Image",  "Acoustic body for a pickup"),
    body<BodyImager, ampAcousticImgAura>(    "VANTLE.AcousticImgAura", "Wood Aura", "Acoustic body for a pickup, bold"),
    body<BodyImager, ampAcousticImgUlvo2>(   "Ulvo2.AcousticImgAura", "Soft Aura",  "Acoustic body for a pickup, gentle"),
    body<BodySimulator, ampAcousticPro>(     "AcousticPro",          "Wood Maker",  "Acoustic from an electric guitar"),
    body<BodySimulator, ampAcousticSimVantle>("VANTLE.AcousticSim",  "Wood Strings", "Acoustic from electric, bright"),
    body<BodySimulator, ampAcousticSimUlvo2>("Ulvo2.AcousticSim",    "Soft Strings", "Acoustic from electric, gentle"),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> ampEffects() { return kAmps; }
