#include "audio/io/QKAudiobus.h"

void QKAudiobus::poll() {
    const bool connected = !m_audioIO.otherPrograms().empty();
    if (connected == getBool("connected")) return;
    set("connected", connected);
    if (connected) {
        if (!m_audioIO.getBool("active")) m_audioIO.set("active", true);
    } else if (m_audioIO.isInBackground() && !m_audioIO.getBool("allowBackgroundMode")) {
        if (m_audioIO.getBool("active")) m_audioIO.fadeOutAndStop();
        m_audioIO.setNeedToActiveAfterAppBecomeActive();
    }
}
