// The looper's audio thread, within a packet: the sound, which it works through in slices.

#include <algorithm>

#include "practice/looper/CSamplerModel.h"

int CSamplerModel::Process(const ProcessBuffers& buffers) noexcept {
    const ScopeLock held(m_lock);
    m_hasRendered.store(true, std::memory_order_relaxed);
    const int hasWritten = render(buffers);
    m_sinceLine += buffers.frames();
    return hasWritten;
}

int CSamplerModel::render(const ProcessBuffers& buffers) noexcept {
    m_blockFrame = 0;
    m_blockLength = buffers.frames();
    if (m_run == Run::None) beginRun(buffers.inputs[0].span());

    m_guitar.set(m_run == Run::Playing ? gainOf(guitarLevel) : 1.0f);
    m_track.set(gainOf(trackLevel));
    if (m_run != Run::Playing) m_track.arrive();
    if (m_run == Run::None && m_guitar.restsAt(1.0f)) return 0;  // it is heard as it comes
    const int frames = buffers.frames();
    for (int c = 0; c < buffers.channels; ++c) buffers.outputs[c].resize(frames);
    while (m_blockFrame < frames) renderSlice(buffers);
    return 1;
}

void CSamplerModel::renderSlice(const ProcessBuffers& buffers) noexcept {
    if (m_packetFrame == 0) m_packetLength = kPacketFrames;
    if (m_packetFrame == 0 && m_run == Run::Recording) beginRecordedPacket();
    if (m_packetFrame == 0 && m_run == Run::Playing) beginPlayedPacket();
    const int count = std::min(buffers.frames() - m_blockFrame, m_packetLength - m_packetFrame);

    const auto sliceOf = [&](AutoBuffer& buffer) {
        return buffer.span().subspan(m_blockFrame, count);
    };
    std::ranges::copy(sliceOf(buffers.inputs[0]), &m_lastInput[m_packetFrame]);
    const Glide before = m_guitar;
    for (int c = 0; c < buffers.channels; ++c) {
        m_guitar = before;
        std::ranges::copy(sliceOf(buffers.inputs[c]), sliceOf(buffers.outputs[c]).begin());
        m_guitar.scale(sliceOf(buffers.outputs[c]));
    }
    const auto guitar = sliceOf(buffers.outputs[0]);
    if (m_run == Run::Recording || m_tailLeft > 0) {
        for (int i = 0; i < count; ++i) {
            const int at = m_packetFrame + i;
            m_recorded[at] = guitar[i] * packetFade(1.0f, m_lastGain, at);
        }
    }
    if (m_run == Run::Playing) {
        Packet space;
        const auto loop = std::span(space).first(count);
        m_player.play(m_packetFrame, guitar, loop);
        m_track.scale(loop);
        for (int c = 0; c < buffers.channels; ++c) {
            const auto out = sliceOf(buffers.outputs[c]);
            for (int i = 0; i < count; ++i) out[i] += loop[i];
        }
    }

    m_blockFrame += count;
    m_packetFrame += count;
    if (m_packetFrame < m_packetLength) return;
    std::ranges::rotate(m_lastInput, m_lastInput.begin() + m_packetLength);
    m_packetFrame = 0;
    if (m_run == Run::Recording) {
        endRecordedPacket();
    } else if (m_run == Run::Playing) {
        endPlayedPacket();
    }
}
