#pragma once

#include <algorithm>
#include <cstddef>
#include <span>

/// Splits a block into chunks and calls `body` for each, none longer than `Most`: so the work needs
/// no more memory than that, however long the block.
template <std::size_t Most, class Body>
void inParts(std::span<float> sound, Body&& body) noexcept {
    while (!sound.empty()) {
        const std::span<float> part = sound.first(std::min(Most, sound.size()));
        body(part);
        sound = sound.subspan(part.size());
    }
}
