#include "audio/io/QKAudiobus.h"

#include <utility>

void QKAudiobus::poll() {
    const bool connected = !m_audioIO.otherPrograms().empty();
    if (connected != getBool("connected")) set("connected", connected);
    const bool isNeeded = m_audioIO.isNeededByOthers();
    if (isNeeded == std::exchange(m_isNeeded, isNeeded)) return;
    if (isNeeded) {
        if (!m_audioIO.getBool("active")) m_audioIO.set("active", true);
    } else if (m_audioIO.isInBackground() && !m_audioIO.getBool("allowBackgroundMode")) {
        if (m_audioIO.getBool("active")) m_audioIO.fadeOutAndStop();
        m_audioIO.setNeedToActiveAfterAppBecomeActive();
    }
}
