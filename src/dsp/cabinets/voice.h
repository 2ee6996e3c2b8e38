#pragma once

#include <cstdint>
#include <vector>

enum class Size : uint8_t {
    One10,
    One12,
    Two12,
    Four12,
    Four10,
    Two10,
    Six10,
    Eight10,
    Two12Bass,
    One18,
};
enum class Back : uint8_t { Open, Closed };
enum class Speaker : uint8_t {
    Greenback,
    CreambackH75,
    CreambackM65,
    G1265,
    Vintage30,
    Blue,
    NeoCreamback,
    Redback,
    Anniversary,
    AType,
    VType,
    G12T75,
    G12H55,
    ClassicLead80,
    Gold,  // in the order of captures
    JensenCeramic,
    JensenAlnico,
    Fane,
    Roland,
    Eminence,
    C90,
    Bass,
    Bass18,
    BassHorn,
};
enum class Mic : uint8_t { SM57, MD421, R121, C414 };

/// What a miked cabinet is made of.
struct CabinetVoice {
    Size size;
    Back back;
    Speaker speaker;
    Mic mic = Mic::SM57;
    float distanceCm = 4.0f;  // of the microphone: the nearer, the more lows
    uint32_t cone = 1;        // no two cones are alike: any number makes another
    uint32_t box = 0;         // nor are two boxes with the same cones
    float levelDb = 14.0f;    // mean gain from 200 Hz to 1 kHz
    float place = 0.0f;       // of the microphone: 0 before the cap, the brightest, 1 at the edge
};

/// Its impulse response. Minimum phase: a close microphone hears the nearest cone at once.
std::vector<float> designCabinet(const CabinetVoice& voice, float rateHz);
