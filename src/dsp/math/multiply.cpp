/*
 * Scales a block in place, in a loop compiled for several instruction sets.
 */
#include "dsp/math/multiply.h"

#include "dsp/math/hotLoop.h"

HOT_LOOP void multiply(std::span<float> sound, float gain) noexcept {
    for (float& sample : sound) sample *= gain;
}
