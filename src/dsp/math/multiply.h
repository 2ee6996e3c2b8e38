/*
 * Multiplies each sample of a block by one gain, in place.
 */
#pragma once

#include <span>

void multiply(std::span<float> sound, float gain) noexcept;
