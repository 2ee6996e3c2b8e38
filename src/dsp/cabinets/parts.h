#pragma once

#include <array>
#include <iterator>

// What boxes, speakers and microphones do to the sound, in the order of their enums in voice.h.

/// A peaking filter: one bump or dip of a frequency response.
struct Peak {
    float hz;
    float db;
    float q;
};

/// The frequency response of a speaker enclosure.
struct Box {
    float resonanceHz;
    float resonanceDb;
    float lowerCornerHz;
    Peak dip;            // where half a wave fits the depth, or the back wave cancels
    float neighboursDb;  // the other cones, heard a little later
    float presence;      // factor on the frequency of the speaker's peaks: small cones are brighter
};
// clang-format off
inline constexpr Box kBoxes[][2] = {
    //          open                                         closed
    /* 1x10 */ {{160, 4,  95, {420, -2, 1.5f}, -60, 1.26f}, {130, 6, 80, {600, -3, 1.5f}, -60, 1.26f}},
    /* 1x12 */ {{138, 5,  78, {300, -2, 1.5f}, -60, 1.00f}, {120, 7, 68, {520, -3, 1.5f}, -60, 1.00f}},
    /* 2x12 */ {{120, 6,  70, {280, -2, 1.5f}, -20, 1.00f}, {110, 6.5f, 59, {500, -3, 1.5f}, -20, 1.00f}},
    /* 4x12 */ {{115, 6,  66, {330, -2, 1.5f}, -17, 1.00f}, {112, 6.5f, 59, {490, -4, 1.7f}, -17, 1.00f}},
    /* 4x10 */ {{135, 5,  74, {340, -2, 1.5f}, -17, 1.15f}, {120, 7, 66, {520, -3, 1.5f}, -17, 1.15f}},
    /* 2x10 */ {{ 98, 5,  52, {400, -2, 1.5f}, -20, 1.00f}, { 95, 6, 50, {450, -3, 1.5f}, -20, 1.00f}},
    /* 6x10 */ {{ 90, 6,  47, {420, -4, 1.2f}, -17, 1.00f}, { 88, 7, 46, {420, -4, 1.2f}, -17, 1.00f}},
    /* 8x10 */ {{ 82, 7,  43, {380, -5, 1.2f}, -16, 0.95f}, { 80, 8, 42, {380, -5, 1.2f}, -16, 0.95f}},
    /* 2x12 bass */ {{95, 6, 48, {480, -3, 1.3f}, -20, 1.0f}, {92, 7, 46, {480, -3, 1.3f}, -20, 1.0f}},
    /* 1x18 */ {{ 66, 7,  35, {300, -4, 1.2f}, -60, 1.00f}, { 64, 7, 35, {300, -4, 1.2f}, -60, 1.00f}},
};

/// The frequency response of a loudspeaker: its low-pass corner and its resonances.
struct Cone {
    float upperCornerHz;
    std::array<Peak, 4> peaks;
};
inline constexpr Cone kCones[] = {
    /* G12M */           {6100, {{{2600, 5, 1.2f}, { 600, 2.0f, 0.9f}}}},
    /* G12H-75 */        {6450, {{{3000, 5, 1.2f}, { 130, -1.0f, 1.0f}}}},
    /* G12M-65 */        {6100, {{{2400, 4, 1.1f}, { 600, 1.5f, 0.9f}, {110, 1.5f, 1.0f}}}},
    /* G12-65 */         {6250, {{{2800, 4, 1.0f}, { 120, -1.5f, 1.0f}}}},
    /* Vintage 30 */     {6700, {{{3700, 5, 1.6f}, {2000, 2.5f, 2.5f}, {1600, -2.5f, 3.0f}}}},
    /* Blue */           {6900, {{{2300, 4, 2.2f}, {4500, 6, 2.2f}, {3200, -2.5f, 3.0f}}}},
    /* Neo Creamback */  {6550, {{{3100, 5, 1.2f}, { 600, 1, 0.9f}, {110, 1.5f, 1.0f}, {3700, 1.5f, 3.0f}}}},
    /* G12H-150 */       {6300, {{{2600, 3, 0.9f}, { 120, 1.5f, 0.8f}}}},
    /* G12H Anniv. */    {6750, {{{3500, 6, 1.5f}, {1750, 2.5f, 2.0f}, {120, -2.5f, 0.8f}}}},
    /* A-Type */         {7000, {{{4000, 6, 1.4f}, { 700, -2.5f, 1.0f}}}},
    /* V-Type */         {6600, {{{2800, 4, 1.2f}, {3800, 1.5f, 2.5f}, {500, 1, 1.0f}}}},
    /* G12T-75 */        {8000, {{{2700, 7, 1.4f}, { 800, -2.5f, 1.4f}}}},
    /* G12H-55 */        {6450, {{{3200, 5, 1.3f}, {  85, 3, 1.0f}}}},
    /* Classic Lead */   {7100, {{{3500, 6, 1.2f}, {1600, 1, 2.0f}}}},
    /* Gold */           {6700, {{{4000, 5, 1.3f}, {2300, 2.5f, 2.5f}, {3000, -1, 3.0f}}}},
    /* Jensen C12 */     {7200, {{{3500, 6, 1.4f}, {  90, -3, 1.0f}, {500, -1, 1.0f}}}},
    /* Jensen P12 */     {6600, {{{3000, 4, 1.1f}, {  90, -2, 1.0f}, {700, 1, 0.8f}}}},
    /* Fane */           {6900, {{{3000, 4, 0.9f}, {1200, 1, 1.0f}}}},
    /* Roland */         {8500, {{{4500, 7, 1.2f}}}},
    /* Eminence */       {6450, {{{2600, 5, 1.2f}, { 110, 1.5f, 0.8f}}}},
    /* C90 */            {6450, {{{2500, 4, 1.1f}, { 110, 2, 0.8f}, {1500, 1, 1.5f}}}},
    /* bass */           {4700, {{{2400, 3, 1.3f}, { 900, 1, 1.0f}}}},
    /* bass, eighteen */ {3100, {{{1500, 2, 1.0f}}}},
    /* bass with horn */ {6500, {{{2700, 3, 1.2f}, {5000, 3, 1.5f}}}},
};

/// Decibels against an SM57 on the same spot.
inline constexpr float kMicHz[] = {100, 250, 700, 2000, 3150, 4000, 5000, 6300, 8000, 12000};
inline constexpr float kMicDb[][std::size(kMicHz)] = {
    /* SM57 */  {0, 0, 0,  0,  0,  0,  0,  0,  0,  0},
    /* MD421 */ {3, 2, 0,  0,  1,  2,  0, -3, -1,  0},
    /* R121 */  {4, 3, 0, -1, -2, -3, -4, -5, -5, -7},
    /* C414 */  {2, 0, 0, -1, -2, -3, -3, -3,  0,  2},
};
/// What a microphone at the edge of the cone hears, against one before the cap.
inline constexpr float kEdgeDb[std::size(kMicHz)] = {1, 2, 0, -2, -3, -6, -8, -9, -9, -9};
// clang-format on
