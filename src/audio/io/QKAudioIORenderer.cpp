/*
 * Ramps the gain of each block after the sound has been made. The main thread only leaves a wish
 * in m_wish; performThru() on the audio thread takes it, obey() turns it into a mode, and
 * nextGain() works out the gain at the end of the block.
 */
#include "audio/io/QKAudioIORenderer.h"

#include <algorithm>

void QKAudioIORenderer::fadeIn() noexcept { m_wish = FadeIn; }

bool QKAudioIORenderer::fadeOut() noexcept {
    // Read before the mode: the audio thread changes the mode first and clears the wish after, so
    // None here means that the mode is up to date.
    const Wish pending = m_wish;
    if (pending == FadeOut || pending == StaySilent) return false;
    const FadeMode mode = m_mode;
    if (pending == None && (mode == FadingOut || mode == Silent)) return false;
    // A fade-in that no block has begun yet must not be heard at all.
    m_wish = pending == FadeIn && mode != FadingIn ? StaySilent : FadeOut;
    return true;
}

void QKAudioIORenderer::stopped() noexcept { m_wish = GoOn; }

void QKAudioIORenderer::obey(Wish wish) noexcept {
    const FadeMode mode = m_mode;
    switch (wish) {
        case None: break;
        case FadeIn:
            if (mode == FadingIn) break;
            m_gain = 0.0f;
            m_mode = FadingIn;
            break;
        case FadeOut:
            if (mode != Silent) m_mode = FadingOut;
            break;
        case StaySilent:
            m_gain = 0.0f;
            m_mode = Silent;
            break;
        case GoOn: m_mode = Steady; break;
    }
}

float QKAudioIORenderer::nextGain(const SoundBlock& block) noexcept {
    const float rate = sampleRateHz;
    const double skipped = block.time.sampleTime - m_lastSampleTime - block.frames;
    // More than a second missing in the sample time counts as a new start.
    if (m_mode == Steady && skipped > rate) obey(FadeIn);
    const float seconds = static_cast<float>(block.frames) / rate;
    if (m_mode == FadingIn) {
        // A block of 256 frames at 44100 Hz adds 0.0058 to a fade of 1 s, which therefore becomes
        // Steady in the 173rd block.
        const float gain = m_gain + seconds / fadeInSeconds;
        if (gain < 1.0f) return gain;
        m_mode = Steady;
    } else if (m_mode == FadingOut) {
        const float gain = m_gain - seconds / fadeOutSeconds;
        if (gain >= 0.0f) return gain;
        m_mode = Silent;
    }
    return m_mode == Steady ? std::min(m_gain + seconds / kShortestFadeSeconds, 1.0f) : 0.0f;
}

void QKAudioIORenderer::performThru(const SoundBlock& block) noexcept {
    Wish wish = m_wish;
    // A different wish that arrives during this makes the exchange below fail and waits for the
    // next block.
    obey(wish);
    // Only now does the wish go: whoever asks meanwhile sees it or what came of it.
    m_wish.compare_exchange_strong(wish, None);

    if (ProcessBlock* process = m_process) process->process(block);

    const float to = nextGain(block);
    const float start = m_gain;
    m_lastSampleTime = block.time.sampleTime;
    m_gain = to;
    if (start == 1.0f && to == 1.0f) return;
    const auto frames = static_cast<float>(block.frames);
    for (float* channel : block.channels) {
        for (int32_t i = 0; i < block.frames; ++i) {
            const float along = static_cast<float>(i) / frames;
            channel[i] *= to * along + start * (1.0f - along);
        }
    }
}
