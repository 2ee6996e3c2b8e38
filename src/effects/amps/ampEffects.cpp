#include "effects/amps/Acoustic.h"
#include "effects/amps/BodyFx.h"
#include "effects/amps/ClassicAmp.h"
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampGroups.h"
#include "effects/families.h"

namespace {

using Start = std::span<const StartValue>;

template <class Fx, const auto&... design>
constexpr EffectEntry body(int sortKey, const char* key, const char* name, const char* kind,
                           Start start = {}) {
    return {key, make<Fx, design...>, "Amp", name, kind, ampFigure(sortKey), true, start, sortKey};
}

template <const AmpDesign& design>
constexpr EffectEntry amp(int sortKey, const char* key, const char* name, const char* kind,
                          Start start = {}) {
    return body<ClassicAmp, design>(sortKey, key, name, kind, start);
}

template <const AmpDesign& design>
constexpr EffectEntry head(int sortKey, const char* key, const char* name, const char* kind,
                           Start start = {}) {
    EffectEntry entry = amp<design>(sortKey, key, name, kind, start);
    entry.cabinet = CabinetRole::Needs;
    return entry;
}

// clang-format off

// The last level knob of an amp that is picked starts where it is as loud as the factory presets,
// as a mean of several ways to play: heads before a cabinet at its default level.
constexpr StartValue kPlainBell[] =    {{4, 0.36f}};
constexpr StartValue kSoftBell[] =     {{4, 0.49f}};
constexpr StartValue kGlassCombo[] =   {{1, 0.38f}};
constexpr StartValue kIceCombo[] =     {{1, 0.38f}};
constexpr StartValue kLoudClean[] =    {{4, 0.55f}};
constexpr StartValue kBlackSparkle[] = {{0, 0.51f}};
constexpr StartValue kOpenPower[] =    {{0, 0.53f}};
constexpr StartValue kSweetChime[] =   {{4, 0.46f}};
constexpr StartValue kChimeBoost[] =   {{4, 0.54f}};
constexpr StartValue kPurePush[] =     {{2, 0.29f}};
constexpr StartValue kOpenCrunch[] =   {{4, 0.59f}};
constexpr StartValue kPlainCrunch[] =  {{4, 0.57f}};
constexpr StartValue kClearBass[] =    {{2, 0.50f}};
constexpr StartValue kWoodImage[] =    {{0, 0.56f}};
constexpr StartValue kWoodAura[] =     {{0, 0.56f}};
constexpr StartValue kSoftAura[] =     {{0, 0.54f}};
constexpr StartValue kSoftStrings[] =  {{3, 0.415f}};
constexpr StartValue kBellHead[] =     {{4, 0.19f}};  // Master
constexpr StartValue kIceHead[] =      {{1, 0.18f}};  // Volume
constexpr StartValue kRoarHead[] =     {{4, 0.065f}};  // Master
constexpr StartValue kWallHead[] =     {{0, 0.11f}};  // Master
constexpr StartValue kSteelHead[] =    {{4, 0.13f}};  // Master
constexpr StartValue kFastHead[] =     {{5, 0.205f}};  // Master
constexpr StartValue kRoundBass[] =    {{0, 0.275f}};  // Volume
constexpr StartValue kBigBass[] =      {{4, 0.32f}};  // Volume
constexpr StartValue kPlainBass[] =    {{0, 0.23f}};  // Master
constexpr StartValue kPunchBass[] =    {{0, 0.69f}};  // Volume
constexpr StartValue kLeanBass[] =     {{0, 0.59f}};  // Volume
constexpr StartValue kBlendBass[] =    {{0, 0.20f}};  // Master
constexpr StartValue kGrowlBass[] =    {{0, 0.26f}};  // Volume
constexpr StartValue kWarmWood[] =     {{0, 0.82f}};  // Master
constexpr StartValue kWoodMaker[] =    {{3, 0.08f}};  // Volume
constexpr StartValue kWoodStrings[] =  {{3, 0.08f}};  // Volume
constexpr StartValue kVelvetLead[] =   {{5, 0.62f}};
constexpr StartValue kTweedPunch[] =   {{5, 0.51f}};
constexpr StartValue kBiteDrive[] =    {{1, 0.36f}};
constexpr StartValue kColdSteel[] =    {{4, 0.67f}};
constexpr StartValue kFastSteel[] =    {{5, 0.65f}};
constexpr StartValue kDeepSteel[] =    {{4, 0.66f}};
constexpr StartValue kBrownRoar[] =    {{4, 0.65f}};
constexpr StartValue kDarkRoar[] =     {{4, 0.655f}};
constexpr StartValue kPlainWall[] =    {{4, 0.63f}};
constexpr StartValue kHotCrunch[] =    {{4, 0.61f}};
constexpr StartValue kTightRock[] =    {{4, 0.615f}};
constexpr StartValue kRawRock[] =      {{4, 0.605f}};
constexpr StartValue kSingingLead[] =  {{1, 0.535f}};
constexpr StartValue kThickCrunch[] =  {{0, 0.64f}};
constexpr StartValue kHeavyWall[] =    {{0, 0.635f}};
constexpr StartValue kCarvedWall[] =   {{0, 0.545f}};
constexpr StartValue kSilkDrive[] =    {{1, 0.34f}};
constexpr StartValue kBellClean[] =    {{0, 0.52f}};
constexpr StartValue kTweedGrowl[] =   {{2, 0.30f}};

// The number is the place in the picker: see ampGroups.h.
constexpr EffectEntry kAmps[] = {
    amp<ampTwin>(              102, "Twin",                   "Bell Clean",    "American amp, clean and wide", kBellClean),
    amp<ampTwinNewCtrl>(       104, "HarvoDesktop.Twin",      "Plain Bell",    "American amp, clean, with master", kPlainBell),
    amp<ampTwinYsk>(           106, "TwinYsk",                "Soft Bell",     "American amp, clean and soft", kSoftBell),
    head<ampTwinYskUlvo2>(     108, "Ulvo2.TwinYsk",          "Bell Head",     "American head, clean and soft", kBellHead),
    amp<ampJC120>(             110, "RolandJC120",            "Glass Combo",   "Transistor amp, clean", kGlassCombo),
    amp<ampJC120Brannt>(       112, "JC120Brannt",            "Ice Combo",     "Transistor amp, clean and cool", kIceCombo),
    head<ampJC120BranntUlvo2>( 114, "Ulvo2.JC120Brannt",      "Ice Head",      "Transistor head, clean and cool", kIceHead),
    amp<ampHiwatt103>(         116, "Hiwatt103",              "Loud Clean",    "British amp, clean and hard", kLoudClean),
    amp<ampDeluxe65>(          118, "Deluxe65",               "Black Sparkle", "American amp, clean to edge", kBlackSparkle),
    amp<ampPoweramp>(          120, "PowerAmp",               "Open Power",    "Power amp, after a preamp", kOpenPower),

    amp<ampDeluxe57>(          202, "Deluxe57",               "Tweed Growl",   "American amp, early break-up", kTweedGrowl),
    amp<ampBassman>(           204, "Bassman",                "Tweed Punch",   "American amp, warm crunch", kTweedPunch),
    amp<ampMatchlessDC30>(     206, "MatchlessDC30",          "Sweet Chime",   "Boutique amp, chime to crunch", kSweetChime),
    amp<ampAC30TB>(            208, "AC Boost",               "Chime Boost",   "British amp, chime and bite", kChimeBoost),
    amp<ampDrZ>(               210, "DrZ",                    "Pure Push",     "Boutique amp, power tube drive", kPurePush),
    amp<ampGurusSexy>(         212, "SexyChannel",            "Silk Drive",    "Boutique amp, light drive", kSilkDrive),
    amp<ampGurusCrunch>(       214, "CrunchChannel",          "Bite Drive",    "Boutique amp, crunch", kBiteDrive),
    amp<ampPlexi>(             216, "Plexi",                  "Open Crunch",   "British amp, open crunch", kOpenCrunch),
    amp<ampPlexiNewCtrl>(      218, "HarvoDesktop.Plexi",     "Plain Crunch",  "British amp, five knobs", kPlainCrunch),
    amp<ampAD30>(              220, "OrangeAD30",             "Thick Crunch",  "British amp, thick middle", kThickCrunch),
    amp<ampLaneyGH50>(         222, "LaneyGH50",              "Raw Rock",      "British amp, raw drive", kRawRock),
    amp<ampJCM800>(            224, "JCM800",                 "Hot Crunch",    "British amp, hard rock", kHotCrunch),
    amp<ampJCM900>(            226, "JCM900",                 "Tight Rock",    "British amp, tight and loud", kTightRock),
    amp<ampGurusClean>(        228, "LeadChannel",            "Singing Lead",  "Boutique amp, clean to lead", kSingingLead),

    amp<ampBogner>(            302, "Bogner",                 "Velvet Lead",   "Boutique amp, smooth high gain", kVelvetLead),
    amp<ampEVH>(               304, "EVH",                    "Brown Roar",    "High-gain amp, singing lead", kBrownRoar),
    amp<ampEVHOrrel>(          306, "EvhOrrel",               "Dark Roar",     "High-gain amp, dense and dark", kDarkRoar),
    head<ampEvhOrrelUlvo2>(    308, "Ulvo2.EvhOrrel",         "Roar Head",     "High-gain head, dense and dark", kRoarHead),
    amp<ampRectifier>(         310, "Rectifier",              "Heavy Wall",    "High-gain amp, massive", kHeavyWall),
    amp<ampRectifierNewCtrl>(  312, "HarvoDesktop.Rectifier", "Plain Wall",    "High-gain amp, five knobs", kPlainWall),
    amp<ampRectifierYsk>(      314, "RectifierYsk",           "Carved Wall",   "High-gain amp, shaped drive", kCarvedWall),
    head<ampRectifierYskUlvo2>(316, "Ulvo2.RectifierYsk",     "Wall Head",     "High-gain head, massive", kWallHead),
    amp<ampENGL>(              318, "ENGL",                   "Cold Steel",    "German amp, tight high gain", kColdSteel),
    amp<ampENGLOrrel>(         320, "ENGLOrrel",              "Deep Steel",    "German amp, deep high gain", kDeepSteel),
    head<ampENGLOrrelUlvo2>(   322, "Ulvo2.ENGLOrrel",        "Steel Head",    "German head, deep high gain", kSteelHead),
    amp<ampENGLBrannt>(        324, "ENGLBrannt",             "Fast Steel",    "German amp, two high-gain voices", kFastSteel),
    head<ampENGLBranntUlvo2>(  326, "Ulvo2.ENGLBrannt",       "Fast Head",     "German head, two high-gain voices", kFastHead),

    amp<ampRedhead>(           402, "RedHead",                "Clear Bass",    "Bass amp, studio clean", kClearBass),
    head<ampB15>(              404, "B15",                    "Round Bass",    "Tube bass head, warm", kRoundBass),
    amp<ampSVT>(               406, "SVT",                    "Big Bass",      "Tube bass amp, full", kBigBass),
    amp<ampAD200>(             408, "OrangeAD200",            "Plain Bass",    "Tube bass amp, direct", kPlainBass),
    amp<ampGK800>(             410, "GK800",                  "Punch Bass",    "Transistor bass amp, punchy", kPunchBass),
    amp<ampGK700>(             412, "GK700RBII",              "Lean Bass",     "Transistor bass amp, driven", kLeanBass),
    amp<ampSuperBassman>(      414, "SuperBassman",           "Blend Bass",    "Bass amp, clean and drive", kBlendBass),
    amp<ampAcoustic360>(       416, "Acoustic360",            "Growl Bass",    "Bass amp, growling middle", kGrowlBass),

    body<ampAcoustic>(                         502, "Acoustic",               "Warm Wood",     "Acoustic amp, warm", kWarmWood),
    body<BodyImager, ampAcousticImg>(          504, "AcousticImg",            "Wood Image",    "Acoustic body for piezos", kWoodImage),
    body<BodyImager, ampAcousticImgAura>(      506, "VANTLE.AcousticImgAura", "Wood Aura",     "Acoustic body for piezos, bold", kWoodAura),
    body<BodyImager, ampAcousticImgUlvo2>(     508, "Ulvo2.AcousticImgAura",  "Soft Aura",     "Acoustic body for piezos, gentle", kSoftAura),
    body<BodySimulator, ampAcousticPro>(       510, "AcousticPro",            "Wood Maker",    "Acoustic body for electrics", kWoodMaker),
    body<BodySimulator, ampAcousticSimVantle>( 512, "VANTLE.AcousticSim",     "Wood Strings",  "Acoustic body for electrics, bright", kWoodStrings),
    body<BodySimulator, ampAcousticSimUlvo2>(  514, "Ulvo2.AcousticSim",      "Soft Strings",  "Acoustic body for electrics, gentle", kSoftStrings),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> ampEffects() { return kAmps; }
