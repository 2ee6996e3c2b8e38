/*
 * Holds six cabinets as constant rows of eight filters each and passes the chosen row on to be
 * crossfaded in. Three of them repeat the speaker filters of the Redhead, SVT and Super Bassman
 * amplifiers; they are separate copies, so a change to one side doesn't reach the other.
 */
#include "effects/builder/cabinets/FilterCabinet.h"

#include <algorithm>

namespace {

struct Cabinet {
    const wchar_t* name;
    // As many as ChosenFilters<8> in the header has room for; a ninth filter means raising both.
    FilterRow filters[8];
};

// Short names for the design functions, so that a table row reads as kind, decibels, frequency and
// width. The passes have no gain and carry 0 there.
constexpr auto* peak = biquad::peaking;
constexpr auto* highPass = biquad::highPass;
constexpr auto* lowPass = biquad::lowPass;
constexpr auto* lowShelf = biquad::lowShelf;
constexpr auto* highShelf = biquad::highShelf;

// clang-format off
constexpr Cabinet kCabinets[FilterCabinet::kCount] = {
    {L"IIRCabAcousticI", {
        {highPass, 0, 90.7f, 1.18f}, {peak, -3, 495, 1.52f}, {peak, -0.92f, 1550, 0.71f}, {peak, 3.5f, 100, 1},
        {peak, 2, 6620, 0.71f}, {peak, -0.1f, 1550, 0.71f}, {peak, -0.1f, 495, 1.52f}, {peak, 0.1f, 6620, 0.71f}}},
    {L"IIRCabAcousticII", {
        {lowShelf, -3, 1840, 2}, {peak, 2, 230, 2.25f}, {peak, -2.5f, 630, 2}, {peak, -4, 1950, 0.44f},
        {peak, 2, 3600, 0.25f}, {peak, -0.1f, 495, 1.52f}, {peak, -0.1f, 1550, 0.71f}, {highShelf, 0.1f, 6020, 2}}},
    {L"IIRCabRedhead", {
        {peak, -6, 150, 3}, {peak, -3, 73, 2}, {peak, -6, 500, 1}, {peak, 4, 1300, 2},
        {lowPass, 0, 7170, 0.7f}, {peak, -10, 3690, 3}, {peak, 3, 2700, 4}, {highPass, 0, 80.7f, 0.71f}}},
    {L"IIRCabGK800", {
        {highPass, 0, 80.7f, 0.7f}, {peak, -5, 63, 2}, {peak, -2, 165, 2}, {peak, -3, 857, 1},
        {peak, -8, 514, 2}, {peak, -8, 298, 1}, {lowPass, 0, 6180, 0.7f}, {peak, 3, 2340, 0.7f}}},
    {L"IIRCabSVTBlueline", {
        {peak, 3, 88.7f, 2}, {peak, -5, 120, 4}, {highShelf, 1, 1000, 4}, {peak, -12, 410, 0.78f},
        {peak, -5, 1880, 2}, {peak, 3, 5000, 1}, {lowPass, 0, 3070, 1}, {highPass, 0, 81, 1.08f}}},
    {L"IIRCabSuperBassman", {
        {peak, 3, 1040, 3}, {peak, 3, 125, 2}, {highPass, 0, 60, 0.707f}, {peak, -8, 205, 2},
        {peak, -12, 533, 1}, {peak, 9, 2410, 0.5f}, {peak, -6, 4480, 3}, {highShelf, -15, 8650, 3}}},
};
// clang-format on

const Cabinet& cabinetAt(int cabinet) noexcept {
    // An index outside the table gives the nearest end instead of a read out of bounds: -1 becomes
    // 0 and 9 becomes 5.
    return kCabinets[std::clamp(cabinet, 0, FilterCabinet::kCount - 1)];
}

}  // namespace

const wchar_t* FilterCabinet::nameOf(int cabinet) noexcept { return cabinetAt(cabinet).name; }

// ChosenFilters keeps a pointer to the rows, not a copy, which works because kCabinets is static.
void FilterCabinet::set(int cabinet) noexcept { m_filters.choose(cabinetAt(cabinet).filters); }
