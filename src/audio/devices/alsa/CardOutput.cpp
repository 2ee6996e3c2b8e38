/*
 * Writes periods to an ALSA card and keeps the delay behind its input steady. `writeInStep`
 * smooths how far the frames on their way are from what they should be, and corrects by a whole
 * period once that is too far. The period before is kept, so that each correction can be faded.
 */
#include "audio/devices/alsa/CardOutput.h"

#include <algorithm>
#include <utility>

#include "audio/devices/alsa/inParts.h"

namespace {

/// `sound` begins as `before`, and ends as itself.
void fadeFrom(const CardOutput::Period& before, CardOutput::Period& sound) noexcept {
    for (std::size_t side = 0; side < sound.size(); ++side) {
        const float step = 1.0f / static_cast<float>(sound[side].size());
        for (std::size_t i = 0; i < sound[side].size(); ++i) {
            const float old = before[side][i];
            sound[side][i] = old + step * static_cast<float>(i) * (sound[side][i] - old);
        }
    }
}

}  // namespace

CardOutput::CardOutput(std::unique_ptr<Alsa_pcmi> pcm)
    : m_pcm(std::move(pcm)), m_frames(m_pcm->fsize()) {
    m_before.fill(std::vector<float>(static_cast<std::size_t>(m_frames)));
}

int32_t CardOutput::wait() noexcept {
    const auto room = static_cast<int32_t>(m_pcm->pcm_wait());
    if (room == 0) ++m_timesRunDry;
    return room;
}

void CardOutput::writeInStep(Period& sound, int32_t waiting) noexcept {
    const int32_t room = m_pcm->play_avail();
    if (room < 0) {
        wait();  // which begins anew, with a buffer full of silence
        m_excess = 0.0f;
        for (auto& side : m_before) std::ranges::fill(side, 0.0f);
        // Makes the next period rise from the silence just put into `m_before`.
        m_isLeftOut = true;
        return;
    }
    constexpr float kSmoothing = 1.0f / 16.0f;  // USB tells its position in steps of a millisecond
    const int32_t wanted = (m_pcm->nfrag() - 1) * m_frames;
    // With 2 periods of 128 frames, 128 are wanted and the limit is 96. A lasting excess of 128
    // passes it at the 22nd call, while a short one is smoothed away.
    const int32_t excess = m_pcm->play_delay() + waiting - wanted;
    m_excess += kSmoothing * (static_cast<float>(excess) - m_excess);
    const float limit = 0.75f * static_cast<float>(m_frames);
    const bool isTooMuch = m_excess > limit || room < m_frames;
    const bool isTooLittle = m_excess < -limit;
    if (isTooMuch || isTooLittle) m_excess = 0.0f;

    if (m_isLeftOut) fadeFrom(m_before, sound);
    m_isLeftOut = isTooMuch;
    if (isTooLittle) {
        // The extra period begins as the new one, which continues what was played, and ends as the
        // old one, which the new one continues.
        fadeFrom(sound, m_before);
        write(m_before);
    }
    if (!isTooMuch) write(sound);
    // Also keeps a period that was left out: its beginning continues what was played last, so the
    // next one fades from it.
    std::swap(m_before, sound);
}

void CardOutput::write(const Period& sound) noexcept {
    inParts(
        m_frames, [this](int32_t count) { return m_pcm->play_init(static_cast<unsigned>(count)); },
        [&](int32_t at, int32_t count) {
            for (int i = 0; i < m_pcm->nplay(); ++i) {
                i < 2 ? m_pcm->play_chan(i, sound[static_cast<std::size_t>(i)].data() + at, count)
                      : m_pcm->clear_chan(i, count);
            }
            m_pcm->play_done(count);
        });
}
