#pragma once

#include "audio/io/QKAudioIO.h"

/// Other programs that take our sound, send us theirs, or both. The sound runs as long as one is
/// connected, or records what the card plays.
class QKAudiobus : public QKAudioIOPluginAgent {
public:
    explicit QKAudiobus(QKAudioIO& audioIO) : m_audioIO(audioIO) {}

    /// Looks whether anything has changed.
    void poll();

private:
    QKAudioIO& m_audioIO;
    bool m_isNeeded = false;
};
