/*
 * Does the work of the parts that the modules share: shelves, a tube that can be switched without
 * a click, and separate dry and wet outputs.
 */
#include "effects/delay/modules/moduleParts.h"

#include "dsp/fades/StepSound.h"
#include "effects/delay/modules/moduleLaws.h"

void ModuleShelves::design(float treble, float bass) noexcept {
    m_treble.designHighShelf(moduleShelfDb(turned(treble)), 2500.0f, 2.0f);
    m_bass.designLowShelf(moduleShelfDb(turned(bass)), 200.0f, 2.0f);
}

void ModuleShelves::process(std::span<float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    m_treble.process(sound.data(), sound.data(), frames);
    m_bass.process(sound.data(), sound.data(), frames);
}

void ModuleDrive::plan() noexcept {
    // Once the tube has faded out its filters are emptied, so that it doesn't start with old sound
    // when switched on again.
    if (m_on.hasArrivedAt(0.0f)) m_tube.clear();
    m_on.plan();
    m_gain.plan();
}

void ModuleDrive::process(std::span<float> sound, int at) noexcept {
    if (m_on.restsAt(0.0f)) return;
    // Copied before the gain is applied, so that the fade leads back to the untouched input.
    const StepSound clean(sound);
    scale(sound, m_gain, at);
    m_tube.process(sound);
    crossfade(sound, clean.data(), m_on, at);
}

void SeparatedOutputs::write(std::size_t side, std::span<const float> part, const float* dry,
                             const float* wet) const noexcept {
    // `part` may lie in the buffer of another sound, but where it is in the block holds for all.
    const auto done = part.data() - m_outputs[side];
    // Side 0 fills outputs 0 and 1, side 1 outputs 2 and 3. A part that starts 64 frames into its
    // block is written 64 frames into both.
    std::copy_n(dry, part.size(), m_outputs[2 * side] + done);
    std::copy_n(wet, part.size(), m_outputs[2 * side + 1] + done);
}
