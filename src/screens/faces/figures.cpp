/*
 * Gives each figure its wave: a formula for how far the string and its companions leave the rest
 * line. drawingOf finds the formula and shapeOf draws the seeded variation, both once per wave.
 * displacement is then called with the two for each point, and adds what the formulas leave out:
 * the rest at both ends, the swell and the weaker lower half. The formulas keep no state, so
 * points can be asked for in any order.
 */
#include "screens/faces/figures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
using Shape = const WaveShape&;

/// `turns` full waves, counted in turns.
double s(double turns) { return std::sin(2.0 * std::numbers::pi * turns); }
double bell(double x, double centre, double width) {
    const double u = (x - centre) / width;
    return std::exp(-u * u);
}

double overdrive(double x, double t, int, Shape shape) {
    // The gain runs from 0.8 for the string to 5.8 for the last companion. Dividing by tanh(g)
    // keeps the peaks at 1, so that only their roundness changes.
    const double g = 0.8 + 5.0 * t;
    return std::tanh(g * s(shape.turns * x)) / std::tanh(g);
}
double distortion(double x, double t, int, Shape shape) {
    // The string is a plain sine; the last companion is driven five times, clipped, and flat at
    // 0.45.
    return std::clamp((1.0 + 4.0 * t) * s(shape.turns * x), -1.0, 1.0) * (1.0 - 0.55 * t);
}
double fuzz(double x, double, int j, Shape shape) {
    double sum = 0.0;
    // Odd partials of height 1, 1/3, 1/5 add up towards a square wave. The string has two of them
    // and each companion one more than the one before, so the flanks get steeper.
    for (int n = 0; n < 2 + j; ++n) sum += s((2 * n + 1) * shape.turns * x) / (2 * n + 1);
    return 1.1 * sum;
}
double boost(double x, double t, int, Shape shape) {
    return s(1.5 * shape.turns * x) * std::pow(x, 1.6) * (1.0 - 0.75 * t);
}
double gate(double x, double t, int, Shape) {
    constexpr double opens = 0.38;
    const double after = x - opens;
    // The wave is counted from the opening, so it starts at zero and joins the flat part without a
    // jump.
    return after < 0.0 ? 0.0 : s(6.0 * after) * std::exp(-2.2 * after) * (1.0 - 0.8 * t);
}
double compressor(double x, double t, int, Shape) {
    // Dies away along the string, but stays level at 0.5 for the last companion.
    return s(7.0 * x) * std::lerp(0.85 * std::exp(-1.6 * x), 0.5, t);
}
double equaliser(double x, double t, int, Shape shape) {
    double sum = 0.0;
    for (int i = 0; i < 3; ++i) sum += shape.lifts[i] * bell(x, shape.bells[i], 0.1);
    // The factor falls from 1 to -0.7, so the later companions lie mirrored across the rest line.
    return sum * (1.0 - 1.7 * t);
}
// The peak travels from 0.2 to 0.8. Taking 0.2 off puts its top at 1 and the rest below the line.
double wah(double x, double t, int, Shape) { return 1.2 * bell(x, 0.2 + 0.6 * t, 0.09) - 0.2; }
double chorus(double x, double t, int, Shape shape) {
    return s(shape.turns * x + 0.42 * t * std::sin(std::numbers::pi * x));
}
double phaser(double x, double t, int, Shape) { return s(2.0 * x + 0.9 * t * s(x)); }
double tremolo(double x, double t, int, Shape) {
    return s(14.0 * x) * (0.5 - 0.5 * std::cos(6.0 * std::numbers::pi * x)) * (1.0 - 0.75 * t);
}
double rotary(double x, double t, int, Shape shape) { return s(shape.turns * x + 0.5 * t); }
double delay(double x, double t, int, Shape) {
    double sum = 0.0, loud = 1.2;
    // Four repeats, at 0.17, 0.39, 0.61 and 0.83, with heights 1.2, 0.79, 0.52 and 0.34.
    for (double at = 0.17; at < 1.0; at += 0.22, loud *= 0.66) {
        const double u = (x - at) / 0.032;
        sum += loud * (1.0 - 1.4 * u * u) * std::exp(-u * u);
    }
    return sum * (1.0 - 0.8 * t);
}
double pingPong(double x, double t, int, Shape) {
    double sum = 0.0, loud = 1.0;
    // The negative factor throws each repeat to the other side: 1, -0.72, 0.52, -0.37, 0.27.
    for (double at = 0.14; at < 0.95; at += 0.18, loud *= -0.72) sum += loud * bell(x, at, 0.05);
    return sum * (1.0 - 0.8 * t);
}
double hall(double x, double t, int, Shape) {
    return (0.6 * s(11.0 * x) + 0.4 * s(17.0 * x)) * std::pow(1.0 - x, 1.3) * (1.0 - 0.8 * t);
}
double spring(double x, double t, int, Shape) {
    return s(16.0 * x + 0.45 * t) * std::pow(1.0 - x, 0.7);
}
double plate(double x, double t, int, Shape) {
    return s((4.0 + 2.5 * x) * x + 0.35 * t) * (1.0 - 0.55 * x);
}
double octaveStack(double x, double t, int j, Shape) { return s((2 + j) * x) * (0.95 - 0.5 * t); }
double pitchSweep(double x, double t, int, Shape) {
    return s((1.5 + (4.5 - 3.0 * t) * x) * x) * (0.95 - 0.4 * t);
}
double pitchDive(double x, double t, int j, Shape shape) {
    // Reads the sweep from its far end, so the narrow waves come first and widen.
    return pitchSweep(1.0 - x, t, j, shape) * (0.45 + 0.55 * x);
}
double octavePair(double x, double t, int j, Shape) {
    // Three waves for the string, half as many for odd companions and twice as many for even ones:
    // an octave down and an octave up.
    return s((j == 0 ? 3.0 : j % 2 ? 1.5 : 6.0) * x) * (0.95 - 0.6 * t);
}
double octaveBelow(double x, double t, int, Shape) {
    return std::lerp(0.5 * s(3.0 * x), s(1.5 * x), t);
}
double harmony(double x, double t, int, Shape) {
    return s((3.0 + 1.5 * t) * x) * bell(x, 0.25 + 0.55 * t, 0.25);
}
double divider(double x, double t, int j, Shape) {
    // Four waves, then two, then one; `min` ends the halving at the second companion.
    return std::tanh(5.0 * s(4.0 / (1 << std::min(j, 2)) * x)) * (0.45 + 0.5 * t);
}
double roundDivider(double x, double t, int j, Shape) {
    return std::tanh(2.0 * s((j == 0 ? 4.0 : 2.0) * x)) * (0.4 + 0.6 * t);
}
double synth(double x, double t, int, Shape) {
    double saw = 0.0;
    // Partials of height 1/n make a sawtooth. As the shift is multiplied by n too, t moves it as a
    // whole and leaves its form.
    for (int n = 1; n <= 7; ++n) saw += s(n * (3.0 * x + 0.2 * t)) / n;
    return 0.55 * saw * (1.0 - 0.6 * t);
}
/// The outline of a guitar's body: two bouts and a waist, on both sides of the string.
double guitarBody(double x, double t, int j, Shape shape) {
    const double upper = (0.5 + 0.06 * shape.turns) * bell(x, shape.bells[2] + 0.02, 0.15);
    return (j % 2 ? -1.0 : 1.0) * (bell(x, shape.bells[0], 0.22) + upper) * (1.0 - 0.5 * t);
}
/// A string that is pulled aside, and let go.
double guitarString(double x, double t, int, Shape) {
    // Climbs to 1 at x = 0.3 and falls to 0 at the end. The last factor goes from 1 to -0.8, so
    // companions swing through to the other side.
    return std::min(x / 0.3, (1.0 - x) / 0.7) * (1.0 - 1.8 * t);
}
double flanger(double x, double t, int, Shape) {
    return s(1.5 * x) * std::cos(2.0 * std::numbers::pi * (3.0 + 5.0 * t) * x);
}
double calm(double x, double t, int, Shape shape) { return s(shape.turns * x) * (1.0 - 0.8 * t); }

