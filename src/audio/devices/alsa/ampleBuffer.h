#pragma once

// Cards take their sound in pieces, USB in those of a millisecond: of two periods, less than one
// would be left to spare.
inline constexpr unsigned kFewestPeriods = 3;
// The card of a virtual machine takes 10 ms at once, and within its first half second it runs 40 ms
// ahead of what it records. A longer delay is better than torn sound.
inline constexpr unsigned kMostPeriods = 4 * kFewestPeriods;

/// Opens a card with the shortest buffer from which it keeps playing, or with the longest.
/// `open(periods)` gives a Result.
template <class Open>
auto withAmpleBuffer(const Open& open) {
    for (unsigned periods = kFewestPeriods;; periods *= 2) {
        auto device = open(periods);
        if (!device || periods >= kMostPeriods || (*device)->keepsPlaying()) return device;
    }
}
