#include "dsp/cabinets/names.h"

namespace {

using enum Size;
using enum Back;
using enum Speaker;
using enum Mic;

// clang-format off
// The last number is chance: another one gives another copy of the same cabinet. Those here keep
// all of them apart and within the span of real ones; tools/cabinets measures that.
constexpr NamedCabinet kCabinets[] = {
    //         size      back    speaker        mic    cm  level  chance
    {0,  1, {Four10,   Open,   JensenAlnico,  SM57,  4, 14, 141}},  // Bassman, 1959
    {0,  2, {Two12,    Open,   JensenAlnico,  SM57,  4, 14, 278}},
    {0,  3, {Four12,   Closed, Greenback,     SM57,  4, 16, 141}},  // Plexi
    {0,  4, {Four12,   Closed, G12H55,        SM57,  4, 14,  24}},
    {0,  6, {Four12,   Closed, G12T75,        SM57,  4, 14,  65}},  // 4x12 Celest T-75s
    {0,  7, {Four12,   Closed, G12T75,        R121,  4, 14,  51}},
    {0,  8, {Four12,   Closed, G12T75,        MD421, 4, 14, 126}},
    {0,  9, {Four12,   Closed, Vintage30,     SM57,  4, 14,  92}},  // 4x12 Celest V-30s
    {0, 10, {Four12,   Closed, Vintage30,     MD421, 4, 14, 238}},
    {0, 11, {Four12,   Closed, Vintage30,     SM57,  2,  9, 255}},  // Rectifier, signature
    {0, 12, {Four12,   Closed, Vintage30,     SM57,  3, 10, 258}},  // 4x12 Treadplate
    {0, 13, {Four12,   Closed, Vintage30,     R121,  4, 14, 283}},
    {0, 14, {Two12,    Open,   Blue,          MD421, 4, 14,  84}},
    {0, 15, {Two12,    Open,   Blue,          SM57,  4, 14, 233}},  // 2x12 Alnico Blue
    {0, 16, {Two12,    Open,   Gold,          SM57,  4, 14, 283}},
    {0, 17, {Two12,    Open,   Blue,          R121,  4, 14, 232}},
    {0, 18, {Two12,    Open,   Greenback,     SM57,  4,  9, 267}},  // 2x12 British 30
    {0, 19, {Four10,   Open,   JensenAlnico,  SM57,  4, 21,  94}},  // Bassman
    {0, 20, {Four12,   Closed, VType,         SM57,  4, 14, 287}},  // JCM800, Gurus
    {0, 21, {Four12,   Closed, Anniversary,   SM57,  4, 14, 149}},
    {0, 22, {Four12,   Closed, Redback,       SM57,  6,  6, 251}},  // power amplifier
    {0, 23, {Two12,    Open,   Roland,        SM57,  4, 14, 145}},  // 2x12 Jazz Clean
    {0, 24, {Four12,   Closed, G12T75,        SM57,  4, 14, 293}},  // JCM900
    {0, 25, {Four12,   Closed, Vintage30,     SM57,  4, 12, 195}},  // 4x12 OR V-30s
    {0, 26, {One12,    Open,   AType,         SM57,  4, 14,  80}},
    {0, 27, {One12,    Open,   JensenAlnico,  SM57,  4, 12, 120}},  // 1x12 Tweed Lux
    {0, 28, {Two12,    Open,   Roland,        C414,  6, 14, 137}},  // Jazz Clean, signature
    {0, 29, {Two12,    Open,   NeoCreamback,  SM57,  4, 14, 179}},
    {0, 30, {Two12,    Open,   JensenCeramic, SM57,  4, 14, 258}},  // 2x12 Black Duo
    {0, 31, {Two12,    Open,   CreambackM65,  SM57,  4, 14, 102}},
    {0, 32, {Four12,   Closed, Greenback,     SM57,  4, 14, 120}},  // 4x12 Green 25s
    {0, 33, {One12,    Open,   JensenCeramic, SM57,  4, 14, 202}},  // 1x12 Black Lux
    {0, 34, {Four10,   Closed, JensenAlnico,  SM57,  4, 14, 282}},  // 4x10 Tweed Bass
    {0, 35, {One10,    Open,   JensenAlnico,  SM57,  4, 14,  18}},
    {0, 36, {One12,    Open,   G1265,         SM57,  4, 14, 200}},
    {0, 37, {Two12,    Closed, CreambackH75,  SM57,  4, 14, 252}},
    {0, 38, {Two12,    Open,   Greenback,     SM57,  4, 14,  85}},  // 2x12 Green25
    {0, 39, {Four12,   Closed, Fane,          SM57,  4, 14, 237}},  // 4x12 Hiway 4123
    {0, 40, {Four10,   Closed, JensenAlnico,  SM57,  3, 14, 177}},  // 4x10 P10Q
    {0, 41, {Four12,   Closed, Vintage30,     SM57,  4, 14,  66}},  // 4x12 ENG
    {0, 42, {Four12,   Closed, G1265,         SM57,  4, 14, 189}},  // 4x12 1965A
    {0, 43, {Two12,    Closed, Vintage30,     SM57,  4, 14,  94}},  // 2x12 Orange
    {0, 44, {Four12,   Closed, Eminence,      SM57,  3, 14, 231}},  // 4x12 Thrasher
    {0, 45, {Four12,   Closed, Eminence,      SM57,  4, 14,  90}},  // 4x12 Legend
    {0, 46, {One12,    Open,   JensenCeramic, SM57,  4, 14, 288}},  // 1x12 C-12K
    {0, 47, {Two12,    Open,   JensenCeramic, SM57,  4, 14,  41}},  // 2x12 Vibro
    {0, 48, {Two12,    Open,   ClassicLead80, SM57,  4, 14, 191}},  // 2x12 Chrome
    {2,  1, {One18,    Closed, Bass18,        SM57,  4, 14, 173}},  // 1x18 Big Bass
    {2,  5, {Eight10,  Closed, Bass,          SM57,  4, 14, 297}},  // 8x10 Bass Superb Eight
    {2,  6, {Six10,    Closed, Bass,          SM57,  4, 14,  24}},  // 6x10 Bass Superb Six
    {2,  8, {One12,    Open,   Eminence,      SM57,  4, 14,  59}},  // 1x12 Blues Lux
    {2, 12, {One12,    Open,   JensenCeramic, SM57,  4, 14,  46}},  // 1x12 Vibro Lux
    {2, 14, {Two12,    Open,   G12T75,        SM57,  4, 14, 269}},  // 2x12 British 900
    {2, 28, {Two12,    Open,   Fane,          SM57,  4, 14,  54}},  // 2x12 Hiway Fane
    {2, 36, {Four12,   Closed, VType,         SM57,  4, 14,  48}},  // 4x12 British G12V
    {3,  0, {Two10,    Closed, Bass,          SM57,  4, 14, 123}},  // 2x10 Bass Superb Duo
    {3,  2, {One12,    Closed, Eminence,      SM57,  4, 14,  26}},  // 1x12 Hot Rod
    {3,  3, {One12,    Open,   C90,           SM57,  4, 14,  53}},  // 1x12 Solo Star
    {3,  7, {Four12,   Closed, CreambackH75,  SM57,  4, 14, 292}},  // 4x12 Metal V
    {3,  8, {Four12,   Closed, Vintage30,     SM57,  2, 14, 100}},  // 4x12 Rectifier
    {4,  0, {Four12,   Open,   Anniversary,   SM57,  4, 14, 265}},  // 4x12 British Fiber
    {4,  1, {Two10,    Closed, BassHorn,      SM57,  4, 14,  59}},  // 2x10 Bass GK CX
    {4,  2, {Two12Bass, Closed, BassHorn,     SM57,  4, 14, 182}},  // 2x12 Bass GK Neo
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