// clang-format off
constexpr std::pair<Figure, Drawing> kDrawings[] = {
    {Figure::Gate,       {gate}},             {Figure::Compressor,   {compressor}},
    {Figure::Boost,      {boost, true}},      {Figure::Overdrive,    {overdrive, true}},
    {Figure::Distortion, {distortion, true}}, {Figure::Fuzz,         {fuzz, true}},
    {Figure::Equaliser,  {equaliser}},        {Figure::Wah,          {wah}},
    {Figure::Chorus,     {chorus}},           {Figure::Flanger,      {flanger}},
    {Figure::Phaser,     {phaser}},           {Figure::Rotary,       {rotary}},
    {Figure::Tremolo,    {tremolo}},          {Figure::Delay,        {delay}},
    {Figure::Echo,       {delay}},            {Figure::PingPong,     {pingPong}},
    {Figure::Room,       {hall}},             {Figure::Hall,         {hall}},
    {Figure::Plate,      {plate}},            {Figure::Spring,       {spring}},
    {Figure::Reverb,     {hall}},             {Figure::PitchSweep,   {pitchSweep}},
    {Figure::PitchDive,  {pitchDive}},        {Figure::OctavePair,   {octavePair}},
    {Figure::OctaveStack, {octaveStack}},     {Figure::OctaveBelow,  {octaveBelow}},
    {Figure::Divider,    {divider}},          {Figure::DividerRound, {roundDivider}},
    {Figure::Harmony,    {harmony}},          {Figure::Synth,        {synth}},
    {Figure::GuitarBody, {guitarBody}},       {Figure::GuitarString, {guitarString}},
};
// clang-format on
}  // namespace

