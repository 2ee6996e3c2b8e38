/*
 * Two networks, one per channel, get the same room size and damping and differ only in their
 * delays. Setters pass values straight on to both; wet level and width are combined when a block
 * is played.
 */
#include "effects/reverb/tanks/revmodel.h"

revmodel::revmodel() {
    setRoomSize(0.5f);
    setDamp(m_damp);
}

void revmodel::setRate(int32_t rateHz) {
    m_rateHz = rateHz;
    // The flag serves as an index: unswapped, network 0 gets the left delays, swapped, network 1.
    m_networks[m_swap].tune(ReverbNetwork::Left, rateHz);
    m_networks[!m_swap].tune(ReverbNetwork::Right, rateHz);
}

void revmodel::setSwapStereo(bool swap) {
    m_swap = swap;
    setRate(m_rateHz);
}

void revmodel::clear() noexcept {
    for (ReverbNetwork& network : m_networks) network.clear();
}

void revmodel::setRoomSize(float size) noexcept {
    // Becomes the combs' feedback: 0.5 gives 0.84, and 1 gives 0.98.
    m_roomSize = size * kRoomRange + kLeastRoom;
    for (ReverbNetwork& network : m_networks) network.setFeedback(m_roomSize);
}

void revmodel::setDamp(float damp) noexcept {
    m_damp = damp;
    for (ReverbNetwork& network : m_networks) network.setDamp(damp);
}

void revmodel::processBlock(const float* const* in, float* const* out, int32_t channels,
                            int32_t frames) noexcept {
    processChannel(0, in[0], out[0], frames);
    if (channels == 2) processChannel(1, in[1], out[1], frames);
}

void revmodel::processChannel(std::size_t channel, const float* in, float* out,
                              int32_t frames) noexcept {
    // Width only sets the level here: 0 halves it, 1 leaves it whole.
    m_networks[channel].process(in, out, frames, m_wet * (m_width * 0.5f + 0.5f));
}
