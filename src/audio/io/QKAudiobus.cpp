#include "audio/io/QKAudiobus.h"

#include <utility>

void QKAudiobus::poll() {
    const bool connected = !m_audioIO.otherPrograms().empty();
    if (connected != getBool(kConnected)) set(kConnected, connected);
    const bool isNeeded = m_audioIO.isNeededByOthers();
    if (isNeeded == std::exchange(m_isNeeded, isNeeded)) return;
    if (isNeeded) {
        if (!m_audioIO.getBool(QKAudioIO::kActive)) m_audioIO.set(QKAudioIO::kActive, true);
    } else if (m_audioIO.isInBackground() && !m_audioIO.getBool(QKAudioIO::kAllowBackgroundMode)) {
        if (m_audioIO.getBool(QKAudioIO::kActive)) m_audioIO.fadeOutAndStop();
        m_audioIO.setNeedToActiveAfterAppBecomeActive();
    }
}
