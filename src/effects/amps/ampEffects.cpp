#include "effects/amps/ClassicAmp.h"
#include "effects/amps/ampDesigns.h"
#include "effects/families.h"

namespace {

template <const AmpDesign& design>
std::unique_ptr<IFxCommon> amp() {
    return std::make_unique<ClassicAmp>(design);
}

// clang-format off
constexpr EffectEntry kAmps[] = {
    // key                     effect                       category name             kind                                   face
    {"Plexi",                   amp<ampPlexi>,               "Amp", "Open Crunch",    "British amp, open crunch",            "other"},
    {"HarvoDesktop.Plexi",      amp<ampPlexiNewCtrl>,        "Amp", "Plain Crunch",   "British amp, five knobs",             "other"},
    {"JCM800",                  amp<ampJCM800>,              "Amp", "Hot Crunch",     "British amp, hard rock",              "other"},
    {"JCM900",                  amp<ampJCM900>,              "Amp", "Tight Rock",     "British amp, tight and loud",         "other"},
    {"LaneyGH50",               amp<ampLaneyGH50>,           "Amp", "Raw Rock",       "British amp, raw drive",              "other"},
    {"AC Boost",                amp<ampAC30TB>,              "Amp", "Chime Boost",    "British amp, chime and bite",         "other"},
    {"MatchlessDC30",           amp<ampMatchlessDC30>,       "Amp", "Sweet Chime",    "Boutique amp, chime to crunch",       "other"},
    {"Hiwatt103",               amp<ampHiwatt103>,           "Amp", "Loud Clean",     "British amp, clean and hard",         "other"},
    {"OrangeAD30",              amp<ampAD30>,                "Amp", "Thick Crunch",   "British amp, thick middle",           "other"},
    {"Twin",                    amp<ampTwin>,                "Amp", "Bell Clean",     "American amp, clean and wide",        "other"},
    {"HarvoDesktop.Twin",       amp<ampTwinNewCtrl>,         "Amp", "Plain Bell",     "American amp, clean, with a master",  "other"},
    {"TwinYsk",                 amp<ampTwinYsk>,             "Amp", "Soft Bell",      "American amp, clean and soft",        "other"},
    {"Ulvo2.TwinYsk",           amp<ampTwinYskUlvo2>,        "Amp", "Bell Head",      "American clean amp, no cabinet",      "other"},
    {"Deluxe57",                amp<ampDeluxe57>,            "Amp", "Tweed Growl",    "Small American amp, early break-up",  "other"},
    {"Deluxe65",                amp<ampDeluxe65>,            "Amp", "Black Sparkle",  "Small American amp, clean to edge",   "other"},
    {"Bassman",                 amp<ampBassman>,             "Amp", "Tweed Punch",    "American amp, warm crunch",           "other"},
    {"DrZ",                     amp<ampDrZ>,                 "Amp", "Pure Push",      "Boutique amp, power tube drive",      "other"},
    {"RolandJC120",             amp<ampJC120>,               "Amp", "Glass Combo",    "Transistor amp, clean",               "other"},
    {"JC120Brannt",             amp<ampJC120Brannt>,         "Amp", "Ice Combo",      "Transistor amp, clean and cool",      "other"},
    {"Ulvo2.JC120Brannt",       amp<ampJC120BranntUlvo2>,    "Amp", "Ice Head",       "Transistor clean amp, no cabinet",    "other"},
    {"Rectifier",               amp<ampRectifier>,           "Amp", "Heavy Wall",     "American high gain, massive",         "other"},
    {"HarvoDesktop.Rectifier",  amp<ampRectifierNewCtrl>,    "Amp", "Plain Wall",     "American high gain, five knobs",      "other"},
    {"RectifierYsk",            amp<ampRectifierYsk>,        "Amp", "Carved Wall",    "American high gain, shaped drive",    "other"},
    {"Ulvo2.RectifierYsk",      amp<ampRectifierYskUlvo2>,   "Amp", "Wall Head",      "American high gain, no cabinet",      "other"},
    {"ENGL",                    amp<ampENGL>,                "Amp", "Cold Steel",     "German high gain, tight and dry",     "other"},
    {"ENGLOrrel",               amp<ampENGLOrrel>,           "Amp", "Deep Steel",     "German high gain, full lows",         "other"},
    {"Ulvo2.ENGLOrrel",         amp<ampENGLOrrelUlvo2>,      "Amp", "Steel Head",     "German high gain, no cabinet",        "other"},
    {"ENGLBrannt",              amp<ampENGLBrannt>,          "Amp", "Fast Steel",     "German high gain, two voices",        "other"},
    {"Ulvo2.ENGLBrannt",        amp<ampENGLBranntUlvo2>,     "Amp", "Fast Head",      "Two-voice high gain, no cabinet",     "other"},
    {"Bogner",                  amp<ampBogner>,              "Amp", "Velvet Lead",    "Boutique high gain, smooth",          "other"},
    {"EVH",                     amp<ampEVH>,                 "Amp", "Brown Roar",     "High gain, singing lead",             "other"},
    {"EvhOrrel",                amp<ampEVHOrrel>,            "Amp", "Dark Roar",      "High gain, dense and dark",           "other"},
    {"Ulvo2.EvhOrrel",          amp<ampEvhOrrelUlvo2>,       "Amp", "Roar Head",      "High gain, no cabinet",               "other"},
    {"SexyChannel",             amp<ampGurusSexy>,           "Amp", "Silk Drive",     "Boutique amp, light drive",           "other"},
    {"CrunchChannel",           amp<ampGurusCrunch>,         "Amp", "Bite Drive",     "Boutique amp, crunch",                "other"},
    {"LeadChannel",             amp<ampGurusClean>,          "Amp", "Singing Lead",   "Boutique amp, clean to lead",         "other"},
    {"SVT",                     amp<ampSVT>,                 "Amp", "Big Bass",       "Tube bass amp, full",                 "other"},
    {"OrangeAD200",             amp<ampAD200>,               "Amp", "Plain Bass",     "Tube bass amp, direct",               "other"},
    {"B15",                     amp<ampB15>,                 "Amp", "Round Bass",     "Small tube bass amp, warm",           "other"},
    {"GK800",                   amp<ampGK800>,               "Amp", "Punch Bass",     "Transistor bass amp, punchy",         "other"},
    {"GK700RBII",               amp<ampGK700>,               "Amp", "Lean Bass",      "Transistor bass amp, driven",         "other"},
    {"RedHead",                 amp<ampRedhead>,             "Amp", "Clear Bass",     "Bass amp, studio clean",              "other"},
    {"SuperBassman",            amp<ampSuperBassman>,        "Amp", "Blend Bass",     "Bass amp, clean and drive at once",   "other"},
    {"Acoustic360",             amp<ampAcoustic360>,         "Amp", "Growl Bass",     "Bass amp, growling middle",           "other"},
    {"PowerAmp",                amp<ampPoweramp>,            "Amp", "Open Power",     "Power amp, for a preamp in front",    "other"},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> ampEffects() { return kAmps; }
