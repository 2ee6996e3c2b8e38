/*
 * Turns what the audio I/O knows of other programs into two properties, and starts or rests the
 * sound when the need for it begins or ends.
 */
#include "audio/io/QKAudiobus.h"

#include <algorithm>
#include <utility>

void QKAudiobus::poll() {
    const std::vector<OtherProgram> programs = m_audioIO.otherPrograms();
    const bool isHeard = std::ranges::any_of(programs, &OtherProgram::sendsSound);
    for (const auto& [key, is] : {std::pair(kIsHeard, isHeard), {kConnected, !programs.empty()}}) {
        if (is != getBool(key)) set(key, is);
    }
    const bool isNeeded = m_audioIO.isNeededByOthers();
    // Acts on the change only, so a stop by the player while a program stays connected isn't
    // undone.
    if (isNeeded == std::exchange(m_isNeeded, isNeeded)) return;
    if (isNeeded) {
        if (!m_audioIO.getBool(QKAudioIO::kActive)) m_audioIO.set(QKAudioIO::kActive, true);
    } else if (m_audioIO.isInBackground() && !m_audioIO.getBool(QKAudioIO::kAllowBackgroundMode)) {
        if (m_audioIO.getBool(QKAudioIO::kActive)) m_audioIO.fadeOutAndStop();
        m_audioIO.setNeedToActiveAfterAppBecomeActive();
    }
}
