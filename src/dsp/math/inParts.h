#pragma once

#include <algorithm>
#include <cstddef>
#include <span>

/// Calls `body` for one part of the sound after the other, none longer than `Most`: so the work
/// needs no more memory than that, however long the block.
template <std::size_t Most, class Body>
void inParts(std::span<float> sound, Body&& body) noexcept {
    while (!sound.empty()) {
        const std::span<float> part = sound.first(std::min(Most, sound.size()));
        body(part);
        sound = sound.subspan(part.size());
    }
}
