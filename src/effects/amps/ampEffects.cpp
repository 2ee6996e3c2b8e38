/*
 * Lists the built-in amplifiers and acoustic bodies as a table that is complete at compile time.
 * Three small helpers fill its rows, each resting on the one before: body() takes any effect
 * class, amp() settles on ClassicAmp, and head() also asks for a cabinet. The design is a template
 * argument, so each row carries its own ready factory and nothing has to be looked up by key to
 * build an effect. ampEffects() hands the table out.
 */
#include "effects/amps/Acoustic.h"
#include "effects/amps/BodyFx.h"
#include "effects/amps/ClassicAmp.h"
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampGroups.h"
#include "effects/families.h"

namespace {

// The designs are a pack, so an effect class may take one, several or none. As references in a
// template they must name objects that live as long as the program, which the extern ones in the
// headers do. Key, name and kind are all plain strings: the compiler won't notice if two of them
// are swapped in a row.
template <class Fx, const auto&... design>
constexpr EffectEntry body(int sortKey, const char* key, const char* name, const char* kind) {
    // The sort key is used twice, as the place in the picker and for the light. Its hundreds
    // decide the light: 326 / 100 * 100 is 300, so high gain, while 208 gives 200, which has no
    // case of its own in ampFigure() and ends as crunch. Moving a row to another hundred therefore
    // changes its colour as well. The keys go up in twos, so there is room to put a new row
    // between two others.
    return {key, make<Fx, design...>, Category::Amp, name, kind, ampFigure(sortKey), true, sortKey};
}

// Takes the design alone, since the class is always ClassicAmp. The extern declaration is enough
// here: just the design's address is needed, not its contents, so the amplifiers can be described
// in files of their own.
template <const AmpDesign& design>
constexpr EffectEntry amp(int sortKey, const char* key, const char* name, const char* kind) {
    return body<ClassicAmp, design>(sortKey, key, name, kind);
}

template <const AmpDesign& design>
constexpr EffectEntry head(int sortKey, const char* key, const char* name, const char* kind) {
    // Built as an ordinary amp first, so that a head differs from it in the cabinet's role and
    // nothing else. Whatever is later changed in body() or amp() reaches the heads too.
    EffectEntry entry = amp<design>(sortKey, key, name, kind);
    entry.cabinet = CabinetRole::Needs;
    return entry;
}

// clang-format off

// The number is the place in the picker: see ampGroups.h.
constexpr EffectEntry kAmps[] = {
    amp<ampTwin>(              102, "Twin",                   "Bell Clean",    "American amp, clean and wide"),
    amp<ampTwinNewCtrl>(       104, "HarvoDesktop.Twin",      "Plain Bell",    "American amp, clean, with master"),
    amp<ampTwinYsk>(           106, "TwinYsk",                "Soft Bell",     "American amp, clean and soft"),
    head<ampTwinYskUlvo2>(     108, "Ulvo2.TwinYsk",          "Bell Head",     "American head, clean and soft"),
    amp<ampJC120>(             110, "RolandJC120",            "Glass Combo",   "Transistor amp, clean"),
    amp<ampJC120Brannt>(       112, "JC120Brannt",            "Ice Combo",     "Transistor amp, clean and cool"),
    head<ampJC120BranntUlvo2>( 114, "Ulvo2.JC120Brannt",      "Ice Head",      "Transistor head, clean and cool"),
    amp<ampHiwatt103>(         116, "Hiwatt103",              "Loud Clean",    "British amp, clean and hard"),
    amp<ampDeluxe65>(          118, "Deluxe65",               "Black Sparkle", "American amp, clean to edge"),
    amp<ampPoweramp>(          120, "PowerAmp",               "Open Power",    "Power amp, after a preamp"),

    amp<ampDeluxe57>(          202, "Deluxe57",               "Tweed Growl",   "American amp, early break-up"),
    amp<ampBassman>(           204, "Bassman",                "Tweed Punch",   "American amp, warm crunch"),
    amp<ampMatchlessDC30>(     206, "MatchlessDC30",          "Sweet Chime",   "Boutique amp, chime to crunch"),
    amp<ampAC30TB>(            208, "AC Boost",               "Chime Boost",   "British amp, chime and bite"),
    amp<ampDrZ>(               210, "DrZ",                    "Pure Push",     "Boutique amp, power tube drive"),
    amp<ampGurusSexy>(         212, "SexyChannel",            "Silk Drive",    "Boutique amp, light drive"),
    amp<ampGurusCrunch>(       214, "CrunchChannel",          "Bite Drive",    "Boutique amp, crunch"),
    amp<ampPlexi>(             216, "Plexi",                  "Open Crunch",   "British amp, open crunch"),
    amp<ampPlexiNewCtrl>(      218, "HarvoDesktop.Plexi",     "Plain Crunch",  "British amp, five knobs"),
    amp<ampAD30>(              220, "OrangeAD30",             "Thick Crunch",  "British amp, thick middle"),
    amp<ampLaneyGH50>(         222, "LaneyGH50",              "Raw Rock",      "British amp, raw drive"),
    amp<ampJCM800>(            224, "JCM800",                 "Hot Crunch",    "British amp, hard rock"),
    amp<ampJCM900>(            226, "JCM900",                 "Tight Rock",    "British amp, tight and loud"),
    amp<ampGurusClean>(        228, "LeadChannel",            "Singing Lead",  "Boutique amp, clean to lead"),

    amp<ampBogner>(            302, "Bogner",                 "Velvet Lead",   "Boutique amp, smooth high gain"),
    amp<ampEVH>(               304, "EVH",                    "Brown Roar",    "High-gain amp, singing lead"),
    amp<ampEVHOrrel>(          306, "EvhOrrel",               "Dark Roar",     "High-gain amp, dense and dark"),
    head<ampEvhOrrelUlvo2>(    308, "Ulvo2.EvhOrrel",         "Roar Head",     "High-gain head, dense and dark"),
    amp<ampRectifier>(         310, "Rectifier",              "Heavy Wall",    "High-gain amp, massive"),
    amp<ampRectifierNewCtrl>(  312, "HarvoDesktop.Rectifier", "Plain Wall",    "High-gain amp, five knobs"),
    amp<ampRectifierYsk>(      314, "RectifierYsk",           "Carved Wall",   "High-gain amp, shaped drive"),
    head<ampRectifierYskUlvo2>(316, "Ulvo2.RectifierYsk",     "Wall Head",     "High-gain head, massive"),
    amp<ampENGL>(              318, "ENGL",                   "Cold Steel",    "German amp, tight high gain"),
    amp<ampENGLOrrel>(         320, "ENGLOrrel",              "Deep Steel",    "German amp, deep high gain"),
    head<ampENGLOrrelUlvo2>(   322, "Ulvo2.ENGLOrrel",        "Steel Head",    "German head, deep high gain"),
    amp<ampENGLBrannt>(        324, "ENGLBrannt",             "Fast Steel",    "German amp, two high-gain voices"),
    head<ampENGLBranntUlvo2>(  326, "Ulvo2.ENGLBrannt",       "Fast Head",     "German head, two high-gain voices"),

    amp<ampRedhead>(           402, "RedHead",                "Clear Bass",    "Bass amp, studio clean"),
    head<ampB15>(              404, "B15",                    "Round Bass",    "Tube bass head, warm"),
    amp<ampSVT>(               406, "SVT",                    "Big Bass",      "Tube bass amp, full"),
    amp<ampAD200>(             408, "OrangeAD200",            "Plain Bass",    "Tube bass amp, direct"),
    amp<ampGK800>(             410, "GK800",                  "Punch Bass",    "Transistor bass amp, punchy"),
    amp<ampGK700>(             412, "GK700RBII",              "Lean Bass",     "Transistor bass amp, driven"),
    amp<ampSuperBassman>(      414, "SuperBassman",           "Blend Bass",    "Bass amp, clean and drive"),
    amp<ampAcoustic360>(       416, "Acoustic360",            "Growl Bass",    "Bass amp, growling middle"),

    body<ampAcoustic>(                         502, "Acoustic",               "Warm Wood",     "Acoustic amp, warm"),
    body<BodyImager, ampAcousticImg>(          504, "AcousticImg",            "Wood Image",    "Acoustic body for piezos"),
    body<BodyImager, ampAcousticImgAura>(      506, "VANTLE.AcousticImgAura", "Wood Aura",     "Acoustic body for piezos, bold"),
    body<BodyImager, ampAcousticImgUlvo2>(     508, "Ulvo2.AcousticImgAura",  "Soft Aura",     "Acoustic body for piezos, gentle"),
    body<BodySimulator, ampAcousticPro>(       510, "AcousticPro",            "Wood Maker",    "Acoustic body for electrics"),
    body<BodySimulator, ampAcousticSimVantle>( 512, "VANTLE.AcousticSim",     "Wood Strings",  "Acoustic body for electrics, bright"),
    body<BodySimulator, ampAcousticSimUlvo2>(  514, "Ulvo2.AcousticSim",      "Soft Strings",  "Acoustic body for electrics, gentle"),
};
// clang-format on

}  // namespace

// The table is constant and lives as long as the program, so the span and the strings in it never
// go stale. As it is filled at compile time, it can be read even while other files' globals are
// still being set up.
std::span<const EffectEntry> ampEffects() { return kAmps; }
