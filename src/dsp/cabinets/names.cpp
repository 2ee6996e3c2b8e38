#include "dsp/cabinets/names.h"

namespace {

using enum Size;
using enum Back;
using enum Speaker;
using enum Mic;

// clang-format off
// Chance: another number gives another copy of the same cabinet. Those here keep all of them apart
// and within the span of real ones, as CabinetsTest measures. The last two are for the classic
// amplifiers: how loud each needs its cabinet, and how far off the cap they are heard.
constexpr NamedCabinet kCabinets[] = {
    //         size      back    speaker        mic   cm  chance  dB  edge
    {0,  1, {Four10,   Open,   JensenAlnico,  SM57,   4, 141}, 14, 0.3f},  // Bassman, 1959
    {0,  2, {Two12,    Open,   JensenAlnico,  SM57,   4, 278}, 14, 0.5f},
    {0,  3, {Four12,   Closed, Greenback,     SM57,   4, 141}, 16, 0.5f},  // Plexi
    {0,  4, {Four12,   Closed, G12H55,        SM57,   4,  24}, 14, 0.5f},
    {0,  6, {Four12,   Closed, G12T75,        SM57,   4,  65}, 14, 0.5f},  // 4x12 Celest T-75s
    {0,  7, {Four12,   Closed, G12T75,        R121,   4,  51}, 14, 0.5f},
    {0,  8, {Four12,   Closed, G12T75,        MD421,  4, 126}, 14, 0.5f},
    {0,  9, {Four12,   Closed, Vintage30,     SM57,   4,  92}, 14, 0.5f},  // 4x12 Celest V-30s
    {0, 10, {Four12,   Closed, Vintage30,     MD421,  4, 238}, 14, 0.5f},
    {0, 11, {Four12,   Closed, Vintage30,     SM57,   2, 255},  7, 0.6f},  // Rectifier, signature
    {0, 12, {Four12,   Closed, Vintage30,     SM57,   3, 258}, 10, 0.6f},  // 4x12 Treadplate
    {0, 13, {Four12,   Closed, Vintage30,     R121,   4, 283}, 14, 0.5f},
    {0, 14, {Two12,    Open,   Blue,          MD421,  4,  84}, 14, 0.5f},
    {0, 15, {Two12,    Open,   Blue,          SM57,   4, 233}, 14, 0.5f},  // 2x12 Alnico Blue
    {0, 16, {Two12,    Open,   Gold,          SM57,   4, 283}, 14, 0.5f},
    {0, 17, {Two12,    Open,   Blue,          R121,   4, 232}, 14, 0.5f},
    {0, 18, {Two12,    Open,   Greenback,     SM57,   4, 267}, 13, 0.4f},  // 2x12 British 30
    {0, 19, {Four10,   Open,   JensenAlnico,  SM57,   4,  94}, 21, 0.3f},  // Bassman
    {0, 20, {Four12,   Closed, VType,         SM57,   4, 287}, 14, 0.6f},  // JCM800, Gurus
    {0, 21, {Four12,   Closed, Anniversary,   SM57,   4, 149}, 14, 0.5f},
    {0, 22, {Four12,   Closed, Redback,       SM57,   6, 251},  6, 0.3f},  // power amplifier
    {0, 23, {Two12,    Open,   Roland,        SM57,   4, 145}, 18, 0.4f},  // 2x12 Jazz Clean
    {0, 24, {Four12,   Closed, G12T75,        SM57,   4, 293}, 15, 0.7f},  // JCM900
    {0, 25, {Four12,   Closed, Vintage30,     SM57,   4, 195}, 11, 0.6f},  // 4x12 OR V-30s
    {0, 26, {One12,    Open,   AType,         SM57,   4,  80}, 14, 0.5f},
    {0, 27, {One12,    Open,   JensenAlnico,  SM57,   4, 120}, 13, 0.3f},  // 1x12 Tweed Lux
    {0, 28, {Two12,    Open,   Roland,        C414,   6, 137}, 22, 0.4f},  // Jazz Clean, signature
    {0, 29, {Two12,    Open,   NeoCreamback,  SM57,   4, 179}, 14, 0.5f},
    {0, 30, {Two12,    Open,   JensenCeramic, SM57,   4, 258}, 18, 0.3f},  // 2x12 Black Duo
    {0, 31, {Two12,    Open,   CreambackM65,  SM57,   4, 102}, 14, 0.5f},
    {0, 32, {Four12,   Closed, Greenback,     SM57,   4, 120}, 12, 0.5f},  // 4x12 Green 25s
    {0, 33, {One12,    Open,   JensenCeramic, SM57,   4, 202}, 14, 0.3f},  // 1x12 Black Lux
    {0, 34, {Four10,   Closed, JensenAlnico,  SM57,   4, 282}, 14, 0.5f},  // 4x10 Tweed Bass
    {0, 35, {One10,    Open,   JensenAlnico,  SM57,   4,  18}, 14, 0.5f},
    {0, 36, {One12,    Open,   G1265,         SM57,   4, 200}, 14, 0.5f},
    {0, 37, {Two12,    Closed, CreambackH75,  SM57,   4, 252}, 14, 0.5f},
    {0, 38, {Two12,    Open,   Greenback,     SM57,   4,  85}, 18, 0.4f},  // 2x12 Green25
    {0, 39, {Four12,   Closed, Fane,          SM57,   4, 237}, 10, 0.4f},  // 4x12 Hiway 4123
    {0, 40, {Four10,   Closed, JensenAlnico,  SM57,   3, 177}, 14, 0.5f},  // 4x10 P10Q
    {0, 41, {Four12,   Closed, Vintage30,     SM57,   4,  66}, 14, 0.5f},  // 4x12 ENG
    {0, 42, {Four12,   Closed, G1265,         SM57,   4, 189}, 14, 0.5f},  // 4x12 1965A
    {0, 43, {Two12,    Closed, Vintage30,     SM57,   4,  94}, 14, 0.5f},  // 2x12 Orange
    {0, 44, {Four12,   Closed, Eminence,      SM57,   3, 231}, 14, 0.5f},  // 4x12 Thrasher
    {0, 45, {Four12,   Closed, Eminence,      SM57,   4,  90}, 14, 0.5f},  // 4x12 Legend
    {0, 46, {One12,    Open,   JensenCeramic, SM57,   4, 288}, 14, 0.5f},  // 1x12 C-12K
    {0, 47, {Two12,    Open,   JensenCeramic, SM57,   4,  41}, 14, 0.5f},  // 2x12 Vibro
    {0, 48, {Two12,    Open,   ClassicLead80, SM57,   4, 191}, 14, 0.5f},  // 2x12 Chrome
    {2,  1, {One18,    Closed, Bass18,        SM57,   4, 173}},  // 1x18 Big Bass
    {2,  5, {Eight10,  Closed, Bass,          SM57,   4, 297}},  // 8x10 Bass Superb Eight
    {2,  6, {Six10,    Closed, Bass,          SM57,   4,  24}},  // 6x10 Bass Superb Six
    {2,  8, {One12,    Open,   Eminence,      SM57,   4,  59}},  // 1x12 Blues Lux
    {2, 12, {One12,    Open,   JensenCeramic, SM57,   4,  46}},  // 1x12 Vibro Lux
    {2, 14, {Two12,    Open,   G12T75,        SM57,   4, 269}},  // 2x12 British 900
    {2, 28, {Two12,    Open,   Fane,          SM57,   4,  54}},  // 2x12 Hiway Fane
    {2, 36, {Four12,   Closed, VType,         SM57,   4,  48}},  // 4x12 British G12V
    {3,  0, {Two10,    Closed, Bass,          SM57,   4, 123}},  // 2x10 Bass Superb Duo
    {3,  2, {One12,    Closed, Eminence,      SM57,   4,  26}},  // 1x12 Hot Rod
    {3,  3, {One12,    Open,   C90,           SM57,   4,  53}},  // 1x12 Solo Star
    {3,  7, {Four12,   Closed, CreambackH75,  SM57,   4, 292}},  // 4x12 Metal V
    {3,  8, {Four12,   Closed, Vintage30,     SM57,   2, 100}},  // 4x12 Rectifier
    {4,  0, {Four12,   Open,   Anniversary,   SM57,   4, 265}},  // 4x12 British Fiber
    {4,  1, {Two10,    Closed, BassHorn,      SM57,   4,  59}},  // 2x10 Bass GK CX
    {4,  2, {Two12Bass, Closed, BassHorn,     SM57,   4, 182}},  // 2x12 Bass GK Neo
};
// clang-format on

/// The same for the captured speakers.
constexpr uint32_t kCapturedChance[15] = {40, 70, 70, 71, 30, 72, 81, 53,
                                          81, 30, 85, 81, 63, 92, 70};

}  // namespace

std::span<const NamedCabinet> namedCabinets() { return kCabinets; }

CabinetVoice capturedVoice(int speaker, bool closedBack, int microphone) {
    constexpr Size kSizes[] = {One12, Two12, Four12};
    const int cone = (speaker - 1) / 3;
    const int size = (speaker - 1) % 3;
    return {.size = kSizes[size],
            .back = closedBack ? Closed : Open,
            .speaker = static_cast<Speaker>(cone),
            .mic = static_cast<Mic>(microphone),
            .cone = kCapturedChance[cone],
            .box = static_cast<uint32_t>(1 + 6 * size + 3 * closedBack + microphone)};
}
