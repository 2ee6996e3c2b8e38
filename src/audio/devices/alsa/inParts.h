#pragma once

#include <cstdint>

/// The card's memory is a ring: what is asked for may come in two parts.
template <class Begin, class Copy>
void inParts(int32_t frames, const Begin& begin, const Copy& copy) noexcept {
    for (int32_t done = 0, part = 0; done < frames; done += part) {
        part = begin(frames - done);
        if (part <= 0) return;
        copy(done, part);
    }
}