Drawing drawingOf(Figure figure) {
    for (const auto& [one, drawing] : kDrawings) {
        if (one == figure) return drawing;
    }
    return {calm};
}

WaveShape shapeOf(const Drawing& drawing, Seed& seed) {
    constexpr double lowerHalves[] = {1.0, 0.75, 0.55};
    WaveShape shape;
    shape.turns = seed.between(1.5, 4.0);
    for (int i = 0; i < 3; ++i) {
        // Steps of 0.22 over a range of 0.2 keep the bells in order: 0.18 to 0.38, 0.4 to 0.6 and
        // 0.62 to 0.82.
        shape.bells[i] = seed.between(0.18, 0.38) + 0.22 * i;
        shape.lifts[i] = seed.between(0.3, 0.85) * (seed.next() < 0.35 ? -1.0 : 1.0);
    }
    // Figures without drive keep the defaults, a full lower half and no swell, and take no draws
    // for them.
    if (drawing.drive) {
        shape.lowerHalf = lowerHalves[seed.pick(3)];
        shape.swell = seed.between(-0.5, 0.5);
    }
    return shape;
}

double displacement(const Drawing& drawing, const WaveShape& shape, double x, double t, int j) {
    constexpr double rest = 0.12;
    // Climbs from 0 at either end to 1 at 0.12 inwards. The next line smooths the ramp: at x =
    // 0.03 `edge` is 0.25 and `fade` 0.16. Its slope is zero at both ends of the ramp, so
    // neighbours join without a kink.
    const double edge = std::clamp(std::min(x, 1.0 - x) / rest, 0.0, 1.0);
    const double fade = edge * edge * (3.0 - 2.0 * edge);
    const double away = drawing.wave(x, t, j, shape);
    // A swell of 0.4 begins at 0.6 and ends at 1, one of -0.4 begins at 1 and ends at 0.6.
    const double swell = 1.0 - std::abs(shape.swell) * (shape.swell > 0.0 ? 1.0 - x : x);
    return fade * swell * (away < 0.0 ? shape.lowerHalf * away : away);
}
