/*
 * Feeds sound block by block to one effect. For each block, play sets the parameters whose time
 * has come, then calls load, process and output in that order. load sets the block length that the
 * other two go by. No block may be longer than the constructor's maxFrames, as the buffers never
 * grow.
 */
#include "measure/FxPlayer.h"

#include <algorithm>

#include "dsp/sampleRate.h"
#include "effects/registry.h"

FxPlayer::Buffers::Buffers(int maxFrames) {
    for (std::size_t c = 0; c < kCount; ++c) {
        memory[c].resize(static_cast<std::size_t>(maxFrames));
        // Points into memory, which therefore must not be resized after this.
        pointers[c] = memory[c].data();
    }
}

FxPlayer::FxPlayer(std::string_view key, int maxFrames) : FxPlayer(createEffect(key), maxFrames) {}

FxPlayer::FxPlayer(std::unique_ptr<IFxCommon> fx, int maxFrames)
    : m_fx(std::move(fx)), m_in(maxFrames), m_out(maxFrames), m_sideChain(maxFrames) {
    m_fx->getChannelType(&m_channels);
}

void FxPlayer::settle() {
    m_fx->setEnabled(true);
    const int frames = std::min<int>(32, static_cast<int>(m_in.memory[0].size()));
    // At least 16,000 frames of silence, 0.36 s at 44,100 Hz.
    for (int played = 0; played < 500 * 32; played += frames) {
        load({{}}, 0, frames);
        process();
    }
}

FxPlayer::Channels FxPlayer::play(const Channels& in, int frames, std::vector<Turn> turns) {
    // Stable, so when two turns set one parameter at the same time, the later in the list wins.
    std::ranges::stable_sort(turns, {}, &Turn::seconds);
    auto turn = turns.begin();
    Channels out(static_cast<std::size_t>(m_channels), std::vector<float>(in[0].size()));
    for (std::size_t at = 0; at < in[0].size(); at += static_cast<std::size_t>(frames)) {
        const auto now = static_cast<float>(static_cast<double>(at) / g_sampleRate);
        // In blocks of 64 at 44,100 Hz, a turn at 0.001 s waits for frame 64, at 0.00145 s.
        for (; turn != turns.end() && turn->seconds <= now; ++turn) {
            m_fx->setParameter(turn->index, turn->value);
        }
        load(in, at, static_cast<int>(std::min<std::size_t>(frames, in[0].size() - at)));
        process();
        for (int c = 0; c < m_channels; ++c) {
            std::ranges::copy(output(c), out[static_cast<std::size_t>(c)].begin() + at);
        }
    }
    return out;
}

void FxPlayer::load(const Channels& in, std::size_t at, int frames) noexcept {
    m_in.frames = m_out.frames = m_sideChain.frames = static_cast<std::size_t>(frames);
    for (std::size_t c = 0; c < Buffers::kCount; ++c) {
        // The last channel also fills the buffers beyond it: mono goes to all four.
        const std::vector<float>& from = in[std::min(c, in.size() - 1)];
        // 0 past the end, where the fill below writes silence; settle's one empty channel relies
        // on this.
        const std::size_t there = at < from.size() ? std::min(from.size() - at, m_in.frames) : 0;
        for (Buffers* to : {&m_in, &m_sideChain}) {
            std::copy_n(from.data() + at, there, to->pointers[c]);
            std::fill_n(to->pointers[c] + there, m_in.frames - there, 0.0f);
        }
    }
}

void FxPlayer::process() noexcept {
    Buffers& out = m_inPlace ? m_in : m_out;
    m_fx->process({m_channels, static_cast<int32_t>(m_in.frames), m_in.pointers.data(),
                   out.pointers.data(), m_sideChain.pointers.data()});
}
